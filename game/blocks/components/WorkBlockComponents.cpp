#include "game/blocks/components/WorkBlockComponents.h"

#include "game/blocks/BlockFactory.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/TextHelper.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "game/ui/Effect.h"

REGISTER(ChangeByEnergyBlockComponent)
REGISTER(RepairableBlockComponent)

// Nobody shall pay for a change into something that doesn't exist.
static bool Exists(const std::string& blockID, const Block& from) {
    if (BlockResourceResolver::GetBlockInfo(blockID)) return true;
    LogError("{} can't become {}, which doesn't exist", from.ID(), blockID);
    return false;
}

void ChangeByEnergyBlockComponent::Initialize() {
    if (!Exists(Info().changedBlockID, *block)) return;
    Raise(block->changeByEnergyState);
    label = dynamic_cast<BlockUIText*>(&block->UIRoot().MakeBlockUI("BlockUI_UseEnergy"));
    ShowLeft();
    if (label) label->On();
}

void ChangeByEnergyBlockComponent::ShowLeft() {
    if (label) label->SetText(std::to_string(Info().totalCount - usedCount));
}

void ChangeByEnergyBlockComponent::OnSelect() {
    auto inspector = BoardScene::inspector.Get();
    if (!inspector || !block->changeByEnergyState.IsAvailable()) return;
    auto key = block->mergeState.IsAvailable() ? "block_tab_info_02" : "block_tab_info";
    inspector->SetText(50, TextHelper::GetFormatText(key, fmt::format("{}/{}", usedCount, Info().totalCount)));
}

void ChangeByEnergyBlockComponent::OnDoubleTab() {
    if (!block->Grid() || !block->changeByEnergyState.IsAvailable() || usedCount >= Info().totalCount) return;
    if (!EnergyManager::PayEnergy(Info().energy)) return;
    usedCount++;
    ShowLeft();
    if (usedCount >= Info().totalCount)
        BlockFactory::Replace(*block, Info().changedBlockID);
    else
        RefreshInspector();
}

std::optional<ComponentSaveData> ChangeByEnergyBlockComponent::OnSave() {
    return ComponentSaveData{{{"ChangeByEnergyBlockComponent", std::to_string(usedCount)}}};
}

void ChangeByEnergyBlockComponent::OnLoad(const ComponentSaveData& data) {
    // One that was all but done when the table changed takes one more time.
    usedCount =
        std::clamp(data.Read<int>("ChangeByEnergyBlockComponent").value_or(0), 0, std::max(0, Info().totalCount - 1));
}

void RepairableBlockComponent::Initialize() {
    if (!Exists(Info().changeBlockID, *block)) return;
    Raise(block->repairState);
    block->UIRoot().BlockUIActive("BlockUI_Repair", true);
}

void RepairableBlockComponent::OnSelect() {
    if (!BoardScene::inspector || !block->repairState.IsAvailable()) return;
    std::string text = fmt::format("{} <sprite name=Jewel> {}", TextHelper::GetText("repair"), Info().repairCost);
    AddButton(50, "Repair Button", ButtonColor::Blue, text, [this] { PayRepair(); });
}

void RepairableBlockComponent::PayRepair() {
    if (block->GetGridPoint() && block->repairState.IsAvailable() &&
        GoodsManager::Instance().UseGoods(UserGoodsKind::Jewel, Info().repairCost))
        Repair();
}

bool RepairableBlockComponent::Repair() {
    Block* made = block->repairState.IsAvailable() ? BlockFactory::Replace(*block, Info().changeBlockID) : nullptr;
    if (!made) return false;
    ShowEffect("fx_Repair", made->object->WorldPosition());
    return true;
}
