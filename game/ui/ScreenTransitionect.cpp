#include "game/ui/ScreenTransitionect.h"

#include "engine/scene/Layout.h"
#include "engine/scene/Time.h"
#include "game/core/Run.h"

ScreenTransitionect& ScreenTransitionect::Make() {
    SceneObject& object = Layouts::Create("ScreenTransitionect");
    Run::KeepAcrossScenes(object);
    return *object.Get<ScreenTransitionect>();
}

Routine ScreenTransitionect::Out() {
    co_await Fade(0, 0.2f);
    object->Destroy();
}

Routine ScreenTransitionect::Fade(float to, float seconds) {
    while (group->alpha != to) {
        co_await NextFrame();
        float step = Time::delta / seconds;
        group->alpha = std::clamp(to, group->alpha - step, group->alpha + step);
    }
}
