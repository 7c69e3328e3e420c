#pragma once

#include "engine/kit/RecordList.h"
#include "engine/panels/PanelView.h"

NAMED_ENUM(SettingsSwitch, Sound, Music, Vibration, Chat, FriendRequests, Invitations)
NAMED_ENUM(QuickGameChoice, Rounds, Team, Help, Limit)
NAMED_ENUM(SettingsWay, Contact, Notifications, Terms, Privacy, DataSharing, AdChoices, DataRequest)

// A button of the settings that leads elsewhere.
struct SettingsWayRow {
    SettingsWay Way{};
    QString Text;
    QString Symbol; // a name in Symbols
    bool IsNew = false;

    FIELDS(Way, Text, Symbol, IsNew)
};

class SettingsView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantList switches MEMBER _switches NOTIFY changed)   // in the order of `SettingsSwitch`
    Q_PROPERTY(QVariantList quickGame MEMBER _quickGame NOTIFY changed) // places, in the order of `QuickGameChoice`
    Q_PROPERTY(QStringList rounds MEMBER _rounds NOTIFY changed)
    Q_PROPERTY(QStringList languages MEMBER _languages NOTIFY changed)
    Q_PROPERTY(int language MEMBER _language NOTIFY changed)
    Q_PROPERTY(QAbstractItemModel* ways READ Ways CONSTANT)
    Q_PROPERTY(bool canLogOut MEMBER _canLogOut NOTIFY changed)
    Q_PROPERTY(QString version MEMBER _version NOTIFY changed)

public:
    QAbstractItemModel* Ways() { return &_ways; }
    void SetSwitches(const std::array<bool, 6>& switches);
    void SetQuickGame(const std::array<int, 4>& chosen, const QStringList& rounds);
    void SetLanguage(const QStringList& languages, int chosen);
    void SetWays(std::vector<SettingsWayRow> ways) { _ways.Set(std::move(ways)); }
    void SetAccount(const QString& xid, bool canLogOut); // also shows the game's version

Q_SIGNALS:
    void switched(int which, bool isOn);
    void quickGameChosen(int which, int index);
    void languageChosen(int index);
    void wayPressed(int way);
    void logoutPressed();
    void deletePressed();
    void donePressed(); // the button "back"
    void changed();

private:
    QVariantList _switches;
    QVariantList _quickGame;
    QStringList _rounds;
    QStringList _languages;
    int _language = 0;
    RecordList<SettingsWayRow> _ways;
    bool _canLogOut = false;
    QString _version;
};
