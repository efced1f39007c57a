/*
 * Runs the shop's list and the flaps that lead to its parts. Refresh lets each part decide whether
 * it has something to show, then sets the flaps by what is left. Opening plays one part's
 * entrance, scrolls to the wanted part and may then offer bag packs. `focusGroup` is shared by
 * these steps: it holds the part that was asked for, until the player drags the list himself.
 */
#include "game/shop/UIPopupShop.h"

#include "game/board/BlockCountHelper.h"
#include "game/core/Features.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeManager.h"
#include "game/shop/InAppManager.h"
#include "game/shop/PackPopups.h"
#include "game/shop/ShopInfoManager.h"
#include "game/ui/MagicLayout.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"

REGISTER(UIPopupShop, scroll, flaps, enterShopGroupId, OnClickRestore)
REGISTER(UIShopFlap, shopGroupType, icon, OnClick)

static constexpr float underAwning = 128; // what it hides of the list

void UIPopupShop::Initialization() {
    UIPopupStall::Initialization();
    // Goes through OnOffersChange, so that the cards don't change under a purchase that is still
    // running.
    TimeManager::dayChanged.Add(this, [this] { OnOffersChange(); });
    Refresh();
}

void UIPopupShop::Refresh() {
    if (isOpen) scroll->content->Get<MagicLayout>()->Glide(); // the rest closes up
    for (auto group : scroll->content->AllBelow<UIShopGroupBase>(true)) {
        // A part is switched on before it is asked, and its answer decides whether it stays so.
        // One that was hidden can thus come back.
        group->object->SetActive(true);
        group->object->SetActive(group->Refresh());
    }
    // Must come after the parts, as Find looks for those that are there now.
    for (auto flap : flaps->AllBelow<UIShopFlap>()) flap->Show(Find(flap->ShopGroupType()), false);
}

Routine UIPopupShop::Open() {
    for (auto group : scroll->content->AllBelow<UIShopGroupProduct>())
        if (focusGroup == ShopType::NONE || group->ShopGroupType() == focusGroup) {
            group->PlayOpening(); // the one that he sees first
            break;
        }
    co_await EndOfFrame(); // by then everything has its place
    // Before this SetFocusGroup just notes the part, and the jump below goes there; after it, it
    // scrolls by itself.
    isOpen = true;
    GoTo(focusGroup, 0);
    co_await Seconds(0.3);
    // Pockets are offered to who needs some, and not again on the day on which he has put them away.
    auto packs = ShopInfoManager::Instance().GetShopInfosByGroupId(enterShopGroupId, true);
    std::erase_if(
        packs, [](auto item) { return !item->IsVisible() || item->User().unlockVal >= Features::currentDayNumber(); });
    // One free slot still counts as a full bag. The offer is also left out if the player came for
    // a certain part.
    const bool isBusy = focusGroup != ShopType::NONE || Features::isTutorialPlaying();
    const bool isBagFull = BlockCountHelper::CountFreeBagSlots() <= 1;
    if (isBusy || !isBagFull || packs.empty() || !UIPopupPackBase::MayOpenItself()) co_return;
    co_await WaitForPopupClose(UIPopupPackBase::Open(PackType::INVENTORY, packs));
    Unasked::Rest();
}

Routine UIPopupShop::Restore() {
    if (IsCloseBanned()) co_return;
    const CloseBan ban(*this);
    const Question question(TextHelper::GetText("restore_ask"), "ok");
    if (!co_await UIManager::Instance()->Ask(question)) co_return;
    // No value means that it failed, 0 that there was nothing to restore.
    const auto restored = co_await InAppManager::Instance()->RestorePurchases();
    if (!restored || *restored == 0) // he hears of each that has come
        UIManager::Instance()->ShowMessage(TextHelper::GetText(restored ? "restore_empty" : "check_network"));
}

UIShopGroupBase* UIPopupShop::Find(ShopType type) const {
    for (auto group : scroll->content->AllBelow<UIShopGroupBase>())
        if (type != ShopType::NONE && group->ShopGroupType() == type) return group;
    return nullptr;
}

void UIPopupShop::SetFocusGroup(ShopType group) {
    focusGroup = group;
    if (isOpen) GoTo(group, 0.25f);
}

void UIPopupShop::GoTo(ShopType type, float seconds) {
    // A part that isn't there is no error: the list stays where it is. The offset keeps the
    // heading from ending up behind the awning.
    if (auto group = Find(type))
        scroll->object->Get<MagicScrollView>()->MovementScroll(*group->object, {18, -underAwning}, seconds);
}

// Where the player went by himself, or the last part whose heading has come up.
ShopType UIPopupShop::InSight() const {
    const SceneObject& window = *scroll->content->Parent();
    // With the window's top at 800 the line lies at 800 - 128 - 160 = 512. Parts are passed from
    // top to bottom, so the last one whose top is at 512 or higher wins. The first part with a
    // type is taken even if it is lower, so that some flap is marked.
    const float line = window.LocalRect().max.y - underAwning - 160;
    ShopType found = ShopType::NONE;
    for (auto group : scroll->content->AllBelow<UIShopGroupBase>()) {
        const SceneObject& part = *group->object;
        const Vec2 top = window.WorldPlace().Inverse() * (part.WorldPlace() * part.LocalRect().max);
        if (group->ShopGroupType() != ShopType::NONE && (top.y >= line || found == ShopType::NONE))
            found = group->ShopGroupType();
    }
    return found;
}

void UIPopupShop::LateUpdate() {
    if (scroll->Dragging()) focusGroup = ShopType::NONE;
    // The part asked for keeps its mark even where the list is too short to bring it to the top.
    const ShopType current = Find(focusGroup) ? focusGroup : InSight();
    for (auto flap : flaps->AllBelow<UIShopFlap>())
        flap->Show(Find(flap->ShopGroupType()), flap->ShopGroupType() == current);
}

void UIShopFlap::Show(bool isThere, bool isInSight) {
    icon->Get<CanvasGroup>()->alpha = isThere ? 1 : 0.3f; // an empty flap would look as if its mark had got lost
    // LateUpdate calls this each frame; without the return the tweens would start over each time.
    // The alpha is set before, as it may change while the flap hangs still.
    if (std::exchange(hangsLow, isInSight) == isInSight) return;
    SceneObject& flap = *object->Parent();
    Tween::To(flap, flap.size, {flap.size.x, isInSight ? 130.f : 112.f}, 0.15f).With(Ease::OutBack);
    const float size = isInSight ? 72 : 58;
    Tween::To(*icon, icon->size, {size, size}, 0.15f).With(Ease::OutBack);
}
