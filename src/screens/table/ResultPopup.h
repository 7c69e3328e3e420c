#pragma once

#include "engine/kit/RecordList.h"
#include "engine/navigation/Controller.h"
#include "game/table/GameResultData.h"
#include "sdk/core/Event.h"

struct ResultRow {
    QString Name;
    QString Portrait;
    int32_t Score = 0;
    QString WonChips;
    bool IsWinner = false;
    bool IsOwn = false;

    FIELDS(Name, Portrait, Score, WonChips, IsWinner, IsOwn)
};

class ResultView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* rows READ Rows CONSTANT)
    Q_PROPERTY(QString title MEMBER _title NOTIFY changed)

public:
    QAbstractItemModel* Rows() { return &_rows; }
    void Show(const GameResultData& result, const QString& userId);

    Event<> leavePressed;
    Event<> stayPressed;
    Q_INVOKABLE void leave() { leavePressed.Raise(); }
    Q_INVOKABLE void stay() { stayPressed.Raise(); }

Q_SIGNALS:
    void changed();

private:
    RecordList<ResultRow> _rows;
    QString _title;
};

// How the game ended. It goes by itself when the next one begins.
class ResultPopup : public ControllerOf<ResultView> {
public:
    ResultPopup(GameResultData result, QString userId) : _result(std::move(result)), _userId(std::move(userId)) {}

    PanelName Panel() const override { return PanelName::GameResultPopupPanel; }
    static PanelRow Row();

    Event<> leavePressed;

private:
    void OnViewLoaded() override;

    GameResultData _result;
    QString _userId;
};
