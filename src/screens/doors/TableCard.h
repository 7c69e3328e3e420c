#pragma once

#include "engine/kit/RecordList.h"
#include "game/messages/TableRecords.h"

// A table as a card.
struct TableCard {
    static constexpr int LongestName = 13;

    QString Title;
    QString Bet;
    int32_t Players = 0;
    int32_t SeatCount = 4;
    QStringList Settings;
    QStringList Names;   // by seat
    QStringList UserIds; // by seat; empty for a free seat
    int32_t Owner = -1;  // the owner's seat
    QString Sign;        // symbol of a voice table or of a table among friends

    static TableCard Of(const TableStatus& table);

    bool operator==(const TableCard&) const = default;
    FIELDS(Title, Bet, Players, SeatCount, Settings, Names, UserIds, Owner, Sign)
};
