#pragma once

#include <QQuickItem>

// What a player could see: the first item of a type below another one, or how many there are.
template <class Item> Item* Find(QQuickItem* item) {
    if (auto* found = qobject_cast<Item*>(item))
        return found;
    for (QQuickItem* child : item->childItems()) {
        if (auto* found = Find<Item>(child))
            return found;
    }
    return nullptr;
}

template <class Item> size_t Count(QQuickItem* item) {
    size_t count = qobject_cast<Item*>(item) ? 1 : 0;
    for (QQuickItem* child : item->childItems())
        count += Count<Item>(child);
    return count;
}
