/*
 * Declares the store of the testers' pages together with the state that their rows edit and read.
 * It outlives the open console, so chosen values are still there when testers come back.
 */
#pragma once

#include "debug/ads/AdsMenu.h"
#include "debug/console/DebugPage.h"
#include "debug/console/ExpressStatistics.h"
#include "debug/console/PanelWalk.h"
#include "engine/sound/SoundType.h"
#include "game/events/LeagueModels.h"
#include "game/foundation/DeepLink.h"
#include "sdk/core/Undo.h"

class ConnectivityService;

// What the console's pages need.
struct ConsoleGround {
    // The struct holds references, so copying it copies no service; each of them must outlive the
    // pages.
    Client& client;
    Panels& panels;
    Texts& texts;
    ConnectivityService& connectivity;
    const ServerSettings& servers;
};

// Pages with which testers bring the game into any state. To add a page, add its name and its rows.
class ConsolePages {
public:
    explicit ConsolePages(const ConsoleGround& ground);

    static PanelRow StudyRow();

    // The index in this list is the page number that Console uses.
    const std::vector<DebugPage>& All() const { return _pages; }

    Event<> closing; // the console should close, because it would be in the way

private:
    DebugPage Connection();
    DebugPage Links();
    DebugPage ExpressEvent();
    DebugPage Feedback();
    DebugPage Haptic();
    DebugPage Hud();
    DebugPage Interstitial();
    DebugPage Rewarded();
    DebugPage AdsPage();
    void OpenAdsMenu();
    DebugPage Audio();
    DebugPage Leagues();
    DebugPage QaTest();
    DebugPage Maintenance();
    DebugPage VoiceChat();
    DebugPage Study();

    Task<void> OpenFeedbackPopup();
    QString Link() const;
    Task<void> SendFeedback(bool isAnonymous);
    Task<void> TryBalance(CurrencyType type, int64_t before, int64_t after, QString name);
    void ClearInterstitialPrefs();
    void ClearAdFreePref();
    Task<void> ShowInterstitial();
    Task<void> ShowRewarded();
    void OpenExpressLeague();

    ConsoleGround _ground;
    Client& _client;
    ExpressStatistics _statistics;
    PanelWalk _walk;
    std::shared_ptr<PanelView> _study;
    std::shared_ptr<AdsMenu> _ads; // set while it is open

    DeepLinkType _linkType = DeepLinkType::None;
    int32_t _socialPassword = 0;
    // Starts as the token from the server settings; testers can overwrite it for the next link.
    QString _promoToken;
    int32_t _promoEventId = 1401;
    HapticPresetType _haptic = HapticPresetType::LightImpact;
    int32_t _balanceTests = 0;
    int32_t _leagueEventId = 0;
    ELeagueEvent _leagueEventType = ELeagueEvent::SPIN_WHEEL;
    Undo _muted;
    bool _isFeedbackOpen = false;
    bool _tellsOfFeedback = false;

    // Must stay below the fields above, because members are initialized in the order of
    // declaration and the builders bind rows to those fields.
    std::vector<DebugPage> _pages;

public:
    // Declared last and so destroyed first, which ends the subscriptions before the fields that
    // their handlers use are gone.
    Lifetime lifetime;
};
