#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/NamedEnum.h"
#include "sdk/core/Task.h"

#include <QString>

NAMED_ENUM(MicrophonePermission, Granted, Denied, DeniedForGood)

// What carries voices between people, a part of the platform. There is one channel at a time, and each person in it has
// a name that nobody else has.
class VoiceEngine {
public:
    virtual ~VoiceEngine() = default;

    virtual bool MayUseMicrophone() const = 0;
    virtual Task<MicrophonePermission> AskForMicrophone() = 0;
    virtual void OpenSettings() = 0; // of the phone, for this game

    virtual Task<bool> Start(QString name) = 0; // logged in under this name, or not
    virtual void Join(const QString& channel) = 0;
    virtual Task<void> Stop() = 0; // in any state; a start that is under way comes to nothing
    virtual void MuteMicrophone(bool isMuted) = 0;
    virtual bool MuteSound(const QString& name, bool isMuted) = 0; // false while this person has not been heard yet

    Event<> joined;
    Event<QString> entered;
    Event<QString> heard; // a person's sound has arrived
    Event<QString> left;
    Event<QString, bool> spoke; // a person has begun to speak, or ended
};
