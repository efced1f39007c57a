#pragma once

#include "engine/animation/Film.h"

// Plays the film on its object as soon as that appears. Once it has run through, or the player has skipped it, the
// object goes.
class UITimelineVideoPlayer : public Component {
    COMPONENT(UITimelineVideoPlayer, Component)

private:
    void Started() override { StartRoutine(Play()); }
    Routine Play();
    void Skip() { object->Get<Film>()->Stop(); }
};
