/*
 * Opens the collection book at the right picture and tells the player, by marks on tabs and
 * button, that something waits in it. NewPicture is the test they share: a cleared quest whose
 * picture hasn't been clicked yet. The visit step uses it too and opens the book by itself, and as
 * the album marks the picture at once, the next search passes over it.
 */
#include "game/stories/album/UIPopupCollectionBook.h"

#include "game/core/SaveDataManager.h"
#include "game/core/VisitSteps.h"
#include "game/economy/GoodsManager.h"
#include "game/platform/SoundId.h"
#include "game/stories/CharacterStoryManager.h"
#include "game/stories/album/UIAlbum.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupCollectionBook, tabs, album)
REGISTER(UITabParentCollectBook)
REGISTER(UIButtonCharacterStoryCollection, root, newObj, OnClick)

static bool HasPoints(int price) { return GoodsManager::Instance().GetGoods(UserGoodsKind::MasterPoint) >= price; }

// One that the player hasn't had in his hand yet, or none.
static const CharacterStoryQuestInfo* NewPicture() {
    auto& stories = CharacterStoryManager::Instance();
    for (auto& quest : stories.GetQuestInfos())
        if (stories.IsQuestCleared(quest.id) && !stories.IsAlbumClicked(quest.AlbumKey())) return &quest;
    return nullptr;
}

void UIPopupCollectionBook::OpenAlbumAt(const CharacterStoryQuestInfo& quest) {
    // The tab comes first, as TurnTo allows the pages just one frame to stand there.
    SetTabIndex(Album);
    StartRoutine(album->TurnTo(quest));
}

void UIPopupCollectionBook::OpenStoryClearAlbum(const CharacterStoryQuestInfo& quest) {
    SetTabIndex(Album);
    StartRoutine(WaitAlbum(quest));
}

Routine UIPopupCollectionBook::WaitAlbum(const CharacterStoryQuestInfo& quest) {
    // Holds until the progress is saved, so the book can't be closed between the gluing and the
    // saving.
    CloseBan ban(*this);
    co_await album->OpenStoryClearAlbum(quest);
    SaveDataManager::Instance().SaveAll(); // or he might see that again
}

void UIPopupCollectionBook::Destroyed() {
    // Stamps stop being new only when the book goes, so their marks last as long as it is open.
    CharacterStoryManager::Instance().ClearNewStamps();
    UIPopupBase::Destroyed();
}

Routine UITabParentCollectBook::Watch() {
    // The wait stands in the loop's last part, so the first refresh comes without delay.
    for (;; co_await Seconds(0.25)) RefreshNoti();
}

void UITabParentCollectBook::RefreshNoti() {
    if (!GetTabButton(0)) return; // they aren't known yet
    auto& stories = CharacterStoryManager::Instance();
    // Enough for either is enough for the mark: with prices of 30 and 50, 30 points light it.
    const int cheapest = std::min(stories.GetSummonStampPoint(), stories.GetSummonItemPoint());
    GetTabButton(UIPopupCollectionBook::Stamps)->SetNoti(stories.HasNewStamp() || HasPoints(cheapest));
    GetTabButton(UIPopupCollectionBook::Album)->SetNoti(NewPicture());
}

void UIButtonCharacterStoryCollection::Refresh() {
    auto& stories = CharacterStoryManager::Instance();
    root->SetActive(QuestManager::Instance().IsQuestCleared(CharacterStoryManager::albumButtonQuestID));
    newObj->SetActive(stories.HasNewStamp() || HasPoints(stories.GetSummonItemPoint()) || NewPicture());
}

// What has been won is glued in first, also if the game ended before he came here.
VISIT_STEP(StoryAlbum) {
    // One picture for each run of this step, the first in quest order; further ones stay new.
    auto quest = NewPicture();
    if (!quest) co_return;
    co_await WaitForPopupClose(
        UIManager::Instance()->OpenPopup<UIPopupCollectionBook>([&](auto& book) { book.OpenStoryClearAlbum(*quest); }));
}

void UIButtonCharacterStoryCollection::OnClick() {
    UIManager::Instance()->OpenPopup<UIPopupCollectionBook>({}, SoundId::NONE);
}
