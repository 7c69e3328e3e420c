#pragma once

#include "engine/navigation/Controller.h"
#include "game/player/CurrentUser.h"
#include "game/player/VipService.h"

class LevelUpView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString message MEMBER _message NOTIFY changed)
    Q_PROPERTY(int startLevel MEMBER _startLevel NOTIFY changed)
    Q_PROPERTY(int endLevel MEMBER _endLevel NOTIFY changed)
    Q_PROPERTY(QString reward MEMBER _reward NOTIFY changed)
    Q_PROPERTY(int vipGrade MEMBER _vipGrade NOTIFY changed) // from 1; 0 if it is unknown
    Q_PROPERTY(QString vipGradeText MEMBER _vipGradeText NOTIFY changed)
    Q_PROPERTY(QString vipBonus MEMBER _vipBonus NOTIFY changed)

public:
    void Show(const QString& userName, const LevelUp& levelUp, const VipModel& vipModel);

Q_SIGNALS:
    void collectPressed();
    void changed();

private:
    QString _message;
    int _startLevel = 0;
    int _endLevel = 0;
    QString _reward;
    int _vipGrade = 0;
    QString _vipGradeText;
    QString _vipBonus;
};

// A new level, and the chips that come with it: the more, the higher the player's VIP grade.
class LevelUpPopup : public Popup<LevelUpView> {
public:
    LevelUpPopup(QString userName, const LevelUp& levelUp, VipModel vipModel)
        : _userName(std::move(userName)),
          _levelUp(levelUp),
          _vipModel(std::move(vipModel)) {}

    PanelName Panel() const override { return PanelName::LevelUpAnimationView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;

    QString _userName;
    LevelUp _levelUp;
    VipModel _vipModel;
};
