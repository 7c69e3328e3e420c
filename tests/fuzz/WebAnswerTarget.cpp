#include "fuzz/FuzzTarget.h"
#include "game/foundation/web/FortuneTellerRecords.h"
#include "game/foundation/web/StoreRecords.h"
#include "game/player/AgeGateExperiment.h"
#include "sdk/core/FrameClock.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/json/JsonRecord.h"

FUZZ_TARGET(
    WebAnswer,
    R"({"user_state":1,"current_step":25,"big_chip_reward_amount":9223372036854775807,"cooldown_countdown":9223372036854775807,"user_inventory":[{"reward_type":"chips","amount":5}],"entry_fee":{"currency":"chip","amount":1}})",
    R"({"current_events":[{"event_id":1,"countdown":60}],"upcoming_events":[{"countdown_for_starting":1,"event_duration":5}]})",
    R"({"DEFAULT":{"products":[{"interval":"1000","old_interval":"5","discount":20,"prices":{"USD":"1.5"}}]}})",
    R"({"show":"true","min_age":"13","cooldown":"9223372036854775807","type":"range","ranges":"[[null,12],[13,17]]"})") {
    const std::unique_ptr<FrameClock> clock(FrameClock::Find() ? nullptr : new FrameClock);
    const JsonValue value = Json::Deserialize(input);
    const auto* answer = value.As<JsonObject>();
    if (!answer)
        return;
    JsonRecord::Read<FortuneTellerDetailsResponse>(*answer).ToModel();
    JsonRecord::Read<FortuneTellerSelectCupResponse>(*answer).ToModel();
    JsonRecord::Read<FortuneTellerSummaryResponse>(*answer).ToModel();
    for (const ProductItem& product : JsonRecord::Read<FetchProductsResponse>(*answer).AllProducts())
        product.OldPrice("TRY");
    AgeGateExperiment::Variables variables;
    for (const JsonMember& each : answer->Members())
        variables[each.Name] = each.Value.To<QString>().value_or("");
    Prefs prefs("");
    AgeGateExperiment gate(prefs);
    gate.Update(variables);
    for (const RegionalAgeRange& range : gate.AgeRanges())
        gate.SetAttributes(range);
}
