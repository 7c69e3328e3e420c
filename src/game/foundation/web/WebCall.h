#pragma once

#include "game/foundation/ServerSettings.h"
#include "sdk/platform/http/WebTypes.h"

#include <chrono>

// Everything about a call of the web service that is the same each time. Fields stand in the order in which they are
// sent. `name=value` is always sent so, and `?name` only if the caller gives it. "time" and "timestamp" are the time of
// the call, and "hash" is its signature.
struct WebCall {
    const char* Name;
    WebMethod Method;
    const char* EndPoint;       // "{event_id}" in it takes the field of that name
    const char* Query = "";     // fields of the address
    const char* Form = "";      // fields of the body; those of a GET follow in its address
    const char* Signature = ""; // the fields that are signed, and * for the salt
    ::Salt Salt = Salt::Login;
    bool IsSecret = false; // its answer opens something, and is not logged
    std::chrono::seconds Timeout{0};
};

struct WebCalls {
    // login
    static constexpr WebCall WebLogin{.Name = "WebLoginRequest",
                                      .Method = WebMethod::Post,
                                      .EndPoint = "login",
                                      .Form = "device_id,hash,time,device_type,version,uid,onesignal_player_id,"
                                              "login_type,?d_usr,device_token,?identity_token,?access_token,?fpt,?lang",
                                      .Signature = "device_id,*,time",
                                      .IsSecret = true,
                                      .Timeout = std::chrono::seconds(20)};
    static constexpr WebCall FPT{.Name = "FPTRequest",
                                 .Method = WebMethod::Post,
                                 .EndPoint = "fpt/token/facebook",
                                 .Form = "uid,access_token,device_id,device_type",
                                 .IsSecret = true};
    static constexpr WebCall FPTRefresh{.Name = "FPTRefreshRequest",
                                        .Method = WebMethod::Post,
                                        .EndPoint = "fpt/refresh",
                                        .Form = "device_id,device_type,secret,token,uid",
                                        .IsSecret = true};
    static constexpr WebCall InitialConfig{"FetchInitialConfigRequest", WebMethod::Get, "initial_config"};
    static constexpr WebCall FacebookStatus{"FacebookStatusRequest", WebMethod::Post, "facebook_status.php"};

    // store
    static constexpr WebCall Products{"FetchProductsRequest", WebMethod::Post, "npe/mobile_products.php", "uid,vr=3"};
    static constexpr WebCall WelcomeCampaign{"FetchWelcomeCampaignRequest", WebMethod::Post, "npe/mobile_products.php",
                                             "uid,vr=3,group_id=g3"};
    static constexpr WebCall FacebookPurchase{"FacebookPurchaseVerificationRequest", WebMethod::Post,
                                              "npe/callback.php", "route=order_status/update",
                                              "signed_request,payment_id,status"};
    static constexpr WebCall AndroidPurchase{"AndroidPurchaseVerificationRequest", WebMethod::Post,
                                             "npe/mobile_callback.php", "",
                                             "client_app_version,platform=android,uid,json,payment_key,retry"};
    static constexpr WebCall IosPurchase{"IosPurchaseVerificationRequest", WebMethod::Post, "npe/mobile_callback.php",
                                         "", "client_app_version,platform,uid,transaction_id,payment_key=,retry"};
    static constexpr WebCall FraudCheck{"FraudCheckRequest",           WebMethod::Post, "fraud_check.php", "",
                                        "uid,hash,time,interval,type", "uid,time,*",    Salt::FraudCheck};
    static constexpr WebCall PaymentInfo{"PaymentInfoRequest", WebMethod::Post, "payment_info.php", "",
                                         "time,uid,hash",      "uid,*,time",    Salt::PaymentInfo};
    static constexpr WebCall PurchaseConfirmation{"PurchaseConfirmationRequest", WebMethod::Post, "purchaseSuccess.php",
                                                  "", "order_id"};
    static constexpr WebCall TournamentBuyMoneyTest{"TournamentBuyMoneyTestRequest", WebMethod::Post,
                                                    "buyMoneyTest.php", "uid,money"};

