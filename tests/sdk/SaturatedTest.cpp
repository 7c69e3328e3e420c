#include "sdk/core/Saturated.h"

#include <gtest/gtest.h>

#include <cmath>

TEST(Saturated, StaysWithinTheRange) {
    constexpr int64_t most = std::numeric_limits<int64_t>::max();
    constexpr int64_t least = std::numeric_limits<int64_t>::min();
    EXPECT_EQ(Saturated::Sum<int64_t>(2, -3), -1);
    EXPECT_EQ(Saturated::Sum<int64_t>(most, 1), most);
    EXPECT_EQ(Saturated::Sum<int64_t>(least, -1), least);
    EXPECT_EQ(Saturated::Difference<int64_t>(2, 3), -1);
    EXPECT_EQ(Saturated::Difference<int64_t>(0, least), most);
    EXPECT_EQ(Saturated::Difference<int64_t>(-2, most), least);
    EXPECT_EQ(Saturated::Product<int64_t>(-3, 4), -12);
    EXPECT_EQ(Saturated::Product<int64_t>(most, -2), least);
    EXPECT_EQ(Saturated::Product<int64_t>(least, -2), most);
    EXPECT_EQ(Saturated::Magnitude<int64_t>(-7), 7);
    EXPECT_EQ(Saturated::Magnitude(least), most);
    EXPECT_EQ(Saturated::Whole<int32_t>(-2.9), -2);
    EXPECT_EQ(Saturated::Whole<int32_t>(3e9), std::numeric_limits<int32_t>::max());
    EXPECT_EQ(Saturated::Whole<int64_t>(9223372036854775808.0), most);
    EXPECT_EQ(Saturated::Whole<int64_t>(-INFINITY), least);
    EXPECT_EQ(Saturated::Whole<int64_t>(NAN), 0);
    EXPECT_GT(std::chrono::milliseconds(Saturated::Seconds(most)), std::chrono::hours(24 * 365));
}
