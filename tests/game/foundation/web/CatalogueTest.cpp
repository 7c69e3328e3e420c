#include "game/foundation/web/CatalogueRecords.h"

#include "game/lobby/TimeBonusPhase.h"
#include "game/messages/MenuItemType.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/json/JsonRecord.h"

#include <gtest/gtest.h>

TEST(JsonRecord, ReadsByNameWithGoodWill) {
    const JsonObject object{{"id", "7"}, {"title", "Tea"}, {"price", nullptr}, {"category", JsonList{}}, {"new", 1}};
    const auto gift = JsonRecord::Read<Gift>(object);
    EXPECT_EQ(gift.id, 7);
    EXPECT_EQ(gift.title, "Tea");
    EXPECT_EQ(gift.price, 0);
    EXPECT_EQ(JsonRecord::ReadList<Achievement>({1, JsonObject{{"type", 3}}}).front().type, AchievementType::Gold);
}

TEST(Catalogue, KeepsToItsRules) {
    EXPECT_EQ(MenuItemTypeForId("TOURNAMENT_SOLO"), MenuItemType::TournamentSoloNoInc);
    EXPECT_EQ(MenuItemTypeForId("classic_rooms"), MenuItemType::None);
    EXPECT_EQ(EventRule().MinReqLevel(), 2'147'483'647) << "open to nobody";
    const auto currency = [](const char* code) {
        return FacebookUser::FromProfile({{"payment_mobile_pricepoints", JsonObject{{"user_currency", code}}}})
            .Currency;
    };
    EXPECT_EQ(currency("GBP"), "TRY");
    EXPECT_EQ(currency("EUR"), "EUR");
    EXPECT_FALSE(FacebookUser::FromProfile({}).Currency);
    const FrameClock clock;
    for (const auto& [seconds, text] :
         {std::pair(125, "02:05"), {3725, "01:02:05"}, {90'000, "01:00:00"}, {0, "00:00"}})
        EXPECT_EQ(TimeBonusPhase({.RemainingTime = seconds}).Representation(), text);
}
