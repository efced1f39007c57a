/*
 * Runs the letter above a story's board: it counts the blocks that the current mission asks for,
 * exchanges them for the reward, and ends the quest when no mission is left. Show comes first, as
 * it sets the quest and listens to the board. Changes there only set a flag, which LateUpdate
 * turns into one Refresh of the page. A cleared page raises clearEvent, which starts TurnPage, and
 * after the last mission that asks whether to go on to Finish.
 */
#include "game/stories/UICharacterStoryQuest.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "game/blocks/components/GoodsBlockComponent.h"
#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/BlockCountHelper.h"
#include "game/board/InGameGrid.h"
#include "game/core/AppEventName.h"
#include "game/core/TextHelper.h"
#include "game/economy/Earn.h"
#include "game/economy/RewardBlockBox.h"
#include "game/platform/SoundManager.h"
#include "game/stories/CharacterStoryManager.h"
#include "game/stories/InGameManagerCharacterStory.h"
#include "game/stories/UIPopupCharacterStoryCompleteReward.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"

REGISTER(UICharacterStoryMissionTarget, block, countText)
REGISTER(UICharacterStoryMission, title, targets, looks, OnClick)
REGISTER(UICharacterStoryQuest, figure, page, picture, colours, countText, ending, OnClickPicture, OnClickEnding)

static CharacterStoryManager& Stories() { return CharacterStoryManager::Instance(); }

static const CharacterStoryMissionInfo* CurrentMission() {
    auto quest = Stories().GetReceivedQuest();
    return quest ? quest->GetCurrentMission() : nullptr;
}

// The variable is there for its initialiser, which registers the wishes at start-up. A target is
// listed once for each block it needs: two of A and one of B give A, A, B. Other games, or a story
// without a mission, add nothing.
static const bool connected = WantedBlocks::wishes.Add([](auto& game) {
    std::vector<std::string> wanted;
    if (auto mission = game == "CharacterStory" ? CurrentMission() : nullptr)
        for (auto& target : mission->targetInfosJson) wanted.insert(wanted.end(), target.count, target.targetBlockID);
    return wanted;
});

void UICharacterStoryMissionTarget::Show(const CharacterStoryMissionTarget& its) {
    target = &its;
    block->SetBlock(target->targetBlockID);
    Refresh();
}

bool UICharacterStoryMissionTarget::Refresh() {
    // Capped at what is asked, so five blocks for a target of three read 3/3, and equality is
    // enough to tell that it is met.
    const int there = std::min(BlockCountHelper::CountUsableBlocks(target->targetBlockID), target->count);
    countText->text = fmt::format("{}/{}", there, target->count);
    const bool isEnough = there == target->count;
    block->SetState(isEnough ? WishState::Ready : WishState::LastMissing);
    return isEnough;
}

void UICharacterStoryMission::Show(const CharacterStoryMissionInfo* its) {
    mission = its;
    // Reset before anything else, so that Refresh below sees a change if the blocks are already
    // there, and so that a hidden page is never taken for a ready one.
    isReady = false;
    object->SetActive(mission);
    if (!mission) return;
    title->text = TextHelper::GetText(mission->TitleKey());
    // They have to go at once, because Refresh walks the rows again at the end of this method and
    // must find only the new ones.
    for (auto old : targets->AllBelow<UICharacterStoryMissionTarget>(true)) old->object->DestroyNow();
    for (auto& target : mission->targetInfosJson)
        Layouts::Create("stories/Wanted", targets).Get<UICharacterStoryMissionTarget>()->Show(target);
    for (auto row : object->AllBelow<UIRewardRow>(true)) row->Show(mission->rewardsJson);
    looks->SetActive(0);
    Refresh();
}

void UICharacterStoryMission::Refresh() {
    if (!mission) return;
    bool isAllThere = true;
    // The &= doesn't stop at the first row that lacks something, so each row still updates its
    // count.
    for (auto target : targets->AllBelow<UICharacterStoryMissionTarget>()) isAllThere &= target->Refresh();
    // Only a change goes on from here; otherwise the sound would play again with each move on the
    // board.
    if (std::exchange(isReady, isAllThere) == isAllThere) return;
    looks->SetActive(isReady);
    if (isReady) SoundManager::PlayEffect(SoundId::EFFECT_mission_clear);
}

// The blocks go, and what they bring comes, in one save.
void UICharacterStoryMission::OnClick() {
    // A tap on a page whose mission is no longer the current one brings nothing.
    if (!mission || CurrentMission() != mission) return;
    const Earned won = Earn(mission->rewardsJson, EarnPlacement::MISSION, [this] {
        std::vector<std::pair<std::string, int>> blocks;
        for (auto& target : mission->targetInfosJson) blocks.emplace_back(target.targetBlockID, target.count);
        // The order matters: the mission is cleared only after the blocks could be taken.
        return BlockCountHelper::TryConsumeBlocks(blocks) && Stories().ClearMission(mission->id);
    });
    if (!won) return;
    SoundManager::PlayEffect(SoundId::EFFECT_exp_get);
    won.Fly(object->GetBelow<UIRewardRow>()->Views());
    // Comes last, since turning the page replaces the rows from which the rewards have just flown.
    clearEvent(*mission);
}

