#include "game/player/VipService.h"

#include "support/Frames.h"
#include "support/RawServer.h"

#include <gtest/gtest.h>

namespace {

// Seven grades that begin at 0, 101, 201 and so on. The last one has no end.
QByteArray Answer(int points, const QByteArray& level) {
    QByteArrayList levels;
    int start = 0;
    for (const char* name : {"bronze", "gold", "platinum", "emerald", "diamond", "ruby", "blue_diamond"}) {
        const int end = start == 601 ? 0 : (start + 100) / 100 * 100;
        levels +=
            QString(R"({"level_name": "%1", "min_point": %2, "max_point": %3})").arg(name).arg(start).arg(end).toUtf8();
        start = end + 1;
    }
    return HttpAnswer(200, R"({"user": {"point": )" + QByteArray::number(points) + R"(, "level": ")" + level
                               + R"("}, "data": [)" + levels.join(',') + "]}");
}

class VipServiceTest : public testing::Test {
protected:
    VipServiceTest() {
        settings.WebUrls[Environment::Production] = server.Url("");
        vip.OnUserProgress.Subscribe(vip.lifetime, [this](const VipModel&, bool isNewGrade,
                                                          const VipProgressData& before, const VipProgressData& after) {
            told += QString("%1 %2 -> %3 of %4")
                        .arg(isNewGrade ? "new" : "same")
                        .arg(before.CurrentValue)
                        .arg(after.CurrentValue)
                        .arg(after.RequiredValue);
        });
    }
    VipModel Get() {
        const Task<VipModel> model = vip.GetVipModel();
        while (!model.HasEnded())
            Frame();
        return ResultOf(model);
    }

    FrameClock clock;
    QByteArray answer = HttpAnswer(500);
    RawServer server{[this](const QByteArray&) { return answer; }};
    ServerSettings settings;
    WebClient client;
    WebService web{client, settings};
    LoginEvents login;
    VipService vip{login, web};
    QStringList told;
};

} // namespace

TEST_F(VipServiceTest, AsksWhenItMustAndOnlyOnce) {
    EXPECT_FALSE(Get().IsValid());
    TakeLog();
    answer = Answer(150, "gold");
    const Task<VipModel> first = vip.GetVipModel();
    EXPECT_EQ(Get().User->point, 150);
    EXPECT_TRUE(first.HasEnded()) << "both waited for one answer";
    Get();
    EXPECT_EQ(server.requests.size(), 2);

    answer = HttpAnswer(500);
    vip.SetDirty();
    EXPECT_EQ(Get().User->point, 150) << "old figures are better than none";
    Get(); // and nobody waits for it again
    TakeLog();
    EXPECT_EQ(server.requests.size(), 3);
    answer = Answer(20, "bronze");
    const Task<bool> load = vip.InitializeData();
    while (!load.HasEnded())
        Frame();
    EXPECT_EQ(Get().User->point, 20) << "each login asks anew";
    EXPECT_EQ(server.requests.size(), 4);

    vip.SetDirty();
    const Task<VipModel> before = vip.GetVipModel();
    vip.SetDirty(); // by a purchase, whose points this answer does not contain
    Get();
    answer = Answer(30, "bronze");
    EXPECT_EQ(Get().User->point, 30);

    answer = HttpAnswer(500);
    login.loggedOut.Raise();
    EXPECT_FALSE(Get().IsValid()) << "they were another player's";
    TakeLog();
}

TEST_F(VipServiceTest, PointsOfAPurchaseCountAtOnce) {
    vip.AddVipPoint(10); // nothing is known of the player
    answer = Answer(150, "gold");
    Get();
    for (const int64_t amount : {0, 10, 430, 50, -500})
        vip.AddVipPoint(amount);
    EXPECT_EQ(told, QStringList({"same 150 -> 160 of 200", "new 160 -> 590 of 600", "new 590 -> 601 of 601",
                                 "new 601 -> 101 of 200"}));
    answer = Answer(700, "blue_diamond");
    vip.SetDirty();
    Get();
    vip.AddVipPoint(10);
    EXPECT_EQ(told.back(), "same 700 -> 700 of 601") << "nobody loses points by a purchase";
}

TEST(VipGrades, AreKnownByTheirNames) {
    for (const char* name : {"", "wood", "Bronze"})
        EXPECT_EQ(VipGradeExtension::AsGradeType(name), VipGradeType::Bronze);
    EXPECT_EQ(VipGradeExtension::AsGradeType("Blue_Diamond"), VipGradeType::BlueDiamond);
    EXPECT_EQ(VipGradeExtension::GetStringValue(static_cast<VipGradeType>(7)), "");
    EXPECT_EQ(VipModel().GetProgressData().RequiredValue, 0);
}
