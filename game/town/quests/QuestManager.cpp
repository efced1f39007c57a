/*
 * Keeps how far the story has come. The saved history is the source; received and cleared are sets
 * built along with it, and current caches a search over them. ReceiveQuest, ClearQuest, JumpTo and
 * Loaded add their entries through Add, so that history, sets and cache agree. Cleared missions
 * are stored apart and dropped when their quest is cleared. The tables from Init must be there
 * before Loaded runs, because it looks up ids in them.
 */
#include "game/town/quests/QuestManager.h"

#include "game/core/AppEventLog.h"
#include "game/core/AppEventName.h"
#include "game/core/Features.h"
#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/SaveDataManager.h"

MODULE(QuestManager)

static const bool connected =
    Features::isQuestCleared.Set([](auto& id) { return QuestManager::Instance().IsQuestCleared(id); }) &&
    Features::currentDayNumber.Set([] { return QuestManager::Instance().GetCurrentDayNumber(); }) &&
    Features::dayNumberIn.Set([](auto& saves) { return QuestManager::Instance().GetDayNumberIn(saves); }) &&
    Features::firstReceivedQuest.Set([] {
        auto quest = QuestManager::Instance().GetCurrentQuest();
        return quest ? quest->questID : "";
    });

static constexpr int currentVersion = 2;

void QuestManager::Init() {
    // Pointers into these vectors are handed out and cached, so they must not be changed
    // afterwards.
    days = Table<DayInfo>("QuestInfoExcel.Base", "DayInfo");
    quests = Table<QuestInfo>("QuestInfoExcel.Base", "QuestInfo");
    timelines = Table<TimelineInfo>("TimelineInfoExcel.Base");
}

const QuestInfo* QuestManager::GetQuestInfo(const std::string& questID) const {
    return FindRow(quests, &QuestInfo::questID, questID);
}
const DayInfo* QuestManager::GetDayInfo(const std::string& dayID) const {
    return FindRow(days, &DayInfo::dayID, dayID);
}
const TimelineInfo* QuestManager::GetTimelineInfo(const std::string& timelineID) const {
    return FindRow(timelines, &TimelineInfo::timelineID, timelineID);
}

bool QuestManager::IsAllQuestCleared() const {
    return std::ranges::all_of(quests, [&](auto& quest) { return IsQuestCleared(quest.questID); });
}

bool QuestManager::IsConditionMet(const QuestInfo& quest) const {
    // A day's id enters the cleared set through ClearQuest as well, so a quest can wait for the
    // end of a day.
    return quest.conditionQuestID.empty() || IsQuestCleared(quest.conditionQuestID);
}

const QuestInfo* QuestManager::GetCurrentQuest() const {
    // An empty optional means not searched yet, a null inside it means that there is no such
    // quest. Add and Forget reset it; clearing a mission needn't, as its quest stays current until
    // it is cleared itself.
    if (current) return *current; // it is asked for each block there is
    auto found = std::ranges::find_if(quests, [&](auto& quest) {
        return IsQuestReceived(quest.questID) && !IsQuestCleared(quest.questID) && IsConditionMet(quest);
    });
    current = found == quests.end() ? nullptr : &*found;
    return *current;
}

int QuestManager::GetClearedMissionCount(const QuestInfo& quest) const {
    return int(
        std::ranges::count_if(quest.missionInfos, [&](auto& mission) { return IsMissionCleared(mission.missionID); }));
}

std::vector<const MissionInfo*> QuestManager::GetOpenMissions() const {
    std::vector<const MissionInfo*> open;
    if (auto quest = GetCurrentQuest())
        for (auto& mission : quest->missionInfos)
            if (!IsMissionCleared(mission.missionID)) open.push_back(&mission);
    return open;
}

bool QuestManager::IsQuestClearReady(const QuestInfo& quest) const {
    // A quest without missions is ready at once, as 0 equals 0.
    return !IsQuestCleared(quest.questID) && GetClearedMissionCount(quest) == int(quest.missionInfos.size());
}

