/*
 * Locks a block until it has been fed what its table entry asks for and has then waited out a
 * timer. CountFor decides whether a dropped block is wanted, OnMerge counts it, and ShowProgress
 * either moves the bar or, with nothing left to give, starts the wait, which finishes in Open. The
 * timer marks the stage: none while it is being fed, a running one during the wait, a finished one
 * when it is open. A saved block must be loaded before Initialize, which reads the counts and the
 * timer.
 */
#include "game/blocks/components/ConditionLockBlockComponent.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "engine/ui/ProgressBar.h"
#include "game/board/InGameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/economy/RewardIcons.h"
#include "game/platform/SoundManager.h"
#include "game/ui/Effect.h"

MEMBERS(ConditionLockSaveData, lockTimer, firstConditionBlockCount, secondConditionBlockCount)

REGISTER(UIConditionLockInfo)
REGISTER(UIConditionLockLeftover, blocks)
REGISTER(ConditionLockBlockComponent)

void ConditionLockBlockComponent::Initialize() {
    Raise(block->conditionLockState);
    // Whoever has fed it wants to keep it.
    if (Given() > 0) Lower(block->mergeState);
    // OnMerge takes off 10 for each block as well, so one loaded with three given stands 30 lower,
    // just as it did before.
    block->questAndMaterialPriority -= 10 * Given();
    // It was opened earlier, so nothing is held back and neither the bar nor the wait returns.
    if (opening.timer && opening.timer->IsFinished()) return;
    Hold({&block->createBlockState, &block->useItemState});
    ShowProgress();
    auto scene = GameManager::GetManager<InGameManagerBase>();
    // Only a block that appears on a board already in play shows its list by itself; the others
    // show it at a tap.
    if (scene && scene->IsReady()) ShowLeftovers();
}

std::vector<ConditionLockBlockComponent::Condition> ConditionLockBlockComponent::Conditions() {
    auto& info = Info();
    // The list is made anew at each call, but its pointers lead into saved, so counting through
    // them changes what is stored.
    std::vector<Condition> all{
        {info.firstConditionBlockID, info.firstConditionBlockCount, &saved.firstConditionBlockCount},
        {info.secondConditionBlockID, info.secondConditionBlockCount, &saved.secondConditionBlockCount}};
    // A lock may ask for one kind only; the place without a block ID drops out.
    std::erase_if(all, [](auto& each) { return each.blockID.empty(); });
    return all;
}

std::vector<std::string> ConditionLockBlockComponent::WantedBlockIDs() {
    std::vector<std::string> wanted;
    for (auto& condition : Conditions())
        if (condition.Left() > 0) wanted.push_back(condition.blockID);
    return wanted;
}

int* ConditionLockBlockComponent::CountFor(const Block& other) {
    // Once there is a timer, even a finished one, it takes no more blocks.
    if (opening.timer || !block->conditionLockState.IsAvailable() || !other.questAndMaterialState.IsAvailable())
        return nullptr;
    for (auto& condition : Conditions())
        if (condition.blockID == other.ID() && condition.Left() > 0) return condition.given;
    return nullptr;
}

bool ConditionLockBlockComponent::OnMerge(Block& other, bool isOwner) {
    int* count = isOwner ? CountFor(other) : nullptr;
    if (!count) return false;
    // Must come before the count goes up, since only the first block given finds Given() at 0.
    // Initialize does the same for a block that was loaded.
    if (Given() == 0) Lower(block->mergeState);
    block->questAndMaterialPriority -= 10;
    // The higher count and the loss of the block that was fed belong in one save.
    SaveDataManager::Instance().SaveTogether([&] {
        ++*count;
        other.Vanish(); // into this one
    });
    Tween::Move(*other.object, object->position, 0.15f);
    block->Bounce();
    SoundManager::PlayEffect(SoundId::EFFECT_combitem_fill);
    ShowProgress();
    // After the last block ShowProgress has set the timer, so this returns at once and doesn't
    // bring the list back.
    ShowLeftovers();
    block->InspectorSetBlock();
    return true;
}

