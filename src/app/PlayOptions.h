#pragma once

#include "app/Application.h"

NAMED_ENUM(Fault, None, NoWeb, SilentWeb, Ban, Terms, Update, SlowGame, SilentGame, Drop, BreakOff, Nonsense, Restart,
           Maintenance)

// What one may say behind `./play`. `--help` tells it.
struct PlayOptions {
    static PlayOptions Of(const QStringList& arguments);

    void Begin(Application& application) const; // the frame rate, and the fault, which may come later

    ApplicationSettings settings;
    Fault fault = Fault::None;
    bool showsFrameRate = false;
    bool showsTiles = false;
    bool printsLog = false; // and does not play
};
