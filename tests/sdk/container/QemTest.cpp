#include "sdk/core/container/Qem.h"
#include "sdk/core/container/FeatureCatalogue.h"
#include "sdk/core/container/QemReleaseInfo.h"
#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/QemDependencyCorePlatform.h"
#include "sdk/platform/device/DeviceInfo.h"
#include "sdk/platform/http/WebClient.h"
#include "support/Frames.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace {

std::string events;

struct Logbook {
    explicit Logbook(std::string name) : name(std::move(name)) { events += "+" + this->name; }
    ~Logbook() { events += "-" + name; }
    std::string name;
};
struct Stock : Logbook {
    using Logbook::Logbook;
};
struct Shop : Logbook {
    explicit Shop(std::shared_ptr<Stock> store) : Logbook("shop"), store(std::move(store)) {}
    std::shared_ptr<Stock> store;
};
struct Chicken {};
struct Egg {};

struct StoreDependency : Qem::Dependency {
    void Init(Qem::Builder& builder) override {
        events += "s";
        builder.SetFactory<Shop>([](Qem::Initializer& all) { return std::make_shared<Shop>(all.Get<Stock>()); });
        builder.SetFactory<Stock>([](Qem::Initializer&) { return std::make_shared<Stock>("plain"); });
    }
};
struct RichStoreDependency : Qem::Needs<StoreDependency, StoreDependency> {
    void Init(Qem::Builder& builder) override {
        events += "r";
        builder.SetFactory<Stock>([](Qem::Initializer& all) {
            all.OnDispose<Stock>([] { events += "!"; });
            return std::make_shared<Stock>("rich");
        });
    }
    std::vector<Union> ExpectedUnions() const override {
        return {{"Shop.storedependency", "Shop.RichStoreDependency"}, {"Shop.StoreDependency", "Ads.Banner", needsAds}};
    }
    static inline bool needsAds = false;
};

} // namespace

TEST(Qem, BuildsOnceInOrderAndTakesDownInReverse) {
    Qem::Builder builder({.AppId = "7"});
    builder.RegisterAll<RichStoreDependency, StoreDependency>();
    EXPECT_EQ(builder.StateDependencies(), 2);
    builder.OnDispose<Shop>([] { events += "?"; });
    {
        const auto qem = builder.Build(false);
        EXPECT_EQ(qem->Get<Shop>()->store, qem->Get<Stock>());
        EXPECT_EQ(qem->Get<QemSettings>()->AppId, "7");
        EXPECT_THROW(qem->Get<Egg>(), std::runtime_error);
        qem->OnDispose<Shop>([] { throw std::runtime_error("stuck"); });
        builder.OnDispose<Shop>([] { events += "never"; });
    }
    EXPECT_EQ(events, "sr+rich+shop?-shop!-rich");
    EXPECT_EQ(TakeLog(), QStringList("[Qem] Exception thrown during registered disposal action Shop of Shop: "
                                     "std::runtime_error: stuck"));
}

TEST(Qem, AsksForMissingPartners) {
    Qem::Builder builder;
    builder.Register<RichStoreDependency>();
    builder.Build();
    EXPECT_EQ(TakeLog(),
              QStringList("[Qem.Dependency.Union] The class RichStoreDependency suggests Banner if StoreDependency is "
                          "registered. Please either register the package Ads containing Banner or remove the package "
                          "Shop containing StoreDependency to remove this warning."));
    RichStoreDependency::needsAds = true;
    Qem::Builder strict;
    strict.Register<RichStoreDependency>();
    EXPECT_THROW(strict.Build(), std::runtime_error);
    EXPECT_EQ(TakeLog().size(), 1);
}

TEST(Qem, LetsDecoratorsReplaceAServiceAndFactoriesAskLater) {
    Qem::Builder builder;
    std::function<std::shared_ptr<Shop>()> later;
    builder.SetFactory<Stock>([&later](Qem::Initializer& all) {
        later = [&all] { return all.Get<Shop>(); };
        return std::make_shared<Stock>("plain");
    });
    builder.SetFactory<Shop>([](Qem::Initializer& all) { return std::make_shared<Shop>(all.Get<Stock>()); });
    builder.Set<Egg>(nullptr);
    const auto add = [&builder](const std::string& text) {
        builder.AddDecorator<Stock>([text](Qem::Initializer&, const std::shared_ptr<Stock>& store) {
            return std::make_shared<Stock>(store->name + text);
        });
    };
    add(" old");
    EXPECT_TRUE(builder.RemoveDecorators<Stock>());
    EXPECT_FALSE(builder.RemoveDecorators<Stock>());
    add(" and");
    add(" painted");
    const auto qem = builder.Build();
    EXPECT_EQ(qem->Get<Shop>()->store->name, "plain and painted");
    EXPECT_EQ(later(), qem->Get<Shop>());
    EXPECT_EQ(qem->Get<Egg>(), nullptr);
}

TEST(Qem, RefusesCircles) {
    Qem::Builder builder;
    builder.SetFactory<Chicken>([](Qem::Initializer& all) { return all.Get<Egg>(), std::make_shared<Chicken>(); });
    builder.SetFactory<Egg>([](Qem::Initializer& all) { return all.Get<Chicken>(), std::make_shared<Egg>(); });
    try {
        builder.Build();
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_TRUE(QString(error.what()).contains("Egg -> ")) << error.what();
    }
}

TEST(Qem, KnowsTheSameDeviceAfterARestart) {
    const FrameClock clock;
    const QTemporaryDir folder;
    Qem::Builder builder({.AppVersion = "1.2", .Folder = folder.path()});
    builder.RegisterAll<QemDependencyCoreNet, QemDependencyCorePlatform>();
    const QString id = builder.Build()->Get<DeviceInfo>()->DeviceUniqueIdentifier;
    const auto qem = builder.Build();
    EXPECT_EQ(qem->Get<DeviceInfo>()->DeviceUniqueIdentifier, id);
    EXPECT_EQ(qem->Get<WebClient>()->Settings().DefaultTimeout, 15s);
}

TEST(QemReleaseInfo, TellsThePackagesById) {
    const ReleaseInfo info = QemReleaseInfo::GetInfo();
    EXPECT_EQ(info.VersionStatString(), "2024-1-0");
    EXPECT_TRUE(info.PackageStatString().startsWith("AU-2024.1.0;")) << info.PackageStatString().toStdString();
    EXPECT_TRUE(info.PackageStatString().contains(";BK-1.0.8;BL-1.0.5;"));
    EXPECT_EQ(QemReleaseInfo::GetPackageId("Corvane.Core"), "BF");
    EXPECT_EQ(QemReleaseInfo::GetPackageId("Corvane"), "");
    EXPECT_EQ(ReleaseInfo({{QVersionNumber(2025, 3), "ZZ"}, {QVersionNumber(2024, 9), "AA"}}).VersionStatString(),
              "2025-3-0");
    EXPECT_EQ(ReleaseInfo({}).VersionStatString(), "2024-1-0");
}

TEST(FeatureCatalogue, NamesOnlyCategoriesThatExist) {
    for (const FeatureCategory& category : FeatureCatalogue::Categories) {
        EXPECT_TRUE(
            category.ParentCategoryId.empty()
            || std::ranges::count(FeatureCatalogue::Categories, category.ParentCategoryId, &FeatureCategory::Name)
                   == 1);
    }
    EXPECT_EQ(FeatureCatalogue::Profiles.back().Features.back(), "PaymentsCore");
}
