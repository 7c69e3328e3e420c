#include "sdk/telemetry/TrackCalls.h"

namespace {

// The service knows ids in lists as texts.
std::optional<JsonList> Texts(const std::optional<std::vector<int64_t>>& ids) {
    if (!ids)
        return std::nullopt;
    JsonList texts;
    for (const int64_t id : *ids)
        texts.push_back(QString::number(id));
    return texts;
}

bool IsFilled(const std::optional<std::vector<int64_t>>& ids) { return ids && !ids->empty(); }

bool AreEven(const std::optional<std::vector<int64_t>>& left, const std::optional<std::vector<int64_t>>& right) {
    return !IsFilled(left) || !IsFilled(right) || left->size() == right->size();
}

template <size_t Count>
void Numbered(TrackMembers& visit, const QByteArray& key, const std::array<QString, Count>& texts) {
    for (size_t i = 0; i < Count; ++i)
        visit((key + QByteArray::number(i + 1)).constData(), texts[i]);
}

template <class... Calls> std::map<QString, JsonObject> SamplesOf() {
    return {{Calls::Kind, TrackMembers::Sample<Calls>()}...};
}

} // namespace

void TrackCount::Fields(TrackMembers& visit) const {
    visit("counter", Required{Counter});
    visit("clientDeviceTs", OrNow{OverrideFromTime});
    visit("value", OrNull{Value});
    visit("attribute", Attribute);
    visit("sampleByUser", SampleByUser);
    visit("sampleRate", SampleRate);
    visit("overrideAppId", OverrideAppId);
    visit(Taxonomy);
}

void TrackCountDetail::Fields(TrackMembers& visit) const {
    visit.Check(StringValues.size() <= Most, "stringValues length should not exceed 8 if set");
    visit.Check(NumberValues.size() <= Most, "numberValues length should not exceed 8 if set");
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("sampleByUser", SampleByUser);
    visit("sampleRate", SampleRate);
    for (size_t i = 0; i < Most; ++i) {
        const QByteArray key = "string" + QByteArray::number(i + 1);
        visit(key.constData(), i < StringValues.size() ? std::optional(StringValues[i]) : std::nullopt);
    }
    for (size_t i = 0; i < Most; ++i) {
        const QByteArray key = "number" + QByteArray::number(i + 1);
        visit(key.constData(), i < NumberValues.size() ? std::optional(NumberValues[i]) : std::nullopt);
    }
}

void TrackPerf::Fields(TrackMembers& visit) const {
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("metric", OrNull{Metric});
    visit("value", Value);
    visit("sampleByUser", SampleByUser);
    visit("sampleRate", SampleRate);
    visit(Taxonomy);
}

void TrackLanguage::Fields(TrackMembers& visit) const {
    visit("language", Required{Language});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("value1", Value1);
    visit("value2", Value2);
    visit("isChanged", IsChanged);
    visit(Taxonomy);
}

void TrackNumFriends::Fields(TrackMembers& visit) const {
    visit("metric", OrNull{Metric});
    visit("numFriends", OrNull{NumFriends});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("experimentName", ExperimentName);
}

void TrackAppFriend::Fields(TrackMembers& visit) const {
    visit.Check(IsFilled(FriendXidList) || IsFilled(FriendPlayerIds),
                "friendXidList and friendPlayerIds cannot both be null");
    visit.Check(!FriendXidList || !FriendPlayerIds || FriendXidList->size() == FriendPlayerIds->size(),
                "Length of friendXidList and friendPlayerIds arrays should be the same");
    visit("action", OrNull{Action});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("friendGameId", FriendGameId);
    visit("friendPlayerIds", Texts(FriendPlayerIds));
    visit("friendXidList", Texts(FriendXidList));
    visit(Taxonomy);
}

