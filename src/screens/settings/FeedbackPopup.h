#pragma once

#include "engine/navigation/Controller.h"
#include "screens/doors/FeedbackVisit.h"
#include "screens/settings/SupportLetter.h"

class FeedbackView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool isReady MEMBER _isReady NOTIFY isReadyChanged) // hidden until the screenshot is taken
    Q_PROPERTY(bool isEmailKnown MEMBER _isEmailKnown NOTIFY shown)
    Q_PROPERTY(QString email MEMBER _email NOTIFY shown)
    Q_PROPERTY(QString message MEMBER _message NOTIFY shown)

public:
    void Show(const QString& email, bool isEmailKnown, const QString& message);
    void SetReady(bool isReady);

Q_SIGNALS:
    void edited(const QString& email, const QString& message);
    void sendPressed();
    void shown();
    void isReadyChanged();

private:
    bool _isReady = true;
    bool _isEmailKnown = false;
    QString _email;
    QString _message;
};

// The form for a letter to support.
class FeedbackPopup : public Popup<FeedbackView> {
public:
    FeedbackPopup(Client& client, SupportLetter& letter, const FeedbackVisit& visit)
        : _client(client),
          _letter(letter),
          _visit(visit) {}

    PanelName Panel() const override { return PanelName::FeedbackPopupPanel; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void Send();
    Task<void> TakePicture();

    Client& _client;
    SupportLetter& _letter;
    FeedbackVisit _visit;
    QByteArray _screenshot;
};