    // bonuses, campaigns and partners
    static constexpr WebCall DailyBonus{"DailyBonusRequest",          WebMethod::Post, "daily_bonus.php", "",
                                        "uid,claim_daily_bonus,hash", "uid,*",         Salt::DailyBonus};
    static constexpr WebCall CampaignStatus{"CampaignStatusRequest", WebMethod::Post, "npe/campaign_status.php",
                                            "uid,campaign"};
    static constexpr WebCall SpecialDays{"SpecialDaysCampaignRequest", WebMethod::Post, "mobile_popup.php", "",
                                         "device_id"};
    static constexpr WebCall PopupGift{"PopupCollectGiftRequest", WebMethod::Get, "{path}", "", "popup_name"};
    static constexpr WebCall PartnerCampaign{"PartnerCampaignRequest", WebMethod::Get, "promotion-channels"};
    static constexpr WebCall PepsiTicket{"CheckPepsiTicketRequest", WebMethod::Post, "{path}", "",
                                         "ref_page=mobile_pepsi,dtype=1,pepsi_ticket"};
    static constexpr WebCall FritoLayTicket{"CheckFritoLayTicketRequest", WebMethod::Post, "{path}", "",
                                            "dtype=1,ref_page=mobile_fritolay,pepsi_ticket"};
    static constexpr WebCall VodafoneTicket{"CheckVodafoneTicketRequest", WebMethod::Post, "{path}", "", "ticket"};
    static constexpr WebCall GilletteTicket{"UseGilletteTicketRequest", WebMethod::Post, "{path}", "", "ticket"};
    static constexpr WebCall PepsiDeepLink{"ValidatePepsiDeepLinkRequest",
                                           WebMethod::Post,
                                           "checkPepsiTicketNew.php",
                                           "uid,timestamp,hash,pepsi_ticket",
                                           "",
                                           "uid,timestamp,*",
                                           Salt::PartnerLink};
    static constexpr WebCall PromoValidator{"PromoValidatorRequest", WebMethod::Post, "gift/by_link/collect", "",
                                            "event_id,token,uid"};
    static constexpr WebCall ReferralReward{"ReferralRewardRequest", WebMethod::Post, "invite_by_ref/reward", "",
                                            "ref"};
    static constexpr WebCall HuaweiTournament{"HuaweiTournamentPopupRequest", WebMethod::Get, "huawei_popup", "",
                                              "ref,?event_id"};

    // rewards for advertisements
    static constexpr WebCall AdDisplayRules{"AdDisplayRulesRequest", WebMethod::Get, "ad"};
    static constexpr WebCall WatchAndEarnStatus{"WatchAndEarnStatusRequest", WebMethod::Get, "ad/rewarded",
                                                "action=status", "type=watch_and_earn_offer2"};
    static constexpr WebCall WatchAndEarnReward{"WatchAndEarnRewardRequest", WebMethod::Post, "ad/rewarded", "",
                                                "action=give_reward,type=watch_and_earn_offer2"};
    static constexpr WebCall InterstitialStatus{"InterstitialStatusRequest", WebMethod::Get, "ad/rewarded",
                                                "action=status", "type=interstitial"};
    static constexpr WebCall InterstitialClaim{"InterstitialClaimRequest", WebMethod::Post, "ad/rewarded", "",
                                               "action=give_reward,type=interstitial"};
    static constexpr WebCall RewardedInterstitialStatus{"RewardedInterstitialStatusRequest", WebMethod::Get,
                                                        "ad/rewarded", "action=status", "type=rewarded_interstitial"};
    static constexpr WebCall RewardedInterstitialClaim{"RewardedInterstitialClaimRequest", WebMethod::Post,
                                                       "ad/rewarded", "",
                                                       "action=give_reward,type=rewarded_interstitial"};
    static constexpr WebCall RewardedVideoStatus{"RewardedVideoStatusRequest",
                                                 WebMethod::Post,
                                                 "admob_ads.php",
                                                 "",
                                                 "time,uid,hash,action=check_eligibility",
                                                 "time,*,uid",
                                                 Salt::RewardedVideo};
    static constexpr WebCall RewardedVideoReward{
        "RewardedVideoVerificationRequest", WebMethod::Post, "admob_ads.php",    "",
        "time,uid,hash,action=give_reward", "time,*,uid",    Salt::RewardedVideo};
    static constexpr WebCall TapJoyStatus{"TapJoyStatusRequest", WebMethod::Get, "tapjoy/status"};
    static constexpr WebCall TapjoyRewards{"TapjoyRewardsRequest", WebMethod::Post, "tapjoy/get_reward"};