void TrackDemographic::Fields(TrackMembers& visit) const {
    visit.Check(Education.size() <= 45, "education == null || education.Length <= 45");
    visit("age", OrNull{Age});
    visit("firstName", OrNull{FirstName});
    visit("lastName", OrNull{LastName});
    visit("userName", OrNull{UserName});
    visit("gender", OrNull{Gender});
    visit("email", OrNull{Email});
    visit("locale", OrNull{Locale});
    visit("timezone", OrNull{Timezone});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("ageMax", AsText{AgeMax});
    visit("ageMin", AsText{AgeMin});
    visit("city", City);
    visit("state", State);
    visit("country", Country);
    visit("zip", Zip);
    visit("ip", Ip);
    visit("ipCountry", IpCountry);
    visit("phone", Phone);
    visit("pictureUrl", PictureUrl);
    visit("emailStatus", EmailStatus);
    visit("education", Education);
    visit("birthdate", Birthdate.toString(Qt::ISODate));
}

void TrackAuth::Fields(TrackMembers& visit) const {
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("authFlow", AuthFlow);
    visit("authTime", AuthTime);
    visit("ssoStatus", AsText{SsoStatus});
    visit("ip", Ip);
    visit("connectedSnUid", ConnectedSnUid);
    visit("connectedSnid", ConnectedSnid);
    visit("connectedXid", AsText{ConnectedXid});
    visit("sessionId", SessionId);
}

void TrackVisit::Fields(TrackMembers& visit) const {
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("channel", Channel);
    visit("isActive", IsActive);
    visit("fromXid", AsText{FromXid});
    visit("fromSnid", FromSnid);
    visit("fromTs", FromTs);
    visit("externalSendId", ExternalSendId);
    visit("fromPlayerId", AsText{FromPlayerId});
    visit(Taxonomy);
}

void TrackVisitSendKey::Fields(TrackMembers& visit) const {
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("sendKey", SendKey);
    visit("isActive", IsActive);
    visit("overrideAppId", OverrideAppId);
}

void TrackSession::Fields(TrackMembers& visit) const {
    visit("startTs", StartTs);
    visit("endTs", EndTs);
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("attribute1", Attribute1);
    visit("activeTime", ActiveTime);
    visit(Taxonomy);
}

void TrackInstall::Fields(TrackMembers& visit) const {
    visit("channel", OrNull{Channel});
    visit("clientDeviceTs", OrNow{OverrideFromTime});
    visit(Taxonomy);
    visit("externalSendId", ExternalSendId);
    visit("sendKey", SendKey);
    visit("fromPlayerId", AsText{FromPlayerId});
}

void TrackInstallSendKey::Fields(TrackMembers& visit) const {
    visit("sendKey", Required{SendKey});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("externalSendId", ExternalSendId);
}

void TrackPreInstall::Fields(TrackMembers& visit) const {
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("fromPlayerId", AsText{FromPlayerId});
    visit(Taxonomy);
}

void TrackPreinstallSendkey::Fields(TrackMembers& visit) const {
    visit("sendKey", Required{SendKey});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("externalSendId", ExternalSendId);
}

void TrackUninstall::Fields(TrackMembers& visit) const { visit("clientDeviceTs", OrNow{ClientDeviceTs}); }

void TrackAssociation::Fields(TrackMembers& visit) const {
    visit("attribute", Required{Attribute});
    visit("value1", OrNull{Value1});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit(Taxonomy);
    visit("value2", Value2);
    visit("value3", Value3);
    visit("value4", Value4);
    visit("overrideSnid", AsText{OverrideSnid});
    visit("xid", Xid);
}

void TrackEncryptAssociation::Fields(TrackMembers& visit) const {
    static constexpr std::array allowed{"value", "kingdom", "class", "family", "genus", "value4"};
    visit.Check(!EncryptFields.empty()
                    && std::ranges::all_of(EncryptFields,
                                           [](const QString& field) { return std::ranges::count(allowed, field) > 0; }),
                "invalid encryptFields array");
    visit("encryptFields", OrNull{JsonList(EncryptFields.begin(), EncryptFields.end())});
    visit("key", Required{Key});
    visit("value", Required{Value});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit(Taxonomy);
    visit("value3", Value3);
    visit("value4", Value4);
    visit("overrideSnid", AsText{OverrideSnid});
    visit("xid", Xid);
}

