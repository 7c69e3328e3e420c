#include "screens/store/StoreRows.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/social/SocialPackageManager.h"

namespace {

constexpr std::array chipPictures{"1-handful", "2-two-stacks", "3-three-stacks", "4-sack",
                                  "5-tray",    "6-chest",      "7-great-chest",  "8-treasure-room"};
constexpr std::array ticketPictures{"1-single", "2-fan", "3-bundle", "4-roll", "5-three-bundles", "6-case"};
constexpr size_t favourite = 3;
constexpr int64_t secondsOfADay = 24 * 60 * 60;

// From small to large; with fewer products the ones in the middle are left out.
template <size_t Count>
QString PictureFor(const std::array<const char*, Count>& pictures, const char* kind, size_t place, size_t products) {
    const bool isOfSmallOnes = place < (products + 1) / 2;
    const size_t fromEnd = products - 1 - place;
    return QString("store/%1-%2").arg(kind, pictures.at(isOfSmallOnes ? place : Count - 1 - fromEnd));
}

QString WordOf(const char* chips, const char* tickets, SocialPackageConvertType type) {
    return Localization::Localized(type == SocialPackageConvertType::chip ? chips : tickets);
}

} // namespace

std::vector<StoreProductRow> StoreProductRow::OfChips(const std::vector<ProductItem>& products,
                                                      const QString& currency) {
    const size_t count = std::min(products.size(), chipPictures.size());
    std::vector<StoreProductRow> rows;
    for (size_t i = 0; i < count; ++i) {
        const ProductItem& product = products[i];
        const QString amount = product.Amount().value_or(QString());
        StoreProductRow row{.Product = product.id,
                            .Art = PictureFor(chipPictures, "chips", i, count),
                            .Amount = amount,
                            .Price = product.Price(currency),
                            .IsFavourite = i == favourite};
        if (const auto before = product.AmountBeforeCampaign()) {
            row.Usual = *before;
            row.Better = "sale"; // without VIP points
        } else if (product.vip_point != 0) {
            row.Points = '+' + Formats::ChipFormat(product.vip_point);
        }
        if (row.Better.isEmpty() && product.HasVipAdvantage()) {
            row.Usual = std::exchange(row.Amount, product.VipAmount());
            row.Better = "vip";
        }
        rows.push_back(row);
    }
    return rows;
}

std::vector<StoreProductRow> StoreProductRow::OfTickets(const std::vector<ProductItem>& products,
                                                        const QString& currency) {
    const size_t count = std::min(products.size(), ticketPictures.size());
    const auto tickets = [](const QString& amount) { return Localization::Localized("x_ticket", {amount}); };
    std::vector<StoreProductRow> rows;
    for (size_t i = 0; i < count; ++i) {
        const ProductItem& product = products[i];
        StoreProductRow row{.Product = product.id,
                            .Art = PictureFor(ticketPictures, "tickets", i, count),
                            .Amount = tickets(product.Amount().value_or(QString())),
                            .Price = product.Price(currency)};
        if (product.vip_point != 0)
            row.Points = '+' + Formats::ChipFormat(product.vip_point);
        if (product.HasVipAdvantage()) {
            row.Usual = std::exchange(row.Amount, tickets(product.VipAmount()));
            row.Better = "vip";
        }
        rows.push_back(row);
    }
    return rows;
}

PackageSheet PackageSheet::Of(const SocialPackageManager& package, const std::optional<ProductItem>& product,
                              const QString& currency) {
    const SocialPackageInfo info = package.PackageInfo();
    const SocialPackageType type = package.PackageType();
    PackageSheet sheet;
    sheet.IsActive = package.IsUserSocialPackageActive();
    sheet.Title = Localization::Localized("iap_social_package_title", {QString::number(info.duration / secondsOfADay)});
    sheet.Boost = Localization::Localized("iap_social_package_level_exp_boost_description",
                                          {QString::number(info.exp_boost_multiplier)});
    sheet.CountdownTitle =
        Localization::Localized(type == SocialPackageType::trial ? "iap_social_package_trial_expiration_time_title"
                                                                 : "iap_social_package_expiration_time_title");

    SocialPackageConvertType gift = info.GiftType();
    int64_t amount = info.gift_amount;
    if (type == SocialPackageType::iap) {
        gift = !product                    ? SocialPackageConvertType::unknown
               : product->type == "chip"   ? SocialPackageConvertType::chip
               : product->type == "ticket" ? SocialPackageConvertType::ticket
                                           : SocialPackageConvertType::unknown;
        amount = product ? product->AmountAsLong() : 0;
    }
    if (gift == SocialPackageConvertType::unknown) {
        sheet.Gift = Localization::Localized("iap_social_package_extra_currency_title_on_error");
        sheet.GiftDescription = Localization::Localized("iap_social_package_extra_currency_description_on_error");
    } else {
        const QString number = Formats::ChipFormat(amount);
        sheet.Gift = Localization::Localized("iap_social_package_extra_currency_title",
                                             {number, WordOf("chip", "ticket", gift)});
        sheet.GiftDescription = Localization::Localized("iap_social_package_extra_currency_description",
                                                        {number, WordOf("chip_lowercase", "ticket_pascal", gift)});
        sheet.GiftPicture = gift == SocialPackageConvertType::chip ? "ui/icons/chip" : "ui/icons/ticket";
    }

    sheet.CanBuy = type == SocialPackageType::trial || type == SocialPackageType::convert
                   || (type == SocialPackageType::iap && product);
    if (type == SocialPackageType::trial)
        sheet.Price = Localization::Localized("iap_social_package_buy_button_free");
    else if (type == SocialPackageType::convert)
        sheet.Price = Localization::Localized(
            "iap_social_package_buy_button_convert_with",
            {Formats::ChipFormat(info.convert_with_amount),
             WordOf("iap_social_package_buy_with_chip", "iap_social_package_buy_with_ticket", info.ConvertType())});
    else
        sheet.Price =
            product ? product->Price(currency) : Localization::Localized("iap_social_package_buy_button_loading");
    return sheet;
}

QStringList PackageSheet::Countdown(std::chrono::milliseconds rest) {
    const int64_t seconds = rest / 1s;
    const auto digits = [](int64_t number) { return QString::number(number).rightJustified(2, '0'); };
    return {digits(seconds / secondsOfADay), digits(seconds / 3'600 % 24), digits(seconds / 60 % 60),
            digits(seconds % 60)};
}
