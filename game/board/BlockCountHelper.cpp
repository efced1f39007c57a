/*
 * Counts and takes the player's blocks for callers that needn't know whether a board is open. If
 * Board finds a live grid, its blocks are used; otherwise SavedBoardOfTown gives the saved board
 * of the scene, which may be missing too. A stack counts by its items in both cases, so counting
 * and consuming agree. TakeAll also reaches into the bag and the waiting rewards, and returns the
 * blocks as save data, so that their contents outlive them.
 */
#include "game/board/BlockCountHelper.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/ItemBlockComponent.h"
#include "game/blocks/components/SaleBlockComponent.h"
#include "game/board/GridSaveData.h"
#include "game/board/IInGameWishes.h"
#include "game/board/InGameGrid.h"
#include "game/board/InGameInventory.h"
#include "game/board/InGameManager.h"
#include "game/board/InventorySlotShop.h"
#include "game/core/SaveDataManager.h"
#include "game/economy/RewardBlockBox.h"
#include "game/economy/Rewards.h"
#include "game/ui/UIManager.h"

// Set while static variables are initialised; the variable is there only to make the call happen.
static const bool connected = SaleBlockComponent::hasAnother.Set(BlockCountHelper::HasAnother);

// None in the town.
static GridMap* Board() {
    // The grid is asked for only in a board scene, and may be null even there.
    auto grid = GameManager::GetManager<InGameManagerBase>() ? InGameGrid::Instance() : nullptr;
    return grid ? &grid->GetGridMap() : nullptr;
}

static GridSaveData* SavedBoardOfTown() {
    auto scene = GameManager::GetManager();
    return scene ? scene->GetObject<GridSaveData>() : nullptr;
}

// Of items that lie in a stack each one counts.
static int CountOf(const Block& block) {
    auto items = block.object->Get<ItemBlockComponent>();
    return items ? items->NestedCount() : 1;
}

static int CountOnBoard(const GridMap& map, const std::string& blockID) {
    int count = 0;
    for (Block* block : map.GetCountedBlocks(blockID)) count += CountOf(*block);
    return count;
}

// Who stands above the board takes his things from there; popups take theirs out of sight.
static std::optional<Vec2> Taker() {
    const Ref wishes = IInGameWishes::ofScene;
    return wishes && !UIManager::Instance()->IsOpenPopup() ? std::optional(wishes->Taker().WorldCentre())
                                                           : std::nullopt;
}

static void TakeFromBoard(const GridMap& map, const std::string& blockID, int count) {
    auto blocks = map.GetCountedBlocks(blockID);
    // Higher priority goes first, and blocks of equal priority keep the order the map gave them.
    std::ranges::stable_sort(blocks, std::greater(), &Block::questAndMaterialPriority);
    for (Block* block : blocks) {
        // Stacks of 3 and 5 with a count of 4: the first gives 3 - 4 = -1, vanishes and leaves 1
        // to take; the second gives 5 - 1 = 4, keeps 4 and ends the loop. A stack that is used up
        // exactly gives 0 and vanishes. The test of count has to come before that of left: a block
        // that is no item counts as 1, so with a count of at least 1 its left is never above 0,
        // and the component is there whenever it is dereferenced.
        const int left = CountOf(*block) - count;
        if (count <= 0) return;
        if (left > 0) return block->object->Get<ItemBlockComponent>()->SetNestedCount(left);
        count -= CountOf(*block);
        block->Vanish(Taker());
    }
}

int BlockCountHelper::CountUsableBlocks(const std::string& blockID) {
    if (auto map = Board()) return CountOnBoard(*map, blockID);
    auto saved = SavedBoardOfTown();
    return saved ? saved->GetItemCount(blockID) : 0;
}

int BlockCountHelper::CountFulfillable(const std::vector<std::string>& wanted) {
    int fulfillable = 0;
    // Wishes for A, A, A and B with two A and no B there give min(3, 2) + min(1, 0) = 2.
    for (auto& [id, count] : Rewards::CountEqual(wanted)) fulfillable += std::min(count, CountUsableBlocks(id));
    return fulfillable;
}

bool BlockCountHelper::TryConsumeBlocks(const std::vector<std::pair<std::string, int>>& wanted) {
    auto map = Board();
    auto saved = SavedBoardOfTown();
    if (!map && !saved) return false;
    std::map<std::string, int> counts; // a kind may be named twice
    for (auto& [blockID, count] : wanted)
        if (!blockID.empty()) counts[blockID] += count;
    // All kinds are checked before the first is taken, so a failure leaves everything in place.
    // The sums matter for this: with 3 blocks there, two entries of 2 would each pass alone,
    // though 4 are needed.
    for (auto& [blockID, count] : counts)
        if (CountUsableBlocks(blockID) < count) return false;
    for (auto& [blockID, count] : counts) {
        if (map)
            TakeFromBoard(*map, blockID, count);
        else
            for (int i = 0; i < count; ++i) saved->ConsumeOne(blockID);
    }
    return true;
}

