#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/Single.h"

#include <QString>

#include <chrono>

// What the device shows while the game is away.
struct DeviceReminder {
    QString Title;
    QString Text;
    std::chrono::seconds After{};
    QString Link; // where the game opens when the player follows it; empty for its beginning
};

// The device's own notifications. Each number has one at a time.
class IDeviceReminders : public Single<IDeviceReminders> {
public:
    virtual ~IDeviceReminders() = default;

    virtual void AddChannel(const QString& id, const QString& name, const QString& description) = 0;
    virtual void Schedule(int32_t number, const DeviceReminder& reminder) = 0; // in place of its last one
    virtual void Clear(int32_t number) = 0;
    virtual void ClearAll() = 0;                       // also those that are shown already
    virtual QString LinkThatOpenedTheGame() const = 0; // empty if no reminder did

    Event<int32_t> shown;
};
