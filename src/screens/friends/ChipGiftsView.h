#pragma once

#include "engine/kit/RecordList.h"
#include "engine/panels/PanelView.h"

struct ChipGiftRow {
    QString UserId;
    QString Name;
    QString Gift; // "collect" or "send"; empty until the service has answered
    bool MayGive = false;
    bool IsGiven = false;

    const QString& Key() const { return UserId; }
    bool operator==(const ChipGiftRow&) const = default;

    FIELDS(UserId, Name, Gift, MayGive, IsGiven)
};

struct VipModel;

// The daily gifts of all friends: all at once on the left, one by one on the right.
class ChipGiftsView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* friends READ Friends CONSTANT)
    Q_PROPERTY(double giftChips MEMBER _giftChips NOTIFY changed)
    Q_PROPERTY(bool hasGifts MEMBER _hasGifts NOTIFY changed) // to collect or to send; true while it is unknown
    Q_PROPERTY(int vipGrade MEMBER _vipGrade NOTIFY changed)  // from 1; 0 while it is unknown
    Q_PROPERTY(QString vipName MEMBER _vipName NOTIFY changed)
    Q_PROPERTY(QString vipText MEMBER _vipText NOTIFY changed)
    Q_PROPERTY(QString vipBonus MEMBER _vipBonus NOTIFY changed)

public:
    QAbstractItemModel* Friends() { return &_friends; }
    void Show(std::vector<ChipGiftRow> friends, int64_t giftChips, bool hasGifts);
    void ShowVip(const VipModel& model);

Q_SIGNALS:
    void changed();
    void collectPressed(const QString& userId);
    void sendPressed(const QString& userId);
    void allPressed();

private:
    RecordList<ChipGiftRow> _friends;
    double _giftChips = 0;
    bool _hasGifts = false;
    int _vipGrade = 0;
    QString _vipName;
    QString _vipText;
    QString _vipBonus;
};
