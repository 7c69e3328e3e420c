#pragma once

#include "game/messages/LobbyMessages.h"
#include "sdk/core/Undo.h"
#include "standin/game/Round.h"
#include "standin/game/Session.h"

struct TableOptions {
    GameType Mode = GameType::Basic;
    int64_t RoomId = 1;
    int64_t Bet = 1000;
    bool Help = false;
    bool Inc = false;
    bool Team = false;
    int32_t MaxRound = 1;
    bool VoiceChat = false;
    int32_t PlayerCount = 4;
    int32_t CommissionRate = 0; // per cent
    int64_t Password = 0;
    int64_t OwnerId = 0;
    bool IsHouse = false; // companions wait there for people
    std::vector<int32_t> Bids{JudgeRules::BidsToBegin.begin(), JudgeRules::BidsToBegin.end()}; // tickets

    bool IsGift() const { return Mode == GameType::Basic && RoomId == BaseRoom::WatchAndPlayId; } // of a video
};

struct TableSeat {
    Player player;
    Account* account = nullptr;
    Session* session = nullptr;
    bool isComputer = false; // plays by itself
    int32_t missedTurns = 0;
    int64_t total = 0;
    bool hasStartedOpening = false; // in the player's last turn
    bool isPunished = false;
    int32_t bid = 0; // tickets, to begin
    Undo taken;      // of the account

    bool IsFree() const { return player.UserId.isEmpty(); }
};

// Who sits at a table of the server, and who looks on.
struct TableCompany {
    std::vector<TableSeat> seats;
    std::vector<Session*> watchers;

    int32_t IndexOf(const TableSeat& seat) const { return static_cast<int32_t>(&seat - seats.data()); }
    TableSeat* Find(const Session& session) {
        const auto found = std::ranges::find(seats, &session, &TableSeat::session);
        return found == seats.end() ? nullptr : &*found;
    }

    template <class Message> void TellAll(const Message& message, const Session* exceptFor = nullptr) {
        for (TableSeat& seat : seats) {
            if (seat.session && seat.session != exceptFor)
                seat.session->Tell(message);
        }
        for (Session* watcher : watchers)
            watcher->Tell(message);
    }
};
