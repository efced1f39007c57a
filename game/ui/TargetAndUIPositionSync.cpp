#include "game/ui/TargetAndUIPositionSync.h"

#include "engine/ui/Groups.h"
#include "game/ui/OutGameObjectUIRoot.h"
#include "game/ui/TagRegistry.h"

REGISTER(TargetAndUIPositionSync, inSight, staysInSight)

// Where a sign of the HUD is, as marks see it.
static Rect BoxOf(const SceneObject& object, const SceneObject& mark) {
    const Matrix place = mark.Parent()->WorldPlace().Inverse() * object.WorldPlace();
    const Rect own = object.LocalRect();
    return {place * own.min, place * own.max};
}

// A mark dives below a sign of the HUD, as far as it is high, so that it can be seen and tapped. It does so while it
// comes near from the side, too. Whatever is higher up fades, or it would look out between the signs.
static void KeepClear(SceneObject& mark, const SceneObject& sign) {
    const Rect its = BoxOf(mark, mark), there = BoxOf(sign, mark);
    const float beside = std::min(its.max.x - there.min.x, there.max.x - its.min.x);
    const float into = std::min({its.max.y - there.min.y, 4 * beside, its.Height()});
    mark.position.y -= std::max(0.f, into);
    const float above = its.min.y - std::max(0.f, into) - there.min.y;
    mark.GetOrAdd<CanvasGroup>().alpha = std::clamp(1 - above / 60, 0.f, 1.f);
}

// Beside a column of icons it steps towards the middle, until what it belongs to leaves the screen.
static void StepAside(SceneObject& mark, const SceneObject& column) {
    const Rect its = BoxOf(mark, mark), there = BoxOf(column, mark);
    const bool isRight = there.Centre().x > 0;
    const float beside = std::min(its.max.y - there.min.y, there.max.y - its.min.y);
    const float into = isRight ? its.max.x - there.min.x : there.max.x - its.min.x;
    const float step = std::max(0.f, std::min({into, 4 * beside, there.Width() + its.Width() / 2}));
    mark.position.x += isRight ? -step : step;
}

// Whoever is near the edge is heard before he can be seen; from further away he isn't.
static void StepIn(SceneObject& mark) {
    const Rect its = BoxOf(mark, mark), screen = mark.Parent()->LocalRect();
    const float left = screen.min.x - its.min.x, right = its.max.x - screen.max.x, most = 1.5f * its.Width();
    mark.position.x += std::clamp(left, 0.f, most) - std::clamp(right, 0.f, most);
    mark.position.y -= std::clamp(its.max.y - screen.max.y, 0.f, its.Height());
}

// Between the HUD's columns, and above its buttons.
static void StayInSight(SceneObject& mark) {
    const Vec2 half = mark.Parent()->size / 2 - Vec2{116 + mark.size.x / 2, 0};
    mark.position = {std::clamp(mark.position.x, -half.x, half.x),
                     std::clamp(mark.position.y, 250 - half.y, half.y - 300 - mark.size.y)};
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
    if (inSight) StepIn(*uiObject);
    if (!uiObject->GetAbove<OutGameObjectUIRoot>()) return;
    if (staysInSight) StayInSight(*uiObject);
    for (auto side : {"LeftColumn", "RightColumn"})
        if (auto column = TagRegistry::Get<SceneObject>(side); column && column->ActiveInTree())
            StepAside(*uiObject, *column);
    if (auto sign = TagRegistry::Get<SceneObject>("MarksKeepClear")) KeepClear(*uiObject, *sign);
}
