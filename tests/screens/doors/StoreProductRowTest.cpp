#include "screens/doors/StoreProductRow.h"

#include <gtest/gtest.h>

TEST(StoreProductRow, SaysWhyAnAmountIsBetter) {
    const struct {
        ProductItem product;
        const char* better;
        const char* usual; // struck through
        const char* amount;
        const char* points;
    } cases[] = {
        {{.interval = "50000", .vip_interval = 50'000, .vip_point = 9}, "", "", "50.000", "+9"},
        {{.interval = "50000", .vip_interval = 60'000, .vip_point = 9}, "vip", "50.000", "60.000", "+9"},
        {{.interval = "50000", .vip_interval = 60'000, .old_interval = "40000", .vip_point = 9},
         "sale",
         "40.000",
         "50.000",
         ""},
        {{.interval = "50000", .old_interval = "soon"}, "", "", "50.000", ""},
        {{.interval = "50000", .old_interval = "0"}, "", "", "50.000", ""},
    };
    for (const auto& [product, better, usual, amount, points] : cases) {
        const StoreProductRow row = StoreProductRow::OfChips({product}, "TRY").front();
        EXPECT_EQ(row.Better, better);
        EXPECT_EQ(row.Usual, usual) << better;
        EXPECT_EQ(row.Amount, amount) << better;
        EXPECT_EQ(row.Points, points) << better;
    }
}
