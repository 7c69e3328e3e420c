#pragma once

#include "game/foundation/util/Formats.h"
#include "sdk/core/Saturated.h"

#include <QObject>
#include <QtQmlIntegration>

// For QML: amounts as the player reads them, `Amounts.chips(1234567)`.
class Amounts : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    Q_INVOKABLE QString chips(double amount) const { return Formats::ChipFormat(Saturated::Whole<int64_t>(amount)); }
    Q_INVOKABLE QString digits(double amount) const {
        return Formats::DecimalFormat(Saturated::Whole<int64_t>(amount));
    }
    // What was typed, without all that stands between its digits. Some keyboards have digits of their own: ٥ is 5.
    Q_INVOKABLE QString digitsIn(const QString& text) const {
        QString digits;
        for (const QChar letter : text) {
            if (letter.isDigit())
                digits += QString::number(letter.digitValue());
        }
        return digits;
    }
};
