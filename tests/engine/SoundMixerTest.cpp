#include "engine/sound/SoundMixer.h"
#include "engine/content/Content.h"
#include "support/Frames.h"

#include <QDirIterator>
#include <QTemporaryDir>

#include <cmath>
#include <numbers>
#include <numeric>

#include <gtest/gtest.h>

namespace {

struct SoundMixerTest : testing::Test {
    QString Write(const char* name, const std::vector<float>& samples, int rate = SoundMixer::rate) const {
        const QString path = folder.filePath(name);
        SF_INFO info{.samplerate = rate, .channels = 1, .format = SF_FORMAT_WAV | SF_FORMAT_FLOAT};
        SNDFILE* file = sf_open(path.toUtf8(), SFM_WRITE, &info);
        sf_write_float(file, samples.data(), static_cast<sf_count_t>(samples.size()));
        sf_close(file);
        return path;
    }
    std::vector<float> Hear(int frames) { // on one side
        std::vector<float> heard;
        const std::vector<float>& both = mixer.Mix(frames);
        for (int frame = 0; frame < frames; ++frame) {
            EXPECT_EQ(both[frame * 2], both[frame * 2 + 1]) << "one channel is heard on both sides";
            heard.push_back(both[frame * 2]);
        }
        return heard;
    }

    const QTemporaryDir folder;
    const QString steps = Write("steps.wav", {0.25, 0.5, 0.75});
    const QString tone = Write("tone.wav", std::vector<float>(100, 1));
    SoundMixer mixer;
};

using Samples = std::vector<float>;

} // namespace

TEST_F(SoundMixerTest, AddsSoundsUntilTheyEnd) {
    mixer.Play(1, steps, 1, false);
    EXPECT_EQ(Hear(2), (Samples{0.25, 0.5}));
    mixer.Play(2, steps, 0.5, true);
    EXPECT_EQ(Hear(5), (Samples{0.875, 0.25, 0.375, 0.125, 0.25})) << "what is endless begins anew without a gap";
    mixer.Stop(2);
    EXPECT_TRUE(mixer.IsSilent());
    EXPECT_EQ(Hear(2), (Samples{0, 0}));
}

TEST_F(SoundMixerTest, FadesInAndOut) {
    mixer.Play(0, tone, 1, true);
    mixer.FadeIn(0, 1s);
    EXPECT_NEAR(Hear(SoundMixer::rate / 2).back(), 0.5, 0.001);
    EXPECT_NEAR(Hear(SoundMixer::rate).back(), 1, 0.001);
    mixer.FadeOut(0, 1s);
    EXPECT_NEAR(Hear(SoundMixer::rate / 4).back(), 0.75, 0.001);
    Hear(SoundMixer::rate);
    EXPECT_TRUE(mixer.IsSilent());
}

TEST_F(SoundMixerTest, FadesOutFromWhereverItIs) {
    mixer.Play(0, tone, 1, true);
    mixer.FadeIn(0, 2s);
    Hear(SoundMixer::rate);
    mixer.FadeOut(0, 2s);
    EXPECT_NEAR(Hear(SoundMixer::rate).back(), 0.25, 0.001);
    EXPECT_NEAR(Hear(SoundMixer::rate * 9 / 10).back(), 0.025, 0.001);
    Hear(SoundMixer::rate / 5);
    EXPECT_TRUE(mixer.IsSilent());

    mixer.Play(0, tone, 1, true);
    mixer.FadeIn(0, 2s);
    mixer.FadeOut(0, 2s); // before anything was heard
    EXPECT_EQ(Hear(1), Samples{0});
    EXPECT_TRUE(mixer.IsSilent());
}

TEST_F(SoundMixerTest, OnlyWhatIsTooLoudGivesWay) {
    constexpr int period = SoundMixer::rate / 100;
    Samples wave;
    for (int frame = 0; frame < period; ++frame)
        wave.push_back(static_cast<float>(0.99 * std::sin(2 * std::numbers::pi * frame / period)));
    const QString path = Write("wave.wav", wave);
    mixer.Play(1, path, 1, true);
    EXPECT_EQ(Hear(period), wave) << "what fits is the same to the last bit";

    mixer.Play(2, path, 1.5, true);
    EXPECT_LE(std::ranges::max(Hear(period * 10)), 1);
    const Samples loud = Hear(period);
    EXPECT_LE(std::ranges::max(loud), 1);
    const double volume = std::inner_product(loud.begin(), loud.end(), wave.begin(), 0.0)
                          / std::inner_product(wave.begin(), wave.end(), wave.begin(), 0.0);
    for (int frame = 0; frame < period; ++frame)
        EXPECT_NEAR(loud[frame], volume * wave[frame], 0.03) << "a wave that was cut has lost its shape";

    mixer.Stop(2);
    Hear(period * 20);
    EXPECT_EQ(Hear(period), wave);
}

TEST_F(SoundMixerTest, WhatWaitsGoesOnWhereItWas) {
    for (const bool isWhole : {true, false}) {
        const auto hold = [&](bool isHeld) { isWhole ? mixer.Mute(isHeld) : mixer.Pause(0, isHeld); };
        mixer.Play(0, steps, 1, true);
        EXPECT_EQ(Hear(1), Samples{0.25});
        hold(true);
        EXPECT_TRUE(mixer.IsSilent());
        EXPECT_EQ(Hear(2), (Samples{0, 0}));
        hold(false);
        EXPECT_EQ(Hear(1), Samples{0.5});
        mixer.FadeOut(0, 1s);
        hold(true);
        hold(false);
        EXPECT_TRUE(mixer.IsSilent()) << "music that has been stopped does not come back for its last moment";
    }
}

TEST_F(SoundMixerTest, EffectsOfAMutedGameAreNotHeardLater) {
    mixer.Mute(true);
    mixer.Play(1, tone, 1, false);
    mixer.Play(2, steps, 1, true);
    mixer.Mute(false);
    EXPECT_EQ(Hear(3), (Samples{0.25, 0.5, 0.75}));
}

TEST_F(SoundMixerTest, WhatCannotBePlayedIsSilent) {
    mixer.Play(1, folder.filePath("none.wav"), 1, false);
    mixer.Play(2, Write("slow.wav", {1}, 22'050), 1, true);
    EXPECT_EQ(TakeLog().size(), 2);
    mixer.Play(3, Write("empty.wav", {}), 1, true);
    EXPECT_EQ(Hear(1), Samples{0});
    EXPECT_TRUE(mixer.IsSilent());
}

TEST_F(SoundMixerTest, PlaysAllSoundsOfTheGame) {
    int count = 0;
    for (QDirIterator file(ContentPath("sound"), {"*.wav", "*.ogg"}, QDir::Files, QDirIterator::Subdirectories);
         file.hasNext(); ++count) {
        mixer.Play(1, file.next(), 1, false);
        EXPECT_FALSE(mixer.IsSilent());
        mixer.Stop(1);
    }
    EXPECT_GT(count, 100);
}
