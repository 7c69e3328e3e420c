#include "engine/kit/Portraits.h"
#include "standin/AccountStore.h"

#include <gtest/gtest.h>

#include <set>

TEST(PortraitsTest, FitTheCompanionsNames) {
    const std::set<QString> women{"Zeynep", "Elif", "Ayşe", "Defne", "Selin", "Emine", "Derya", "Nermin"};
    AccountStore accounts;
    for (size_t number = 0; number < 16; ++number) {
        const Account& companion = accounts.FreeCompanion(number);
        const QString portrait = Portraits().nameOf(companion.UserId());
        const bool isWoman = portrait.startsWith("woman") || portrait.startsWith("grandmother");
        EXPECT_EQ(isWoman, women.contains(companion.Name))
            << companion.Name.toStdString() << ", " << portrait.toStdString();
    }
}
