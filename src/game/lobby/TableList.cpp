#include "game/lobby/TableList.h"

#include "sdk/core/RecordCodec.h"

#include <QRandomGenerator>

bool TableList::HasNoVoiceTable() const {
    return Filter.VoiceChat.Enabled && Filter.VoiceChat.Value == FilterChoice::Yes && AreFake();
}

void TableList::Update(std::vector<TableStatus> tables) {
    _tables = std::move(tables);
    const QByteArray filter = RecordCodec<ChangeTableFilterRequest>::Pack(Filter.ToRequest());
    if (AreFake() && std::exchange(_fakesFilter, filter) != filter)
        MakeFakeTables();
}

void TableList::MakeFakeTables() {
    const BetRange bets = Filter.GetBetRange();
    _fakes.clear();
    for (int i = 0; i < FakeTableCount; ++i) {
        TableStatus& table = _fakes.emplace_back();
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
