/*
 * Shows the list of stories: a row of senders, and a scrolled list of chapters with a letter for
 * each quest. StateOf decides how a letter looks, and is also used to find a quest that can begin.
 * Initialization collects the new quests, builds the senders, fills the list and scrolls to the
 * chapter that matters now. From then on LateUpdate follows the scrolling and marks the sender of
 * the chapter in the middle. Taps on a letter start or continue its quest, or open the album.
 */
#include "game/stories/UIPopupCharacterStory.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Button.h"
#include "game/core/TextHelper.h"
#include "game/stories/CharacterStoryManager.h"
#include "game/stories/album/UIPopupCollectionBook.h"
#include "game/stories/album/UIStampCollection.h"
#include "game/town/OutGameManager.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"

REGISTER(UIItemCharacterStoryQuest, title, text, countText, looks, picture, colours, stamps, before, prizes, newIcon,
         OnClickStart, OnClickContinue, OnClickWait, OnClickPicture, OnClickStamps)
REGISTER(UIPopupCharacterStory, senders, list)

static CharacterStoryManager& Stories() { return CharacterStoryManager::Instance(); }

CharacterStoryQuestState UIItemCharacterStoryQuest::StateOf(const CharacterStoryQuestInfo& quest) {
    using enum CharacterStoryQuestState;
    const auto received = Stories().GetReceivedQuest();
    // The first test that holds wins. The received quest is Continue without its conditions being
    // asked again, and a closed one is Lock even while another is being played. The comparison is
    // by address, so the quest passed in must be the manager's own object and not a copy.
    return Stories().IsQuestCleared(quest.id) ? Cleared
           : received == &quest               ? Continue
           : !quest.IsOpen()                  ? Lock
           : received                         ? Wait
                                              : Start;
}

void UIItemCharacterStoryQuest::Show(const CharacterStoryQuestInfo& its, bool isNew) {
    quest = &its;
    const auto state = StateOf(*quest);
    const bool isCleared = state == CharacterStoryQuestState::Cleared;
    // The state's number picks the look, so the order of the enum and that of the looks in the
    // layout must agree.
    looks->SetActive(int(state));
    title->text = TextHelper::GetText(quest->TitleKey());
    text->text = TextHelper::GetText(quest->AlbumTextKey());
    countText->text = fmt::format("{}/{}", quest->GetCurrentMissionIndex(), quest->GetMissionCount());
    picture->SetPicture(quest->PictureName());
    colours->grey = isCleared ? 0 : 0.9f;
    colours->alpha = isCleared ? 1 : 0.3f;
    newIcon->SetActive(isNew);
    prizes->Show(quest->rewardsJson);
    ShowConditions();
}

void UIItemCharacterStoryQuest::ShowConditions() {
    // Letters are filled again when the list is, so what the last quest left has to go: its
    // stamps, its conditions and the title's shifted place.
    stamps->DestroyChildren();
    before->DestroyChildren();
    constexpr float left = 166, width = 268;
    title->object->position.x = left;
    title->object->size.x = width;
    if (StateOf(*quest) != CharacterStoryQuestState::Lock) return;
    // Beside its stamps.
    title->object->position.x = before->position.x = 30 + 118 * float(quest->conditionStampIDsJson.size());
    // With two stamps, title and conditions both begin at 30 + 118 * 2 = 266, and the title takes
    // the width of the conditions instead of 268.
    title->object->size.x = before->size.x;
    for (auto& id : quest->conditionStampIDsJson)
        Layouts::Create("stories/StoryStamp", stamps).Get<UIStampCollectionItem>()->Init(*Stories().GetStampInfo(id));
    // Without a value the quest has no such condition and gets no line. False gives a line without
    // a check, true one with it.
    auto add = [&](std::optional<bool> isMet, const std::string& titleKey) {
        if (!isMet) return;
        SceneObject& line = Layouts::Create("stories/After", before);
        line.GetBelow<Label>()->text = TextHelper::GetFormatText("is_cleared", TextHelper::GetText(titleKey));
        line.Get<UICheckBox>()->SetIsCheck(*isMet);
    };
    // The keys are built differently: for an ID of q5 the story's title is title_q5, the main
    // quest's q5_title.
    add(quest->CheckStoryQuestCondition(), "title_" + quest->conditionClearedCharacterStoryQuestID);
    add(quest->CheckMainQuestCondition(), quest->conditionClearedMainQuestID + "_title");
}

void UIItemCharacterStoryQuest::OnClickStart() {
    Stories().ReceiveQuest(quest->id); // once, however often he taps until the way is free
    OnClickContinue();
}

void UIItemCharacterStoryQuest::OnClickContinue() {
    if (auto town = GameManager::GetManager<OutGameManager>()) town->GoInGameCharacterStory();
}

void UIItemCharacterStoryQuest::OnClickWait() {
    // Asked again at the tap, because the letter shows the state it had when it was last filled.
    if (auto received = Stories().GetReceivedQuest())
        ShortMessage::Refuse(
            "story_first",
            TextHelper::GetText("character_name_" + Stories().GetChapterInfo(received->chapterID)->FigureName()));
}

// It hangs in the album.
void UIItemCharacterStoryQuest::OnClickPicture() {
    if (Stories().IsQuestCleared(quest->id))
        UIManager::Instance()->OpenPopup<UIPopupCollectionBook>([this](auto& book) { book.OpenAlbumAt(*quest); });
}

