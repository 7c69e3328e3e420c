#include "game/foundation/DeepLink.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

TEST(DeepLink, TheFirstWordThatIsFoundDecides) {
    struct Case {
        const char* url;
        DeepLinkType type;
        bool isLocal;
        DeepLink::Values parameters;
    };
    const std::array cases{Case{"halvard-pellora://buychips?", DeepLinkType::BuyChips, false, {}},
                           Case{"https://example.com/local_link?navigate=buychips", DeepLinkType::BuyChips, false, {}},
                           Case{"halvard-pellora://gift_by_link?eventId=1&token=a%20b=c&odd",
                                DeepLinkType::Promo,
                                false,
                                {{"eventId", "1"}, {"token", "a b"}}},
                           Case{"https://example.com/?ref=evnt&token=1&token=2",
                                DeepLinkType::Promo,
                                false,
                                {{"ref", "evnt"}, {"token", "2"}}},
                           Case{"halvard-pellora://pepsi?code=ABCD", DeepLinkType::Pepsi, false, {{"code", "ABCD"}}},
                           Case{"halvard-pellora://local_link?navigate=buy_chips",
                                DeepLinkType::LocalBuyChips,
                                true,
                                {{"navigate", "buy_chips"}}},
                           Case{"halvard-pellora://local_link", DeepLinkType::None, true, {}},
                           Case{"local_link? ://", DeepLinkType::None, true, {}}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.url);
        const auto link = DeepLink::Of(each.url);
        ASSERT_TRUE(link);
        EXPECT_EQ(link->Type, each.type);
        EXPECT_EQ(link->IsLocal, each.isLocal);
        EXPECT_EQ(link->Parameters, each.parameters);
    }
    EXPECT_EQ(TakeLog(), QStringList());
    EXPECT_FALSE(DeepLink::Of(""));
    EXPECT_FALSE(DeepLink::Of("https://example.com"));
    EXPECT_EQ(DeepLink::Of("halvard-pellora://local_link?navigate=Risky")->Type, DeepLinkType::None);
    EXPECT_EQ(TakeLog().size(), 1) << "nobody knows that screen";
}

TEST(DeepLink, WhatIsSharedComesBackAndItsSecretsStayOutOfTheLog) {
    EXPECT_EQ(DeepLink::Shared("https://example.com", {}), "https://example.com/deeplink/local_link");
    const QString shared = DeepLink::Shared("https://example.com", {{"navigate", "social"}, {"password", "1234"}});
    EXPECT_EQ(shared, "https://example.com/deeplink/local_link?navigate=social&password=1234");
    EXPECT_EQ(DeepLink::Of(shared)->Type, DeepLinkType::LocalSocial);
    EXPECT_EQ(DeepLink::Loggable(shared), "https://example.com/deeplink/local_link?navigate=social&password=***");
    for (const char* url : {"pepsi?code=hush", "pepsi?co?de=hush", "gift_by_link&token=hush", "pepsi/Code=hush"})
        EXPECT_FALSE(DeepLink::Loggable(url).contains("hush")) << url;
    EXPECT_EQ(DeepLink::Of(DeepLink::To(DeepLinkType::LocalSpinWheel))->Type, DeepLinkType::LocalSpinWheel);
}
