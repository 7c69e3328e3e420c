#include "app/Journey.h"
#include "app/Prompter.h"
#include "engine/kit/WheelView.h"
#include "game/messages/FriendMessages.h"
#include "game/messages/SocialTableMessages.h"
#include "game/social/SocialPackageManager.h"
#include "screens/doors/InvitationPopup.h"
#include "screens/doors/JoinRequestPopup.h"
#include "screens/lobby/CreateTablePopup.h"
#include "screens/lobby/TableFilterPopup.h"

namespace {

// The server tells of rooms and tables that differ in everything. What the player reads is held against that as a
// whole, and so is what his presses ask the server for.
class ToldLobby : public Journey {
protected:
    ToldLobby() : Journey({.CompanionTime = 0ms, .InvitationTime = 24h, .Seed = 5}) {
        Self().Level = 9;
        Own(123'456, 7);
        Server().TellAll(Self().ToUpdate());
        Server().refusals.Add(QString::number(LobbyUpdateRequest::Code) + ":silent"); // it tells of other players
        Server().TellAll(RoomInfoUpdateResponse{{}, Rooms()});
        Play(100ms);
    }

    GameServer& Server() { return application.standin.games; }
    Account& Self() { return *application.standin.accounts.Find(application.client.user.UserId.toLongLong()); }

    static std::vector<Room> Rooms() {
        std::vector<Room> rooms = GameServer::Rooms();
        std::erase_if(rooms, [](const Room& room) { return room.IsSpecial(); });
        const auto change = [&rooms](int64_t id, int64_t minChips, int32_t rounds, bool isDynamic, int32_t users) {
            Room& room = *std::ranges::find(rooms, id, &Room::RoomId);
            room.MinChips = minChips;
            room.MaxRound = rounds;
            room.IsDynamicRound = isDynamic;
            room.Users = users;
            room.MinLevel = static_cast<int32_t>(id) + 1;
        };
        change(1, 1'500, 9, true, 311);
        change(2, 15'000, 7, true, 322);
        change(3, 60'000, 5, false, 333);
        change(4, 300'000, 3, false, 344);
        return rooms;
    }
    static std::vector<TableStatus> Tables() {
        const auto player = [](const char* id, const char* name) { return SeatPlayerInfo{id, name}; };
        std::vector<TableStatus> tables{
            {{player("-21", "Zeynep Kaya"), {}, player("-22", "Kemal"), {}}, 12'000, false, true, false, 4, 0, 214},
            {{{}, player("-23", "Elif"), {}, {}}, 17'500, true, false, true, 2, 0, 215},
            {{player("-24", "Nisa"), player("-25", "Burak"), player("-26", "Can"), player("-3", "")},
             31'000,
             true,
             true,
             false,
             1,
             0,
             216},
            {{player("-27", "Selin"), player("-28", "Ali"), {}, player("-29", "Mert")},
             46'000,
             false,
             false,
             false,
             6,
             0,
             217}};
        tables.back().VoiceChat = tables.back().Users[1].IsOwner = true;
        return tables;
    }

    void EnterRoom(const char* way = nullptr) { // the highest that is open to him, or one beside it
        Tap("ui_menu_classic");
        WaitFor([this] { return Sees<RoomSelectionView>(); });
        Play(500ms);
        if (way)
            TapButton(Symbol(way));
        Tap("ui_room_enter");
        WaitFor([this] { return Sees<LobbyView>() && !application.transition.IsActive(); });
        Play(500ms);
    }
    void TellTables(const std::vector<TableStatus>& tables) {
        Server().refusals.Add(QString::number(RoomTablesUpdateRequest::Code) + ":silent");
        Server().TellAll(RoomTablesUpdateResponse{{}, tables, 322, ServerGameType::Default});
        Play(500ms);
    }
    void Refuse(int32_t code) { Server().refusals.Add(QString::number(code) + ":2"); } // and he stays where he is

    // A symbol is read by its name.
    QString Named(QString text) {
        for (const char* symbol : {"players", "voice"})
            text.replace(Symbol(symbol), symbol);
        return text;
    }
    template <class View> QString ReadView() {
        return Sees<View>() ? Named(Read(*Find<View>(Root()), Buttons::Read)) : "it is not there";
    }
    QStringList Cards() {
        QStringList cards = ReadRows(*Root(), "seatCount", Buttons::Read);
        for (QString& card : cards)
            card = Named(card);
        return cards;
    }
    void TapSeat(int place) { // of the table in front
        Look();
        const auto& wheel = *Find<WheelView>(Root());
        auto seats = FindAll<QQuickItem>(wheel.Cards().at(wheel.Current()));
        std::erase_if(seats, [](const QQuickItem* item) {
            return !item->property("userId").isValid() || !item->property("middle").isValid();
        });
        finger.Tap(*seats.at(place));
        Play(500ms);
    }

    HeardRequests requests{application};
};

} // namespace

TEST_F(ToldLobby, EachRoomSaysWhatItAsksForAndTheChosenOneIsEntered) {
    Tap("ui_menu_classic");
    WaitFor([this] { return Sees<RoomSelectionView>(); });
    Play(500ms);
    EXPECT_EQ(ReadView<RoomSelectionView>(),
              "Klasik odalar · 333 çevrimiçi Semaver Bahis 50.000 - 250.000 El sayısı 5 En az çip 60.000 "
              "En düşük seviye 4 [Odaya gir]")
        << "the highest that is open to him";
    TapButton(Symbol("next"));
    EXPECT_EQ(ReadView<RoomSelectionView>(),
              "Klasik odalar · 344 çevrimiçi Taş Konak chip-heap Biraz daha çip gerekli Bu odaya girmek için 300.000 "
              "çip gerekli. [Çip al]");
    TapButton(Symbol("previous"));
    TapButton(Symbol("previous"));
    EXPECT_EQ(ReadView<RoomSelectionView>(),
              "Klasik odalar · 322 çevrimiçi Asmalı Bahçe Bahis 10.000 - 50.000 El sayısı 1-7 En az çip 15.000 "
              "En düşük seviye 3 [Odaya gir]");
    requests.Take();
    Tap("ui_room_enter");
    WaitFor([this] { return Sees<LobbyView>() && !application.transition.IsActive(); });
    EXPECT_EQ(requests.Take(), QStringList(R"(JoinRoomRequest {"RoomId":2})"));
}

TEST_F(ToldLobby, ARoomThatIsClosedToHimSaysWhyAndWhatHelps) {
    const struct {
        int32_t level;
        int64_t chips;
        std::vector<RejectRule> rules;
        QString text;
    } cases[]{
        {12, 60'000, {}, "experience-star Biraz daha tecrübe Bu oda için seviye 12 gerekli. Oynadıkça yükselirsin."},
        {12, 200'000, {}, "chip-bag Biraz daha yolun var Bu oda için seviye 12 ve 200.000 çip gerekli. [Çip al]"},
        {2, 200'000, {}, "chip-heap Biraz daha çip gerekli Bu odaya girmek için 200.000 çip gerekli. [Çip al]"},
        {2,
         60'000,
         {{RejectRuleKind::HighChips, {.MinLevel = 1, .MinChips = 100'000}}},
         "cup Ustaların yeri başka Taş Konak sana kolay gelir. Dengin bir masaya geçelim mi? [Hemen oyna]"}};
    for (const auto& [level, chips, rules, text] : cases) {
        std::vector<Room> rooms = Rooms();
        Room& highest = *std::ranges::find(rooms, 4, &Room::RoomId);
        highest.MinLevel = level;
        highest.MinChips = chips;
        highest.RejectRules = rules;
        Server().TellAll(RoomInfoUpdateResponse{{}, rooms});
        Play(100ms);
        Tap("ui_menu_classic");
        WaitFor([this] { return Sees<RoomSelectionView>(); });
        Play(500ms);
        TapButton(Symbol("next"));
        EXPECT_EQ(ReadView<RoomSelectionView>(), "Klasik odalar · 344 çevrimiçi Taş Konak " + text);
        if (rules.empty())
            application.navigation.OnBack();
        Play(500ms);
    }
    Refuse(PlayNowRequest::Code);
    requests.Take();
    Tap("ui_menu_play_now");
    Play(500ms);
    EXPECT_FALSE(Sees<RoomSelectionView>());
    EXPECT_EQ(requests.Take(), QStringList("PlayNowRequest {}"));
}

TEST_F(ToldLobby, IsReadAsTheServerTellsIt) {
    EnterRoom("previous");
    TellTables(Tables());
    Server().TellAll(OnlineFriendCountUpdateResponse{{}, 13});
    Play(100ms);
    const QStringList cards = Cards();
    EXPECT_EQ(cards,
              QStringList({"* Masa 214 players 2/4 Tekli 4 el Katlamalı chip 12.000 woman-violet-scarf gold Zeynep K. "
                           "Misafir1001 student-square-glasses bronze Kemal Misafir1001 [Otur]",
                           "Masa 215 players 1/4 Eşli 2 el Yardımlı chip 17.500 Misafir1001 woman-red-ponytail silver "
                           "Elif Misafir1001 Misafir1001 [Otur]",
                           "Masa 217 players 3/4 voice Tekli 6 el chip 46.000 grandmother-white-bun gold Selin "
                           "man-red-beard silver crown Ali Misafir1001 woman-green-beret gold Mert [Otur]"}));
    QString lobby = ReadView<LobbyView>();
    for (const QString& card : cards)
        lobby.remove(card);
    EXPECT_EQ(lobby.simplified(), "evening-town Asmalı Bahçe chip 10.000 - 50.000 players 322 çevrimiçi 1 / 4 "
                                  "[Masa ara] [Masa kur] [13] [Hemen oyna]");
    TapButton(Symbol("next"));
    Play(1s);
    EXPECT_EQ(Cards().back(), "Masa 216 players 4/4 Tekli 1 el Yardımlı Katlamalı chip 31.000 man-moustache-glasses "
                              "gold Nisa woman-big-curls silver Burak man-sport-cap bronze Can owl gold Bilgisayar "
                              "[İzle]");
}

TEST_F(ToldLobby, APressAtATableAsksForJustThat) {
    EnterRoom();
    TellTables(Tables());
    for (const int32_t code : {JoinTableRequest::Code, JoinBasicTableAsSpectatorRequest::Code, PlayNowRequest::Code})
        Refuse(code);
    requests.Take();
    TapSeat(3);
    TapButton(Symbol("next"));
    Play(1s);
    TapSeat(2);
    Tap("ui_lobby_sit"); // the first free seat
    Play(500ms);
    TapButton(Symbol("next"));
    Play(1s);
    Tap("ui_lobby_watch");
    Play(500ms);
    Tap("ui_menu_play_now");
    Play(500ms);
    EXPECT_EQ(requests.Take(),
              QStringList({R"(JoinTableRequest {"TableId":214,"Position":3})",
                           R"(JoinTableRequest {"TableId":215,"Position":2})",
                           R"(JoinTableRequest {"TableId":215,"Position":0})",
                           R"(JoinBasicTableAsSpectatorRequest {"TableId":216})", "PlayNowRequest {}"}));

    Own(45'000, 7);
    TapButton(Symbol("next"));
    Play(1s);
    Tap("ui_lobby_sit");
    Play(500ms);
    EXPECT_TRUE(ReadView<MessageView>().endsWith("Bu masaya oturmak için 46.000 çip gerekli. [Çip al]"));
    EXPECT_EQ(requests.Take(), QStringList());
}

TEST_F(ToldLobby, TheOwnerOfAVoiceTableIsAskedForTheSeatThatWasPressed) {
    EnterRoom();
    TellTables(Tables());
    Prompter servers{application};
    servers.Say(JoinVoiceBasicTableResponse()); // the owner has been asked
    Server().refusals.Add(QString::number(JoinRoomAndTableRequest::Code) + ":silent");
    TapButton(Symbol("previous"));
    Play(1s);
    requests.Take();
    TapSeat(2);
    EXPECT_EQ(ReadView<JoinRequestView>(),
              "Masa 217 players 4/4 voice Tekli 6 el chip 46.000 grandmother-white-bun gold Selin man-red-beard silver "
              "crown Ali woman-big-curls bronze Misafir1001 woman-green-beret gold Mert Masa sahibine haber verdik, "
              "yanıtını bekliyoruz. [Vazgeç]");
    Server().TellAll(JoinVoiceBasicTableRequestReceiveResponse{{}, 217, JoinVoiceBasicTableResponseStatus::Accepted});
    Play(500ms);
    EXPECT_EQ(requests.Take(),
              QStringList({R"(JoinVoiceBasicTableRequest {"TableId":217})",
                           R"(JoinRoomAndTableRequest {"TableId":217,"Position":2,"ForceToLeaveRoom":false})"}));
    EXPECT_EQ(
        TakeReports({"social_package"}).filter("request"),
        QStringList({"join_request|lobby:voiced|passive:0|6:yardimsiz:katlamasiz:tek|123456:7:9:0:1:3|0|217",
                     "join_request_response|lobby:voiced|accept|6:yardimsiz:katlamasiz:tek|123456:7:9:0:1:3|0|217"}));
}

TEST_F(ToldLobby, ItsButtonsLeadWhereTheySay) {
    EnterRoom();
    for (const auto& [symbol, words] : {std::pair("players", "Arkadaşlar"),
                                        {"trophy", "Sıralama"},
                                        {"help", "Gösterge"},
                                        {"profile", "Misafir1001"},
                                        {"settings", "Ayarlar"}}) {
        SCOPED_TRACE(symbol);
        TapButton(Symbol(symbol));
        Play(1s);
        const PanelView& latest = *FindAll<PanelView>(Root()).back();
        EXPECT_FALSE(qobject_cast<const LobbyView*>(&latest));
        EXPECT_TRUE(Read(latest).contains(words)) << Read(latest).toStdString();
        application.navigation.OnBack();
        Play(1s);
    }
}

TEST_F(ToldLobby, AnInvitationTellsWhoAsksAndLeadsToHim) {
    EnterRoom();
    Refuse(JoinFriendRequest::Code);
    InvitationIncomingResponse invitation;
    invitation.Players = {{.UserId = "-21", .Name = "Zeynep Kaya", .Chips = 86'200},
                          {.UserId = "-22", .Name = "Kemal", .Chips = 42'750}};
    for (const bool hasVoice : {false, true}) {
        invitation.GameData = {
            .TableId = 214, .Bet = 12'000, .IsIncrementGame = true, .MaxRound = 4, .VoiceChat = hasVoice};
        Server().TellAll(invitation);
        WaitFor([this] { return Sees<InvitationView>(); });
        Play(500ms);
        EXPECT_EQ(ReadView<InvitationView>(),
                  QString("Masaya davetlisin woman-violet-scarf gold Zeynep K. 86.200 student-square-glasses gold "
                          "Kemal 42.750 chip 12.000 Tekli · 4 el · Yardımsız · Katlamalı%1 [Reddet] [Katıl]")
                      .arg(hasVoice ? " · Sesli" : ""));
        requests.Take();
        Tap("ui_invitation_join");
        Play(500ms);
        EXPECT_EQ(requests.Take(), QStringList(hasVoice ? R"(JoinVoiceBasicTableRequest {"TableId":214})"
                                                        : R"(JoinFriendRequest {"UserId":"-22"})"));
    }
    TakeLog();
}

TEST_F(ToldLobby, TheFilterAsksForWhatIsChosen) {
    EnterRoom();
    const struct {
        const char* stakes;
        std::vector<const char*> choices;
        QString shown;
        QString request;
        QString nothing; // is what the lobby shows when there is no such table
    } cases[]{
        {"100.000 - 150.000",
         {"non_incremental_game", "help_game", "ui_table_voice"},
         "[Eşli] * (Fark etmez) [Tekli] [Katlamalı] [Fark etmez] * (Katlamasız) * (Yardımlı) [Fark etmez] [Yardımsız] "
         "* (Sesli) [Fark etmez] [Sessiz] [100.000 - 150.000]",
         R"({"Bet":2,"Inc":"False","Help":"True","Team":"Unknown","VoiceChat":"True"})",
         "Aradığın gibi bir masa yok. Sen kur, gelen bulunur. [Masa ara]"},
        {"50.000 - 100.000",
         {"team_game", "incremental_game", "no_help_game", "ui_table_no_voice"},
         "* (Eşli) [Fark etmez] [Tekli] * (Katlamalı) [Fark etmez] [Katlamasız] [Yardımlı] [Fark etmez] * (Yardımsız) "
         "[Sesli] [Fark etmez] * (Sessiz) [50.000 - 100.000]",
         R"({"Bet":1,"Inc":"True","Help":"False","Team":"True","VoiceChat":"False"})",
         "* Boş masa players 0/4 Eşli 5 el Katlamalı chip 50.000 Misafir1001 Misafir1001 Misafir1001 Misafir1001 "
         "[Otur]"}};
    for (const auto& [stakes, choices, shown, request, nothing] : cases) {
        Tap("ui_lobby_filter");
        WaitFor([this] { return Sees<TableFilterView>(); });
        Play(500ms);
        Tap({960, 298}); // the list of stakes
        TapButton(stakes);
        for (const char* choice : choices)
            Tap(choice);
        EXPECT_EQ(ReadView<TableFilterView>(),
                  "Nasıl bir masa? Semaver · 5 el Klasik odalar · 333 çevrimiçi " + shown + " [Göster]");
        requests.Take();
        Tap("ui_filter_apply");
        Play(500ms);
        EXPECT_EQ(requests.Take(), QStringList("ChangeTableFilterRequest " + request));
        TellTables({});
        const QString lobby = ReadView<LobbyView>();
        EXPECT_TRUE(lobby.startsWith("evening-town Semaver chip 50.000 - 250.000 players 333 çevrimiçi " + nothing))
            << lobby.toStdString();
    }
}

TEST_F(ToldLobby, ANewTableIsWhatItsFormShows) {
    Refuse(CreateSocialTableRequest::Code);
    const auto create = [this](std::initializer_list<const char*> choices, int rounds) {
        WaitFor([this] { return Sees<CreateTableView>(); });
        Play(500ms);
        Tap({700, 268});
        finger.Type("23450");
        for (const char* choice : choices)
            Tap(choice);
        for (int round = 1; round < rounds; ++round)
            TapButton(Symbol("next"));
        const QString form = ReadView<CreateTableView>();
        requests.Take();
        Self().Chips = 12'000; // too few by now, so the form stays
        Tap("ui_table_create");
        Play(1s);
        Self().Chips = 123'456;
        const QStringList asked = requests.Take();
        if (Sees<MessageView>())
            TapMainAnswer();
        Play(500ms);
        application.navigation.OnBack();
        Play(500ms);
        return QStringList(form) + asked;
    };
    Tap("ui_menu_create_table");
    WaitFor([this] { return Sees<CreateTableView>(); });
    Play(500ms);
    Tap({464, 148}); // to the room before
    const QString room = "Asmalı Bahçe Klasik odalar · 322 çevrimiçi chip Bahis 13% ";
    EXPECT_EQ(
        create({"team_game", "non_incremental_game"}, 3),
        QStringList(
            {room + "3 el * (Eşli) [Tekli] [Katlamalı] * (Katlamasız) * (Yardımlı) [Yardımsız] [Masayı kur]",
             R"(JoinRoomRequest {"RoomId":2})",
             R"(CreateTableRequest {"Bet":23450,"Help":true,"Inc":false,"Team":true,"MaxRound":3,"VoiceChat":false})",
             "LeaveRoomRequest {}"}));

    application.client.package.ApplyTrial();
    WaitFor([this] { return Sees<MessageView>(); });
    DismissMessage(); // of the frame that comes with it
    Play(500ms);
    Tap("ui_menu_social");
    WaitFor([this] { return Sees<MessageView>(); });
    Play(500ms);
    TapMainAnswer();
    EXPECT_EQ(
        create({"no_help_game"}, 4),
        QStringList({"Sosyal Masa Sosyal masa · 293 çevrimiçi chip Bahis 35% 4 el [Eşli] * (Tekli) * (Katlamalı) "
                     "[Katlamasız] [Yardımlı] * (Yardımsız) [Masayı kur]",
                     R"(CreateSocialTableRequest {"Bet":23450,"Help":false,"Inc":true,"Team":false,"MaxRound":4})"}));

    EnterRoom("previous");
    Tap("ui_menu_create_table");
    EXPECT_EQ(
        create({"team_game", "no_help_game"}, 2),
        QStringList(
            {room + "2 el * (Eşli) [Tekli] * (Katlamalı) [Katlamasız] [Yardımlı] * (Yardımsız) [Masayı kur]",
             R"(CreateTableRequest {"Bet":23450,"Help":false,"Inc":true,"Team":true,"MaxRound":2,"VoiceChat":false})"}));

    EXPECT_EQ(TakeReports({"create_table"}),
              QStringList({"lobby|click|2:23450|3:yardimli:katlamasiz:esli|123456:7:9:0:1:3|0|",
                           "social_package|click|801:23450|4:yardimsiz:katlamali:tek|143456:7:9:0:1:3|0|",
                           "room|click|2:23450|2:yardimsiz:katlamali:esli|143456:7:9:0:1:3|0|"}));
    TakeLog();
}
