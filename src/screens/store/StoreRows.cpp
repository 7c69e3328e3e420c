#include "screens/store/StoreRows.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/social/SocialPackageManager.h"

namespace {

constexpr int64_t secondsOfADay = 24 * 60 * 60;

QString WordOf(const char* chips, const char* tickets, SocialPackageConvertType type) {
    return Localization::Localized(type == SocialPackageConvertType::chip ? chips : tickets);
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

    sheet.CanBuy = package.IsOfferKnown()
                   && (type == SocialPackageType::trial || type == SocialPackageType::convert
                       || (type == SocialPackageType::iap && product));
    if (!package.IsOfferKnown())
        sheet.Price = Localization::Localized("iap_social_package_buy_button_loading");
    else if (type == SocialPackageType::trial)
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
