#include "game/ui/ScreenTransitionect.h"

#include "engine/scene/Time.h"
#include "engine/scene/World.h"
#include "game/core/Run.h"

ScreenTransitionect& ScreenTransitionect::Make() {
    SceneObject& object = World::Current().root.AddChild("ScreenTransitionect");
    Run::KeepAcrossScenes(object);
    auto& canvas = object.Add<Canvas>();
    canvas.layer = "Message";
    canvas.order = 1000;
    return object.Add<ScreenTransitionect>();
}

Routine ScreenTransitionect::In() { return Fade(1, 0.3f); }

Routine ScreenTransitionect::Out() {
    co_await Fade(0, 0.2f);
    object->Destroy();
}

Routine ScreenTransitionect::Fade(float to, float seconds) {
    while (alpha != to) {
        co_await NextFrame();
        float step = Time::delta / seconds;
        alpha = std::clamp(to, alpha - step, alpha + step);
    }
}
