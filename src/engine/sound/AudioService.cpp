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
constexpr auto longestStart = 1000ms; // of a player, whose sound then ends so much later

std::unique_ptr<QMediaPlayer> MakePlayer(const QString& file, double volume, bool loop) {
    auto player = std::make_unique<QMediaPlayer>();
    auto* output = new QAudioOutput(player.get());
    output->setVolume(static_cast<float>(volume));
    player->setAudioOutput(output);
    player->setLoops(loop ? QMediaPlayer::Infinite : 1);
    player->setSource(QUrl::fromLocalFile(file));
    player->play();
    return player;
}

} // namespace

AudioService::AudioService(const ThemeManager& theme, const QString& folder, bool isAudible)
    : _theme(theme),
      _catalog(folder),
      _isAudible(isAudible && !QMediaDevices::defaultAudioOutput().isNull()) {}

AudioService::~AudioService() = default;

void AudioService::PlayMusic(SoundType type) {
    const Clip* clip = _catalog.Find(_theme.ConvertToTheme(type));
    if (type == _currentPlayingMusic || !clip)
        return;
    _currentPlayingMusic = type; // as it was asked for, in every season
    _fadingMusic.reset();
    _music = std::make_unique<Music>();
    if (_isAudible) {
        _music->player = MakePlayer(clip->files.front(), 0, true);
        QObject::connect(_music->player.get(), &QMediaPlayer::errorOccurred, _music->player.get(),
                         [this] { _retry.Start(retryTime, [this] { PlayAgain(); }); });
    }
    HoldMusic();
    Fade(*_music, musicVolume * clip->gain);
}

// The sound server was away.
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
    QAudioOutput* output = music.player ? music.player->audioOutput() : nullptr;
    music.volume.stop();
    music.volume.setStartValue(output ? double(output->volume()) : 0.0);
    music.volume.setEndValue(volume);
    music.volume.setDuration(std::chrono::milliseconds(musicFadeTime).count());
    if (output)
        QObject::connect(&music.volume, &QVariantAnimation::valueChanged, output,
                         [output](const QVariant& value) { output->setVolume(value.toFloat()); });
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

void AudioService::Start(Voice& voice, const QString& file, double gain, bool loop) const {
    if (!file.endsWith(".wav")) {
        voice.player = MakePlayer(file, gain, loop);
        if (_isMuted)
            voice.player->pause();
        return;
    }
    if (!voice.click)
        voice.click = std::make_unique<QSoundEffect>();
    voice.click->setSource(QUrl::fromLocalFile(file));
    voice.click->setVolume(static_cast<float>(gain));
    voice.click->setMuted(_isMuted);
    voice.click->setLoopCount(loop ? QSoundEffect::Infinite : 1);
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
    if (voice->click)
        voice->click->stop();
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
        _isMuted || _isMusicPaused ? _music->player->pause() : _music->player->play();
}
