#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

#include <QString>

#include <map>

// Sends notifications of the maker to this device.
class IPushService : public Single<IPushService> {
public:
    virtual ~IPushService() = default;

    virtual void Start() = 0; // what it has shown so far goes away, and nothing comes while the game is in front
    virtual int32_t Permission() const = 0; // of the platform: 1 denied, 2 granted, 3 and 4 granted for a while
    virtual Task<bool> AskForPermission() = 0;
    virtual QString UserId() const = 0;      // empty without a subscription
    virtual QString DeviceToken() const = 0; // likewise
    virtual void SetLanguage(const QString& code) = 0;
    virtual void SetTags(const std::map<QString, QString>& tags) = 0; // others stay
    virtual void RemoveTag(const QString& name) = 0;

    Event<QString, QString> clicked; // the action, and the link that comes with it, if there is one
};
