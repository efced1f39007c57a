/*
 * Finds hints that serve the wishes. The quest module points at whatever the scene's wishes say is
 * waiting for a tap. The maker module goes through the wished IDs, takes the first that is short
 * and has a maker, and lets that block swell, or a block that helps to open it.
 */
#include "game/board/InGameHintQuestModule.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/ConditionLockBlockComponent.h"
#include "game/blocks/components/CreateBlockComponent.h"
#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/BlockCountHelper.h"
#include "game/board/IInGameWishes.h"
#include "game/board/InGameGrid.h"
#include "game/core/GameManager.h"
#include "game/economy/EnergyManager.h"

REGISTER(InGameHintQuestModule)
REGISTER(InGameHintMakerModule)

bool InGameHintQuestModule::CanPlay() {
    // A scene without wishes gives no target, and so no hint.
    target = IInGameWishes::ofScene ? IInGameWishes::ofScene->WaitsForTap() : nullptr;
    return target;
}

static bool Makes(const Block& maker, const std::string& blockID) {
    auto& blocks = BlockInfoManager::Instance();
    // A maker of any block in the wished one's merge group counts, not just of the wished block
    // itself.
    const auto chain = blocks.GetMergeChain().GetGroupBlockIDs(blockID);
    auto& products = blocks.GetCreateIndex().GetCreatableBlockIDs(maker.ID());
    return std::ranges::any_of(chain, [&](auto& id) { return products.contains(id); });
}

// It still asks for something: one that has opened rests like any other.
static bool IsLocked(const Block& block) {
    auto lock = block.object->Get<ConditionLockBlockComponent>();
    return lock && block.conditionLockState.IsAvailable() && !lock->WantedBlockIDs().empty();
}

// In view if there is one.
static Block* FindMaker(const std::string& blockID, bool mayBeLocked) {
    auto& grid = *InGameGrid::Instance();
    Block* found = nullptr;
    for (auto& [cell, block] : grid.GetGridMap().Blocks()) {
        auto maker = block->object->Get<CreateBlockComponent>();
        const bool isOfUse = maker && (maker->CanCreateBlock() || (mayBeLocked && IsLocked(*block)));
        if (!isOfUse || !Makes(*block, blockID)) continue;
        // Kept in case nothing better follows: without a maker in view, the last one met is
        // returned.
        found = block;
        if (grid.IsInsideGridPoint(cell)) break;
    }
    return found;
}

// What the player lacks to open it. None if he sees something for its lock.
static Block* FindForLock(const Block& locked) {
    const auto keys = locked.object->Get<ConditionLockBlockComponent>()->WantedBlockIDs();
    auto& grid = *InGameGrid::Instance();
    Block* outOfView = nullptr;
    for (auto& id : keys)
        for (Block* key : grid.GetGridMap().GetCountedBlocks(id)) {
            // A single key in view settles it, even if others are out of view; Find then falls
            // back to the locked maker.
            if (grid.IsInsideGridPoint(*key->GetGridPoint())) return nullptr;
            outOfView = key;
        }
    if (outOfView) return outOfView;
    for (auto& id : keys)
        if (Block* maker = FindMaker(id, false)) return maker;
    return nullptr;
}

Block* InGameHintMakerModule::Find() const {
    if (!InGameGrid::Instance()->HasRoom() || !EnergyManager::HasEnergy()) return nullptr;
    std::map<std::string, int> wanted;
    for (auto& id : WantedBlocks::wishes(GameManager::GetManager()->gameName)) {
        // Counts how often an ID has been wished so far. With one usable block and two wishes for
        // it, the first passes as 1 >= 1, and the second is short as 1 < 2.
        if (BlockCountHelper::CountUsableBlocks(id) >= ++wanted[id]) continue;
        Block* maker = FindMaker(id, true);
        if (!maker) continue;
        Block* first = IsLocked(*maker) ? FindForLock(*maker) : nullptr;
        return first ? first : maker;
    }
    return nullptr;
}
