/*
 * Carries out four items that act on another block: one raises it a step in its merge chain, one
 * cuts it into two of the step before, one repairs it and one shortens its wait. For each of them
 * IsValidTarget decides which blocks qualify, OpenGuidePopup shows what is going to happen and Use
 * does it. Take, which pays with the item, comes after the change, so a use that fails costs
 * nothing. With the cut, Use only starts a routine, which checks everything again after a pause
 * and pays then.
 */
#include "game/blocks/components/ToolBlockComponents.h"

#include "engine/animation/Tween.h"
#include "game/blocks/BlockFactory.h"
#include "game/blocks/BlockGuides.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/WorkBlockComponents.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/ui/Effect.h"
#include "game/ui/UIManager.h"

REGISTER(LevelUPItemBlockComponent)
REGISTER(LevelDownItemBlockComponent)
REGISTER(RepairToolItemBlockComponent)
REGISTER(WaitTimeRemoverBlockComponent)

static std::string Next(const Block& block) {
    return BlockInfoManager::Instance().GetMergeChain().GetNextBlockID(block.ID());
}
static std::string Previous(const Block& block) {
    return BlockInfoManager::Instance().GetMergeChain().GetPrevBlockID(block.ID());
}

// An empty ID from Next means that there is nothing to turn into, so such a block is turned down
// before the guide or Use asks for it.
bool LevelUPItemBlockComponent::IsValidTarget(const Block& target) const {
    return !target.decoState.IsAvailable() && !target.createBlockState.IsAvailable() &&
           !target.repairState.IsAvailable() && !Next(target).empty();
}

UIPopupBase* LevelUPItemBlockComponent::OpenGuidePopup(Block& target) {
    return OpenGuide(target, Next(target), "item_use_wildcard");
}

bool LevelUPItemBlockComponent::Use(Block& target) {
    // Copied before Replace puts another block in the target's place; the event needs both IDs.
    const std::string before = target.ID();
    Block* made = BlockFactory::Replace(target, Next(target));
    if (!made) return false;
    ShowEffect("fx_MergeWildcard", made->object->WorldPosition());
    Take(1);
    SendUseEvent({{"targetBlockID", before}, {"targetNextLevelBlockID", made->ID()}});
    return true;
}

bool LevelDownItemBlockComponent::IsValidTarget(const Block& target) const {
    return !target.decoState.IsAvailable() && !target.createBlockState.IsAvailable() && !Previous(target).empty();
}

UIPopupBase* LevelDownItemBlockComponent::OpenGuidePopup(Block& target) {
    return OpenGuide(target, Previous(target), "item_use_scissors", "UIPopupTargetingGuide_LevelDown");
}

// For the second half.
std::optional<GridPoint> LevelDownItemBlockComponent::FindRoom(const Block& target) const {
    // Called twice for each cut, before the effect starts and again when it is over, because the
    // cell may have been filled in between. The caller that finds no room stops there, and the
    // player has been told why.
    auto empty = block->Grid()->GetGridMap().GetEmptyGridPoints(*target.GetGridPoint(), 1);
    if (!empty.empty()) return empty[0];
    ShowMessage("guide_message_board_full");
    return {};
}

bool LevelDownItemBlockComponent::Use(Block& target) {
    if (!FindRoom(target)) return false;
    ShowEffect("fx_MergeDivider", target.object->WorldPosition());
    // True means here that the cut has begun. The item is paid for in Split, once the routine gets
    // that far.
    StartRoutine(SplitRoutine(&target));
    return true;
}

// The effect shows the scissors at work. Until they are done nobody may take them or the last free cell for granted.
Routine LevelDownItemBlockComponent::SplitRoutine(Ref<Block> target) {
    Hold({&block->moveState, &block->saleState, &block->useItemState});
    // Hides the item while the effect plays. Each of the two ways out below brings its size back
    // to 1.
    object->scale = {};
    co_await Seconds(0.25);
    LetGo();
    // The target may have gone or changed during the quarter of a second, so the Ref is tested
    // first, then the rules, and Split looks for room once more.
    if (target && CanUseOn(*target) && Split(*target)) {
        object->scale = {1, 1};
    } else {
        // Nothing was taken on this way, so the item is shown again, growing back within 0.2
        // seconds.
        block->SetGridPosition(false);
        Tween::Scale(*object, 1, 0.2f);
    }
}

