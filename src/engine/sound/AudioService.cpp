#include "engine/sound/AudioService.h"

#include <QAudioDevice>
#include <QAudioOutput>
#include <QMediaDevices>
#include <QMediaPlayer>
#include <QRandomGenerator>
#include <QSoundEffect>

namespace {

constexpr double musicVolume = 0.5;
constexpr auto musicFadeTime = 2s;
constexpr auto retryTime = 5000ms;
constexpr auto longestStart = 1000ms; // a media player may need as long to start, so its sound ends later

std::unique_ptr<QMediaPlayer> MakePlayer(const QString& file, double volume) {
    auto player = std::make_unique<QMediaPlayer>();
    auto* output = new QAudioOutput(player.get());
    output->setVolume(static_cast<float>(volume));
    player->setAudioOutput(output);
    player->setSource(QUrl::fromLocalFile(file));
    player->play();
    return player;
}

} // namespace

AudioService::AudioService(const ThemeManager& theme, const QString& folder, bool isAudible)
    : _theme(theme),
      _catalog(folder),
      _isAudible(isAudible && !QMediaDevices::defaultAudioOutput().isNull()) {
    if (_isAudible)
        _thread.start();
}

AudioService::~AudioService() {
    _music.reset();
    _fadingMusic.reset();
    for (Voice& voice : _voices)
        voice.loop.reset();
    _thread.quit();
    _thread.wait();
}

void AudioService::PlayMusic(SoundType type) {
    const Clip* clip = _catalog.Find(_theme.ConvertToTheme(type));
    if (type == _currentPlayingMusic || !clip)
        return;
    _currentPlayingMusic = type; // the plain name: the season may change
    _fadingMusic.reset();
    _music = std::make_unique<Music>();
    if (_isAudible) {
        _music->player = std::make_unique<LoopPlayer>(clip->files.front(), 0, _thread);
        _music->player->failed.Subscribe(lifetime, [this] { _retry.Start(retryTime, [this] { PlayAgain(); }); });
    }
    HoldMusic();
    Fade(*_music, musicVolume * clip->gain);
}

// For when the sound server was away.
void AudioService::PlayAgain() {
    if (const auto music = std::exchange(_currentPlayingMusic, std::nullopt))
        PlayMusic(*music);
}

void AudioService::StopMusic() {
    _currentPlayingMusic.reset();
    if (!_music)
        return;
    _fadingMusic = std::exchange(_music, nullptr);
    Fade(*_fadingMusic, 0);
    _fadeEnd.Start(musicFadeTime, [this] { _fadingMusic.reset(); });
}

void AudioService::Fade(Music& music, double volume) {
    LoopPlayer* player = music.player.get();
    music.volume.stop();
    music.volume.setStartValue(player ? player->Volume() : 0);
    music.volume.setEndValue(volume);
    music.volume.setDuration(std::chrono::milliseconds(musicFadeTime).count());
    if (player)
        QObject::connect(&music.volume, &QVariantAnimation::valueChanged, &music.volume,
                         [player](const QVariant& value) { player->SetVolume(value.toDouble()); });
    music.volume.start();
}

uint64_t AudioService::PlaySfx(SoundType type, bool loop) {
    const Clip* clip = _catalog.Find(type);
    const auto voice = std::ranges::find(_voices, 0u, &Voice::id);
    if (!clip || voice == _voices.end())
        return 0;
    voice->id = ++_idCounter;
    const auto take = QRandomGenerator::global()->bounded(clip->files.size());
    if (_isAudible)
        Start(*voice, clip->files[take], clip->gain, loop);
    const auto length = std::chrono::milliseconds(static_cast<int64_t>(clip->seconds * 1000) + 1);
    if (!loop)
        voice->end.Start(voice->player ? length + longestStart : length, [this, id = voice->id] { Release(id); });
    return voice->id;
}

void AudioService::Start(Voice& voice, const QString& file, double gain, bool loop) {
    if (loop) {
        voice.loop = std::make_unique<LoopPlayer>(file, gain, _thread);
        return voice.loop->Pause(_isMuted);
    }
    if (!file.endsWith(".wav")) {
        voice.player = MakePlayer(file, gain);
        if (_isMuted)
            voice.player->pause();
        return;
    }
    voice.click = std::make_unique<QSoundEffect>(); // one that plays the same file again and again falls silent
    voice.click->setSource(QUrl::fromLocalFile(file));
    voice.click->setVolume(static_cast<float>(gain));
    voice.click->setMuted(_isMuted);
    voice.click->play();
}

void AudioService::StopSfx(uint64_t id) {
    Release(id);
    _pattern = 0;
}

void AudioService::Release(uint64_t id) {
    const auto voice = std::ranges::find(_voices, id, &Voice::id);
    if (id == 0 || voice == _voices.end())
        return;
    voice->id = 0;
    voice->player.reset();
    voice->loop.reset();
    voice->click.reset();
    voice->end.Cancel();
}

void AudioService::PlayHapticPreset(HapticPresetType preset) {
    if (preset == HapticPresetType::None)
        return;
    if (_enableTestBeepSfx)
        PlaySfx(SoundType::BeepHapticTest, false);
    if (vibrate)
        vibrate(preset);
}

std::vector<double> AudioService::TicksOf(SoundType type) const {
    const Clip* clip = _catalog.Find(type);
    return clip ? clip->ticks : std::vector<double>();
}

void AudioService::PlayHapticPattern(SoundType type) {
    const Clip* clip = _catalog.Find(type);
    if (!clip || clip->ticks.empty())
        return PlayHapticPreset(HapticPresetType::LightImpact);
    _pattern = ++_idCounter;
    Tick(clip->ticks, _pattern);
}

Task<void> AudioService::Tick(std::vector<double> times, uint64_t pattern) {
    double now = 0;
    for (const double time : times) {
        co_await Delay(std::chrono::milliseconds(static_cast<int64_t>((time - std::exchange(now, time)) * 1000)));
        if (_pattern != pattern)
            co_return;
        PlayHapticPreset(HapticPresetType::LightImpact);
    }
}

void AudioService::MuteAudio(bool isMuted) {
    _isMuted = isMuted;
    _fadingMusic.reset();
    HoldMusic();
    for (const Voice& voice : _voices) {
        if (voice.player)
            isMuted ? voice.player->pause() : voice.player->play();
        if (voice.loop)
            voice.loop->Pause(isMuted);
        if (voice.click)
            voice.click->setMuted(isMuted);
    }
}

void AudioService::PauseMusic(bool isPaused) {
    _isMusicPaused = isPaused;
    HoldMusic();
}

void AudioService::HoldMusic() {
    if (_music && _music->player)
        _music->player->Pause(_isMuted || _isMusicPaused);
}
