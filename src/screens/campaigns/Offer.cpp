/*
 * Carries one store offer from the login that brings its products to its purchase or the end of
 * its time. Begin resets the state for each login, and the campaign row decides when Show may
 * present the popup. Buy can outlast that popup: the goods are then landed from Buy, otherwise
 * Show returns them as a flight. While _isPaying is set, the end of the time has no effect, and
 * Buy makes up for it if the payment fails. EndSale is the common end of a purchase made now and
 * one completed late.
 */
#include "screens/campaigns/Offer.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/player/CurrentUser.h"
#include "game/player/analytics/Analytics.h"
#include "game/store/BillingManager.h"
#include "game/store/ProductInventory.h"
#include "screens/campaigns/OfferPopup.h"
#include "screens/doors/PurchaseDoor.h"
#include "screens/doors/ReminderFacts.h"
#include "sdk/core/Saturated.h"
#include "sdk/core/threading/TimeUtil.h"

namespace {

struct SaleLook {
    const char* Campaign; // as the products name it
    const char* Title;
    const char* Art;
};
constexpr std::array saleLooks{SaleLook{"FEAST", "ui_offer_feast_title", "store/gift-open"},
                               SaleLook{"VALENTINE_DAY", "ui_offer_valentine_title", "ui/icons/heart"}};

// The first product alone decides the look. Null means that the kind's own title and art are used.
const SaleLook* LookOf(const Offer& offer) {
    if (offer.kind.Type != OfferType::Sale || offer.Products().empty())
        return nullptr;
    const auto look = std::ranges::find(saleLooks, offer.Products().front().campaign, &SaleLook::Campaign);
    return look == saleLooks.end() ? nullptr : &*look;
}

} // namespace

// Row reads kind, so kind must stay declared before campaign in the class: members are initialised
// in the order of their declaration.
Offer::Offer(Client& client, const OfferKind& kind)
    : kind(kind),
      campaign(Campaigns::Instance().Add(Row())),
      _client(client) {}

Campaign Offer::Row() {
    Campaign row = kind.Place;
    row.IsActive = [this] { return IsActive(); };
    // Normally one opening per login: _wasOpened is cleared only by Begin, unless comesAgain lifts
    // this limit.
    row.MayOpen = [this] { return (!_wasOpened || comesAgain) && !IsPaymentOpen() && IsDay() && mayOpen(); };
    row.Show = [this] { return Show(); };
    if (kind.ButtonPriority > 0)
        row.Button = [this] {
            // An offer without a time has no button, even if its kind has a button priority.
            return _end ? std::optional(OfferButton{kind.ButtonPriority, kind.Art, Title(), _end}) : std::nullopt;
        };
    if (kind.Type == OfferType::Sale)
        row.IsSale = [this] { return IsActive(); };
    return row;
}

void Offer::Begin(std::vector<ProductItem> products, std::optional<std::chrono::milliseconds> rest) {
    std::erase_if(products, [this](const ProductItem& product) { return !kind.Sells(product); });
    _products = std::move(products);
    if (std::exchange(_end, std::nullopt))
        Remind({});
    // Otherwise the timer of an earlier login could end the new offer.
    _time.Cancel();
    _bought.reset();
    // _isPaying is left alone: a payment begun before this login may still be running, and Buy
    // resets the flag itself.
    _isSold = _wasOpened = false;
    // Walks a copy, since OnPaidLate leads to onBought, which may begin or end the offer and so
    // replace _products.
    for (const ProductItem& product : std::vector(_products)) {
        if (_client.products.IsPaid(product.id))
            OnPaidLate(product.id);
    }
    // Without a rest no time starts here; the offer is then unlimited, or its time starts with the
    // first opening.
    if (rest && !_products.empty() && !IsBought())
        StartTime(*rest);
}

