#pragma once

#include "engine/navigation/Controller.h"
#include "game/foundation/BuildInfo.h"
#include "game/messages/TableRecords.h"
#include "sdk/core/Countdown.h"

// What the player may bid for the first turn.
struct FirstTurnBids {
    std::vector<int32_t> Choices;                     // in tickets; 0 for none
    std::function<int64_t()> Tickets;                 // that the player has now
    std::function<Task<bool>(int32_t tickets)> Place; // false if it is refused
};

// A table that waits for its next game.
struct WaitingTable {
    GameData Data;
    int32_t CommissionRate = 0;  // of the stake, in percent
    bool IsWatchAndPlay = false; // nobody has a stake in it
    std::chrono::seconds Countdown{};
    std::chrono::seconds StartDuration{}; // of the countdown once the last player has come
    std::function<bool()> IsFull;
    std::optional<FirstTurnBids> Bids;
    const char* StartText = "game_starting"; // when the countdown has run out
    int64_t Code = 0;                        // of a table among friends
    int32_t Stage = 0;                       // of a tournament; its reward is the stake
};

class GameStartView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString stake MEMBER _stake NOTIFY changed)
    Q_PROPERTY(int stage MEMBER _stage NOTIFY changed)
    Q_PROPERTY(QStringList settings MEMBER _settings NOTIFY changed)
    Q_PROPERTY(QString commission MEMBER _commission NOTIFY changed)
    Q_PROPERTY(QString seconds MEMBER _seconds NOTIFY changed) // empty unless they count
    Q_PROPERTY(QString status MEMBER _status NOTIFY changed)
    Q_PROPERTY(QList<int> bids MEMBER _bids NOTIFY changed)
    Q_PROPERTY(int payableBids MEMBER _payableBids NOTIFY changed) // the first ones, with the tickets that he has
    Q_PROPERTY(int chosenBid MEMBER _chosenBid NOTIFY changed)     // -1 before
    Q_PROPERTY(QString code MEMBER _code NOTIFY changed)
    Q_PROPERTY(bool canLeave MEMBER _canLeave NOTIFY changed)
    Q_PROPERTY(bool canFill READ CanFill CONSTANT) // developers need not wait for players

public:
    void SetGameData(const WaitingTable& table);
    void SetTickets(int64_t tickets); // for which he may bid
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
};

// What is played here, and when. It goes when the game starts.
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
