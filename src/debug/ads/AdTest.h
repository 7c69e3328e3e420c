#pragma once

#include "debug/ads/AdsOptionsPage.h"
#include "sdk/ads/MoskManager.h"
#include "sdk/core/Undo.h"

class AdsMenu;

// What the kinds of tests differ in; see the table in AdTest.cpp.
struct AdTestKind;

// Makes, loads, shows and throws away the ads of one or several slots, and shows all their events.
class AdTest {
public:
    // Keys: "BAN", "PRE", "I12", "RWD", "RMD" for several rewarded ads, "DAP" and "CC". nullptr for any other key.
    static std::unique_ptr<AdTest> Of(const QString& key, const QString& slots, AdsMenu& menu);
    ~AdTest();

    std::vector<DebugRow> Rows();
    void Turn(); // the screen's shape has changed

private:
    struct Slot {
        QString Name;
        QString Buttons = "1000"; // a digit for each button: 1 if it can be pressed
        QString State;            // "Loaded" or "Failed"
    };

    AdTest(const AdTestKind& kind, const QString& slots, AdsMenu& menu);

    QString Surface() const;
    void Press(size_t slot, const QString& button);
    void Create(const Slot& slot);
    void CreateBanner(const QString& slot);
    void Show(const Slot& slot);
    void Dispose(Slot& slot);
    void AddBannerRows(std::vector<DebugRow>& rows);
    void AddContentRows(std::vector<DebugRow>& rows);
    void AddIconRows(std::vector<DebugRow>& rows);

    void OnEvent(const AdEvent& event);
    void ShowMessage(const AdEvent& event);
    void Prompt(const QString& slot); // reports that the ad was offered
    void OnCredit(const AdCredit& credit, const AdCreditReward& reward);
    Task<void> ShowIcon(BrandedHudIcon icon);

    const AdTestKind& _kind;
    const QString _name; // the slot, or several with commas between them
    AdsMenu& _menu;
    MoskManager& _ads;
    const bool _areSeveral;
    std::vector<Slot> _slots;
    QString _reward = "None";
    BrandedHudIcon _icon;
    QString _iconPicture;
    AdSize _size;
    QString _x;
    QString _y;
    std::vector<AdContent> _contents;
    bool _hasContents = false;
    std::optional<AdContent> _content; // the one whose details are shown
    QString _address;

public:
    Lifetime lifetime;
};
