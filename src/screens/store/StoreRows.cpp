#include "screens/store/StoreRows.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/social/SocialPackageManager.h"

namespace {

constexpr int64_t secondsOfADay = 24 * 60 * 60;

QString WordOf(const char* chips, const char* tickets, SocialPackageConvertType type) {
    return Localization::Localized(type == SocialPackageConvertType::chip ? chips : tickets);
}

SocialPackageConvertType GiftOf(const ProductItem& product) {
    return product.type == "chip"     ? SocialPackageConvertType::chip
           : product.type == "ticket" ? SocialPackageConvertType::ticket
                                      : SocialPackageConvertType::unknown;
}

QString LoadingText() { return Localization::Localized("iap_social_package_buy_button_loading"); }

QString PriceOf(SocialPackageType type, const SocialPackageInfo& info, const std::optional<ProductItem>& product,
                const QString& currency) {
    if (type == SocialPackageType::trial)
        return Localization::Localized("iap_social_package_buy_button_free");
    if (type != SocialPackageType::convert)
        return product ? product->Price(currency) : LoadingText();
    return Localization::Localized(
        "iap_social_package_buy_button_convert_with",
        {Formats::ChipFormat(info.convert_with_amount),
         WordOf("iap_social_package_buy_with_chip", "iap_social_package_buy_with_ticket", info.ConvertType())});
}

} // namespace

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

    if (type != SocialPackageType::iap)
        sheet.SetGift(info.GiftType(), info.gift_amount);
    else if (product)
        sheet.SetGift(GiftOf(*product), product->AmountAsLong());
    else
        sheet.SetGift(SocialPackageConvertType::unknown, 0);
    sheet.CanBuy = package.IsOfferKnown()
                   && (type == SocialPackageType::trial || type == SocialPackageType::convert
                       || (type == SocialPackageType::iap && product));
    sheet.Price = package.IsOfferKnown() ? PriceOf(type, info, product, currency) : LoadingText();
    return sheet;
}

void PackageSheet::SetGift(SocialPackageConvertType type, int64_t amount) {
    if (type == SocialPackageConvertType::unknown) {
        Gift = Localization::Localized("iap_social_package_extra_currency_title_on_error");
        GiftDescription = Localization::Localized("iap_social_package_extra_currency_description_on_error");
        return;
    }
    const QString number = Formats::ChipFormat(amount);
    Gift = Localization::Localized("iap_social_package_extra_currency_title", {number, WordOf("chip", "ticket", type)});
    GiftDescription = Localization::Localized("iap_social_package_extra_currency_description",
                                              {number, WordOf("chip_lowercase", "ticket_pascal", type)});
    GiftPicture = type == SocialPackageConvertType::chip ? "ui/icons/chip" : "ui/icons/ticket";
}

QStringList PackageSheet::Countdown(std::chrono::milliseconds rest) {
    const int64_t seconds = rest / 1s;
    const auto digits = [](int64_t number) { return QString::number(number).rightJustified(2, '0'); };
    return {digits(seconds / secondsOfADay), digits(seconds / 3'600 % 24), digits(seconds / 60 % 60),
            digits(seconds % 60)};
}
