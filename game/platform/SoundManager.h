#pragma once

#include "engine/audio/Audio.h"
#include "game/core/Singleton.h"
#include "game/platform/SoundId.h"

#include <functional>
#include <optional>

// The game's sound. Music goes on from scene to scene until somebody asks for another piece. While the run ends,
// nothing plays any more.
class SoundManager : public AutoCreatedComponentSingleton<SoundManager> {
    COMPONENT(SoundManager, AutoCreatedComponentSingleton<SoundManager>)

public:
    using Action = std::function<void()>;

    // Does nothing if this piece is the current one, else what plays fades out first. Without a count it repeats for
    // ever, and `onFinish` runs as soon as it is fully heard.
    static void PlayBgm(BgmId music, int times = 0, Action onFinish = {});
    static void StopBGM();
    static void StopBGMFadeOut(Action onFinish = {});
    // What has been started last, unless it was stopped.
    static std::optional<BgmId> CurrentBGM() { return instance ? instance->currentMusic : std::nullopt; }

    static void PlayEffect(SoundId sound);
    static void PlayButtonClick() { PlayEffect(SoundId::EFFECT_button); }
    static void StopEffect() { Audio::Main().StopEffects(); }

    // One effect at a time that repeats, as often as is said or until it is stopped.
    static void PlayEffectLoop(SoundId sound, int times = 0, Action onFinish = {});
    static void StopLoopEffect();
    // Any number of them. Each plays until the action that it returns is called.
    static Action EffectSoundLoopPlay(SoundId sound);

    // From 0.0001, which nobody hears, to 1.
    static float VolumeMaster() { return Audio::Main().Volume(SoundGroup::Master); }
    static float VolumeBGM() { return Audio::Main().Volume(SoundGroup::Music); }
    static float VolumeEffect() { return Audio::Main().Volume(SoundGroup::Effects); }
    static void SetVolumeMaster(float volume) { Audio::Main().SetVolume(SoundGroup::Master, volume); }
    static void SetVolumeBGM(float volume) { Audio::Main().SetVolume(SoundGroup::Music, volume); }
    static void SetVolumeEffect(float volume) { Audio::Main().SetVolume(SoundGroup::Effects, volume); }
    static void UserSoundSetting() { SetVolumeBGM(1), SetVolumeEffect(1); }

    // Silences everything and leaves the volumes as they are.
    static bool IsSoundMute() { return Audio::Main().Muted(SoundGroup::Master); }
    static void SetIsSoundMute(bool mute) { Audio::Main().SetMuted(SoundGroup::Master, mute); }

private:
    void Destroyed() override;
    Routine FinishMusic(double fadeSeconds, int times, Action onFinish);
    Routine FinishLoop(Action onFinish);

    std::optional<BgmId> currentMusic;
    Audio::Voice loop = 0;
    RoutineHandle musicRoutine, loopRoutine;
};
