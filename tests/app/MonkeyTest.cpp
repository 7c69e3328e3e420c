#include "app/Journey.h"
#include "app/Liar.h"
#include "debug/AdPages.h"
#include "debug/PaySheet.h"
#include "engine/kit/ButtonView.h"
#include "engine/popups/MessagePopup.h"
#include "game/LoginIdentity.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/messages/RiskyMessages.h"
#include "game/messages/SocialTableMessages.h"
#include "game/messages/TournamentMessages.h"
#include "screens/doors/ExpressDoor.h"
#include "screens/doors/FortuneDoor.h"
#include "screens/doors/LessonVisit.h"
#include "screens/doors/ModeCard.h"
#include "screens/fortune/FortuneView.h"
#include "screens/hud/HudView.h"
#include "screens/links/DeepLinker.h"
#include "screens/login/LegalPopup.h"
#include "screens/login/LoginView.h"
#include "screens/menu/MainController.h"
#include "screens/settings/FeedbackPopup.h"
#include "screens/table/FriendRequestPopup.h"
#include "screens/table/felt/TableView.h"
#include "screens/table/felt/TileView.h"
#include "screens/tutorial/LessonGuide.h"
#include "screens/wheel/SpinWheelView.h"
#include "standin/Desk.h"
#include "standin/desks/RiskyDesk.h"
#include "standin/game/AutoPlayer.h"

#include <QTest>

#include <random>

namespace {

constexpr double longestFrame = 2.5;  // seconds of CPU, with sanitizers
constexpr auto longestCover = 35s;    // the platform's store may keep silent for half a minute
constexpr auto longestWayHome = 120s; // a free fortune is told to its end, and then comes its wheel

// What may be said when servers fail.
constexpr std::array reasons{"Login failed with error",
                             "Cannot send request",
                             "OnLocalErrorResponseReceived",
                             "[GameService]::OnPing",
                             "FetchRemoteAvatarListResponse",
                             "[MsgPackParser]::ParseMessage",
                             "openUrl",
                             "the link has no code",
                             "Error!",
                             "NOT Success",
                             "OnUserInfoReceived Fail",
                             "State changed from",
                             "[InAppPurchaser]",
                             "[ConsentManager]",
                             "[FortuneTellerService]",
                             "[FriendsTableDoor]::Try failed",
                             "object is not valid in Response", // for the desk seasons last by the wall clock
                             "[LeagueRewardsPopupController]::Open is skipping",
                             "[ProductInventory]", // an empty list of products stays until the next login
                             "[SocialPackageManager]",
                             "[StoreCatalog]",
                             "[StoreCommon]",
                             "[MobileIapService]",
                             "[Links]::JoinFriends",
                             "[WheelFeature] Open",
                             "[RetryHelper]",
                             "[VipService]",
                             "[LoginCommand] Not all features have loaded"};

const QStringList worlds{"campaign", "event", "player", "ads"}; // of whose words each child meets some

const bool isLong = qEnvironmentVariableIsSet("OKEY_GAMES");
const int children = isLong ? qEnvironmentVariableIntValue("OKEY_GAMES") : 3;
const int rounds = isLong ? 3 : 1;
const int stepsOfRound = isLong ? 60 : 25;

// A restless child with a telephone on a bad line. By hand for longer, and with more of them, each the same every time:
//
//     OKEY_GAMES=1000 build/check/tests/screen_tests --gtest_filter=*Monkey*/57
//
// OKEY_LOG=1 tells what it does.
class Monkey : public Journey, public testing::WithParamInterface<int> {
protected:
    Monkey() : Journey(Settings()), _random(static_cast<uint32_t>(GetParam())) {
        mayReportsWait = true;
        Campaigns::Instance().isQuiet = false;
        for (const EnumName& lesson : EnumNames(LessonKind())) // the first time it cannot be left
            application.client.prefs.SetBool(LessonVisit::KeyOf(static_cast<LessonKind>(lesson.value)), true);
    }