void Offer::FollowPrices() {
    for (ProductItem& product : _products) {
        // Only the store's part is replaced; a product missing from the catalog keeps what it had.
        if (const ProductItem* priced = _client.billing.Catalog().GetItemByProductId(product.id))
            product.Store = priced->Store;
    }
    if (const auto popup = _popup.lock())
        popup->ShowPrices();
}

// The device reminds an absent player shortly before the offer ends.
void Offer::Remind(std::optional<std::chrono::milliseconds> rest) const {
    if (kind.Type != OfferType::Auto)
        return;
    ReminderFacts::Instance().TellOffer(rest ? std::optional(std::chrono::floor<std::chrono::seconds>(*rest))
                                             : std::nullopt);
}

void Offer::StartTime(std::chrono::milliseconds rest) {
    _end.emplace(rest);
    Remind(rest);
    // A rest of zero or less still goes through the timer, as 1 ms, so that RunOut follows this
    // call instead of running inside it.
    _time.Start(std::max(rest, 1ms), [this] { RunOut(); });
    Campaigns::Instance().Refresh();
}

void Offer::RunOut() {
    // A payment in progress may still succeed, so the popup stays; Buy calls RunOut again if it
    // fails.
    if (_isPaying || _isSold)
        return;
    if (const auto popup = _popup.lock())
        popup->Close();
    Campaigns::Instance().Refresh();
}

bool Offer::WasBoughtBefore() const { return _client.prefs.GetBool(kind.BoughtKey); }

// The store refuses to sell a product whose last payment is still open.
bool Offer::IsPaymentOpen() const {
    return std::ranges::any_of(
        _products, [this](const ProductItem& product) { return _client.billing.HasOpenPayment(product.id); });
}

// Counts calendar days, not hours: with DaysBetween at 3, an offer shown on Monday is held back on
// Wednesday and may come on Thursday. Without a key or a stored time, any day will do.
bool Offer::IsDay() const {
    const int64_t shown = kind.ShownKey ? _client.prefs.GetLong(kind.ShownKey) : 0;
    const QDate day = TimeUtil::TimestampToDateTime(shown).toLocalTime().date();
    const qint64 passed = day.daysTo(TimeUtil::CurrentDateTime().toLocalTime().date());
    return shown < 1 || passed < 0 || passed >= kind.DaysBetween; // below 0 the clock was once ahead
}

QString Offer::Title() const {
    const SaleLook* sale = LookOf(*this);
    return Localization::Localized(sale ? sale->Title : kind.Title);
}

QString Offer::Art() const {
    const SaleLook* sale = LookOf(*this);
    return sale ? sale->Art : kind.Art;
}

void Offer::Track(const char* deed, const ProductItem* product) const {
    Analytics::Track({.Counter = "offer",
                      .Kingdom = EventUnit().Add("campaign_type").Add(QString(kind.Package).toLower()),
                      .Phylum = deed,
                      .Family = product ? EventUnit().Add("package_name").Add(product->id).ToString() : QString(),
                      .Genus = Analytics::GetUserInfo()});
}

Task<Campaign::Flight> Offer::Show() {
    // Asked before _wasOpened is set, so a refusal does not use up this login's opening.
    if (!isDue())
        co_return std::nullopt;
    // The exchange stands first so that the flag is set for every kind, while the time starts at
    // the first opening only.
    if (!std::exchange(_wasOpened, true) && kind.Time == OfferTime::FirstOpening && timeFromOpening)
        StartTime(*timeFromOpening);
    if (kind.ShownKey)
        _client.prefs.SetLong(kind.ShownKey, TimeUtil::CurrentTimestamp());
    if (kind.IsSeenReported)
        Track("see");
    const auto popup = Make<OfferPopup>(_client, *this);
    // Held weakly: FollowPrices, RunOut and Buy can reach the popup while it exists without
    // keeping it alive.
    _popup = popup;
    const Undo held = HudController::HoldBalances(); // until the goods fly
    co_await Campaigns::Instance().Present(popup);
    if (!popup->IsCollected())
        co_return std::nullopt;
    co_return HudController::Instance()->LandGoods(Gains());
}

