#pragma once

#include <QQuickItem>

// What a player could see: the first item of a type below another one, or how many there are.
template <class Item> Item* Find(QQuickItem* item) {
    if (auto* found = qobject_cast<Item*>(item))
        return found;
    const auto children = item->childItems();
    for (QQuickItem* child : children) {
        if (auto* found = Find<Item>(child))
            return found;
    }
    return nullptr;
}

template <class Item> std::vector<Item*> FindAll(QQuickItem* item) {
    std::vector<Item*> found;
    if (auto* match = qobject_cast<Item*>(item))
        found.push_back(match);
    const auto children = item->childItems();
    for (QQuickItem* child : children) {
        for (Item* below : FindAll<Item>(child))
            found.push_back(below);
    }
    return found;
}

// The visible button on which that text or symbol stands; of several the one nearest to the middle of the screen.
QQuickItem* ButtonWith(QQuickItem& root, const QString& text);

// The visible rows of a list that have this value in that field: RowsWith(root, "isOwn", true).
std::vector<QQuickItem*> RowsWith(QQuickItem& root, const char* field, const QVariant& value);

// The button on which that text or symbol stands, in such a row: ButtonIn(root, "userId", "-42", "Invite").
QQuickItem* ButtonIn(QQuickItem& root, const char* field, const QVariant& value, const QString& text);

// The visible field for typing that has this hint.
QQuickItem* FieldWith(QQuickItem& root, const QString& hint);

// What is read there, in the order in which it is drawn: texts, the names of pictures that tell something, how far a
// bar is filled or how much of a turn's time is left, and "*" at what is chosen or on. The tiles of a game are left
// out, and so are buttons, if they are not asked for: "[Play now]", or "(Play now)" if it cannot be pressed.
enum class Buttons { LeftOut, Read };
QString Read(const QQuickItem& item, Buttons buttons = Buttons::LeftOut);

// The same for each row that has this field: "wonChips". A row may be a button itself.
QStringList ReadRows(QQuickItem& root, const char* field, Buttons buttons = Buttons::LeftOut);

// Those of a list that scrolls or is sorted anew: its rows are drawn in any order.
QStringList ReadRowsFromAbove(QQuickItem& root, const char* field, Buttons buttons = Buttons::LeftOut);

// What stays as it is from one second to the next: no seconds of a countdown, and no symbols, which are letters of a
// font of their own.
QString Steady(QString text);

template <class Item> size_t Count(QQuickItem* item) { return FindAll<Item>(item).size(); }
