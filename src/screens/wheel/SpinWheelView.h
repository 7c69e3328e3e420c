#pragma once

#include "engine/kit/RecordList.h"
#include "engine/kit/TicketOnlyLoseHandler.h"
#include "engine/panels/PanelView.h"

// The state of the whole screen, except for the steps and what moves.
struct SpinWheelScene {
    Q_GADGET
    Q_PROPERTY(QString look MEMBER Look)
    Q_PROPERTY(QStringList slices MEMBER Slices)
    Q_PROPERTY(bool hasLeague MEMBER HasLeague)
    Q_PROPERTY(bool isOver MEMBER IsOver)
    Q_PROPERTY(QString timeLeft MEMBER TimeLeft)
    Q_PROPERTY(QString hint MEMBER Hint)
    Q_PROPERTY(QString rank MEMBER Rank)
    Q_PROPERTY(QString rankName MEMBER RankName)
    Q_PROPERTY(QString emblem MEMBER Emblem)
    Q_PROPERTY(int place MEMBER Place)
    Q_PROPERTY(int rewardsEnd MEMBER RewardsEnd)
    Q_PROPERTY(int lastPlace MEMBER LastPlace)
    Q_PROPERTY(bool canClose MEMBER CanClose)
    Q_PROPERTY(bool hasTickets MEMBER HasTickets)
    Q_PROPERTY(bool canBuyTickets MEMBER CanBuyTickets)
    Q_PROPERTY(QString action MEMBER Action)
    Q_PROPERTY(QString actionText MEMBER ActionText)
    Q_PROPERTY(QString price MEMBER Price)
    Q_PROPERTY(bool canAct MEMBER CanAct)
    Q_PROPERTY(QString prize MEMBER Prize)
    Q_PROPERTY(bool isDimmed MEMBER IsDimmed)

public:
    Q_INVOKABLE QString art(const QString& part) const {
        return Look.isEmpty() ? "" : "events/wheel-" + Look + '-' + part;
    }

    QString Look; // "earth", "ice", "air", "fire" or "gold"; empty until it is known
    QStringList Slices;
    bool HasLeague = true; // that ranks the prizes and runs now
    bool IsOver = false;
    QString TimeLeft; // empty for the fortune teller's wheel
    QString Hint;     // below the sum: names the next step with a multiplier
    QString Rank;     // in the wheel's league; empty if the player is not in it
    QString RankName;
    QString Emblem;
    int Place = 0;
    int RewardsEnd = 0; // the last rank with a prize
    int LastPlace = 0;
    bool CanClose = false;
    bool HasTickets = false; // shows the ticket counter with its plus
    bool CanBuyTickets = false;
    QString Action; // "spin", "collect", "unlock", or empty when the event is over
    QString ActionText;
    QString Price;
    bool CanAct = false;
    QString Prize; // for the plate at the wheel's foot
    bool IsDimmed = false;
};

struct SpinWheelStepRow {
    QString Price;
    QString Standing; // "locked", "open" or "done"
    int32_t Multiplier = 0;

    FIELDS(Price, Standing, Multiplier)
};

// A wheel and its track. Its animations are tasks that can be awaited; their order is in the controller.
class SpinWheelView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(SpinWheelScene scene READ Scene NOTIFY sceneChanged)
    Q_PROPERTY(QAbstractItemModel* steps READ Steps CONSTANT)
    Q_PROPERTY(QString total MEMBER _total NOTIFY countChanged)
    Q_PROPERTY(TicketOnlyLoseHandler* tickets MEMBER _tickets REQUIRED)
    Q_PROPERTY(int multiplier MEMBER _multiplier NOTIFY countChanged) // counts up on a badge; 0 for none
    Q_PROPERTY(QString multiplied MEMBER _multiplied NOTIFY countChanged)
    Q_PROPERTY(int bonus MEMBER _bonus NOTIFY countChanged)   // flies to the first step
    Q_PROPERTY(double angle MEMBER _angle NOTIFY moved)       // of the disc, clockwise
    Q_PROPERTY(double presence MEMBER _presence NOTIFY moved) // of the wheel, while it comes and goes
    Q_PROPERTY(double cover MEMBER _cover NOTIFY moved)       // of the screen, during a change of wheels

public:
    const SpinWheelScene& Scene() const { return _scene; }
    QAbstractItemModel* Steps() { return &_steps; }

    template <class Edit> void Change(Edit edit) {
        edit(_scene);
        Q_EMIT sceneChanged();
    }
    void SetSteps(std::vector<SpinWheelStepRow> steps) { _steps.Set(std::move(steps)); }
    void SetTotal(int64_t total);
    TicketOnlyLoseHandler& Tickets() { return *_tickets; }
    void SetSilent() { _isSilent = true; } // closes without an animation, because the wheel will be back

    Task<void> Turn(size_t slice); // turns the disc until this slice is under the pointer
    Task<void> Multiply(int64_t amount, int32_t multiplier);
    Task<void> CountTotal(int64_t from, int64_t to);
    Task<void> CompleteStep(size_t step);
    Task<void> UnlockStep(size_t step); // an index behind the last step means the lock of the whole track
    Task<void> FlyBonus(int32_t bonus);
    Task<void> ChangeMultiplier(size_t step, int32_t multiplier);
    Task<void> Cover();
    Task<void> Uncover();

Q_SIGNALS:
    void spinPressed();
    void collectPressed();
    void unlockPressed();
    void ticketsPressed();
    void sceneChanged();
    void countChanged();
    void moved();
    void ticked();                // the pointer has passed a pin
    void prizeGrowing();          // the multiplied prize grows until its impact
    void collecting();            // coins rain
    void stepCompleted(int step); // starts the step's animation
    void stepUnlocked(int step);
    void stepGrown(int step);

private:
    Task<void> Appear() override;
    Task<void> Disappear() override;
    Task<void> TickAlong();
    Task<void> CountMultiplier(int32_t multiplier);
    Task<void> CountMultiplied(int64_t amount, int32_t multiplier);
    void SetStep(size_t step, const QString& state);
    void Move(double& value, double to);

    SpinWheelScene _scene;
    RecordList<SpinWheelStepRow> _steps;
    QString _total;
    TicketOnlyLoseHandler* _tickets = nullptr;
    int _multiplier = 0;
    QString _multiplied;
    int _bonus = 0;
    double _angle = 0;
    double _presence = 1;
    double _cover = 0;
    bool _isSilent = false;
};
