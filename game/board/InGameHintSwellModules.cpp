/*
 * Lets one block on the board grow and shrink to draw attention to it. The base class stores what
 * a subclass's Find returns, waits until it is in view, plays the tween and restores the scale.
 * The subclasses differ in their search: for ways out of having no energy, for goods to collect,
 * or for presents and closed boxes.
 */
#include "game/board/InGameHintSwellModules.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/CreateBlockComponent.h"
#include "game/blocks/components/GoodsBlockComponent.h"
#include "game/blocks/components/InfiniteEnergyItemBlockComponent.h"
#include "game/blocks/components/TimedBlockComponents.h"
#include "game/board/InGameGrid.h"
#include "game/economy/EnergyManager.h"

REGISTER(InGameHintSwellModule)
REGISTER(InGameHintEnergyModule)
REGISTER(InGameHintGoodsModule)
REGISTER(InGameHintBoxModule)

Routine InGameHintSwellModule::PlayRoutine() {
    co_await InGameGrid::Instance()->WaitForView(target, target);
    // The block may have gone during the wait, for instance by a merge.
    if (!target) co_return;
    // Four strokes of 0.25 seconds fill the one second waited below, and an even number ends at
    // the starting size.
    swelling = Tween::Scale(*target->object, 1.2f, 0.25f).Yoyo(4);
    co_await Seconds(1);
}

void InGameHintSwellModule::Reset() {
    // The tween has to stop first, or it could overwrite the scale that is set next.
    if (swelling) swelling->Stop();
    if (target) target->object->scale = {1, 1};
}

static bool IsDrink(const Block& block) {
    auto drink = block.object->Get<InfiniteEnergyItemBlockComponent>();
    return drink && drink->CanUse();
}

static bool IsSpark(const Block& block) {
    auto goods = block.object->Get<GoodsBlockComponent>();
    return goods && goods->CanGetGoods() &&
           block.GetBlockInfo().GetComponentInfo<GoodsBlockInfo>()->goodsType == UserGoodsKind::Energy;
}

// A producer that wants no energy, such as an open chest.
static bool IsPresent(const Block& block) {
    auto producer = block.object->Get<CreateBlockComponent>();
    return producer && producer->CanCreateBlock() && InGameGrid::Instance()->HasRoom() &&
           block.GetBlockInfo().FindComponentInfo<CreateBlockInfo>()->createType == CreateType::Tab_0;
}

// Takes a plain function pointer, so a lambda passed here can't capture anything.
static Block* FindInView(bool (*fits)(const Block&)) {
    const auto blocks = InGameGrid::Instance()->BlocksInView();
    const auto found = std::ranges::find_if(blocks, [&](Block* block) { return fits(*block); });
    return found == blocks.end() ? nullptr : *found;
}

Block* InGameHintEnergyModule::Find() const {
    if (EnergyManager::HasEnergy()) return nullptr;
    // Each test goes over the whole view before the next begins, so a drink at the far end still
    // beats a spark close by.
    for (auto helps : {IsDrink, IsSpark, IsPresent}) // the most helpful first
        if (Block* found = FindInView(helps)) return found;
    return nullptr;
}

Block* InGameHintGoodsModule::Find() const {
    Block* best = nullptr;
    auto level = [](Block& block) { return BlockInfoManager::Instance().GetMergeChain().GetLevel(block.ID()); };
    for (Block* block : InGameGrid::Instance()->BlocksInView()) {
        auto goods = block->object->Get<GoodsBlockComponent>();
        // Among equal levels the first one met stays, because the comparison is strict.
        if (goods && goods->CanGetGoods() && (!best || level(*block) > level(*best))) best = block;
    }
    return best;
}

Block* InGameHintBoxModule::Find() const {
    // Comes before the check for an opening box, which holds back closed boxes but not presents.
    if (Block* present = FindInView(IsPresent)) return present;
    if (BoxBlockComponent::HasOpeningBox() || !InGameGrid::Instance()->HasRoom()) return nullptr;
    return FindInView([](const Block& block) {
        auto box = block.boxState.IsAvailable() ? block.object->Get<BoxBlockComponent>() : nullptr;
        return box && box->CurrentBoxState() == BoxBlockComponent::BoxOpenState::Closed;
    });
}
