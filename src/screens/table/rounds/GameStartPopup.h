#pragma once

#include "engine/navigation/Controller.h"
#include "game/foundation/BuildInfo.h"
#include "game/messages/Rooms.h"
#include "game/messages/TableRecords.h"
#include "sdk/core/Countdown.h"

// A table that waits for its next game.
struct WaitingTable {
    GameData Data;
    const Room* CurrentRoom = nullptr; // none after a quick entry
    std::chrono::seconds Countdown{};
    std::chrono::seconds StartDuration{}; // of the countdown once the last player has come
    std::function<bool()> IsFull;

    bool IsWatchAndPlay() const { return CurrentRoom && CurrentRoom->IsWatchAndPlay; }
};

class GameStartView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString stake MEMBER _stake NOTIFY changed)
    Q_PROPERTY(QStringList settings MEMBER _settings NOTIFY changed)
    Q_PROPERTY(QString commission MEMBER _commission NOTIFY changed)
    Q_PROPERTY(QString seconds MEMBER _seconds NOTIFY changed) // empty unless they count
    Q_PROPERTY(QString status MEMBER _status NOTIFY changed)
    Q_PROPERTY(bool canLeave MEMBER _canLeave NOTIFY changed)
    Q_PROPERTY(bool canFill READ CanFill CONSTANT) // developers need not wait for players

public:
    void SetGameData(const WaitingTable& table);
    void SetStatus(const QString& seconds, const QString& status);
    void SetCanLeave(bool canLeave);
    bool CanFill() const { return BuildInfo::IsForDevelopment; }

Q_SIGNALS:
    void leavePressed();
    void fillPressed();
    void changed();

private:
    QString _stake;
    QStringList _settings;
    QString _commission;
    QString _seconds;
    QString _status;
    bool _canLeave = true;
};

// What is played here, and when. It goes when the game starts.
class GameStartPopup : public ControllerOf<GameStartView> {
public:
    explicit GameStartPopup(WaitingTable table) : _table(std::move(table)), _countdown(_table.Countdown) {}

    PanelName Panel() const override { return PanelName::GameStartPopupPanel; }
    static PanelRow Row();

    Event<> leavePressed;
    Event<> fillPressed;

private:
    void OnViewLoaded() override;
    void RefreshLocalizedItemsOnView() override { view->SetGameData(_table); }
    bool OnBack() override;
    void Update();
    Task<void> Leave();

    WaitingTable _table;
    Countdown _countdown;
    std::chrono::milliseconds _openedAt{};
    bool _wasFull = false;
    bool _canLeave = true;
    bool _isAskingToLeave = false;
};
