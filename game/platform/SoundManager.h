#pragma once

#include "engine/audio/Audio.h"
#include "game/core/Singleton.h"
#include "game/platform/SoundId.h"

// The game's sound. It lives as long as the run, so what plays goes on from scene to scene.
class SoundManager : public AutoCreatedComponentSingleton<SoundManager> {
    COMPONENT(SoundManager, AutoCreatedComponentSingleton<SoundManager>)

public:
    // Plays nothing for `NONE`, and while the run ends.
    static void PlayEffect(SoundId sound);

    Audio audio;

private:
    void InstanceCreated() override;
    void Update() override;
};
