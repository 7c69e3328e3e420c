#pragma once

#include "game/Client.h"
#include "game/lobby/TournamentManager.h"
#include "screens/doors/ModeCard.h"
#include "screens/doors/ModeEntry.h"

// The way into the tournaments and out of them. On the server they are a mode of their own: whoever has entered it and
// finds no lobby has to leave it again, or his next "play now" leads there.
class TournamentEntry : public Single<TournamentEntry> {
public:
    explicit TournamentEntry(Client& client);

    Task<void> Enter(TournamentSelectionType selection); // from the menu, with what the player has for it
    Task<bool> Return();                                 // to the game that the connection has cut off
    Task<bool> Leave();                                  // false only if the server keeps him; he is told why
    Task<void> TakeHome(int64_t chips, QString message); // what a tournament has brought, to the menu

    // Without an answer nobody knows what the server has done; it tells how the player's run stands.
    Task<bool> LookAtRun();
    static bool IsLost(const GameResponse& answer); // with the connection, as he has been told by others
    static bool IsUnanswered(const GameResponse& answer) {
        return answer.ErrorCode == static_cast<int32_t>(AskError::TimedOut);
    }

    // Why a room does not take him; nothing if he knows it already. The lobby leads who is short of tickets to the
    // store.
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
    void GiveUp(); // without a word
    void TakeBack();

    Client& _client;
    ModeEntry<TournamentEnterRequest, TournamentEnterResponse> _entry{_client.game, [this] { TakeBack(); }};
    bool _isEntering = false;

public:
    Lifetime lifetime;
};
