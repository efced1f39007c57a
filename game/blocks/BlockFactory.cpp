#include "game/blocks/BlockFactory.h"

#include "engine/base/Log.h"
#include "engine/scene/Layout.h"
#include "engine/scene/World.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/BoardScene.h"
#include "game/blocks/components/MoveBlockComponent.h"
#include "game/core/Features.h"

#include <fmt/ranges.h>

static std::string ComponentOf(DecoType deco) { return NameOf(deco) + "DecoBlockComponent"; }

static void AddComponent(Block& block, const std::string& name) {
    if (auto type = ComponentType::Named(name)) block.object->Add(*type);
}

Block* BlockFactory::InstantiateBlock(const std::string& blockID, const std::vector<DecoType>& decos) {
    auto info = BlockResourceResolver::GetBlockInfo(blockID);
    if (!info) return nullptr;
    Block* block = Layouts::Create("blocks/Block").Get<Block>();
    block->SetBlockInfo(*info);
    for (DecoType deco : decos) AddComponent(*block, ComponentOf(deco));
    return block;
}

// What covers a block isn't in its table row: it comes back with what it has saved.
static void Load(Block& block, const ComponentSaveData& saved) {
    for (DecoType deco : EnumValues<DecoType>())
        if (saved.Data.contains(ComponentOf(deco))) AddComponent(block, ComponentOf(deco));
    block.OnLoad(saved);
}

Block* BlockFactory::InstantiateBlock(const BlockSaveData& saved) {
    Block* block = InstantiateBlock(saved.BlockID);
    if (block) Load(*block, saved.Components);
    return block;
}

Block* BlockFactory::CreateBlock(const BlockOnGridSaveData& saved) {
    Block* block = CreateBlock(saved.BlockID, saved.GridPoint, BlockAddCause::None);
    if (block) Load(*block, saved.Components);
    return block;
}

Block* BlockFactory::CreateBlock(const std::string& blockID, GridPoint cell, BlockAddCause cause,
                                 const std::vector<DecoType>& decos) {
    auto grid = BoardScene::grid.Get();
    if (!grid || !BlockResourceResolver::GetBlockInfo(blockID)) return nullptr;
    auto& map = grid->GetGridMap();
    if (!map.IsOutside(cell) && !map.HasBlock(cell)) {
        Block* block = InstantiateBlock(blockID, decos);
        block->ConnectGrid(*grid, cell, false, cause);
        return block;
    }
    // Producers often come too late for a cell.
    if (cause == BlockAddCause::CreateBlock) return nullptr;
    std::vector<std::string> names;
    for (DecoType deco : decos) names.push_back(NameOf(deco));
    Features::systemErrorLog(
        fmt::format("[블록 생성 오류] {} 를 생성할 수 없습니다.", blockID),
        fmt::format("Grid Point : x : {} / y : {}\nDeco Info : {}\nInGameGrid.AddCause : {}", cell.x, cell.y,
                    names.empty() ? "None" : fmt::format("{}", fmt::join(names, ", ")), NameOf(cause)));
    return nullptr;
}

Block* BlockFactory::CreateBlockWithDelivery(Vec2 from, const std::string& blockID, GridPoint cell, BlockAddCause cause,
                                             const std::vector<DecoType>& decos) {
    Block* block = CreateBlock(blockID, cell, cause, decos);
    if (block) block->object->Get<MoveBlockComponent>()->Deliver(from);
    return block;
}
