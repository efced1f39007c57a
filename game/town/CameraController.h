#pragma once

#include "engine/animation/CameraRig.h"
#include "engine/animation/Tween.h"
#include "game/core/Singleton.h"

#include <deque>

// How far the player may look around once he has received a quest. The last such border counts.
class BoundaryInfo : public Component {
    COMPONENT(BoundaryInfo, Component)

public:
    std::string receiveQuestID; // empty: from the start
    std::vector<Vec2> points;   // in its object's space
};

// The player's eye on the town. One finger pans it, a second one zooms as well, and so does the wheel: what lies under
// them stays there. Let go while it moves, it glides on.
//
//   co_await CameraController::Instance()->LookAt(house.WorldPosition(), 1.9f);
class CameraController : public ComponentSingleton<CameraController> {
    COMPONENT(CameraController, ComponentSingleton<CameraController>)

public:
    float maxZoomOut = 0.5f, maxZoomIn = 2;

    float CurrentZoom() const { return zoom; }
    Vec2 Position() const { return object->WorldPosition(); }
    bool IsPulled() const { return grip.pulls; }
    // He has moved it since code last did.
    bool IsWherePlayerWants() const { return isPlayers; }
    // At once. Both end whatever moved it before.
    void Move(Vec2 position);
    // Keeps a point of the world where it is on the screen.
    void Zoom(float zoom, Vec2 center);
    // Goes there. The player may take over on the way; it's over then, too.
    Routine LookAt(Vec2 position, float zoom);
    Routine LookAt(Vec2 position) { return LookAt(position, zoom); }

private:
    bool KeepAcrossScenes() const override { return false; }
    void Started() override { Show(Position(), 1); }
    void Update() override;
    void Animate() override;

    void Hold();
    void LetGo();
    void Settle();
    void TurnWheel();
    // As near to that as the land and the limits allow.
    void Show(Vec2 position, float zoom);
    float Allowed(float zoom) const;
    float HalfHeight(float zoom) const;
    Vec2 Offset(Vec2 screen, float zoom) const; // of a point of the screen from its middle, in the world's units
    // Pulls a place beyond the border towards it, or away from it with a share above 1.
    Vec2 Pulled(Vec2 position, float share) const;

    Ref<VirtualCamera> eye;
    Ref<Glide> glide;
    Ref<SceneObject> borders; // above objects with a `BoundaryInfo`, in their order

    float zoom = 1;
    std::optional<Tween> travel;
    bool isPlayers = false;         // where he wants it
    bool settles = false;           // it comes back to within the border
    std::optional<float> wheelZoom; // what the wheel asks for
    Vec2 wheelAt;

    std::vector<int> fingers; // that came down on the town
    struct Grip {             // how they hold it
        size_t fingers = 0;
        Vec2 place; // of the world, below their middle
        float spread = 0, zoom = 1;
        Vec2 from;          // where that was on the screen
        bool pulls = false; // more than a tap would
    } grip;
    struct Sample {
        double time;
        Vec2 position;
    };
    std::deque<Sample> samples; // of the last moments
};

// Lets the town show through all that its object shows while the player pulls it.
class PaleWhilePulled : public Component {
    COMPONENT(PaleWhilePulled, Component)

    void Animate() override;
};