// In the album there are points for what is lacking.
void UIItemCharacterStoryQuest::OnClickStamps() {
    UIManager::Instance()->OpenPopup<UIPopupCollectionBook>(
        [](auto& book) { book.SetTabIndex(UIPopupCollectionBook::Stamps); });
}

void UIPopupCharacterStory::Initialization() {
    for (auto& quest : Stories().GetQuestInfos()) {
        // The IDs are kept before the quests are marked as seen, because the badges of senders and
        // letters are drawn from newQuests afterwards. This loop therefore has to run before both
        // are made.
        if (!Stories().IsNewQuest(quest.id)) continue;
        newQuests.insert(quest.id);
        Stories().MarkQuestSeen(quest.id);
    }
    ShowSenders();
    // Set before the count, so that it is there as soon as items have to be filled.
    list->fill = [this](SceneObject& item, int index) { FillChapter(item, Stories().GetChapters()[size_t(index)]); };
    list->SetCount(int(Stories().GetChapters().size()));
    Stories().onStampAdd.Add(this, [this](auto&) { list->Refill(); });

    // First what he is playing, then what he could play.
    using enum CharacterStoryQuestState;
    // The state is the outer loop, so a story under way in the last chapter comes before one that
    // could start in the first. If there is neither, the list stays where it is.
    for (auto state : {Continue, Start})
        for (auto& quest : Stories().GetQuestInfos())
            if (UIItemCharacterStoryQuest::StateOf(quest) == state) return ShowChapter(quest.chapterID);
}

void UIPopupCharacterStory::ShowSenders() {
    for (auto& chapter : Stories().GetChapters()) {
        const auto quests = chapter.GetQuests();
        auto isCleared = [](auto quest) { return Stories().IsQuestCleared(quest->id); };
        auto isNew = [this](auto quest) { return newQuests.contains(quest->id); };
        // A chapter is done when none of its quests is left uncleared, which also holds for one
        // without quests.
        SceneObject& sender = Layouts::Create("stories/Sender", senders,
                                              {{"who", chapter.FigureName()},
                                               {"paper", chapter.id},
                                               {"new", std::ranges::any_of(quests, isNew) ? "true" : "false"},
                                               {"done", std::ranges::all_of(quests, isCleared) ? "true" : "false"}});
        // The handler keeps its own copy of the ID, since it runs long after the loop.
        sender.GetOrAdd<Button>().click.Add(this, [this, id = chapter.id] { ShowChapter(id); });
    }
}

void UIPopupCharacterStory::ShowChapter(const std::string& chapterID) {
    auto& chapters = Stories().GetChapters();
    // The ID must belong to a chapter: for an unknown one the search ends behind the last, and the
    // index would equal their number.
    const int index = int(std::ranges::find(chapters, chapterID, &CharacterStoryChapterInfo::id) - chapters.begin());
    auto& view = *list->object->GetAbove<ScrollView>();
    // Ends a scroll still in motion, which could otherwise carry the view away from the new
    // position.
    view.Stop();
    view.SetPosition(list->PositionOf(index));
}

void UIPopupCharacterStory::FillChapter(SceneObject& item, const CharacterStoryChapterInfo& chapter) {
    const auto quests = chapter.GetQuests();
    item.Find("Title")->Get<Label>()->text = TextHelper::GetText(chapter.TitleKey());
    const auto cleared = std::ranges::count_if(quests, [](auto quest) { return Stories().IsQuestCleared(quest->id); });
    item.Find("Count")->Get<Label>()->text = fmt::format("{}/{}", cleared, quests.size());
    const auto letters = item.AllBelow<UIItemCharacterStoryQuest>(true);
    // The letters belong to the item and are used again for each chapter. With five letters and
    // three quests the last two are hidden; quests beyond the number of letters don't appear.
    for (size_t i = 0; i < letters.size(); ++i) {
        letters[i]->object->SetActive(i < quests.size());
        if (i < quests.size()) letters[i]->Show(*quests[i], newQuests.contains(quests[i]->id));
    }
}

// Whose stories are in the middle stands out above.
void UIPopupCharacterStory::LateUpdate() {
    const float middle = list->object->GetAbove<ScrollView>()->object->WorldCentre().y;
    // Starts from the chapter shown so far, which stays chosen if no item is found.
    int nearest = shown;
    float least = std::numeric_limits<float>::max();
    for (int i = 0; i < list->Count(); ++i)
        if (SceneObject* chapter = list->Find(i))
            if (const float way = std::abs(chapter->WorldCentre().y - middle); way < least) {
                // With distances of 300, 40 and 260 the second chapter wins. At equal distances
                // the earlier one stays, as only a smaller one replaces it.
                least = way;
                nearest = i;
            }
    // Without a change the senders are left alone, so he can scroll their row himself.
    if (std::exchange(shown, nearest) == nearest) return;
    // Sender and chapter share their index, because ShowSenders makes one for each chapter in the
    // same order.
    for (int i = 0; i < senders->ChildCount(); ++i) senders->Child(i)->Find("Chosen")->SetActive(i == shown);
    auto& view = *senders->GetAbove<ScrollView>();
    view.SetPosition(view.PositionOf(*senders->Child(shown)));
}
