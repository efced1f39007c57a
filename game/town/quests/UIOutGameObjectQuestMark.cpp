/*
 * Hangs a bubble with the next wanted block over the neighbour, and a badge on buttons while a
 * quest is ready to hand in. Both take their state from QuestManager.
 */
#include "game/town/quests/UIOutGameObjectQuestMark.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/town/quests/QuestManager.h"

REGISTER(UIOutGameObjectQuestMark, icon, badge)
REGISTER(UIQuestBadge, badge)

void UIOutGameObjectQuestMark::Created() {
    static Ref<UIOutGameObjectQuestMark> current;
    if (current) current->object->Destroy();
    current = this;
}

void UIOutGameObjectQuestMark::Started() {
    QuestManager::Instance().onQuestClear.Add(this, [this](auto&) { object->Destroy(); });
    Watcher::Started();
}

void UIOutGameObjectQuestMark::Refresh() {
    auto& quests = QuestManager::Instance();
    auto quest = quests.GetCurrentQuest();
    if (!quest) return;
    // Those that are cleared come last, those whose things are there first.
    auto urgency = [&](auto& mission) {
        // The lowest number wins, and the first mission among equals: with 2, 1, 0 the third is
        // shown.
        return quests.IsMissionCleared(mission.missionID) ? 2 : quests.IsClearReady(mission) ? 0 : 1;
    };
    auto& next = *std::ranges::min_element(quest->missionInfos, {}, urgency);
    // The second block is shown when it alone is missing, otherwise the first.
    const bool lacksSecond = quests.HasBlocks(next) == std::pair(true, false);
    icon->SetPicture(
        BlockResourceResolver::GetResourceID(lacksSecond ? next.conditionSecondBlockID : next.conditionFirstBlockID));
    // Look 0 means that something is missing; look 1 also stands when all missions are cleared.
    badge->SetActive(urgency(next) == 1 ? 0 : 1);
}

void UIQuestBadge::Started() {
    QuestManager::Instance().onMissionClear.Add(this, [this](auto&) { Refresh(); });
    Refresh();
}

void UIQuestBadge::Refresh() {
    auto quest = QuestManager::Instance().GetCurrentQuest();
    badge->SetActive(quest && QuestManager::Instance().IsQuestClearReady(*quest));
}
