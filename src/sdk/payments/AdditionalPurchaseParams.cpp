#include "sdk/payments/AdditionalPurchaseParams.h"

std::vector<WebStoreCardInfo> WebStoreCardInfo::ListOf(const JsonList& cards) {
    std::vector<WebStoreCardInfo> list;
    for (const JsonValue& each : cards) {
        if (const auto* card = each.As<JsonObject>())
            list.push_back({card->GetString("id"), card->GetString("brand"), card->GetString("card_number")});
    }
    return list;
}

AdditionalPurchaseParams AdditionalPurchaseParams::FromDictionary(const QString& userHash, const JsonObject& answer) {
    const JsonObject& player = answer.GetObject("player_data");
    AdditionalPurchaseParams params{.UserHash = userHash,
                                    .Email = player.GetString("receipt_email"),
                                    .SavedCards = WebStoreCardInfo::ListOf(player.GetList("saved_cards"))};
    for (const JsonObject& vendor : answer.GetListOf<JsonObject>("vendors"))
        params.Vendors.push_back({vendor.GetString("name"), vendor.GetBool("preferred"), vendor.GetObject("metadata"),
                                  vendor.GetObject("attributes"), vendor.GetObject("product_pricing")});
    return params;
}
