#include "game/ui/EffectSoundPlayer.h"

Routine EffectSoundPlayer::Play() {
    if (delay > 0) co_await Seconds(delay);
    SoundManager::PlayEffect(sound);
}
