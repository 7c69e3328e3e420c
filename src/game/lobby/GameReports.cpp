#include "game/lobby/GameReports.h"

#include "game/lobby/RiskyMode.h"
#include "game/player/analytics/Analytics.h"
#include "game/social/VoiceChat.h"
#include "game/table/ModeRules.h"
#include "sdk/core/Undo.h"

void GameReports::OnTableJoined(GameType mode, const GameData& table, const QString& tournament) {
    _mode = mode;
    _table = table;
    _tournament = tournament;
}

// At a table among friends its stake and how one comes to it, else the room, or the mode without rooms, and the stake.
QString GameReports::RoomPhylum() const {
    if (_mode == GameType::Social)
        return EventUnit().Add(_table.Bet).Add("encrypted");
    if (_mode == GameType::Voice)
        return EventUnit().Add(_table.Bet).Add("voiced");
    if (_mode == GameType::Tournament)
        return EventUnit().Add(_tournament).Add(_table.Bet);
    if (const RiskyMode* risks = RiskyMode::Of(_mode))
        return EventUnit().Add(risks->Counter).Add(_table.Bet);
    const RoomPtr room = _rooms.CurrentRoom();
    return EventUnit().Add(room ? room->Name.toLower() : QString()).Add(_table.Bet);
}

QString GameReports::SettingsUnit(int32_t rounds, bool isHelp, bool isIncrement, bool isTeam) {
    return EventUnit()
        .Add(rounds)
        .Add(isHelp ? "yardimli" : "yardimsiz")
        .Add(isIncrement ? "katlamali" : "katlamasiz")
        .Add(isTeam ? "esli" : "tek");
}

QString GameReports::GameUnit() const {
    return SettingsUnit(_table.MaxRound, _table.IsHelpGame, _table.IsIncrementGame, _table.IsTeamGame);
}

QString GameReports::OwnerFlag() const {
    const auto owner = std::ranges::find_if(_players, &Player::IsOwner);
    return owner != _players.end() && owner->UserId == _user.UserId ? "1" : "0";
}

int32_t GameReports::PeopleCount() const {
    return _watchers + static_cast<int32_t>(std::ranges::count_if(_players, [](const Player& each) {
               return !each.UserId.isEmpty() && !each.IsAIPlayer();
           }));
}

// The code of a table among friends has its place in the report, and is not told.
QString GameReports::GameIdUnit() const {
    EventUnit unit;
    unit.Add(_gameId.value_or(0));
    if (_mode == GameType::Social)
        unit.Add(std::nullopt);
    return unit;
}

void GameReports::OnGameStarted(GameType mode, const GameData& table, const std::vector<Player>& players,
                                int64_t gameId, bool isNew) {
    if (mode != GameType::Basic && !ModeRules::Of(mode).IsAmongFriends)
        return;
    _mode = mode;
    _table = table;
    _players = players;
    _gameId = gameId;
    if (isNew)
        ReportStart();
}

AnalyticsEvent GameReports::EventOf(const char* counter, const QString& what) const {
    return {.Counter = counter,
            .Value = _table.Bet,
            .Attribute = QString::number(_gameId.value_or(0)),
            .Kingdom = ModeRules::Of(_mode).IsAmongFriends ? "social_package" : "classic",
            .Phylum = RoomPhylum(),
            .Class = what,
            .Family = GameUnit(),
            .Genus = Analytics::GetUserInfo()};
}

void GameReports::ReportStart() const {
    AnalyticsEvent event = EventOf("game_start", NameOf(_location));
    Analytics::Track(event);
    if (ModeRules::Of(_mode).IsAmongFriends) {
        event.Counter = "social_package";
        event.Kingdom = "game_start";
        event.Attribute = GameIdUnit();
        event.Class = EventUnit().Add(PeopleCount()).Add(_rooms.hasSocialPackage() ? "1" : "0").Add(OwnerFlag());
        return Analytics::Track(event);
    }
    const bool isFromRoom = _location == game_start_location::play_now_room;
    if (isFromRoom || _location == game_start_location::play_now_lobby)
        Analytics::Track({.Counter = "play_now",
                          .Kingdom = isFromRoom ? "room" : "lobby",
                          .Phylum = "game_start",
                          .Class = RoomPhylum(),
                          .Family = GameUnit(),
                          .Genus = Analytics::GetUserInfo()});
}

GameEndState GameReports::EndOf(const GameResultData& result, const QString& userId, bool isTeamGame) {
    const auto& rows = result.SortedPlayers();
    const auto own = std::ranges::find(rows, userId, &GameResultPlayer::UserId);
    if (own == rows.end())
        return GameEndState::not_active;
    const auto winners = std::ranges::count_if(rows, &GameResultPlayer::IsWinner);
    const bool isWon = winners == (isTeamGame ? 2 : 1);
    return !own->IsWinner ? GameEndState::lose : isWon ? GameEndState::win : GameEndState::draw;
}

GameEndState GameReports::EndOf(LeaveTableReason reason) {
    const bool isSentAway = reason == LeaveTableReason::PlayTimeout || reason == LeaveTableReason::InsufficientChips;
    return isSentAway ? GameEndState::not_active : GameEndState::leave;
}

void GameReports::OnGameResulted(const GameResultData& result) {
    const auto& rows = result.SortedPlayers();
    const auto own = std::ranges::find(rows, _user.UserId, &GameResultPlayer::UserId);
    ReportEnd(EndOf(result, _user.UserId, _table.IsTeamGame), own == rows.end() ? 0 : own->WonChips);
}

void GameReports::OnFriendRequestAnswered(int64_t senderXid, bool isAccepted) const {
    Analytics::Track({.Counter = "friend_request",
                      .Kingdom = isAccepted ? "accept" : "reject",
                      .Family = QString::number(senderXid),
                      .Genus = Analytics::GetUserInfo()});
}

void GameReports::OnTableLeft(LeaveTableReason reason) { ReportEnd(EndOf(reason)); }

void GameReports::OnWatchAndPlayLeft() const {
    Analytics::Track({.Counter = "watch_and_play",
                      .Phylum = "leave_table",
                      .Class = "game_not_started",
                      .Genus = Analytics::GetUserInfo()});
}

void GameReports::ReportEnd(GameEndState state, int64_t wonChips) {
    if (!_gameId)
        return;
    const Undo ended([this] { _gameId.reset(); });
    AnalyticsEvent event = EventOf("game_end", NameOf(state));
    Analytics::Track(event);
    if (ModeRules::Of(_mode).IsAmongFriends) {
        event.Counter = "social_package";
        event.Kingdom = "game_end";
        event.Attribute = GameIdUnit();
        const VoiceChat* voice = VoiceChat::Find();
        event.Class = EventUnit()
                          .Add(NameOf(state))
                          .Add(PeopleCount())
                          .Add(voice && voice->isMicrophoneMuted)
                          .Add(voice ? voice->mutedPlayers : 0);
        event.Value = wonChips;
        Analytics::Track(event);
    }
    _location = game_start_location::rematch;
}
