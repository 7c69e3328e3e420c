#pragma once

#include "engine/navigation/Controller.h"
#include "game/connection/GameService.h"

class PasswordView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool isWrong MEMBER _isWrong NOTIFY changed) // what he entered last

public:
    void OnWrongPasswordEntered();

    Event<int32_t> confirmed;
    Event<> closePressed;
    Q_INVOKABLE void confirm(const QString& password) { confirmed.Raise(password.toInt()); }
    Q_INVOKABLE void goBack() { closePressed.Raise(); }

Q_SIGNALS:
    void changed();

private:
    bool _isWrong = false;
};

// The way to a table among friends. A wrong password may be tried again.
class PasswordPopup : public ControllerOf<PasswordView> {
public:
    explicit PasswordPopup(GameService& game) : _game(game) {}

    PanelName Panel() const override { return PanelName::SocialRoomEnterPasswordPopupView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    bool OnBack() override;
    Task<void> Join(int32_t password);

    GameService& _game;
};