void UICharacterStoryQuest::Show(const CharacterStoryQuestInfo& its) {
    quest = &its;
    figure->SetFigure(Stories().GetChapterInfo(quest->chapterID)->FigureName());
    figure->Play("idle", Skeleton::Loop);
    picture->SetPicture(quest->PictureName());
    page->Show(quest->GetCurrentMission());
    page->clearEvent.Add(this, &UICharacterStoryQuest::OnClear);
    InGameGrid::Instance()->GetGridMap().blocksChanged.Add(this, [this](auto&) { hasChanged = true; });
    ShowProgress();
}

void UICharacterStoryQuest::LateUpdate() {
    if (std::exchange(hasChanged, false)) page->Refresh();
}

SceneObject* UICharacterStoryQuest::WaitsForTap() const {
    // Nothing waits while a page turns or the story ends. Otherwise it is the page if it is ready,
    // nothing while its mission still lacks blocks, and the ending once there is no mission.
    if (!quest || !turning.Done() || !finishing.Done()) return nullptr;
    return page->IsReady() ? page->object : quest->GetCurrentMission() ? nullptr : ending.Get();
}

void UICharacterStoryQuest::ShowProgress() {
    const int done = quest->GetCurrentMissionIndex(), all = quest->GetMissionCount();
    countText->text = fmt::format("{}/{}", done, all);
    // With one of four missions done, grey is 0.75 and alpha 0.55; with all four they are 0 and 1.
    // A quest needs at least one mission, as their number is the divisor.
    colours->grey = 1 - float(done) / float(all);
    colours->alpha = 0.4f + 0.6f * float(done) / float(all);
    ending->SetActive(done == all);
}

void UICharacterStoryQuest::OnClear(const CharacterStoryMissionInfo& mission) {
    WantedBlocks::changed();
    turning = StartRoutine(TurnPage(mission));
}

Routine UICharacterStoryQuest::TurnPage(const CharacterStoryMissionInfo& cleared) {
    // Holds until the routine ends, so he can't tap through the turning page or the dialog.
    InputBan ban;
    co_await Tween::To(*page->object, page->object->scale.y, 0, 0.2f);
    // Changed while the page is folded to nothing, so the exchange isn't seen. After the last
    // mission this hides it.
    page->Show(quest->GetCurrentMission());
    ShowProgress();
    co_await Tween::To(*page->object, page->object->scale.y, 1, 0.2f);
    co_await UIDialog::Play(cleared.clearDialogID);
    if (!quest->GetCurrentMission()) OnClickPicture();
}

void UICharacterStoryQuest::OnClickPicture() {
    if (!quest || quest->GetCurrentMission() || !finishing.Done()) return;
    Question question(TextHelper::GetText("quest_clear_msg"));
    question.title = quest->TitleKey();
    question.picture = quest->PictureName();
    UIManager::Instance()->Ask(question, {this, [this] { OnClickEnding(); }});
}

void UICharacterStoryQuest::OnClickEnding() {
    // The question and the ending's own button both lead here, and a second tap must not start
    // Finish twice.
    if (finishing.Done()) finishing = StartRoutine(Finish());
}

// From the first line on all of it is the player's, and the picture is in his album. Coins and the like that still lie
// there he gets as if he had tapped them, and what he has bought and not needed waits in the town.
Routine UICharacterStoryQuest::Finish() {
    const Earned won = Earn(quest->rewardsJson, EarnPlacement::QUEST, [this] {
        // If the quest can't be cleared, the goods stay on the board and the box keeps its blocks.
        if (!Stories().ClearQuest(quest->id)) return false;
        for (auto goods : InGameGrid::Instance()->object->AllBelow<GoodsBlockComponent>()) goods->Collect();
        RewardBlockBox::GetInstance("CharacterStory").MoveTo(RewardBlockBox::GetInstance("Main"));
        return true;
    });
    if (!won) co_return;
    InputBan ban;
    co_await UIDialog::Play(quest->clearDialogID);
    auto show = [&](auto& popup) { popup.Show(*quest, won); };
    co_await WaitForPopupClose(
        UIManager::Instance()->OpenPopup<UIPopupCharacterStoryCompleteReward>(show, SoundId::EFFECT_reward));
    // Sets the flag by which the town opens the list again.
    GameManager::GetManager<InGameManagerCharacterStory>()->LeaveForList();
}
