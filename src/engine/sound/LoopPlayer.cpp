#include "engine/sound/LoopPlayer.h"

#include <QAudioDecoder>
#include <QAudioSink>
#include <QUrl>

#include <algorithm>

namespace {

constexpr int rate = 44'100;
constexpr int bytesOfASecond = rate * 4; // two channels of 16 bits

QAudioFormat Format() {
    QAudioFormat format;
    format.setSampleRate(rate);
    format.setChannelCount(2);
    format.setSampleFormat(QAudioFormat::Int16);
    return format;
}

} // namespace

// The sound device reads from this.
class LoopPlayer::Samples : public QIODevice {
public:
    Samples(const QString& file, double volume) {
        _decoder.setAudioFormat(Format());
        _decoder.setSource(QUrl::fromLocalFile(file));
        connect(&_decoder, &QAudioDecoder::bufferReady, this, [this] { TakeIn(_decoder.read()); });
        connect(&_decoder, &QAudioDecoder::finished, this, [this] {
            _isWhole = true;
            Begin();
        });
        sink.setVolume(volume);
        open(ReadOnly);
    }

    void Decode() { _decoder.start(); }
    void Pause(bool isPaused) {
        _isPaused = isPaused;
        if (_hasBegun)
            isPaused ? sink.suspend() : sink.resume();
    }

    bool isSequential() const override { return true; }
    qint64 bytesAvailable() const override { return _bytes.size(); }

    QAudioSink sink{Format(), this};

private:
    void TakeIn(const QAudioBuffer& part) {
        _bytes.append(part.constData<char>(), part.byteCount());
        if (_bytes.size() > bytesOfASecond) // decoding is far ahead of playing from now on
            Begin();
    }

    void Begin() {
        if (std::exchange(_hasBegun, true))
            return;
        sink.start(this);
        if (sink.error() != QAudio::NoError)
            Q_EMIT sink.stateChanged(QAudio::StoppedState); // Qt reports only what stops after a good start
        if (_isPaused)
            sink.suspend();
    }

    qint64 readData(char* data, qint64 length) override {
        qint64 done = 0;
        while (done < length) {
            if (_place == _bytes.size() && _isWhole)
                _place = 0;
            const qint64 part = std::min(length - done, _bytes.size() - _place);
            if (part == 0)
                break;
            std::copy_n(_bytes.constData() + _place, part, data + done);
            _place += part;
            done += part;
        }
        return done;
    }
    qint64 writeData(const char*, qint64) override { return -1; }

    QAudioDecoder _decoder{this};
    QByteArray _bytes;
    qint64 _place = 0;
    bool _isWhole = false;
    bool _hasBegun = false;
    bool _isPaused = false;
};

LoopPlayer::LoopPlayer(const QString& file, double volume, QThread& thread)
    : _samples(new Samples(file, volume)),
      _volume(volume) {
    QObject::connect(&_samples->sink, &QAudioSink::stateChanged, &_context, [this](QAudio::State state) {
        if (state == QAudio::StoppedState) // this class never stops it
            failed.Raise();
    });
    _samples->moveToThread(&thread);
    QMetaObject::invokeMethod(_samples, [samples = _samples] { samples->Decode(); });
}

LoopPlayer::~LoopPlayer() { _samples->deleteLater(); }

void LoopPlayer::SetVolume(double volume) {
    _volume = volume;
    QMetaObject::invokeMethod(_samples, [samples = _samples, volume] { samples->sink.setVolume(volume); });
}

void LoopPlayer::Pause(bool isPaused) {
    QMetaObject::invokeMethod(_samples, [samples = _samples, isPaused] { samples->Pause(isPaused); });
}
