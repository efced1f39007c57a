/*
 * Moves a block's height and lean on two damped springs and draws it accordingly, without touching
 * its place in the world. Others set the targets, by holding the block or giving it a partner, or
 * push a spring's speed, and wake the component. Animate puts it to sleep once nobody holds it and
 * both springs rest.
 */
#include "game/blocks/components/FocusBlockComponent.h"

#include "engine/draw/Painter.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"
#include "game/platform/SoundManager.h"

REGISTER(FocusBlockComponent)

void FocusBlockComponent::OnFocusIn(bool smooth) {
    // Holders are counted, so a second one changes nothing and each needs its own OnFocusOut.
    if (count++ > 0) return;
    smooth ? block->UIRoot().SetSmoothActive(false) : block->UIRoot().SetForcedActive(false);
    SetEnabled(true);
}

void FocusBlockComponent::OnFocusOut(bool smooth) {
    // Needs no waking: while someone held it, Rests() was false and it stayed enabled.
    if (--count > 0) return;
    smooth ? block->UIRoot().SetSmoothActive(true) : block->UIRoot().SetForcedActive(true);
}

void FocusBlockComponent::LeanTo(Block* other) {
    leaningTo = other;
    SetEnabled(true);
}

void FocusBlockComponent::Land() {
    if (count > 0) return; // the player has caught it
    // The push drives the height below 0, which BeginDraw shows as a squash.
    height.speed -= 10;
    SetEnabled(true);
    SoundManager::PlayEffect(SoundId::EFFECT_block_drop);
    auto cell = block->GetGridPoint();
    if (!cell) return;
    auto& map = block->Grid()->GetGridMap();
    for (GridPoint near : map.GetGridPointsInRange(*cell, 2))
        if (Block* other = map.TryGetBlock(near); other && other->moveState.IsAvailable())
            other->object->Get<FocusBlockComponent>()->GiveWay(object->WorldPosition());
}

void FocusBlockComponent::GiveWay(Vec2 place) {
    if (count > 0 || leaningTo) return;
    Face(place);
    // Face points at the place, so a negative lean goes away from it.
    lean.speed -= 16;
    SetEnabled(true);
}

void FocusBlockComponent::Face(Vec2 place) {
    const Vec2 way = place - object->WorldPosition();
    // The lower bound avoids dividing by 0 and softens close ones: a distance of 0.15 gives a
    // length of 0.5.
    direction = way / std::max(way.Length(), 0.3f);
}

// In steps short enough to stay calm in long frames.
void FocusBlockComponent::Spring::Move(float target, float seconds) {
    constexpr float step = 1 / 120.f, stiffness = 500, friction = 20;
    // A frame of 0.025 s takes three steps; one of 2 s counts as only 0.1 s.
    for (float left = std::min(seconds, 0.1f); left > 0; left -= step) {
        float time = std::min(left, step);
        speed += ((target - at) * stiffness - speed * friction) * time;
        at += speed * time;
    }
    // Rests() compares exactly, so without this snap the component might stay awake for a long
    // time.
    if (std::abs(at - target) < 0.01f && std::abs(speed) < 0.2f) at = target, speed = 0;
}

void FocusBlockComponent::Animate() {
    height.Move(count > 0, Time::delta);
    lean.Move(leaningTo ? 1.7f : 0, Time::delta);
    block->GetSprite().height = std::max(0.f, 0.16f * height.at);
    if (leaningTo) Face(leaningTo->object->WorldPosition());
    if (Rests()) SetEnabled(false);
}

void FocusBlockComponent::BeginDraw(Painter& painter) {
    if (count > 0 || height.at > 0.3f) {
        painter.state.layer = SortingLayer("BlockFocus");
        painter.state.order = 0;
        painter.state.clip = {{-1e9f, -1e9f}, {1e9f, 1e9f}}; // it may leave the board's window
    }
    // Below its cell it gets broad and flat, and stays with its foot where it was.
    const float up = std::max(height.at, 0.f), flat = std::max(-height.at, 0.f);
    // Lifted to 1 without lean, it is 1.14 times as big and 0.07 higher. At -0.5 it is 1.25 wide,
    // 0.6 high and 0.14 lower.
    const float size = 1 + 0.14f * up + 0.1f * lean.at;
    const Vec2 move = Vec2{0, 0.07f * up - 0.28f * flat} + direction * (0.1f * lean.at);
    painter.state.place = painter.state.place * Matrix{{size + 0.5f * flat, 0}, {0, size - 0.8f * flat}, move};
}
