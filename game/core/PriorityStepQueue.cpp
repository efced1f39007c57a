/*
 * Orders waiting steps by falling priority and works through them in one routine, which Insert
 * starts if none is running.
 */
#include "game/core/PriorityStepQueue.h"

void PriorityStepQueue::Insert(QueueStep step, std::optional<int> priority) {
    step.priority = priority.value_or(steps.empty() ? 0 : steps.back().priority);
    auto place = steps.begin();
    // The search skips the running front: a 5 put into 0, 7, 5, 3 lands before the 3.
    if (!steps.empty())
        place =
            std::find_if(std::next(place), steps.end(), [&](auto& other) { return other.priority < step.priority; });
    steps.insert(place, std::move(step));

    // The first steps run inside the starting call, before there is a handle, and may add others.
    if (isStarting || !running.Done()) return;
    isStarting = true;
    running = owner.StartRoutine(Run());
    isStarting = false;
}

Routine PriorityStepQueue::Run() {
    while (!steps.empty()) {
        QueueStep& step = steps.front();
        if (step.routine)
            co_await Contain("The step " + step.name, step.routine());
        else
            Contain("The step " + step.name, step.action);
        // Removed only once done, so that meanwhile IsIdle is false and new steps line up behind
        // it.
        steps.pop_front();
    }
}
