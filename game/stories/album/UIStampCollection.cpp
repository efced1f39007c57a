/*
 * Fills the page of stamps from what the story manager knows. Created says how a row is filled and
 * which changes matter, and Started sets the number of rows, each of which collects the stamps of
 * its chapter and lets their items draw themselves. Later a new stamp refills the rows, while a
 * change of the points touches just their label and the hint beside it.
 */
#include "game/stories/album/UIStampCollection.h"

#include "engine/scene/Layout.h"
#include "game/core/TextHelper.h"
#include "game/economy/GoodsManager.h"
#include "game/stories/CharacterStoryManager.h"
#include "game/stories/album/UIPopupMasterPointSummon.h"
#include "game/ui/UIManager.h"

REGISTER(UIStampCollection, chapters, masterPointText, noti, OnClickMasterPoint)
REGISTER(UIStampCollectionChapter, stamps, face, titleText, countText)
REGISTER(UIStampCollectionItem, paper, stampImages, owned, lacking, complete, count, noti, countText)

void UIStampCollection::Created() {
    chapters->fill = [](SceneObject& row, int index) {
        auto& chapter = CharacterStoryManager::Instance().GetChapters()[size_t(index)];
        row.Get<UIStampCollectionChapter>()->Init(chapter);
    };
    GoodsManager::Instance().AddChangeListener(UserGoodsKind::MasterPoint, this,
                                               [this](int, int now) { ShowPoints(now); });
    CharacterStoryManager::Instance().onStampAdd.Add(this, [this](auto&) { chapters->Refill(); });
}

void UIStampCollection::Started() {
    // One row for each chapter keeps the index that the fill function gets within the list of
    // chapters.
    chapters->SetCount(int(CharacterStoryManager::Instance().GetChapters().size()));
    // The listener hears of changes, so the first number has to be fetched.
    ShowPoints(GoodsManager::Instance().GetGoods(UserGoodsKind::MasterPoint));
}

void UIStampCollection::ShowPoints(int count) {
    auto& stories = CharacterStoryManager::Instance();
    masterPointText->text = std::to_string(count);
    // The cheaper draw decides: with prices of 30 and 50 the hint appears at 30 points.
    noti->SetActive(count >= std::min(stories.GetSummonStampPoint(), stories.GetSummonItemPoint()));
}

void UIStampCollection::OnClickMasterPoint() { UIManager::Instance()->OpenPopup<UIPopupMasterPointSummon>(); }

void UIStampCollectionChapter::Init(const CharacterStoryChapterInfo& chapter) {
    std::vector<const CharacterStoryStampInfo*> wanted; // as often as the stories ask for them
    // An id that the manager doesn't know is left out, of the row as well as of its total.
    for (auto quest : chapter.GetQuests())
        for (auto& id : quest->conditionStampIDsJson)
            if (auto stamp = CharacterStoryManager::Instance().GetStampInfo(id)) wanted.push_back(stamp);
    face->SetFigure(chapter.FigureName());
    titleText->text = TextHelper::GetText(chapter.TitleKey());
    // Counts each request, not each stamp: if A, A and B are wanted and A is complete, it says
    // 2/3.
    countText->text =
        fmt::format("{}/{}", std::ranges::count_if(wanted, &CharacterStoryStampInfo::IsComplete), wanted.size());
    stamps->SetActiveCount(int(wanted.size()));
    for (size_t i = 0; i < wanted.size(); ++i) stamps->GetItem(int(i))->Get<UIStampCollectionItem>()->Init(*wanted[i]);
}

// Each story has paper of its own.
static std::string PaperOf(const CharacterStoryStampInfo& stamp) {
    // The first quest that asks for the stamp decides, so a stamp wanted in two chapters has the
    // same paper in both rows.
    for (auto& quest : CharacterStoryManager::Instance().GetQuestInfos())
        if (std::ranges::count(quest.conditionStampIDsJson, stamp.id)) return "Paper/" + quest.chapterID;
    return "Paper/OLIVE";
}

void UIStampCollectionItem::Init(const CharacterStoryStampInfo& stamp) {
    Styles::Apply(*paper, PaperOf(stamp));
    for (auto& image : stampImages) image->SetPicture("stamp_" + stamp.id);
    // Pieces beyond the maximum don't count here, or the text could say 7/5 and the filled part
    // would grow too wide.
    const int has = std::min(stamp.GetOwnedCount(), stamp.maxCount);
    const bool isComplete = stamp.IsComplete();
    complete->SetActive(isComplete);
    lacking->SetActive(!isComplete);
    count->SetActive(!isComplete);
    countText->text = fmt::format("{}/{}", has, stamp.maxCount);
    owned->SetActive(has > 0);
    constexpr float shadow = 14;
    // The width follows the share: with 2 of 5 pieces an item 100 wide shows 40 of it. A complete
    // one gets 14 more, which makes 114.
    owned->size.x = object->RectSize().x * float(has) / float(stamp.maxCount) + (isComplete ? shadow : 0);
    noti->SetActive(CharacterStoryManager::Instance().IsNewStamp(stamp.id));
}
