#pragma once

#include "engine/panels/PanelView.h"
#include "engine/panels/Panels.h"
#include "game/connection/GameService.h"
#include "game/messages/TableRecords.h"
#include "sdk/core/Single.h"
#include "sdk/core/Timer.h"

#include <deque>

// What a message means to the player; each kind has its colour and its sign.
NAMED_ENUM(InfoKind, News, Good, Reward, Trouble)

class InfoBarView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString text MEMBER _text NOTIFY changed)
    Q_PROPERTY(int kind READ Kind NOTIFY changed)
    Q_PROPERTY(QString game READ Game NOTIFY changed) // the kind of the game that is played
    Q_PROPERTY(bool isShown MEMBER _isShown NOTIFY changed)
    Q_PROPERTY(QPointF place MEMBER _place NOTIFY changed) // the middle of its upper edge

public:
    void Show(const QString& text, InfoKind kind, ServerGameType game);
    void MoveTo(QPointF place);
    void Hide();
    int Kind() const { return static_cast<int>(_kind); }
    QString Game() const { return NameOf(_game); }

Q_SIGNALS:
    void changed();

private:
    QString _text;
    InfoKind _kind = InfoKind::News;
    ServerGameType _game = ServerGameType::Default;
    bool _isShown = false;
    QPointF _place = UsualMessagePlace;
};

// Short messages at the top edge, one after another. A text that is on the bar or waits for it is not queued again.
class InfoBar : public Single<InfoBar> {
public:
    explicit InfoBar(Panels& panels) : _panels(panels) {}

    void FollowTables(GameService& game); // the bar takes the colour of the game that is played

    void TriggerMessage(const QString& text, InfoKind kind = InfoKind::News);
    void TriggerPersistentMessage(const QString& text); // until it is hidden
    void HidePersistentMessage();
    void ForgetNews(); // when they would come too late; troubles and rewards are still told

    bool IsShown() const { return _shown.has_value(); }
    Event<bool> shownChanged; // so that what else stands at the top edge can give way

    static PanelRow Row();

private:
    struct Message {
        QString text;
        InfoKind kind;
        bool isPersistent;
    };

    void Queue(Message message);
    void ShowNext();
    void HideShown();

    Panels& _panels;
    std::shared_ptr<PanelView> _panel;
    std::deque<Message> _waiting;
    std::optional<Message> _shown;
    ServerGameType _game = ServerGameType::Default;
    Timer _timer;

public:
    Lifetime lifetime;
};
