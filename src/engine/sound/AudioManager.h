#pragma once

#include "engine/sound/AudioService.h"
#include "game/foundation/preferences/Prefs.h"
#include "sdk/core/Single.h"
#include "sdk/core/Undo.h"

// The way to sounds, music and vibration from anywhere in the game. Respects the player's settings:
//
//     AudioManager::PlaySfx(SoundType::MyTurn, HapticPresetType::Success);
//
// Before the game has started its sound, these calls do nothing.
class AudioManager : public Single<AudioManager> {
public:
    AudioManager(AudioService& service, Prefs& prefs);

    static uint64_t PlaySfx(SoundType type, HapticPresetType haptic = HapticPresetType::None, bool loop = false);
    static bool IsPlaying(uint64_t id) { return Find() && Instance()._service.IsPlaying(id); }
    static void StopSfx(uint64_t id);
    static void PlayMusic(SoundType type);
    static void StopMusic();
    static void PlayHaptic(HapticPresetType preset);
    static std::vector<double> TicksOf(SoundType type) { // when the phone taps along with the sound, in seconds
        return Find() ? Instance()._service.TicksOf(type) : std::vector<double>();
    }
    void CheckInitialMusicSetting(); // plays the lobby's music, if the player wants any
    Undo MuteAudio();                // until the last handle ends
    void SetTestBeepSfx(bool isOn) { _service.SetTestBeepSfx(isOn); } // for testers: each vibration beeps

    bool IsSoundOn() const { return _isSoundOn; }
    bool IsMusicOn() const { return _isMusicOn; }
    bool IsVibrationOn() const { return _isVibrationOn; }
    bool IsMuted() const { return _mutes > 0; }

    // Until the game ends; not stored.
    void SetSoundOn(bool isOn) { _isSoundOn = isOn; }
    void SetMusicOn(bool isOn);
    void SetVibrationOn(bool isOn) { _isVibrationOn = isOn; }

    void SetSettings(bool sound, bool vibration, bool music); // also stores them

private:
    AudioService& _service;
    Prefs& _prefs;
    bool _isSoundOn;
    bool _isMusicOn;
    bool _isVibrationOn;
    int _mutes = 0;
};
