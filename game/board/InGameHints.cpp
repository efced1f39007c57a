/*
 * Holds the hint player together with its modules: merging, goods, boxes, levelling up and the
 * bag. The player waits, asks the modules in turn and plays the first whose CanPlay succeeds.
 * CanPlay also stores what the module's PlayRoutine then uses, so it has to come before Play.
 * However a hint ends, by itself or by a press, Reset puts back what it changed.
 */
#include "game/board/InGameHints.h"

#include "engine/scene/Time.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/FocusBlockComponent.h"
#include "game/blocks/components/GoodsBlockComponent.h"
#include "game/blocks/components/TimedBlockComponents.h"
#include "game/board/InGameGrid.h"
#include "game/board/InGameInventory.h"
#include "game/core/Features.h"
#include "game/core/SystemUserSetting.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UserLevelManager.h"
#include "game/ui/UIManager.h"

REGISTER(InGameHintModule)
REGISTER(InGameHintPlayer, waitTime)
REGISTER(InGameHintMergeModule)
REGISTER(InGameHintSwellModule)
REGISTER(InGameHintGoodsModule)
REGISTER(InGameHintBoxModule)
REGISTER(InGameHintHandModule, hand)
REGISTER(InGameHintLevelModule)
REGISTER(InGameHintInventoryModule, carried)

void InGameHintModule::Play() {
    // A hint that still runs is ended and reset before the new one begins, so two routines never
    // work on the same blocks.
    Stop();
    playing = StartRoutine(PlayAndReset());
}

Routine InGameHintModule::PlayAndReset() {
    co_await PlayRoutine();
    Reset();
}

void InGameHintModule::Stop() {
    // Without a running hint there is nothing to put back; PlayAndReset has done so at its end.
    if (!IsPlaying()) return;
    playing.Stop();
    Reset();
}

void InGameHintPlayer::Created() {
    controls.inGame.press.performed.Add(this, [this](Vec2) { StopHints(); });
    controls.inGame.press.canceled.Add(this, [this](Vec2) { RestartHints(); });
}

void InGameHintPlayer::Enabled() {
    controls.Enable();
    RestartHints();
}

void InGameHintPlayer::Disabled() {
    controls.Disable();
    StopHints();
}

void InGameHintPlayer::StopHints() {
    // The wait goes first, so that the loop can't take the end of the current hint as its cue to
    // go on.
    waiting.Stop();
    if (current) current->Stop();
    current = nullptr;
}

void InGameHintPlayer::RestartHints() {
    StopHints();
    if (object->ActiveInTree()) waiting = StartRoutine(WaitAndPlay());
}

static bool IsBusy() {
    return !SystemUserSetting::Instance().GetHint() || UIManager::Instance()->IsOpenPopup() ||
           Features::isTutorialPlaying() || Features::isCutscenePlaying();
}

Routine InGameHintPlayer::WaitAndPlay() {
    constexpr float longest = 30;
    // Collected once per wait; the turns taken so far are therefore forgotten after a touch.
    auto modules = object->AllBelow<InGameHintModule>();
    for (float pause = waitTime;;) {
        co_await Seconds(pause);
        // Goes back to the wait with the same pause, so a closed popup is noticed within one
        // pause.
        if (IsBusy()) continue;
        const auto next = std::ranges::find_if(modules, [](auto module) { return module->CanPlay(); });
        if (next == modules.end()) continue;
        current = *next;
        // The module that has played goes to the back, and those it passed over come before it: A,
        // B, C, D with B played becomes C, D, A, B.
        std::rotate(modules.begin(), next + 1, modules.end());
        current->Play();
        co_await Until([this] { return !current || !current->IsPlaying(); });
        pause = std::min(pause * 2, longest);
    }
}

static GridMap& Map() { return BoardScene::grid->GetGridMap(); }

void InGameHintMergeModule::Started() {
    Map().blockAddEvent.Add(this, [this](Block& block, BlockAddCause) {
        // Those that the scene begins with are no news.
        if (dynamic_cast<InGameGrid&>(*BoardScene::grid).IsLoaded()) recentBlockIDs.push_back(block.ID());
    });
}

bool InGameHintMergeModule::CanPlay() {
    // Works from the newest ID to the oldest and removes those without a pair. One that succeeds
    // stays, and is looked up anew next time.
    for (; !recentBlockIDs.empty(); recentBlockIDs.pop_back())
        if (PickPair(recentBlockIDs.back())) return true;
    return PickPair("");
}

// The two that are nearest to each other, since what moves far apart isn't seen together. At least one of them has to
// be free to go to the other. Without an ID any kind will do.
bool InGameHintMergeModule::PickPair(const std::string& blockID) {
    // Cleared first, so that a search without result doesn't leave the earlier pair in place.
    first = second = nullptr;
    float nearest = 1e9f;
    for (auto& [cell, block] : Map().Blocks()) {
        // The outer block has to be free to merge and to move, while its partner below needs just
        // the merge.
        if (!block->mergeState.IsAvailable() || !block->moveState.IsAvailable()) continue;
        if (!blockID.empty() && block->ID() != blockID) continue;
        for (Block* other : Map().GetBlocks(block->ID())) {
            const float distance = (other->object->WorldPosition() - block->object->WorldPosition()).Length();
            // The block itself is in its own list at distance 0 and would win without the first
            // test. A pair of two movable blocks comes up twice, but the second time the distance
            // is equal and changes nothing.
            if (other == block || !other->mergeState.IsAvailable() || distance >= nearest) continue;
            first = block;
            second = other;
            nearest = distance;
        }
    }
    return first;
}

