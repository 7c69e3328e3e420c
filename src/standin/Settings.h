#pragma once

#include "sdk/core/NamedEnum.h"

#include <QString>

#include <chrono>
#include <cstdint>
#include <map>
#include <optional>

// The table to which "play now" leads in the classic rooms.
NAMED_ENUM(PlayNowTable, Basic, Help, Rising, Teams, Rounds, Watching, WatchAndPlay, Voice)

// How the platform's store behaves, and what the web service says of its receipts.
NAMED_ENUM(Shop, Ask, Cancels, Refuses, Cash, Silent, Twice, Late, Stuck, Unconfirmed, Forged, None)

// How the stand-in behaves. Tests make it quick, and let it fail.
struct StandinSettings {
    std::chrono::milliseconds TurnTime{30'000};
    std::chrono::milliseconds OpeningTurnTime{45'000}; // from the first move onto the board, once a turn
    std::chrono::milliseconds Grace{3'000};            // the server waits longer than the client
    std::chrono::milliseconds ThinkTime{1'800};        // of a computer player; it varies
    std::chrono::milliseconds StartTime{5'000};
    std::chrono::milliseconds TournamentStartTime{15'000}; // there is a bid to be made
    std::chrono::milliseconds RoundBreak{8'000};
    std::chrono::milliseconds GameBreak{15'000};
    std::chrono::milliseconds SearchTime{3'000};  // until a table is found in Risky modes and tournaments
    std::chrono::milliseconds CompanionTime{700}; // until one more sits down with a player who waits alone; 0 for never
    std::chrono::milliseconds InvitationTime{60'000}; // in a lobby, until somebody invites the player
    PlayNowTable PlayNow = PlayNowTable::Basic;
    bool HelpsOut = true;         // a player who has lost all gets new chips; else they are to be had in the store
    bool HasGamesService = false; // of the platform, where guests can link their account
    uint32_t Seed = 0;            // 0 for another game each time

    // What was said for the desks behind `./play`: "event" and "wheel" with "ending" for `--event wheel:ending`.
    std::map<std::pair<QString, QString>, QString> Words;
    std::optional<QString> Said(const QString& option, const QString& word) const {
        const auto said = Words.find({option, word});
        return said == Words.end() ? std::nullopt : std::optional(said->second);
    }

    // Companions talk at the table, come to look on, and ask its owner for a seat. Without this word they only play.
    static inline const std::pair<QString, QString> CompanionsTalk{"companions", "talk"};
    bool DoCompanionsTalk() const { return Words.contains(CompanionsTalk); }
};
