#pragma once

#include <QString>

// The functions that are being called, the innermost first, one a line: their names, or the places in their library
// where it was built without names.
QString CallStack();
