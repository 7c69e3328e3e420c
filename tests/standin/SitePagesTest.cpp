#include "standin/web/SitePages.h"

#include "sdk/core/storage/DataFolder.h"

#include <gtest/gtest.h>

TEST(SitePages, SayWhereAPlayersDataIsInBothLanguages) {
    for (const char* path :
         {"popup/dataRequest_web.html", "privacy/app/1/player/7/request/delete", "privacy/app/1/player/7/ccpa"}) {
        std::set<QByteArray> texts;
        for (const char* language : {"tr", "en"}) {
            const auto page = SitePages::Answer({.method = "GET", .path = path, .fields = {{"language", language}}});
            ASSERT_TRUE(page) << path;
            EXPECT_TRUE(page->body.contains(DataFolder().toUtf8()));
            texts.insert(page->body);
        }
        EXPECT_EQ(texts.size(), 2);
    }
}
