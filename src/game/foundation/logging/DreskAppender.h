#pragma once

#include "game/foundation/Logger.h"
#include "sdk/core/logging/Appender.h"

// Puts the lines of the SDK into the game's log.
class DreskAppender : public Dresk::AppenderBase {
public:
    void WriteMessage(const Dresk::Line& line) override {
        Logger::Log(line.Level, line.Name, line.Message,
                    line.Exception.Type.isEmpty() ? QString() : line.Exception.ToString(), line.Time);
    }
};
