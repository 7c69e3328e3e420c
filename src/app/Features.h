#pragma once

#include "engine/panels/Panels.h"

class Client;

// All modules that a player sees. CMake writes the other half from their folders, so a new module changes nothing here.
struct Features {
    static void RegisterTypes();
    static std::vector<PanelRow> Panels();

    static std::shared_ptr<void> Make(Client& client); // all of them, until the last reference goes
};
