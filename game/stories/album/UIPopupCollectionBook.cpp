#include "game/stories/album/UIPopupCollectionBook.h"

#include "game/core/VisitSteps.h"
#include "game/economy/GoodsManager.h"
#include "game/stories/CharacterStoryManager.h"
#include "game/stories/album/UIAlbum.h"
#include "game/town/OutGameManager.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupCollectionBook, tabs, album)
REGISTER(UITabParentCollectBook)
REGISTER(UIButtonCharacterStoryCollection, root, newObj, OnClick)

static bool HasPoints(int price) { return GoodsManager::Instance().GetGoods(UserGoodsKind::MasterPoint) >= price; }

static bool HasNewPicture() {
    auto& stories = CharacterStoryManager::Instance();
    return std::ranges::any_of(stories.GetQuestInfos(), [&](auto& quest) {
        return stories.IsQuestCleared(quest.id) && !stories.IsAlbumClicked(quest.AlbumKey());
    });
}

void UIPopupCollectionBook::OpenStoryClearAlbum(const std::string& questID) { StartRoutine(WaitAlbum(questID)); }

Routine UIPopupCollectionBook::WaitAlbum(std::string questID) {
    CloseBan ban(*this);
    co_await album->OpenStoryClearAlbum(std::move(questID));
}

void UIPopupCollectionBook::Destroyed() {
    auto& stories = CharacterStoryManager::Instance();
    for (auto& stamp : stories.GetStampInfos()) stories.ClearNewStamp(stamp.id);
    UIPopupBase::Destroyed();
}

Routine UITabParentCollectBook::Watch() {
    for (;; co_await Seconds(0.25)) RefreshNoti();
}

void UITabParentCollectBook::RefreshNoti() {
    if (!GetTabButton(0)) return; // they aren't known yet
    auto& stories = CharacterStoryManager::Instance();
    const int cheapest = std::min(stories.GetSummonStampPoint(), stories.GetSummonItemPoint());
    GetTabButton(UIPopupCollectionBook::Stamps)->SetNoti(stories.HasNewStamp() || HasPoints(cheapest));
    GetTabButton(UIPopupCollectionBook::Album)->SetNoti(HasNewPicture());
}

Routine UIButtonCharacterStoryCollection::Watch() {
    co_await NextFrame(); // a new scene has yet to load its modules
    auto& stories = CharacterStoryManager::Instance();
    for (;; co_await Seconds(0.5)) {
        root->SetActive(QuestManager::Instance().IsQuestCleared(CharacterStoryManager::albumButtonQuestID));
        newObj->SetActive(stories.HasNewStamp() || HasPoints(stories.GetSummonItemPoint()) || HasNewPicture());
    }
}

// What has just been won is glued in first.
VISIT_STEP(StoryAlbum) {
    const std::string questID = std::exchange(*OutGameManager::justClearedCharacterStoryQuestID, "");
    if (questID.empty()) co_return;
    co_await WaitForPopupClose(UIManager::Instance()->OpenPopup<UIPopupCollectionBook>([&](auto& book) {
        book.SetTabIndex(UIPopupCollectionBook::Album);
        book.OpenStoryClearAlbum(questID);
    }));
}

void UIButtonCharacterStoryCollection::OnClick() {
    UIManager::Instance()->OpenPopup<UIPopupCollectionBook>({}, SoundId::NONE);
}