void TrackSocialNetworkTransition::Fields(TrackMembers& visit) const {
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("value2", OrNull{PriorSnid});
    visit("value3", QString::number(PriorXid));
}

void TrackMilestone::Fields(TrackMembers& visit) const {
    visit("milestone", Required{Milestone});
    visit("value", OrNull{Value});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
}

void TrackLevel::Fields(TrackMembers& visit) const {
    visit("level", OrNull{Level});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
}

void TrackSocial::Fields(TrackMembers& visit) const {
    visit.Check(IsFilled(TargetXidList) || IsFilled(TargetPlayerIds),
                "targetXidList and targetPlayerIds cannot both be null");
    visit.Check(!TargetXidList || !TargetPlayerIds || TargetXidList->size() == TargetPlayerIds->size(),
                "Length of targetXidList and targetPlayerIds arrays should be the same");
    visit("action", Required{Action});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("amount", Amount);
    visit("actionObject", ActionObject);
    visit("attribute1", Attribute1);
    visit("sampleByUser", SampleByUser);
    visit("sampleRate", SampleRate);
    visit("targetClientId", TargetClientId);
    visit("targetGameId", TargetGameId);
    visit("targetSnid", TargetSnid);
    visit("targetPlayerIds", Texts(TargetPlayerIds));
    visit("targetXidList", Texts(TargetXidList));
    visit(Taxonomy);
}

void TrackGoods::Fields(TrackMembers& visit) const {
    visit("goodsName", Required{GoodsName});
    visit("goodsType", OrNull{GoodsType});
    visit("goodsSubType", OrNull{GoodsSubtype});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("amount1", Amount1);
    visit("totalAmount", TotalAmount);
    visit("currency1", Currency1);
    visit("currency2", Currency2);
    visit("currency3", Currency3);
    visit("currency4", Currency4);
    visit("currencyFlow", CurrencyFlow);
    visit("sampleRate", SampleRate);
    visit("value1", Value1);
    visit("value2", Value2);
    visit("value3", Value3);
    visit("value4", Value4);
    visit("paidAmount", PaidAmount);
    visit("paidBalance", PaidBalance);
    visit("freeAmount", FreeAmount);
    visit("freeBalance", FreeBalance);
    visit(Taxonomy);
}

void TrackGoodsPurchase::Fields(TrackMembers& visit) const {
    Goods.Fields(visit);
    visit("itemCode", ItemCode);
    visit("image_url", ImageUrl);
}

void TrackGoodsUse::Fields(TrackMembers& visit) const {
    Goods.Fields(visit);
    visit("useType", UseType);
}

void TrackEconomy::Fields(TrackMembers& visit) const {
    visit("amount1", OrNull{Amount1});
    visit("currency1", Required{Currency1});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("totalAmount", TotalAmount);
    visit("currency2", Currency2);
    visit("currency3", Currency3);
    visit("currency4", Currency4);
    visit("currencyFlow", CurrencyFlow);
    visit("amount2", Amount2);
    visit("amount3", Amount3);
    visit("amount4", Amount4);
    visit(Taxonomy);
}

void TrackPayment::Fields(TrackMembers& visit) const {
    visit("amount1", OrNull{Amount1});
    visit("currency1", Required{Currency1});
    visit("provider", OrNull{Provider});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("transId", TransId);
    visit("status", Status);
    visit("kingdom", Kingdom);
    visit("phylum", Phylum);
    visit("amount2", Amount2);
}

void TrackUserAgent::Fields(TrackMembers& visit) const {
    visit("userAgent", Required{UserAgent});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("browser", Browser);
    visit("version", Version);
    visit("os", Os);
    visit("locale", Locale);
}