const DayInfo* QuestManager::NewestDay(const QuestHistorySaveData& history) const {
    // From the newest back. A day's own entry matches no quest and is passed over, so after D_001
    // is cleared, the last quest before it still leads to that day.
    for (auto& [number, entry] : std::views::reverse(history.questHistory))
        if (auto quest = GetQuestInfo(entry.questID)) return GetDayInfo(quest->dayID);
    return nullptr;
}

static int NumberOf(const DayInfo* day) { return day ? day->GetDayNumber() : 1; }

const DayInfo* QuestManager::GetCurrentDayInfo() const { return NewestDay(*history); }
int QuestManager::GetCurrentDayNumber() const { return NumberOf(GetCurrentDayInfo()); }

int QuestManager::GetDayNumberIn(const std::map<std::string, std::string>& saves) const {
    const auto record = saves.find(historyKey);
    if (record == saves.end()) return 1;
    // Text that can't be read counts as an empty history and gives 1. The day found lies in our
    // own table, so it outlives the temporary history.
    return NumberOf(NewestDay(TryFromText<QuestHistorySaveData>(record->second).value_or(QuestHistorySaveData())));
}

// Reads back(), so a day's row needs at least one quest.
const DayInfo* QuestManager::GetFinishedDay() const {
    // Also an earlier one, if the save has lost its entry: the quests after it wait for that.
    auto day = std::ranges::find_if(
        days, [&](auto& day) { return IsQuestCleared(day.questIDs.back()) && !IsQuestCleared(day.dayID); });
    return day == days.end() ? nullptr : &*day;
}

const DayInfo* QuestManager::GetUnseenDay() const {
    auto& entries = history->questHistory;
    // This finds a day just while its end is the newest entry; once the next quest is received,
    // nothing is unseen any more.
    auto day = entries.empty() ? nullptr : GetDayInfo(entries.rbegin()->second.questID);
    return day && day->dayID != *seenDay ? day : nullptr;
}

void QuestManager::SetDaySeen(const DayInfo& day) {
    *seenDay = day.dayID;
    SaveDataManager::Instance().SaveAll();
}

std::vector<const TimelineInfo*> QuestManager::GetHistoryTimelines() const {
    std::vector<const TimelineInfo*> found;
    for (auto& [number, entry] : history->questHistory) {
        auto quest = GetQuestInfo(entry.questID);
        auto day = GetDayInfo(entry.questID);
        const bool isClear = entry.state == QuestHistoryState::Clear;
        const std::string id = quest            ? isClear ? quest->clearTimelineID : quest->receiveTimelineID
                               : day && isClear ? day->clearTimelineID
                                                : "";
        if (auto timeline = GetTimelineInfo(id)) found.push_back(timeline);
    }
    return found;
}

std::vector<const QuestInfo*> QuestManager::GetReceivableQuests() const {
    std::vector<const QuestInfo*> found;
    for (auto& quest : quests)
        if (!IsQuestReceived(quest.questID) && !IsQuestCleared(quest.questID) && IsConditionMet(quest))
            found.push_back(&quest);
    return found;
}

void QuestManager::Forget() {
    received.clear();
    cleared.clear();
    current.reset();
}

bool QuestManager::Add(const std::string& id, QuestHistoryState state) {
    current.reset();
    // A repeated id with the same state adds no entry. Clearing marks as received too, so a
    // cleared quest can't be received again.
    if (!(state == QuestHistoryState::Receive ? received : cleared).insert(id).second) return false;
    received.insert(id); // also if the save has lost that entry
    // Numbers run from 1 without gaps, so the size tells the next one: after 3 entries comes 4.
    const int number = int(history->questHistory.size()) + 1;
    history->questHistory[number] = {id, state};
    return true;
}

bool QuestManager::ReceiveQuest(const std::string& questID) {
    auto quest = GetQuestInfo(questID);
    if (!quest || !IsConditionMet(*quest) || !Add(questID, QuestHistoryState::Receive)) return false;
    onQuestReceive(questID);
    // The new quest is the newest entry by now, so this is its own day: D_002 gives ENTER_DAY_2.
    if (quest->IsFirstQuestOfDay()) AppEventLog::SendEventName(fmt::format("ENTER_DAY_{}", GetCurrentDayNumber()));
    return true;
}