// Needs _bought, so it may be called only after a purchase. A product of 1000 with 200 extras
// gives 1200 in one currency; an AdFree offer adds its gift amount as tickets.
std::vector<BalanceChange> Offer::Gains() const {
    const int64_t amount = Saturated::Sum(_bought->AmountAsLong(), _extras);
    if (kind.Type == OfferType::AdFree)
        return {{CurrencyType::Chip, amount}, {CurrencyType::Ticket, _bought->gift_amount}};
    return {{_bought->ProductType() == ProductType::Ticket ? CurrencyType::Ticket : CurrencyType::Chip, amount}};
}

Task<bool> Offer::Buy(ProductItem product) {
    if (_isPaying || IsBought()) {
        co_await PurchaseDoor::Instance().WaitForEnd(); // of what he has begun before a lost connection
        co_return false;
    }
    // Show may put a newer popup into _popup during the payment, so the one that started it is
    // remembered separately.
    const std::weak_ptr<OfferPopup> buyer = _popup;
    const Undo held = HudController::HoldBalances();
    _isPaying = true;
    Undo isPaying([this] { _isPaying = false; });
    // Cleared and subscribed before the purchase starts, so extras of an earlier one are not
    // counted again and the new data is not missed.
    _extras = 0;
    Lifetime paying;
    _client.billing.OnCampaignVerificationDataReceived.Subscribe(paying, [this](const CampaignVerificationData& data) {
        _extras = kind.Type == OfferType::Sunday   ? data.sunday_offer.extra_chip
                  : kind.Type == OfferType::Chosen ? data.seni_sectik.extra_chip
                                                   : 0;
    });
    std::optional<AnalyticsEvent> event;
    if (kind.Kingdom)
        event = {.Kingdom = kind.Kingdom,
                 .Phylum = EventUnit().Add("offer_name").Add(QString(kind.Package).toLower()),
                 .Class = kind.Class};
    const Task<PurchaseEnd> purchase = PurchaseDoor::Instance().Buy(product, event);
    if (event)
        Track("click", &product);
    const bool isBought = (co_await purchase).IsBought();
    // Released by hand, because HasRunOut and RunOut both treat the offer as running while this is
    // set.
    isPaying = {};
    if (!isBought) {
        if (HasRunOut())
            RunOut();
        co_return false;
    }
    // Set before the sale ends and the goods are landed, since Gains reads it.
    _bought = product;
    if (event)
        Track("purchase", &product);
    EndSale();
    // The popup that began the purchase is still there, so the goods are left to it and fly when
    // Show returns.
    if (const auto popup = buyer.lock(); popup && popup->IsActive())
        co_return true;
    // Another popup of this offer may have opened meanwhile; it must not go on offering what is
    // already sold.
    if (const auto next = _popup.lock())
        next->Close();
    HudController::Instance()->LandGoods(Gains());
    co_return true;
}

// An earlier payment for one of the products was completed late. Products of a sale may be bought again.
void Offer::OnPaidLate(const QString& productId) {
    // _isSold also keeps a second report of the same payment from running onBought twice.
    if (_isSold || kind.Type == OfferType::Sale
        || std::ranges::find(_products, productId, &ProductItem::id) == _products.end())
        return;
    EndSale();
    // During a payment the popup is left to Buy, which still needs it for the outcome.
    if (const auto popup = _popup.lock(); popup && !_isPaying)
        popup->Close();
}

// After this purchase, or after an earlier one that was completed late.
void Offer::EndSale() {
    // Set before onBought and Refresh, so that whatever asks from there already finds the offer
    // inactive.
    _isSold = true;
    Remind({});
    // With a key the purchase is remembered beyond this login; without one, the next Begin may
    // offer the products again.
    if (kind.BoughtKey)
        _client.prefs.SetBool(kind.BoughtKey, true);
    onBought();
    Campaigns::Instance().Refresh();
}
