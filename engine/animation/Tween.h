#pragma once

#include "engine/animation/Ease.h"
#include "engine/scene/SceneObject.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

// Moves a value by itself, from what it is when the tween begins to another. It ends with its object.
//
//   co_await Tween::Scale(*block, 1.35f, 0.12f);
//   Tween::Move(*panel, {0, 80}, 0.3f).With(Ease::OutBack).Delay(0.1f).Then([this] { Close(); });
//   Tween::To(*image, image->color.a, 0.4f, 1).Yoyo();
class Tween {
public:
    // Its position, in its parent's space.
    static Tween Move(SceneObject& object, Vec2 to, float seconds);
    // On a smooth path through points of the world.
    static Tween Fly(SceneObject& object, std::vector<Vec2> through, float seconds);
    static Tween Scale(SceneObject& object, float to, float seconds);
    static Tween Turn(SceneObject& object, float degrees, float seconds);
    // The opacity of all that it shows, and all below.
    static Tween Fade(SceneObject& object, float to, float seconds);
    // Any number, place or colour that lives in an object or component.
    template <class T>
    static Tween To(Object& owner, T& value, std::type_identity_t<T> to, float seconds) {
        return {owner, seconds, [&value, to, from = std::optional<T>()](float share) mutable {
                    if (!from) from = value;
                    value = Mix(*from, to, share);
                }};
    }
    // Hands over each value on the way.
    static Tween Value(Object& owner, float from, float to, float seconds, std::function<void(float)> take);

    Tween& With(Ease ease);
    Tween& Delay(float seconds);
    Tween& Loop(int times = endless);
    Tween& Yoyo(int times = endless); // there is one time, back is the next
    Tween& Then(std::function<void()> end);

    // Stays where it is; what comes after doesn't happen.
    void Stop();
    bool Done() const;

private:
    static constexpr int endless = 0;
    struct State;
    Tween(Object& owner, float seconds, std::function<void(float share)> apply);
    static void RunAll();

    std::shared_ptr<State> state;
};
