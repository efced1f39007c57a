/*
 * Shows a hand that either stays at a target for a while or carries a block's picture to the bag.
 * CanPlay judges the present state, and for the bag it also picks the block, so it must have
 * returned true before PlayRoutine runs.
 */
#include "game/board/InGameHintHandModules.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Time.h"
#include "game/board/InGameGrid.h"
#include "game/board/InGameInventory.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UserLevelManager.h"

REGISTER(InGameHintHandModule, hand)
REGISTER(InGameHintLevelModule)
REGISTER(InGameHintInventoryModule, carried)

Routine InGameHintHandModule::PointTo(Ref<SceneObject> target, Vec2 offset) {
    ShowHand(true);
    // The place is set anew in each frame because the target may move; if it is destroyed, the
    // loop ends early.
    for (const double end = Time::now + 2; target && Time::now < end; co_await NextFrame())
        Hand().SetWorldPosition(target->WorldCentre() + offset);
    ShowHand(false);
    co_await Seconds(0.25);
}

bool InGameHintLevelModule::CanPlay() {
    return UserLevelManager::Instance().CanLevelUp(GoodsManager::Instance().GetGoods(UserGoodsKind::Exp));
}

Routine InGameHintLevelModule::PlayRoutine() {
    if (auto display = UIGoodsDisplay::Find(UserGoodsKind::Exp)) co_await PointTo(display->object, {0.1f, -0.3f});
}

bool InGameHintInventoryModule::CanPlay() {
    auto bag = InGameInventory::Instance();
    const bool isOfUse = bag && bag->button && bag->CanAdd() && !InGameGrid::Instance()->HasRoom();
    // The assignment is meant: it keeps the block for PlayRoutine and Target, or clears the last
    // one, and the result tells whether there is one.
    return (block = isOfUse ? bag->Suggest() : nullptr);
}

Routine InGameHintInventoryModule::PlayRoutine() {
    constexpr float way = 0.9f;
    carried->SetBlockRenderInfo(block->GetSprite().GetBlockRenderInfo());
    Hand().SetWorldPosition(block->object->WorldPosition());
    ShowHand(true);
    co_await Seconds(0.5);
    const Ref<SceneObject> button = InGameInventory::Instance()->button;
    // The tween moves the hand within its parent, so the button's place in the world is converted
    // first.
    const Vec2 to = Hand().Parent()->WorldPlace().Inverse() * button->WorldPosition();
    co_await Tween::Move(Hand(), to, way).With(Ease::InOutSine);
    Tween::Scale(*button, 1.12f, 0.15f).Yoyo(2);
    ShowHand(false);
    co_await Seconds(0.3);
}

void InGameHintInventoryModule::Reset() {
    InGameHintHandModule::Reset();
    carried->SetBlockRenderInfo(nullptr);
}
