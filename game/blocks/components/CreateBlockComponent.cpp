/*
 * Makes a producer's blocks one by one and counts them until it is used up. Initialize adds the
 * component that sets the pace, for automatic and tapped types. CreateBlock draws a product, takes
 * the energy, places the block and raises the count; at the limit, the derived class's OnUsedUp
 * decides what becomes of the producer. Apart from loading, the count changes only in SetUseCount,
 * which keeps it in range and passes the change on.
 */
#include "game/blocks/components/CreateBlockComponent.h"

#include "game/blocks/BlockFactory.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/CreateTypeComponents.h"
#include "game/core/AppEventLog.h"
#include "game/core/AppEventName.h"
#include "game/core/UserInfoSaveData.h"
#include "game/economy/EnergyManager.h"

REGISTER(CreateBlockComponent)
REGISTER(CreateBlockChangeComponent)
REGISTER(CreateBlockDestroyComponent)

void CreateBlockComponent::Initialize() {
    if (Info().createType == CreateType::Auto)
        object->Add<CreateTypeAutoComponent>();
    else if (IsTab(Info().createType))
        object->Add<CreateTypeTabComponent>();
    auto report = [this](Block&) { ReportStatus(); };
    block->createBlockState.enableEvent.Add(this, report);
    block->createBlockState.disableEvent.Add(this, report);
    // Comes after the listeners are added, so that they don't miss this change.
    Raise(block->createBlockState);
}

void CreateBlockComponent::CreateBlock(GridPoint cell, int energy) {
    const int choices = Info().BagSize();
    if (!CanCreateBlock() || choices <= 0 || !block->Grid() || block->Grid()->GetGridMap().HasBlock(cell)) return;
    ShuffleBag drawn = order; // it counts only if something comes of it
    const std::string& product = Info().ProductAt(int(drawn.NextPosition(size_t(choices))));
    if (!BlockResourceResolver::GetBlockInfo(product)) {
        LogError("{} can't make {}, which doesn't exist", block->ID(), product);
        // The bag moves on all the same, or each further try could draw the same missing product.
        order = drawn;
        return;
    }
    if (energy > 0) {
        // If it can't be paid, the bag and the use count stay as they were.
        if (!EnergyManager::PayEnergy(energy)) return;
        UserInfoSaveData::Instance().AddEnergyUse(energy);
    }
    std::vector<DecoType> covers;
    if (auto its = Info().decoType.find(product); its != Info().decoType.end()) covers.push_back(its->second);
    if (!BlockFactory::CreateBlockWithDelivery(object->WorldPosition(), product, cell, BlockAddCause::CreateBlock,
                                               covers))
        return;
    order = drawn;
    SetUseCount(useCount + 1);
    // This may replace or destroy the block, so nothing may come after it.
    if (IsUsedUp()) OnUsedUp();
}

float CreateBlockComponent::ShareLeftIn(const Block& block) {
    auto presents = block.object->Get<CreateBlockDestroyComponent>();
    // With 4 of 10 used, 0.6 is left.
    return presents ? 1 - float(presents->useCount) / float(presents->Info().createCount) : 1;
}

void CreateBlockComponent::SetUseCount(int count) {
    count = std::clamp(count, 0, Info().createCount);
    if (useCount == count) return;
    useCount = count;
    ReportStatus();
    OnUseCountChange();
}

void CreateBlockComponent::ReportStatus() {
    const bool can = CanCreateBlock();
    // Listeners hear only of real changes. The first call gets through in any case, since reported
    // is still empty.
    if (reported == can) return;
    reported = can;
    createStatusChange(can);
}

std::optional<ComponentSaveData> CreateBlockComponent::OnSave() {
    // The count is on the first line and the bag on the second; OnLoad reads them by that
    // position.
    return ComponentSaveData{{{"CreateBlockComponent", fmt::format("{}\n{}", useCount, ToText(order))}}};
}

void CreateBlockComponent::OnLoad(const ComponentSaveData& data) {
    useCount = std::max(0, data.Read<int>("CreateBlockComponent").value_or(0));
    // The table may have changed since. What goes with its last product still has that, or it would stay for ever.
    const bool mayBeUsedUp = block->GetBlockInfo().FindComponentInfo<CreateBlockInfo_Recharge>();
    // If the table says 6, a saved 8 becomes 5, which leaves one product. A saved 6 stays for a
    // block that recharges and becomes 5 for the others.
    const int all = Info().createCount, most = mayBeUsedUp ? all : all - 1;
    if (useCount > most) useCount = std::max(0, all - 1);
    order = data.Read<ShuffleBag>("CreateBlockComponent", 1).value_or(ShuffleBag());
}

void CreateBlockChangeComponent::OnUsedUp() {
    BlockFactory::Replace(*block, block->GetBlockInfo().GetComponentInfo<CreateBlockInfo_Change>()->changeBlockID);
}

void CreateBlockDestroyComponent::FillFrom(const Block& first, const Block& second) {
    const int all = Info().createCount;
    // The average share of both is what it holds, but at least one. With 10 in the table and
    // shares of 0.5 and 0.3 that is 4, so 6 count as used.
    SetUseCount(all - std::max(1, int(std::lround(float(all) * (ShareLeftIn(first) + ShareLeftIn(second)) / 2))));
}

void CreateBlockDestroyComponent::OnUsedUp() {
    AppEventLog::SendEventAction(AppEventName::CREATE_BLOCK_DELETE, block->ID());
    object->Destroy();
}
