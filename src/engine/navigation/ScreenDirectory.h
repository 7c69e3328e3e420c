#pragma once

#include "engine/panels/PanelName.h"
#include "sdk/core/Single.h"

#include <QQmlEngine>

#include <functional>
#include <map>

// Opens screens by the name of their panel: a button in the menu does not know the room where its screen is built. A
// button whose screen nobody has announced cannot be pressed.
class ScreenDirectory : public Single<ScreenDirectory> {
public:
    void Add(PanelName name, std::function<void()> open) { _screens[NameOf(name)] = std::move(open); }
    bool Has(const QString& name) const { return _screens.contains(name); }
    void Open(const QString& name) const { _screens.at(name)(); }

private:
    std::map<QString, std::function<void()>> _screens;
};

// For QML: `enabled: Screens.has("StorePanel")`.
class Screens : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    Q_INVOKABLE bool has(const QString& name) const;
    Q_INVOKABLE void open(const QString& name) const;
};
