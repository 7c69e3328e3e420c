#pragma once

#include "game/foundation/web/WebCall.h"

namespace WebCalls {

// bonuses, campaigns and partners
inline constexpr WebCall DailyBonus{"DailyBonusRequest",          WebMethod::Post, "daily_bonus.php", "",
                                    "uid,claim_daily_bonus,hash", "uid,*",         Salt::DailyBonus};
inline constexpr WebCall CampaignStatus{"CampaignStatusRequest", WebMethod::Post, "npe/campaign_status.php",
                                        "uid,campaign"};
inline constexpr WebCall SpecialDays{"SpecialDaysCampaignRequest", WebMethod::Post, "mobile_popup.php", "",
                                     "device_id"};
inline constexpr WebCall PopupGift{"PopupCollectGiftRequest", WebMethod::Get, "{path}", "", "popup_name"};
inline constexpr WebCall PartnerCampaign{"PartnerCampaignRequest", WebMethod::Get, "promotion-channels"};
inline constexpr WebCall PepsiTicket{"CheckPepsiTicketRequest", WebMethod::Post, "{path}", "",
                                     "ref_page=mobile_pepsi,dtype=1,pepsi_ticket"};
inline constexpr WebCall FritoLayTicket{"CheckFritoLayTicketRequest", WebMethod::Post, "{path}", "",
                                        "dtype=1,ref_page=mobile_fritolay,pepsi_ticket"};
inline constexpr WebCall VodafoneTicket{"CheckVodafoneTicketRequest", WebMethod::Post, "{path}", "", "ticket"};
inline constexpr WebCall GilletteTicket{"UseGilletteTicketRequest", WebMethod::Post, "{path}", "", "ticket"};
inline constexpr WebCall PepsiDeepLink{"ValidatePepsiDeepLinkRequest",
                                       WebMethod::Post,
                                       "checkPepsiTicketNew.php",
                                       "uid,timestamp,hash,pepsi_ticket",
                                       "",
                                       "uid,timestamp,*",
                                       Salt::PartnerLink};
inline constexpr WebCall PromoValidator{"PromoValidatorRequest", WebMethod::Post, "gift/by_link/collect", "",
                                        "event_id,token,uid"};
inline constexpr WebCall ReferralReward{"ReferralRewardRequest", WebMethod::Post, "invite_by_ref/reward", "", "ref"};
inline constexpr WebCall HuaweiTournament{"HuaweiTournamentPopupRequest", WebMethod::Get, "huawei_popup", "",
                                          "ref,?event_id"};
inline constexpr WebCall FriendGiftStatus{"FriendGiftChipStatusRequest", WebMethod::Get,
                                          "user/friend_gift_chip/status"};
inline constexpr WebCall FriendGiftSend{"FriendGiftChipSendRequest", WebMethod::Post, "user/friend_gift_chip/send",
                                        "send_to_list"};
inline constexpr WebCall FriendGiftCollect{"FriendGiftChipCollectRequest", WebMethod::Post,
                                           "user/friend_gift_chip/collect", "receive_from_list"};

// rewards for advertisements
inline constexpr WebCall AdDisplayRules{"AdDisplayRulesRequest", WebMethod::Get, "ad"};
inline constexpr WebCall WatchAndEarnStatus{"WatchAndEarnStatusRequest", WebMethod::Get, "ad/rewarded", "action=status",
                                            "type=watch_and_earn_offer2"};
inline constexpr WebCall WatchAndEarnReward{"WatchAndEarnRewardRequest", WebMethod::Post, "ad/rewarded", "",
                                            "action=give_reward,type=watch_and_earn_offer2"};
inline constexpr WebCall InterstitialStatus{"InterstitialStatusRequest", WebMethod::Get, "ad/rewarded", "action=status",
                                            "type=interstitial"};
inline constexpr WebCall InterstitialClaim{"InterstitialClaimRequest", WebMethod::Post, "ad/rewarded", "",
                                           "action=give_reward,type=interstitial"};
inline constexpr WebCall RewardedInterstitialStatus{"RewardedInterstitialStatusRequest", WebMethod::Get, "ad/rewarded",
                                                    "action=status", "type=rewarded_interstitial"};
inline constexpr WebCall RewardedInterstitialClaim{"RewardedInterstitialClaimRequest", WebMethod::Post, "ad/rewarded",
                                                   "", "action=give_reward,type=rewarded_interstitial"};
inline constexpr WebCall RewardedVideoStatus{"RewardedVideoStatusRequest",
                                             WebMethod::Post,
                                             "admob_ads.php",
                                             "",
                                             "time,uid,hash,action=check_eligibility",
                                             "time,*,uid",
                                             Salt::RewardedVideo};
inline constexpr WebCall RewardedVideoReward{
    "RewardedVideoVerificationRequest", WebMethod::Post, "admob_ads.php",    "",
    "time,uid,hash,action=give_reward", "time,*,uid",    Salt::RewardedVideo};
inline constexpr WebCall TapJoyStatus{"TapJoyStatusRequest", WebMethod::Get, "tapjoy/status"};
inline constexpr WebCall TapjoyRewards{"TapjoyRewardsRequest", WebMethod::Post, "tapjoy/get_reward"};

} // namespace WebCalls
