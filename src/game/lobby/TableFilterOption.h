#pragma once

#include "game/messages/LobbyMessages.h"

#include <array>

struct BetRange {
    int64_t Min = 0;
    int64_t Max = 0;

    bool operator==(const BetRange&) const = default;
};

NAMED_ENUM(FilterChoice, Yes, NoOption, No)

// An option of a room: whether the player may change it, and how it stands at first.
struct RoomSpecOption {
    bool Enabled = true;
    bool DefaultValue = false;

    bool operator==(const RoomSpecOption&) const = default;

    static RoomSpecOption HelpGame(const Room& room);
    static RoomSpecOption TeamGame(const Room& room);
    static RoomSpecOption IncrementalGame(const Room& room);
    static RoomSpecOption VoiceChatGame(const Room& room);
};

// Which tables the player wants to see in a lobby.
class TableFilterOption {
public:
    struct Choice {
        FilterChoice Value = FilterChoice::NoOption;
        bool Enabled = true;

        bool Pick() const; // for the player's own table; without a preference chance decides
    };

    explicit TableFilterOption(const Room& room);

    std::vector<BetRange> Bets; // the whole range first, then its bands
    int32_t BetOptionIndex = 0;
    Choice Team;
    Choice Help;
    Choice Inc;
    Choice VoiceChat;

    const BetRange& GetBetRange() const { return Bets.at(BetOptionIndex); }
    std::vector<QString> GetBetOptionsText() const;

    void Apply(const RoomTableFilter& saved); // as the server remembers it
    ChangeTableFilterRequest ToRequest() const;
};
