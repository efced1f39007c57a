/*
 * Waits out the delay, if there is one, then plays the sound.
 */
#include "game/ui/EffectSoundPlayer.h"

REGISTER(EffectSoundPlayer, sound, delay)

Routine EffectSoundPlayer::Play() {
    if (delay > 0) co_await Seconds(delay);
    SoundManager::PlayEffect(sound);
}
