#pragma once

#include "engine/scene/Component.h"

#include <functional>
#include <list>
#include <optional>
#include <string>

// Steps that come one after another, so that one popup or cutscene ends before the next begins. Those of higher
// priority come first, but never push aside the one that runs.
class PriorityStepQueue {
public:
    // The steps run on the owner and end with it.
    explicit PriorityStepQueue(Component& owner) : owner(owner) {}

    // A step is an action, or a function that gives a routine. Without a priority it takes that of the last one in the
    // queue, or 0. If nothing is running it begins at once.
    template <class Step>
    void Enqueue(Step step, std::string name, std::optional<int> priority = {}) {
        if constexpr (std::is_same_v<std::invoke_result_t<Step>, Routine>)
            Insert({std::move(name), 0, {}, std::move(step)}, priority);
        else
            Insert({std::move(name), 0, std::move(step), {}}, priority);
    }

    bool IsIdle() const { return steps.empty(); }
    // What it is at, for those who look for what holds up a scene.
    std::string RunningStep() const { return steps.empty() ? "none" : steps.front().name; }

private:
    struct QueueStep {
        std::string name;
        int priority;
        std::function<void()> action;
        std::function<Routine()> routine;
    };

    void Insert(QueueStep step, std::optional<int> priority);
    Routine Run();

    Component& owner;
    std::list<QueueStep> steps; // the first one is running
    RoutineHandle running;
    bool isStarting = false;
};
