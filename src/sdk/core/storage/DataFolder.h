#pragma once

#include <QString>

// Where the game keeps its files on this device. `OKEY_DATA` names another place, so that several players can sit at
// one machine.
QString DataFolder();
