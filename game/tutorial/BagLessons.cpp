/*
 * Teaches the bag and the expansion of the board. The bag lesson leads through putting a block in,
 * taking it out, opening the popup and, if the player can pay, buying a slot. Its steps are small
 * functions that look at the bag afresh, show what to do and return false when there is nothing to
 * show. The other lesson scrolls the board and makes the offer for a row.
 */
#include "engine/animation/Tween.h"
#include "game/board/InGameGridExpand.h"
#include "game/board/InGameInventorySlots.h"
#include "game/board/InventorySlotShop.h"
#include "game/board/UIPopupInventory.h"
#include "game/core/AppEventName.h"
#include "game/economy/GoodsManager.h"
#include "game/tutorial/LessonBoard.h"
#include "game/ui/UIManager.h"

// How the player gets more room: by his bag, and by further rows of the board.

using namespace LessonBoard;

namespace {

UIPopupInventory* Popup() { return UIManager::Instance()->FindPopup<UIPopupInventory>(); }

// False if the bag has no block to suggest, and then nothing is opened or said.
bool ShowWayIn(TutorialPlayer& stage, const SceneObject& bag) {
    Block* block = InGameInventory::Instance()->Suggest();
    if (!block) return false;
    OpenBoard(stage, &bag);
    stage.Say("lesson_bag_in");
    ShowPull(stage, PlaceOf(*block), bag.WorldCentre());
    return true;
}

// They are seen while nothing is selected.
void OpenSlots(TutorialPlayer& stage) {
    Grid().SetSelectBlock(nullptr);
    stage.Open(*UIManager::Instance()->object->GetBelow<InGameInventorySlots>()->object);
}

bool ShowWayOut(TutorialPlayer& stage, const Block& block) {
    OpenSlots(stage);
    stage.Say("lesson_bag_out");
    stage.ShowTap(*block.object);
    return true;
}

// Only the first slot for coins is taught, and a balance equal to the price is enough. The price
// is tested before it is read, because there may be no next slot.
bool CanBuySlot(InventorySlotShop& shop) {
    const auto next = shop.GetNextCoinSlotPrice();
    return Popup() && shop.GetCoinSlotCount() == 0 && next &&
           GoodsManager::Instance().GetGoods(next->goodsType) >= next->price;
}

} // namespace

LESSON(TutorialDataInventory) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_INVENTORY);
    auto& bag = *InGameInventory::Instance();
    co_await stage.Talk("Inventory_01");
    auto fill = [&] { return bag.Blocks().empty() && ShowWayIn(stage, *bag.button); };
    co_await stage.Guide(fill);
    OpenSlots(stage);
    co_await stage.Talk("Inventory_02");
    // The bag is checked for blocks before its first one is read. With two blocks inside, the step
    // still has something to show after the first is out, as long as the board has room.
    auto empty = [&] { return !bag.Blocks().empty() && HasRoom() && ShowWayOut(stage, *bag.Blocks()[0]); };
    co_await stage.GuideWhile(empty);
    co_await stage.Talk("Inventory_03");
    auto open = [&] { return !Popup() && stage.ShowButton(bag.button, "lesson_bag_open"); };
    co_await stage.GuideWhile(open);
    co_await Seconds(0.4); // it is still coming up
    // This also makes sure that the popup is open, which the next line depends on.
    if (!CanBuySlot(bag.SlotShop())) co_return;
    stage.OpenPanel(*Popup());
    co_await stage.Talk("Inventory_04");
    auto buy = [&] {
        // CanBuySlot comes first because it checks for the popup, which the player may have
        // closed. It turns false once a slot is bought, and that ends the offer.
        return CanBuySlot(bag.SlotShop()) &&
               stage.ShowButton(Popup()->object->AllBelow<UIInventorySlotOffer>().back()->object, "lesson_bag_slot");
    };
    co_await stage.GuideWhile(buy);
    // The player may have left without buying, and then the closing words would be wrong.
    if (bag.SlotShop().GetCoinSlotCount() == 0) co_return;
    co_await stage.Talk("Inventory_05");
    if (Popup()) Popup()->Close();
}

// It goes to where another row would be, and offers it.
LESSON(TutorialDataIExpandGridRow, .canSkip = false) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_EXPAND_GRID_ROW);
    // The cast to a reference throws if the board isn't one that can expand, so the lesson may
    // only be played on such a board.
    auto& board = dynamic_cast<InGameGridExpand&>(Grid());
    auto window = board.object->GetAbove<ScrollView>();
    auto scroll = [window](float position) { window->SetPosition(Axis::Vertical, position); };
    co_await Tween::Value(*window, window->Position().y, 0, 1, scroll);
    co_await Seconds(1);
    board.RowExpandWithInApp();
}
