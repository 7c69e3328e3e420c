#include "screens/store/StoreView.h"

#include "game/foundation/util/Formats.h"

void StoreView::SetTabs(std::vector<StoreTabRow> tabs) { _tabs.Set(std::move(tabs)); }

void StoreView::ShowProducts(StoreSection section, std::optional<std::vector<StoreProductRow>> products,
                             bool hasVipExtras, const Offers& offers) {
    _section = section;
    _isWaiting = !products;
    _products.Set(std::move(products).value_or(std::vector<StoreProductRow>()));
    _hasVipExtras = hasVipExtras;
    _hasOffers = offers.IsAvailable;
    _areOffersOpen = offers.IsOpen;
    _offersBadge = offers.Badge;
    Q_EMIT changed();
}

void StoreView::ShowPackage(const PackageSheet& package) {
    _section = StoreSection::SocialPackage;
    _package = package;
    Q_EMIT changed();
}

void StoreView::ShowBrand(StoreSection section, const QString& text, bool hasLink) {
    _section = section;
    _brandText = text;
    _hasBrandLink = hasLink;
    Q_EMIT changed();
}

void StoreView::SetCountdown(const QStringList& countdown) {
    _countdown = countdown;
    Q_EMIT countdownChanged();
}

void StoreView::SetBalances(int64_t chips, int64_t tickets) {
    _chips = Formats::ChipFormat(chips, {.ShortensFromBillions = true});
    _tickets = Formats::ChipFormat(tickets);
    Q_EMIT changed();
}

void StoreView::SetVipProgress(const VipModel& model) {
    if (!model.IsValid())
        return;
    const VipProgressData progress = model.GetProgressData();
    _vipGrade = static_cast<int>(progress.GradeType) + 1;
    _vipName = VipGradeExtension::GetLocalizedString(progress.GradeType);
    Q_EMIT changed();
    Q_EMIT vipChanged(double(progress.CurrentValue), double(progress.RequiredValue));
}

void StoreView::SetBusy(bool isBusy) {
    _isBusy = isBusy;
    Q_EMIT changed();
}

void StoreView::Prompt(const QString& productId) {
    _promptedProduct = productId;
    Q_EMIT changed();
}

#include "moc_StoreView.cpp"
