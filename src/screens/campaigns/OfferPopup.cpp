#include "screens/campaigns/OfferPopup.h"

#include "engine/sound/AudioManager.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/player/CurrentUser.h"
#include "game/social/GameFeaturesManager.h"
#include "game/social/UserProfilePreferencesManager.h"

namespace {

constexpr auto countDuration = 900ms;
constexpr int64_t leastDailyBonus = 20'000;
constexpr auto discountBadge = "store/discount-burst-ruby";
constexpr int32_t highestMultiplierBadge = 10;

} // namespace

void OfferView::Show(const OfferSheet& sheet, std::vector<StoreProductRow> cards) {
    _sheet = sheet;
    _cards.Set(std::move(cards));
    Q_EMIT changed();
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
        const auto more = static_cast<int64_t>(static_cast<double>(extras) * share);
        _extras = Formats::DecimalFormat(more);
        _total = Formats::DecimalFormat(bought + more);
        Q_EMIT stepChanged();
    });
}

PanelRow OfferPopup::Row() {
    return {PanelName::AutoCampaignView,
            QUrl("qrc:/qt/qml/Okey/Campaigns/OfferPanel.qml"),
            {Layer::UI, 9},
            [](PanelView& panel) {
                auto& view = *qobject_cast<OfferView*>(&panel);
                view.Show({.Title = Localization::Localized("special_discount"),
                           .Art = "store/offer-chips",
                           .Product = "sample",
                           .Usual = Formats::DecimalFormat(1'000'000),
                           .Amount = Formats::DecimalFormat(1'500'000),
                           .Badge = discountBadge,
                           .Discount = Localization::Localized("percentage_text", {"40"}),
                           .OldPrice = "₺249,99",
                           .Price = "₺149,99"},
                          {});
                view.SetTimeLeft("02:47:15");
            }};
}

void OfferPopup::OnViewLoaded() {
    Fill();
    const auto showTime = [this] {
        const auto end = _offer.Time();
        view->SetTimeLeft(end && !_offer.IsBought() ? OfferButton{.End = end}.Description() : "");
    };
    showTime();
    _second.Repeat(1s, [this, showTime] {
        if (view)
            showTime();
    });
    On(&OfferView::buyPressed, [this](const QString& id) { Buy(id); });
    On(&OfferView::collectPressed, [this] { Collect(); });
}

void OfferPopup::Fill() {
    const std::vector<ProductItem> products = _offer.Products();
    if (products.empty())
        return; // another player has come
    const OfferType type = _offer.kind.Type;
    OfferSheet sheet{.Title = _offer.Title(), .Art = _offer.Art(), .Info = Info()};
    if (products.size() > 1 && (type == OfferType::Chip || type == OfferType::Sale || type == OfferType::Dlc))
        return view->Show(sheet, CardsOf(products));
    Describe(type == OfferType::Ticket ? products.back() : products.front(), sheet);
    view->Show(sheet, {});
}

std::vector<StoreProductRow> OfferPopup::CardsOf(std::vector<ProductItem> products) const {
    const QString& currency = _client.user.Currency;
    std::ranges::sort(products, {}, &ProductItem::AmountAsLong);
    auto cards = StoreProductRow::OfChips(products, currency);
    for (size_t i = 0; _offer.kind.Type == OfferType::Chip && i < cards.size(); ++i)
        cards[i].UsualPrice = products[i].discount >= 1 ? products[i].OldPrice(currency) : "";
    if (_offer.kind.Type == OfferType::Sale)
        std::ranges::reverse(cards);
    return cards;
}

// The only one that is offered.
void OfferPopup::Describe(const ProductItem& product, OfferSheet& sheet) const {
    const QString& currency = _client.user.Currency;
    sheet.Product = product.id;
    sheet.Currency = product.ProductType() == ProductType::Ticket ? "ui/icons/ticket" : "ui/icons/chip";
    sheet.Usual = product.AmountBeforeCampaign().value_or(QString());
    sheet.Amount = product.Amount().value_or(QString());
    sheet.Price = product.Price(currency);
    if (product.discount >= 1) {
        sheet.OldPrice = product.OldPrice(currency);
        sheet.Badge = discountBadge;
        sheet.Discount =
            Localization::Localized("percentage_text", {QString::number(static_cast<int>(product.discount))});
    }
    if (_offer.kind.Type == OfferType::DailyBonus) {
        const DailyBonusOfferInfo info = Multiplier();
        const bool hasBadge = info.multiplier >= 2 && info.multiplier <= highestMultiplierBadge;
        sheet.Badge = hasBadge ? QString("events/multiplier-orange-%1").arg(info.multiplier) : "";
        sheet.Discount = "";
        sheet.Duration = Localization::Localized("bonus_chip_offer_duration_badge_text",
                                                 {Formats::DecimalFormat(info.duration_in_days)});
    } else if (_offer.kind.Type == OfferType::AdFree) {
        sheet.Tickets = Formats::DecimalFormat(product.gift_amount);
    } else if (_offer.kind.Type == OfferType::Chosen) {
        sheet.Name = _client.profiles.NameFormat(_client.user.UserId, _client.user.Name);
        sheet.Farewell = Localization::Localized("you_chosen_campaign_closing_title", {sheet.Price});
    }
}

QString OfferPopup::Info() const {
    const ProductItem& product = _offer.Products().front();
    const QString amount = product.Amount().value_or(QString());
    if (_offer.kind.MostExtras > 0)
        return Localization::Localized("you_chosen_campaign_title",
                                       {amount, Formats::DecimalFormat(_offer.kind.MostExtras)});
    if (_offer.kind.Type == OfferType::AdFree)
        return Localization::Localized("ad_free_pop_up_description",
                                       {Formats::ChipFormat(product.AmountAsLong(), false, false, true),
                                        Formats::DecimalFormat(product.gift_amount)});
    if (_offer.kind.Type != OfferType::DailyBonus)
        return "";
    const DailyBonusOfferInfo info = Multiplier();
    const QString days = Formats::DecimalFormat(info.duration_in_days);
    return Localization::Localized("bonus_chip_offer_info_text", {Formats::DecimalFormat(leastDailyBonus), days,
                                                                  Formats::DecimalFormat(info.multiplier)})
           + '\n'
           + Localization::Localized("bonus_chip_offer_extra_info_text",
                                     {Formats::DecimalFormat(info.interval_in_hours), days});
}

DailyBonusOfferInfo OfferPopup::Multiplier() const {
    return _client.features.DailyBonusExtraChipPackage().data.value_or(DailyBonusOfferInfo());
}

// The cross does the same. Nothing leads away from a payment, and who is chosen is asked once more.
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
