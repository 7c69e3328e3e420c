#include "sdk/payments/AdditionalPurchaseParams.h"

AdditionalPurchaseParams AdditionalPurchaseParams::FromDictionary(const QString& userHash, const JsonObject& answer) {
    const JsonObject& player = answer.GetObject("player_data");
    AdditionalPurchaseParams params{.UserHash = userHash, .Email = player.GetString("receipt_email")};
    for (const JsonObject& vendor : answer.GetListOf<JsonObject>("vendors"))
        params.Vendors.push_back({vendor.GetString("name"), vendor.GetBool("preferred"), vendor.GetObject("metadata"),
                                  vendor.GetObject("attributes"), vendor.GetObject("product_pricing")});
    for (const JsonObject& card : player.GetListOf<JsonObject>("saved_cards"))
        params.SavedCards.push_back({card.GetString("id"), card.GetString("brand"), card.GetString("card_number")});
    return params;
}
