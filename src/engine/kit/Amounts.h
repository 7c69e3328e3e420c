#pragma once

#include "game/foundation/util/Formats.h"

#include <QObject>
#include <QtQmlIntegration>

// For QML: amounts as the player reads them, `Amounts.chips(1234567)`.
class Amounts : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    Q_INVOKABLE QString chips(double amount) const { return Formats::ChipFormat(static_cast<int64_t>(amount)); }
    Q_INVOKABLE QString digits(double amount) const { return Formats::DecimalFormat(static_cast<int64_t>(amount)); }
};
