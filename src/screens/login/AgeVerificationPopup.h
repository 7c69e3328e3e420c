#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "game/messages/LoginMessages.h"
#include "game/player/AgeGateExperiment.h"
#include "sdk/core/Timer.h"

NAMED_ENUM(AgeVerificationPopupState, ShowOptions, Cooldown, UpdateAge)

class AgeVerificationView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QStringList ranges MEMBER _ranges NOTIFY changed)
    Q_PROPERTY(bool isTooYoung READ IsTooYoung NOTIFY changed)
    Q_PROPERTY(bool canUpdate READ CanUpdate NOTIFY changed)
    Q_PROPERTY(QString playerId MEMBER _playerId NOTIFY changed)
    Q_PROPERTY(QString rest MEMBER _rest NOTIFY changed) // until the player may answer again

public:
    void SetData(const std::vector<RegionalAgeRange>& ranges, int64_t xid);
    void SetState(AgeVerificationPopupState state, int64_t cooldownEndsAt = -1);

    bool IsTooYoung() const { return _state != AgeVerificationPopupState::ShowOptions; }
    bool CanUpdate() const { return _state == AgeVerificationPopupState::UpdateAge; }

    Q_INVOKABLE void updateAge() { SetState(AgeVerificationPopupState::ShowOptions); }

Q_SIGNALS:
    void rangeChosen(int range);
    void linkPressed(const QString& link); // "terms", "privacy", "delete" or "support"
    void changed();

private:
    void CountDown(int64_t end);

    AgeVerificationPopupState _state = AgeVerificationPopupState::ShowOptions;
    QStringList _ranges;
    QString _playerId;
    QString _rest;
    Timer _second;
};

// Asks for the player's age where the law wants it. Closes when the player is old enough.
class AgeVerificationPopup : public ControllerOf<AgeVerificationView> {
public:
    explicit AgeVerificationPopup(Client& client) : _client(client), _gate(client.ageGate) {}

    PanelName Panel() const override { return PanelName::AgeVerificationPopup; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    std::vector<RegionalAgeRange> Answers() const;
    void OnAgeRangeSelected(const RegionalAgeRange& range);
    void OnLinkPressed(const QString& link);
    void Track(const char* what, int64_t value = 0) const;

    Client& _client;
    AgeGateExperiment& _gate;
    std::vector<RegionalAgeRange> _answers;
};
