#include "standin/desks/RiskyDesk.h"
#include "sdk/core/threading/TimeUtil.h"
#include "standin/Guest.h"

namespace {

class RiskyDeskTest : public testing::Test {
protected:
    static std::unique_ptr<GameServer> ServerWith(AccountStore& accounts, const QString& event) {
        StandinSettings settings;
        settings.Seed = 3;
        if (!event.isEmpty())
            settings.Words[{"event", "risky"}] = event;
        return std::make_unique<GameServer>(accounts, settings);
    }

    FrameClock clock;
    AccountStore accounts;
    std::unique_ptr<GameServer> server = ServerWith(accounts, "");
    Guest ali{accounts, *server, "ali"};
};

bool IsConfirmed(const std::optional<GameResponse>& answer) { return answer && answer->Success(); }

} // namespace

TEST_F(RiskyDeskTest, AFullTableIsFoundAfterAWhile) {
    const auto room = ali.Hear<JoinRoomResponse>();
    const auto table = ali.Hear<JoinTableResponse>();
    const auto start = ali.Hear<GameStartResponse>();
    const RiskyPlayNowRequest play{RiskyDesk::AnyRisky};
    EXPECT_FALSE(IsConfirmed(ali.Ask<RiskyPlayNowResponse>(play))) << "Ali is not in the mode";
    const auto rooms = ali.Ask<RiskyEnterResponse>(RiskyEnterRequest());
    ASSERT_EQ(rooms->RiskyRooms.size(), 4);
    EXPECT_FALSE(IsConfirmed(ali.Ask<RiskyPlayNowResponse>(RiskyPlayNowRequest{rooms->RiskyRooms.back().RoomId})))
        << "a beginner has not enough chips";
    EXPECT_FALSE(IsConfirmed(ali.Ask<RiskyPlayNowCancelResponse>(RiskyCancelPlayNowRequest())));

    EXPECT_TRUE(IsConfirmed(ali.Ask<RiskyPlayNowResponse>(play)));
    Play(2s);
    EXPECT_TRUE(IsConfirmed(ali.Ask<RiskyPlayNowCancelResponse>(RiskyCancelPlayNowRequest())));
    Play(5s);
    EXPECT_FALSE(*table);

    EXPECT_TRUE(IsConfirmed(ali.Ask<RiskyPlayNowResponse>(play)));
    Play(3s);
    ASSERT_TRUE(*room && *table);
    EXPECT_EQ((*room)->RoomId, RiskyDesk::AnyRisky);
    EXPECT_EQ((*table)->Players.size(), 4);
    EXPECT_EQ((*table)->GameStartDuration, 7);
    EXPECT_FALSE(IsConfirmed(ali.Ask<RiskyPlayNowCancelResponse>(RiskyCancelPlayNowRequest())));

    const int32_t bid = rooms->RiskyRooms[1].BidsToBeFirst.back();
    EXPECT_FALSE(IsConfirmed(ali.Ask<RiskyStartBiddingResponse>(RiskyStartBiddingRequest{bid + 1})));
    EXPECT_TRUE(IsConfirmed(ali.Ask<RiskyStartBiddingResponse>(RiskyStartBiddingRequest{bid})));
    Play(6s);
    EXPECT_FALSE(*start);
    Play(1s);
    ASSERT_TRUE(*start);
    EXPECT_EQ((*start)->FirstPlayer->UserId, ali.account.Id);
    EXPECT_FALSE(IsConfirmed(ali.Ask<RiskyStartBiddingResponse>(RiskyStartBiddingRequest{bid}))) << "too late";
}

TEST_F(RiskyDeskTest, IsOpenAsItWasSaid) {
    const QDateTime now = TimeUtil::CurrentDateTime();
    TimeUtil::Override(now);
    const auto times = [this](const QString& event) { // after a new start
        const auto other = ServerWith(accounts, event);
        Guest guest(accounts, *other, "guest");
        const auto login = guest.Hear<LoginResponse>();
        guest.Connect();
        QStringList said;
        for (const RiskyEvent& each : (*login)->LiveEvents.RiskyEvent)
            said += QString::number(each.TimeInfo.RemainingTimeToEnd) + (each.Team ? " team" : "");
        return said.join(", ");
    };
    EXPECT_EQ(times(""), "14400");
    EXPECT_EQ(times("ending"), "60");
    EXPECT_EQ(times("coming"), "-1");
    EXPECT_EQ(times("two"), "60, 14400 team");
    EXPECT_EQ(times("none"), "");

    for (const auto& [passed, rest] : {std::pair(3 * oneHour, "3600"),
                                       {4 * oneHour + oneMinute, "-1"},
                                       {5 * oneHour, "14400"},
                                       {-3 * oneDay, "3600"}}) { // the clock was put right
        TimeUtil::Override(now.addSecs(passed));
        EXPECT_EQ(times(""), rest) << passed;
    }
}

// The menu tells of a mode only how its events are played.
TEST_F(RiskyDeskTest, EachRoomIsOfAKindThatIsAnnounced) {
    for (const char* event : {"", "two"}) {
        SCOPED_TRACE(event);
        const auto other = ServerWith(accounts, event);
        Guest guest(accounts, *other, "guest");
        const auto login = guest.Hear<LoginResponse>();
        guest.Connect();
        const auto kindsOf = [](const auto& records, auto isRising) {
            std::set<std::pair<bool, bool>> kinds;
            for (const auto& record : records)
                kinds.emplace(record.Team, record.*isRising);
            return kinds;
        };
        const LiveEvents& events = (*login)->LiveEvents;
        EXPECT_EQ(kindsOf(guest.Ask<RiskyEnterResponse>(RiskyEnterRequest())->RiskyRooms, &RiskyRoom::Incremental),
                  kindsOf(events.RiskyEvent, &RiskyEvent::Inc));
        EXPECT_EQ(
            kindsOf(guest.Ask<Vorid51EnterResponse>(Vorid51EnterRequest())->Vorid51Rooms, &RiskyRoom::Incremental),
            kindsOf(events.Vorid51Event, &RiskyEvent::Inc));
    }
}

TEST(SharePotTest, WinnersGetWhatLosersPay) {
    const std::vector<int64_t> chips{90'000, 500'000, 60'000, 500'000};
    const auto share = [&](const std::vector<bool>& isWinner, int64_t multiplier) {
        return SharePot(isWinner, chips, 25'000, multiplier, 10);
    };
    using Changes = std::vector<int64_t>;
    EXPECT_EQ(share({false, true, false, false}, 1), (Changes{0, 90'000, 0, 0}));
    EXPECT_EQ(share({false, true, false, false}, 3), (Changes{-50'000, 225'000, -50'000, -50'000}));
    EXPECT_EQ(share({true, false, true, false}, 5), (Changes{135'000, -100'000, 135'000, -100'000}));
    EXPECT_EQ(share({false, false, false, true}, 5), (Changes{-90'000, -100'000, -60'000, 315'000}));
}
