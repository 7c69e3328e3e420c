#pragma once

#include "debug/console/DebugPage.h"
#include "sdk/ads/MoskManager.h"

class Preferences;
class TesterMessages;

// How testers want the ads SDK. It is kept on the device; most of it counts from the next demonstration on, and the
// game's own ads never ask for it.
class AdsOptionsPage {
public:
    AdsOptionsPage(MoskManager& ads, Preferences& preferences, TesterMessages& messages)
        : _ads(ads),
          _preferences(preferences),
          _messages(messages) {}

    DebugPage Page(); // from the first time on, dialogs may be toasts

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
    // For the whole run, however often the menu is opened.
    static inline bool _showsDialogs = true;
    static inline BannerPosition _banners = BannerPosition::Bottom;
};
