/*
 * Looks among the missing blocks of the wishes for one that merging can't give, that isn't on its
 * way, and that the town has a way to make. The first such picture becomes the hand's target. What
 * is on its way is gathered from the reward box, the bag and the two lists of blocks being made or
 * changed.
 */
#include "game/town/quests/InGameHintTownModule.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/board/InGameInventory.h"
#include "game/board/UIPopupBlockInfo.h"
#include "game/economy/RewardBlockBox.h"
#include "game/platform/LocalNotificationManager.h"
#include "game/town/quests/UIMissionItem.h"
#include "game/ui/UIManager.h"

REGISTER(InGameHintTownModule)

// He has fetched it and not put it on the board yet, or a workshop is at it.
static bool IsComing(const std::string& id) {
    auto bag = InGameInventory::Instance();
    auto isIt = [&](const Finishing& made) { return made.name == id; };
    return std::ranges::count(RewardBlockBox::GetInstance("Main").GetBlockIDs(), id) > 0 ||
           (bag && std::ranges::any_of(bag->Blocks(), [&](Block* block) { return block->ID() == id; })) ||
           std::ranges::any_of(LocalNotificationManager::blockCreations(), isIt) ||
           std::ranges::any_of(LocalNotificationManager::blockChanges(), isIt);
}

bool InGameHintTownModule::CanPlay() {
    auto& chains = BlockInfoManager::Instance().GetMergeChain();
    // Reset first, so that a search without result doesn't leave the picture of an earlier one.
    picture = nullptr;
    for (auto slot : UIManager::Instance()->object->AllBelow<UIMissionTargetBlock>()) {
        const std::string id = slot->MissingBlock();
        if (chains.GetGroupBlockIDs(id).size() != 1 || IsComing(id)) continue; // others can be merged
        auto makesIt = [&](const BlockInTown& way) { return way.product == id && way.go; };
        // A way counts if it yields this very block and has a `go`.
        if (std::ranges::any_of(BlockInTown::ways(id), makesIt)) return (picture = slot->object);
    }
    return false;
}
