#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"

class LegalView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString title MEMBER _title NOTIFY changed)
    Q_PROPERTY(QString message MEMBER _message NOTIFY changed)
    Q_PROPERTY(QString terms MEMBER _terms NOTIFY changed)
    Q_PROPERTY(QString privacy MEMBER _privacy NOTIFY changed)
    Q_PROPERTY(QString accept MEMBER _accept NOTIFY changed)

public:
    void SetUserLegalText(const UserLegalText& text);

Q_SIGNALS:
    void termsPressed();
    void privacyPressed();
    void acceptPressed();
    void changed();

private:
    QString _title;
    QString _message;
    QString _terms;
    QString _privacy;
    QString _accept;
};

// New terms that must be accepted before the game goes on. Closes when the server has taken note of it.
class LegalPopup : public ControllerOf<LegalView> {
public:
    explicit LegalPopup(Client& client) : _client(client) {}

    PanelName Panel() const override { return PanelName::LegalPopupView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    Task<void> Agree();

    Client& _client;
};
