/*
 * Moves a block smoothly, either along a line to a given place or in an arc from elsewhere to its
 * cell. Both ways stop the previous movement first and end by setting the block on its grid
 * position.
 */
#include "game/blocks/components/MoveBlockComponent.h"

#include "game/platform/SoundManager.h"

REGISTER(MoveBlockComponent)

void MoveBlockComponent::OnMove(Vec2 position, float seconds) {
    if (!block->moveState.IsAvailable()) return;
    Stop();
    // In its parent's space, which may scroll meanwhile.
    Vec2 to = object->Parent()->WorldPlace().Inverse() * position;
    moving = Tween::Move(*object, to, seconds);
    moving->Then([this] { block->SetGridPosition(false); });
}

void MoveBlockComponent::Deliver(Vec2 from) {
    Vec2 to = object->WorldPosition();
    // Up to a distance of about 1.14 the flight takes 0.29 seconds, at 1.25 it takes 0.31, and
    // from 1.6 on 0.4. The lower bound of 0.01 prevents a division by zero.
    float distance = (to - from).Length(), seconds = 1 / std::clamp(4 / std::max(distance, 0.01f), 2.5f, 3.5f);
    // Must come before flying is set, or it would end the focus of the new flight.
    Stop();
    flying = true;
    block->OnFocusIn(false);
    SoundManager::PlayEffect(SoundId::EFFECT_block_move);
    object->SetWorldPosition(from);
    object->scale = {0.4f, 0.4f};
    Tween::Scale(*object, 1, seconds);
    Vec2 top = (from + to) / 2 + Vec2{0, 0.3f + distance * 0.15f};
    moving = Tween::Fly(*object, {top, to}, seconds);
    moving->Then([this] {
        Stop();
        block->SetGridPosition(true);
    });
}

void MoveBlockComponent::Stop() {
    if (moving) moving->Stop();
    moving.reset();
    // The flag is cleared as it is read, so one flight gives back its focus once.
    if (std::exchange(flying, false)) block->OnFocusOut(true);
}
