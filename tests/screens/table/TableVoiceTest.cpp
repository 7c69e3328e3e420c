#include "app/Journey.h"
#include "engine/kit/ButtonView.h"
#include "engine/popups/InfoBar.h"
#include "game/messages/SocialTableMessages.h"
#include "game/social/VoiceChat.h"
#include "screens/doors/TableDoor.h"
#include "screens/table/felt/TableView.h"
#include "screens/table/talk/VoiceSeats.h"

namespace {

struct VoiceJourney : Journey {
    explicit VoiceJourney(const char* fault = "")
        : Journey({.PlayNow = PlayNowTable::Voice, .Seed = 3, .Words = {{{"fault", fault}, ""}}}) {
        Tap("ui_menu_play_now");
        WaitFor([this] { return Sees<TableView>() && !Rows().empty(); });
    }

    VoiceSeats& Seats() { return *Find<VoiceSeats>(Root()); }
    const std::vector<VoiceRow>& Rows() { return Seats().Rows(); }
    auto ButtonsBelowTheNews() {
        constexpr QRectF news(640, 0, 640, 116);
        const auto* table = Find<TableView>(Root());
        return std::ranges::count_if(FindAll<ButtonView>(Root()), [&](const ButtonView* button) {
            return button->isVisible() && news.contains(button->mapToItem(table, button->boundingRect().center()));
        });
    }
};

struct MicrophoneRefused : VoiceJourney {
    MicrophoneRefused() : VoiceJourney("microphone") {}
};

struct EngineBroken : VoiceJourney {
    EngineBroken() : VoiceJourney("voice") {}
};

} // namespace

TEST_F(VoiceJourney, OneSpeaksAndMutesOthers) {
    WaitFor([this] { return application.voice.State() == VoiceState::Connected; });
    EXPECT_TRUE(Rows()[0].IsMuted) << "the player enters with the microphone off";
    Seats().pressMicrophone();
    EXPECT_FALSE(application.standin.voice.IsMicrophoneMuted());
    EXPECT_FALSE(Rows()[0].IsMuted);
    WaitFor([this] { return ButtonsBelowTheNews() > 2; }); // the seat's buttons: profile, voice and gift
    InfoBar::Instance().TriggerMessage("news");
    Play(300ms);
    EXPECT_EQ(ButtonsBelowTheNews(), 0);
    Find<TableView>(Root())->setProperty("isMagnified", true); // as during the player's turn, when the seats are hidden
    finger.Draw();
    EXPECT_TRUE(ButtonWith(*Root(), Symbol("voice"))) << "an open microphone can always be switched off";

    const auto other = [this] {
        return std::ranges::find(Rows().begin() + 1, Rows().end(), true, &VoiceRow::IsConnected);
    };
    WaitFor([&] { return other() != Rows().end(); });
    const auto seat = other() - Rows().begin();
    application.client.game.Send(ChangePlayerMuteStateRequest{4711, true}); // as if muted at an earlier table
    Seats().pressSound(static_cast<int>(seat));
    WaitFor([this] { return application.voice.mutedPlayers == 1; });
    EXPECT_TRUE(Rows()[static_cast<size_t>(seat)].IsMuted);

    QStringList names;
    const Lifetime listening;
    application.standin.voice.entered.Subscribe(listening, [&](const QString& name) { names += name; });
    application.OnPaused(true);
    EXPECT_EQ(application.voice.State(), VoiceState::Off);
    EXPECT_TRUE(application.voice.isMicrophoneMuted) << "though it was open";
    application.OnPaused(false);
    WaitFor([this] { return application.voice.State() == VoiceState::Connected; });
    EXPECT_EQ(names, QStringList(QString::number(Find<TableView>(Root())->GetTable()->GetRack(0).GetPlayer().Xid)))
        << "by which the others know who speaks";
    WaitFor([this] { return application.voice.mutedPlayers == 1; }); // the server has remembered the muted player

    application.OnPaused(true);
    EXPECT_TRUE(application.voice.isMicrophoneMuted);
    application.standin.games.refusals.Add("2033:silent:once");
    application.OnPaused(false);
    WaitFor([this] { return application.voice.mutedPlayers == 1; }); // the choice also holds without the server's list
}

TEST_F(VoiceJourney, AnOpenSeatLeadsToTheProfileAndMutesNobody) {
    Table& table = *Find<TableView>(Root())->GetTable();
    for (const int seat : {1, 2, 3}) {
        const auto plates = [&] { return RowsWith(*Root(), "userId", table.GetRack(seat).UserId()); };
        WaitFor([&] { return !plates().empty() && plates().front()->property("expanded") == false; });
        Look();
        finger.Tap(*plates().at(0));
        Play(300ms);
        TapButton(Symbol("profile"));
        ExpectProfileOf(table.GetRack(seat).UserId());
        EXPECT_FALSE(Rows()[static_cast<size_t>(seat)].IsMuted);
    }
}

TEST_F(VoiceJourney, NobodySpeaksWhoseMicrophoneIsOff) {
    const auto count = [this](bool VoiceRow::* sign) { return std::ranges::count(Rows(), true, sign); };
    WaitFor([&] { return count(&VoiceRow::IsSilent) > 0; });
    int speeches = 0;
    for (int second = 0; second < 12; ++second) {
        Play(1s);
        speeches += static_cast<int>(count(&VoiceRow::IsSpeaking));
        EXPECT_TRUE(std::ranges::none_of(Rows(), [](const VoiceRow& row) { return row.IsSilent && row.IsSpeaking; }));
    }
    EXPECT_GT(speeches, 0);
}

TEST_F(MicrophoneRefused, TheSettingsAreOfferedAfterTheSecondRefusalForGood) {
    Play(2s); // the table has asked once by itself
    for (int press = 0; press < 2; ++press) {
        EXPECT_FALSE(Sees<MessageView>());
        Seats().pressMicrophone();
        Play(600ms);
    }
    EXPECT_TRUE(Sees<MessageView>());
    EXPECT_EQ(application.voice.State(), VoiceState::Off);
}

TEST_F(EngineBroken, HeIsToldAndMayTryAgain) {
    const auto isTold = [this] {
        const auto* bar = Find<InfoBarView>(Root());
        return bar && bar->property("isShown").toBool()
               && bar->property("text") == Localization::Localized("ui_chat_voice_off");
    };
    WaitFor(isTold);
    WaitFor([&] { return !isTold(); });
    Seats().pressMicrophone();
    WaitFor(isTold);
    TakeLog();
}
