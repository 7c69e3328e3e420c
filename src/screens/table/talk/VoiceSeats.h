#pragma once

#include "engine/kit/RecordList.h"
#include "sdk/core/Event.h"

#include <QQuickItem>

struct VoiceRow {
    bool HasVoice = false;    // a person, at a table where they talk
    bool IsConnected = false; // the button does something
    bool IsMuted = false;     // he, for this player; the player himself, for all
    bool IsSpeaking = false;
    bool IsSilent = false; // has switched his microphone off

    bool operator==(const VoiceRow&) const = default;
    FIELDS(HasVoice, IsConnected, IsMuted, IsSpeaking, IsSilent)
};

// What the seats show of voices; the first is the player's own.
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

    // By the player.
    Event<> microphoneSwitched;
    Event<int> soundSwitched;

private:
    RecordList<VoiceRow> _seats;
};
