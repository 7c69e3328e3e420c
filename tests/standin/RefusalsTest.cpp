#include "standin/Refusals.h"

#include "game/messages/FriendMessages.h"
#include "standin/Guest.h"

TEST(Refusals, AreReadFromWords) {
    Refusals refusals;
    for (const char* nonsense : {"", "8001", "8001:", "8001:x", "8001:0", ":3", "8001:3:twice", "8001:3:once:more",
                                 "8001:late=", "8001:late=0", "8001:lost=3"})
        EXPECT_FALSE(refusals.Add(nonsense)) << nonsense;
    EXPECT_TRUE(refusals.Add("8001:3"));
    EXPECT_TRUE(refusals.Add("partner/code:silent:once"));
    EXPECT_EQ(refusals.ErrorFor("8001"), 3);
    EXPECT_EQ(refusals.ErrorFor("8001"), 3);
    EXPECT_EQ(refusals.ErrorFor("8002"), std::nullopt);
    EXPECT_EQ(refusals.ErrorFor("partner/code"), Refusals::Silence);
    EXPECT_EQ(refusals.ErrorFor("partner/code"), std::nullopt);

    EXPECT_TRUE(refusals.Add("6020:lost:once"));
    EXPECT_TRUE(refusals.Add("1020:late=3"));
    EXPECT_EQ(refusals.ErrorFor("6020"), std::nullopt) << "it is carried out";
    EXPECT_EQ(refusals.DelayOf("6020"), Refusals::Lost);
    EXPECT_EQ(refusals.DelayOf("6020"), 0ms);
    EXPECT_EQ(refusals.DelayOf("1020"), 3s);
    EXPECT_EQ(refusals.DelayOf("8001"), 0ms) << "it is refused";
}

TEST(Refusals, AreToldByTheGameServer) {
    FrameClock clock;
    AccountStore accounts;
    GameServer server{accounts, {}};
    Guest guest{accounts, server, "a"};
    server.refusals.Add(QString::number(FriendListRequest::Code) + ":7:once");
    const auto refused = guest.Ask<FriendListResponse>(FriendListRequest());
    ASSERT_TRUE(refused);
    EXPECT_EQ(refused->ErrorCode, 7);
    EXPECT_TRUE(guest.Ask<FriendListResponse>(FriendListRequest())->Success());
}

TEST(Refusals, AnswersGoAstray) {
    FrameClock clock;
    AccountStore accounts;
    GameServer server{accounts, {}};
    Guest guest{accounts, server, "a"};
    const QString code = QString::number(FriendListResponse::Code);
    server.refusals.Add(code + ":lost:once");
    EXPECT_FALSE(guest.Ask<FriendListResponse>(FriendListRequest()));
    server.refusals.Add(code + ":late=30:once");
    const auto late = guest.Hear<FriendListResponse>();
    guest.Send(FriendListRequest());
    Play(29s);
    EXPECT_FALSE(*late);
    Play(2s);
    EXPECT_TRUE(*late);
}

TEST(WordsForDesks, AreKnownOrRefused) {
    StandinSettings settings;
    EXPECT_EQ(SayToDesks(settings, "player", "level:8,chips:500000"), "");
    EXPECT_EQ(settings.Said("player", "chips"), "500000");
    EXPECT_EQ(settings.Said("player", "vip"), std::nullopt);
    for (const char* unknown : {"level", "level:high", "chips:-1", "wings:2"})
        EXPECT_EQ(SayToDesks(settings, "player", unknown), unknown);
    EXPECT_EQ(SayToDesks(settings, "event", "level:8"), "level:8") << "of another option";
}