    // events
    static constexpr WebCall FortuneTellerSummary{"FortuneTellerSummaryRequest", WebMethod::Get,
                                                  "fortune_teller/get_summary"};
    static constexpr WebCall FortuneTellerDetails{"FortuneTellerDetailsRequest", WebMethod::Get,
                                                  "fortune_teller/get_details"};
    static constexpr WebCall FortuneTellerJoin{"FortuneTellerJoinRequest", WebMethod::Post, "fortune_teller/join"};
    static constexpr WebCall FortuneTellerLeave{"FortuneTellerLeaveRequest", WebMethod::Post, "fortune_teller/leave"};
    static constexpr WebCall FortuneTellerLeaveToCollect{"FortuneTellerLeaveToCollectRequest", WebMethod::Post,
                                                         "fortune_teller/leave_to_collect"};
    static constexpr WebCall FortuneTellerLeaveSpinWheel{"FortuneTellerLeaveSpinWheelRequest", WebMethod::Post,
                                                         "fortune_teller/leave_spin_wheel"};
    static constexpr WebCall FortuneTellerCollect{"FortuneTellerCollectRequest", WebMethod::Post,
                                                  "fortune_teller/collect"};
    static constexpr WebCall FortuneTellerResetCooldown{"FortuneTellerResetCooldownRequest", WebMethod::Post,
                                                        "fortune_teller/skip_cooldown"};
    static constexpr WebCall FortuneTellerRetry{"FortuneTellerRetryRequest", WebMethod::Post, "fortune_teller/retry"};
    static constexpr WebCall FortuneTellerSelectCup{"FortuneTellerSelectCupRequest", WebMethod::Post,
                                                    "fortune_teller/select_cup", "", "cup_index"};
    static constexpr WebCall SpinWheelData{"FetchSpinWheelDataRequest", WebMethod::Get, "event/spin_wheel", "",
                                           "?event_type"};
    static constexpr WebCall SpinWheelSpin{"SpinWheelSpinRequest", WebMethod::Post, "event/spin_wheel/spin", "",
                                           "event_id,?event_type,?retry"};
    static constexpr WebCall SpinWheelReset{"SpinWheelResetRequest", WebMethod::Post, "event/spin_wheel/reset", "",
                                            "?event_type"};
    static constexpr WebCall Leagues{"FetchLeaguesDataRequest", WebMethod::Get, "league/summary"};
    static constexpr WebCall LeagueDetail{"LeagueDetailRequest", WebMethod::Get, "league/detail/{event_id}"};
    static constexpr WebCall LeagueClaimableBonus{"LeagueClaimableBonusRequest", WebMethod::Get,
                                                  "league/info/{event_id}"};
    static constexpr WebCall LeagueChampions{"LeagueChampionsUserListRequest", WebMethod::Get,
                                             "league/champions/{event_id}"};
    static constexpr WebCall LeagueRank{"FetchUserLeagueAdditionalRequest", WebMethod::Get,
                                        "league/current_rank/{event_id}"};
    static constexpr WebCall LeagueHistory{"FetchUserLeagueHistoryRequest", WebMethod::Get, "league/seasons/{uid}"};
    static constexpr WebCall LeagueClaimBonus{"LeagueClaimBonusRequest", WebMethod::Post, "league/claim_bonus", "",
                                              "event_id"};
    static constexpr WebCall Vip{"FetchVipDataRequest", WebMethod::Get, "vip"};
    static constexpr WebCall Leaderboard{"LeaderboardRequest", WebMethod::Get, "leaderboard", "room_id"};
    static constexpr WebCall GameFeatures{"FetchGameFeaturesRequest", WebMethod::Get, "user/features/"};
    static constexpr WebCall SingleGameFeature{"FetchSingleGameFeatureRequest", WebMethod::Get, "user/feature/", "",
                                               "feature_name"};
    static constexpr WebCall ApplyTrial{"ApplyTrialRequest", WebMethod::Post, "user/feature/apply_trial", "",
                                        "feature_name"};
    static constexpr WebCall ConvertCurrency{"ConvertCurrencyToFeatureRequest", WebMethod::Post,
                                             "user/feature/convert_currency_to_feature", "",
                                             "feature_name,currency_type"};

