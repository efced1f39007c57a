/*
 * Keeps the story tables and the player's progress in them. Init reads the tables, and Loaded then
 * mends the progress with their help, so it needs them filled. A quest is received, its missions
 * are cleared in the order of the table, and then the quest itself, which makes room for the next
 * one. Stamps are drawn by weight and added up to the number that their row allows. Changes are
 * written to the progress before the events go out, so listeners see the new state.
 */
#include "game/stories/CharacterStoryManager.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/core/AppEventLog.h"
#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/SaveDataManager.h"
#include "game/core/WeightedRandomPicker.h"
#include "game/economy/GoodsManager.h"
#include "game/shop/ShopHooks.h"

MODULE(CharacterStoryManager)

MEMBERS(CharacterStorySaveData, receivedQuestID, isPlayReceivedQuest, clearedMissionID, questClearList, oldQuestList,
        getStamps, newStampList, albumClick, masterPointPickCountStamp, masterPointPickCountItem)

static const bool connected = [] {
    // Set while the static variables are initialised. The functions look for the manager only when
    // they are called, so it needn't exist yet.
    Rewards::drawStamp.Set([]() -> StampDrawResult {
        auto stamp = CharacterStoryManager::Instance().DrawStamp();
        if (!stamp) return {};
        // The piece is added here already. AddStamp refuses a stamp that is full, so the second
        // value is true when the draw was one that he had complete.
        return {stamp->id, !CharacterStoryManager::Instance().AddStamp(stamp->id)};
    });
    ShopHooks::receivedStoryQuest.Set([] {
        auto quest = CharacterStoryManager::Instance().GetReceivedQuest();
        return quest ? quest->id : "";
    });
    BlockResourceResolver::storyCharacter.Set([] {
        auto& stories = CharacterStoryManager::Instance();
        // The received quest counts only while a manager of this name is found; otherwise no
        // character is given.
        auto quest = GameManager::GetManager("CharacterStory") ? stories.GetReceivedQuest() : nullptr;
        auto chapter = quest ? stories.GetChapterInfo(quest->chapterID) : nullptr;
        // Takes off the "CHAR_" that FigureName puts in front: "CHAR_OLIVE" gives "OLIVE".
        return chapter ? chapter->FigureName().substr(5) : "";
    });
    return true;
}();

void CharacterStoryManager::Init() {
    chapters = Table<CharacterStoryChapterInfo>("CharacterStory", "ChapterInfo");
    quests = Table<CharacterStoryQuestInfo>("CharacterStory", "QuestInfo");
    stamps = Table<CharacterStoryStampInfo>("CharacterStory", "StampInfo");
    pointItems = Table<CharacterStoryPointItemReward>("CharacterStory", "PointItemReward");
    // If there are several rows the last one holds, and without any the defaults of 10 remain.
    for (auto& row : Table<CharacterStoryStampSettings>("CharacterStory", "StampSettings")) stampSettings = row;
}

// The pictures and stamps that the record's text names are the player's, whatever of it can't be read.
void CharacterStoryManager::Recover(const std::string& text) {
    // The list reaches to the first closing bracket. In a text that breaks off inside it there is
    // none, and all up to the break still counts. Without the list's name both positions are npos,
    // and no quest passes the comparison below.
    const size_t list = text.find("\"questClearList\""), end = text.find_first_of("]}", list);
    for (auto& quest : quests) {
        // The quotes belong to the search: without them "OLIVE_1" would also be found in
        // "OLIVE_10".
        const bool isFinished = text.find('"' + quest.id + '"', list) < end;
        // A picture's key anywhere in the text is enough to count its quest as finished.
        const bool isOpened = text.find('"' + quest.AlbumKey() + '"') != text.npos;
        // Only a quest that the progress lacked is marked as looked at; one that was read properly
        // keeps its own mark.
        if ((isFinished || isOpened) && progress->questClearList.insert(quest.id).second)
            SetAlbumClicked(quest.AlbumKey()); // or each would be shown to him once more
    }
    for (auto& stamp : stamps) {
        // The colon makes sure that this is the entry with the count, not the bare id in the list
        // of new stamps.
        const std::string name = '"' + stamp.id + "\":";
        if (const size_t at = text.find(name); at != text.npos)
            progress->getStamps[stamp.id] = std::max(0, std::atoi(text.c_str() + at + name.size()));
    }
}

void CharacterStoryManager::Loaded() {
    // Has to come before the loop, as it takes counts from the text without regard to maxCount.
    // Without a record the text is empty and nothing is changed.
    Recover(SaveDataManager::Instance().GetString("CharacterStory").value_or(""));
    // What tables of another version gave too many of become points.
    int excess = 0;
    // With 7 pieces of a stamp that now has 5, the exchange hands out the 7 and leaves 5, and 2 go
    // to the excess. The points for all stamps are given in one sum.
    for (auto& stamp : stamps)
        if (auto owned = progress->getStamps.find(stamp.id);
            owned != progress->getStamps.end() && owned->second > stamp.maxCount)
            excess += std::exchange(owned->second, stamp.maxCount) - stamp.maxCount;
    if (excess > 0) GoodsManager::Instance().AddGoods(UserGoodsKind::MasterPoint, excess);
}

std::vector<const CharacterStoryQuestInfo*> CharacterStoryManager::FindChapterQuests(
    const std::string& chapterID) const {
    // The pointers lead into the table itself, which only Init fills, so they hold until it is
    // read again.
    std::vector<const CharacterStoryQuestInfo*> found;
    for (auto& quest : quests)
        if (quest.chapterID == chapterID) found.push_back(&quest);
    return found;
}

