#include "engine/kit/OutsidePress.h"

#include <QQuickWindow>

void OutsidePress::itemChange(ItemChange change, const ItemChangeData& data) {
    QQuickItem::itemChange(change, data);
    if (change != ItemSceneChange)
        return;
    if (_window)
        _window->removeEventFilter(this);
    _window = data.window;
    if (_window)
        _window->installEventFilter(this);
}

bool OutsidePress::eventFilter(QObject*, QEvent* event) {
    if (!isEnabled() || (event->type() != QEvent::MouseButtonPress && event->type() != QEvent::TouchBegin))
        return false;
    const QPointF position = static_cast<QPointerEvent*>(event)->point(0).scenePosition();
    const bool isInside = std::ranges::any_of(_areas, [&position](const QQuickItem* area) {
        return area && area->isVisible() && area->contains(area->mapFromScene(position));
    });
    if (!isInside)
        Q_EMIT pressedOutside();
    return false;
}

bool OutsidePress::TakeBackKey(const QQuickItem& panel) {
    const auto all = panel.findChildren<OutsidePress*>();
    const auto open =
        std::ranges::find_if(all, [](const OutsidePress* each) { return each->_takesBackKey && each->isEnabled(); });
    if (open == all.end())
        return false;
    Q_EMIT(*open)->pressedOutside();
    return true;
}

#include "moc_OutsidePress.cpp"
