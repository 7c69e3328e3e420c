#pragma once

#include "engine/panels/ThemeManager.h"
#include "engine/sound/AudioCatalog.h"
#include "engine/sound/LoopPlayer.h"
#include "sdk/core/Timer.h"

#include <QVariantAnimation>

#include <array>
#include <optional>

class QMediaPlayer;
class QSoundEffect;

// Plays one piece of music, which fades in and out, and up to sixteen effects at once. Without a sound device all goes
// its way in silence.
class AudioService {
public:
    AudioService(const ThemeManager& theme, const QString& folder, bool isAudible);
    ~AudioService();

    void PlayMusic(SoundType type);
    void StopMusic();
    std::optional<SoundType> CurrentPlayingMusic() const { return _currentPlayingMusic; }

    uint64_t PlaySfx(SoundType type, bool loop); // 0 if nothing was played
    void StopSfx(uint64_t id);

    std::vector<double> TicksOf(SoundType type) const; // when the phone taps along, in seconds
    void PlayHapticPattern(SoundType type);
    void PlayHapticPreset(HapticPresetType preset);
    std::function<void(HapticPresetType)> vibrate; // provided by the platform; a desktop has none

    void MuteAudio(bool isMuted);
    void PauseMusic(bool isPaused); // while nobody sees the game; effects are still heard, to call the player back
    void SetTestBeepSfx(bool isOn) { _enableTestBeepSfx = isOn; }

private:
    struct Music {
        std::unique_ptr<LoopPlayer> player;
        QVariantAnimation volume;
    };
    struct Voice {
        uint64_t id = 0;                     // 0 while it is free
        std::unique_ptr<QSoundEffect> click; // for short sounds: it starts at once
        std::unique_ptr<QMediaPlayer> player;
        std::unique_ptr<LoopPlayer> loop;
        Timer end;
    };

    void PlayAgain();
    void HoldMusic();
    void Fade(Music& music, double volume);
    void Release(uint64_t id);
    void Start(Voice& voice, const QString& file, double gain, bool loop);
    Task<void> Tick(std::vector<double> times, uint64_t pattern);

    const ThemeManager& _theme;
    AudioCatalog _catalog;
    bool _isAudible;
    bool _isMuted = false;
    bool _isMusicPaused = false;
    QThread _thread; // for sounds without an end
    std::optional<SoundType> _currentPlayingMusic;
    std::unique_ptr<Music> _music;
    std::unique_ptr<Music> _fadingMusic; // until it is silent
    Timer _fadeEnd;
    Timer _retry;
    std::array<Voice, 16> _voices;
    uint64_t _idCounter = 0;
    uint64_t _pattern = 0; // the running vibration; a later one or a stop ends it
    bool _enableTestBeepSfx = false;

public:
    Lifetime lifetime;
};
