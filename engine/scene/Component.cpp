/*
 * Takes a component through its life: on and off, faults, routines and the end. Its flags decide
 * what each call may still do, while World keeps the lists of who works, is marked or is gone.
 * Destroy only marks it; DestroyNow runs the whole end at once.
 */
#include "engine/scene/Component.h"

#include "engine/scene/Time.h"
#include "engine/scene/World.h"

const ComponentType& Component::StaticType() {
    static const ComponentType type{"Component", nullptr, nullptr, {}, {}};
    return type;
}

std::string Component::Description() const { return fmt::format("{} on {}", Type().name, object->Path()); }

void Component::SetEnabled(bool enable) {
    if (enabled == enable) return;
    enabled = enable;
    // Until it is created and its object active, only the wish is kept.
    if (!created || !object->ActiveInTree()) return;
    if (enable && !working && !ending) World::Current().Join(*this);
    if (!enable && working) World::Current().Leave(*this);
}

void Component::Changed() { object->Changed(); }

void Component::Destroy() {
    if (ending) return;
    ending = true;
    World::Current().marked.push_back(this);
}

void Component::DestroyNow() {
    // Set before the hooks below, so that none of them can mark it again or let it rejoin the
    // world.
    ending = true;
    if (working) World::Current().Leave(*this);
    StopRoutines();
    // The flag falls before the call, so Destroyed runs once even if the hook calls DestroyNow
    // itself.
    if (std::exchange(created, false)) CallHook(&Component::Destroyed);
    StopRoutines(); // which that hook may have started
    auto& siblings = object->components;
    auto place = std::ranges::find(siblings, this, &std::unique_ptr<Component>::get);
    if (place == siblings.end()) return; // a hook has done it
    Expire();
    // Handed to the world instead of deleted here, as this very method is still running on it.
    World::Current().gone.push_back(std::move(*place));
    siblings.erase(place);
}

// What fails once may be well again in the next frame.
void Component::CountFault() {
    constexpr int patience = 3;
    // Faults in frames 10, 11 and 12 count up to 3 and switch it off; after 10 and 11, one in
    // frame 13 starts again at 1.
    faults = Time::frame - std::exchange(lastFault, Time::frame) <= 1 ? faults + 1 : 1;
    if (faults == patience) SetEnabled(false);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (!Ref(this) || !object->ActiveInTree()) {
        for (const SceneObject* each = object; each; each = each->Parent())
            if (each->Destroying()) return {}; // it hears of others that go with it
        LogWarning("{}: a routine can't start while {} is inactive", Type().name, object->Path());
        return {};
    }
    return World::Current().routines.Start(*this, std::move(routine));
}

void Component::StopRoutines() {
    // The list is emptied before the walk, so routines started or removed meanwhile don't disturb
    // it.
    while (!routines.empty()) // ending one may start another
        for (const auto& running : std::exchange(routines, {})) RoutineHandle(running).Stop();
}
