/*
 * Hangs a notice about other games over a thing in the town and remembers how far the player has
 * looked. The visit step makes it once the config allows it and the quest has been received.
 * Started and OnClick share one stored number, which is compared with the config's NewIndex to
 * decide on the mark.
 */
#include "game/town/OtherGameNotice.h"

#include "game/core/StringValueStore.h"
#include "game/core/VisitSteps.h"
#include "game/server/AppConfig.h"
#include "game/settings/OtherGames.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/quests/QuestManager.h"
#include "game/town/quests/UIOutGameObjectQuestMark.h"
#include "game/ui/OutGameObjectUIRoot.h"
#include "game/ui/TargetAndUIPositionSync.h"
#include "game/ui/UIManager.h"

#include <charconv>

REGISTER(OtherGameNotice, firstIcon, OnClick)

static constexpr const char* seenKey = "OtherGameIndex";

VISIT_STEP(OtherGames) {
    // Outlives the step, so a later run doesn't make a second notice while the first one is there.
    static Ref<SceneObject> notice;
    auto& games = AssetSingleton<OtherGames>::Instance();
    if (notice || !AppConfig::Instance().GetAppEtcInfoConfig().OtherGamePopup) co_return;
    if (!QuestManager::Instance().IsQuestReceived(games.unlockID)) co_return;
    if (auto thing = OutGameObjectRegistry::Instance().Find(games.outGameObjectID))
        notice = OutGameObjectUIRoot::Instance()->MakeUIObject(thing->UIRoot(), "OtherGameNotice");
}

void OtherGameNotice::Started() {
    const auto seen = StringValueStore::Instance().GetString(seenKey);
    int index = std::numeric_limits<int>::max(); // what is no number has been seen as well
    // With "3" stored and a NewIndex of 4 the mark shows. Text without a number leaves index at
    // its maximum, which is below no NewIndex.
    if (seen) std::from_chars(seen->data(), seen->data() + seen->size(), index);
    firstIcon->SetActive(!seen || index < AppConfig::Instance().GetAppEtcInfoConfig().NewIndex);
}

void OtherGameNotice::BeforeDraw() {
    auto mark = object->Parent()->GetBelow<UIOutGameObjectQuestMark>();
    // The mark has to have a TargetAndUIPositionSync beside it, since that isn't checked.
    auto neighbour = mark ? mark->object->Get<TargetAndUIPositionSync>()->Target() : nullptr;
    if (!neighbour) return;
    const Vec2 wish = object->Parent()->WorldPlace().Inverse() * neighbour->WorldPosition();
    const Vec2 way = object->position - wish, apart = object->RectSize() * 1.1f;
    // Moves only if the two overlap both ways, and to the side where it is already. At a width of
    // 100 a notice 30 to the right of the mark goes to 110 to the right.
    if (std::abs(way.x) < apart.x && std::abs(way.y) < apart.y)
        object->position.x = wish.x + std::copysign(apart.x, way.x);
}

void OtherGameNotice::OnClick() {
    const int newest = AppConfig::Instance().GetAppEtcInfoConfig().NewIndex;
    StringValueStore::Instance().SetString(seenKey, std::to_string(newest));
    firstIcon->SetActive(false);
    UIManager::Instance()->OpenPopup<UIPopupOtherGame>();
}
