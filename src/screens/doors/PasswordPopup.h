#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"

class PasswordView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool isWrong MEMBER _isWrong NOTIFY changed) // the last code

public:
    void OnWrongPasswordEntered();

    Q_INVOKABLE void confirm(const QString& password);

Q_SIGNALS:
    void confirmed(int32_t value);
    void changed();

private:
    bool _isWrong = false;
};

// Asks for the code of a table among friends. A wrong code may be corrected.
class PasswordPopup : public Popup<PasswordView> {
public:
    PanelName Panel() const override { return PanelName::SocialRoomEnterPasswordPopupView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    Task<void> Join(int32_t password);
};
