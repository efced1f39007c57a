/*
 * Shows the neighbour on the board with the count of his fulfilled missions, and lets him speak
 * when one is done. Started picks the quest once; without one the object is hidden and Praise does
 * nothing.
 */
#include "game/town/quests/UIQuestItem_InGame.h"

#include "engine/animation/Tween.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"
#include "game/town/OutGameManager.h"
#include "game/town/quests/QuestManager.h"

REGISTER(UIQuestItem_InGame, figure, sign, count, bubble, says, GoHome)

void UIQuestItem_InGame::Started() {
    auto& quests = QuestManager::Instance();
    // The quest counts only while QuestManager itself is the current giver.
    quest = &MissionGiver::Current() == &quests ? quests.GetCurrentQuest() : nullptr;
    object->SetActive(quest);
    if (!quest) return;
    figure->SetFigure(quest->characterID);
    figure->Play("hold", Skeleton::Loop);
    ShowCount();
}

bool UIQuestItem_InGame::IsDone() const { return quest && QuestManager::Instance().IsQuestClearReady(*quest); }

void UIQuestItem_InGame::Praise(const MissionInfo& mission) {
    if (!quest) return;
    says->text = TextHelper::GetText(mission.TitleKey());
    // Otherwise the earlier Say would hide the new bubble when its 1.6 seconds are over.
    saying.Stop(); // or the last one would take this bubble away
    saying = StartRoutine(Say());
    ShowCount();
    if (IsDone()) SoundManager::PlayEffect(SoundId::EFFECT_quest_clear);
}

Routine UIQuestItem_InGame::Say() {
    bubble->SetActive(true);
    bubble->scale = {};
    Tween::Scale(*bubble, 1, 0.25f).With(Ease::OutBack);
    co_await Seconds(1.6);
    bubble->SetActive(false);
}

void UIQuestItem_InGame::ShowCount() {
    count->text = fmt::format("<size=70%>{}</size><br>{}/{}", TextHelper::GetText("questinfo_popup_title"),
                              QuestManager::Instance().GetClearedMissionCount(*quest), quest->missionInfos.size());
    // False and true choose the first and second look of the sign.
    sign->SetActive(IsDone());
    if (IsDone()) figure->Play(quest->spineAnimationName, Skeleton::Loop);
}

// There the player hands the quest in.
void UIQuestItem_InGame::GoHome() {
    // ShowWishes in StoryVisit reads this and, past the first lessons, presses the finish button
    // for a quest that is ready.
    OutGameManager::isQuestPopupOpen = true;
    GameManager::GetManager()->GoOutGame();
}
