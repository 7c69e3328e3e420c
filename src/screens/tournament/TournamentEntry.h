#pragma once

#include "game/Client.h"
#include "game/lobby/TournamentManager.h"
#include "screens/doors/ModeCard.h"
#include "screens/doors/ModeEntry.h"
#include "sdk/core/Timer.h"

// The way into the tournaments and out of them. On the server they are a mode of their own: a player who has entered
// it, but gets no lobby, must leave it again, else the next "play now" leads there.
class TournamentEntry : public Single<TournamentEntry> {
public:
    explicit TournamentEntry(Client& client);

    Task<void> Enter(TournamentSelectionType selection); // from the menu, with the keys or tickets that the player has
    Task<bool> Return(); // to the game that a lost connection has interrupted, or to the lobby if it is over
    Task<bool> Leave();  // false only if the server refuses; the player is told why
    Task<void> TakeHome(int64_t chips, QString message); // brings the reward of a tournament to the menu

    // How long a request of the run waits. It may be carried out though its answer is lost: the rest of the star's 20
    // seconds is for the question how the run stands.
    static constexpr std::chrono::milliseconds LongestWait = 15s;
    Task<bool> LookAtRun();
    static bool IsLost(const GameResponse& answer); // the connection is lost, of which `Reconnection` tells
    static bool IsUnanswered(const GameResponse& answer) {
        return answer.ErrorCode == static_cast<int32_t>(AskError::TimedOut);
    }

    // Why the player cannot enter a room; nothing if the connection is lost, which the player knows. The lobby itself
    // leads a player without tickets to the store.
    static std::optional<QString> Explain(const TournamentJoinRoomResponse& refusal);
    static QString ClosedMessage(int64_t roomId);

private:
    void AddCard(TournamentSelectionType selection, MenuItemType type, const char* title);
    QVariantMap WayIn(TournamentSelectionType selection) const;
    TournamentJoinRoomFeeType FeeOf(TournamentSelectionType selection) const;
    Task<bool> JoinWithKeys(TournamentJoinRoomFeeType fee);
    Task<bool> IsPutBack();
    std::shared_ptr<Controller> MakeLobby(TournamentSelectionType selection) const;
    std::function<bool()> MayReturn() const;
    void GiveUp(); // leaves the mode without telling the player
    void TakeBack();

    Client& _client;
    ModeEntry<TournamentEnterRequest, TournamentEnterResponse> _entry{_client.game, [this] { TakeBack(); }};
    bool _isEntering = false;
    bool _isExitDue = false; // as soon as the player has left the table
    Timer _takingBack;

public:
    Lifetime lifetime;
};
