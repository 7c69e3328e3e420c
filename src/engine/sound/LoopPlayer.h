#pragma once

#include "sdk/core/Event.h"

#include <QObject>
#include <QThread>

// Sound without an end, as music is. It is decoded once, and its samples are repeated without a gap. The device is fed
// on the thread of sounds, so a long frame is not heard.
class LoopPlayer {
public:
    LoopPlayer(const QString& file, double volume, QThread& thread);
    ~LoopPlayer();
    LoopPlayer(const LoopPlayer&) = delete;
    LoopPlayer& operator=(const LoopPlayer&) = delete;

    double Volume() const { return _volume; }
    void SetVolume(double volume);
    void Pause(bool isPaused);

    Event<> failed; // the device or the sound server is gone

private:
    class Samples;

    Samples* const _samples; // lives and ends on the other thread
    double _volume;
    QObject _context;
};
