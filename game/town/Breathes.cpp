/*
 * Keeps a list of the enabled components and, when asked, sends a random one through a single sway
 * that ends where it began.
 */
#include "game/town/Breathes.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Camera.h"

REGISTER(Breathes, turn, move, seconds)

static std::vector<Breathes*> all;

void Breathes::Enabled() { all.push_back(this); }

void Breathes::Disabled() { std::erase(all, this); }

void Breathes::LetOne(Random& random) {
    constexpr Rect sight{{-0.1f, -0.1f}, {1.1f, 1.1f}};
    // A pick that is busy or out of sight uses up a try, so a call may move nothing, but it can't
    // search forever.
    for (int tries = 0; tries < 10 && !all.empty(); ++tries) {
        Breathes& one = *random.Pick(all);
        if (one.breathing) continue;
        if (Camera::Main() && !sight.Contains(Camera::Main()->ToViewport(one.object->WorldPosition()))) continue;
        return one.Breathe();
    }
}

void Breathes::Breathe() {
    breathing = true;
    const float upright = object->turn;
    const Vec2 home = object->position;
    auto pose = [this, upright, home](float share) {
        const float angle = share * 2 * 3.14159265f;
        object->turn = upright + turn * std::sin(angle);
        // After a quarter it is furthest to the side and half way up, after half it is back in the
        // middle and at the top.
        object->position = home + move * Vec2{std::sin(angle), (1 - std::cos(angle)) / 2};
    };
    Tween::Value(*this, 0, 1, seconds, pose).With(Ease::Linear).Then([this, upright, home] {
        // Set exactly, so that rounding doesn't add up over many sways.
        object->turn = upright;
        object->position = home;
        breathing = false;
    });
}
