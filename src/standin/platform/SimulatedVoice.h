#pragma once

#include "sdk/core/Timer.h"
#include "sdk/platform/voice/VoiceEngine.h"

#include <vector>

class GameServer;

// Plays the states of an engine that carries voices; nothing is recorded, sent or heard. In the channel of a table are
// those who sit there. They come one after another, and companions speak in turn.
class SimulatedVoice : public VoiceEngine {
public:
    explicit SimulatedVoice(GameServer& games) : _games(games) {}

    bool MayUseMicrophone() const override { return _isAllowed; }
    Task<MicrophonePermission> AskForMicrophone() override;
    void OpenSettings() override;

    Task<bool> Start(QString name) override;
    void Join(const QString& channel) override;
    Task<void> Stop() override;
    void MuteMicrophone(bool isMuted) override { _isMicrophoneMuted = isMuted; }
    bool MuteSound(const QString& name, bool isMuted) override;

    bool IsStarted() const { return _isStarted; }
    const QString& Channel() const { return _channel; } // empty in none
    bool IsMicrophoneMuted() const { return _isMicrophoneMuted; }

private:
    struct Person {
        QString Name;
        int Seconds = 0; // since the person entered
        bool HasSound = false;
        bool IsMuted = false;
        bool IsSilent = false; // the person's own microphone is off
    };

    void Follow();
    void Admit(const std::vector<QString>& names);
    void LetSpeak();
    std::vector<QString> NamesAtTable() const;

    GameServer& _games;
    QString _name;
    QString _channel;
    std::vector<Person> _people;
    QString _speaker;
    Timer _second;
    int _seconds = 0;
    int _refusals = 0;
    bool _isAllowed = false;
    bool _isStarted = false;
    bool _isMicrophoneMuted = false;

public:
    Lifetime lifetime;
};
