#pragma once

#include "game/foundation/web/EventRecords.h"
#include "standin/Desk.h"

#include <set>

// One season of a league, as a player keeps it. Times are seconds of the wall clock.
struct LeagueSeason {
    QString Event;
    int32_t Id = 0;
    int32_t Number = 0;
    int64_t Start = 0;
    int64_t End = 0;
    int32_t Step = 0; // up the ladder of groups and grades, 0 for the lowest
    int64_t Score = 0;
    bool IsMember = false; // from the player's first game on
    bool IsClaimed = false;

    FIELDS(Event, Id, Number, Start, End, Step, Score, IsMember, IsClaimed)
};

struct LeagueBook {
    std::vector<LeagueSeason> Seasons; // of each event in their order

    FIELDS(Seasons)
};

// The leagues. Games at tables of their kind bring points, companions win something now and then, too, and a season's
// end brings a reward. Seasons go on between two runs.
class LeagueDesk : public Desk {
public:
    explicit LeagueDesk(GameServer& server);

    static std::vector<DeskWord> Words();

    void OnWebLogin(Account& account, JsonObject& answer) override;
    void OnGameOver(const ServerTable& table, const std::vector<GameResultPlayer>& players) override;

    // The player has won chips in what that league is about, or has at least taken part.
    static void Count(const GameServer& server, Account& account, const QString& event, int64_t chips);
    static int32_t SegmentOf(const GameServer& server, const Account& account, const QString& event); // 0 for none

private:
    void Begin(LeagueBook& book, const QString& said);
    LeagueBook Open(const Account& account) const; // with the seasons of this moment
    void Follow(LeagueBook& book) const;
    LeagueSeason Find(const Account& account, const HttpRequest& request) const; // id 0 for none

    FetchLeaguesDataResponse Summary(const Account& account) const;
    std::vector<LeagueUser> Ranking(const Account& account, const LeagueSeason& season) const;
    LeagueUser Own(const Account& account, const LeagueSeason& season) const;
    std::vector<LeagueUser> Champions(const LeagueSeason& season) const;
    LeagueDetailResponse Detail(const Account& account, const LeagueSeason& season) const;
    LeagueClaimableBonusResponse Reward(const Account& account, const LeagueSeason& season) const;
    FetchUserLeagueAdditionalResponse Rank(const Account& account, const LeagueSeason& season) const;
    FetchUserLeagueHistoryResponse History(const Account& account) const;
    LeagueClaimBonusResponse Claim(Account& account, const LeagueSeason& season);

    std::set<QString> _events; // those of this run
    bool _hasBegun = false;
};
