/*
 * Checks what the marketing code tells an attribution service and an analytics service, both
 * played by one OutsideRecorder that writes each call down as a line of text. A test logs a guest
 * in through the real LoginFlow, then calls client.marketing and compares the lines. Nothing may
 * go out between the login and OnVerified, which also says whether the player has forbidden
 * tracking. Invitations stay available either way, and events such as the first game end are told
 * once for a player.
 */
#include "game/player/analytics/MarketingService.h"
#include "game/LoginFlow.h"
#include "game/player/ExperimentService.h"
#include "game/player/LoginService.h"
#include "standin/platform/OutsideRecorder.h"
#include "support/Frames.h"
#include "support/TestClient.h"

#include <gtest/gtest.h>

namespace {

StandinSettings Invited() {
    StandinSettings settings;
    settings.Words[{"player", "invited"}] = "";
    return settings;
}

class Marketing : public testing::Test {
protected:
    // The constructor body runs after all members are built, so outside is ready here although it
    // is declared after client.
    Marketing() { client.marketing.SetServices(outside.attribution, outside.analytics); }

    // Runs the login frame by frame, with a limit of 500 so that a login that never succeeds
    // cannot hang the test. The second that follows gives anything sent too early time to show up,
    // and only then does OnVerified open the way. The last 100 ms let the calls that it sets off
    // arrive.
    void LogIn(bool isForbidden = false) {
        LoginFlow flow(client, LoginType::Guest);
        const Task<LoginOutcome> login = flow.Run();
        for (int i = 0; i < 500 && !client.user.IsLoggedIn(); ++i)
            Frame();
        Play(1s);
        EXPECT_TRUE(outside.calls.all.isEmpty()) << "nothing goes out before the law is satisfied";
        client.marketing.OnVerified(client.login.GetLoginData().Xid, isForbidden, client.device);
        Play(100ms);
    }
    // Only changes what the web side will answer about the experiment. The client learns of it
    // when it next asks, so call this before LogIn, or make the client ask again afterwards.
    void Forbid() {
        standin.web.platform.experiments["ccpa_all_games"] = {{"variant", "OptedOut"}, {"variables", JsonObject()}};
    }
    // The call may be just the beginning of a recorded line: "Attribution MakeInvitation" also
    // finds the line that goes on with a channel and a campaign.
    qsizetype Told(const char* call) const { return outside.calls.CountOf(call); }
    std::ptrdiff_t Rewards() { return std::ranges::count(standin.web.asked, "POST invite_by_ref/reward"); }

    FrameClock clock;
    Standin standin{{}};
    TestClient player{standin};
    Client& client = player.client;
    OutsideRecorder outside{Invited()};
};

} // namespace

TEST_F(Marketing, BothServicesHearHowFarThePlayerHasCome) {
    // Made before the login, these two must not go out, which LogIn checks, and must not upset the
    // counts of exactly one further down.
    client.marketing.TrackFirstGameEnd();
    client.marketing.TrackUserLevel(8);
    LogIn();
    const QString xid = QString::number(client.login.GetLoginData().Xid);
    const QStringList expected{"Attribution Start", "Attribution Send app_open",
                               "Analytics Log app_open counter=appsflyer_initialization kingdom=initialize"};
    EXPECT_EQ(outside.calls.all.first(3), expected);
    EXPECT_TRUE(client.marketing.InviteURL().endsWith('/' + xid));
    EXPECT_GT(client.marketing.InviteChipAmount(), 0);
    // The first round reports level 8 and the second level 9, while the game end is reported in
    // both. Level 8 is told, level 9 is not one of the levels that are told, and the repeated game
    // end adds nothing.
    for (int i = 0; i < 2; ++i) {
        client.marketing.TrackFirstGameEnd();
        client.marketing.TrackUserLevel(8 + i);
    }
    for (const char* service : {"Attribution Send ", "Analytics Log "}) {
        EXPECT_EQ(Told((service + QString("first_game_end")).toUtf8()), 1);
        EXPECT_EQ(Told((service + QString("level8_reach")).toUtf8()), 1);
        EXPECT_EQ(Told((service + QString("level9_reach")).toUtf8()), 0);
    }
    client.marketing.TrackPurchase(49.99, "TRY", "chips");
    // The space after the number matters: it would not match an amount that went on with further
    // digits, such as 49.990001.
    EXPECT_TRUE(outside.calls.all.back().contains("af_revenue=49.99 "));
    // What has been told is remembered by UserId, so changing it makes the same event new and the
    // count goes from 1 to 2.
    client.user.UserId = "5";
    client.marketing.TrackFirstGameEnd();
    EXPECT_EQ(Told("Analytics Log first_game_end"), 2) << "another player's first one";
}

