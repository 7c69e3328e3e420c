#include "screens/campaigns/OfferPopup.h"

#include "engine/sound/AudioManager.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/player/CurrentUser.h"
#include "game/social/GameFeaturesManager.h"
#include "game/social/UserProfilePreferencesManager.h"
#include "sdk/core/Saturated.h"

namespace {

constexpr auto countDuration = 900ms;
constexpr int64_t leastDailyBonus = 20'000;
constexpr auto discountBadge = "store/discount-burst-ruby";
constexpr int32_t highestMultiplierBadge = 10;

} // namespace

void OfferView::Show(const OfferFacts& facts) {
    _sheet = facts.Sheet();
    _cards.Set(facts.Cards());
    Q_EMIT changed();
}

void OfferView::ShowSample(OfferType type) {
    const auto kind = std::ranges::find(OfferKind::All(), type, &OfferKind::Type);
    const bool hasCards = type == OfferType::Chip || type == OfferType::Sale;
    const bool isTicket = type == OfferType::Ticket;
    std::vector<ProductItem> products;
    for (const int64_t amount : hasCards ? std::vector{400'000, 1'500'000, 4'000'000} : std::vector{1'500'000}) {
        ProductItem& product = products.emplace_back();
        product = {.id = "sample", .interval = isTicket ? "50" : QString::number(amount), .prices = {.TRY = "149.99"}};
        product.discount = 40;
        product.type = isTicket ? "money" : "chip";
        product.gift_amount = 10;
        if (type == OfferType::Auto || type == OfferType::Sale)
            product.old_interval = QString::number(amount * 4 / 5);
    }
    Show({*kind, Localization::Localized(kind->Title), kind->Art, products, "TRY", "Mert", {3, 7, 24}});
    SetTimeLeft("02:47:15");
}

void OfferView::SetTimeLeft(const QString& rest) {
    _timeLeft = rest;
    Q_EMIT timeChanged();
}

void OfferView::SetPaying(bool isPaying) {
    _isPaying = isPaying;
    Q_EMIT stepChanged();
}

void OfferView::SayFarewell() {
    _saysFarewell = true;
    Q_EMIT stepChanged();
}

Task<void> OfferView::OpenGift(int64_t bought, int64_t extras) {
    return Animate(0, 1, countDuration, QEasingCurve::OutQuad, [this, bought, extras](double share) {
        const auto more = Saturated::Whole<int64_t>(static_cast<double>(extras) * share);
        _extras = Formats::DecimalFormat(more);
        _total = Formats::DecimalFormat(Saturated::Sum(bought, more));
        Q_EMIT stepChanged();
    });
}

// --- The sheet

OfferSheet OfferFacts::Sheet() const {
    OfferSheet sheet{.Title = Title, .Art = Art, .Info = Info()};
    if (Cards().empty())
        Describe(Kind.Type == OfferType::Ticket ? Products.back() : Products.front(), sheet);
    return sheet;
}

std::vector<StoreProductRow> OfferFacts::Cards() const {
    const OfferType type = Kind.Type;
    if (Products.size() < 2 || (type != OfferType::Chip && type != OfferType::Sale && type != OfferType::Dlc))
        return {};
    std::vector<ProductItem> products = Products;
    std::ranges::sort(products, {}, &ProductItem::AmountAsLong);
    auto cards = StoreProductRow::OfChips(products, Currency);
    for (size_t i = 0; type == OfferType::Chip && i < cards.size(); ++i)
        cards[i].UsualPrice = products[i].discount >= 1 ? products[i].OldPrice(Currency) : "";
    if (type == OfferType::Sale)
        std::ranges::reverse(cards);
    return cards;
}

// For an offer that shows a single product.
void OfferFacts::Describe(const ProductItem& product, OfferSheet& sheet) const {
    sheet.Product = product.id;
    sheet.Currency = product.ProductType() == ProductType::Ticket ? "ui/icons/ticket" : "ui/icons/chip";
    sheet.Usual = product.AmountBeforeCampaign().value_or(QString());
    sheet.Amount = product.Amount().value_or(QString());
    sheet.Price = product.Price(Currency);
    if (product.discount >= 1) {
        sheet.OldPrice = product.OldPrice(Currency);
        sheet.Badge = discountBadge;
        sheet.Discount =
            Localization::Localized("percentage_text", {QString::number(Saturated::Whole<int32_t>(product.discount))});
    }
    if (Kind.Type == OfferType::DailyBonus) {
        const bool hasBadge = Bonus.multiplier >= 2 && Bonus.multiplier <= highestMultiplierBadge;
        sheet.Badge = hasBadge ? QString("events/multiplier-orange-%1").arg(Bonus.multiplier) : "";
        sheet.Discount = "";
        sheet.Duration = Localization::Localized("bonus_chip_offer_duration_badge_text",
                                                 {Formats::DecimalFormat(Bonus.duration_in_days)});
    } else if (Kind.Type == OfferType::AdFree) {
        sheet.Tickets = Formats::DecimalFormat(product.gift_amount);
    } else if (Kind.Type == OfferType::Chosen) {
        sheet.Name = Player;
        sheet.Farewell = Localization::Localized("you_chosen_campaign_closing_title", {sheet.Price});
    }
}

QString OfferFacts::Info() const {
    const ProductItem& product = Products.front();
    const QString amount = product.Amount().value_or(QString());
    if (Kind.MostExtras > 0)
        return Localization::Localized("you_chosen_campaign_title", {amount, Formats::DecimalFormat(Kind.MostExtras)});
    if (Kind.Type == OfferType::AdFree)
        return Localization::Localized("ad_free_pop_up_description",
                                       {Formats::ChipFormat(product.AmountAsLong(), {.ShortensFromBillions = true}),
                                        Formats::DecimalFormat(product.gift_amount)});
    if (Kind.Type != OfferType::DailyBonus)
        return "";
    const QString days = Formats::DecimalFormat(Bonus.duration_in_days);
    return Localization::Localized("bonus_chip_offer_info_text", {Formats::DecimalFormat(leastDailyBonus), days,
                                                                  Formats::DecimalFormat(Bonus.multiplier)})
           + '\n'
           + Localization::Localized("bonus_chip_offer_extra_info_text",
                                     {Formats::DecimalFormat(Bonus.interval_in_hours), days});
}

// --- The popup

PanelRow OfferPopup::Row() {
    return {PanelName::AutoCampaignView,
            QUrl("qrc:/qt/qml/Okey/Campaigns/OfferPanel.qml"),
            {Layer::UI, 9},
            [](PanelView& panel) { qobject_cast<OfferView*>(&panel)->ShowSample(OfferType::Auto); }};
}

void OfferPopup::OnViewLoaded() {
    Fill();
    const auto showTime = [this] {
        const auto end = _offer.Time();
        view->SetTimeLeft(end && !_offer.IsBought() ? OfferButton{.End = end}.Description() : "");
    };
    showTime();
    _second.EachSecond([this, showTime] {
        if (view)
            showTime();
    });
    On(&OfferView::buyPressed, [this](const QString& id) { Buy(id); });
    On(&OfferView::collectPressed, [this] { Collect(); });
}

void OfferPopup::Fill() {
    if (_offer.Products().empty())
        return; // the player has logged out
    view->Show({_offer.kind, _offer.Title(), _offer.Art(), _offer.Products(), _client.user.Currency,
                _client.profiles.NameFormat(_client.user.UserId, _client.user.Name),
                _client.features.DailyBonusExtraChipPackage().data.value_or(DailyBonusOfferInfo())});
}

// Also called by the cross. During a payment the popup stays, and a specially chosen player is asked once more.
bool OfferPopup::OnBack() {
    if (_isPaying)
        return true;
    if (!_offer.IsBought()) {
        _offer.Track("close");
        if (_offer.kind.Type == OfferType::Chosen && !std::exchange(_hasSaidFarewell, true)) {
            view->SayFarewell();
            return true;
        }
    }
    Close();
    return true;
}

Task<void> OfferPopup::Buy(QString id) {
    const auto products = _offer.Products();
    const auto product = std::ranges::find(products, id, &ProductItem::id);
    if (product == products.end() || std::exchange(_isPaying, true))
        co_return;
    view->SetPaying(true);
    const bool isBought = co_await _offer.Buy(*product);
    _isPaying = false;
    if (!view)
        co_return;
    view->SetPaying(false);
    if (!isBought)
        co_return;
    if (_offer.kind.MostExtras == 0)
        co_return Collect();
    view->SetTimeLeft("");
    AudioManager::PlaySfx(SoundType::CampaignGiftbox);
    co_await view->OpenGift(product->AmountAsLong(), _offer.Extras());
}

void OfferPopup::Collect() {
    _isCollected = true;
    Close();
}

#include "moc_OfferPopup.cpp"
