#include "sdk/telemetry/TrackReport.h"

#include "sdk/core/threading/TimeUtil.h"

#include <QStringList>

namespace {

// The members of a family by their kinds. A kept text is sent although it is empty.
struct Family {
    const char* numbers;
    const char* texts;
    const char* keptTexts;
    const char* others = ""; // fractions, flags, lists
};

const std::map<QString, Family>& Rows() {
    static const std::map<QString, Family> rows{
        {"associate",
         {"appLoadId clientDeviceTs clientId playerId value2 value3",
          "attribute family overrideAppId overrideSnid value4", "class genus kingdom phylum value1"}},
        {"count",
         {"appLoadId clientDeviceTs clientId playerId value", "counter overrideAppId overrideSnid",
          "attribute class family genus kingdom phylum"}},
        {"countdetail",
         {"appLoadId clientDeviceTs clientId playerId number1 number2 number3 number4 number5 number6 number7 number8",
          "overrideAppId overrideSnid string1 string2 string3 string4 string5 string6 string7 string8", ""}},
        {"demographic",
         {"age ageMax ageMin appLoadId clientDeviceTs clientId max_age min_age playerId",
          "birthDate channel country education email emailStatus gender ip ipCountry locale overrideAppId overrideSnid "
          "phone pictureUrl state timezone userName zip",
          "city firstName lastName"}},
        {"economy",
         {"amount1 amount2 amount3 amount4 appLoadId clientDeviceTs clientId playerId totalAmount",
          "currencyFlow family genus overrideAppId overrideSnid subdivision",
          "class currency1 currency2 currency3 currency4 kingdom phylum", "eventData:object"}},
        {"install",
         {"appLoadId clientDeviceTs clientId externalSendId fromPlayerId fromUid playerId sendSnid",
          "class family genus kingdom overrideAppId overrideSnid phylum sendKey", "channel"}},
        {"message",
         {"appLoadId clientDeviceTs clientId fromPlayerId overrideExternalSendId overrideSendTime overrideToClientId "
          "overrideToGameId overrideToSnid",
          "channel overrideAppId overrideClass overrideFamily overrideKey1 overrideKey2 overrideKey3 overrideKey4 "
          "overrideKey5 overrideKingdom overridePhylum overrideSnid sendKey status",
          "overrideGenus", "targetPlayerIds:list"}},
        {"payment",
         {"appLoadId clientDeviceTs clientId playerId receiptId service_ts",
          "currency1 kingdom local_currency_code overrideAppId overrideSnid phylum provider status transId",
          "transactionType", "amount1:fraction amount2:fraction local_amount:fraction"}},
        {"social",
         {"appLoadId clientId playerId targetClientId targetGameId targetSnid",
          "action actionObject amount attribute1 class family genus kingdom overrideAppId overrideSnid phylum", "",
          "targetPlayerIds:list"}},
        {"visit",
         {"appLoadId clientDeviceTs clientId externalSendId fromPlayerId fromSnid fromTs fromXid playerId",
          "SNUid channel class family genus kingdom overrideAppId overrideSnid phylum", "", "isActive:flag"}}};
    return rows;
}

struct KnownFamily {
    JsonObject Sample;
    QStringList KeptTexts;
};

QStringList Words(const char* text) { return QString::fromLatin1(text).split(' ', Qt::SkipEmptyParts); }

JsonObject SampleOf(const Family& family) {
    static const std::map<QString, JsonValue> kinds{
        {"object", JsonObject()}, {"list", JsonList()}, {"fraction", 0.0}, {"flag", false}};
    JsonObject sample{{"clientDeviceTs", 0}}; // a record without a time of its own is given one
    for (const QString& key : Words(family.numbers))
        sample[key] = 0;
    for (const QString& key : Words(family.texts) + Words(family.keptTexts))
        sample[key] = "";
    for (const QString& word : Words(family.others))
        sample[word.section(':', 0, 0)] = kinds.at(word.section(':', 1));
    return sample;
}

const KnownFamily* Find(const QString& family) {
    static const auto families = [] {
        std::map<QString, KnownFamily> all;
        for (const auto& [name, row] : Rows())
            all[name] = {SampleOf(row), Words(row.keptTexts)};
        return all;
    }();
    const auto found = families.find(family);
    return found == families.end() ? nullptr : &found->second;
}

bool IsEmptyText(const JsonValue& value) {
    const auto* text = value.As<QString>();
    return text && text->isEmpty();
}

} // namespace

const JsonObject* SampleOfFamily(const QString& family) {
    const KnownFamily* known = Find(family);
    return known ? &known->Sample : nullptr;
}

TrackRecord TelvoRecord(const QString& name, const QString& version, const JsonObject& members, TelvoTime time,
                        const QString& eventNamespace) {
    const QString family = name.section('.', 0, 0);
    const KnownFamily* known = Find(family);
    TrackEventBuilder builder(eventNamespace, name, version);
    if (time == TelvoTime::OfTheFamily && family != "social")
        builder.Datum("clientDeviceTs", TimeUtil::CurrentTimestamp());
    for (const JsonMember& member : members.Members()) {
        if (!IsEmptyText(member.Value) || (known && known->KeptTexts.contains(member.Name)))
            builder.Datum(member.Name, member.Value);
    }
    return builder.Build();
}
