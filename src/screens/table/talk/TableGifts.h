#pragma once

#include "game/messages/FriendMessages.h"
#include "screens/table/talk/TableChat.h"

// Gifts fly from who gives to who receives them, and stay at his seat. Those that come during the player's turn wait,
// and follow one by one.
class TableGifts {
public:
    TableGifts(TableScene scene, TableChat& chat);

private:
    void OnGift(const ReceiveGiftResponse& notice);
    void OnTileThrown(const ThrowTileResponse& thrown);
    void Play(const ReceiveGiftResponse& notice);
    void FlyNext(const QString& userId);
    void Show() const;

    struct Seat {
        QString picture; // what lies there since he sat down
        std::deque<GiftFlight> flights;
        Timer arrival;
    };

    TableScene _scene;
    TableChat& _chat;
    std::deque<ReceiveGiftResponse> _held;
    std::map<QString, Seat> _seats; // by player
    int32_t _flights = 0;           // so far

public:
    Lifetime lifetime;
};
