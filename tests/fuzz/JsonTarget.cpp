#include "fuzz/FuzzTarget.h"
#include "sdk/core/json/JsonFragment.h"
#include "sdk/core/json/JsonReader.h"

FUZZ_TARGET(Json, R"({"a":[1,-2.5e3,true,null],"b":{"c":"\u0041\n\"x"}})", R"([{"id":9223372036854775807}])") {
    Json::Serialize(Json::Deserialize(input));
    try {
        JsonReader(input).ReadObject();
    } catch (const ParseException&) {
    }
    try {
        const JsonFragment fragment(input, true);
    } catch (const std::invalid_argument&) {
    }
}
