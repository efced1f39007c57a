#pragma once

#include "engine/scene/Component.h"

// A way of looking at the scene. The rig shows the working one of the highest priority, the latest of equal ones.
class VirtualCamera : public Component {
    COMPONENT(VirtualCamera, Component)

public:
    int priority = 0;
    float halfHeight = 6.4f;
    Ref<SceneObject> follow; // otherwise it looks at its own object's place
    Vec2 offset;
    Vec2 damping; // seconds in which it catches up
    Vec2 land;    // how far from the world's middle there is something to see, or zero: it never looks beyond

    // As near to that place as the land allows.
    Vec2 Within(Vec2 place) const;

    // Where it looks, as of this frame.
    Vec2 At() const { return at; }

private:
    friend class CameraRig;
    void Enabled() override;
    void Disabled() override;
    void Follow();

    Vec2 at;
    bool fresh = true; // begins at its target
};

// Moves the camera on its object to what the live virtual camera sees.
class CameraRig : public Component {
    COMPONENT(CameraRig, Component)

public:
    float blend = 1; // seconds from one virtual camera to the next; 0 cuts

    VirtualCamera* Live() const { return live; }

private:
    void Started() override { LateUpdate(); }
    void LateUpdate() override;

    Ref<VirtualCamera> live;
    Vec2 fromAt; // what it saw when the live one changed
    float fromHeight = 0;
    float blending = 0, passed = 0;
};

// Slides on by itself and slows down until it rests.
class Glide : public Component {
    COMPONENT(Glide, Component)

public:
    float drag = 5; // the share of its speed that it would lose in a second

    void Start(Vec2 worldVelocity) { velocity = worldVelocity; }
    void Stop() { velocity = {}; }
    bool Moving() const { return velocity != Vec2{}; }

private:
    void Animate() override;

    Vec2 velocity;
};
