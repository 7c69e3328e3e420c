#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "game/lobby/RoomsManager.h"
#include "game/messages/LobbyMessages.h"
#include "game/player/CurrentUser.h"

class RoomSelectionView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantMap room MEMBER _room NOTIFY changed) // the chosen room; see RoomTexts
    Q_PROPERTY(QStringList rooms MEMBER _rooms NOTIFY changed)
    Q_PROPERTY(int current MEMBER _current NOTIFY changed)
    Q_PROPERTY(bool isOpen MEMBER _isOpen NOTIFY changed) // to this player
    Q_PROPERTY(QVariantList facts MEMBER _facts NOTIFY changed)
    Q_PROPERTY(QString rejectIcon MEMBER _rejectIcon NOTIFY changed)
    Q_PROPERTY(QString rejectTitle MEMBER _rejectTitle NOTIFY changed)
    Q_PROPERTY(QString rejectText MEMBER _rejectText NOTIFY changed)
    Q_PROPERTY(bool offersStore MEMBER _offersStore NOTIFY changed)
    Q_PROPERTY(bool offersOpponent MEMBER _offersOpponent NOTIFY changed)

public:
    void Show(const std::vector<Room>& rooms, int current, RejectReason reason);

Q_SIGNALS:
    void roomChosen(int index);
    void enterPressed();
    void storePressed();
    void opponentPressed();
    void changed();

private:
    QVariantMap _room;
    QStringList _rooms;
    int _current = 0;
    bool _isOpen = true;
    QVariantList _facts;
    QString _rejectIcon;
    QString _rejectTitle;
    QString _rejectText;
    bool _offersStore = false;
    bool _offersOpponent = false;
};

// The rooms of one family. It opens on the highest that the player may enter; for the others it explains why not.
class RoomSelectionPopup : public Popup<RoomSelectionView> {
public:
    RoomSelectionPopup(Client& client, std::vector<Room> rooms) : _client(client), _rooms(std::move(rooms)) {}

    PanelName Panel() const override { return PanelName::RoomSelectionView; }
    Event<JoinRoomResponse> entered;
    Event<> opponentWanted; // the player wants any suitable table
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    RejectReason ReasonOf(int index) const {
        return RoomRules::CanJoin(_rooms.at(static_cast<size_t>(index)), _client.user,
                                  _client.rooms.hasSocialPackage());
    }
    void Choose(int index);
    Task<void> Enter();

    Client& _client;
    std::vector<Room> _rooms;
    int _current = 0;
};
