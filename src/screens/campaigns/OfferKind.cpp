#include "screens/campaigns/OfferKind.h"

bool OfferKind::Sells(const ProductItem& product) const {
    switch (Type) {
    case OfferType::Sale:
        return product.campaign != "DEFAULT";
    case OfferType::Ticket:
        return product.campaign == "RESUME_TO_TOURNAMENT_OFFER";
    case OfferType::AdFree:
        return !product.gift_type.isEmpty();
    default:
        return true;
    }
}

const std::vector<OfferKind>& OfferKind::All() {
    using enum CampaignShowLocation;
    const std::vector afterGames{MainAfterGame, LobbyAfterGame, RiskyLobbyAfterGame, Vorid51LobbyAfterGame};
    static const std::vector<OfferKind> all{
        {.Type = OfferType::Auto,
         .Package = "AUTO_CAMPAIGN",
         .Place = {.Id = 1003, .Priority = 20, .IsDominating = true, .Locations = {MainFirstEnter}},
         .IsSeenReported = true,
         .Time = OfferTime::Fetch,
         .ButtonPriority = 10},
        {.Type = OfferType::Welcome,
         .Package = "AUTO_CAMPAIGN",
         .Place = {.Id = 1003,
                   .Priority = 20,
                   .IsDominating = true,
                   .Locations = afterGames,
                   .LeastLevel = 1,
                   .MostLevel = 3},
         .Art = "store/offer-welcome",
         .IsSeenReported = true,
         .Time = OfferTime::FirstOpening,
         .ButtonPriority = 10},
        {.Type = OfferType::Chip,
         .Package = "CHIP_OFFER",
         .Place = {.Id = 1002, .Priority = 40, .IsDominating = true, .Locations = afterGames},
         .Title = "ui_offer_chip_title",
         .Kingdom = "room",
         .Class = "chip_offer_pop_up",
         .IsSeenReported = true,
         .Time = OfferTime::FirstOpening,
         .ButtonPriority = 10},
        {.Type = OfferType::Sale,
         .Package = "DEFAULT",
         .Place = {.Id = 1001, .Priority = 60, .IsDominating = true, .Locations = {MainFirstEnter}},
         .Kingdom = "room"},
        {.Type = OfferType::Sunday,
         .Package = "SUNDAY_OFFER",
         .Place = {.Id = 1004, .Priority = 13, .Locations = {MainFirstEnter}},
         .Title = "sunday_campaign_button_title",
         .Art = "store/offer-sunday",
         .IsSeenReported = true,
         .Time = OfferTime::Fetch,
         .ButtonPriority = 7,
         .MostExtras = 10'000'000},
        {.Type = OfferType::Chosen,
         .Package = "SENI_SECTIK",
         .Place = {.Id = 1006, .Priority = 11, .Locations = {MainFirstEnter}},
         .Title = "you_chosen_campaign_button_title",
         .Art = "store/offer-you-are-chosen",
         .IsSeenReported = true,
         .Time = OfferTime::Fetch,
         .ButtonPriority = 8,
         .MostExtras = 100'000'000},
        {.Type = OfferType::Ticket,
         .Package = "MONEY",
         .Place = {.Id = 1010, .Priority = 21, .IsAlwaysShown = true, .Locations = {MainAfterTournament}},
         .Title = "ui_offer_ticket_title",
         .Art = "store/tickets-5-three-bundles",
         .Kingdom = "room",
         .Class = "chip_offer_pop_up",
         .BoughtKey = "TicketOfferBought",
         .ShownKey = "TicketOfferCampaignShownTimestamp",
         .DaysBetween = 3},
        {.Type = OfferType::GiftGame,
         .Package = "WATCH_AND_WIN_OFFER",
         .Place = {.Id = 1008, .Priority = 17, .IsAlwaysShown = true, .Locations = afterGames},
         .Title = "ui_offer_gift_game_title",
         .Kingdom = "room",
         .Class = "chip_offer_pop_up",
         .BoughtKey = "WatchAndWinOfferBought",
         .ShownKey = "WatchAndWinOfferPopupShownTimestamp",
         .DaysBetween = 2},
        {.Type = OfferType::DailyBonus,
         .Package = "DAILY_BONUS_EXTRA_CHIP",
         .Place = {.Id = 1005, .Priority = 12, .After = 1000},
         .Title = "ui_offer_bonus_title",
         .Art = "events/daily-chest-open",
         .IsSeenReported = true},
        {.Type = OfferType::AdFree,
         .Package = "INTERSTITIAL_AD_REMOVER",
         .Place = {.Id = 1023, .Priority = 14, .After = 1014, .Locations = afterGames},
         .Title = "ui_offer_ad_free_title",
         .Art = "store/ad-free-shield",
         .IsSeenReported = true},
        {.Type = OfferType::Dlc,
         .Package = "DLC_Campaign",
         .Place = {.Id = 10001, .Priority = 10, .IsDominating = true, .Locations = {MainFirstEnter}},
         .Title = "ui_offer_chip_title",
         .Kingdom = nullptr}};
    return all;
}
