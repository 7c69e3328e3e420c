#pragma once

#include "engine/navigation/Controller.h"
#include "game/messages/FriendMessages.h"

class FriendRequestView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString name MEMBER _name NOTIFY changed)
    Q_PROPERTY(QString userId MEMBER _userId NOTIFY changed)
    Q_PROPERTY(QString chips MEMBER _chips NOTIFY changed)
    Q_PROPERTY(int level MEMBER _level NOTIFY changed)
    Q_PROPERTY(QString joinDate MEMBER _joinDate NOTIFY changed)

public:
    void PopulateView(const FriendRequestIncomingResponse& request);

Q_SIGNALS:
    void answered(bool isAccepted);
    void changed();

private:
    QString _name;
    QString _userId;
    QString _chips;
    int _level = 0;
    QString _joinDate; // when the other player joined the game
};

// Another player wants to be the player's friend.
class FriendRequestPopup : public ControllerOf<FriendRequestView> {
public:
    explicit FriendRequestPopup(FriendRequestIncomingResponse request) : _request(std::move(request)) {}

    PanelName Panel() const override { return PanelName::FriendRequestIncoming; }
    static PanelRow Row();

    const QString& Sender() const { return _request.UserId; }
    Task<std::optional<bool>> Answered() const { return _answer.GetTask(); } // nothing if it closes without an answer

private:
    void OnViewLoaded() override;
    bool OnBack() override { return true; } // only its buttons close it
    void OnClosed() override { _answer.Set(std::nullopt); }

    FriendRequestIncomingResponse _request;
    TaskSource<std::optional<bool>> _answer;
};