std::vector<BlockSaveData> BlockCountHelper::OnBoard(const std::string& blockID) {
    std::vector<BlockSaveData> found;
    if (auto map = Board()) {
        for (Block* block : map->GetBlocks(blockID))
            if (auto saved = block->OnSave()) found.push_back(*saved);
    } else if (auto saved = SavedBoardOfTown()) {
        // Copied, since the pointers lead into the saved board and don't outlast its next change.
        for (auto block : saved->GetBlocks(blockID)) found.push_back(*block);
    }
    return found;
}

// Those in the town read and write what is saved of it.
static std::vector<BlockSaveData> TakeFromSavedBag(const std::string& gameName,
                                                   const std::function<bool(const BlockSaveData&)>& isMeant) {
    const std::string key = InGameInventory::SaveKeyOf(gameName);
    std::vector<std::optional<BlockSaveData>> bag;
    SaveDataManager::Instance().ReadRecord(key, bag);
    // A block that is taken leaves an empty entry behind, so the others keep their places in the
    // bag.
    std::vector<BlockSaveData> taken;
    for (auto& block : bag)
        if (block && isMeant(*block)) taken.push_back(*std::exchange(block, std::nullopt));
    if (!taken.empty()) SaveDataManager::Instance().WriteRecord(key, bag);
    return taken;
}

std::vector<BlockSaveData> BlockCountHelper::TakeAll(const std::vector<std::string>& blockIDs) {
    auto isMeant = [&](auto& block) { return std::ranges::count(blockIDs, block.BlockID) > 0; };
    std::vector<BlockSaveData> taken;
    auto take = [&](Block* block) {
        // Has to be read before the block is destroyed, as the contents survive only in this save
        // data.
        auto saved = block->OnSave();
        if (!saved || !isMeant(*saved)) return;
        taken.push_back(*saved);
        block->object->DestroyNow();
    };
    if (auto map = Board()) {
        // Goes through a copy, because destroying blocks changes what lies on the map.
        for (auto [cell, block] : std::vector(map->Blocks())) take(block);
        if (auto bag = InGameInventory::Instance()) {
            for (Block* block : bag->Blocks()) take(block);
            bag->changed();
        }
    } else if (auto saved = SavedBoardOfTown()) {
        for (auto& id : blockIDs)
            for (auto blocks = saved->GetBlocks(id); !blocks.empty(); blocks = saved->GetBlocks(id)) {
                // Taking a block moves the others in memory, so the list is fetched anew after
                // each one. TakeBlock picks the first of the same order, so the block that was
                // copied is the one that goes.
                taken.push_back(*blocks[0]);
                saved->TakeBlock(id);
            }
        for (auto& block : TakeFromSavedBag(GameManager::GetManager()->gameName, isMeant)) taken.push_back(block);
    }
    auto& rewards = RewardBlockBox::GetInstance("Main");
    // Runs from the end, so that taking one doesn't shift those still to be looked at. With 3
    // entries i is 2, 1 and 0; the test comes before the decrement, so no wrapped index is used.
    for (size_t i = rewards.GetBlockIDs().size(); i-- > 0;)
        if (std::ranges::count(blockIDs, rewards.GetBlockIDs()[i])) taken.push_back({rewards.TakeBlockAt(i)});
    return taken;
}

int BlockCountHelper::CountFreeBagSlots() {
    if (auto bag = InGameInventory::Instance()) return bag->TotalSlotCount() - int(bag->Blocks().size());
    std::vector<std::optional<BlockSaveData>> blocks;
    SaveDataManager::Instance().ReadRecord(InGameInventory::SaveKeyOf("Main"), blocks);
    // Empty entries of the record are free slots. With 5 base slots, 2 bought ones and the entries
    // A, empty, B this gives 5 + 2 - 2 = 5.
    return InGameInventory::baseSlotCount + InventorySlotShop::GetInstance("Main").GetSlotCount() -
           int(std::ranges::count_if(blocks, [](auto& block) { return block.has_value(); }));
}

bool BlockCountHelper::HasAnother(const Block& producer) {
    auto isAsGood = [&its = producer.GetBlockInfo()](const BlockInfo* other) {
        // Null, which an unknown ID among the rewards may give, counts as no match.
        return other && other->groupID == its.groupID && other->level >= its.level;
    };
    // What lies under cobwebs isn't his yet, and what he has just sold is his no more.
    auto isOther = [&](const Block* block) {
        return block != &producer && block->saveState.IsAvailable() && !block->decoState.IsAvailable() &&
               isAsGood(&block->GetBlockInfo());
    };
    auto map = Board();
    auto bag = InGameInventory::Instance();
    // Without a live board the answer is no, whatever the bag or the rewards hold.
    if (!map) return false;
    return std::ranges::any_of(map->Blocks(), isOther, &GridMap::Entry::block) ||
           (bag && std::ranges::any_of(bag->Blocks(), isOther)) ||
           std::ranges::any_of(RewardBlockBox::GetInstance(GameManager::GetManager()->gameName).GetBlockIDs(),
                               [&](auto& id) { return isAsGood(BlockInfoManager::Instance().GetBlockInfo(id)); });
}
