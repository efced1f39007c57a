/*
 * Turns a stack of energy items into a span of unlimited energy. OnSelect shows the whole time on
 * a button, and that button or a double tap leads to Use. Use grants the time, removes the block
 * and then starts a flight, which is for show: its landing adds an effect and reports the use.
 */
#include "game/blocks/components/InfiniteEnergyItemBlockComponent.h"

#include "game/core/AppEventLog.h"
#include "game/core/AppEventName.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/FlyingRewardManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/platform/SoundManager.h"
#include "game/ui/Effect.h"

REGISTER(NonTargetingItemBlockComponent)
REGISTER(InfiniteEnergyItemBlockComponent)

// Of all that lie in the block.
int InfiniteEnergyItemBlockComponent::InfiniteTime() const {
    // Three items of 600 in one block give 1800.
    return block->GetBlockInfo().GetComponentInfo<InfiniteEnergyBlockInfo>()->infiniteTime * NestedCount();
}

void InfiniteEnergyItemBlockComponent::OnSelect() {
    if (!BoardScene::inspector || !CanUse()) return;
    std::string text = fmt::format("{} <sprite name=Energy> {}", TextHelper::GetText("goods_get"),
                                   TimeFormatter::ToNonZeroText(InfiniteTime()));
    AddButton(25, "Use Button", ButtonColor::Green, text, [this] { Use(); });
}

// The board loses it and the player has the time in the same save, whatever comes of the flight.
void InfiniteEnergyItemBlockComponent::Use() {
    // The button may be pressed after the block was covered or left the board, so the check of
    // OnSelect isn't enough.
    if (!CanUse()) return;
    EnergyManager::Instance()->AddInfinityTime(InfiniteTime());
    // The stack was paid out as a whole, so the block goes without counting down through Take.
    block->Vanish();
    ShowEffect("fx_MergeInfinite", object->WorldPosition());

    SoundManager::PlayEffect(SoundId::EFFECT_use_infinite_item);
    FlyingRewardInfo flight;
    flight.type = FlyingRewardType::INIFINITE_ENERGY;
    flight.itemID = block->GetBlockInfo().GetResourceID();
    flight.startPosition = object->WorldPosition();
    flight.SetStartSize({100, 100});
    auto flights = FlyingRewardManager::Instance();
    // The block's ID is copied because the block has vanished by the time this runs. Without a
    // display for energy the effect is left out, but the event is still sent, with the amounts as
    // they are on landing.
    flight.onComplete = {flights, [id = block->ID()] {
                             if (auto display = UIGoodsDisplay::Find(UserGoodsKind::Energy))
                                 ShowEffect("fx_Par", display->IconPosition());
                             AppEventLog::SendEventAction(
                                 AppEventName::USE_BLOCK, id,
                                 {{"energy", std::to_string(GoodsManager::Instance().GetGoods(UserGoodsKind::Energy))},
                                  {"time", std::to_string(EnergyManager::Instance()->GetInfinityLeftTime())}});
                         }};
    flights->Flying({flight});
}
