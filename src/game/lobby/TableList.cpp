#include "game/lobby/TableList.h"

#include "sdk/core/RecordCodec.h"

#include <QRandomGenerator>

bool TableList::HasNoVoiceTable() const {
    return Filter.VoiceChat.Enabled && Filter.VoiceChat.Value == FilterChoice::Yes && (_areFake || _tables.empty());
}

void TableList::Update(std::vector<TableStatus> tables) {
    if (!tables.empty()) {
        _areFake = false;
        _tables = std::move(tables);
        return;
    }
    const QByteArray filter = RecordCodec<ChangeTableFilterRequest>::Pack(Filter.ToRequest());
    if (!std::exchange(_areFake, true) || std::exchange(_fakesFilter, filter) != filter)
        MakeFakeTables();
}

void TableList::MakeFakeTables() {
    const BetRange bets = Filter.GetBetRange();
    _tables.clear();
    for (int i = 0; i < FakeTableCount; ++i) {
        TableStatus& table = _tables.emplace_back();
        table.Users.resize(4);
        table.Bet = bets.Min + i * ((bets.Max - bets.Min) / FakeTableCount);
        table.MaxRound = _room.IsDynamicRound && _room.MaxRound > 1
                             ? QRandomGenerator::global()->bounded(1, _room.MaxRound + 1)
                             : _room.MaxRound;
        table.Inc = Filter.Inc.Pick();
        table.Team = Filter.Team.Pick();
        table.Help = Filter.Help.Pick();
    }
}
