/*
 * Drives the sound manager in steps of a sixtieth of a second, so that fades and endings come
 * without waiting in real time, and counts the callbacks that report them. Hear moves the audio
 * engine and the game's frames together, and Count makes callbacks that add to one shared counter,
 * so within a test an expected number builds on those before it. The name check compares the enums
 * with the JSON lists in both directions.
 */
#include "game/platform/SoundManager.h"

#include "game/core/SystemUserSetting.h"
#include "tests/game/core/GameTest.h"

struct SoundManagerTest : GameTest {
    SoundManagerTest() { Audio::Main().SetPaused(false); } // whatever other tests have left

    void Hear(double seconds) {
        // The small tolerance stops rounding in the repeated subtraction from adding a step: 0.05
        // seconds are 3 steps.
        for (double left = seconds; left > 1e-6; left -= 1 / 60.) {
            Audio::Main().Update(1 / 60.);
            Frames(1 / 60.);
        }
    }
    SoundManager::Action Count() {
        return [this] { finished++; };
    }
    int finished = 0;
};

TEST_F(SoundManagerTest, EachNameHasItsSound) {
    auto effects = Content::ReadJson(Content::Path("sounds.json"))["effects"];
    auto music = Content::ReadJson(Content::Path("music.json"));
    // NONE has no entry in the list, hence one name more. Equal sizes and the search below
    // together leave no name without a sound and no sound without a name.
    EXPECT_EQ(effects.size() + 1, NamesOf(SoundId()).values.size());
    EXPECT_EQ(music.size(), NamesOf(BgmId()).values.size());
    for (auto& [name, value] : NamesOf(SoundId()).values) EXPECT_TRUE(name == "NONE" || effects.contains(name)) << name;
    for (auto& [name, value] : NamesOf(BgmId()).values) EXPECT_TRUE(music.contains(name)) << name;
}

TEST_F(SoundManagerTest, MusicChangesWithAFade) {
    SoundManager::PlayBgm(BgmId::BGM_area, 0, Count());
    EXPECT_EQ(finished, 1); // after silence it is heard at once
    // Asking for the tune that already plays doesn't call back, not even after the 3 seconds that
    // follow.
    SoundManager::PlayBgm(BgmId::BGM_area, 0, Count());
    Hear(3);
    EXPECT_EQ(finished, 1);
    SoundManager::PlayBgm(BgmId::BGM_puzzle, 0, Count());
    EXPECT_EQ(SoundManager::CurrentBGM(), BgmId::BGM_puzzle);
    // The new tune is the current one at once, but its callback comes with the end of the change,
    // between 1.9 and 2.1 seconds.
    Hear(1.9);
    EXPECT_EQ(finished, 1);
    Hear(0.2);
    EXPECT_EQ(finished, 2);

    SoundManager::StopBGMFadeOut(Count());
    SoundManager::PlayBgm(BgmId::BGM_puzzle); // asked for again during the fade
    Hear(3);
    EXPECT_EQ(finished, 3);
    EXPECT_TRUE(Audio::Main().MusicPlaying());
    SoundManager::StopBGMFadeOut(Count());
    Hear(1.1);
    EXPECT_EQ(finished, 4);
    EXPECT_FALSE(Audio::Main().MusicPlaying());
    EXPECT_FALSE(SoundManager::CurrentBGM());
}

TEST_F(SoundManagerTest, CountedSoundsTellWhenTheyEnd) {
    SoundManager::PlayEffectLoop(SoundId::EFFECT_button, 3, Count());
    Hear(0.05);
    EXPECT_EQ(finished, 0);
    Hear(5);
    EXPECT_EQ(finished, 1);
    // NONE has nothing to play, so its callback has run before a single step of time.
    SoundManager::PlayEffectLoop(SoundId::NONE, 3, Count());
    EXPECT_EQ(finished, 2);

    auto stop = SoundManager::EffectSoundLoopPlay(SoundId::EFFECT_dialog);
    // Stopping twice must do no harm, as a caller may keep the function after the sound is gone.
    stop();
    stop();
    SoundManager::PlayBgm(BgmId::BGM_night, 1, Count());
    Hear(5);
    EXPECT_EQ(finished, 2);
    Hear(300);
    EXPECT_EQ(finished, 3);
}

TEST_F(SoundManagerTest, VolumesFollowTheSettings) {
    SystemUserSetting::Instance().SetBgmVolume(0.5f);
    SystemUserSetting::Instance().SetEffectVolume(0);
    EXPECT_NEAR(SoundManager::VolumeBGM(), 0.5f, 1e-5f);
    // A setting of 0 comes back as 0.0001 and not as 0.
    EXPECT_NEAR(SoundManager::VolumeEffect(), 0.0001f, 1e-6f);
    SoundManager::UserSoundSetting();
    EXPECT_EQ(SoundManager::VolumeEffect(), 1);
}
