#include "game/board/InGameHintHandModules.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Time.h"
#include "game/board/InGameGrid.h"
#include "game/board/InGameInventory.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UserLevelManager.h"
#include "game/ui/UIManager.h"

REGISTER(InGameHintHandModule, hand)
REGISTER(InGameHintLevelModule)
REGISTER(InGameHintInventoryModule, carried)

Routine InGameHintHandModule::PointTo(Ref<SceneObject> target, Vec2 offset) {
    ShowHand(true);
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

// It shows what would be missed least: something that makes and becomes nothing, as near to the bag as can be.
bool InGameHintInventoryModule::CanPlay() {
    block = nullptr;
    auto bag = InGameInventory::Instance();
    auto& grid = *InGameGrid::Instance();
    if (!bag || !bag->button || !bag->CanAdd() || grid.HasRoom()) return false;
    auto distance = [bag](Block& each) {
        return (each.object->WorldPosition() - bag->button->WorldPosition()).Length();
    };
    for (Block* each : grid.BlocksInView())
        if (each->moveState.IsAvailable() && each->useInventoryState.IsAvailable() &&
            !each->createBlockState.IsAvailable() && !each->changeByEnergyState.IsAvailable() &&
            (!block || distance(*each) < distance(*block)))
            block = each;
    return block;
}

Routine InGameHintInventoryModule::PlayRoutine() {
    constexpr float way = 0.9f;
    carried->SetBlockRenderInfo(block->GetSprite().GetBlockRenderInfo());
    Hand().SetWorldPosition(block->object->WorldPosition());
    ShowHand(true);
    co_await Seconds(0.5);
    const Ref<SceneObject> button = InGameInventory::Instance()->button;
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
