#pragma once

#include "engine/base/Contain.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Routine.h"

class Painter;

// All behaviour of scene objects. A kind declares itself with `COMPONENT` and `REGISTER`; the hooks are called in the
// order in which they stand here. One that throws while it comes to life is switched off, and so is one that goes on
// throwing in its frames; everything else lives on.
class Component : public Object {
public:
    // Whose component it is; set before the first hook.
    SceneObject* object = nullptr;

    // A component takes part in frames while it is enabled and its object is active in the tree.
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool enable);
    bool Working() const { return working; }

    void Changed() override;

    // Takes effect with the end of the frame's work, or at once.
    void Destroy();
    void DestroyNow();

    // Runs it at once up to its first wait. It ends with the component, or when the object becomes inactive.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();

    static const ComponentType& StaticType();
    virtual const ComponentType& Type() const { return StaticType(); }
    std::string Description() const override;

protected:
    // Inside the call that adds it, or with its object's first activation; all of a new tree's before any is enabled.
    virtual void Created() {}
    virtual void Enabled() {}
    // Before its first frame, after the code that made it has returned.
    virtual void Started() {}
    virtual void Update() {}
    // After routines and before late updates: what moves by itself.
    virtual void Animate() {}
    virtual void LateUpdate() {}
    // Gives its children their places and sizes. Parents come before children.
    virtual void Arrange() {}
    virtual void BeforeDraw() {}
    // Changes how its object and all below it are drawn (alpha, order, place), whichever component comes first.
    virtual void BeginDraw(Painter&) {}
    // What it changes in the painter's state holds for later components and all below.
    virtual void Draw(Painter&) {}
    virtual void Disabled() {}
    virtual void Destroyed() {}

private:
    friend class SceneObject;
    friend class World;
    friend class Routines;

    // Calls one of its hooks, in which faults end.
    template <class... Args>
    bool CallHook(void (Component::*hook)(Args...), std::type_identity_t<Args>... args) {
        return Contain([this] { return Description(); }, [&] { (this->*hook)(args...); });
    }
    template <class... Args>
    void CallFrameHook(void (Component::*hook)(Args...), std::type_identity_t<Args>... args) {
        if (!CallHook(hook, args...)) CountFault();
    }
    void CountFault();

    std::vector<std::shared_ptr<RunningRoutine>> routines; // its own, perhaps some that have ended
    std::array<uint32_t, 4> places{};                      // in the world's lists of who takes part in a step
    uint64_t lastFault = 0;                                // the frame of it
    uint8_t faults = 0;                                    // one after the other
    bool enabled = true;
    bool created = false, working = false, started = false, ending = false;
};

#include "engine/scene/SceneObject.h"
