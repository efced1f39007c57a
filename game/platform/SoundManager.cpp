#include "game/platform/SoundManager.h"

#include "engine/audio/Audio.h"
#include "game/core/Features.h"

static float effectVolume = 1;
static bool areEffectsMuted = false;

static void SetEffects() { Audio::Main().SetVolume(SoundGroup::Effects, areEffectsMuted ? 0 : effectVolume); }

static const bool isConnected = [] {
    Features::setBgmVolume = [](float volume) { Audio::Main().SetVolume(SoundGroup::Music, volume); };
    Features::setEffectVolume = [](float volume) {
        effectVolume = volume;
        SetEffects();
    };
    Features::muteEffects = [](bool mute) {
        areEffectsMuted = mute;
        SetEffects();
    };
    return true;
}();

void SoundManager::PlayEffect(SoundId sound) {
    if (sound != SoundId::NONE) Audio::Main().Play(NameOf(sound));
}
