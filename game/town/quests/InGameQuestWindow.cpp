/*
 * Keeps the row of notes in step with the open missions of the current giver. Events merely set
 * hasChanged, and LateUpdate turns that into one Refresh per frame at most. Refresh updates and
 * sorts the notes, then HangOutMissing creates hidden ones for new missions, which HangOut shows
 * in turn. A note that is done leaves through TakeDown, which sets hasChanged again.
 */
#include "game/town/quests/InGameQuestWindow.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/InGameGrid.h"
#include "game/core/GameManager.h"
#include "game/core/SceneManager.h"
#include "game/platform/SoundManager.h"
#include "game/ui/MagicLayout.h"
#include "game/ui/ScrollHelpers.h"

REGISTER(InGameQuestWindow, neighbour, bird, behind)

MODULE_BY(InGameQuestWindow, scene) { scene.RegisterObject(scene.object->Parent()->GetBelow<InGameQuestWindow>(true)); }

void InGameQuestWindow::Initialization() {
    // HangOutMissing reads the giver, so it is set before.
    giver = &MissionGiver::Current();
    HangOutMissing();
    InGameGrid::Instance()->GetGridMap().blocksChanged.Add(this, [this](auto&) { hasChanged = true; });
    WantedBlocks::changed.Add(this, [this] { hasChanged = true; });
}

void InGameQuestWindow::HangOutMissing() {
    const auto items = object->AllBelow<UIMissionItem>(true);
    for (auto mission : giver->GetOpenMissions()) {
        // Notes are matched by the mission's address, so a giver must hand out the same object for
        // as long as the mission is open. A note on its way out still counts, which holds back a
        // second one until TakeDown has finished.
        if (std::ranges::count(items, mission, [](auto item) { return &item->Mission(); })) continue;
        SceneObject& note = Layouts::Create("UIMissionItem_InGame", object);
        note.SetSiblingIndex(behind->SiblingIndex());
        auto item = note.Get<UIMissionItem>();
        item->Show(*mission, *giver);
        item->clearEvent.Add(this, &InGameQuestWindow::OnClear);
        note.SetActive(false);
    }
    StartRoutine(HangOut());
}

SceneObject* InGameQuestWindow::WaitsForTap() const {
    auto items = object->AllBelow<UIMissionItem>(); // those that are ready hang first
    auto ready = std::ranges::find_if(items, &UIMissionItem::IsClearReady);
    if (ready != items.end()) return (*ready)->object;
    return neighbour->IsDone() ? neighbour->object : nullptr;
}

// The neighbour, or the guest who has his place.
SceneObject& InGameQuestWindow::Taker() const {
    for (SceneObject* first : object->Children())
        if (first->Active()) return *first;
    return *neighbour->object;
}

// One note after the other.
Routine InGameQuestWindow::HangOut() {
    co_await Until([] { return !SceneManager::Instance()->IsSceneLoading(); });
    for (;; co_await Seconds(0.06)) {
        // Fetched anew after each pause, since notes may have been sorted or destroyed meanwhile.
        // So several of these routines can run side by side without showing a note twice.
        const auto items = object->AllBelow<UIMissionItem>(true);
        const auto next = std::ranges::find_if(items, [](auto item) { return !item->object->Active(); });
        if (next == items.end()) co_return;
        (*next)->object->SetActive(true);
        bird->Play();
    }
}

void InGameQuestWindow::LateUpdate() {
    // The flag falls before the work, so a change raised during Refresh is kept for the next
    // frame.
    if (std::exchange(hasChanged, false)) Refresh();
}

void InGameQuestWindow::Refresh() {
    giver = &MissionGiver::Current();
    auto items = object->AllBelow<UIMissionItem>(true);
    int first = object->ChildCount();
    for (auto item : items) {
        first = std::min(first, item->object->SiblingIndex());
        // Its TakeDown is running already, and going on would start another for the same note.
        if (item->State() == WishState::Cleared) continue; // on its way out
        // Sound and scrolling belong to the turn from not ready to ready, so the old state is read
        // before the refresh.
        const bool wasReady = item->IsClearReady();
        item->Refresh();
        if (item->State() == WishState::Cleared) StartRoutine(TakeDown(item)); // the giver has others now
        if (!item->IsClearReady() || wasReady) continue;
        SoundManager::PlayEffect(SoundId::EFFECT_mission_clear);
        object->GetAbove<MagicScrollView>()->MovementScroll({}, 0.5f); // it comes to the front
    }
    // What has been taken goes beside the neighbour, whose praise covers that place.
    std::ranges::stable_sort(items, std::greater(), [](auto item) {
        // The highest comes first and equals keep their order: open, ready, cleared from index 1
        // on become cleared 1, ready 2, open 3.
        return item->State() == WishState::Cleared ? 2 : int(item->IsClearReady());
    });
    for (auto item : items) {
        if (item->object->SiblingIndex() != first) object->Get<MagicLayout>()->Glide();
        item->object->SetSiblingIndex(first++);
    }
    HangOutMissing();
}

void InGameQuestWindow::OnClear(UIMissionItem& item) {
    neighbour->Praise(item.Mission());
    bird->Play();
    StartRoutine(TakeDown(&item));
}

Routine InGameQuestWindow::TakeDown(Ref<UIMissionItem> item) {
    co_await Tween::Scale(*item->object, 0, 0.2f);
    co_await Until([this] { return !neighbour->IsSpeaking(); }); // the bubble is where the next note would hang
    object->Get<MagicLayout>()->Glide();
    item->object->DestroyNow();
    hasChanged = true; // the same wish may have come again
}
