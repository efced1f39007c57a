/*
 * Brings the stories into the town: the HUD button that opens their list, a letter over one
 * neighbour whose story can begin, and the steps and lessons of a visit. Button, letter and the
 * CharacterStoryPopup step all open UIPopupCharacterStory. Progress is read from
 * CharacterStoryManager whenever it is needed, so nothing of it is kept here. The story's scene
 * sets isListAsked, and the step here uses it up.
 */
#include "game/stories/StoriesInTown.h"

#include "game/core/AppEventName.h"
#include "game/core/Features.h"
#include "game/core/VisitSteps.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/stories/CharacterStoryManager.h"
#include "game/stories/InGameManagerCharacterStory.h"
#include "game/stories/UIPopupCharacterStory.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/quests/QuestManager.h"
#include "game/tutorial/TutorialManager.h"
#include "game/tutorial/VisitLessons.h"
#include "game/ui/OutGameObjectUIRoot.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"

REGISTER(UIButtonCharacterStoryStart, newIcon, teller)
REGISTER(UICharacterStoryMark, OnClick)

static CharacterStoryManager& Stories() { return CharacterStoryManager::Instance(); }
static SceneObject* FindInHud(const char* name) { return UIManager::Instance()->GetSafeArea()->FindActive(name); }

void UIButtonCharacterStoryStart::Created() {
    // Both events only mark the layout dirty: a cleared quest can decide whether the button is
    // there at all, not just how it looks.
    auto refresh = [](auto&) { UILayoutControl::SetDirtyLayout(); };
    QuestManager::Instance().onQuestClear.Add(this, refresh);
    Stories().onStampAdd.Add(this, refresh);
}

bool UIButtonCharacterStoryStart::IsVisible() {
    return Features::isQuestCleared(CharacterStoryManager::storyButtonQuestID);
}

void UIButtonCharacterStoryStart::AfterVisible() {
    newIcon->SetActive(Stories().HasNewQuest());
    auto quest = Stories().GetReceivedQuest();
    // The chapter is looked up through the received quest, so without one the figure is hidden and
    // left as it was.
    teller->object->SetActive(quest);
    if (quest) teller->SetFigure(Stories().GetChapterInfo(quest->chapterID)->FigureName());
}

void UIButtonCharacterStoryStart::OnClickLayoutChild() {
    UIManager::Instance()->OpenPopup<UIPopupCharacterStory>([this](auto& popup) {
        // The list marks its new quests as seen when it opens, and a story may have been received
        // in it, so the button is looked at again once the popup is gone.
        popup.destroyEvent.Add(this, [this](auto&) {
            if (layoutControl) layoutControl->OnChangeChild(*this);
        });
    });
}

void UICharacterStoryMark::OnClick() {
    UIManager::Instance()->OpenPopup<UIPopupCharacterStory>([this](auto& popup) { popup.ShowChapter(chapterID); });
}

// One letter at a time, and none while a story is under way.
static void ShowMark() {
    // Kept between calls so that the last letter goes first, even when no other takes its place.
    static Ref<SceneObject> mark;
    if (mark) mark->Destroy();
    if (!Features::isQuestCleared(CharacterStoryManager::storyButtonQuestID)) return;
    auto asking = QuestManager::Instance().GetCurrentQuest();
    for (auto& quest : Stories().GetQuestInfos()) {
        // While a story is received, StateOf gives Wait for the other open quests instead of
        // Start, so the loop ends without a letter.
        if (UIItemCharacterStoryQuest::StateOf(quest) != CharacterStoryQuestState::Start) continue;
        const std::string who = Stories().GetChapterInfo(quest.chapterID)->FigureName();
        auto neighbour = OutGameObjectRegistry::Instance().Find(who);
        if (!neighbour || (asking && asking->characterID == who)) continue; // he wants something else first
        mark = OutGameObjectUIRoot::Instance()->MakeUIObject(neighbour->UIRoot(), "stories/LetterMark");
        if (mark) mark->Get<UICharacterStoryMark>()->chapterID = quest.chapterID;
        return;
    }
}

VISIT_STEP(CharacterStoryPopup) {
    ShowMark();
    // ShowMark has to come before this, since most visits end here. The exchange clears the flag
    // as it reads it, so the list opens once for each return.
    if (!std::exchange(*InGameManagerCharacterStory::isListAsked, false)) co_return; // he comes from a story's board
    co_await WaitForPopupClose(UIManager::Instance()->OpenPopup<UIPopupCharacterStory>());
}

LESSON(TutorialDataCharacterStoryCollectionOpen) {
    SceneObject* album = FindInHud("CharacterStoryCollectionButton");
    if (!album) co_return;
    stage.Open(*album);
    co_await stage.Talk("Album");
    stage.ShowTap(*album);
    co_await Seconds(3);
}

VISIT_STEP(CollectionLesson) {
    if (Features::isQuestCleared(CharacterStoryManager::albumButtonQuestID) &&
        FindInHud("CharacterStoryCollectionButton"))
        co_await Teach(TutorialDataCharacterStoryCollectionOpen);
}

LESSON(TutorialDataCharacterStoryOpen) {
    co_await stage.Talk("CharacterStory_02");
    auto list = [] { return UIManager::Instance()->FindPopup<UIPopupCharacterStory>(); };
    // Holds while the list is closed and the button can be shown. Once the popup is found, the
    // button isn't pointed at any more.
    auto open = [&] { return !list() && stage.ShowButton(FindInHud("StoriesIcon"), ""); };
    co_await stage.Guide(open);
    if (!list()) co_return;
    co_await Seconds(0.4); // it is still coming up
    // Looked up again, because he may have closed it during the wait.
    if (list()) stage.OpenPanel(*list());
    co_await stage.Talk("CharacterStory_03");
    UIManager::Instance()->ClosePopupAll();
    if (auto album = FindInHud("CharacterStoryCollectionButton")) {
        stage.Open(*album);
        co_await stage.Talk("CharacterStory_04");
    }
    co_await stage.Talk("CharacterStory_05");
}

// First come three envelopes with stamps, which are his whatever he thinks of lessons.
VISIT_STEP(StoryLesson) {
    auto& lessons = TutorialManager::Instance();
    const std::string envelopes = "TutorialDataCharacterStoryStamps";
    if (!Features::isQuestCleared(CharacterStoryManager::storyButtonQuestID)) co_return;
    if (lessons.CanPlay(envelopes)) {
        // The dialog mustn't start over another lesson or an open popup.
        co_await Until([] { return !TutorialPlayer::IsPlaying() && !UIManager::Instance()->IsOpenPopup(); });
        co_await UIDialog::Play("DialogExcel.Tutorial_Normal, CharacterStory_01");
        const Rewards stamps{.stampBoxes = {3, Rewards::PostID}};
        // The name in envelopes is the record that the stamps were given. It is marked within
        // Earn's callback, so that reward and record go together and CanPlay can refuse the next
        // time.
        const Earned won = Earn(stamps, EarnPlacement::MAILBOX, [&] {
            lessons.MarkPlayed(envelopes);
            return true;
        });
        co_await WaitForPopupClose(
            UIPopupExploreDirection::Open(ExploreDirectionType::CHARACTER_STORY_TUTORIAL_CLEAR, won));
    }
    co_await Teach(TutorialDataCharacterStoryOpen);
}
