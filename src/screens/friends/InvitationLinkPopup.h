#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"

class InvitationLinkView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString message MEMBER _message NOTIFY changed)

public:
    void Show(int64_t chips);

Q_SIGNALS:
    void changed();
    void invitePressed();

private:
    QString _message;
};

// Asks the player to invite friends. A player who closes it is shown the gifts of the present friends.
class InvitationLinkPopup : public Popup<InvitationLinkView> {
public:
    explicit InvitationLinkPopup(Client& client) : _client(client) {}

    PanelName Panel() const override { return PanelName::InviteByLinkPopupView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void RefreshLocalizedItemsOnView() override;
    bool OnBack() override;

    Client& _client;
};
