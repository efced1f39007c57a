/*
 * Gathers actions and runs them in one batch, with its updates switched off while none wait.
 */
#include "game/core/NextFrameInvoker.h"

#include "engine/scene/Time.h"

REGISTER(NextFrameInvoker)

void NextFrameInvoker::Invoke(std::function<void()> action) {
    if (pending.empty()) frame = Time::frame;
    pending.push_back(std::move(action));
    SetEnabled(true);
}

void NextFrameInvoker::Update() {
    if (frame == Time::frame) return;
    auto actions = std::exchange(pending, {});
    // Comes before the actions, since one that calls Invoke switches updates on again for a new
    // batch.
    SetEnabled(false);
    for (auto& action : actions) Contain("What was left for the next frame", action);
}
