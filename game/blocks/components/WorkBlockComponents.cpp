/*
 * Turns a block into another one, either after energy was spent on it a set number of times or by
 * a single repair. Both components raise their state in Initialize only if the block to come
 * exists, and what the player sets off by selecting or tapping checks that state first. Pay is
 * handed the price together with the work, Feed or Repair, whose result tells whether it was done.
 */
#include "game/blocks/components/WorkBlockComponents.h"

#include "game/blocks/BlockFactory.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/TextHelper.h"
#include "game/ui/Effect.h"
#include "game/ui/UIManager.h"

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
    label = &block->UIRoot().MakeBlockUI<BlockUIText>("BlockUI_UseEnergy");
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
    // With a totalCount of 1 or more, Feed and OnLoad keep usedCount below it, so the last test
    // only stops a block whose total is 0 or less.
    if (!block->Grid() || !block->changeByEnergyState.IsAvailable() || usedCount >= Info().totalCount) return;
    Pay({UserGoodsKind::Energy, Info().energy}, {}, [this] { return Feed(); });
}

bool ChangeByEnergyBlockComponent::Feed() {
    // The last time replaces the block instead of counting. With a totalCount of 5 and a usedCount
    // of 4, 4 + 1 reaches 5. As usedCount isn't raised here, a Replace that fails leaves the block
    // ready for another try.
    if (usedCount + 1 >= Info().totalCount) return BlockFactory::Replace(*block, Info().changedBlockID);
    usedCount++;
    ShowLeft();
    RefreshInspector();
    return true;
}

std::optional<ComponentSaveData> ChangeByEnergyBlockComponent::OnSave() {
    return ComponentSaveData{{{"ChangeByEnergyBlockComponent", std::to_string(usedCount)}}};
}

// With a totalCount of 5 a saved 7 becomes 4, and a missing or negative number becomes 0. The
// inner max keeps the upper bound from falling below the lower one, which std::clamp doesn't
// allow.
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
    AddButton(50, "Repair Button", ButtonColor::Blue, TextHelper::GetText("repair") + " " + RepairPrice().ToText(),
              [this] { AskRepair(); });
}

// That much nobody spends by mistake.
void RepairableBlockComponent::AskRepair() {
    Question question(TextHelper::GetText("repair_ask"), "repair");
    question.title = "repair";
    question.picture = BlockResourceResolver::GetResourceID(Info().changeBlockID);
    const Price price = RepairPrice();
    question.price = price.ToText();
    // The answer may come much later, so the block must still lie on a cell, and Repair checks the
    // state again. The price is captured by value, so what was shown is what is paid.
    auto repair = [this] { return block->GetGridPoint() && Repair(); };
    UIManager::Instance()->Ask(question, {this, [=] { Pay(price, {}, repair); }});
}

bool RepairableBlockComponent::Repair() {
    // Checks the state itself because the repair item calls it directly, without AskRepair.
    Block* made = block->repairState.IsAvailable() ? BlockFactory::Replace(*block, Info().changeBlockID) : nullptr;
    if (!made) return false;
    ShowEffect("fx_Repair", made->object->WorldPosition());
    return true;
}
