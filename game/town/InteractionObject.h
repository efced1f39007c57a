#pragma once

#include "engine/animation/Tween.h"
#include "game/core/MainControls.h"

// Something in the town that answers a tap. Until it has done so it hears of no other.
class InteractionObject : public Component {
    COMPONENT(InteractionObject, Component)

public:
    void OnClick() {
        if (!IsBusy()) reaction = StartRoutine(React());
    }
    bool IsBusy() const { return !reaction.Done(); }

protected:
    virtual Routine React() { co_return; }

private:
    RoutineHandle reaction;
};

// Plays one of its figure's animations, another one each time.
class InteractionObjectSkeleton : public InteractionObject {
    COMPONENT(InteractionObjectSkeleton, InteractionObject)

public:
    std::vector<std::string> animations;
    float cooldown = 1; // seconds afterwards

private:
    Routine React() override;
    size_t next = 0;
};

// Plays the cutscene of a `TimeLine` on it, or in turn those below it: a bell rings, a whale jumps.
class InteractionObjectTimeline : public InteractionObject {
    COMPONENT(InteractionObjectTimeline, InteractionObject)

public:
    float cooldown = 0.3f; // seconds afterwards

private:
    Routine React() override;
    size_t next = 0;
};

// A neighbour. He says one of his lines ("CHAR_EDEN_says_1"...), or what he wants if he waits for something.
class InteractionObjectTalk : public InteractionObject {
    COMPONENT(InteractionObjectTalk, InteractionObject)

public:
    std::string who;

private:
    Routine React() override;
    std::string NextLine();
    int next = 0;
};

// Says that there is nothing to be seen there yet.
class SignsObject : public InteractionObject {
    COMPONENT(SignsObject, InteractionObject)

private:
    Routine React() override;
};

// Finds what the player taps among all that stands below its object. Whatever it is gives way a little and springs
// back, and an `InteractionObject` answers.
class TownTaps : public Component {
    COMPONENT(TownTaps, Component)

private:
    void Created() override;
    void Enabled() override { controls.Enable(); }
    void Disabled() override { controls.Disable(); }
    void OnTap(Vec2 screen);
    // What has its place by its foot, the foremost that covers the point.
    static SceneObject* Find(const SceneObject& group, Vec2 world);
    void Squash(SceneObject& thing);

    MainControls controls;
    Ref<SceneObject> squashed;
    Vec2 squashedScale; // of its own
    std::optional<Tween> squash;
};
