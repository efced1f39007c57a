#pragma once

#include "engine/scene/Component.h"
#include "game/core/MainControls.h"

// One kind of thing that the player may have overlooked. What is in view comes first.
class InGameHintModule : public Component {
    COMPONENT(InGameHintModule, Component)

public:
    // Whether there is such a thing now, which it then remembers.
    virtual bool CanPlay() = 0;
    void Play();
    void Stop();
    bool IsPlaying() const { return !playing.Done(); }

protected:
    virtual Routine PlayRoutine() = 0;
    // Puts back whatever the hint has changed.
    virtual void Reset() = 0;

private:
    Routine PlayAndReset();
    RoutineHandle playing;
};

// Points to something useful while the player leaves the board alone: the first of the modules on its object that has
// something to show. If nothing comes of it the next one has its turn, after ever longer pauses. Any touch ends it.
class InGameHintPlayer : public Component {
    COMPONENT(InGameHintPlayer, Component)

public:
    float waitTime = 2;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void StopHints();
    void RestartHints();
    Routine WaitAndPlay();

    MainControls controls;
    RoutineHandle waiting;
    Ref<InGameHintModule> current;
};
