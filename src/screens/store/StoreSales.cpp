#include "screens/store/StoreSales.h"

#include "game/foundation/util/Formats.h"
#include "game/player/CurrentUser.h"
#include "game/social/SocialPackageManager.h"
#include "game/store/BillingManager.h"
#include "game/store/TapjoyManager.h"
#include "screens/doors/Leisure.h"

namespace {

CurrencyType SoldCurrency(const ProductItem& product) {
    return product.type == "money" || product.type == "ticket" ? CurrencyType::Ticket : CurrencyType::Chip;
}

// The time of a payment, written as that of the next daily bonus. Day and hour stay on one line.
QString TimeOf(const QString& date) {
    return QDateTime::fromString(date, Qt::ISODate).toLocalTime().toString(u"dd.MM.yyyy\u00A0HH:mm");
}

} // namespace

StoreSales::StoreSales(Client& client) : _client(client) {
    using enum CampaignShowLocation;
    const std::vector menu{MainFirstEnter, MainAfterGame, MainAfterLobby, MainAfterTutorial, MainAfterTournament};
    std::vector menuAndTable = menu;
    menuAndTable.push_back(Game);
    const Campaign& late =
        Campaigns::Instance().Add({.Id = 1012,
                                   .Priority = 90,
                                   .IsAlwaysShown = true,
                                   .Locations = menuAndTable,
                                   .MayOpen = [&client] { return client.billing.HasRetriedTransactionInQueue(); },
                                   .Show = [this] { return TellLateDeliveries(); }});
    Campaigns::Instance().Add({.Id = 1015,
                               .Priority = 9,
                               .IsAlwaysShown = true,
                               .Locations = menu,
                               .MayOpen = [&client] { return client.tapjoy.HasRewards(); },
                               .Show = [this] { return ClaimOffers(); }});
    client.billing.OnRetriedTransactionCompleted.Subscribe(
        lifetime, [&late](const BillingResult&) { Campaigns::Instance().Report(late); });
}

BalanceChange StoreSales::ChangeOf(const ProductItem& product) {
    return {SoldCurrency(product), product.AmountAsLong()};
}

Task<void> StoreSales::Sell(ProductItem product, AnalyticsEvent event, bool isAtTable,
                            std::function<bool(const PurchaseEnd& end)> tellStore) {
    const Undo held = HudController::HoldBalances();
    const PurchaseEnd end = co_await PurchaseDoor::Instance().Buy(product, event, isAtTable);
    if (end.IsBought() && product.campaign == "SOCIAL_PACKAGE")
        _client.package.OnPurchaseCompleted();
    if (!tellStore(end) && end.IsBought())
        co_await HudController::Instance()->LandGoods({ChangeOf(product)});
}

// Tells of payments that were completed late. The balance already contains them, and only the buyer sees them fly.
Task<Campaign::Flight> StoreSales::TellLateDeliveries() {
    const Undo held = HudController::HoldBalances();
    while (const auto result = _client.billing.PeekNextRetriedTransaction()) {
        const bool isOwn = result->PurchasingUserId == _client.user.UserId;
        const bool areTickets = result->Type() == ProductType::Ticket;
        const char* const own = areTickets ? "iap_succeeded_later_money" : "iap_succeeded_later";
        const char* const others =
            areTickets ? "iap_succeeded_later_money_other_account" : "iap_succeeded_later_other_account";
        _client.billing.ConsumeRetriedTransaction(*result);
        Question news =
            Question::Success(Localization::Localized(isOwn ? own : others, {TimeOf(result->TransactionDate)}));
        news.closesWithBackKey = true;
        co_await Leisure::Ask(*this, news); // it is no offer: the buyer reads it also if the table closes meanwhile
        if (isOwn)
            co_await HudController::Instance()->LandGoods(
                {{areTickets ? CurrencyType::Ticket : CurrencyType::Chip, result->Amount}}, 0ms);
    }
    co_return std::nullopt;
}

// If the service does not pay now, the next place tries again.
Task<Campaign::Flight> StoreSales::ClaimOffers() {
    const Undo held = HudController::HoldBalances();
    if (const auto paid = co_await _client.tapjoy.ClaimRewards()) {
        co_await GiveOffers(CurrencyType::Chip, paid->chip.total_amount);
        co_await GiveOffers(CurrencyType::Ticket, paid->ticket.total_amount);
    }
    co_return std::nullopt;
}

Task<void> StoreSales::GiveOffers(CurrencyType type, int64_t amount) {
    if (amount <= 0)
        co_return;
    const bool areChips = type == CurrencyType::Chip;
    TapjoyManager::SendOfferWallOfferCompletedEvent(areChips ? "chip" : "ticket", amount);
    co_await Campaigns::Instance().Ask(Question::Success(Localization::Localized(
        "offerwall_reward_popup_notify_text",
        {Localization::Localized(areChips ? "fixed_word_chip" : "fixed_word_ticket"), Formats::ChipFormat(amount)})));
    co_await HudController::Instance()->PlayCurrencyChangeAnimation(type, amount);
}
