/*
 * Shows on the button how full the bag is and how many slots wait, brought up to date by the bag's
 * `changed` event. Started also hands the button to the bag, which uses it as a place to drop
 * blocks and to measure distances from.
 */
#include "game/board/InGameInventoryButton.h"

#include "engine/animation/Tween.h"
#include "game/board/InventorySlotShop.h"
#include "game/board/UIPopupInventory.h"
#include "game/ui/UIManager.h"

REGISTER(InGameInventoryButton, picture, countText, discount, news, newsText, OpenPopupInventory)

void InGameInventoryButton::Enabled() { StartRoutine(Discount::ShowOn(discount, InventorySlotShop::discount)); }

void InGameInventoryButton::Started() {
    bag = InGameInventory::Instance();
    object->SetActive(bag && bag->object->Active());
    if (!object->Active()) return;
    bag->button = object;
    bag->changed.Add(this, &InGameInventoryButton::Refresh);
    // Set before the first Refresh, so that blocks which are there from the start don't make the
    // button bounce.
    blocks = bag->Blocks().size();
    Refresh();
}

void InGameInventoryButton::Refresh() {
    const size_t before = std::exchange(blocks, bag->Blocks().size());
    countText->text = fmt::format("{}/{}", blocks, bag->TotalSlotCount());
    picture->SetPicture(bag->CanAdd() ? "Backpack" : "Backpack_full");
    const int newSlots = bag->SlotShop().GetUnacceptedSlotCount();
    news->SetActive(newSlots > 0);
    newsText->text = std::to_string(newSlots);
    // Only growth bounces: 3 to 4 does, 4 to 3 doesn't.
    if (blocks > before)
        Tween::Scale(*object, 1.2f, 0.1f).Then([object = object] {
            Tween::Scale(*object, 1, 0.25f).With(Ease::OutBack);
        });
}

void InGameInventoryButton::OpenPopupInventory() { UIManager::Instance()->OpenPopup<UIPopupInventory>(); }
