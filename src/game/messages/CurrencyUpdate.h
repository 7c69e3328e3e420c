#pragma once

#include "game/messages/GameMessage.h"
#include "sdk/core/NamedEnum.h"

NAMED_ENUM(CurrencyType, Chip, Ticket, VipPoint, Experience)

// Why a balance changed.
NAMED_ENUM(CurrencyUpdateChangeReason, Test = -99999, None = -9999, TournamentUserInfoUpdate = -999,
           MergedGameWin = -99, CustomBonus = 0, SendGift, JoinGameBet, GameWin, GameWinSecond, DailyBonus,
           FacebookCredits, ShareInFacebook, FacebookCreditsChargeback, PepsiChipsCampaign, FromOkey, HalvardpayPayment,
           FraudRefund, AchievementReward = 15, GetDurationBonus, LevelChange, AdminUpdate, ClickAndWin, Ruffles,
           BoardCampaign, IosChipIapReward, AndroidChipIapReward, AutoUnban, ChipFromFriendInvite, Dominos,
           FacebookRefund, UserToUserInvite, Event, MobileNumberValidation, MobileInstall, SendChipsToFriend,
           SharePrize, PublishPrize, AndroidRefund, EngineAds, FalimGift, RamazanClickPrize, UnbanFeastGift,
           DailyBonusShare, DailyBonusEngineExtra, AdmobAds, AutoUnbanAdminPhp, TournamentAward, IosTicketIapReward,
           AndroidTicketIapReward, TournamentJoiningRoom, DailyBonusExtraChip, DailyBonusShareByExtraChip,
           DailyBonusEngineExtraByExtraChip, DailyMoneyBonus, TournamentHelpersAvailable, TournamentFreeTicket,
           MoneyWith25mChip, MoneyWith100mChip, TournamentLevelAward, AdmobAdsMoney, MoneyRefund, DeductTournamentChip,
           DeductTournamentMoney, MoneyBy50000Chips, ChipsFor25Money, GiveARetryForTournament,
           TournamentSmileyAvailable, GilletteCampaign, VodafoneCampaign, TournamentBidTicketForFirstPlayer,
           TicketsGiftFor100000Chips, TicketsGiftFor5000000Chips, HadiInstalls, WatchAndPlayGameWin,
           WatchAndPlayGameWinSecond, WatchAndPlayGameLostBonus, WatchAndPlayJoinGame, Yedigun, GiftChips, May1Gift,
           May19Gift, MobileInviteByLink, RivudovoJoinGameBet, RivudovoGameWin, RivudovoGameWinSecond,
           RivudovoGameEndRefundBlockedAmount, RivudovoGameEndExtraChipsForLoser, RivudovoBidTicketForFirstPlayer,
           RivudovoWinnerCommission, CollectFriendGiftChip = 90, EmailVerificationGift, FirstFreeTickets,
           NewUserInitialChips, WithdrawAbusedChips, WithdrawAbusedTickets, WithdrawChipsAutomaticallyCreatedUsers,
           WithdrawTicketsAutomaticallyCreatedUsers, MobileAppRateRewardChips, ManuelCronUnban, ManuelCronUnbanTicket,
           AutoUnbanTicket, GameWinnerCommission, March1, March8, March18, WelcomeChipA, WelcomeChipB,
           ChipByMarketingList, DeductChipByMarketingList, VodafoneOperatorCampaign, Fritolay, GsmOperatorFillPopupGift,
           WatchAndEarnChipOffer, InternationalDayOfPeace, IosChipRefund, IosTicketRefund,
           DeductTournamentChipIosRefund, October29Gift, WebglWelcomeGift, NewYearGift, SeninGuzelHatirina,
           MarchChickenGift, RamadanGift, WatchAndEarnOfferChip, WatchAndEarnOfferTicket, WatchAndEarnOffer2Chip,
           FacebookTicketBuy, FacebookTicketRefund, ChipRefundAbuse, RewardedInterstitial, GamePromotionVideo,
           SocialPackageByPurchaseGiftChip, SocialPackageTrialGiftChip, SocialPackageConvertByTicket,
           SocialPackageConvertByTicketGiftChip, SocialPackageConvertByChip, SocialPackageConvertByChipGiftTicket,
           AdminUpdateTicket, SocialGameJoinGameBet, SocialGameGameWin, SocialGameGameWinSecond,
           SocialPackageAnnouncementGiftChip, Tapjoy, VoiceChatGameJoinGameBet, VoiceChatGameWin,
           VoiceChatGameWinSecond, TapjoyChip, StarryNights, SpinWheelReward, SpinWheelSpinByTicket,
           SpinWheelResetStepsByTicket, IosRefundSpinWheelChipWonByTicket, AndroidRefundSpinWheelChipWonByTicket,
           FbRefundSpinWheelChipWonByTicket, VoiceChatGameWinnerCommission, SocialGameGameWinnerCommission, LeagueBonus,
           InterstitialAdRemoverPackageTicketGift, Rivudovo51JoinGameBet, Rivudovo51GameWin,
           Rivudovo51GameEndRefundBlockedAmount, Rivudovo51GameEndExtraChipsForLoser, Rivudovo51BidTicketForFirstPlayer,
           Rivudovo51WinnerCommission, FortuneTellerSpinWheelReward = 174, FortuneTellerSpinWheelEnterWithChip,
           ExpressEventPlaceBet, ExpressEventWithdrawBet, FortuneTellerRewardCollectChip,
           FortuneTellerCooldownResetWithTicket, FortuneTellerRetryTicketSpent, HuaweiIapPaymentChip,
           HuaweiIapPaymentTicket, HuaweiIapRefundChip, HuaweiIapRefundTicket, HuaweiDeductTournamentRefundChip,
           HuaweiSpinWheelRefundChipWonByTicket, HuaweiVipExtraChipAfterIap, HuaweiVipExtraTicketAfterIap)

// How the client shows a change.
NAMED_ENUM(ChangeCategory, Purchase, Claimable, Instant, InGame, ManuallyHandled)

// One change of a balance, as the server tells it.
struct CurrencyUpdate {
    QString CurrencyType;
    int64_t PreviousAmount = 0;
    int64_t CurrentAmount = 0;
    int32_t ChangeReason = 0;
    QString ChangeReasonCategory;

    FIELDS(CurrencyType, PreviousAmount, CurrentAmount, ChangeReason, ChangeReasonCategory)
};

// A change in the client's own terms.
struct CurrencyUpdateModel {
    ::CurrencyType CurrencyType = ::CurrencyType::Chip;
    int64_t PreviousAmount = 0;
    int64_t CurrentAmount = 0;
    CurrencyUpdateChangeReason ChangeReason = CurrencyUpdateChangeReason::None;
    ::ChangeCategory ChangeCategory = ::ChangeCategory::Instant;
};

// What the server writes as text and numbers. A reason that we do not know is None, a category Instant; a currency that
// we do not know is nothing.
struct CurrencyExtension {
    static std::optional<CurrencyType> AsCurrencyType(const QString& text);
    static QString AsServerString(CurrencyType type);
    static CurrencyUpdateChangeReason AsChangeReasonType(int32_t id);
    static ChangeCategory AsChangeCategory(const QString& text);

    // Whether the player is to see them happen. One of them that is there at once takes the others with it.
    static bool AreAnimated(const std::vector<CurrencyUpdate>& updates);
};
