#pragma once

#include "standin/platform/SimulatedStore.h"
#include "standin/platform/SimulatedVoice.h"
#include "standin/web/WebBackend.h"

// The maker's servers on this device, with one account store for all of them.
class Standin {
public:
    explicit Standin(const StandinSettings& settings, const QString& accountsPath = {});

    ServerSettings servers; // as a client needs them; its salts are the stand-in's own
    AccountStore accounts;
    GameServer games;
    WebBackend web;
    SimulatedStore store;
    SimulatedVoice voice{games};
};
