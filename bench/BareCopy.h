#pragma once

#include <QQmlComponent>
#include <QQmlProperty>
#include <QQuickItem>

#include <map>
#include <memory>

// A copy of the visible pictures and texts below an item, without anything that moves or decides. No view can cost less
// than this copy.
class BareCopy {
public:
    BareCopy(QQmlEngine& engine, QQuickItem& original, const QQuickItem& moving) : _engine(engine), _moving(moving) {
        _root->setParentItem(original.parentItem());
        Add(original, *_root, 1);
    }

    QQuickItem& Moving() { return *_copyOfMoving; } // drawn apart from the others

private:
    void Add(QQuickItem& item, QQuickItem& into, double opacity) {
        opacity *= item.opacity();
        if (!item.isVisible() || opacity == 0)
            return;
        QQuickItem* place = &into;
        if (&item == &_moving) {
            place = _copyOfMoving = new QQuickItem(&into);
            place->setPosition(into.mapFromItem(&item, {0, 0}));
        }
        std::multimap<double, QQuickItem*> children; // in the order in which they are drawn
        for (QQuickItem* child : item.childItems())
            children.emplace(child->z(), child);
        const auto above = children.lower_bound(0);
        for (auto child = children.begin(); child != above; ++child)
            Add(*child->second, *place, opacity);
        Paint(item, *place, opacity);
        for (auto child = above; child != children.end(); ++child)
            Add(*child->second, *place, opacity);
    }

    void Paint(QQuickItem& item, QQuickItem& into, double opacity) {
        if (item.inherits("QQuickBorderImage"))
            Make("BorderImage", {"source", "border.left", "border.right", "border.top", "border.bottom"}, item, into,
                 opacity);
        else if (item.inherits("QQuickImage"))
            Make("Image", {"source", "sourceSize", "fillMode"}, item, into, opacity);
        else if (item.inherits("QQuickText"))
            Make("Text",
                 {"text", "font", "color", "horizontalAlignment", "verticalAlignment", "fontSizeMode", "wrapMode"},
                 item, into, opacity);
        else if (item.inherits("QQuickRectangle"))
            Make("Rectangle", {"color", "radius", "border.width", "border.color"}, item, into, opacity);
    }

    void Make(const QByteArray& type, const std::vector<const char*>& looks, QQuickItem& item, QQuickItem& into,
              double opacity) {
        QQmlComponent component(&_engine);
        component.setData("import QtQuick\n" + type + " { transformOrigin: Item.TopLeft }", {});
        auto* copy = qobject_cast<QQuickItem*>(component.create());
        for (const char* look : looks)
            QQmlProperty::write(copy, look, QQmlProperty::read(&item, look));
        const QPointF corner = into.mapFromItem(&item, {0, 0});
        copy->setParent(&into);
        copy->setParentItem(&into);
        copy->setSize(item.size());
        copy->setPosition(corner);
        copy->setScale(into.mapFromItem(&item, {1, 0}).x() - corner.x());
        copy->setOpacity(opacity);
    }

    QQmlEngine& _engine;
    const QQuickItem& _moving;
    std::unique_ptr<QQuickItem> _root = std::make_unique<QQuickItem>();
    QQuickItem* _copyOfMoving = nullptr;
};
