#include "screens/doors/JoinRequestPopup.h"

#include <gtest/gtest.h>

TEST(JoinRequestView, SeatsThePlayerWhereThereIsRoom) {
    User user;
    user.UserId = "-7";
    user.Name = "Mert";
    JoinVoiceBasicRequestModel model;
    JoinRequestView view;

    model.TableStatus.Users = {{}, {}, {"-5", "Selin", true}, {}};
    view.Initialize(-1, model, user);
    EXPECT_EQ(view.Seat(), 3);
    EXPECT_EQ(view.TableCards().Rows().front().Names, QStringList({"Selin", "", "", "Mert"}));

    view.Initialize(1, model, user);
    EXPECT_EQ(view.TableCards().Rows().front().Names, QStringList({"", "Mert", "Selin", ""}));

    for (SeatPlayerInfo& seat : model.TableStatus.Users)
        seat.UserId = "-6";
    view.Initialize(-1, model, user);
    EXPECT_EQ(view.Seat(), -1);
}
