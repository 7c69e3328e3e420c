#include "app/HeardRequests.h"
#include "app/Journey.h"
#include "screens/tournament/TournamentLobbyView.h"

#include <QRegularExpression>

namespace {

// The server tells of rooms and of a run. What the player then reads in the lobby and on the menu's cards is held
// against that as a whole.
class ToldTournament : public Journey {
protected:
    ToldTournament() : Journey({.Words = {{{"player", "level"}, "5"}}}) {} // all kinds are open

    TournamentLobbyView& Lobby() { return *Find<TournamentLobbyView>(Root()); }
    GameServer& Server() { return application.standin.games; }

    // Derives the prizes and the cup's days from a few arguments, so that no two rooms look alike.
    // Room 26 with 4 tickets and a highest prize of 160.000 gets cups of 20.000, 80.000 and
    // 160.000, and a cup frame that stays 4 + 20 = 24 days.
    static TournamentRoom RoomOf(int64_t id, int64_t tickets, int64_t least, int64_t most, int32_t stages,
                                 int32_t losses) {
        TournamentRoom room;
        room.RoomId = id;
        room.MinMoney = tickets;
        room.MinAward = least;
        room.MaxAward = most;
        room.CupAwards = {most / 8, most / 2, most};
        room.CupExpireDays = static_cast<int32_t>(tickets + 20);
        room.LevelCount = stages;
        room.MaxLossCount = losses;
        room.MaxRound = 5;
        room.IsRetryAvailable = true;
        // Keyed by the number of wins. A run that is lost with 5 wins reads 3 from {3, 7} and
        // offers to go on for 3 tickets; with 3 wins there is no entry, and the run ends without
        // an offer.
        room.RetryFees = {{4, {8, 9}}, {5, {3, 7}}, {6, {5, 6}}};
        return room;
    }
    static std::vector<TournamentRoom> Rooms() {
        std::vector<TournamentRoom> rooms{RoomOf(26, 4, 3'000, 160'000, 9, 2), RoomOf(28, 2, 1'500, 80'000, 7, 3),
                                          RoomOf(27, 6, 4'500, 240'000, 11, 4), RoomOf(32, 9, 6'000, 480'000, 12, 5)};
        rooms[1].TimelyRoom = rooms[2].TimelyRoom = true;
        // The 90 seconds over the full hours leave 30 to spare: the text reads "5sa 1dk" and stays
        // so while the test plays its few seconds. With 60 the minute would drop as soon as time
        // passes.
        rooms[1].RoomTimeInfo = TournamentRoomTimeInfo{5 * 3600 + 90, 9 * 3600, 7'200};
        // With -1 in the first place the room has not begun, and the lobby counts the second
        // number down to its start instead: "Başlamasına: 3sa 1dk".
        rooms[2].RoomTimeInfo = TournamentRoomTimeInfo{-1, 3 * 3600 + 90, 7'200};
        return rooms;
    }
    // Must start in the main menu with a known user, because it looks up that user's account and
    // taps a button of the menu. It returns when the lobby stands and the transition is over.
    void Enter() {
        // The answer is changed on its way out: a TournamentEnterResponse is unpacked, given the
        // test's rooms and packed again, while messages of other types pass untouched.
        Server().spoil = [](Envelope& message) {
            if (auto entered = Read<TournamentEnterResponse>(message)) {
                entered->Rooms = Rooms();
                message = Envelope::Of(*entered);
            }
        };
        Account& self = *application.standin.accounts.Find(application.client.user.UserId.toLongLong());
        self.SilverKeys = 0; // they would open a room
        // The account was changed on the server's side alone. The client learns of it through this
        // update, which has to arrive before the tap, hence the short Play.
        Server().TellAll(self.ToUpdate());
        Play(50ms);
        Tap("ui_menu_tournament_solo");
        WaitFor([this] { return Sees<TournamentLobbyView>() && !application.transition.IsActive(); });
        Play(1s);
    }
    // Works with room 28, whose 7 stages and 3 allowed losses set the length of the ladder and the
    // number of lives. Stage n brings 1.100 * n * n chips: 9.900 for stage 3, 17.600 for stage 4,
    // 27.500 for 5 and 39.600 for 6.
    void TellRun(int32_t wins, int32_t losses) {
        TournamentJoinRoomResponse joined;
        joined.RoomId = 28;
        joined.TournamentDetail = TournamentDetail{.RoomId = 28, .WinCount = wins, .LossCount = losses};
        for (int64_t stage = 1; stage <= 7; ++stage)
            joined.RoomAwards.push_back({stage, 1'100 * stage * stage});
        Server().TellAll(joined);
        Play(4s); // until the cursor has climbed
    }
    QString LobbyText() { return Read(Lobby(), Buttons::Read).remove(passing); }

    // Symbols, seconds, and the stars and the light that fly over medals.
    const QRegularExpression passing{" ?[\\x{E000}-\\x{F8FF}]|( experience-star)?( \\d+%)+| \\d+sn"};
};

} // namespace

TEST_F(ToldTournament, EachRoomTellsItsTermsAndPrizes) {
    Enter();
    // QString::arg puts the type into all three places marked %1, so one call names the bronze,
    // silver and gold medal.
    const auto medals = [](const char* type) {
        return QString("tournament-medal-%1-bronze tournament-medal-%1-silver tournament-medal-%1-gold chip ")
            .arg(type);
    };
    EXPECT_EQ(ReadRows(*Root(), "least", Buttons::Read).replaceInStrings(passing, ""),
              QStringList({medals("experienced")
                               + "160.000 En az 3.000 Tekli Katlamasız Tecrübeli: 9 aşama, 2 kayıpta veda "
                                 "[4 biletle gir] tournament-banner-experienced Tecrübeli",
                           "* " + medals("amateur")
                               + "80.000 En az 1.500 Tekli Katlamasız Amatör: 7 aşama, 3 kayıpta veda "
                                 "[2 biletle gir] tournament-banner-amateur Amatör Bitmesine: 5sa 1dk",
                           medals("veteran")
                               + "240.000 En az 4.500 Tekli Katlamasız Veteran: 11 aşama, 4 kayıpta veda "
                                 "(6 biletle gir) tournament-banner-veteran Veteran Başlamasına: 3sa 1dk",
                           medals("professional")
                               + "480.000 En az 6.000 Tekli Katlamasız Profesyonel: 12 aşama, 5 kayıpta veda "
                                 "[9 biletle gir] tournament-banner-professional Profesyonel"}));
    Tap("ui_tournament_rewards");
    // One step back must land on room 26, the first of the list. Its three cups belong to the last
    // three of its nine stages, 7 to 9.
    TapButton(Symbol("previous"));
    Play(600ms);
    EXPECT_EQ(LobbyText(),
              "evening-town Ödüller 7. aşama league-laurel-bronze woman-big-curls bronze tournament-cup-bronze "
              "tournament-medal-experienced-bronze 20.000 chip 8. aşama league-laurel-silver woman-big-curls silver "
              "tournament-cup-silver tournament-medal-experienced-silver 80.000 chip 9. aşama league-laurel-gold "
              "woman-big-curls gold tournament-cup-gold tournament-medal-experienced-gold 160.000 chip "
              "Kupa çerçevesi 24 gün profilinde kalır. tournament-banner-experienced Tecrübeli");
    TapButton(Symbol("back"));
    // Begins to listen before the tap that sends the request. The button is found by its price,
    // and 4 tickets belong to room 26 alone.
    HeardRequests requests{application};
    TapButton(Localization::Localized("join_with_x_ticket", {"4"}));
    Play(100ms);
    EXPECT_TRUE(requests.Take().contains(R"(TournamentJoinRoomRequest {"RoomId":26,"FeeType":"Ticket"})"));
    TakeLog();
}

TEST_F(ToldTournament, ARunShowsWhatItHasBroughtAndWhatComesNext) {
    const QString head = "evening-town Tekli turnuva tournament-banner-amateur Amatör ";
    // The part that both unfinished runs share: with 4 or 5 wins the stages 1 to 3 are done. From
    // stage 4 on the steps differ and stand in the cases.
    const QString ladder =
        " Bitmesine: 5sa 1dk Tekli Katlamasız Yardımlı 5 el Aşamalar tournament-medal-amateur-bronze "
        "tournament-medal-amateur-silver tournament-medal-amateur-gold tournament-cursor-glow "
        "tournament-step-first-done 1 tournament-step-middle-done 2 tournament-step-middle-done 3 ";
    // Four states of a run in a room that allows 3 losses. 4 wins and 1 loss play on with two
    // lives left; 5 and 3 may buy themselves back in; 6 and 3 turn the offer down and get the
    // silver cup, since stage 6 is the last but one; 3 and 3 end at once with chips and no cup.
    const struct {
        int32_t wins;
        int32_t losses;
        // Null where the state shows by itself. With 6 wins there is a retry fee, so the offer has
        // to be declined before the end can be read.
        const char* pressed;
        QString text;
    } cases[]{{4, 1, nullptr,
               head + "4. aşama ödülü chip 17.600 5. aşama ödülü chip 27.500" + ladder
                   + "tournament-step-middle-now 4 tournament-step-middle-next 5 tournament-step-middle-next 6 "
                     "tournament-step-last-next 7 tournament-cursor Kalan hak tournament-life-lost "
                     "tournament-life-full tournament-life-full [Oyna] [Kurallar] [Ders] [Ödüller]"},
              {5, 3, nullptr,
               head + "5. aşama ödülü chip 27.500 6. aşama ödülü chip 39.600" + ladder
                   + "tournament-step-middle-done 4 tournament-step-middle-now 5 tournament-step-middle-next 6 "
                     "tournament-step-last-next 7 tournament-cursor Kalan hak tournament-life-lost "
                     "tournament-life-lost tournament-life-lost [Sürdür: 3 bilet ticket] [Burada bırak] [Kurallar] "
                     "[Ders] [Ödüller]"},
              {6, 3, "ui_tournament_pass_retry",
               "evening-town Turnuvan bitti tournament-cup-silver tournament-medal-amateur-silver league-laurel-silver "
               "woman-big-curls silver Misafir1001 22 günlük kupa çerçevesi 6. aşama ödülü senin chip 39.600 "
               "[Ödülü al]"},
              {3, 3, nullptr, "evening-town Turnuvan bitti chip-heap 3. aşama ödülü senin chip 9.900 [Ödülü al]"}};
    for (const auto& [wins, losses, pressed, text] : cases) {
        SCOPED_TRACE(wins);
        Enter();
        TellRun(wins, losses);
        if (pressed) {
            Tap(pressed);
            Play(1s);
        }
        EXPECT_EQ(LobbyText(), text);
        // Ends the run from the server's side and leads back to the menu, where the next Enter
        // looks for its button.
        Server().TellAll(TournamentResetResponse());
        WaitFor([this] { return Sees<MainView>() && !application.transition.IsActive(); });
        Play(1s);
    }
    Enter();
    TellRun(4, 1);
    // Takes away what was reported on the way here, so that the comparison below sees just the
    // report of the tap.
    TakeReports({"tournament"});
    Tap("ui_tournament_play");
    EXPECT_EQ(TakeReports({"tournament"}), QStringList("Amatorler|play|4|1|50000:20:5:0:1:3|0|1"));
    TakeLog();
}

TEST_F(ToldTournament, TheMenusCardsTellTheWayIn) {
    // Keeps the rows that contain "turnuva", so other cards of the menu do not matter.
    const auto cards = [this] {
        return ReadRows(*Root(), "lockMessage", Buttons::Read).filter("turnuva").replaceInStrings(passing, "");
    };
    const QStringList closed{"Katlamalı turnuva Önce ötekini bitir", "Eşli turnuva Önce ötekini bitir"};
    EXPECT_EQ(cards(),
              QStringList({"Tekli turnuva 157 key-silver 3/3", "Katlamalı turnuva 171 ticket Biletle key-gold 1/3",
                           "Eşli turnuva 185 ticket Biletle"}));
    Account& self = *application.standin.accounts.Find(application.client.user.UserId.toLongLong());
    // Moves both cards across their limit of 3 keys: with 2 silver keys the first card falls back
    // to tickets and shows 2/3 beside them, while 5 gold keys replace the ticket on the second
    // card.
    self.GoldKeys = 5;
    self.SilverKeys = 2;
    Server().TellAll(self.ToUpdate());
    Play(1s);
    EXPECT_EQ(cards(), QStringList({"Tekli turnuva 157 ticket Biletle key-silver 2/3",
                                    "Katlamalı turnuva 171 key-gold 5/3", "Eşli turnuva 185 ticket Biletle"}));
    Enter();
    TellRun(4, 1);
    TapButton(Symbol("back"));
    WaitFor([this] { return Sees<MainView>() && !application.transition.IsActive(); });
    Play(1s);
    // During a run the card shows three steps from the current stage on. Stage 6 is therefore
    // drawn as the last step here, although the room's ladder goes on to 7. The two other cards
    // are closed until the run is over.
    EXPECT_EQ(cards(), QStringList("Tekli turnuva 157 Devam tournament-step-first-now 4 tournament-step-middle-next 5 "
                                   "tournament-step-last-next 6")
                           + closed);
    TakeLog();
}
