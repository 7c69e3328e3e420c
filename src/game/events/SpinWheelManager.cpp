/*
 * Defines a constructor that takes its three services and uses none.
 */
#include "game/events/SpinWheelManager.h"

SpinWheelManager::SpinWheelManager(LoginEvents&, WebService&, Prefs&) {}
