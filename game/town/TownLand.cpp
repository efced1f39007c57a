/*
 * Puts each thing in the town into the step that a list of timelines gives it, and moves the
 * camera to whatever grows. SetLand does so at once, for the player's own history or for another
 * day, which is remembered in otherDay. The Grow methods do it visibly, one place after another.
 * Close-ups share playersZoom: the first one stores it and LookBack uses it up.
 */
#include "game/town/TownLand.h"

#include "engine/animation/Skeleton.h"
#include "game/town/Breathes.h"
#include "game/town/CameraController.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/quests/QuestManager.h"

REGISTER(TownLand)

static constexpr float closeUp = 1.5f; // so that a squirrel's counter isn't overlooked

// What is so near each other can be seen at once.
static bool Near(const SceneObject& a, const SceneObject& b) {
    // About 2.13 units: the nearer the camera, the less of the town is in sight.
    return (a.WorldPosition() - b.WorldPosition()).Length() < 3.2f / closeUp;
}

void TownLand::Started() {
    SetLand();
    StartRoutine(LetThingsBreathe());
}

Routine TownLand::LetThingsBreathe() {
    Random random(1); // not the shared one: what moves must not change what the rules draw
    for (;;) {
        Breathes::LetOne(random);
        co_await Seconds(0.3);
    }
}

void TownLand::SetLand() {
    SetLand(QuestManager::Instance().GetHistoryTimelines());
    // The call above has stored the history as another day. It is the player's own, so Settle must
    // read it afresh next time.
    otherDay.reset();
}

void TownLand::Settle(const std::string& timelineID) {
    if (!otherDay) return SetLand();
    if (auto timeline = QuestManager::Instance().GetTimelineInfo(timelineID)) otherDay->push_back(timeline);
    // Hands over a copy, which SetLand moves back into otherDay once it is done.
    SetLand(*otherDay);
}

void TownLand::SetLand(std::vector<const TimelineInfo*> timelines) {
    std::map<std::string, int> steps; // the last word counts
    for (const TimelineInfo* timeline : timelines)
        for (const auto& [id, step] : timeline->jsonStepInfos) steps[id] = step;
    // What no timeline names gets step 0, as the map makes it on the first look. If one timeline
    // says A 1 and a later one A 2 and B 1, then A stands in 2, B in 1 and C in 0.
    for (OutGameObject* thing : OutGameObjectRegistry::Instance().GetActiveObjects())
        Contain("Setting " + thing->OutGameObjectID(), [&] { thing->SetStep(steps[thing->OutGameObjectID()]); });
    otherDay = std::move(timelines);
}

Routine TownLand::Grow(std::vector<TimelineStepInfo> steps) {
    Ref<OutGameObject> shown;
    RoutineHandle growing;
    for (const auto& [id, step] : steps) {
        Ref<OutGameObject> thing = OutGameObjectRegistry::Instance().Find(id);
        if (!thing) continue;
        // What stands side by side grows nearly at once.
        if (!shown || !Near(shown->UIRoot(), thing->UIRoot())) {
            // Only before the camera leaves. If B is 1 unit from A and C is 10 away, B starts a
            // quarter of a second after A, and the camera goes to C once B is done. Nearness is
            // measured from the thing last looked at, not from the one before.
            co_await growing;
            co_await LookAt(thing->UIRoot());
            shown = thing;
        }
        // Asked again, since the thing may have gone during the waits.
        if (thing) growing = StartRoutine(Grow(thing, step));
        co_await Seconds(0.25);
    }
    co_await growing;
    co_await Seconds(0.5);
}

Routine TownLand::Grow(Ref<OutGameObject> thing, int step) {
    const Vec2 before = thing->UIRoot().WorldPosition();
    co_await thing->Grow(step);
    if (thing && thing->UIRoot().WorldPosition() != before) co_await LookAt(thing->UIRoot()); // he is somewhere else
    if (!thing) co_return;
    for (Skeleton* neighbour : object->AllBelow<Skeleton>())
        if (neighbour->Has("happy") && Near(*neighbour->object, thing->UIRoot())) neighbour->Play("happy");
}

void TownLand::Show(SceneObject& place) {
    if (auto camera = CameraController::Instance()) camera->Move(place.WorldPosition());
}

Routine TownLand::LookAt(SceneObject& place, Vec2 beside) {
    auto camera = CameraController::Instance();
    if (!camera) co_return;
    // Only the first close-up notes the zoom; a second one would take the nearer view for the
    // player's choice.
    if (!playersZoom) playersZoom = camera->CurrentZoom();
    co_await camera->LookAt(place.WorldPosition() + beside, closeUp);
}

Routine TownLand::Present(std::string timelineID) {
    auto timeline = QuestManager::Instance().GetTimelineInfo(timelineID);
    // Only the first step counts here, so an empty list has nothing to present.
    if (!timeline || timeline->jsonStepInfos.empty()) co_return;
    auto thing = OutGameObjectRegistry::Instance().Find(timeline->jsonStepInfos.front().outGameObjectID);
    if (thing) co_await LookAt(thing->UIRoot(), {-1, 0.3f});
}

Routine TownLand::LookBack(SceneObject* next) {
    auto camera = CameraController::Instance();
    if (!camera) co_return;
    // Takes the zoom out, so that the next close-up notes it afresh. If there was no close-up the
    // present zoom stays, and without a next one the place does too.
    const float zoom = std::exchange(playersZoom, {}).value_or(camera->CurrentZoom());
    const Vec2 place = next ? next->WorldPosition() : camera->Position();
    co_await camera->LookAt(place, zoom);
}

Routine TownLand::Grow(std::string timelineID) {
    if (auto timeline = QuestManager::Instance().GetTimelineInfo(timelineID)) co_await Grow(timeline->jsonStepInfos);
}