    static StandinSettings Settings() {
        const auto seed = static_cast<uint32_t>(GetParam()) + 1;
        StandinSettings standin;
        standin.ThinkTime = 300ms;
        standin.CompanionTime = 100ms;
        standin.StartTime = 3s;
        standin.RoundBreak = 5s;
        standin.GameBreak = 8s;
        standin.InvitationTime = 20s;
        standin.PlayNow = static_cast<PlayNowTable>(seed % EnumNames(PlayNowTable()).size());
        standin.Seed = seed;
        standin.Words[StandinSettings::CompanionsTalk] = "";
        standin.Words[{"player", "level"}] = QString::number(1 + seed % 12);
        std::mt19937 random(seed);
        for (const DeskWord& each : WordsOfDesks()) {
            if (!worlds.contains(each.Option) || each.Word == "none" || random() % 3 > 0)
                continue;
            const QStringList values = each.Word.section(':', 1).split('|');
            const QString value = values[static_cast<qsizetype>(random() % static_cast<size_t>(values.size()))];
            standin.Words.try_emplace({each.Option, each.Name()},
                                      value == "NUMBER" ? QString::number(random() % 10'000) : value);
        }
        const auto shop = static_cast<Shop>(seed % EnumNames(Shop()).size());
        standin.Words[{"shop", NameOf(shop).toLower()}] = "";
        return standin;
    }

    void PlayRounds(bool amongLiars) {
        const size_t items = CountItems(*Root());
        for (int round = 0; round < rounds && !HasFailure(); ++round) {
            SCOPED_TRACE("round " + std::to_string(round));
            if (amongLiars)
                Deceive();
            PlayRound();
            if (!HasFailure())
                ComeHome();
            if (HasFailure())
                break;
            WaitForItems(items);
            EXPECT_LE(CountItems(*Root()), items) << Sight();
        }
        if (!HasFailure())
            PlayAgain();
        if (isLong)
            std::printf("played %lld s\n", qlonglong(FrameClock::Instance().Now() / 1s));
    }

private:
    void PlayRound() {
        GoSomewhere();
        _playsWell = Chance(60);
        _frame = Chance(30) ? 16ms : 50ms;
        for (int step = 0; step < stepsOfRound && !HasFailure(); ++step) {
            const Deed& deed = Choose();
            SCOPED_TRACE("step " + std::to_string(step) + ": " + deed.name);
            if (_tells)
                std::fprintf(stderr, "%lld %s\n", qlonglong(FrameClock::Instance().Now() / 1ms), deed.name);
            (this->*deed.act)();
            if (Chance(70)) // or two things happen at once
                Pass(std::chrono::milliseconds(Random(2'000)));
        }
    }

    // In time, once nothing is broken any more.
    void ComeHome() {
        Heal();
        if (_liar)
            TellTruth();
        const auto start = FrameClock::Instance().Now();
        int calmSeconds = 0;
        for (int attempt = 0; calmSeconds < 3 && !HasFailure(); ++attempt) {
            calmSeconds = IsHome() ? calmSeconds + 1 : 0;
            if (calmSeconds == 0) {
                ASSERT_LT(FrameClock::Instance().Now() - start, longestWayHome) << Sight();
                StepBack(attempt);
            }
            Pass(1s);
        }
    }

    // Nothing of all that is in the way of the next game.
    void PlayAgain() {
        GiveChips();
        application.client.game.Send(PlayNowRequest());
        Pass(10s);
        EXPECT_TRUE(Sees<TableView>()) << Sight();
    }

    static size_t CountItems(const QQuickItem& item) { // but for the menu's: its cards and signs come and go
        if (qobject_cast<const MainView*>(&item) || qobject_cast<const HudView*>(&item))
            return 1;
        size_t count = 1;
        for (const QQuickItem* child : item.childItems())
            count += CountItems(*child);
        return count;
    }

    void WaitForItems(size_t count) { // coins may still fly, and after them the next offer comes
        for (int second = 0; second < 60 && CountItems(*Root()) > count; ++second) {
            if (!IsHome())
                StepBack(second);
            Pass(1s);
        }
    }

    std::string Sight() { // what lies on the screen
        std::string sight = application.client.game.IsConnected() ? "connected" : "not connected";
        for (const PanelView* panel : FindAll<PanelView>(Root()))
            sight += std::string(", ") + panel->metaObject()->className() + (panel->isVisible() ? "" : " (covered)");
        return sight;
    }

    struct Deed {
        const char* name;
        uint32_t weight;
        void (Monkey::*act)();
    };

    const Deed& Choose() {
        static constexpr std::array deeds{
            Deed{"taps something", 40, &Monkey::TapSomething},
            Deed{"taps anywhere", 8, &Monkey::TapAnywhere},
            Deed{"drags", 14, &Monkey::DragAnywhere},
            Deed{"drags something", 8, &Monkey::DragSomething},
            Deed{"moves a tile", 14, &Monkey::MoveTile},
            Deed{"holds something", 4, &Monkey::HoldSomething},
            Deed{"takes a second finger", 3, &Monkey::TakeSecondFinger},
            Deed{"goes back", 5, &Monkey::PressBack},
            Deed{"types", 3, &Monkey::Type},
            Deed{"waits", 6, &Monkey::Wait},
            Deed{"leaves the game for a while", 3, &Monkey::Pause},
            Deed{"turns the screen", 2, &Monkey::Resize},
            Deed{"speaks another language", 2, &Monkey::SwitchLanguage},
            Deed{"drives through a tunnel", 3, &Monkey::BreakSomething},
            Deed{"comes out of it", 4, &Monkey::Heal},
            Deed{"hears from others", 4, &Monkey::HearFromOthers},
            Deed{"logs out", 1, &Monkey::LogOut},
        };
        constexpr uint32_t all = [] {
            uint32_t sum = 0;
            for (const Deed& each : deeds)
                sum += each.weight;
            return sum;
        }();
        uint32_t chosen = Random(all);
        for (const Deed& each : deeds) {
            if (chosen < each.weight)
                return each;
            chosen -= each.weight;
        }
        return deeds.back();
    }

    uint32_t Random(uint32_t end) { return static_cast<uint32_t>(_random() % end); }
    bool Chance(uint32_t percent) { return Random(100) < percent; }

    // --- The finger

    std::vector<QQuickItem*> Pressables() { // in sight: beside the screen nothing could cover them
        std::vector<QQuickItem*> pressables;
        for (QQuickItem* item : FindAll<QQuickItem>(Root())) {
            if (item->isVisible() && item->isEnabled() && item->acceptedMouseButtons()
                && Root()->contains(Root()->mapFromItem(item, item->boundingRect().center())))
                pressables.push_back(item);
        }
        return pressables;
    }
    QPointF Something() {
        const auto pressables = Pressables();
        if (pressables.empty())
            return Anywhere();
        const QQuickItem& item = *pressables[Random(static_cast<uint32_t>(pressables.size()))];
        return item.mapToScene(item.boundingRect().center());
    }
    QPointF Anywhere() {
        const QSize size = application.window.size();
        return {double(Random(static_cast<uint32_t>(size.width()))),
                double(Random(static_cast<uint32_t>(size.height())))};
    }
    void TapAt(QPointF point) {
        finger.Press(point);
        if (Chance(50))
            Frame();
        finger.Release();
    }
    void TapSomething() { TapAt(Something()); }
    void TapAnywhere() { TapAt(Anywhere()); }
    void Drag(QPointF from, QPointF to) {
        finger.Press(from);
        for (int i = 1; i <= 5; ++i) {
            finger.Move(from + (to - from) * i / 5);
            Frame(std::chrono::milliseconds(1 + Random(100)));
        }
        finger.Release();
    }
    void DragAnywhere() { Drag(Anywhere(), Anywhere()); }
    void DragSomething() { Drag(Something(), Chance(50) ? Something() : Anywhere()); }
    void MoveTile() {
        std::vector<QPointF> places;
        for (const TileView* tile : FindAll<TileView>(Root())) {
            if (tile->isVisible())
                places.push_back(tile->mapToScene(tile->boundingRect().center()));
        }
        const auto any = [&] {
            return places.empty() ? Something() : places[Random(static_cast<uint32_t>(places.size()))];
        };
        const QPointF from = any();
        if (Chance(20))
            TapAt(from);
        else
            Drag(from, Chance(70) ? any() : Anywhere());
    }
    void HoldSomething() {
        finger.Press(Something());
        Pass(std::chrono::milliseconds(Random(5'000)));
        finger.Release();
    }
    void TakeSecondFinger() {
        finger.Press(Something());
        Frame();
        if (const auto others = Pressables(); !others.empty())
            finger.PressSecond(*others[Random(static_cast<uint32_t>(others.size()))]);
        Frame();
        finger.Release();
    }
    void PressBack() { QTest::keyClick(&application.window, Qt::Key_Back); }
    void Type() {
        for (uint32_t i = Random(12); i > 0; --i)
            QTest::keyClick(&application.window, static_cast<char>(' ' + Random(90)));
        QTest::keyClick(&application.window, Qt::Key_Return); // at a table it says so
    }

    // --- The telephone

    void Wait() { Pass(std::chrono::milliseconds(Random(30'000))); }
    void Pause() {
        application.OnPaused(true);
        if (Chance(50))
            Pass(std::chrono::milliseconds(Random(5'000))); // still seen, or minimised
        application.OnPaused(false);
        Frame(std::chrono::milliseconds(Random(Chance(20) ? 3'600'000 : 60'000)));
        _covered.clear();
    }
    void Resize() {
        constexpr std::array sizes{QSize{1280, 720}, QSize{1024, 768}, QSize{1680, 720}, QSize{640, 360}};
        application.window.resize(sizes[Random(sizes.size())]);
        Frame();
    }
    void SwitchLanguage() {
        application.localization.SetLanguage(Chance(50) ? Languages::Turkish : Languages::English);
    }

    // --- The line

    void BreakSomething() {
        GameServer& games = application.standin.games;
        HttpServer& web = application.standin.web.server;
        switch (Random(10)) {
        case 0:
            return games.DropConnections();
        case 1:
            return games.BreakOff();
        case 2:
            return games.SayNonsense();
        case 3:
            return games.Restart();
        case 4:
            games.delay = std::chrono::milliseconds(Random(6'000));
            return;
        case 5:
            games.isSilent = true;
            return;
        case 6:
            games.isRefusing = true;
            return games.DropConnections();
        case 7:
            web.isRefusing = true;
            return;
        case 8:
            web.isSilent = true;
            return;
        case 9:
            games.hasNewTerms = true;
            return games.DropConnections();
        }
    }
    void Heal() {
        GameServer& games = application.standin.games;
        if (std::exchange(_isGoingDown, false)) // no request goes out after such a notice
            games.Restart();
        games.delay = 0ms;
        games.isSilent = games.isRefusing = games.hasNewTerms = false;
        application.standin.web.server.isRefusing = application.standin.web.server.isSilent = false;
    }

    // --- Servers that lie

    void Deceive() {
        _account = application.client.user.UserId.toLongLong();
        _liar.emplace(_random());
        application.standin.games.spoil = [this](Envelope& message) { _liar->Spoil(message); };
        application.standin.web.server.spoil = [this](HttpResponse& answer) { _liar->Spoil(answer); };
    }
    void TellTruth() {
        GameServer& games = application.standin.games;
        games.spoil = nullptr;
        application.standin.web.server.spoil = nullptr;
        games.Restart(); // so all is told anew
        Frame();
        TakeLog();
        _liar.reset();
    }
    void TellLie() {
        if (Session* session = application.standin.games.FindSession(_account))
            session->socket.Send(_liar->Invent());
    }

    void HearFromOthers() {
        GameServer& games = application.standin.games;
        const QString sender = QString::number(-3'000 - static_cast<int>(Random(20)));
        switch (Random(5)) {
        case 0: {
            InvitationIncomingResponse invitation;
            invitation.Players = {{.UserId = sender, .Name = "Ali"}};
            return games.TellAll(invitation);
        }
        case 1: {
            FriendRequestIncomingResponse request;
            request.UserId = request.Name = sender;
            return games.TellAll(request);
        }
        case 2:
            return games.TellAll(JoinTableResponse{}); // at which the player has no place
        case 3:
            return games.TellAll(LeaveTableResponse{});
        case 4:
            _isGoingDown = true;
            return games.TellAll(GameNotificationResponse{{}, "Birazdan bakıma giriyoruz."});
        }
    }
    void LogOut() {
        if (Chance(50))
            application.reconnection.Logout();
        else
            application.reconnection.LogoutAndLoginWithFacebook();
    }

    // --- Here and there

    void GiveChips() {
        if (Account* account = application.standin.accounts.Find(application.client.user.UserId.toLongLong()))
            application.standin.games.Give(*account, 500'000, CurrencyUpdateChangeReason::CustomBonus, "");
    }
    void GoSomewhere() {
        GiveChips();
        GameService& game = application.client.game;
        switch (Random(14)) {
        case 0:
            game.Send(RiskyEnterRequest());
            return game.Send(RiskyPlayNowRequest{RiskyDesk::AnyRisky});
        case 1:
            game.Send(Vorid51EnterRequest());
            return game.Send(RiskyPlayNowRequest{RiskyDesk::AnyVorid51 + Random(2)});
        case 2:
            return game.Send(CreateSocialTableRequest{1'000, true, false, true, 1});
        case 3:
            game.Send(IdentityOf<TournamentEnterRequest>(application.client));
            game.Send(TournamentResetRequest());
            game.Send(TournamentJoinRoomRequest{28});
            return game.Send(PlayNowRequest());
        case 4:
            return game.Send(PlayNowRequest());
        case 5:
            game.Send(JoinRoomRequest{1});
            Pass(1s);
            if (const auto& tables = application.standin.games.Tables(); !tables.empty())
                game.Send(JoinBasicTableAsSpectatorRequest{tables[Random(static_cast<uint32_t>(tables.size()))]->Id()});
            return;
        case 6:
            return DeepLinker::Instance().Receive(DeepLink::To(
                static_cast<DeepLinkType>(Random(static_cast<uint32_t>(EnumNames(DeepLinkType()).size())))));
        case 7:
            FortuneDoor::Instance().Enter(EEventDirectory::Lobby);
            return;
        case 8:
            ExpressDoor::Instance().board(EEventDirectory::Lobby);
            return;
        case 9:
        case 10:
            return PressCard();
        case 11: {
            const auto visits = Visits::WithoutData();
            return Q_EMIT Find<HudView>(Root())->doorPressed(visits[Random(static_cast<uint32_t>(visits.size()))]);
        }
        default:
            return; // wherever the finger leads
        }
    }
    void PressCard() {
        const auto& cards = ModeCards::Instance().All();
        ModeCards::Instance().pressed.Raise(cards[Random(static_cast<uint32_t>(cards.size()))].Type);
        Pass(1s);
        if (auto* rooms = Find<RoomSelectionView>(Root()))
            TapButton(*rooms, qtTrId("ui_room_enter"));
    }

    bool IsCovered() {
        return application.loading.IsActive() || application.transition.IsActive()
               || application.tileTransition.IsActive();
    }
    bool IsHome() {
        return Sees<MainView>() && Find<MainView>(Root())->isVisible() && application.client.game.IsConnected()
               && !IsCovered() && Count<PanelView>(Root()) == 2; // it and the bar above
    }

    // As somebody would who wants nothing else.
    void StepBack(int attempt) {
        auto* login = Find<LoginView>(Root());
        auto* table = Find<TableView>(Root());
        if (auto* payment = Find<PaySheetView>(Root()))
            return payment->answer(static_cast<int>(Payment::Cancel));
        if (const auto messages = FindAll<MessageView>(Root()); !messages.empty()) {
            const MessageView& message = *messages.back();
            const bool leaves = (table || Sees<LessonGuide>()) && !message.OtherAnswer().isEmpty() && Chance(50);
            if (Chance(20)) // an offer that cannot be had is made again
                return PressBack();
            return TapButton(*messages.back(), leaves ? message.OtherAnswer() : message.MainAnswer());
        }
        if (IsCovered())
            return;
        if (Sees<FeedbackView>()) // above all that is asked for below
            return PressBack();
        if (auto* request = Find<FriendRequestView>(Root())) // it keeps the back key
            return finger.Tap(*FindAll<ButtonView>(request).front());
        if (auto* legal = Find<LegalView>(Root()))
            return TapButton(*legal, legal->property("accept").toString());
        if (login && login->property("hasButtons").toBool() && Count<PanelView>(Root()) == 1)
            return TapButton(*login, qtTrId("guest_login"));
        if (auto* wheel = Find<SpinWheelView>(Root()); wheel && wheel->isVisible() && !wheel->Scene().CanClose)
            return TapButton(*wheel, wheel->Scene().ActionText);
        auto* fortune = Find<FortuneView>(Root());
        if (fortune && fortune->isVisible() && !fortune->Scene().CanLeave && attempt % 3) // else the rules close
            return EndFortune(*fortune);
        if (table && table->IsMenuOpen())
            return TapButton(*table, qtTrId(table->State().isWatching ? "ui_table_stop_watching" : "ui_table_leave"));
        if (table && attempt % 2)
            return TapAt(table->mapToScene({72, 68})); // opens the menu
        PressBack();
    }
    void EndFortune(FortuneView& fortune) { // a free one is told to its end
        const FortuneScene& scene = fortune.Scene();
        if (const QString& answer = scene.SecondText.isEmpty() ? scene.ActionText : scene.SecondText; !answer.isEmpty())
            return TapButton(fortune, answer);
        const auto cup = Random(static_cast<uint32_t>(fortune.CupRows().size()));
        if (fortune.CupRows()[cup].CanPress)
            Q_EMIT fortune.cupPressed(static_cast<int>(cup));
    }
    void TapButton(QQuickItem& panel, const QString& text) {
        for (const ButtonView* button : FindAll<ButtonView>(&panel)) {
            if (button->property("text").toString() == text)
                return finger.Tap(*button);
        }
    }

    // --- Time, and what always holds

    void Pass(std::chrono::milliseconds length) {
        const auto end = FrameClock::Instance().Now() + length;
        while (FrameClock::Instance().Now() < end && !HasFailure()) {
            if (_liar && Chance(3))
                TellLie();
            const std::clock_t start = std::clock();
            Frame(Chance(2) ? 1s : _frame);
            EXPECT_LT(std::clock() - start, longestFrame * CLOCKS_PER_SEC);
            if (!application.window.isVisible()) // the child has left the game, and starts it again
                application.window.show();
            auto* table = Find<TableView>(Root());
            if (_playsWell && table && table->GetTable() && !Sees<LessonGuide>()) // there the hostess says what to play
                AutoPlayer::PlayOn(*table->GetTable());
            Check();
        }
    }

    void Check() {
        if (_liar) { // whoever is told nonsense may wait for it, and write what he thinks of it
            _covered.clear();
            TakeLog();
            return;
        }
        const auto now = FrameClock::Instance().Now();
        const auto look = [&](const char* name, bool isActive) {
            if (!isActive || Sees<MessageView>() || Sees<PaySheetView>() || Sees<AdPageView>()) // a question waits
                _covered.erase(name);
            else
                EXPECT_LT(now - _covered.try_emplace(name, now).first->second, longestCover) << name << ": " << Sight();
        };
        look("the star", application.loading.IsActive());
        look("the curtain", application.transition.IsActive());
        look("the curtain of tiles", application.tileTransition.IsActive());
        for (const QString& line : TakeLog()) {
            const bool hasReason = std::ranges::any_of(reasons, [&](const char* each) { return line.contains(each); });
            EXPECT_TRUE(hasReason) << line.toStdString();
        }
    }

    std::mt19937 _random;
    std::optional<Liar> _liar;
    int64_t _account = 0;                                      // to which lies are told
    std::map<std::string, std::chrono::milliseconds> _covered; // since when
    bool _playsWell = false;
    bool _isGoingDown = false;
    std::chrono::milliseconds _frame = 50ms;
    const bool _tells = qEnvironmentVariableIsSet("OKEY_LOG");
};

} // namespace

TEST_P(Monkey, BreaksNothing) { PlayRounds(false); }
TEST_P(Monkey, OutlivesLies) { PlayRounds(true); }

INSTANTIATE_TEST_SUITE_P(Seeds, Monkey, testing::Range(0, children));
