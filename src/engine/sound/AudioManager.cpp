#include "engine/sound/AudioManager.h"

namespace {

constexpr auto soundKey = "PrefKeySoundOn";
constexpr auto musicKey = "PrefKeyMusicOn";
constexpr auto vibrationKey = "PrefKeyVibrationOn";

} // namespace

AudioManager::AudioManager(AudioService& service, Prefs& prefs)
    : _service(service),
      _prefs(prefs),
      _isSoundOn(prefs.GetBool(soundKey, true)),
      _isMusicOn(prefs.GetBool(musicKey, true)),
      _isVibrationOn(prefs.GetBool(vibrationKey, true)) {}

uint64_t AudioManager::PlaySfx(SoundType type, HapticPresetType haptic, bool loop) {
    const AudioManager* manager = Find();
    if (!manager)
        return 0;
    const uint64_t id = manager->_isSoundOn ? manager->_service.PlaySfx(type, loop) : 0;
    if (haptic == HapticPresetType::Pattern && manager->_isVibrationOn)
        manager->_service.PlayHapticPattern(type);
    else
        PlayHaptic(haptic);
    return id;
}

void AudioManager::StopSfx(uint64_t id) {
    if (const AudioManager* manager = Find())
        manager->_service.StopSfx(id);
}

void AudioManager::PlayMusic(SoundType type) {
    if (const AudioManager* manager = Find(); manager && manager->_isMusicOn)
        manager->_service.PlayMusic(type);
}

void AudioManager::StopMusic() {
    if (const AudioManager* manager = Find())
        manager->_service.StopMusic();
}

void AudioManager::PlayHaptic(HapticPresetType preset) {
    if (const AudioManager* manager = Find(); manager && manager->_isVibrationOn)
        manager->_service.PlayHapticPreset(preset);
}

void AudioManager::CheckInitialMusicSetting() {
    if (_isMusicOn)
        PlayMusic(SoundType::LobbyBackground);
    else
        StopMusic();
}

void AudioManager::SetMusicOn(bool isOn) {
    _isMusicOn = isOn;
    if (!isOn)
        StopMusic();
}

void AudioManager::SetSettings(bool sound, bool vibration, bool music) {
    _isSoundOn = sound;
    _isVibrationOn = vibration;
    SetMusicOn(music);
    _prefs.SetBool(soundKey, sound);
    _prefs.SetBool(vibrationKey, vibration);
    _prefs.SetBool(musicKey, music);
}

Undo AudioManager::MuteAudio() {
    if (++_mutes == 1)
        _service.MuteAudio(true);
    return Undo([this] {
        if (--_mutes == 0)
            _service.MuteAudio(false);
    });
}
