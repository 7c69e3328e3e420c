#pragma once

#include "game/foundation/web/EventRecords.h"
#include "standin/Desk.h"

// How far a player is with a wheel. Times are seconds of the wall clock.
struct WheelTrack {
    int32_t EventId = 0; // 0 while it is closed
    int64_t Start = 0;
    int64_t End = 0;
    int32_t Step = 1;
    int32_t Funnel = 1;
    int32_t Bonus = 0; // of the first step's multiplier
    bool IsUsedUp = false;
    bool IsPaid = false; // the step that costs money, and not spun yet
    int64_t Won = 0;
    bool IsOverdue = false; // the paid step: the player has been told of it, and has to ask for a retry

    FIELDS(EventId, Start, End, Step, Funnel, Bonus, IsUsedUp, IsPaid, Won, IsOverdue)
};

struct WheelBook {
    WheelTrack League;
    WheelTrack FortuneTeller;

    FIELDS(League, FortuneTeller)
};

// Both wheels. That of the league runs for some days, rests and comes again; that of the fortune teller is a prize.
class WheelDesk : public Desk {
public:
    explicit WheelDesk(GameServer& server);

    static std::vector<DeskWord> Words();

    void OnWebLogin(Account& account, JsonObject& answer) override;

    static void OpenFortuneTellers(const GameServer& server, Account& account, int32_t bonus);
    static void CloseFortuneTellers(const GameServer& server, Account& account);
    static void Pay(const GameServer& server, Account& account, const QString& campaign); // the step that costs money

private:
    using Track = WheelTrack WheelBook::*;

    static Track TrackOf(const HttpRequest& request);
    WheelBook Open(const Account& account) const; // with the event of this moment
    std::vector<SpinWheelStep> StepsOf(Track track, int32_t bonus) const;
    bool IsPaid(const Account& account, const WheelTrack& wheel) const;
    SpinWheelData Tell(const Account& account, const WheelBook& book, Track track) const;
    JsonObject Look(Account& account, const HttpRequest& request);
    JsonObject Spin(Account& account, const HttpRequest& request);
    JsonObject Reset(Account& account, const HttpRequest& request);

    bool _hasBegun = false;
    std::map<int64_t, std::chrono::milliseconds> _booked; // when the wheel hears of a player's last payment
};
