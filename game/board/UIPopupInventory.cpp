#include "game/board/UIPopupInventory.h"

#include "engine/scene/Layout.h"
#include "game/board/InventorySlotShop.h"
#include "game/ui/UIButtonController.h"

void UIPopupInventory::Initialization() {
    bag = dynamic_cast<InGameInventory*>(BoardScene::inventory.Get());
    bag->changed.Add(this, &UIPopupInventory::Refresh);
    const auto toggles = Filters();
    for (size_t i = 0; i < toggles.size(); ++i) toggles[i]->changed.Add(this, [this, i](bool) { OnFilter(i); });
    Refresh();
}

void UIPopupInventory::OnFilter(size_t index) {
    const auto toggles = Filters();
    const auto categories = std::span(toggles).subspan(1);
    if (index == 0)
        for (Toggle* each : categories) each->SetOnQuietly(false);
    toggles[0]->SetOnQuietly(std::ranges::none_of(categories, &Toggle::On));
    Refresh();
}

bool UIPopupInventory::Shows(const Block& block) const {
    const auto toggles = Filters();
    if (toggles[0]->On()) return true;
    for (size_t i = 1; i < toggles.size(); ++i)
        if (toggles[i]->On() && block.GetBlockInfo().HasCategory(BlockCategory(i))) return true;
    return false;
}

void UIPopupInventory::Refresh() {
    while (slots->ChildCount() > 0) slots->Child(0)->Destroy();
    const auto blocks = bag->Blocks();
    for (Block* block : blocks)
        if (Shows(*block)) AddSlot(block);
    if (!Filters()[0]->On()) return;
    for (int i = int(blocks.size()); i < bag->TotalSlotCount(); ++i) AddSlot(nullptr);
    AddSlotOffers();
}

void UIPopupInventory::AddSlot(Block* block) {
    SceneObject& slot = Layouts::Create("UIInventorySlot", slots);
    if (!block) return;
    slot.GetBelow<BlockRenderer>()->SetBlockRenderInfo(block->GetSprite().GetBlockRenderInfo());
    slot.Get<Button>()->click.Add(this, [this, block = Ref<Block>(block)] {
        if (block && !IsClosing()) bag->SendToBoard(*block);
    });
}

void UIPopupInventory::AddSlotOffers() {
    InventorySlotShop& shop = bag->SlotShop();
    for (int i = shop.GetUnacceptedSlotCount(); i > 0; --i)
        UIButtonController::MakeCommon(ButtonSize::None, ButtonColor::Green, slots, "<size=60>+</size>",
                                       [&shop] { shop.AcceptNextSlot(); });
    if (auto next = shop.GetNextCoinSlotPrice())
        UIButtonController::MakeCommon(ButtonSize::None, ButtonColor::Orange, slots,
                                       fmt::format("<size=44>+</size><br><size=26><sprite name={}> {}</size>",
                                                   NameOf(next->goodsType), next->price),
                                       [&shop] { shop.BuyCoinSlot(); });
}
