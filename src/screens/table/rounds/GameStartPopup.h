#pragma once

#include "engine/navigation/Controller.h"
#include "game/foundation/BuildInfo.h"
#include "game/messages/TableRecords.h"
#include "sdk/core/Countdown.h"

// The bids for the first turn.
struct FirstTurnBids {
    std::vector<int32_t> Choices;                     // numbers of tickets; 0 for no bid
    std::function<int64_t()> Tickets;                 // that the player has now
    std::function<Task<bool>(int32_t tickets)> Place; // false if it is refused
};

// A table that waits for its next game to start.
struct WaitingTable {
    GameData Data;
    int32_t CommissionRate = 0;  // of the stake, in percent
    bool IsWatchAndPlay = false; // a game that nobody pays for
    std::chrono::seconds Countdown{};
    std::chrono::seconds StartDuration{}; // of a new countdown, when the last player sits down
    std::function<bool()> IsFull;
    std::optional<FirstTurnBids> Bids;
    const char* StartText = "game_starting"; // key of the text after the countdown
    int64_t Code = 0;                        // of a table among friends
    int32_t Stage = 0;                       // of a tournament, or 0; its reward is shown as the stake
    bool IsWatching = false;                 // the player has no seat
};

class GameStartView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString stake MEMBER _stake NOTIFY changed)
    Q_PROPERTY(int stage MEMBER _stage NOTIFY changed)
    Q_PROPERTY(QStringList settings MEMBER _settings NOTIFY changed)
    Q_PROPERTY(QString commission MEMBER _commission NOTIFY changed)
    Q_PROPERTY(QString seconds MEMBER _seconds NOTIFY changed) // of the countdown; empty if none is running
    Q_PROPERTY(QString status MEMBER _status NOTIFY changed)
    Q_PROPERTY(QList<int> bids MEMBER _bids NOTIFY changed)
    Q_PROPERTY(int payableBids MEMBER _payableBids NOTIFY changed) // how many of the bids the player can pay
    Q_PROPERTY(int chosenBid MEMBER _chosenBid NOTIFY changed)     // index of the bid; -1 until one is chosen
    Q_PROPERTY(QString code MEMBER _code NOTIFY changed)
    Q_PROPERTY(bool canLeave MEMBER _canLeave NOTIFY changed)
    Q_PROPERTY(bool isWatching MEMBER _isWatching NOTIFY changed)
    Q_PROPERTY(bool canFill READ CanFill CONSTANT) // for developers: fills the free seats with computer players

public:
    void SetGameData(const WaitingTable& table);
    void SetTickets(int64_t tickets); // that the player has for bids
    void SetStatus(const QString& seconds, const QString& status);
    void SetCanLeave(bool canLeave);
    void SetChosenBid(int choice);
    bool CanFill() const { return BuildInfo::IsForDevelopment; }

Q_SIGNALS:
    void leavePressed();
    void fillPressed();
    void sharePressed();
    void bidChosen(int choice);
    void changed();

private:
    QString _stake;
    int _stage = 0;
    QStringList _settings;
    QString _commission;
    QString _seconds;
    QString _status;
    QList<int> _bids;
    int _payableBids = 0;
    int _chosenBid = -1;
    QString _code;
    bool _canLeave = true;
    bool _isWatching = false;
};

// What is played at this table, and when it starts. Closes at the start of the game.
class GameStartPopup : public ControllerOf<GameStartView> {
public:
    explicit GameStartPopup(WaitingTable table) : _table(std::move(table)), _countdown(_table.Countdown) {}

    PanelName Panel() const override {
        return _table.Stage > 0 ? PanelName::TournamentGameStartView
               : _table.Bids    ? PanelName::RiskyGameStartView
                                : PanelName::GameStartPopupPanel;
    }
    static PanelRow Row();
    static PanelRow RowWithBids();
    static PanelRow RowOfTournament();

    Event<> leavePressed;
    Event<> fillPressed;
    Event<> sharePressed;

private:
    void OnViewLoaded() override;
    void RefreshLocalizedItemsOnView() override { view->SetGameData(_table); }
    bool OnBack() override;
    void Update();
    Task<void> Leave();
    Task<void> Bid(int choice);

    WaitingTable _table;
    Countdown _countdown;
    std::chrono::milliseconds _openedAt{};
    bool _wasFull = false;
    bool _canLeave = true;
    bool _isAskingToLeave = false;
};