bool LevelDownItemBlockComponent::Split(Block& target) {
    auto room = FindRoom(target);
    if (!room) return false;
    // Both IDs are read before Replace, as they are needed after the target has made way.
    const std::string before = target.ID(), half = Previous(target);
    Block* made = BlockFactory::Replace(target, half);
    // The second half starts where the first one now lies and travels to the free cell, so it
    // seems to come out of the block.
    BlockFactory::CreateBlockWithDelivery(made->object->WorldPosition(), half, *room, BlockAddCause::None);
    Take(1);
    SendUseEvent({{"targetBlockID", before}, {"targetBackLevelBlockID", half}});
    return true;
}

UIPopupBase* RepairToolItemBlockComponent::OpenGuidePopup(Block& target) {
    return OpenGuide(target, target.GetBlockInfo().GetComponentInfo<RepairableBlockInfo>()->changeBlockID,
                     "item_use_repaircard");
}

bool RepairToolItemBlockComponent::Use(Block& target) {
    // The component is used without a null check, so IsValidTarget has to come first: repairState
    // is what the component raises for itself. Repair asks for no jewels, the item is the price.
    if (!target.object->Get<RepairableBlockComponent>()->Repair()) return false;
    Take(1);
    SendUseEvent({{"targetBlockID", target.ID()}});
    return true;
}

int WaitTimeRemoverBlockComponent::InitialCount() const {
    // The count of this item is a number of seconds rather than of pieces, which is why Take and
    // NestedCount deal in seconds below.
    return block->GetBlockInfo().GetComponentInfo<WaitTimeRemoverBlockInfo>()->defaultSeconds;
}

std::string WaitTimeRemoverBlockComponent::GetCountText(int seconds) const {
    return TimeFormatter::ToUnitsText(seconds, 2);
}

void WaitTimeRemoverBlockComponent::OnSelect() {
    auto inspector = BoardScene::inspector.Get();
    if (!inspector) return;
    inspector->SetText(40, fmt::format("{} ({})", TextHelper::GetText("block_info_" + block->ID()),
                                       TimeFormatter::ToNonZeroText(NestedCount())));
}

// What the block is waiting for now. A block may have several timers, most of which rest.
static IWaitTimer* RunningTimer(Block& block) {
    // A timer without a value counts as 0 and is passed over; if several run, the first one asked
    // is taken. Null means there is nothing to wait for, and a timer that is returned has a value,
    // so callers may dereference its seconds.
    IWaitTimer* running = nullptr;
    block.SubscriptionManager().Dispatch<IWaitTimer>([&](IWaitTimer& timer) {
        if (!running && timer.GetWaitSeconds().value_or(0) > 0) running = &timer;
    });
    return running;
}

UIPopupBase* WaitTimeRemoverBlockComponent::OpenGuidePopup(Block& target) {
    IWaitTimer* timer = RunningTimer(target);
    if (!timer) return nullptr;
    using Guide = UIPopupTargetingGuide_WaitTimeRemover;
    return UIManager::Instance()->OpenPopup<Guide>([&](Guide& popup) {
        popup.SetPopup(TextHelper::GetText("block_name_" + block->ID()), TextHelper::GetText("item_use_timeremover"),
                       target.ID(), block->ID(), *timer->GetWaitSeconds(), NestedCount(), ConfirmIn(popup));
    });
}

bool WaitTimeRemoverBlockComponent::Use(Block& target) {
    IWaitTimer* timer = RunningTimer(target);
    if (!timer) return false;
    const int held = NestedCount();
    // With 90.5 seconds to wait and 60 held, 60 are removed and 60 taken. With 30.5 to wait and 60
    // held, 30.5 are removed, but the cast drops the fraction, so 30 are taken and 30 stay.
    const double removed = std::min(*timer->GetWaitSeconds(), double(held));
    ShowEffect("fx_WaitTimeRemover", target.object->WorldPosition());
    timer->RemoveWaitSeconds(removed);
    Take(int(removed));
    // Both figures are the seconds in the item, before and after, and not those the target has to
    // wait.
    SendUseEvent({{"targetBlockID", target.ID()},
                  {"beforeLeftSecond", std::to_string(held)},
                  {"afterLeftSecond", std::to_string(NestedCount())}});
    return true;
}
