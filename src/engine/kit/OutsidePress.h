#pragma once

#include <QQuickItem>

// Reports a press anywhere beside some items, so that what is open can close. The press still does its own work there.
// The back key closes it, too, and then does nothing else.
//
//     OutsidePress { areas: [field, list]; enabled: root.isOpen; onPressedOutside: root.isOpen = false }
class OutsidePress : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QList<QQuickItem*> areas MEMBER _areas NOTIFY areasChanged)
    Q_PROPERTY(bool takesBackKey MEMBER _takesBackKey)

public:
    static bool TakeBackKey(const QQuickItem& panel); // false if nothing is open there

Q_SIGNALS:
    void areasChanged();
    void pressedOutside();

protected:
    void itemChange(ItemChange change, const ItemChangeData& data) override;
    bool eventFilter(QObject* window, QEvent* event) override;

private:
    QList<QQuickItem*> _areas;
    bool _takesBackKey = true;
    QPointer<QQuickWindow> _window;
};
