#pragma once

#include "screens/hud/LobbyScreen.h"
#include "screens/risky/RiskyLobbyMode.h"
#include "screens/risky/RiskyLobbyView.h"

// The rooms of Risky or 51. The player chooses one and waits here until the server has found a table.
class RiskyLobbyController : public LobbyScreen<RiskyLobbyView> {
public:
    RiskyLobbyController(Client& client, const RiskyLobbyMode& mode);

    static Task<void> Enter(Client& client, const RiskyLobbyMode& mode);
    static void ExpectBack(Client& client, const RiskyLobbyMode& mode); // opens the lobby after a game that still runs

    PanelName Panel() const override { return PanelOf(_mode); }
    static PanelRow Row(const RiskyLobbyMode& mode);

private:
    static PanelName PanelOf(const RiskyLobbyMode& mode) {
        return mode.Card == MenuItemType::Risky ? PanelName::RiskyLobbyView : PanelName::Vorid51LobbyView;
    }
    bool IsOpen() const { return FrameClock::Instance().Now() < _closesAt; } // true until the mode closes
    QString Farewell() const;

    void OnViewLoaded() override;
    void OnOpened() override;
    void OnClosed() override;
    int FirstRoom() const;
    void RefreshLocalizedItemsOnView() override { ShowRooms(); }
    Task<bool> AskToLeave() override;
    void OnTableLeft();

    bool HasLesson() const { return _mode.Lesson && Visits::Has<LessonVisit>(); }
    void FollowEvents();
    void OnSecond();
    void ShowRules();
    void ShowRooms();
    void ShowSearch();

    void OnRoomPressed(int card);
    Task<void> Seek(int64_t roomId);
    Task<bool> StopSeeking();
    Task<bool> AskToStop();
    void EndSearch(bool mayGoOn); // on the server
    Task<void> Explain(RiskyRoom room, RejectReason reason);
    Task<void> ExplainMissingChips(RiskyRoom room, QString explanation);
    Task<void> OfferBetterRoom(RiskyRoom room);
    bool MayEnter(const RiskyRoom& room) const {
        return RoomRules::CanJoin(room, _client.user, false) == RejectReason::None;
    }
    int HighestRoom() const; // the highest room that the player may enter, or -1
    void Report(const RiskyRoom& room, const char* kingdom, const char* phylum) const;

    const RiskyLobbyMode _mode;
    std::vector<RiskyRoom> _rooms;    // sorted from the highest to the lowest
    std::optional<int64_t> _soughtIn; // the room in which the server seeks a table
    Undo _search;                     // held as long as that lasts
    bool _isAsking = false;           // waits for the answer to a search or to its end
    std::optional<Task<bool>> _stopped;
    int64_t _lastSought = -1; // in front when the player comes back from a game
    std::chrono::milliseconds _closesAt{};
    std::chrono::milliseconds _nextTry{}; // to leave a mode that has closed
    Timer _second;
};