TEST_F(Marketing, TheServicesHearEachFact) {
    LogIn();
    client.marketing.TrackPurchase(49.99, "TRY", "transaction");
    client.marketing.TrackAdMonetization("net", 0.25, "USD", "source", "unit", "video");
    const QString xid = QString::number(client.login.GetLoginData().Xid);
    QString calls = '\n' + outside.calls.all.join('\n') + '\n';
    // The order of the lines is checked too. A purchase goes to the attribution service alone,
    // with the transaction as both receipt and order id, while an ad goes to both services under
    // different names. The player's id is replaced by a word because the server hands it out.
    EXPECT_EQ(calls.replace(xid, "xid").toStdString(), R"(
Attribution Start
Attribution Send app_open
Analytics Log app_open counter=appsflyer_initialization kingdom=initialize
Attribution SetPlayer xid XID=xid client_id=3
Attribution Send login
Attribution MakeInvitation Channel=mobile_share Campaign=invite_and_win deep_link_sub1=xid af_sub1=xid
Analytics Log login
Attribution Send purchase af_revenue=49.99 af_currency=TRY af_receipt_id=transaction af_order_id=transaction
Attribution Send ad_monetization af_revenue=0.25 af_currency=USD
Analytics Log ad_impression ad_platform=net ad_source=source ad_unit_name=unit ad_format=video value=0.25 currency=USD
)");
}

TEST_F(Marketing, WhoeverForbidsItIsToldToNobodyButCanInvite) {
    Forbid();
    LogIn(true);
    client.marketing.TrackFirstGameEnd();
    // StopTracking has to come before Start, or the service would be running for a moment without
    // knowing of the refusal.
    EXPECT_EQ(outside.calls.all.first(2), QStringList({"Attribution StopTracking", "Attribution Start"}));
    EXPECT_EQ(Told("Analytics Log"), 0);
    EXPECT_FALSE(client.marketing.InviteURL().isEmpty());
}

TEST_F(Marketing, WhoForbidsItDuringTheGameIsNoLongerToldOf) {
    LogIn();
    client.marketing.TrackUserLevel(4);
    EXPECT_EQ(Told("Analytics Log level4_reach"), 1);

    Forbid();
    // The trigger notes that the player went to make a choice, and the return of the focus then
    // makes the client ask again. Without these two steps the answer changed by Forbid would go
    // unnoticed.
    client.experiments.SetCcpaTrigger();
    client.experiments.OnApplicationFocusChange(true); // back from the page with the choice
    Play(100ms);
    // Level 8 is one that is told otherwise, so a count of 0 here shows the refusal at work.
    client.marketing.TrackUserLevel(8);
    EXPECT_EQ(Told("Attribution StopTracking"), 1);
    EXPECT_EQ(Told("Analytics Log level8_reach"), 0);
}

TEST_F(Marketing, AnInvitationIsRewardedOnce) {
    // Only the first reward request fails with 500. The login makes that one, the first round of
    // the loop repeats it with success, and the second round asks no more: two requests in all.
    standin.games.refusals.Add("invite_by_ref/reward:500:once");
    LogIn();
    EXPECT_EQ(Rewards(), 1);
    EXPECT_FALSE(TakeLog().isEmpty());
    for (int i = 0; i < 2; ++i) {
        client.marketing.OnVerified(client.login.GetLoginData().Xid, false, client.device);
        Play(100ms);
    }
    EXPECT_EQ(Rewards(), 2) << "the failed one was tried again";
    EXPECT_EQ(standin.web.last.Field("ref"), OutsideRecorder::Friend);
    // The three verifications of the same player share one link; it is not made anew with each of
    // them.
    EXPECT_EQ(Told("Attribution MakeInvitation"), 1);
    client.marketing.OnVerified(1, false, client.device);
    EXPECT_TRUE(client.marketing.InviteURL().endsWith("/1")) << "the next player has an own link";
}
