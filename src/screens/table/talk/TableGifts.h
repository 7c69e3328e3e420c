#pragma once

#include "game/messages/FriendMessages.h"
#include "screens/table/talk/TableChat.h"

// Gifts fly from the giver to the receiver, and stay at the receiver's seat. Gifts that come during the player's turn
// wait, and follow one by one.
class TableGifts {
public:
    TableGifts(TableScene scene, TableChat& chat);

private:
    void OnGift(const ReceiveGiftResponse& notice);
    void OnTileThrown(const ThrowTileResponse& thrown);
    void Play(const ReceiveGiftResponse& notice);
    void FlyNext(const QString& userId);
    void Keep(const QString& userId, int32_t gift);
    QString PictureOf(const Player& player) const;
    void Show() const;

    struct Seat {
        QString picture; // what lies there while the next one flies
        std::deque<GiftFlight> flights;
        Timer arrival;
    };

    TableScene _scene;
    TableChat& _chat;
    std::deque<ReceiveGiftResponse> _held;
    std::map<QString, Seat> _seats; // by the player's id
    int32_t _flights = 0;           // number of gifts so far

public:
    Lifetime lifetime;
};
