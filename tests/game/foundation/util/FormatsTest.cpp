#include "game/foundation/util/Formats.h"
#include "game/foundation/util/EmailAddress.h"

#include "game/foundation/localization/Localization.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

TEST(FormatsTest, AmountsAndNamesReadAsInThePlayersLanguage) {
    Localization::SetCurrentLanguage(Languages::English);
    EXPECT_EQ(Formats::ChipFormat(999'999), "999,999");
    EXPECT_EQ(Formats::ChipFormat(1'234'567), "1.23 M");
    EXPECT_EQ(Formats::ChipFormat(1'234'567, {.HasDollarSign = true}), "$1.23 M");
    EXPECT_EQ(Formats::DecimalFormat(1'234'567), "1,234,567");
    EXPECT_EQ(Formats::ChipFormat(1'234'567, {.ShortensFromBillions = true}), "1,234,567");
    EXPECT_EQ(Formats::ChipFormat(1'234'567'890, {.ShortensFromBillions = true}), "1,234.57 M");
    EXPECT_EQ(Formats::ChipFormat(-5), "-5");
    Localization::SetCurrentLanguage(Languages::Turkish);
    EXPECT_EQ(Formats::ChipFormat(1'234'567), "1,23 M");

    EXPECT_EQ(Formats::LocalizedPriceString(12.5, "TRY"), QString::fromUtf8("₺12,5"));
    EXPECT_EQ(Formats::LocalizedPriceString(4.99F, "USD"), "$4.99");
    EXPECT_EQ(Formats::LocalizedPriceString(3, "EUR"), QString::fromUtf8("3€"));
    EXPECT_EQ(Formats::LocalizedPriceString(2.5, "GBP"), "2.5 GBP");

    EXPECT_EQ(Formats::NameFormat("Alpha"), "Alpha");
    EXPECT_EQ(Formats::NameFormat("  Alpha Beta Gamma"), "  Alpha B. G.");
    EXPECT_EQ(Formats::NameFormat("Alpha Beta", 7), "Alpha ");
    EXPECT_EQ(Formats::NameFormat(QString::fromUtf8("Alpha 🌷ida")), QString::fromUtf8("Alpha 🌷."));
    EXPECT_EQ(Formats::NameFormat(QString::fromUtf8("Alp🌷🌷"), 5), "Alp") << "no half of a tulip";
}

TEST(FormatsTest, TimesAreToldByWhatMattersMost) {
    const auto seen = [](int64_t secondsAgo) {
        return Formats::LastSeenTimeFormat(QDateTime::currentDateTime().addSecs(-secondsAgo));
    };
    constexpr int64_t day = 86'400;
    EXPECT_EQ(seen(30), "1 minutes ago");
    EXPECT_EQ(seen(2 * day + 5 * 3'600), "2 days ago");
    EXPECT_EQ(seen(400 * day), "1 years ago");

    EXPECT_EQ(Formats::CountDownFormat(24h + 5s), "1day_abbrv 5second_abbrv ");
    EXPECT_EQ(Formats::CountDownFormat(-5s), "");

    EXPECT_EQ(Formats::FormatTime(day + 3'723, true, "{0}d {1}h", "{0}:{1}:{2}"), "1d 1h");
    EXPECT_EQ(Formats::FormatTime(day + 3'723, false, "{0}d {1}h", "{0}:{1}:{2}"), "25:02:03");
}

TEST(FormatsTest, ADateIsTheSameDayForEverybody) {
    constexpr int64_t nightInIstanbul = 1'798'151'400'000; // half past one there, and still the day before in UTC
    EXPECT_EQ(Formats::DateFormat(nightInIstanbul), "24-12-2026");
}

TEST(FormatsTest, ADayStaysWithItsMonth) {
    EXPECT_EQ(Formats::KeepNumbers("İlk 100 oyuncu 5 Mart'ta, 20.30 - 22.00"),
              u"İlk 100\u00A0oyuncu 5\u00A0Mart'ta, 20.30 - 22.00");
}

TEST(FormatsTest, AnAddressMustBeOneThatCanBeAnswered) {
    for (const char* good : {"a@bc.de", "first.last@mail.example.com", "me@127.0.0.1", "x_y-z@ab.info"})
        EXPECT_TRUE(ValidateEmail(good)) << good;
    for (const char* bad : {"", "a@b", "a@b.c", "name@mail.c", "name", "a b@mail.com", "a@mail.com\n"})
        EXPECT_FALSE(ValidateEmail(bad)) << bad;
}
