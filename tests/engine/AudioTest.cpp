/*
 * Plays effects and music and measures the mixed samples instead of listening to them. Audio has
 * two clocks: Update moves the game's time, which decides what still plays, and Mix takes the
 * samples a device would take. Listen drives both in equal steps of a sixtieth of a second, while
 * some tests move only one of them to see how they get on apart.
 */
#include "engine/audio/Audio.h"

#include "engine/base/Content.h"

#include <gtest/gtest.h>

// Mixes without a device, as fast as the machine can.
struct AudioTest : testing::Test {
    Audio audio;

    struct Level {
        double peak = 0, average = 0;
    };
    // Lets time pass in frames, and measures what is heard in it.
    Level Listen(double seconds) {
        Level level;
        // Two channels of 735 samples, a sixtieth of a second at 44100 Hz.
        std::vector<float> frame(2 * 735);
        int frames = int(std::lround(seconds * 60));
        for (int i = 0; i < frames; i++) {
            audio.Update(1 / 60.0);
            audio.Mix(frame);
            for (double sample : frame) {
                level.peak = std::max(level.peak, std::abs(sample));
                // Sums up the mean of the squares, whose root is taken at the end. Half a second
                // is 30 frames of 1470 samples, so each square is divided by 44100.
                level.average += sample * sample / double(frame.size() * frames);
            }
        }
        level.average = std::sqrt(level.average);
        return level;
    }

    const Json effects = Content::ReadJson(Content::Path("sounds.json"))["effects"];
    const Json pieces = Content::ReadJson(Content::Path("music.json"));
    // Members are initialised in the order of their declaration, so these names must stay below
    // the two Json objects they are read from.
    const std::string effect = effects.begin().key(), piece = pieces.begin().key();
};

TEST_F(AudioTest, EveryEffectAndPieceIsHeard) {
    for (auto& [name, recipe] : effects.items()) {
        auto voice = audio.Play(name);
        Level level = Listen(0.5);
        EXPECT_GT(level.peak, 0.05) << name;
        EXPECT_LT(level.peak, 0.95) << name;
        audio.Stop(voice);
        // Lets the stopped effect die away, so that the next one is measured alone.
        Listen(0.1);
    }
    // Turned round, so that pieces which share an arrangement are heard only once, under the last
    // of their names.
    std::map<std::string, std::string> arrangements;
    for (auto& [name, arrangement] : pieces.items()) arrangements[arrangement] = name;
    for (auto& [arrangement, name] : arrangements) {
        audio.PlayMusic(name, 0, 1); // counted, so that it is ready at once
        Level level = Listen(10);
        // The average as decibels below full scale: about 0.071 gives -23, and -28 to -18 is
        // accepted.
        EXPECT_NEAR(20 * std::log10(level.average), -23, 5) << arrangement;
        EXPECT_LT(level.peak, 0.95) << arrangement;
    }
}

TEST_F(AudioTest, VolumesAreDecibelsAndAddUp) {
    // Half the volume is 20 * log10(0.5) = -6.02. Zero would be minus infinity and is held at -80,
    // and what is above 1 counts as 1.
    for (auto [volume, decibels] : {std::pair{1.0, 0.0}, {0.5, -6.02}, {0.0, -80.0}, {1.5, 0.0}}) {
        audio.SetVolume(SoundGroup::Effects, volume);
        EXPECT_NEAR(audio.Decibels(SoundGroup::Effects), decibels, 0.01);
    }
    auto peak = [&] {
        audio.Play(effect);
        return Listen(0.3).peak;
    };
    double full = peak();
    audio.SetVolume(SoundGroup::Effects, 0.5);
    audio.SetVolume(SoundGroup::Master, 0.5);
    // Both halves multiply to a quarter. The group was left at 1.5 by the loop above, which counts
    // as full, so the first peak was not reduced.
    EXPECT_NEAR(peak(), full / 4, full / 50);
    audio.SetMuted(SoundGroup::Master, true);
    EXPECT_EQ(peak(), 0);
}