const CharacterStoryChapterInfo* CharacterStoryManager::GetChapterInfo(const std::string& id) const {
    return FindRow(chapters, &CharacterStoryChapterInfo::id, id);
}
const CharacterStoryQuestInfo* CharacterStoryManager::GetQuestInfo(const std::string& id) const {
    return FindRow(quests, &CharacterStoryQuestInfo::id, id);
}
const CharacterStoryStampInfo* CharacterStoryManager::GetStampInfo(const std::string& id) const {
    return FindRow(stamps, &CharacterStoryStampInfo::id, id);
}

bool CharacterStoryManager::ReceiveQuest(const std::string& questID) {
    // One whose row has gone is in nobody's way.
    if (GetReceivedQuest() || !GetQuestInfo(questID) || IsQuestCleared(questID)) return false;
    progress->receivedQuestID = questID;
    progress->isPlayReceivedQuest = false;
    // The current mission is worked out from this id, so the new quest starts at its first one.
    progress->clearedMissionID.clear();
    AppEventLog::SendEventAction(AppEventName::CHARACTER_STORY_QUEST_START, questID);
    return true;
}

bool CharacterStoryManager::ClearMission(const std::string& missionID) {
    auto quest = GetReceivedQuest();
    auto mission = quest ? quest->GetCurrentMission() : nullptr;
    // Only the mission whose turn it is can be cleared. A second call for the same one fails,
    // since the current mission has moved on by then.
    if (!mission || mission->id != missionID) return false;
    progress->clearedMissionID = missionID;
    onMissionClear(missionID);
    AppEventLog::SendEventAction(AppEventName::CHARACTER_STORY_MISSION_ClEAR, missionID);
    return true;
}

bool CharacterStoryManager::ClearQuest(const std::string& questID) {
    auto quest = GetReceivedQuest();
    // A current mission means that some are still to be done, so the quest can't be finished yet.
    if (!quest || quest->id != questID || quest->GetCurrentMission() || IsQuestCleared(questID)) return false;
    progress->questClearList.insert(questID);
    // From here on another quest may be received. The mark that the board was laid out stays as it
    // is until ReceiveQuest resets it.
    progress->receivedQuestID.clear();
    progress->clearedMissionID.clear();
    onQuestClear(questID);
    AppEventLog::SendEventAction(AppEventName::CHARACTER_STORY_QUEST_ClEAR, questID);
    return true;
}

bool CharacterStoryManager::IsNewQuest(const std::string& questID) const {
    auto quest = GetQuestInfo(questID);
    // Nothing stores that a quest is new: it becomes so by itself when its last condition is met,
    // and ceases to be when it is marked as seen or received.
    return quest && !progress->oldQuestList.contains(questID) && !IsQuestCleared(questID) &&
           progress->receivedQuestID != questID && quest->IsOpen();
}

bool CharacterStoryManager::HasNewQuest() const {
    return std::ranges::any_of(quests, [&](auto& quest) { return IsNewQuest(quest.id); });
}

bool CharacterStoryManager::AddStamp(const std::string& stampID, int count) {
    auto stamp = GetStampInfo(stampID);
    // Compares with the room that is left: with 3 of 5 pieces, 2 more are taken, but 3 are refused
    // altogether.
    if (!stamp || count <= 0 || stamp->maxCount - stamp->GetOwnedCount() < count) return false;
    // The first piece creates the entry, starting from zero. The check above keeps ids without a
    // row out of the progress.
    progress->getStamps[stampID] += count;
    progress->newStampList.insert(stampID);
    AppEventLog::SendEventAction(AppEventName::GET_STAMP, stampID, count);
    onStampAdd(stampID);
    return true;
}

int CharacterStoryManager::GetStampCount(const std::string& stampID) const {
    // Looks without creating an entry, so asking for a stamp that he doesn't have leaves the
    // progress as it was.
    auto owned = progress->getStamps.find(stampID);
    return owned == progress->getStamps.end() ? 0 : owned->second;
}

bool CharacterStoryManager::IsAllStampsComplete() const {
    // True also if the table has no stamps at all.
    return std::ranges::all_of(stamps, &CharacterStoryStampInfo::IsComplete);
}

const CharacterStoryStampInfo* CharacterStoryManager::DrawStampFrom(bool incompleteOnly) const {
    // A stamp weighs its ratio until it is complete, and then its maxRatio, or nothing if only
    // incomplete ones are wanted. An incomplete one with ratio 5 beside a full one with maxRatio 1
    // comes five times in six. Those without weight are left out.
    std::vector<std::pair<const CharacterStoryStampInfo*, int>> drawn;
    for (auto& stamp : stamps)
        if (const int ratio = !stamp.IsComplete() ? stamp.ratio : incompleteOnly ? 0 : stamp.maxRatio; ratio > 0)
            drawn.emplace_back(&stamp, ratio);
    // Nothing to draw gives null, for instance when he has all stamps in full and only incomplete
    // ones are wanted.
    return drawn.empty() ? nullptr : WeightedRandomPicker(std::move(drawn)).Pick();
}

const CharacterStoryPointItemReward* CharacterStoryManager::DrawPointItemReward() const {
    std::vector<std::pair<const CharacterStoryPointItemReward*, int>> drawn;
    // Each row takes part with its rate, whatever the player has already.
    for (auto& item : pointItems) drawn.emplace_back(&item, item.rate);
    return drawn.empty() ? nullptr : WeightedRandomPicker(std::move(drawn)).Pick();
}
