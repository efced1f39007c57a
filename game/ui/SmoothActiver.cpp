/*
 * Turns requests to show or hide into a count, and lets the alpha of a CanvasGroup follow it.
 * SetSmoothActive wakes Update only when shown turns to hidden or back.
 */
#include "game/ui/SmoothActiver.h"

#include "engine/scene/Time.h"
#include "engine/ui/Groups.h"

REGISTER(SmoothActiver, isActiveCountMode)
REGISTER(BlockUI, priority)
REGISTER(BlockUIText, label)

float& SmoothActiver::Alpha() { return object->GetOrAdd<CanvasGroup>().alpha; }

bool SmoothActiver::Change(bool active) {
    bool before = IsActive();
    // Counting from 1, two hides lead to -1, and only the second show after them brings it back.
    // Without counting the last call decides.
    count = isActiveCountMode ? count + (active ? 1 : -1) : active;
    return IsActive() != before;
}

void SmoothActiver::SetSmoothActive(bool active) {
    if (Change(active)) SetEnabled(true);
}

void SmoothActiver::SetForcedActive(bool active) {
    if (Change(active)) Alpha() = IsActive() ? 1 : 0;
}

void SmoothActiver::SetActiveAlpha(float alpha) {
    activeAlpha = alpha;
    SetEnabled(true);
}

// A full fade takes a quarter of a second. In between it sleeps.
void SmoothActiver::Update() {
    float &alpha = Alpha(), goal = IsActive() ? activeAlpha : 0, step = 4 * Time::delta;
    alpha = std::clamp(goal, alpha - step, alpha + step);
    if (alpha == goal) SetEnabled(false);
}
