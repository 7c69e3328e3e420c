#include "sdk/payments/CatalogService.h"
#include "sdk/platform/http/WebClient.h"
#include "sdk/platform/http/WebTraffic.h"
#include "support/Frames.h"
#include "support/RawServer.h"

#include <gtest/gtest.h>

namespace {

// Signed with the key "key".
constexpr auto genuine =
    R"({"digest": "909480906ea3ae2837fefb51a38a1ac02348e3b9c067dbef3b1bb0bdd2625867", "generatedTimestamp": 1700000000,
    "catalog": [{"id":"gold","product_id":"shop.gold","usd_amount":4.99},{"name":"nothing"},7]})";

class CatalogServiceTest : public testing::Test {
protected:
    FrameClock clock;
    QByteArray answer = genuine;
    std::vector<std::chrono::milliseconds> askedAt;
    RawServer server{[this](const QByteArray&) {
        askedAt.push_back(clock.Now());
        return HttpAnswer(answer.isEmpty() ? 404 : 200, answer);
    }};
    InAppPurchaseSettings settings{.CorvaneAppId = "7", .ClientSharedKey = "key", .AssetUrl = server.Url("")};
    WebClient web;
    CatalogService service{web, settings};
};

TEST_F(CatalogServiceTest, OnlyASignedListCounts) {
    const auto task = service.FetchProducts();
    Play(100ms);
    ASSERT_TRUE(ResultOf(task).IsSuccessful()) << ResultOf(task).Info().ToString().toStdString();
    const Catalog catalog = ResultOf(task).Value();
    ASSERT_EQ(catalog.Products.size(), 1);
    EXPECT_EQ(catalog.Products.front().ProductCode, "gold");
    EXPECT_EQ(catalog.Timestamp.toSecsSinceEpoch(), 1'700'000'000);
    EXPECT_TRUE(server.requests.front().startsWith("GET /catalog/7/GOOGLE_PLAY.json "));

    using Error = FetchCatalogProductsError;
    const QByteArray forged = QByteArray(genuine).replace("4.99", "0.01");
    for (const auto& [response, error] :
         {std::pair<QByteArray, Error>{"", Error::EmptyResponse},
          {"[]", Error::InvalidResponse},
          {"{}", Error::EmptyResponse},
          {forged, Error::InvalidDigest},
          {R"({"catalog":[],"digest":"8cf3d584bac42070e44f249a550910bd0077d18a9cc62a54c59c6758458bf01a"})",
           Error::NoProducts}})
        EXPECT_EQ(service.ParseProducts(response).Error(), error) << response.toStdString();
    EXPECT_TRUE(service.ParseProducts(QByteArray(genuine).replace("909480906e", "909480906E")).IsSuccessful());
    settings.ClientSharedKey = "";
    EXPECT_EQ(service.ParseProducts(genuine).Error(), Error::InvalidDigest) << "without a key nothing is genuine";
    TakeLog();
}

TEST_F(CatalogServiceTest, AsksAgainForAWhile) {
    answer = {};
    const auto start = clock.Now();
    const auto task = service.FetchProducts();
    for (int i = 0; i < 10; ++i)
        Frame(500ms);
    EXPECT_EQ(ResultOf(task).Error(), FetchCatalogProductsError::RequestFailed);
    EXPECT_EQ(askedAt, std::vector({start, start + 1s, start + 2s, start + 3s}));
    TakeLog();
}

TEST_F(CatalogServiceTest, ASilentServerHoldsNobodyUp) {
    const RawServer silent([](const QByteArray&) {
        WebTraffic::Hold();
        return QByteArray("HTTP/1.1 200 X\r\n");
    });
    settings.AssetUrl = silent.Url("");
    settings.Catalog.MaxRetries = 0;
    settings.CatalogTimeout = 2s;
    CatalogService patient(web, settings);
    const auto task = patient.FetchProducts();
    for (int i = 0; i < 5; ++i)
        Frame(500ms);
    ASSERT_TRUE(task.HasEnded());
    EXPECT_EQ(ResultOf(task).Error(), FetchCatalogProductsError::RequestFailed);
    WebTraffic::Release();
    TakeLog();
}

TEST_F(CatalogServiceTest, EachEnvironmentHasItsAddresses) {
    settings.AssetUrl = "https://assets";
    settings.WebStoreHost = "store";
    settings.CorvaneAppId = "a/b";
    settings.LocalEnvironmentIp.clear();
    using Environment = PaymentsEnvironment;
    for (const auto& [environment, folder, stage] : {std::tuple{Environment::Production, "", ""},
                                                     {Environment::Staging, "/staging", "staging."},
                                                     {Environment::Smoke3, "/smoke", "dev."},
                                                     {Environment::Local, "", "dev."},
                                                     {Environment::Dev, "/smoke", "dev."}}) {
        settings.Environment = environment;
        EXPECT_EQ(settings.CatalogUrl(), QString("https://assets%1/catalog/a/b/GOOGLE_PLAY.json").arg(folder));
        EXPECT_EQ(settings.CorvaneStoreBaseUrl(), QString("https://%1store/a%2Fb").arg(stage));
    }
    settings.Environment = Environment::Local;
    settings.LocalEnvironmentIp = "10.0.0.2";
    EXPECT_EQ(settings.CatalogUrl(), "https://10.0.0.2/iap/catalog/a/b/GOOGLE_PLAY.json");
}

} // namespace
