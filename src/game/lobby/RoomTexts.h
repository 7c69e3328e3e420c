#pragma once

#include "game/messages/Rooms.h"

#include <QVariantMap>

// How panels speak of a room: its name, its family, how many are there, and whether it is a special one.
struct RoomTexts {
    static QString NameOf(const Room& room);
    static QVariantMap Of(const Room& room);
};