void ConditionLockBlockComponent::ShowProgress() {
    int wanted = 0, left = 0;
    for (auto& condition : Conditions()) {
        wanted += condition.wanted;
        // More may have been given than the table asks for now. With 3 given of 2 and 1 of 2, one
        // is left; without the limit the surplus would hide it.
        left += std::max(0, condition.Left());
    }
    // A timer outweighs the counts: once the wait has begun, a table that asks for more doesn't
    // lead back to feeding.
    if (left > 0 && !opening.timer) {
        if (!bar) (bar = &block->UIRoot().MakeBlockUI("BlockUI_ConditionLockProgressBar"))->On();
        // If 3 and 2 are wanted and 4 of them are missing, this is 1 - 4/5, or 0.2.
        return bar->object->GetBelow<ProgressBar>()->SetValue(1 - float(left) / float(wanted));
    }
    block->UIRoot().RemoveBlockUI(bar);
    block->UIRoot().RemoveBlockUI(leftovers);
    if (block->Grid()) ShowEffect("fx_MergeStoryBlock", object->WorldPosition());
    // A timer that was loaded goes on from where it was; otherwise the last block has just been
    // given and the wait starts.
    opening.timer ? opening.Continue() : opening.Begin(Info().unlockTime);
}

void ConditionLockBlockComponent::ShowLeftovers() {
    if (opening.timer || !block->conditionLockState.IsAvailable()) return;
    if (!leftovers) leftovers = &block->UIRoot().MakeBlockUI<UIConditionLockLeftover>("BlockUI_Leftover");
    SceneObject& list = *leftovers->blocks->object;
    // Built from nothing each time, so that the numbers are current and a kind that is complete
    // drops out.
    list.DestroyChildren();
    for (auto& condition : Conditions())
        if (condition.Left() > 0) leftovers->blocks->AddBlocks(condition.blockID, std::to_string(condition.Left()));
    leftovers->Show();
}

void ConditionLockBlockComponent::Open() {
    LetGo();
    ShowEffect("fx_MergeComplete", object->WorldPosition());
    SoundManager::PlayEffect(SoundId::EFFECT_mission_clear);
}

void ConditionLockBlockComponent::OnSelect() {
    auto inspector = BoardScene::inspector.Get();
    if (!inspector || !block->conditionLockState.IsAvailable()) return;
    // With a finished timer neither branch applies, and the inspector gets nothing from here.
    if (opening.IsRunning()) {
        opening.ShowTime(60, "lock_info");
        opening.OfferEnd(70, "time_remove", float(Info().pricePerMinute));
    } else if (!opening.timer) {
        inspector->SetText(60, TextHelper::GetText(Info().lockInspectorTextKey));
        SceneObject& list = Layouts::Create("UIConditionLockInfo");
        // A complete count is coloured: 2 of 3 stays plain, 3 of 3 gets the tag in front.
        for (auto& condition : Conditions())
            list.Get<UIConditionLockInfo>()->AddBlocks(
                condition.blockID, fmt::format("{}{}/{}", condition.Left() > 0 ? "" : "<color=#FFE479>",
                                               *condition.given, condition.wanted));
        inspector->AddButton(70, list);
    }
}

std::optional<double> ConditionLockBlockComponent::GetWaitSeconds() const {
    return block->conditionLockState.IsAvailable() ? opening.GetWaitSeconds() : std::nullopt;
}

void ConditionLockBlockComponent::RemoveWaitSeconds(double seconds) {
    if (GetWaitSeconds()) opening.RemoveWaitSeconds(seconds);
}

std::optional<ComponentSaveData> ConditionLockBlockComponent::OnSave() {
    // The live timer is in opening; the copy in saved is brought up to date only here.
    saved.lockTimer = opening.timer;
    return ComponentSaveData{{{"ConditionLockBlockComponent", ToText(saved)}}};
}

void ConditionLockBlockComponent::OnLoad(const ComponentSaveData& data) {
    saved = data.Read<ConditionLockSaveData>("ConditionLockBlockComponent").value_or(ConditionLockSaveData());
    // This only sets the timer. The wait goes on when Initialize reaches ShowProgress.
    opening.Load(saved.lockTimer, Info().unlockTime);
}

void UIConditionLockInfo::AddBlocks(const std::string& blockID, const std::string& count) {
    auto& block = *Layouts::Create("UIBlock_ConditionLock", object).Get<UIRewardIcon>();
    block.SetBlock(blockID);
    block.SetCountText(count);
}

void UIConditionLockLeftover::Show() {
    if (!IsActive()) On();
    // A second tap begins the two seconds again; the earlier routine would hide the list too soon.
    hiding.Stop();
    hiding = StartRoutine(Hide());
}

Routine UIConditionLockLeftover::Hide() {
    co_await Seconds(2);
    Off();
}
