#pragma once

#include "engine/kit/RecordList.h"
#include "engine/navigation/Controller.h"
#include "game/messages/FriendMessages.h"

struct InvitedBy {
    QString Name;
    QString Chips;
    QString UserId;

    FIELDS(Name, Chips, UserId)
};

class InvitationView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* players READ Players CONSTANT)
    Q_PROPERTY(QString stake MEMBER _stake NOTIFY changed)
    Q_PROPERTY(QStringList settings MEMBER _settings NOTIFY changed)

public:
    QAbstractItemModel* Players() { return &_players; }
    void PopulateView(const InvitationIncomingResponse& invitation);

Q_SIGNALS:
    void answered(bool isAccepted);
    void changed();

private:
    RecordList<InvitedBy> _players;
    QString _stake;
    QStringList _settings;
};

// Another player invites this one to a table. Without an answer the popup closes after a while.
class InvitationPopup : public Popup<InvitationView> {
public:
    explicit InvitationPopup(InvitationIncomingResponse invitation) : _invitation(std::move(invitation)) {}

    PanelName Panel() const override { return PanelName::InvitationComingPanel; }
    Task<bool> IsAccepted() const { return _answer.GetTask(); } // ends when the popup has closed
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void OnClosed() override { _answer.Set(_isAccepted); }
    void RefreshLocalizedItemsOnView() override { view->PopulateView(_invitation); }

    InvitationIncomingResponse _invitation;
    bool _isAccepted = false;
    Timer _timeOut;
    TaskSource<bool> _answer;
};
