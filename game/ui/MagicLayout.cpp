/*
 * Keeps for each active child the place where it is shown and the one where it belongs. Before
 * each draw a position that differs from the shown one becomes the new target, and the shown place
 * moves towards it. Glide turns this on until all is still.
 */
#include "game/ui/MagicLayout.h"

#include "engine/scene/Time.h"

REGISTER(MagicLayout, movementTime)

static const double settleSeconds = 0.5;

// From where they are now, since the group may place them anew before they are next drawn.
void MagicLayout::EditModeStart() {
    if (std::exchange(isEditMode, true)) return;
    for (SceneObject* each : object->Children())
        if (each->Active()) children.push_back({each, each->position, each->position});
}

void MagicLayout::BeforeDraw() {
    if (!isEditMode) return;
    // A child that was switched off is forgotten, so when it returns it starts where it then
    // stands.
    std::erase_if(children, [](auto& child) { return !child.object || !child.object->Active(); });
    for (SceneObject* each : object->Children()) {
        if (!each->Active()) continue;
        auto known = std::ranges::find(children, each, [](auto& child) { return child.object.Get(); });
        if (known == children.end()) {
            children.push_back({each, each->position, each->position});
            continue;
        }
        // The group has placed it anew.
        if (each->position != known->shown) known->target = each->position;
        Vec2 way = known->target - known->shown;
        float distance = way.Length();
        if (distance > 0.01f) {
            // The last steps are short ones.
            float speed = (50 + 250 * std::min(distance / 200, 1.f)) / movementTime;
            // With a movementTime of 0.1 the speed is 3000 units a second from a distance of 200
            // on, 1750 at 100 and about 500 at the end.
            float step = std::min(speed * Time::delta, distance);
            known->shown = step == distance ? known->target : known->shown + way * (step / distance);
            lastMovement = Time::now;
        }
        each->position = known->shown;
    }
}

void MagicLayout::Glide() {
    EditModeStart();
    // Counts as movement, or the routine would end before the group has placed anything anew. A
    // second call merely prolongs the wait.
    lastMovement = Time::now;
    if (gliding.Done()) gliding = StartRoutine(ExitWhenStill());
}

Routine MagicLayout::ExitWhenStill() {
    co_await Until([this] { return !IsMovement(); });
    EditModeExit();
}

void MagicLayout::EditModeExit() {
    // A child that the group has moved since the last draw keeps that newer place; its old target
    // no longer holds.
    for (auto& child : children)
        if (child.object && child.object->position == child.shown) child.object->position = child.target;
    children.clear();
    isEditMode = false;
}

bool MagicLayout::IsMovement() const { return isEditMode && Time::now - lastMovement < settleSeconds; }
