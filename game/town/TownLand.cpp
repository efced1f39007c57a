#include "game/town/TownLand.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Camera.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/QuestManager.h"

REGISTER(TownLand)

void TownLand::SetLand() {
    std::map<std::string, int> steps; // the last word counts
    for (const TimelineInfo* timeline : QuestManager::Instance().GetHistoryTimelines())
        for (const auto& [id, step] : timeline->jsonStepInfos) steps[id] = step;
    for (OutGameObject* thing : OutGameObjectRegistry::Instance().GetActiveObjects())
        thing->SetStep(steps[thing->OutGameObjectID()]);
}

Routine TownLand::Grow(std::vector<TimelineStepInfo> steps) {
    for (const auto& [id, step] : steps) {
        Ref<OutGameObject> thing = OutGameObjectRegistry::Instance().Find(id);
        if (!thing) continue;
        const Vec2 place = thing->UIRoot().WorldPosition();
        if (Camera* camera = Camera::Main()) co_await Tween::Move(*camera->object, place, 0.6f).With(Ease::InOutQuad);
        if (thing) co_await thing->Grow(step);
        LetNeighboursHop(place);
        co_await Seconds(0.6f);
    }
}

Routine TownLand::Grow(std::string timelineID) {
    if (auto timeline = QuestManager::Instance().GetTimelineInfo(timelineID)) co_await Grow(timeline->jsonStepInfos);
}

void TownLand::LetNeighboursHop(Vec2 around) {
    for (OutGameObject* thing : OutGameObjectRegistry::Instance().GetActiveObjects()) {
        if (!thing->OutGameObjectID().starts_with("CHAR_")) continue;
        SceneObject& neighbour = *thing->object;
        const float distance = (neighbour.WorldPosition() - around).Length(); // in the world's units
        if (distance > 3.5f) continue;
        Tween::Move(neighbour, neighbour.position + Vec2{0, 16}, 0.13f)
            .With(Ease::OutQuad)
            .Delay(distance * 0.05f)
            .Loop(4)
            .Yoyo(4);
    }
}
