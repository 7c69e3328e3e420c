#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/NamedEnum.h"
#include "sdk/core/Task.h"

#include <QString>

NAMED_ENUM(MicrophonePermission, Granted, Denied, DeniedForGood)

// What carries voices between people, a part of the platform. There is one channel at a time, and everybody in it has a
// name of his own.
class VoiceEngine {
public:
    virtual ~VoiceEngine() = default;

    virtual bool MayUseMicrophone() const = 0;
    virtual Task<MicrophonePermission> AskForMicrophone() = 0;
    virtual void OpenSettings() = 0; // of the phone, for this game

    virtual Task<bool> Start(QString name) = 0; // logged in under this name, or not
    virtual void Join(const QString& channel) = 0;
    virtual Task<void> Stop() = 0; // whatever it is at; not while it starts
    virtual void MuteMicrophone(bool isMuted) = 0;
    virtual bool MuteSound(const QString& name, bool isMuted) = 0; // false while nothing is heard of him yet

    Event<> joined;
    Event<QString> entered;
    Event<QString> heard; // his sound is there
    Event<QString> left;
    Event<QString, bool> spoke; // he has begun to speak, or ended
};
