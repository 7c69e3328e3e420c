#pragma once

#include <QString>

// Pictures for players without one of their own: the same player always has the same.
struct Portraits {
    static QString NameOf(const QString& userId);
    static QString FrameOf(int frameId);
};
