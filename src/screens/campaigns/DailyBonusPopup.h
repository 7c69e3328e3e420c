#pragma once

#include "engine/navigation/Controller.h"
#include "screens/campaigns/DailyBonus.h"

struct BonusSheet {
    Q_GADGET
    Q_PROPERTY(QString level MEMBER Level)
    Q_PROPERTY(QString friends MEMBER Friends)
    Q_PROPERTY(QString today MEMBER Today)
    Q_PROPERTY(QString tomorrow MEMBER Tomorrow)
    Q_PROPERTY(QString total MEMBER Total)
    Q_PROPERTY(int vip MEMBER Vip) // grade from 1 to 7; 0 while it is not known
    Q_PROPERTY(QString vipName MEMBER VipName)
    Q_PROPERTY(QString vipPercent MEMBER VipPercent)
    Q_PROPERTY(QString reward MEMBER Reward)
    Q_PROPERTY(QString videoReward MEMBER VideoReward) // empty without a video
    Q_PROPERTY(QString videoPercent MEMBER VideoPercent)
    Q_PROPERTY(int multiplier MEMBER Multiplier) // 0 without one

public:
    QString Level;
    QString Friends;
    QString Today;
    QString Tomorrow;
    QString Total;
    int Vip = 0;
    QString VipName;
    QString VipPercent;
    QString Reward;
    QString VideoReward;
    QString VideoPercent;
    int Multiplier = 0;

    bool operator==(const BonusSheet&) const = default;

    // `isMultiplied`: the player has bought a multiplier. The sum is shown without it.
    static BonusSheet Of(const DailyBonusResponse& bonus, const VipModel& vip, bool hasVideos, bool isMultiplied,
                         int32_t multiplier);
};

class DailyBonusView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(BonusSheet sheet MEMBER _sheet NOTIFY changed)

public:
    void Show(const BonusSheet& sheet);

Q_SIGNALS:
    void changed();
    void claimed();
    void videoPressed();
    void multiplierLanded();

private:
    BonusSheet _sheet;
};

class DailyBonusPopup : public Popup<DailyBonusView> {
public:
    DailyBonusPopup(Client& client, DailyBonus& bonus) : _client(client), _bonus(bonus) {}

    PanelName Panel() const override { return PanelName::DailyBonusView; }
    static PanelRow Row();

    int64_t Chips() const { return _chips; } // that were claimed; 0 if the player has left without them

private:
    void OnViewLoaded() override;
    void RefreshLocalizedItemsOnView() override { Fill(); }
    void Fill();
    Task<void> Claim(ClaimType type);
    Task<void> Watch();

    Client& _client;
    DailyBonus& _bonus;
    int64_t _chips = 0;
    bool _hasWatched = false; // a whole video, which is still to be rewarded
    bool _isClaiming = false;
    Undo _held; // keeps the shown balances until the chips fly
};
