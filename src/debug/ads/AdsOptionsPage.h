#pragma once

#include "debug/console/DebugPage.h"
#include "sdk/ads/MoskManager.h"

class Preferences;
class TesterMessages;

// The testers' settings for the ads SDK. They are stored on the device; most of them take effect with the next
// demonstration, and the game's own ads ignore them.
class AdsOptionsPage {
public:
    AdsOptionsPage(MoskManager& ads, Preferences& preferences, TesterMessages& messages)
        : _ads(ads),
          _preferences(preferences),
          _messages(messages) {}

    DebugPage Page(); // also reads whether testers want dialogs or toasts

    static void SetSettingsFromPrefs(MoskManager& ads, const Preferences& preferences);
    static bool IsMoskSDKEnabled(const Preferences& preferences);
    static bool IsCmpPassiveModeEnabled(const Preferences& preferences);

    static constexpr auto PassiveModeKey = "Mosk.ConsentManagementPassiveModeEnabled";

    bool ShowsDialogs() const { return _showsDialogs; }
    BannerPosition Banners() const { return _banners; }

private:
    DebugRow Switch(const QString& name, const char* key, bool otherwise);
    void SetEnvironment(const QString& name);
    void SetMediator(const QString& name);

    MoskManager& _ads;
    Preferences& _preferences;
    TesterMessages& _messages;
    // Kept until the game ends, also while the menu is closed.
    static inline bool _showsDialogs = true;
    static inline BannerPosition _banners = BannerPosition::Bottom;
};