TEST_F(AudioTest, EffectsEndLoopsAndCountedOnesToo) {
    auto once = audio.Play(effect), twice = audio.Play(effect, 2), loop = audio.Play(effect, 0);
    double seconds = 0;
    // Finds the effect's length in steps of 0.01; the limit of 10 seconds keeps an effect that
    // never ends from hanging the test.
    for (; audio.Playing(once) && seconds < 10; seconds += 0.01) audio.Update(0.01);
    EXPECT_TRUE(audio.Playing(twice));
    // The second round needs at most the same time again. An effect of 0.305 seconds is found to
    // end at 0.31, and 0.31 + 0.33 is past the 0.61 of two rounds.
    audio.Update(seconds + 0.02);
    EXPECT_FALSE(audio.Playing(twice));

    audio.StopEffects();
    // An endless effect survives StopEffects and ends only when its own voice is stopped.
    EXPECT_TRUE(audio.Playing(loop));
    EXPECT_GT(Listen(10).average, 0);
    audio.Stop(loop);
    EXPECT_FALSE(audio.Playing(loop));
    // A stopped voice may still fade for a moment, so exact silence is asked for only after this
    // tenth of a second.
    Listen(0.1);
    EXPECT_EQ(Listen(0.1).peak, 0);
    EXPECT_EQ(audio.Play("no such effect"), 0);
}

TEST_F(AudioTest, TheSameEffectAtOnceIsNotLouder) {
    audio.Play(effect);
    double once = Listen(0.3).peak;
    Listen(3);
    for (int i = 0; i < 10; i++) audio.Play(effect);
    EXPECT_NEAR(Listen(0.3).peak, once, 0.001);
}

// A frame counts at once, also for what begins or ends in its last moment; the device is only getting there.
TEST_F(AudioTest, LongFramesCutNothingOff) {
    auto mix = [&] {
        // 4410 samples for each channel, the same tenth of a second that Update is given below.
        std::vector<float> sound(2 * 4410);
        audio.Mix(sound);
        return sound;
    };
    audio.Play(effect);
    const auto whole = mix();
    Listen(3);
    audio.Play(effect);
    audio.Update(0.1);
    // The frame lasted 0.1 seconds before anything was mixed, and still the sound has to start
    // with its first sample.
    EXPECT_EQ(mix(), whole);

    auto largestStep = [](const std::vector<float>& sound, float step) {
        // Channels alternate, so the sample before in the same channel is two places back.
        for (size_t i = 2; i < sound.size(); i++) step = std::max(step, std::abs(sound[i] - sound[i - 2]));
        return step;
    };
    auto endSoftly = [&](auto stop) {
        Listen(1);
        auto before = mix();
        stop();
        audio.Update(0.1);
        auto after = mix();
        // Compares the left channel on both sides of the seam: the last left sample before the
        // stop and the first one after it. A larger jump than the sound makes by itself would be
        // heard as a click.
        EXPECT_LT(std::abs(after[0] - before[before.size() - 2]), 2 * largestStep(before, 0.001f));
        EXPECT_LT(std::abs(after.back()), 0.001f);
    };
    auto loop = audio.Play("EFFECT_wind_loop", 0);
    endSoftly([&] { audio.Stop(loop); });
    audio.PlayMusic(piece, 0, 1);
    endSoftly([&] { audio.StopMusic(); });
}

TEST_F(AudioTest, MusicFadesFromPieceToPiece) {
    EXPECT_FALSE(audio.PlayMusic("no such piece"));
    EXPECT_FALSE(audio.MusicPlaying());
    audio.PlayMusic(piece, 1, 1);
    double full = Listen(2).average;
    audio.PlayMusic(piece, 1, 1);
    Listen(0.8);
    // Heard from 0.8 to 1.2 seconds after the change, when the old piece has nearly faded out and
    // the new one has hardly begun.
    EXPECT_LT(Listen(0.4).average, full / 2);
    EXPECT_GT(Listen(2).average, full / 2);
    audio.StopMusic(1);
    Listen(0.9);
    EXPECT_TRUE(audio.MusicPlaying());
    Listen(0.2);
    EXPECT_FALSE(audio.MusicPlaying());
    EXPECT_LT(Listen(0.5).peak, 0.001);
}

TEST_F(AudioTest, CountedMusicEndsOnTheGamesClockWithoutADevice) {
    setenv("SDL_AUDIODRIVER", "no such driver", true);
    audio.Open();
    audio.PlayMusic(piece, 1, 2);
    audio.SetPaused(true);
    // If paused time counted, these 1000 seconds would use up both rounds, and the check after 5
    // more seconds would fail.
    audio.Update(1000);
    audio.SetPaused(false);
    audio.Update(5);
    EXPECT_TRUE(audio.MusicPlaying());
    audio.Update(1000);
    EXPECT_FALSE(audio.MusicPlaying());
}
