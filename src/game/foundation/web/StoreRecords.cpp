#include "game/foundation/web/StoreRecords.h"

#include "game/foundation/util/Formats.h"

#include <algorithm>

namespace {

int64_t NumberOfDigits(QString text) {
    text.removeIf([](QChar letter) { return letter < '0' || letter > '9'; });
    return text.toLongLong();
}

std::optional<int64_t> WholeNumber(const QString& text) {
    bool isNumber = false;
    const int64_t number = text.trimmed().toLongLong(&isNumber);
    return isNumber ? std::optional(number) : std::nullopt;
}

const QString& PriceIn(const ProductPrice& prices, const QString& currency) {
    return currency == "TRY" ? prices.TRY : currency == "EUR" ? prices.EUR : prices.USD;
}

} // namespace

int64_t ProductItem::AmountAsLong() const { return vip_interval != 0 ? vip_interval : NumberOfDigits(interval); }

std::optional<QString> ProductItem::Amount() const {
    const auto amount = WholeNumber(interval);
    return amount ? std::optional(Formats::DecimalFormat(*amount)) : std::nullopt;
}

std::optional<QString> ProductItem::AmountBeforeCampaign() const {
    const auto amount = WholeNumber(old_interval);
    return amount && *amount > 0 ? std::optional(Formats::DecimalFormat(*amount)) : std::nullopt;
}

QString ProductItem::VipAmount() const { return Formats::DecimalFormat(vip_interval); }

bool ProductItem::HasVipAdvantage() const { return vip_interval >= 1 && vip_interval > NumberOfDigits(interval); }

QString ProductItem::UserCurrency(const QString& playersCurrency) const {
    if (Store && !Store->Currency.isEmpty() && Store->Amount != 0)
        return Store->Currency;
    const QString wanted = playersCurrency == "EUR" || playersCurrency == "USD" ? playersCurrency : "TRY";
    return PriceIn(prices, wanted).isEmpty() ? "USD" : wanted;
}

double ProductItem::RawPrice(const QString& playersCurrency) const {
    if (Store && Store->Amount != 0)
        return Store->Amount;
    return PriceIn(prices, UserCurrency(playersCurrency)).toDouble();
}

double ProductItem::PriceBeforeDiscount(const QString& playersCurrency) const {
    const double price = RawPrice(playersCurrency);
    return discount < 100 ? price / (100 - double(discount)) * 100 : price;
}

QString ProductItem::Price(const QString& playersCurrency) const {
    return Formats::LocalizedPriceString(static_cast<float>(RawPrice(playersCurrency)), UserCurrency(playersCurrency));
}

QString ProductItem::OldPrice(const QString& playersCurrency) const {
    return Formats::LocalizedPriceString(static_cast<float>(PriceBeforeDiscount(playersCurrency)),
                                         UserCurrency(playersCurrency));
}

QString ProductItem::PriceAmountForTracking(const QString& playersCurrency) const {
    QString amount = QString::number(RawPrice(playersCurrency), 'f', 2);
    while (amount.endsWith('0'))
        amount.chop(1);
    return amount.endsWith('.') ? amount.chopped(1) : amount;
}

FetchProductsResponse::FetchProductsResponse() {
    const auto name = [](const char* key, ProductPackage& package) { package.name = key; };
    Fields(name);
}

std::vector<const ProductPackage*> FetchProductsResponse::AllPackages() const {
    std::vector<const ProductPackage*> packages;
    const auto collect = [&](const char*, const ProductPackage& package) { packages.push_back(&package); };
    ReadFields(*this, collect);
    return packages;
}

std::vector<ProductItem> FetchProductsResponse::AllProducts() const {
    std::vector<ProductItem> all;
    for (const ProductPackage* package : AllPackages())
        all.insert(all.end(), package->products.begin(), package->products.end());
    return all;
}

const ProductPackage* FetchProductsResponse::Find(const QString& name) const {
    for (const ProductPackage* package : AllPackages()) {
        if (!package->products.empty() && package->name == name)
            return package;
    }
    return nullptr;
}
