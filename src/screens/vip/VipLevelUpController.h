#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "screens/doors/VipLevelUpVisit.h"
#include "screens/vip/VipGrades.h"

class VipLevelUpView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(int number MEMBER _number NOTIFY changed) // of the new grade, from 1
    Q_PROPERTY(QString title MEMBER _title NOTIFY changed)
    Q_PROPERTY(QStringList advantages MEMBER _advantages NOTIFY changed)
    Q_PROPERTY(bool hasSupport MEMBER _hasSupport NOTIFY changed)
    Q_PROPERTY(QPointF goal MEMBER _goal NOTIFY changed)          // of the badge
    Q_PROPERTY(double flight MEMBER _flight NOTIFY flightChanged) // 0 to 1

public:
    void Show(const VipGradeRow& grade, QPointF goal);
    Task<void> FlyBadge(); // ends when the badge has arrived

Q_SIGNALS:
    void changed();
    void flightChanged();

private:
    int _number = 1;
    QString _title;
    QStringList _advantages;
    bool _hasSupport = false;
    QPointF _goal;
    double _flight = 0;
};

// Celebrates a new grade. When the player goes on, the badge flies to its place in the HUD.
class VipLevelUpController : public Popup<VipLevelUpView> {
public:
    VipLevelUpController(Client& client, VipLevelUpVisit visit) : _client(client), _visit(std::move(visit)) {}

    PanelName Panel() const override { return PanelName::VipLevelUpView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void OnClosed() override { _client.vip.OnLevelUpAnimationFinished.Raise(); }
    bool OnBack() override;
    void ShowGrade();
    Task<void> Leave();

    Client& _client;
    VipLevelUpVisit _visit;
    bool _isLeaving = false;
};