void TrackMessageSendKey::Fields(TrackMembers& visit) const {
    visit.Check(AreEven(ToXidList, TargetPlayerIds), "Length of Pid and Xid arrays should be the same");
    visit("sendKey", Required{SendKey});
    visit("status", OrNull{Status});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("toXidList", Texts(ToXidList));
    visit("targetPlayerIds", Texts(TargetPlayerIds));
}

void TrackMessage::Fields(TrackMembers& visit) const {
    visit.Check(AreEven(ToXidList, TargetPlayerIds),
                "Length of toXidList and targetPlayerIds arrays should be the same");
    visit("channel", OrNull{Channel});
    visit("clientDeviceTs", OrNow{OverrideFromTime});
    visit("sendKey", SendKey);
    Numbered(visit, "overrideKey", OverrideKeys);
    visit("overrideExternalSendId", OverrideExternalSendId);
    visit("overrideToClientId", OverrideToClientId);
    visit("overrideToGameId", OverrideToGameId);
    visit("overrideToSnid", OverrideToSnid);
    visit("status", Status);
    visit("fromPlayerId", AsText{FromPlayerId});
    visit("targetPlayerIds", Texts(TargetPlayerIds));
    visit("toXidList", Texts(ToXidList));
    visit.Override(OverrideTaxonomy);
}

void TrackMessageClickSendKey::Fields(TrackMembers& visit) const {
    visit("sendKey", Required{SendKey});
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    Numbered(visit, "clickType", ClickTypes);
    visit("sendPrimarySn", SendPrimarySnid);
    visit("sendPrimaryXid", SendPrimaryXid);
}

void TrackMessageClick::Fields(TrackMembers& visit) const {
    visit("clientDeviceTs", OrNow{ClientDeviceTs});
    visit("sendKey", SendKey);
    visit("overrideChannel", OverrideChannel);
    Numbered(visit, "overrideKey", OverrideKeys);
    Numbered(visit, "clickType", ClickTypes);
    visit("overrideExternalSendId", OverrideExternalSendId);
    visit("overrideFromSnid", OverrideFromSnid);
    visit("overrideFromXid", OverrideFromXid);
    visit("sendPrimarySn", SendPrimarySnid);
    visit("sendPrimaryXid", SendPrimaryXid);
    visit("targetPlayerId", AsText{TargetPlayerId});
    visit("sendPlayerId", AsText{SendPlayerId});
    visit.Override(OverrideTaxonomy);
}

size_t TrackKindId(const QString& kind) {
    const auto* found = std::ranges::find_if(trackKinds, [&](const char* each) { return kind == each; });
    return found == trackKinds.end() ? 0 : static_cast<size_t>(found - trackKinds.begin());
}

bool IsHighPriorityCall(const QString& kind) {
    static constexpr std::array kinds{
        "install", "installSendKey", "milestone", "demographic", "socialNetworkTransition", "level", "payment",
        "economy", "language",       "session",   "uninstall"};
    return std::ranges::any_of(kinds, [&](const char* each) { return kind == each; });
}

const JsonObject* SampleOfCall(const QString& kind) {
    static const std::map<QString, JsonObject> samples =
        SamplesOf<TrackCount, TrackCountDetail, TrackPerf, TrackLanguage, TrackNumFriends, TrackAppFriend,
                  TrackDemographic, TrackAuth, TrackVisit, TrackVisitSendKey, TrackSession, TrackInstall,
                  TrackInstallSendKey, TrackPreInstall, TrackPreinstallSendkey, TrackUninstall, TrackAssociation,
                  TrackEncryptAssociation, TrackSocialNetworkTransition, TrackMilestone, TrackLevel, TrackSocial,
                  TrackGoodsPurchase, TrackGoodsUse, TrackEconomy, TrackPayment, TrackUserAgent, TrackMessageSendKey,
                  TrackMessage, TrackMessageClickSendKey, TrackMessageClick>();
    const auto found = samples.find(kind);
    return found == samples.end() ? nullptr : &found->second;
}
