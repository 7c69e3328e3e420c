#pragma once

#include "game/connection/GameService.h"
#include "game/messages/SocialTableMessages.h"
#include "game/social/VoiceChat.h"
#include "screens/table/TableScene.h"
#include "screens/table/talk/VoiceSeats.h"

// Voice chat at a table. Players are known by their `Xid`.
class TableVoice {
public:
    explicit TableVoice(TableScene scene);
    ~TableVoice();

private:
    struct Person {
        bool isThere = false;
        bool hasSound = false;
        bool isMuted = false; // in the voice engine
        bool isSpeaking = false;
    };

    template <class Request> void Tell(const Request& request) const {
        if (_scene.client.game.IsConnected())
            _scene.client.game.Send(request);
    }
    void ListenToEngine();
    void Begin(int64_t tableId, bool isEnabled);
    Task<void> LogIn();
    void OnPermission(MicrophonePermission permission);
    Task<void> OfferSettings();
    void OnPaused(bool isPaused);
    Task<void> FetchMutedPlayers();
    void OnMicrophonePressed();
    void OnSoundPressed(int seat);
    void MuteMicrophone(bool isMuted);
    void ApplyMute(const QString& xid);
    void Show();

    TableScene _scene;
    VoiceChat& _chat;
    VoiceSeats& _seats;
    std::map<QString, Person> _people;
    std::map<QString, bool> _mutes;  // what the player wants, also for players who have not been heard yet
    std::map<QString, bool> _silent; // players whose microphone was switched off or on since this player sat down
    QString _channel;
    bool _isEnabled = false;
    bool _hasMutes = false; // the list of players that were muted at earlier tables has come
    bool _isMicrophoneMuted = true;
    bool _isOfferingSettings = false;
    int _refusalsForGood = 0;
    std::chrono::milliseconds _asksUntil{0}; // for the microphone; no second time before that
    Timer _start;
    Timer _refresh;

public:
    Lifetime lifetime;
};
