#pragma once

#include "engine/kit/RecordList.h"
#include "sdk/core/Event.h"

#include <QQuickItem>

struct VoiceRow {
    bool HasVoice = false;    // a person, at a table with voice chat
    bool IsConnected = false; // else the button does nothing
    bool IsMuted = false;     // muted by this player; in the player's own row: the own microphone is off
    bool IsSpeaking = false;
    bool IsSilent = false; // this player's own microphone is off

    bool operator==(const VoiceRow&) const = default;
    FIELDS(HasVoice, IsConnected, IsMuted, IsSpeaking, IsSilent)
};

// The voice buttons at the seats; the first row is the player's own.
class VoiceSeats : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* seats READ Seats CONSTANT)

public:
    QAbstractItemModel* Seats() { return &_seats; }
    const std::vector<VoiceRow>& Rows() const { return _seats.Rows(); }
    void Show(std::vector<VoiceRow> rows);

    Q_INVOKABLE void pressMicrophone() { microphoneSwitched.Raise(); }
    Q_INVOKABLE void pressSound(int seat) { soundSwitched.Raise(seat); }

    // Pressed by the player.
    Event<> microphoneSwitched;
    Event<int> soundSwitched;

private:
    RecordList<VoiceRow> _seats;
};
