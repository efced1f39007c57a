/*
 * Shows the blocks in the bag, filtered by category, and lets the player send them back to the
 * board or get more slots. Changes in the bag, the filters and the discount all end in Refresh,
 * which gathers the blocks anew and fits the slots to them. The slot at place i shows shown[i],
 * free slots follow, and the offers come last; a tap relies on that order to find its block.
 */
#include "game/board/UIPopupInventory.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "engine/ui/ScrollView.h"
#include "game/board/InventorySlotShop.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/ui/Effect.h"

REGISTER(UIPopupInventory, slots, filters, discount, discountText, timeText)
REGISTER(UIInventorySlotOffer, price, fullPrice)

void UIPopupInventory::Initialization() {
    bag = InGameInventory::Instance();
    bag->changed.Add(this, &UIPopupInventory::Refresh);
    const auto toggles = Filters();
    for (size_t i = 0; i < toggles.size(); ++i) toggles[i]->changed.Add(this, [this, i](bool) { OnFilter(i); });
    StartRoutine(WatchDiscount());
    Refresh();
    if (bag->SlotShop().GetUnacceptedSlotCount() > 0) StartRoutine(ShowEnd());
}

// There are the slots that he can accept.
Routine UIPopupInventory::ShowEnd() {
    co_await EndOfFrame(); // by then everything has its place
    slots->GetAbove<ScrollView>()->SetPosition(Axis::Vertical, 0);
}

Routine UIPopupInventory::WatchDiscount() {
    for (;; co_await Seconds(1)) {
        const Discount now = InventorySlotShop::discount();
        const int before = std::exchange(discountPercent, now.IsValid() ? now.percent : 0);
        discount->SetActive(discountPercent > 0);
        discountText->text = fmt::format("-{}%", discountPercent);
        const TimeSpan left = now.until - TimeManager::Instance().GetNow();
        timeText->text = TimeFormatter::ToShortText(std::max(0., left.TotalSeconds()));
        // An offer keeps the price it was made with, so the offers are made again when the
        // percentage changes, but not with each second that passes.
        if (discountPercent != before) Refresh();
    }
}

// The first toggle and the categories exclude each other. Turning on the first clears the rest,
// and it comes back on when no category is left: with 1 and 3 on, turning off 3 changes nothing
// else, but turning off 1 as well brings back toggle 0. So there is always one that is on.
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
    // A toggle's place is taken as the value of its category, so their order in the layout must
    // match the enum. One matching category is enough.
    for (size_t i = 1; i < toggles.size(); ++i)
        if (toggles[i]->On() && block.GetBlockInfo().HasCategory(BlockCategory(i))) return true;
    return false;
}

void UIPopupInventory::Refresh() {
    const bool isAll = Filters()[0]->On();
    shown.clear();
    for (Block* block : bag->Blocks())
        if (Shows(*block)) shown.emplace_back(block);
    // Unfiltered, the free slots are shown too: 4 blocks in 10 slots give 10, while 12 blocks
    // would still give 12, so that none is hidden. A filter leaves only the blocks that match.
    const int count = isAll ? std::max(bag->TotalSlotCount(), int(shown.size())) : int(shown.size());
    // The slots themselves stay, so that each tap of a thumb counts that empties the bag.
    for (int i = slots->ChildCount(); i-- > 0;)
        if (i >= count || slots->Child(i)->Get<UIInventorySlotOffer>()) slots->Child(i)->Destroy();
    while (slots->ChildCount() < count) AddSlot();
    for (int i = 0; i < count; ++i) {
        const bool isFull = i < int(shown.size());
        slots->Child(i)->GetBelow<BlockRenderer>()->SetBlockRenderInfo(
            isFull ? shown[size_t(i)]->GetSprite().GetBlockRenderInfo() : nullptr);
    }
    if (isAll) AddSlotOffers();
}

void UIPopupInventory::AddSlot() {
    SceneObject& slot = Layouts::Create("UIInventorySlot", slots);
    slot.Get<Button>()->click.Add(this, [this, &slot] {
        // The place is looked up at the tap because Refresh gives the same slot other blocks. A
        // free slot lies beyond the end of shown, and a block that has gone leaves a null
        // reference.
        const auto index = size_t(slot.SiblingIndex());
        if (index < shown.size() && shown[index] && !IsClosing()) SendToBoard(*shown[index], slot);
    });
}

// The popup covers the board, so the block is seen leaving for its cell in front of it too.
void UIPopupInventory::SendToBoard(Block& block, SceneObject& slot) {
    if (!bag->SendToBoard(block)) return;
    block.InspectorSetBlock();
    SceneObject& picture = Layouts::Copy(*slot.GetBelow<BlockRenderer>()->object, object);
    // The picture comes from the block itself, as the slot may already show the next one.
    picture.Get<BlockRenderer>()->SetBlockRenderInfo(block.GetSprite().GetBlockRenderInfo());
    picture.SetWorldPosition(slot.WorldCentre());
    // The cell is read without a check, so this must come after the bag has put the block on the
    // board.
    const Vec2 to = block.Grid()->GridPointToWorldPosition(*block.GetGridPoint());
    Tween::Fly(picture, {(picture.WorldPosition() + to) / 2 + Vec2{0, 0.6f}, to}, 0.5f);
    // The fade starts 0.4 s into the flight of 0.5 s and ends at 0.6 s, when the copy is
    // destroyed.
    Tween::Fade(picture, 0, 0.2f).Delay(0.4f).Then([&picture] { picture.Destroy(); });
}

void UIPopupInventory::AddSlotOffers() {
    InventorySlotShop& shop = bag->SlotShop();
    // newSlot is the index of the first offer, which is where the next slot will appear: after 10
    // slots it is 10, for every offer.
    auto add = [this, newSlot = slots->ChildCount()](const char* style, auto get) -> UIInventorySlotOffer& {
        SceneObject& offer = Layouts::Create("UIInventorySlotOffer", slots, {{"style", style}});
        offer.Get<Button>()->click.Add(this, [this, newSlot, get] {
            // The position is read before get(), since a success can refresh the list and remove
            // this offer.
            const Vec2 at = slots->Child(newSlot)->WorldCentre();
            if (get()) ShowEffect("fx_InventoryBuy", at);
        });
        return *offer.Get<UIInventorySlotOffer>();
    };
    for (int i = shop.GetUnacceptedSlotCount(); i > 0; --i) add("green", [&shop] { return shop.AcceptNextSlot(); });
    const auto next = shop.GetNextCoinSlotPrice();
    if (!next) return;
    // A discount of 30 leaves 70 percent, so 500 becomes 350. The button keeps this percentage,
    // and the player pays the price he was shown.
    const int percent = 100 - discountPercent;
    add(percent < 100 ? "purple" : "blue", [&shop, percent] {
        return shop.BuyCoinSlot(percent);
    }).SetPrice(next->At(percent), next->price);
}

void UIInventorySlotOffer::SetPrice(const Price& now, int usually) {
    price->text = now.ToText();
    price->object->SetActive(true);
    fullPrice->text = NumberFormatHelper::Format(usually);
    fullPrice->object->SetActive(now.amount < usually);
}
