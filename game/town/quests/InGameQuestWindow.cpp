#include "game/town/quests/InGameQuestWindow.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "game/board/InGameGrid.h"
#include "game/core/GameManager.h"
#include "game/core/SceneManager.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"
#include "game/town/OutGameManager.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/MagicLayout.h"
#include "game/ui/ScrollHelpers.h"

REGISTER(InGameQuestWindow, neighbour, figure, sign, count, bubble, says, bird, GoHome)

MODULE_BY(InGameQuestWindow, scene) { scene.RegisterObject(scene.object->Parent()->GetBelow<InGameQuestWindow>(true)); }

void InGameQuestWindow::Initialization() {
    quest = QuestManager::Instance().GetCurrentQuest();
    neighbour->SetActive(quest);
    if (!quest) return;
    figure->SetFigure(quest->characterID);
    figure->Play("hold", Skeleton::Loop);
    for (auto& mission : quest->missionInfos) {
        if (QuestManager::Instance().IsMissionCleared(mission.missionID)) continue;
        SceneObject& note = Layouts::Create("UIMissionItem_InGame", object);
        auto item = note.Get<UIMissionItem>();
        item->Show(mission);
        item->clearEvent.Add(this, &InGameQuestWindow::OnClear);
        note.SetActive(false);
    }
    ShowCount();
    InGameGrid::Instance()->GetGridMap().blocksChanged.Add(this, [this](auto&) { haveBlocksChanged = true; });
    StartRoutine(HangOut());
}

SceneObject* InGameQuestWindow::WaitsForTap() const {
    if (!quest) return nullptr;
    auto items = object->AllBelow<UIMissionItem>(); // those that are ready hang first
    auto ready = std::ranges::find_if(items, &UIMissionItem::IsClearReady);
    if (ready != items.end()) return (*ready)->object;
    return QuestManager::Instance().IsQuestClearReady(*quest) ? neighbour.Get() : nullptr;
}

// One note after the other.
Routine InGameQuestWindow::HangOut() {
    co_await Until([] { return !SceneManager::Instance()->IsSceneLoading(); });
    for (auto item : object->AllBelow<UIMissionItem>(true)) {
        item->object->SetActive(true);
        bird->Play();
        co_await Seconds(0.06);
    }
}

void InGameQuestWindow::LateUpdate() {
    if (std::exchange(haveBlocksChanged, false)) Refresh();
}

void InGameQuestWindow::Refresh() {
    auto items = object->AllBelow<UIMissionItem>(true);
    std::erase_if(items, [](auto item) { return item->State() == WishState::Cleared; }); // on its way out
    int first = object->ChildCount();
    for (auto item : items) {
        const bool wasReady = item->IsClearReady();
        item->Refresh();
        first = std::min(first, item->object->SiblingIndex());
        if (!item->IsClearReady() || wasReady) continue;
        SoundManager::PlayEffect(SoundId::EFFECT_mission_clear);
        object->GetAbove<MagicScrollView>()->MovementScroll({}, 0.5f); // it comes to the front
    }
    std::ranges::stable_sort(items, std::greater(), &UIMissionItem::IsClearReady);
    for (auto item : items) {
        if (item->object->SiblingIndex() != first) object->Get<MagicLayout>()->Glide();
        item->object->SetSiblingIndex(first++);
    }
}

void InGameQuestWindow::OnClear(UIMissionItem& item) {
    says->text = TextHelper::GetText(item.Mission().TitleKey());
    saying.Stop(); // or the last one would take this bubble away
    saying = StartRoutine(Say());
    StartRoutine(TakeDown(&item));
    ShowCount();
    bird->Play();
    if (QuestManager::Instance().IsQuestClearReady(*quest)) SoundManager::PlayEffect(SoundId::EFFECT_quest_clear);
}

// The neighbour says what has been done.
Routine InGameQuestWindow::Say() {
    bubble->SetActive(true);
    bubble->scale = {};
    Tween::Scale(*bubble, 1, 0.25f).With(Ease::OutBack);
    co_await Seconds(1.6);
    bubble->SetActive(false);
}

Routine InGameQuestWindow::TakeDown(Ref<UIMissionItem> item) {
    co_await Tween::Scale(*item->object, 0, 0.2f);
    co_await Until([this] { return !bubble->Active(); }); // it is where the next note would hang
    object->Get<MagicLayout>()->Glide();
    item->object->Destroy();
}

void InGameQuestWindow::ShowCount() {
    auto& quests = QuestManager::Instance();
    const bool isDone = quests.IsQuestClearReady(*quest);
    count->text = fmt::format("<size=70%>{}</size><br>{}/{}", TextHelper::GetText("questinfo_popup_title"),
                              quests.GetClearedMissionCount(*quest), quest->missionInfos.size());
    sign->SetActive(isDone);
    if (isDone) figure->Play(quest->spineAnimationName, Skeleton::Loop);
}

// There the player hands the quest in.
void InGameQuestWindow::GoHome() {
    OutGameManager::isQuestPopupOpen = true;
    GameManager::GetManager()->GoOutGame();
}
