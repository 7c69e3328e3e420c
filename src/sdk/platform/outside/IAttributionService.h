#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/Task.h"

#include <QString>

#include <map>
#include <vector>

// Knows from where players come, and makes the links by which they bring others.
class IAttributionService {
public:
    using Fields = std::vector<std::pair<QString, QString>>;

    virtual ~IAttributionService() = default;

    virtual void StopTracking() = 0;
    virtual void Start() = 0;
    virtual QString UserId() const = 0; // its own, of this installation
    virtual void SetPlayer(const QString& id, const Fields& more) = 0;
    virtual void Send(const QString& event, const Fields& fields) = 0;
    virtual Task<QString> MakeInvitation(Fields fields) = 0; // empty if it fails

    Event<std::map<QString, QString>> opened; // the game was opened by a link with these fields
};
