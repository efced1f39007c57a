/*
 * Plays music and effects through Audio::Main() and remembers the current piece, the looping voice
 * and the routines that wait to run a finish action. Replacing or stopping a piece also stops its
 * routine, so a finish action that hasn't run yet is dropped.
 */
#include "game/platform/SoundManager.h"

#include "engine/base/Random.h"
#include "game/core/Features.h"

REGISTER(SoundManager)

static const double usualFade = 1;

// Filled in while the program starts. Each Set must return true, or the ones after it are skipped.
static const bool connected =
    Features::setBgmVolume.Set(SoundManager::SetVolumeBGM) &&
    Features::setEffectVolume.Set(SoundManager::SetVolumeEffect) &&
    Features::muteEffects.Set([](bool mute) { Audio::Main().SetMuted(SoundGroup::Effects, mute); });

static void Call(const SoundManager::Action& action) {
    if (action) action();
}

void SoundManager::PlayBgm(BgmId music, int times, Action onFinish) {
    SoundManager* manager = Instance();
    if (!manager || manager->currentMusic == music) return;
    const double fadeSeconds = Features::isCutscenePlaying() ? 0.3 : usualFade; // a film's music comes with its picture
    // The old piece fades out before the new one fades in, which takes 2 seconds usually and 0.6
    // in a cutscene. This is asked before PlayMusic, since afterwards the new piece would count as
    // well.
    double untilHeard = Audio::Main().MusicPlaying() ? 2 * fadeSeconds : 0;
    // If the piece can't be played, `onFinish` runs at once, and the current piece and its routine
    // stay as they were.
    if (!Audio::Main().PlayMusic(NameOf(music), fadeSeconds, std::max(times, 0))) return Call(onFinish);
    manager->currentMusic = music;
    manager->musicRoutine.Stop();
    manager->musicRoutine = manager->StartRoutine(manager->FinishMusic(untilHeard, times, std::move(onFinish)));
}

Routine SoundManager::FinishMusic(double untilHeard, int times, Action onFinish) {
    if (times > 0)
        co_await Until([] { return !Audio::Main().MusicPlaying(); });
    else if (untilHeard > 0)
        co_await RealSeconds(untilHeard);
    Call(onFinish);
}

void SoundManager::StopBGM() {
    Audio::Main().StopMusic();
    if (!instance) return;
    instance->musicRoutine.Stop();
    instance->currentMusic.reset();
}

void SoundManager::StopBGMFadeOut(Action onFinish) {
    SoundManager* manager = Instance();
    if (!manager) return;
    Audio::Main().StopMusic(usualFade);
    manager->musicRoutine.Stop();
    // From now on each piece may be asked for again, and is heard after the fade.
    manager->currentMusic.reset();
    // Not kept in `musicRoutine`, so a piece that starts during the fade doesn't take this
    // `onFinish` away.
    manager->StartRoutine(manager->FinishMusic(usualFade, 0, std::move(onFinish)));
}

// Knocks and pops come hundreds of times in an hour, so no two of them are quite alike. Tunes stay in tune.
static double PitchOf(SoundId sound) {
    static constexpr SoundId knocks[]{
        SoundId::EFFECT_button,        SoundId::EFFECT_block_touch, SoundId::EFFECT_block_drop,
        SoundId::EFFECT_block_move,    SoundId::EFFECT_object_pop,  SoundId::EFFECT_deco_01_break,
        SoundId::EFFECT_deco_02_break, SoundId::EFFECT_page_next,   SoundId::EFFECT_paper_draw};
    static Random chance(1); // not the one of the game's rules
    // At most a semitone up or down: exp2(1/12) is about 1.059, exp2(-1/12) about 0.944.
    return std::ranges::find(knocks, sound) == std::end(knocks) ? 1 : std::exp2(chance.Range(-1.f, 1.f) / 12);
}

void SoundManager::PlayEffect(SoundId sound) {
    if (sound != SoundId::NONE && !Run::Ending()) Audio::Main().Play(NameOf(sound), 1, PitchOf(sound));
}

void SoundManager::PlayEffectLoop(SoundId sound, int times, Action onFinish) {
    SoundManager* manager = Instance();
    if (!manager) return;
    // This also sets `loop` to 0, so with NONE, or without a count, `onFinish` runs at once.
    StopLoopEffect();
    if (sound != SoundId::NONE) manager->loop = Audio::Main().Play(NameOf(sound), std::max(times, 0));
    if (manager->loop && times > 0)
        manager->loopRoutine = manager->StartRoutine(manager->FinishLoop(std::move(onFinish)));
    else
        Call(onFinish);
}

Routine SoundManager::FinishLoop(Action onFinish) {
    co_await Until([this] { return !Audio::Main().Playing(loop); });
    Call(onFinish);
}

void SoundManager::StopLoopEffect() {
    if (!instance) return;
    instance->loopRoutine.Stop();
    Audio::Main().Stop(std::exchange(instance->loop, 0));
}

SoundManager::Action SoundManager::EffectSoundLoopPlay(SoundId sound) {
    // Even here the caller gets an action that he can call, one that does nothing.
    if (sound == SoundId::NONE || Run::Ending()) return [] {};
    return [voice = Audio::Main().Play(NameOf(sound), 0)] { Audio::Main().Stop(voice); };
}

void SoundManager::Destroyed() {
    Audio::Main().StopMusic();
    Audio::Main().Stop(loop);
}
