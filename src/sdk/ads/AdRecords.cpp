#include "sdk/ads/AdRecords.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/json/JsonRecord.h"

#include <QStringList>

// Both parts are JSON inside a text.
AdImpressionData AdImpressionData::Of(const QString& text) {
    const auto object = Json::Object(text.toUtf8());
    const auto part = [&object](const char* key) {
        return Json::Deserialize(object.GetString(key).toUtf8()).To<JsonObject>();
    };
    const auto impression = part("impressionDetails");
    const auto revenue = part("revenueDetails");
    if (!impression || !revenue)
        return {};
    return {JsonRecord::Read<AdImpressionDetails>(*impression), JsonRecord::Read<AdRevenueDetails>(*revenue)};
}

std::map<QString, QString> CorvaneAdsNetworkInfo::Networks() const {
    std::map<QString, QString> versions;
    for (const QString& entry : networks.split(';', Qt::SkipEmptyParts))
        versions.emplace(entry.section(':', 0, 0), entry.section(':', 1, 1));
    return versions;
}
