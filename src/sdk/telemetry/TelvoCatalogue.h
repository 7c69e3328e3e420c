#pragma once

#include <QString>

// The version of a typed event, such as "count.client_make"; empty for one that is not among them.
QString VersionOfTelvoEvent(const QString& name);
