#pragma once

#include "debug/ads/AdsOptionsPage.h"
#include "sdk/ads/MoskManager.h"
#include "sdk/core/Undo.h"

class AdsMenu;

// What tells the kinds of tests apart; see the table in AdTest.cpp.
struct AdTestKind;

// Makes, loads, shows and throws away the ads of one slot, or of several, and tells all that becomes of them.
class AdTest {
public:
    // "BAN", "PRE", "I12", "RWD", "RMD" for several rewarded ones, "DAP" or "CC". Nothing for any other key.
    static std::unique_ptr<AdTest> Of(const QString& key, const QString& slots, AdsMenu& menu);
    ~AdTest();

    std::vector<DebugRow> Rows();
    void Turn(); // the screen has another shape

private:
    struct Slot {
        QString Name;
        QString Buttons = "1000"; // which can be pressed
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
    void Prompt(const QString& slot); // to watch it
    void OnCredit(const AdCredit& credit, const AdCreditReward& reward);
    Task<void> ShowIcon(BrandedHudIcon icon);

    const AdTestKind& _kind;
    const QString _name; // all that was chosen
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
    std::optional<AdContent> _content; // that is looked at
    QString _address;

public:
    Lifetime lifetime;
};
