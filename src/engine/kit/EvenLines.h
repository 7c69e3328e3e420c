#pragma once

#include <QFont>
#include <QObject>
#include <QtQmlIntegration>

// For QML: how narrow a text may be without another line. Its lines are then about equally long, and no word stands
// alone on the last one.
class EvenLines : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    Q_INVOKABLE static qreal width(const QString& text, const QFont& font, qreal available);
};
