/*
 * Finds what a hint should point to for the current quest. One module takes whatever the quest
 * window has waiting for a tap. The other goes through the quest's missions for one that lacks a
 * block and has a maker for it on the board; if that maker is locked, it turns to what would open
 * it.
 */
#include "game/town/quests/InGameHintQuestModule.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/ConditionLockBlockComponent.h"
#include "game/blocks/components/CreateBlockComponent.h"
#include "game/board/InGameGrid.h"
#include "game/core/GameManager.h"
#include "game/economy/EnergyManager.h"
#include "game/town/quests/InGameQuestWindow.h"
#include "game/town/quests/QuestManager.h"

REGISTER(InGameHintQuestModule)
REGISTER(InGameHintMakerModule)

bool InGameHintQuestModule::CanPlay() {
    auto window = GameManager::GetManager()->GetObject<InGameQuestWindow>();
    target = window ? window->WaitsForTap() : nullptr;
    return target;
}

// The whole merge group counts: if the wish is c out of a, b, c and the maker yields just a, it
// still fits.
static bool Makes(const Block& maker, const std::string& blockID) {
    auto& blocks = BlockInfoManager::Instance();
    const auto chain = blocks.GetMergeChain().GetGroupBlockIDs(blockID);
    auto& products = blocks.GetCreateIndex().GetCreatableBlockIDs(maker.ID());
    return std::ranges::any_of(chain, [&](auto& id) { return products.contains(id); });
}

// In view if there is one.
static Block* FindMaker(const std::string& blockID, bool mayBeLocked) {
    auto& grid = *InGameGrid::Instance();
    Block* found = nullptr;
    // Stops at the first match in view; without one, the last match out of view remains.
    for (auto& [cell, block] : grid.GetGridMap().Blocks()) {
        auto maker = block->object->Get<CreateBlockComponent>();
        const bool isLocked = block->conditionLockState.IsAvailable();
        if (!maker || !(maker->CanCreateBlock() || (mayBeLocked && isLocked)) || !Makes(*block, blockID)) continue;
        found = block;
        if (grid.IsInsideGridPoint(cell)) break;
    }
    return found;
}

// What the player lacks to open it. None if he sees something for its lock.
static Block* FindForLock(const Block& locked) {
    // The component is used without a check, so this is for blocks that have a condition lock.
    const auto keys = locked.object->Get<ConditionLockBlockComponent>()->WantedBlockIDs();
    auto& grid = *InGameGrid::Instance();
    Block* outOfView = nullptr;
    for (auto& id : keys)
        for (Block* key : grid.GetGridMap().GetCountedBlocks(id)) {
            if (grid.IsInsideGridPoint(*key->GetGridPoint())) return nullptr;
            outOfView = key;
        }
    if (outOfView) return outOfView;
    // False keeps locked makers out, so the search ends after one lock instead of following a row
    // of them.
    for (auto& id : keys)
        if (Block* maker = FindMaker(id, false)) return maker;
    return nullptr;
}

Block* InGameHintMakerModule::Find() const {
    auto& quests = QuestManager::Instance();
    auto quest = quests.GetCurrentQuest();
    if (!quest || !InGameGrid::Instance()->HasRoom() || !EnergyManager::HasEnergy()) return nullptr;
    for (auto& mission : quest->missionInfos) {
        if (quests.IsMissionCleared(mission.missionID)) continue;
        const auto [hasFirst, hasSecond] = quests.HasBlocks(mission);
        if (hasFirst && hasSecond) continue;
        // HasBlocks counts an empty id as present, so what is lacking has a name. {true, false}
        // gives the second.
        auto& lacking = hasFirst ? mission.conditionSecondBlockID : mission.conditionFirstBlockID;
        Block* maker = FindMaker(lacking, true);
        if (!maker) continue;
        Block* first = maker->conditionLockState.IsAvailable() ? FindForLock(*maker) : nullptr;
        // Null from FindForLock means that a key is in view already or that nothing was found, and
        // then the locked maker itself is shown.
        return first ? first : maker;
    }
    return nullptr;
}