    // content, friends and reports
    static constexpr WebCall Achievements{"FetchAchievementsRequest", WebMethod::Get, "asset/achievements"};
    static constexpr WebCall Frames{"FetchFramesRequest", WebMethod::Get, "asset/frames"};
    static constexpr WebCall Gifts{"FetchGiftsRequest", WebMethod::Get, "asset/gifts"};
    static constexpr WebCall Avatars{"FetchRemoteAvatarListRequest", WebMethod::Get, "asset/avatars/"};
    static constexpr WebCall FriendGiftStatus{"FriendGiftChipStatusRequest", WebMethod::Get,
                                              "user/friend_gift_chip/status"};
    static constexpr WebCall FriendGiftSend{"FriendGiftChipSendRequest", WebMethod::Post, "user/friend_gift_chip/send",
                                            "send_to_list"};
    static constexpr WebCall FriendGiftCollect{"FriendGiftChipCollectRequest", WebMethod::Post,
                                               "user/friend_gift_chip/collect", "receive_from_list"};
    static constexpr WebCall ReportUser{"ReportUserRequest", WebMethod::Post, "profileReport.php", "",
                                        "myUserId,categoryId,userId,messageTxt,chatStr"};
    static constexpr WebCall ReportDsa{"ReportDsaRequest", WebMethod::Post, "dsa/complaint", "",
                                       "user_complaint,category_ids,email,report_type,data"};

    // support; the addresses in its answers are open to whoever knows them
    static constexpr WebCall Feedback{.Name = "FeedbackRequest",
                                      .Method = WebMethod::Post,
                                      .EndPoint = "feedback",
                                      .Form = "browser_info,type,email,user_message,screenshot_available",
                                      .IsSecret = true};
    static constexpr WebCall AnonymousFeedback{.Name = "AnonymousFeedbackRequest",
                                               .Method = WebMethod::Post,
                                               .EndPoint = "feedback/anonymous",
                                               .Form = "browser_info,type,email,user_message",
                                               .IsSecret = true};
    static constexpr WebCall GameLog{.Name = "GameLogRequest",
                                     .Method = WebMethod::Post,
                                     .EndPoint = "feedback/game-log",
                                     .Form = "browser_info,type,unique_id,screenshot_available",
                                     .IsSecret = true};

    // the accounts of a guest
    static constexpr WebCall GoogleDevices{.Name = "GetActiveDevicesWithGoogleIdRequest",
                                           .Method = WebMethod::Get,
                                           .EndPoint = "identity_platform/google_id/get_active_devices",
                                           .Form = "hash,google_id",
                                           .Signature = "*,google_id",
                                           .Salt = Salt::DeviceIdentity,
                                           .IsSecret = true};
    static constexpr WebCall SaveGooglePlayerId{.Name = "SaveGooglePlayerIdRequest",
                                                .Method = WebMethod::Post,
                                                .EndPoint = "identity_platform/google_id/save",
                                                .Form = "hash,primary=1,device_id,google_id",
                                                .Signature = "*,google_id",
                                                .Salt = Salt::DeviceIdentity,
                                                .IsSecret = true};
    static constexpr WebCall GameCenterDevices{.Name = "GetActiveDevicesWithGameCenterIdRequest",
                                               .Method = WebMethod::Get,
                                               .EndPoint = "identity_platform/game_center_id/get_active_devices",
                                               .Form = "hash,game_center_id",
                                               .Signature = "*,game_center_id",
                                               .Salt = Salt::DeviceIdentity,
                                               .IsSecret = true};
    static constexpr WebCall SaveGameCenterId{.Name = "SaveGameCenterIdRequest",
                                              .Method = WebMethod::Post,
                                              .EndPoint = "identity_platform/game_center_id/save",
                                              .Form = "hash,primary=1,device_id,game_center_id",
                                              .Signature = "*,game_center_id",
                                              .Salt = Salt::DeviceIdentity,
                                              .IsSecret = true};
    static constexpr WebCall DeviceIdByIdfa{.Name = "GetDeviceIdByIdfaRequest",
                                            .Method = WebMethod::Get,
                                            .EndPoint = "identity_platform/idfa/get_active_device",
                                            .Form = "hash,idfa",
                                            .Signature = "*,idfa",
                                            .Salt = Salt::DeviceIdentity,
                                            .IsSecret = true};
    static constexpr WebCall SaveIdfa{.Name = "SaveIdfaRequest",
                                      .Method = WebMethod::Post,
                                      .EndPoint = "identity_platform/idfa/save",
                                      .Form = "hash,primary=1,idfa,device_id",
                                      .Signature = "*,idfa",
                                      .Salt = Salt::DeviceIdentity,
                                      .IsSecret = true};
};
