#include "game/lobby/InvitationQueue.h"

#include "sdk/core/FrameClock.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

TEST(InvitationQueue, KeepsTheOrderAndForgetsWhatIsTooMuch) {
    FrameClock clock;
    GameService game;
    InvitationQueue queue(game);
    queue.Add({}); // by nobody
    EXPECT_EQ(TakeLog().size(), 1);
    for (int64_t id = 1; id <= 12; ++id) {
        InvitationIncomingResponse invitation;
        invitation.GameData.TableId = id;
        invitation.Players.resize(1);
        queue.Add(invitation);
    }
    for (int64_t id = 1; id <= InvitationQueue::MaxPopupSessionCount; ++id)
        EXPECT_EQ(queue.Take()->GameData.TableId, id);
    EXPECT_FALSE(queue.Take());
}

TEST(InvitationQueue, KnowsTheVoiceTableAsTheLobbyWouldShowIt) {
    InvitationIncomingResponse invitation;
    invitation.GameData = {.TableId = 9, .Bet = 500, .IsTeamGame = true, .MaxRound = 3, .VoiceChat = true};
    invitation.Players = {{.UserId = "1", .Name = "Ali", .IsOwner = true}, {.UserId = "2", .Name = "Veli"}};
    const JoinVoiceBasicRequestModel request = InvitationQueue::SeatRequestOf(invitation);
    EXPECT_TRUE(request.IsInvitorTableOwner);
    const TableStatus& table = request.TableStatus;
    EXPECT_TRUE(table.TableId == 9 && table.Bet == 500 && table.Team && table.MaxRound == 3 && table.VoiceChat);
    ASSERT_EQ(table.Users.size(), 4);
    EXPECT_TRUE(table.Users[0].IsOwner);
    EXPECT_EQ(table.Users[1].Name, "Veli");
    EXPECT_FALSE(table.Users[2].UserId || table.Users[3].UserId);
}
