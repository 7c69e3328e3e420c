#include "game/foundation/web/CatalogueRecords.h"

FacebookUser FacebookUser::FromProfile(const JsonObject& profile) {
    FacebookUser user{profile.GetLong("id"), profile.GetString("name"), profile.GetString("email"),
                      profile.GetString("first_name"), profile.GetString("last_name")};
    if (const JsonObject& prices = profile.GetObject("payment_mobile_pricepoints"); prices.Contains("user_currency")) {
        const QString currency = prices.GetString("user_currency");
        const bool isSold = currency == "TRY" || currency == "USD" || currency == "EUR";
        user.Currency = isSold ? currency : "TRY";
    }
    return user;
}
