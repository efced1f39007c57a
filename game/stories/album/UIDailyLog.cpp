/*
 * Shows the diary as two recycled lists, the days and the entries of the chosen day. Created sets
 * the callbacks that fill them, Started picks the first day to show, and from then on all goes
 * through SelectDay. Both callbacks read selectedDayIndex, so it has to change before the lists
 * are filled. A tap on an entry either plays the intro film over the book or leaves for the replay
 * scene.
 */
#include "game/stories/album/UIDailyLog.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"
#include "game/stories/album/OutGameReplayManager.h"
#include "game/stories/album/UIPopupCollectionBook.h"
#include "game/town/OutGameManager.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIDailyLog, days, entries, dayTitle, leaf)
REGISTER(UIDailylogDayItem, number, selected, done, locked, OnClick)
REGISTER(UIDailylogItem, number, questName, asker, enableBtn, disableBtn, OnclickReplay)

static bool IsUnlocked(const DayInfo& day) { return QuestManager::Instance().IsQuestReceived(day.questIDs.front()); }

static void Show(RecyclingList& list, int index) {
    auto view = list.object->GetAbove<ScrollView>();
    const Vec2 from = view->Position(), to = list.PositionOf(index);
    view->Stop();
    Tween::Value(*view, 0, 1, 0.2f, [=](float share) { view->SetPosition(Mix(from, to, share)); }).With(Ease::OutCubic);
}

const DayInfo& UIDailyLog::Selected() const { return QuestManager::Instance().GetDayInfos()[size_t(selectedDayIndex)]; }

void UIDailyLog::Created() {
    days->fill = [this](SceneObject& leaf, int index) {
        auto& day = QuestManager::Instance().GetDayInfos()[size_t(index)];
        leaf.Get<UIDailylogDayItem>()->Init(day, index, index == selectedDayIndex);
    };
    // The game's first film comes before the first wish.
    entries->fill = [this](SceneObject& line, int index) {
        const int number = selectedDayIndex == 0 ? index : index + 1;
        auto& ids = Selected().questIDs;
        line.Get<UIDailylogItem>()->Init(
            number == 0 ? nullptr : QuestManager::Instance().GetQuestInfo(ids[size_t(number - 1)]), number);
    };
}

void UIDailyLog::Started() {
    auto& quests = QuestManager::Instance();
    auto& all = quests.GetDayInfos();
    days->SetCount(int(all.size()));
    // Counts on days being unlocked in order: three unlocked ones give index 2. With none the
    // result is -1, which is raised to 0 below.
    const int last = int(std::ranges::count_if(all, IsUnlocked)) - 1;
    SelectDay(quests.IsAllQuestCleared() ? 0 : std::max(last, 0));
}

void UIDailyLog::SelectDay(int index) {
    selectedDayIndex = index;
    days->Refill();
    Show(*days, index);
    auto& quests = QuestManager::Instance();
    const DayInfo& day = Selected();
    const int before = index == 0 ? 1 : 0;
    entries->SetCount(int(day.questIDs.size()) + before);
    const bool isOver = quests.IsQuestCleared(day.dayID);
    auto isCleared = [&](auto& id) { return quests.IsQuestCleared(id); };
    Show(*entries, isOver ? 0 : int(std::ranges::count_if(day.questIDs, isCleared)) + before - 1);
    dayTitle->text = TextHelper::GetText(day.dayID + "_title");
    leaf->text = isOver ? TextHelper::GetText(day.LeafKey()) : "";
}

void UIDailylogDayItem::Init(const DayInfo& day, int at, bool isSelected) {
    index = at;
    number->text = std::to_string(day.GetDayNumber());
    selected->SetActive(isSelected);
    done->SetActive(QuestManager::Instance().IsQuestCleared(day.dayID));
    locked->SetActive(!IsUnlocked(day));
    // Leaves lean by turns to either side, index 3 by 3 and index 4 by -3; the chosen one hangs
    // straight.
    object->turn = isSelected ? 0 : index % 2 ? 3.f : -3.f;
}

void UIDailylogDayItem::OnClick() {
    // The lock that Init has shown or hidden serves as the state itself.
    if (!locked->Active()) object->GetAbove<UIDailyLog>()->SelectDay(index);
}

void UIDailylogItem::Init(const QuestInfo* shown, int at) {
    quest = shown;
    number->text = std::to_string(at);
    // The film has no quest and counts as done from the start.
    const bool isCleared = !quest || QuestManager::Instance().IsQuestCleared(quest->questID);
    questName->text = !isCleared ? "???" : TextHelper::GetText(quest ? quest->InfoKey() : "intro_text");
    enableBtn->SetActive(isCleared);
    disableBtn->SetActive(!isCleared);
    if (isCleared) asker->SetFigure(quest ? quest->characterID : "CHAR_EDEN");
}

static Routine PlayIntroVideo(UIPopupBase& book) {
    const CloseBan ban(book); // or the back key would leave the town without music
    Ref<SceneObject> film = &Layouts::Create("IntroUIVideo", UIManager::Instance()->FlyingParent());
    SoundManager::StopBGM();
    // The film is over when its object is gone, which empties the Ref.
    auto isOver = [film] { return !film; };
    co_await Until(isOver);
    GameManager::GetManager()->PlayBGM();
}

void UIDailylogItem::OnclickReplay() {
    if (!quest) {
        auto& book = *object->GetAbove<UIPopupCollectionBook>();
        // The routine runs on the book whose closing it bans, not on this line, which the list may
        // fill with another entry.
        return void(book.StartRoutine(PlayIntroVideo(book)));
    }
    // Set before the change of scene, as the replay reads it when it starts.
    OutGameReplayManager::questID = quest->questID;
    GameManager::GetManager<OutGameManager>()->GoOutGameReplay();
}
