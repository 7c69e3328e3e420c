#pragma once

#include "game/lobby/TableFilterOption.h"

// The tables of the room in which the player stands. A room without any shows four free ones; such a table exists only
// once somebody sits down.
class TableList {
public:
    static constexpr int FakeTableCount = 4;

    explicit TableList(const Room& room) : Filter(room), _room(room) {}

    TableFilterOption Filter;

    const Room& GetRoom() const { return _room; }
    void SetRoom(const Room& room) { _room = room; } // what the server now says of it
    const std::vector<TableStatus>& Tables() const { return AreFake() ? _fakes : _tables; }
    bool AreFake() const { return _tables.empty(); }
    bool HasNoVoiceTable() const; // while the player wants to see no others

    void Update(std::vector<TableStatus> tables);

private:
    void MakeFakeTables();

    Room _room;
    std::vector<TableStatus> _tables;
    std::vector<TableStatus> _fakes;
    QByteArray _fakesFilter; // for which they were made; they don't change under the finger
};
