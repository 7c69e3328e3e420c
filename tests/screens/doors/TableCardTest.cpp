#include "screens/doors/TableCard.h"
#include "game/foundation/localization/Localization.h"

#include <gtest/gtest.h>

TEST(TableCard, NamesWhoeverSitsThere) {
    TableStatus table;
    table.Users = {{"-7", "Mert Özgüler"}, {}, {"-3", ""}, {"12", ""}};
    EXPECT_EQ(TableCard::Of(table).Names, QStringList({"Mert Ö.", "", Localization::Localized("player_computer"), ""}));
}
