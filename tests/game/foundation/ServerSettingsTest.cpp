#include "game/foundation/ServerSettings.h"
#include "game/foundation/web/AppEnvironment.h"
#include "support/Frames.h"

#include <QFile>
#include <QTemporaryDir>

#include <gtest/gtest.h>

TEST(ServerSettings, AreReadFromAFileThatNamesTheProduction) {
    const QTemporaryDir folder;
    const auto read = [path = folder.filePath("servers.json")](const char* text) {
        QFile file(path);
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text);
        file.close();
        return ServerSettings::FromFile(path);
    };
    const auto named = read(R"({"WebUrls": {"Production": "https://game", "Dev": "http://127.0.0.1:8080"},
                                "Salts": {"Login": "pepper"}, "PlatformUrl": "https://platform/",
                                "PlatformExternalUrl": "https://external/", "AppId": 7})");
    ASSERT_TRUE(named.IsSuccessful());
    const ServerSettings& settings = named.Value();
    EXPECT_EQ(settings.WebUrl(Environment::Dev), "http://127.0.0.1:8080");
    EXPECT_EQ(settings.SaltOf(Salt::Login), "pepper");
    EXPECT_EQ(settings.SaltOf(Salt::DailyBonus), "");
    EXPECT_EQ(settings.PlatformExternalUrl, "https://external/");
    EXPECT_EQ(settings.AppId, 7);
    EXPECT_TRUE(read(R"({"WebUrls": {"Test": "https://test"}})").Error().contains("Production"));
    EXPECT_TRUE(read(R"({"WebUrls": {"Production": "https://game"}, /* ours */ "AppId": 7})").Error().contains("JSON"));
    EXPECT_TRUE(ServerSettings::FromFile(folder.filePath("missing")).Error().contains("cannot be read"));
}

TEST(AppEnvironment, KnowsTheLastChoiceOfATester) {
    Prefs prefs("");
    EXPECT_FALSE(AppEnvironment::GetSavedEnvironmentState(prefs));
    auto environment = Environment::Production;
    for (const Environment next : {Environment::Dev, Environment::Test, Environment::Production}) {
        environment = AppEnvironment::NextState(environment);
        EXPECT_EQ(environment, next);
        AppEnvironment::SaveState(prefs, environment);
        EXPECT_EQ(AppEnvironment::GetSavedEnvironmentState(prefs), next);
    }
    prefs.SetString("SavedServerState", "prod");
    EXPECT_FALSE(AppEnvironment::GetSavedEnvironmentState(prefs));
}
