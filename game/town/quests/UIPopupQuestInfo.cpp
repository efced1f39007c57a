/*
 * Lists the missions of the current quest, lets the player hand over blocks for each, and finishes
 * the quest when all are cleared. Initialization makes a UIMissionItem for each mission; its
 * clearEvent comes back to OnClear, which brings the other rows and the progress up to date.
 * Finish passes the earned rewards on to OutGameManager.
 */
#include "game/town/quests/UIPopupQuestInfo.h"

#include "engine/scene/Layout.h"
#include "engine/ui/Button.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"
#include "game/town/OutGameManager.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/MagicLayout.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupQuestInfo, figure, questTitle, questInfo, missions, prizes, progress, progressText, finishButton,
         questView, allClearView, Finish, Merge)

void UIPopupQuestInfo::Initialization() {
    counters.emplace();
    quest = QuestManager::Instance().GetCurrentQuest();
    questView->SetActive(quest);
    allClearView->SetActive(!quest);
    if (!quest) return;
    figure->SetFigure(quest->characterID);
    figure->Play("idle", Skeleton::Loop);
    questTitle->text = TextHelper::GetText(quest->TitleKey());
    questInfo->text = TextHelper::GetText(quest->InfoKey());
    prizes->Show(quest->jsonRewards);
    for (auto& mission : quest->missionInfos) {
        auto item = Layouts::Create("UIMissionItem_OutGame", missions).Get<UIMissionItem>();
        item->Show(mission, QuestManager::Instance());
        item->clearEvent.Add(this, &UIPopupQuestInfo::OnClear);
    }
    // Cleared rows start at the end, where OnClear would have put them.
    for (auto item : missions->AllBelow<UIMissionItem>())
        if (item->State() == WishState::Cleared) item->object->SetLastSibling();
    ShowProgress();
    progress->ForceValue(progress->Value());
}

// The row slides to the end, where it gets its stamp. What it took may be missing elsewhere now.
void UIPopupQuestInfo::OnClear(UIMissionItem& item) {
    // Before the row changes its place, so that the layout slides it there.
    missions->Get<MagicLayout>()->Glide();
    item.object->SetLastSibling();
    item.object->GetBelow<AnimationPlayer>()->Play();
    SoundManager::PlayEffect(SoundId::EFFECT_mission_clear);
    for (auto other : missions->AllBelow<UIMissionItem>()) other->Refresh();
    ShowProgress();
}

void UIPopupQuestInfo::ShowProgress() {
    const int cleared = QuestManager::Instance().GetClearedMissionCount(*quest);
    const int count = int(quest->missionInfos.size());
    progressText->text = fmt::format("{}/{}", cleared, count);
    progress->SetValue(float(cleared) / float(count));
    // The button is there once the counts are equal, 3 of 3 for instance.
    finishButton->SetActive(cleared == count);
}

Routine UIPopupQuestInfo::PressFinish() {
    co_await Seconds(0.5);
    auto button = finishButton->Get<Button>();
    Pointer finger;
    button->PointerDown(finger);
    co_await Seconds(0.1);
    // The player may have closed the popup or pressed the button himself in the meantime. The
    // click takes the button's own way to Finish.
    if (!IsClosing()) button->PointerClick(finger);
}

// Not for a second tap on "Done!", under which this row has moved up.
void UIPopupQuestInfo::Merge() {
    if (!missions->Get<MagicLayout>()->IsMovement()) GameManager::GetManager<OutGameManager>()->GoInGame();
}

void UIPopupQuestInfo::Finish() {
    // ClearQuest decides whether the quest still counts; without rewards from it there is nothing
    // to celebrate.
    const Earned won = QuestManager::Instance().ClearQuest(quest->questID);
    if (!won) return Close(); // it is over by now
    UIManager::Instance()->ClosePopupAll();
    GameManager::GetManager<OutGameManager>()->QuestClear(*quest, won);
}