void InGameHintMergeModule::Lean(bool on) {
    // Both directions are tried, and a block that can't move stays put while the other leans to
    // it. On the way back neither is skipped.
    for (auto [block, other] : {std::pair(first, second), std::pair(second, first)})
        if (block && (!on || block->moveState.IsAvailable()))
            block->object->Get<FocusBlockComponent>()->LeanTo(on ? other.Get() : nullptr);
}

Routine InGameHintMergeModule::PlayRoutine() {
    SoundManager::PlayEffect(SoundId::EFFECT_help);
    for (int times = 0; times < 3; ++times) {
        Lean(true);
        co_await Seconds(0.4);
        Lean(false);
        co_await Seconds(0.3);
    }
}

Routine InGameHintSwellModule::PlayRoutine() {
    // Relies on the target that CanPlay has stored.
    swelling = Tween::Scale(*target->object, 1.2f, 0.25f).Yoyo(4);
    co_await Seconds(1);
}

void InGameHintSwellModule::Reset() {
    if (swelling) swelling->Stop();
    if (target) target->object->scale = {1, 1};
}

Block* InGameHintGoodsModule::Find() const {
    Block* best = nullptr;
    auto level = [](Block& block) { return BlockInfoManager::Instance().GetMergeChain().GetLevel(block.ID()); };
    for (auto& [cell, block] : Map().Blocks()) {
        auto goods = block->object->Get<GoodsBlockComponent>();
        // The first block with goods is taken as it is; later ones replace it by a higher level,
        // not by an equal one.
        if (goods && goods->CanGetGoods() && (!best || level(*block) > level(*best))) best = block;
    }
    return best;
}

Block* InGameHintBoxModule::Find() const {
    if (BoxBlockComponent::HasOpeningBox()) return nullptr;
    for (auto& [cell, block] : Map().Blocks()) {
        auto box = block->boxState.IsAvailable() ? block->object->Get<BoxBlockComponent>() : nullptr;
        if (box && box->CurrentBoxState() == BoxBlockComponent::BoxOpenState::Closed) return block;
    }
    return nullptr;
}

Routine InGameHintHandModule::PointTo(Ref<SceneObject> target, Vec2 offset) {
    ShowHand(true);
    // The position is set anew each frame, so the hand keeps up with a target that moves. It ends
    // after 2 seconds, or sooner if the target is gone.
    for (const double end = Time::now + 2; target && Time::now < end; co_await NextFrame())
        Hand().SetWorldPosition(target->WorldCentre() + offset);
    ShowHand(false);
    // Leaves the hand time to disappear smoothly before Reset forces it off.
    co_await Seconds(0.25);
}

bool InGameHintLevelModule::CanPlay() {
    return UserLevelManager::Instance().CanLevelUp(GoodsManager::Instance().GetGoods(UserGoodsKind::Exp));
}

Routine InGameHintLevelModule::PlayRoutine() {
    // Without a display the routine ends at once, and the player moves on to its next pause.
    if (auto display = UIManager::GetGoodsDisplay(UserGoodsKind::Exp)) co_await PointTo(display->object, {0.1f, -0.3f});
}

// It shows what would be missed least: something that makes and becomes nothing, as near to the bag as can be.
bool InGameHintInventoryModule::CanPlay() {
    block = nullptr;
    auto bag = InGameInventory::Instance();
    // A single empty point on the board is enough to refuse. The bag and its button are checked
    // first because the distance below needs both.
    if (!bag || !bag->button || !bag->CanAdd() || !Map().FindEmptyGridPoints({0, 0}, 1).empty()) return false;
    auto distance = [bag](Block& each) {
        return (each.object->WorldPosition() - bag->button->WorldPosition()).Length();
    };
    // The distance comes last, after the tests that rule a block out, and the check for no block
    // yet keeps the comparison from using an empty one.
    for (auto& [cell, each] : Map().Blocks())
        if (each->moveState.IsAvailable() && each->useInventoryState.IsAvailable() &&
            !each->createBlockState.IsAvailable() && !each->changeByEnergyState.IsAvailable() &&
            BoardScene::grid->IsInsideGridPoint(cell) && (!block || distance(*each) < distance(*block)))
            block = each;
    return block;
}

Routine InGameHintInventoryModule::PlayRoutine() {
    constexpr float way = 0.9f;
    carried->SetBlockRenderInfo(block->GetSprite().GetBlockRenderInfo());
    // Placed before it is shown, so the hand doesn't appear where it last was.
    Hand().SetWorldPosition(block->object->WorldPosition());
    ShowHand(true);
    co_await Seconds(0.5);
    const Ref<SceneObject> button = InGameInventory::Instance()->button;
    // The move is given in the space of the hand's parent, so the button's world position is
    // converted first.
    const Vec2 to = Hand().Parent()->WorldPlace().Inverse() * button->WorldPosition();
    co_await Tween::Move(Hand(), to, way).With(Ease::InOutSine);
    // Not awaited: the button's two strokes of 0.15 seconds run during the 0.3 seconds in which
    // the hand goes.
    Tween::Scale(*button, 1.12f, 0.15f).Yoyo(2);
    ShowHand(false);
    co_await Seconds(0.3);
}

void InGameHintInventoryModule::Reset() {
    // The base class also calls Reset from Created, so carried has to be set by then.
    InGameHintHandModule::Reset();
    carried->SetBlockRenderInfo(nullptr);
}
