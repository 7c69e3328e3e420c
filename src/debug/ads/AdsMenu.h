#pragma once

#include "debug/ads/AdTest.h"
#include "debug/ads/TesterMessages.h"
#include "debug/console/ConsoleView.h"
#include "sdk/core/json/JsonValue.h"

// What the ads menu needs.
struct AdsGround {
    MoskManager& ads;
    Panels& panels;
    AdsPlatform& platform;
};

// A tree of ad slots. At its leaves testers make, load and show ads of each kind; beside it are settings and the SDK's
// own data. It exists only while it is open.
class AdsMenu {
public:
    explicit AdsMenu(const AdsGround& ground);

    Event<> closed;

    // For the test of a slot.
    MoskManager& Ads() const { return _ground.ads; }
    TesterMessages& Messages() { return _messages; }
    const AdsOptionsPage& Options() const { return _options; }
    AdsScreen Screen() const { return _ground.platform.screen(); }
    QRect IconPlace() const; // in pixels
    void ShowImpression() { Toggle(Side::Impression); }
    void Refresh(); // call it when the content of the page has changed

private:
    enum class Side { Settings, Privacy, Networks, Impression, Form }; // pages beside the tree

    void Toggle(Side side);
    void Back();
    void Enter(const QString& name);
    void OpenTest(const QString& key, const QString& slots);
    void PauseOrResume();

    const JsonObject* Node() const;
    DebugPage Page();
    DebugPage List();
    DebugPage Form();
    DebugPage Privacy();
    DebugPage Networks() const;
    DebugPage Impression() const;
    void LoadCustomSlots();
    void AddCustomSlot();
    Task<void> ShowConsentSettings();

    AdsGround _ground;
    TesterMessages _messages;
    AdsOptionsPage _options;
    JsonObject _tree;
    QStringList _path{"ad_slots"};
    std::vector<std::pair<QString, QString>> _customSlots; // name, and key of the kind
    std::vector<Side> _sides;                              // open pages; the last one is in front
    std::unique_ptr<AdTest> _test;
    bool _isAtBanner = false; // the test is one of a banner or an icon
    QString _newType = "RWD";
    QString _newName;
    Undo _resting; // keeps the game's own ads out of the way
    std::shared_ptr<ConsoleView> _view;
    QSize _screen;
    Timer _turning;
    std::optional<Lifetime::Tie> _ending;

public:
    Lifetime lifetime;
};
