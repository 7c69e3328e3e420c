#include "sdk/payments/PassthroughDataRepository.h"
#include "sdk/core/storage/Preferences.h"
#include "support/Frames.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace {

constexpr auto Key = PassthroughDataRepository::StorageKey;

PassthroughData Purchase(const QString& id, const QString& product = "chips_1") {
    return {
        id, product, QDateTime::fromMSecsSinceEpoch(1'700'000'000'123, Qt::UTC), {{"uid", "7"}}, {{"type", "chip"}}};
}

TEST(PassthroughDataRepositoryTest, KnowsAfterARestartWhoHasBought) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("preferences");
    {
        Preferences preferences(path);
        PassthroughDataRepository repository(preferences);
        EXPECT_TRUE(repository.Add(Purchase("a")));
        EXPECT_TRUE(repository.Add(Purchase("b", "chips_2")));
        EXPECT_TRUE(repository.Associate("a", "GPA.1"));
        EXPECT_TRUE(preferences.GetString(Key).contains("2023-11-14T22:13:20.1230000Z"));
    }
    Preferences preferences(path);
    PassthroughDataRepository repository(preferences);
    EXPECT_EQ(repository.FindByTransactionId("GPA.1"), Purchase("a"));
    EXPECT_EQ(repository.FindByTransactionId(""), std::nullopt); // not the one without a transaction

    EXPECT_TRUE(repository.Associate("b", "GPA.1"));
    EXPECT_EQ(repository.FindByTransactionId("GPA.1"), Purchase("b", "chips_2"));
    EXPECT_TRUE(repository.Remove("b"));
    EXPECT_FALSE(repository.Remove("b"));
    EXPECT_EQ(repository.FindByTransactionId("GPA.1"), std::nullopt);
    EXPECT_EQ(repository.FindByPurchaseRequestId("a"), Purchase("a"));

    EXPECT_FALSE(repository.Associate("b", "GPA.2"));
    EXPECT_TRUE(TakeLog().join('\n').contains("Unable to associate"));
}

TEST(PassthroughDataRepositoryTest, ThrowsNothingAwayThatItCannotRead) {
    Preferences preferences;
    preferences.Set(Key, R"({"passthroughData":{"odd":{"product_id":"chips_9"},"a":{"request_id":"a",
        "product_id":"chips_1","start_time":"2023-11-14T22:13:20","metadata":{}}},"associated":{"odd":"GPA.9"}})");
    PassthroughDataRepository repository(preferences);
    EXPECT_TRUE(TakeLog().join('\n').contains("parsing issues"));
    ASSERT_TRUE(repository.FindByPurchaseRequestId("a"));
    EXPECT_EQ(repository.FindByPurchaseRequestId("a")->StartTime.toMSecsSinceEpoch(), 1'700'000'000'000);
    repository.Remove("a");
    EXPECT_TRUE(preferences.GetString(Key).contains("chips_9"));
    EXPECT_TRUE(preferences.GetString(Key).contains("GPA.9"));

    for (const char* broken : {"{\"passthroughData\":[]}", "torn"}) {
        preferences.Set(Key, broken);
        PassthroughDataRepository(preferences).Add(Purchase("b"));
    }
    EXPECT_EQ(preferences.GetString(QString(Key) + "_unread_1"), "{\"passthroughData\":[]}");
    EXPECT_EQ(preferences.GetString(QString(Key) + "_unread_2"), "torn");
    EXPECT_TRUE(TakeLog().join('\n').contains("malformed"));
}

TEST(PassthroughDataRepositoryTest, TakesOverWhatAnOlderVersionHasLeftOpen) {
    const auto Legacy = PassthroughDataRepository::LegacyStorageKey;
    const QString unreadKey = QString(Legacy) + "_unread_1";
    const QString paid = R"({"request_id":"a","product_id":"chips_1","start_time_8601":"2023-11-14T22:13:20.1230000Z",
        "metadata":{"uid":"7"},"purchasable_item":{"type":"chip"},"transaction_id":"GPA.1"})";
    const QString open = R"({"request_id":"b","product_id":"old","start_time_8601":"2023-11-14T22:13:20Z","metadata":{},
        "purchasable_item":{}})";
    const QString complete = QString(paid).replace("\"a\"", "\"c\"").replace("GPA.1", "GPA.3");
    const QTemporaryDir folder;
    const QString path = folder.filePath("preferences");
    {
        Preferences preferences(path);
        PassthroughDataRepository(preferences).Add(Purchase("b"));
        PassthroughDataRepository(preferences).Add(Purchase("c", ""));
        preferences.Set(Legacy, '[' + paid + ',' + open + ',' + complete + ']');
        const PassthroughDataRepository repository(preferences);
        EXPECT_EQ(repository.FindByTransactionId("GPA.1"), Purchase("a"));
        EXPECT_EQ(repository.FindByPurchaseRequestId("b"), Purchase("b")) << "the newer record says more";
        EXPECT_EQ(repository.FindByPurchaseRequestId("c"), Purchase("c")) << "the older one does";
    }
    Preferences preferences(path);
    EXPECT_FALSE(preferences.HasKey(Legacy));
    EXPECT_FALSE(preferences.HasKey(unreadKey));
    PassthroughDataRepository(preferences).Remove("a");
    EXPECT_FALSE(PassthroughDataRepository(preferences).FindByPurchaseRequestId("a")) << "taken over once";

    preferences.Set(Legacy, "[7," + paid + ',' + paid + ']');
    EXPECT_TRUE(PassthroughDataRepository(preferences).FindByPurchaseRequestId("a"));
    EXPECT_FALSE(preferences.HasKey(Legacy));
    EXPECT_TRUE(preferences.GetString(unreadKey).startsWith("[7")) << "somebody may have paid";
    EXPECT_EQ(TakeLog().filter("parsing issues").size(), 2);

    preferences.Set(Legacy, "torn");
    const PassthroughDataRepository repository(preferences);
    EXPECT_EQ(preferences.GetString(Legacy), "torn");

    Preferences unsaved(path + "/no folder/preferences");
    unsaved.Set(Legacy, '[' + paid + ']');
    EXPECT_TRUE(PassthroughDataRepository(unsaved).FindByPurchaseRequestId("a"));
    EXPECT_TRUE(unsaved.HasKey(Legacy)) << "the next start must find it";
    TakeLog();
}

} // namespace
