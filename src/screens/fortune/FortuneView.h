#pragma once

#include "engine/kit/RecordList.h"
#include "engine/kit/TicketOnlyLoseHandler.h"
#include "engine/panels/PanelView.h"
#include "game/foundation/web/FortuneTellerRecords.h"

// All that QML shows beside cups and rewards.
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
    bool IsMeeting = false; // the first time, and nothing is there but she
    bool IsSettled = false; // he has come in, and so have rewards and buttons
    bool IsPlaying = false; // at the cups, else in her lobby
    bool IsBusy = false;    // nothing can be pressed
    bool CanLeave = false;  // the way back
    QString Mood = "calm";  // happy, worried
    QString Words;
    QString TimeLeft; // of her visit
    int Step = 1;
    QVariantList Multipliers; // of all steps
    QString RewardsTitle;
    QString RewardsNote;
    bool IsGranted = false; // the rewards are his
    QString GrandPrize;     // in words, in its great moment
    QString Action;         // greet, enter, collect, continue, retry, or nothing
    QString ActionText;
    QString ActionNote;
    QString Fee; // the picture of what it costs
    bool IsLocked = false;
    bool CanAct = true;
    QString Second; // skip, take, leave, or nothing
    QString SecondText;
    QString SecondFee;
    bool HasTickets = false; // the counter, with its plus
};

struct FortuneCupRow {
    QString Metal;
    QString Standing = "closed"; // closed, lifted, empty, joker or used
    QString Prize;               // of the art
    QString Amount;
    int32_t Multiplier = 0; // its badge; 0 for none
    bool IsChosen = false;  // what the others held is only shown
    bool CanPress = false;

    FIELDS(Metal, Standing, Prize, Amount, Multiplier, IsChosen, CanPress)
};

struct FortuneRewardRow {
    QString Prize; // none in a free place
    QString Amount;

    FIELDS(Prize, Amount)
};

// Her room: the lobby, and the table with the cups. What it plays comes to an end that can be awaited.
class FortuneView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(FortuneScene scene READ Scene NOTIFY sceneChanged)
    Q_PROPERTY(QAbstractItemModel* cups READ Cups CONSTANT)
    Q_PROPERTY(QAbstractItemModel* rewards READ Rewards CONSTANT)
    Q_PROPERTY(TicketOnlyLoseHandler* tickets MEMBER _tickets REQUIRED)
    Q_PROPERTY(bool areCupsThere MEMBER _areCupsThere NOTIFY cupsMoved)
    Q_PROPERTY(double fog MEMBER _fog NOTIFY moved)
    Q_PROPERTY(double keys MEMBER _keys NOTIFY moved) // how far the key cards are in sight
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

    void CloseCups(int fakeOkey); // -1 if none has shown it
    void LetPress(bool canPress); // but not the one that is out of play
    void UseUp(int cup);          // the fake okey has been paid for
    Task<void> ShowCups(bool areThere);
    Task<void> ShowFakeOkey(int cup);
    // What the cup holds, what flew to the collected things, and what the others held.
    Task<void> ShowReward(int cup, FortuneTellerSelectCupResultModel result);
    Task<void> LiftFog();
    Task<void> ShowKeys(bool areShown);
    Task<void> FlyReward(FortuneTellerRewardModel reward, QPointF place); // a key knows its own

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
    void won(int cup, int place, const QString& prize, const QString& amount); // it flies from the cup
    void collected(int place, const QString& prize, const QString& amount, QPointF goal);

private:
    template <class Edit> void EditCup(int cup, Edit edit);
    template <class Edit> void EditCups(Edit edit);
    Task<void> ShowMissed(FortuneTellerRewards rewards);
    int PlaceOf(FortuneTellerRewardType type) const; // the next free one for a new kind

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
