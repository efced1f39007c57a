#include "game/ui/TargetAndUIPositionSync.h"

#include "engine/ui/Groups.h"
#include "game/ui/OutGameObjectUIRoot.h"
#include "game/ui/TagRegistry.h"

REGISTER(TargetAndUIPositionSync)

// A mark dives below a sign of the HUD, as far as it is high, so that it can be seen and tapped. It does so while it
// comes near from the side, too. Whatever is higher up fades, or it would look out between the signs.
static void KeepClear(SceneObject& mark, const SceneObject& sign) {
    const Matrix toMarks = mark.Parent()->WorldPlace().Inverse();
    auto box = [&](const SceneObject& object) {
        const Matrix place = object.WorldPlace();
        const Rect own = object.LocalRect();
        return Rect{toMarks * (place * own.min), toMarks * (place * own.max)};
    };
    const Rect its = box(mark), there = box(sign);
    const float beside = std::min(its.max.x - there.min.x, there.max.x - its.min.x);
    const float into = std::min({its.max.y - there.min.y, 4 * beside, its.Height()});
    mark.position.y -= std::max(0.f, into);
    const float above = its.min.y - std::max(0.f, into) - there.min.y;
    mark.GetOrAdd<CanvasGroup>().alpha = std::clamp(1 - above / 60, 0.f, 1.f);
}

void TargetAndUIPositionSync::PositionSyncStart(SceneObject& followed, SceneObject& moved) {
    target = &followed;
    uiObject = &moved;
    isStarted = true;
}

void TargetAndUIPositionSync::BeforeDraw() {
    if (!isStarted) return;
    if (!target || !uiObject) return object->Destroy();
    uiObject->SetWorldPosition(target->WorldPosition());
    auto sign = TagRegistry::Get<SceneObject>("MarksKeepClear");
    if (sign && uiObject->GetAbove<OutGameObjectUIRoot>()) KeepClear(*uiObject, *sign);
}
