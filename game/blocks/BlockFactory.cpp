/*
 * Makes blocks from an ID or from a save and puts them on the scene's board. CreateBlock first
 * checks the kind and the cell; InstantiateBlock then builds the block with its covers and, for a
 * save, loads it; only after that is it connected to the grid. Delivery and Replace build on
 * CreateBlock.
 */
#include "game/blocks/BlockFactory.h"

#include "engine/scene/Layout.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/BoardScene.h"
#include "game/blocks/components/MoveBlockComponent.h"

#include <fmt/ranges.h>

// Seal gives SealDecoBlockComponent. A cover is also looked up in a save under this name, so
// renaming a DecoType would lose the covers saved before.
static std::string ComponentOf(DecoType deco) { return NameOf(deco) + "DecoBlockComponent"; }

Block* BlockFactory::InstantiateBlock(const std::string& blockID, const std::vector<DecoType>& decos) {
    auto info = BlockResourceResolver::GetBlockInfo(blockID);
    if (!info) return nullptr;
    Block* block = Layouts::Create("blocks/Block").Get<Block>();
    block->SetBlockInfo(*info);
    // A DecoType without a component class is skipped.
    for (DecoType deco : decos)
        if (auto type = ComponentType::Named(ComponentOf(deco))) block->object->Add(*type);
    return block;
}

Block* BlockFactory::InstantiateBlock(const BlockSaveData& saved) {
    // What covers a block isn't in its table row: it comes back with what it has saved.
    std::vector<DecoType> decos;
    for (DecoType deco : EnumValues<DecoType>())
        if (saved.Components.Data.contains(ComponentOf(deco))) decos.push_back(deco);
    Block* block = InstantiateBlock(saved.BlockID, decos);
    // The covers have to be on the block by now, or their saved data would have no component to go
    // to.
    if (block) block->OnLoad(saved.Components);
    return block;
}

static bool IsFree(const std::string& blockID, GridPoint cell, BlockAddCause cause,
                   const std::vector<DecoType>& decos) {
    auto& map = BoardScene::grid->GetGridMap();
    if (!map.IsOutside(cell) && !map.HasBlock(cell)) return true;
    // Producers often come too late for a cell.
    if (cause == BlockAddCause::CreateBlock) return false;
    std::vector<std::string> names;
    for (DecoType deco : decos) names.push_back(NameOf(deco));
    LogError(
        "[블록 생성 오류] {} 를 생성할 수 없습니다.\nGrid Point : x : {} / y : {}\nDeco Info : {}\nInGameGrid.AddCause : {}",
        blockID, cell.x, cell.y, names.empty() ? "None" : fmt::format("{}", fmt::join(names, ", ")), NameOf(cause));
    return false;
}

Block* BlockFactory::CreateBlock(const std::string& blockID, GridPoint cell, BlockAddCause cause,
                                 const std::vector<DecoType>& decos) {
    // Both are checked before anything is made, so a refusal leaves nothing behind and
    // InstantiateBlock can't give null below. An unknown kind returns before IsFree can complain
    // about the cell.
    if (!BlockResourceResolver::GetBlockInfo(blockID) || !IsFree(blockID, cell, cause, decos)) return nullptr;
    Block* block = InstantiateBlock(blockID, decos);
    block->ConnectGrid(*BoardScene::grid, cell, false, cause);
    return block;
}

Block* BlockFactory::CreateBlock(const BlockOnGridSaveData& saved) {
    const auto cause = BlockAddCause::None;
    // No covers are passed on, so the log says None even if the save has some.
    if (!BlockResourceResolver::GetBlockInfo(saved.BlockID) || !IsFree(saved.BlockID, saved.GridPoint, cause, {}))
        return nullptr;
    Block* block = InstantiateBlock(saved);
    block->ConnectGrid(*BoardScene::grid, saved.GridPoint, false, cause);
    return block;
}

Block* BlockFactory::CreateBlockWithDelivery(Vec2 from, const std::string& blockID, GridPoint cell, BlockAddCause cause,
                                             const std::vector<DecoType>& decos) {
    Block* block = CreateBlock(blockID, cell, cause, decos);
    if (block) block->object->Get<MoveBlockComponent>()->Deliver(from);
    return block;
}

Block* BlockFactory::Replace(Block& block, const std::string& blockID) {
    auto cell = block.GetGridPoint();
    if (!cell) return nullptr;
    // Checked before the old block loses its cell, as a failure after that would leave it off the
    // board.
    if (!BlockResourceResolver::GetBlockInfo(blockID)) {
        LogError("{} can't become {}, which doesn't exist", block.ID(), blockID);
        return nullptr;
    }
    // Otherwise IsFree would find the cell taken. The new block goes to BoardScene::grid, so the
    // old one must stand on that grid too.
    block.Grid()->GetGridMap().Remove(block);
    // Covers of the old block aren't carried over.
    Block* made = CreateBlock(blockID, *cell, BlockAddCause::None);
    made->Bounce();
    made->InspectorSetBlock();
    block.object->Destroy();
    return made;
}
