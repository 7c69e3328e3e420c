#include "fuzz/FuzzTarget.h"
#include "sdk/ads/AdRecords.h"

FUZZ_TARGET(Ad, R"({"impressionId":"1","slotName":"MY_VIDEO","revenue":1e308,"currencyType":"USD"})",
            "one:1.0;another:") {
    const QString text = QString::fromUtf8(input);
    AdImpressionData::Of(text);
    CorvaneAdsNetworkInfo{.networks = text}.Networks();
}
