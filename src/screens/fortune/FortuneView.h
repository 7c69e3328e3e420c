#pragma once

#include "engine/kit/RecordList.h"
#include "engine/kit/TicketOnlyLoseHandler.h"
#include "engine/panels/PanelView.h"
#include "game/foundation/web/FortuneTellerRecords.h"

// The state of the whole screen, except for cups and rewards.
struct FortuneScene {
    Q_GADGET
    Q_PROPERTY(bool isMeeting MEMBER IsMeeting)
    Q_PROPERTY(bool isSettled MEMBER IsSettled)
    Q_PROPERTY(bool isPlaying MEMBER IsPlaying)
    Q_PROPERTY(bool isBusy MEMBER IsBusy)
    Q_PROPERTY(bool canLeave MEMBER CanLeave)
    Q_PROPERTY(QString mood MEMBER Mood)
    Q_PROPERTY(QString words MEMBER Words)
    Q_PROPERTY(QString timeLeft MEMBER TimeLeft)
    Q_PROPERTY(int step MEMBER Step)
    Q_PROPERTY(QVariantList multipliers MEMBER Multipliers)
    Q_PROPERTY(QString rewardsTitle MEMBER RewardsTitle)
    Q_PROPERTY(QString rewardsNote MEMBER RewardsNote)
    Q_PROPERTY(bool isGranted MEMBER IsGranted)
    Q_PROPERTY(QString grandPrize MEMBER GrandPrize)
    Q_PROPERTY(QString action MEMBER Action)
    Q_PROPERTY(QString actionText MEMBER ActionText)
    Q_PROPERTY(QString actionNote MEMBER ActionNote)
    Q_PROPERTY(QString fee MEMBER Fee)
    Q_PROPERTY(bool isLocked MEMBER IsLocked)
    Q_PROPERTY(bool canAct MEMBER CanAct)
    Q_PROPERTY(QString second MEMBER Second)
    Q_PROPERTY(QString secondText MEMBER SecondText)
    Q_PROPERTY(QString secondFee MEMBER SecondFee)
    Q_PROPERTY(bool hasTickets MEMBER HasTickets)

public:
    bool IsMeeting = false; // first visit: only the fortune teller is there
    bool IsSettled = false; // rewards and buttons have come in
    bool IsPlaying = false; // at the cups, not in the lobby
    bool IsBusy = false;    // nothing can be pressed
    bool CanLeave = false;  // with the back button
    QString Mood = "calm";  // or "happy", "worried"
    QString Words;
    QString TimeLeft; // until the event ends
    int Step = 1;
    QVariantList Multipliers; // for each step
    QString RewardsTitle;
    QString RewardsNote;
    bool IsGranted = false; // the game is won: the rewards belong to the player
    QString GrandPrize;     // written out, for the great moment after the last cup
    QString Action;         // greet, enter, collect, continue, retry, or nothing
    QString ActionText;
    QString ActionNote;
    QString Fee; // picture of the price's currency
    bool IsLocked = false;
    bool CanAct = true;
    QString Second; // skip, take, leave, or nothing
    QString SecondText;
    QString SecondFee;
    bool HasTickets = false; // shows the ticket counter with its plus
};

struct FortuneCupRow {
    QString Metal;
    QString Standing = "closed"; // closed, lifted, empty, joker or used
    QString Prize;               // name of its picture
    QString Amount;
    int32_t Multiplier = 0; // on a badge; 0 for none
    bool IsChosen = false;  // false for the others, whose content is only shown
    bool CanPress = false;

    FIELDS(Metal, Standing, Prize, Amount, Multiplier, IsChosen, CanPress)
};

struct FortuneRewardRow {
    QString Prize; // empty for a free place
    QString Amount;

    FIELDS(Prize, Amount)
};

// The fortune teller's room: the lobby, and the table with the cups. Its animations are tasks that can be awaited.
class FortuneView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(FortuneScene scene READ Scene NOTIFY sceneChanged)
    Q_PROPERTY(QAbstractItemModel* cups READ Cups CONSTANT)
    Q_PROPERTY(QAbstractItemModel* rewards READ Rewards CONSTANT)
    Q_PROPERTY(TicketOnlyLoseHandler* tickets MEMBER _tickets REQUIRED)
    Q_PROPERTY(bool areCupsThere MEMBER _areCupsThere NOTIFY cupsMoved)
    Q_PROPERTY(double fog MEMBER _fog NOTIFY moved)
    Q_PROPERTY(double keys MEMBER _keys NOTIFY moved) // how far the key cards have slid into sight, 0 to 1
    Q_PROPERTY(QString goldKeys MEMBER _goldKeys NOTIFY keysChanged)
    Q_PROPERTY(QString silverKeys MEMBER _silverKeys NOTIFY keysChanged)

public:
    const FortuneScene& Scene() const { return _scene; }
    QAbstractItemModel* Cups() { return &_cups; }
    QAbstractItemModel* Rewards() { return &_rewards; }
    const std::vector<FortuneCupRow>& CupRows() const { return _cups.Rows(); }

    template <class Edit> void Change(Edit edit) {
        edit(_scene);
        Q_EMIT sceneChanged();
    }
    TicketOnlyLoseHandler& Tickets() { return *_tickets; }
    void SetRewards(const FortuneTellerDetailsModel& details);
    void SetKeys(const QString& gold, const QString& silver);

    void CloseCups(int fakeOkey); // `fakeOkey`: the cup that has shown it, or -1
    void LetPress(bool canPress); // except for the cup that is out of play
    void UseUp(int cup);          // a retry was paid: this cup is out of play
    Task<void> ShowCups(bool areThere);
    Task<void> ShowFakeOkey(int cup);
    // Shows the cup's content, which flies to the collected rewards, and then what the other cups held.
    Task<void> ShowReward(int cup, FortuneTellerSelectCupResultModel result);
    Task<void> LiftFog();
    Task<void> ShowKeys(bool areShown);
    Task<void> FlyReward(FortuneTellerRewardModel reward, QPointF place); // keys fly to their own card, not to `place`

    static QString ArtOf(FortuneTellerRewardType type);

Q_SIGNALS:
    void cupPressed(int cup);
    void actionPressed();
    void secondPressed();
    void ticketsPressed();
    void rulesPressed();
    void sceneChanged();
    void keysChanged();
    void moved();
    void cupsMoved();
    void won(int cup, int place, const QString& prize, const QString& amount); // the reward flies from cup to place
    void collected(int place, const QString& prize, const QString& amount, QPointF goal);

private:
    template <class Edit> void EditCup(int cup, Edit edit);
    template <class Edit> void EditCups(Edit edit);
    Task<void> ShowMissed(FortuneTellerRewards rewards);
    int PlaceOf(FortuneTellerRewardType type) const; // the next free place for a new kind

    FortuneScene _scene;
    RecordList<FortuneCupRow> _cups;
    RecordList<FortuneRewardRow> _rewards;
    TicketOnlyLoseHandler* _tickets = nullptr;
    bool _areCupsThere = false;
    double _fog = 0;
    double _keys = 0;
    QString _goldKeys;
    QString _silverKeys;
};