Earned QuestManager::ClearQuest(const std::string& id) {
    auto quest = GetCurrentQuest();
    auto day = GetFinishedDay();
    const bool isQuest = quest && quest->questID == id && IsQuestClearReady(*quest);
    if (!isQuest && !(day && day->dayID == id)) return {};
    // A day has no rewards here, but goes through Earn as well for the save that comes with it.
    const Earned won = Earn(isQuest ? quest->jsonRewards : Rewards(), EarnPlacement::QUEST, [&] {
        Add(id, QuestHistoryState::Clear);
        if (isQuest)
            for (auto& mission : quest->missionInfos) clearedMissions->erase(mission.missionID);
        onQuestClear(id);
        return true;
    });
    if (isQuest) AppEventLog::SendEventName("QUEST_COMPLETE_" + id);
    return won;
}

// Plays the table through from an empty history and stops right after the step asked for, without
// raising events. If Q_001_02 is the second row, the first quest ends up cleared and the second
// received. For D_001 the day's last quest is cleared, but the day itself is still to be ended. An
// id that matches nothing runs to the end of the story.
void QuestManager::JumpTo(const std::string& questID) {
    *history = {{}, currentVersion};
    Forget();
    clearedMissions->clear();
    for (auto& quest : quests) {
        Add(quest.questID, QuestHistoryState::Receive);
        if (quest.questID == questID) return;
        Add(quest.questID, QuestHistoryState::Clear);
        auto day = GetFinishedDay();
        if (day && day->dayID == questID) return;
        if (!day) continue;
        Add(day->dayID, QuestHistoryState::Clear);
        *seenDay = day->dayID;
    }
}

// A history that nobody can read goes on with the last quest that it names, or after the last day that he has seen.
void QuestManager::Recover() {
    const std::string text = SaveDataManager::Instance().GetString(historyKey).value_or("");
    // Copied because JumpTo clears them, and the quest he returns to may have some done.
    const auto missions = *clearedMissions;
    for (auto& quest : std::views::reverse(quests)) {
        // The raw text is searched for ids from the end of the table, so later quests win. If none
        // matches, the history stays empty.
        const bool isNamed = text.find(quest.questID) != text.npos;
        if (!isNamed && quest.dayID != *seenDay) continue;
        JumpTo(isNamed ? quest.questID : quest.dayID);
        *clearedMissions = missions;
        return;
    }
}

// Version 0 knew nothing of cleared days, and up to version 1 the history had the missions too.
void QuestManager::Loaded() {
    const int before = std::exchange(history->version, currentVersion);
    // Taken out whole and added again one by one, which rebuilds the sets and closes gaps in the
    // numbers.
    auto entries = std::exchange(history->questHistory, {});
    Forget();
    if (entries.empty()) return Recover();
    for (auto& [number, entry] : entries) {
        if (entry.questID.empty()) continue; // where tables name no quest, nobody has received it
        // In older saves, what is neither quest nor day is dropped here; a current save keeps ids
        // that the tables don't know.
        if (before < currentVersion && !GetQuestInfo(entry.questID) && !GetDayInfo(entry.questID)) continue;
        Add(entry.questID, entry.state);
        // Added right behind the quest that ended it, so that the order stays true and quests that
        // wait for this day can open.
        if (auto day = before < 1 ? GetFinishedDay() : nullptr) Add(day->dayID, QuestHistoryState::Clear);
    }
    if (before >= currentVersion) return;
    clearedMissions->clear();
    // Needs the rebuilt sets, so it comes after the loop. Missions of quests already cleared are
    // left out.
    if (auto quest = GetCurrentQuest())
        for (auto& [number, entry] : entries)
            if (FindRow(quest->missionInfos, &MissionInfo::missionID, entry.questID))
                clearedMissions->insert(entry.questID);
}
