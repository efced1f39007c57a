#include "game/blocks/components/FocusBlockComponent.h"

#include "engine/draw/Painter.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"
#include "game/blocks/BlockUIRoot.h"

void FocusBlockComponent::OnFocusIn(bool smooth) {
    if (count++ > 0) return;
    smooth ? block->UIRoot().SetSmoothActive(false) : block->UIRoot().SetForcedActive(false);
    SetEnabled(true);
}

void FocusBlockComponent::OnFocusOut(bool smooth) {
    if (--count > 0) return;
    smooth ? block->UIRoot().SetSmoothActive(true) : block->UIRoot().SetForcedActive(true);
}

void FocusBlockComponent::LeanTo(Block* other) {
    leaningTo = other;
    SetEnabled(true);
}

// In steps short enough to stay calm in long frames.
void FocusBlockComponent::Spring::Move(float target, float seconds) {
    constexpr float step = 1 / 120.f, stiffness = 500, friction = 26;
    for (float left = std::min(seconds, 0.1f); left > 0; left -= step) {
        float time = std::min(left, step);
        speed += ((target - at) * stiffness - speed * friction) * time;
        at += speed * time;
    }
    if (std::abs(at - target) < 0.001f && std::abs(speed) < 0.01f) at = target, speed = 0;
}

void FocusBlockComponent::Animate() {
    height.Move(count > 0, Time::delta);
    lean.Move(leaningTo != nullptr, Time::delta);
    block->GetSprite().height = std::max(0.f, 0.16f * height.at);
    if (leaningTo) {
        Vec2 way = leaningTo->object->WorldPosition() - object->WorldPosition();
        direction = way / std::max(way.Length(), 0.3f);
    }
    if (count <= 0 && !leaningTo && height.Rests(0) && lean.Rests(0)) SetEnabled(false);
}

void FocusBlockComponent::BeginDraw(Painter& painter) {
    if (count > 0 || height.at > 0.3f) {
        painter.state.layer = SortingLayer("BlockFocus");
        painter.state.order = 0;
        painter.state.clip = {{-1e9f, -1e9f}, {1e9f, 1e9f}}; // it may leave the board's window
    }
    float size = 1 + 0.14f * height.at + 0.1f * lean.at;
    Vec2 move = Vec2{0, 0.07f} * height.at + direction * (0.1f * lean.at);
    painter.state.place = painter.state.place * Matrix{{size, 0}, {0, size}, move};
}
