#include "sdk/core/container/Qem.h"
#include "sdk/core/storage/Preferences.h"
#include "support/Frames.h"

#include <QFile>
#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace {

std::string events;

struct Logbook {
    explicit Logbook(std::string name) : name(std::move(name)) { events += "+" + this->name; }
    ~Logbook() { events += "-" + name; }
    std::string name;
};
struct Store : Logbook {
    using Logbook::Logbook;
};
struct Shop : Logbook {
    explicit Shop(std::shared_ptr<Store> store) : Logbook("shop"), store(std::move(store)) {}
    std::shared_ptr<Store> store;
};
struct Chicken {};
struct Egg {};

struct StoreDependency : Qem::Dependency {
    void Init(Qem::Builder& builder) override {
        events += "s";
        builder.SetFactory<Shop>([](Qem::Initializer& all) { return std::make_shared<Shop>(all.Get<Store>()); });
        builder.SetFactory<Store>([](Qem::Initializer&) { return std::make_shared<Store>("plain"); });
    }
};
struct RichStoreDependency : Qem::Needs<StoreDependency, StoreDependency> {
    void Init(Qem::Builder& builder) override {
        events += "r";
        builder.SetFactory<Store>([](Qem::Initializer& all) {
            all.OnDispose<Store>([] { events += "!"; });
            return std::make_shared<Store>("rich");
        });
    }
    std::vector<Union> ExpectedUnions() const override { return {{"StoreDependency", "Elsewhere", isStrict}}; }
    static inline bool isStrict = false;
};

} // namespace

TEST(Qem, BuildsOnceInOrderAndTakesDownInReverse) {
    Qem::Builder builder;
    builder.Register<RichStoreDependency>();
    builder.Register<StoreDependency>();
    {
        const auto qem = builder.Build();
        EXPECT_EQ(qem->Get<Shop>()->store, qem->Get<Store>());
        EXPECT_THROW(qem->Get<Egg>(), std::runtime_error);
    }
    EXPECT_EQ(events, "sr+rich+shop-shop!-rich");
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

TEST(Preferences, SurviveARestartAndABrokenFile) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("preferences");
    constexpr int64_t precise = (int64_t(1) << 53) + 1;
    {
        Preferences preferences(path);
        preferences.Set("long", precise);
        preferences.Set("flag", true);
        preferences.Set("gone", "x");
        preferences.DeleteKey("gone");
        EXPECT_TRUE(preferences.IsChanged());
        EXPECT_TRUE(preferences.Save());
    }
    {
        const Preferences preferences(path);
        EXPECT_EQ(preferences.GetLong("long"), precise);
        EXPECT_EQ(preferences.GetInt("flag"), 1);
        EXPECT_FALSE(preferences.HasKey("gone"));
    }
    QFile file(path);
    ASSERT_TRUE(file.open(QFile::WriteOnly));
    file.write("{broken");
    file.close();
    EXPECT_FALSE(Preferences(path).HasKey("long"));
    EXPECT_TRUE(QFile::exists(path + ".unreadable"));
    EXPECT_EQ(TakeLog().size(), 1);
}
