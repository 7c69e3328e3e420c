#include "app/Journey.h"
#include "debug/AdPages.h"
#include "game/player/CorvaneServices.h"
#include "screens/doors/VideoDoor.h"
#include "standin/platform/SimulatedAds.h"

namespace {

// Notes each "yes" that the ads or the wall of offers hold together with the id of a player who has not said it.
class ConsentListener {
public:
    explicit ConsentListener(SimulatedAds& sdk) {
        sdk.called.Subscribe(lifetime, [this](const QString& method, const PlatformValues& arguments) {
            const auto text = [&](size_t place) { return ValueOr(arguments.at(place), QString()); };
            if (method == "setPlayerId")
                Note(ads, text(0), ads.isGranted);
            else if (method == "setGDPRConsent" && arguments.size() > 1)
                Note(ads, ads.player, text(1).contains("true"));
            else if (method == "setUserID")
                Note(wall, text(0), wall.isGranted);
            else if (method == "setUserConsent")
                Note(wall, wall.player, ValueOr(arguments.at(0), false));
            else if (method == "setSubjectToGDPR")
                isWallRestricted = ValueOr(arguments.at(0), false);
        });
    }

    struct Sdk {
        QString player;
        bool isGranted = false;
    };
    Sdk ads;
    Sdk wall;
    bool isWallRestricted = false; // by a law that asks for consent
    std::set<QString> allowing;    // players who have said "yes"
    QStringList faults;

private:
    void Note(Sdk& sdk, const QString& player, bool isGranted) {
        sdk = {player, isGranted};
        if (isGranted && !allowing.contains(player))
            faults += (&sdk == &wall ? "wall: " : "ads: ") + player;
    }

public:
    Lifetime lifetime;
};

class ConsentJourney : public Journey {
protected:
    ConsentJourney()
        : Journey({.ThinkTime = 500ms,
                   .CompanionTime = 50ms,
                   .Seed = 3,
                   .Words = {{{"ads", "consent"}, "asks"}, {{"ads", "offers"}, "open"}}}) {}

    QString Player() { return application.client.corvane.GetXid(); }
    void AnswerQuestion(const char* answer) {
        WaitFor([this] { return Sees<AdPageView>(); });
        TapButton(answer);
        WaitFor([this] { return !Sees<AdPageView>(); });
        Play(500ms);
    }
    void ChangeMind(const char* answer) {
        VideoDoor::Instance().showChoices();
        AnswerQuestion(answer);
    }
    void LogInAs(const char* button) {
        application.reconnection.Logout();
        WaitFor([this] { return Sees<LoginView>() && Find<LoginView>(Root())->property("hasButtons").toBool(); });
        Tap(button);
        WaitFor([this] { return Sees<MainView>() && !application.tileTransition.IsActive(); });
        Play(3s);
    }

    SimulatedAds& sdk = dynamic_cast<SimulatedAds&>(AdsPlatform::Instance());
    ConsentListener heard{sdk};
};

} // namespace

TEST_F(ConsentJourney, NobodyIsSaidToAllowWhatOnlyAnotherPlayerHasAllowed) {
    const QString first = Player();
    heard.ads.player = heard.wall.player = first; // this was told before `heard` listened
    heard.allowing = {first};
    AnswerQuestion("Allow all");
    EXPECT_TRUE(heard.ads.isGranted && heard.wall.isGranted) << "the answer is told at once";

    LogInAs("facebook_login");
    ASSERT_NE(Player(), first);
    EXPECT_TRUE(heard.ads.player == Player() && heard.wall.player == Player());
    EXPECT_FALSE(heard.ads.isGranted || heard.wall.isGranted);
    LogInAs("guest_login");
    EXPECT_TRUE(heard.wall.player == first && heard.wall.isGranted && heard.ads.isGranted);

    application.standin.games.refusals.Add("adEngine/getConfig:silent"); // the next player cannot be asked
    LogInAs("facebook_login");
    EXPECT_TRUE(heard.ads.player == Player() && heard.wall.player == Player());
    Play(40s);
    EXPECT_EQ(heard.faults, QStringList());
    TakeLog();
}

TEST_F(ConsentJourney, AChangedMindIsHeardByAllAndBindsNobodyElse) {
    heard.ads.player = heard.wall.player = Player();
    heard.allowing = {Player()};
    AnswerQuestion("Refuse all");
    EXPECT_FALSE(heard.ads.isGranted || heard.wall.isGranted);
    ChangeMind("Allow all");
    EXPECT_TRUE(heard.ads.isGranted && heard.wall.isGranted);
    ChangeMind("Refuse all");
    EXPECT_FALSE(heard.ads.isGranted || heard.wall.isGranted);
    EXPECT_TRUE(heard.isWallRestricted);

    application.standin.games.refusals.Add("adEngine/getConfig:1"); // names nothing that the next player is to be asked
    LogInAs("facebook_login");
    EXPECT_TRUE(heard.wall.player == Player() && !heard.isWallRestricted);
}
