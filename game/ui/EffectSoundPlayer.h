#pragma once

#include "game/platform/SoundManager.h"

// Plays a sound each time its object appears, perhaps a moment later.
class EffectSoundPlayer : public Component {
    COMPONENT(EffectSoundPlayer, Component)

    void Enabled() override { StartRoutine(Play()); }
    Routine Play();

    SoundId sound = SoundId::NONE;
    float delay = 0;
};
