#include "screens/store/StoreSales.h"

#include "engine/popups/InfoBar.h"
#include "engine/popups/LoadingController.h"
#include "engine/popups/MessagePopup.h"
#include "engine/sound/AudioManager.h"
#include "game/foundation/util/Formats.h"
#include "game/player/CurrentUser.h"
#include "game/social/SocialPackageManager.h"
#include "game/store/BillingManager.h"
#include "game/store/TapjoyManager.h"
#include "screens/doors/TableDoor.h"
#include "screens/hud/HudController.h"

namespace {

constexpr auto lookAgain = 500ms; // until the player sees the menu, a lobby or a table

bool AreTickets(const ProductItem& product) { return product.type == "money" || product.type == "ticket"; }

// The day on which he paid, as he writes it.
QString DayOf(const QString& date) {
    return Localization::CurrentCulture().toString(QDateTime::fromString(date, Qt::ISODate).toLocalTime().date(),
                                                   QLocale::ShortFormat);
}

} // namespace

StoreSales::StoreSales(Client& client) : _client(client) {
    client.billing.OnRetriedTransactionCompleted.Subscribe(lifetime,
                                                           [this](const BillingResult&) { TellWhatHasCome(); });
    client.loggedIn.Subscribe(lifetime, [this](const LoginResponse&) { TellWhatHasCome(); });
}

CurrencyUpdateModel StoreSales::Gain(CurrencyType type, int64_t amount) const {
    const int64_t shown = type == CurrencyType::Chip ? _client.user.Chips : _client.user.Tickets;
    return {type, shown, shown + amount};
}

std::vector<CurrencyUpdateModel> StoreSales::ChangesOf(const ProductItem& product) const {
    return {Gain(AreTickets(product) ? CurrencyType::Ticket : CurrencyType::Chip, product.AmountAsLong())};
}

Task<void> StoreSales::Sell(ProductItem product, AnalyticsEvent event,
                            std::function<bool(const PurchaseEnd& end)> tellStore) {
    const PurchaseEnd end = co_await PurchaseDoor::Instance().Buy(product, event);
    if (end.IsBought() && product.campaign == "SOCIAL_PACKAGE")
        _client.package.OnPurchaseCompleted();
    if (!tellStore(end) && end.IsBought())
        co_await Land(ChangesOf(product));
}

Task<void> StoreSales::Land(std::vector<CurrencyUpdateModel> changes) {
    AudioManager::PlaySfx(SoundType::InAppPurchase, HapticPresetType::LightImpact);
    return HudController::Instance()->PlayAnimation(std::move(changes));
}

bool StoreSales::CanTell() {
    const bool isSeen = HudController::Instance()->IsActive() || TableDoor::Instance().hasTable();
    return isSeen && !LoadingController::Instance().IsActive();
}

// One after another, as soon as the player has arrived somewhere.
Task<void> StoreSales::TellWhatHasCome() {
    if (std::exchange(_isTelling, true))
        co_return;
    const Undo told([this] { _isTelling = false; });
    bool areOffersPaid = true; // if not, they wait for the next login
    while (_client.billing.HasRetriedTransactionInQueue() || (areOffersPaid && _client.tapjoy.HasRewards())) {
        while (!CanTell())
            co_await Delay(lookAgain);
        if (const auto late = _client.billing.PeekNextRetriedTransaction())
            co_await TellLateDelivery(*late);
        else
            areOffersPaid = co_await ClaimOffers();
    }
}

// The goods are his who has bought them. Whoever plays now sees only his own come in.
Task<void> StoreSales::TellLateDelivery(BillingResult result) {
    const bool isHis = result.PurchasingUserId == _client.user.UserId;
    const bool areTickets = result.Type() == ProductType::Ticket;
    const char* const own = areTickets ? "iap_succeeded_later_money" : "iap_succeeded_later";
    const char* const others =
        areTickets ? "iap_succeeded_later_money_other_account" : "iap_succeeded_later_other_account";
    InfoBar::Instance().TriggerMessage(Localization::Localized(isHis ? own : others, {DayOf(result.TransactionDate)}),
                                       InfoKind::Reward);
    _client.billing.ConsumeRetriedTransaction(result);
    if (isHis)
        co_await Land({Gain(areTickets ? CurrencyType::Ticket : CurrencyType::Chip, result.Amount)});
}

Task<bool> StoreSales::ClaimOffers() {
    const auto paid = co_await _client.tapjoy.ClaimRewards();
    if (!paid)
        co_return false;
    co_await GiveOffers(CurrencyType::Chip, paid->chip.total_amount);
    co_await GiveOffers(CurrencyType::Ticket, paid->ticket.total_amount);
    co_return true;
}

Task<void> StoreSales::GiveOffers(CurrencyType type, int64_t amount) {
    if (amount <= 0)
        co_return;
    const bool areChips = type == CurrencyType::Chip;
    TapjoyManager::SendOfferWallOfferCompletedEvent(areChips ? "chip" : "ticket", amount);
    co_await MessagePopup::ShowSuccess(Localization::Localized(
        "offerwall_reward_popup_notify_text",
        {Localization::Localized(areChips ? "fixed_word_chip" : "fixed_word_ticket"), Formats::ChipFormat(amount)}));
    co_await HudController::Instance()->PlayCurrencyChangeAnimation(type, amount);
}
