#include "sdk/telemetry/TelvoAttributionEvents.h"
#include "sdk/telemetry/TelvoCatalogue.h"
#include "sdk/telemetry/TelvoGameEvents.h"
#include "sdk/telemetry/TelvoGuildEvents.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

class TelvoEventsTest : public testing::Test {
protected:
    TelvoEventsTest() { TimeUtil::Override(TimeUtil::TimestampToDateTime(1'700'000'000)); }
    ~TelvoEventsTest() override { TimeUtil::Override({}); }

    template <class Event> QString DataOf(const Event& event) { return QString::fromUtf8(RecordOf(event).Data); }
};

} // namespace

TEST_F(TelvoEventsTest, AGuildTellsWhatHappenedInIt) {
    using Guild = TelvoGuildEvent;
    const Guild kick{.Name = "kick_out",
                     .Environment = Guild::TelvoGuildEnvironment::Prod2,
                     .GuildSource = Guild::TelvoGuildSource::Nakama,
                     .GuildId = 42,
                     .RoleRank = Guild::Rank(Guild::GuildRole::Leader, 1),
                     .TargetPlayer = 77,
                     .MemberCount = 17,
                     .PlayerId = 7};
    EXPECT_EQ(DataOf(kick),
              R"("attribute":"prod2","clientDeviceTs":1700000000,"counter":"nakama","family":"77","genus":"17",)"
              R"("kingdom":"kick_out","phylum":"LEADER:1","playerId":7,"value":42)");
    EXPECT_EQ(RecordOf(kick).EventName + ' ' + VersionOfTelvoEvent(RecordOf(kick).EventName),
              "count.guilds_kick_out 1.0.0");
    for (const auto& [name, word] :
         {std::pair("update_guild_currency", "rollup"), std::pair("update_player_currency", "roll_up")})
        EXPECT_EQ(RecordOf(Guild{.Name = name, .IsRolledUp = true}).Members().GetString("class"), word);
    EXPECT_EQ(Guild::Rank(Guild::GuildRole{9}, -1), "SYSTEM:-1");
    EXPECT_FALSE(RecordOf(Guild{.Name = "party"}).IsValid());
    EXPECT_EQ(TakeLog().size(), 1);
}

TEST_F(TelvoEventsTest, AmountsAreNumbersAndBalancesAreTexts) {
    EXPECT_EQ(
        DataOf(TelvoGameEconomy{.Currency = "", .AggregateTotalStartingBalance = -5, .Amount = -5, .Subdivision = ""}),
        R"("amount1":-5,"clientDeviceTs":1700000000,"currency1":"","currency3":"-5")");
    const TrackRecord own = RecordOf(TelvoGameEconomy{.EventNamespace = "n", .EventData = JsonObject{{"a", 1}}});
    EXPECT_EQ(own.EventNamespace, "n");
    EXPECT_EQ(own.StructureType, EventStructureType::SemiStructured);
    using Iap = TelvoPaymentIap;
    EXPECT_EQ(DataOf(Iap{.AmountPurchased = 0.99, .PaymentProvider = Iap::EPaymentProvider::GOOGLEPLAY}),
              R"("amount1":0.99,"clientDeviceTs":1700000000,"provider":"GOOGLE_PLAY")");
    EXPECT_EQ(static_cast<int>(Iap::EPaymentProvider::APPLEPAYSTRIPE), 39);
    EXPECT_EQ(DataOf(TelvoGifts{.Gift = "tea"}), R"("action":"gift","clientDeviceTs":1700000000000,"phylum":"tea")");
}

TEST_F(TelvoEventsTest, ConsentIsKnownByItsWords) {
    using Consent = TelvoIosAttConsent;
    EXPECT_EQ(Consent::AuthStatusOf("restricted"), Consent::EAttAuthStatus::Restricted);
    EXPECT_EQ(Consent::AuthStatusOf("Authorized"), Consent::EAttAuthStatus::NotDetermined);
    EXPECT_EQ(Consent::SurfaceOf("out_app"), Consent::EAttSurface::OutApp);
    const TelvoIosAttConsentCapture capture{{.AuthorizationStatus = Consent::EAttAuthStatus::Denied}};
    EXPECT_EQ(DataOf(capture),
              R"("clientDeviceTs":1700000000,"counter":"count.ios_att_consent_capture","kingdom":"denied")");
    EXPECT_EQ(DataOf(TelvoAdjustDeviceTracking{.Adid = "", .DeviceId = "", .ClientDeviceTs = 5}),
              R"("attribute":"adjust_device_tracking","clientDeviceTs":5,"value1":"")");
    EXPECT_EQ(VersionOfTelvoEvent("associate.adjust_device_tracking"), "1.0.3");
}
