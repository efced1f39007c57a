/*
 * Holds the saved board of a game as data that can be counted and taken from without a live grid.
 * Load fills board, the other methods work on it in place, and Save writes it back. The pointers
 * from GetBlocks lead into board.blocks, so they are good only until a block is taken or the board
 * is loaded again.
 */
#include "game/board/GridSaveData.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"

MODULE_BY(GridSaveData, scene) { scene.RegisterObject(std::make_unique<GridSaveData>(scene.gameName)); }

// Under this name a stack of items saves how many there are.
static constexpr const char* itemComponent = "ItemBlockComponent";

static bool IsItem(const std::string& blockID) {
    auto info = BlockInfoManager::Instance().GetBlockInfo(blockID);
    return info && info->FindComponentInfo<ItemBlockInfo>();
}

static std::optional<int> ItemsIn(const BlockSaveData& block) {
    auto saved = block.Components.Data.find(itemComponent);
    return saved == block.Components.Data.end() ? std::nullopt : TryFromText<int>(saved->second);
}

std::vector<BlockOnGridSaveData*> GridSaveData::GetBlocks(const std::string& blockID) {
    std::vector<BlockOnGridSaveData*> blocks;
    for (auto& block : board.blocks)
        if (block.BlockID == blockID && block.QuestAndMaterialState) blocks.push_back(&block);
    std::ranges::stable_sort(blocks, std::greater(), &BlockOnGridSaveData::QuestAndMaterialPriority);
    return blocks;
}

int GridSaveData::GetItemCount(const std::string& blockID) {
    auto blocks = GetBlocks(blockID);
    if (!IsItem(blockID)) return int(blocks.size());
    int count = 0;
    // A missing, unreadable or negative number counts as 0. ConsumeOne passes over the same
    // blocks, so exactly as many can be consumed as are counted here.
    for (auto block : blocks) count += std::max(0, ItemsIn(*block).value_or(0));
    return count;
}

bool GridSaveData::ConsumeOne(const std::string& blockID) {
    if (!IsItem(blockID)) return TakeBlock(blockID);
    for (auto block : GetBlocks(blockID)) {
        const int count = ItemsIn(*block).value_or(0);
        if (count <= 0) continue; // it counts for nothing
        // The last item takes its block with it, while a stack of 3 is only written down to 2.
        if (count == 1) return Take(*block);
        block->Components.Data[itemComponent] = ToText(count - 1);
        return true;
    }
    return false;
}

bool GridSaveData::TakeBlock(const std::string& blockID) {
    auto blocks = GetBlocks(blockID);
    return !blocks.empty() && Take(*blocks[0]);
}

bool GridSaveData::Take(const BlockOnGridSaveData& block) {
    // Copied because the erase below ends the block that the reference leads to.
    const std::string blockID = block.BlockID;
    // The index comes from the address, so block must be an element of board.blocks itself and not
    // a copy.
    board.blocks.erase(board.blocks.begin() + (&block - board.blocks.data()));
    // Asked after the erase, so it is called only when none of the kind is left.
    if (!HasBlock(blockID)) lastTaken[blockID]();
    return true;
}

void GridSaveData::Load() {
    const std::string key = SavedBoard::Key(gameName, gridName);
    board = {};
    // If reading throws, the empty board set above remains. A problem that doesn't throw is handed
    // to KeepAside, and the board that was read stays in use.
    try {
        board = SavedBoard::Read(SavedBoard::Text(gameName, gridName));
        if (!board.problem.empty()) SaveDataManager::Instance().KeepAside(key, board.problem);
    } catch (const std::exception& error) {
        SaveDataManager::Instance().KeepUnread(key, error.what());
    }
}

void GridSaveData::Save() { SaveDataManager::Instance().SetString(SavedBoard::Key(gameName, gridName), board.Write()); }
