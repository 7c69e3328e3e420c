#include "screens/express/ExpressReports.h"

#include "game/events/LeaguesManager.h"
#include "game/player/analytics/Analytics.h"
#include "sdk/core/Saturated.h"

namespace {

QString Seconds(std::chrono::milliseconds time) {
    return QString::number(std::chrono::duration<double>(time).count(), 'f', 3);
}

QString Joined(const std::vector<int64_t>& values) {
    EventUnit unit;
    for (const int64_t value : values)
        unit.Add(value);
    return unit;
}

} // namespace

int32_t ExpressReports::EventId() const { return _client.leagues.GetCurrentEventId(ELeagueEvent::EXPRESS101); }

void ExpressReports::Track(AnalyticsEvent event, bool hasGame) const {
    const auto rest = _client.leagues.TimeLeft(EventId());
    event.Counter = "train";
    event.Genus = Analytics::GetUserInfo();
    event.Value = std::chrono::duration_cast<std::chrono::minutes>(rest).count();
    EventUnit attribute = EventUnit().Add(EventId()).Add(_client.express.Room().SegmentId);
    if (hasGame)
        attribute.Add(_client.express.Room().GameId);
    event.Attribute = attribute;
    Analytics::Track(event);
}

void ExpressReports::OnPressed(EEventDirectory from) const {
    const LeagueCurrentEventSummaryModel* const season = _client.leagues.GetLeagueSummaryModel(EventId());
    const auto rest = _client.leagues.TimeLeft(EventId());
    Analytics::Track({.Counter = "train",
                      .Value = std::chrono::duration_cast<std::chrono::minutes>(rest).count(),
                      .Attribute = EventUnit().Add(EventId()).Add(season ? season->SegmentId : 0),
                      .Kingdom = "click_button",
                      .Phylum = ReportedName(from),
                      .Genus = Analytics::GetUserInfo()});
}

void ExpressReports::OnLobbySeen(EEventDirectory from) const {
    const bool isAutomatic = from == EEventDirectory::AutoOpen || from == EEventDirectory::DeepLink;
    Track(
        {.Kingdom = "lobby_seen", .Phylum = ReportedName(from), .Class = isAutomatic ? "auto_trigger" : "user_trigger"},
        false);
}

void ExpressReports::OnRulesSeen() const { Track({.Kingdom = "seen", .Phylum = "sss"}, false); }

void ExpressReports::OnBettingStarted() {
    _bets = _client.express.MyUser().BetAmount > 0 ? 1 : 0;
    const auto passed =
        static_cast<float>(_client.express.Room().BetTime) - _client.express.GetRemainingTimeToNextState();
    _betStart = FrameClock::Instance().Now() - std::chrono::milliseconds(Saturated::Whole<int32_t>(passed * 1000));
}

void ExpressReports::OnJourneyStarted() { _journeyStart = FrameClock::Instance().Now(); }

void ExpressReports::OnWithdrawn() { _withdrawal = FrameClock::Instance().Now(); }

void ExpressReports::OnBet(int64_t added) {
    const auto& options = _client.express.Room().BetOptions;
    const auto found = std::ranges::find(options, added);
    const int64_t number = found == options.end() ? 0 : found - options.begin() + 1;
    const QString waited = Seconds(FrameClock::Instance().Now() - _betStart);
    const QString stake = EventUnit().Add(added).Add(number);
    if (++_bets == 1)
        Track({.Kingdom = "game_start", .Phylum = stake, .Class = Joined(options), .Family = waited}, true);
    Track({.Kingdom = "game_bet",
           .Phylum = stake,
           .Class = Joined(options),
           .Family = EventUnit().Add(waited).Add(number)},
          true);
}

void ExpressReports::OnGameEnded() {
    if (_client.express.MyUserState() == ExpressMyUserState::Spectator)
        return;
    const ExpressPlayerModel me = _client.express.MyUser();
    const auto& players = _client.express.Room().Betters;
    const auto place = std::ranges::find(players, me.UserId, &ExpressPlayerModel::UserId);
    int64_t rank = place == players.end() ? 0 : 1; // ranked by chips won; of equals the first
    for (auto other = players.begin(); other != players.end() && rank > 0; ++other)
        rank += other->EarnedChips > me.EarnedChips || (other->EarnedChips == me.EarnedChips && other < place) ? 1 : 0;
    const auto now = FrameClock::Instance().Now();
    const auto end = me.HasJumpOff ? _withdrawal : now;
    Track({.Kingdom = "game_end",
           .Phylum = me.EarnedChips > 0 ? "win" : "lose",
           .Class = EventUnit().Add(_bets).Add(me.BetAmount).Add(rank).Add(players.size()).Add(me.EarnedChips),
           .Family = EventUnit()
                         .Add(Seconds(end - _journeyStart))
                         .Add(Seconds(now - _journeyStart))
                         .Add(QString::number(static_cast<double>(me.WithdrawMultiplier)))},
          true);
    _bets = 0;
}
