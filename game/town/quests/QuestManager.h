#pragma once

#include "engine/scene/Event.h"
#include "game/core/Saved.h"
#include "game/core/Singleton.h"
#include "game/town/quests/MissionGiver.h"

#include <map>
#include <set>

ENUM(QuestHistoryState, Receive, Clear)

// What the player has been asked for and has done, quests and days, numbered from 1 in the order in which it happened.
struct QuestHistorySaveData {
    struct Entry {
        RECORD(Entry, questID, state)
        std::string questID; // or a day's
        QuestHistoryState state = QuestHistoryState::Receive;
    };
    RECORD(QuestHistorySaveData, questHistory, version)
    std::map<int, Entry> questHistory;
    int version = 0; // 2 is the current one
};

// How far the player is in the story. The town sends a neighbour with a quest; on the board and in the town the player
// clears its missions, one by one, then the quest, and with the last one the day. There is one quest at a time.
class QuestManager : public Singleton<QuestManager>, public ISaveLoad, public MissionGiver {
public:
    // In the order in which they come.
    const std::vector<QuestInfo>& GetQuestInfos() const { return quests; }
    const std::vector<DayInfo>& GetDayInfos() const { return days; }
    // None if there is no such row.
    const QuestInfo* GetQuestInfo(const std::string& questID) const;
    const DayInfo* GetDayInfo(const std::string& dayID) const;
    const TimelineInfo* GetTimelineInfo(const std::string& timelineID) const;

    // The id may be a day's.
    bool IsQuestReceived(const std::string& id) const { return received.contains(id); }
    bool IsQuestCleared(const std::string& id) const { return cleared.contains(id); }
    bool IsAllQuestCleared() const;

    // What the player is working on, or none.
    const QuestInfo* GetCurrentQuest() const;
    bool IsMissionCleared(const std::string& missionID) const { return clearedMissions->contains(missionID); }
    int GetClearedMissionCount(const QuestInfo& quest) const;
    bool IsQuestClearReady(const QuestInfo& quest) const;
    std::vector<const MissionInfo*> GetOpenMissions() const override;

    // The day of the newest quest, or none before the first one.
    const DayInfo* GetCurrentDayInfo() const;
    int GetCurrentDayNumber() const;
    int GetDayNumberIn(const std::map<std::string, std::string>& saves) const; // of another town
    // The day whose last quest is done, if nobody has cleared it yet.
    const DayInfo* GetFinishedDay() const;
    // The day that has just ended, until the player has seen how.
    const DayInfo* GetUnseenDay() const;
    void SetDaySeen(const DayInfo& day);
    // What has become of the town: applied in this order, to objects at step 0, it looks as it should.
    std::vector<const TimelineInfo*> GetHistoryTimelines() const;

    // These return false, and do nothing, if it isn't their turn. Clearing gives the rewards as `ClearMission` does.
    std::vector<const QuestInfo*> GetReceivableQuests() const;
    bool ReceiveQuest(const std::string& questID);
    Earned ClearQuest(const std::string& id);

    // For those who make the game: as if the player had come to this quest, to the end of this day, or of the story.
    void JumpTo(const std::string& questID);

    // Before the save, so that it includes what listeners change.
    Event<const std::string&> onQuestReceive, onQuestClear;

private:
    void SetCleared(const MissionInfo& mission) override { clearedMissions->insert(mission.missionID); }
    void Init() override;
    void Loaded() override;
    bool IsConditionMet(const QuestInfo& quest) const;
    const DayInfo* NewestDay(const QuestHistorySaveData& history) const;
    void Forget();
    void Recover();
    bool Add(const std::string& id, QuestHistoryState state);

    std::vector<DayInfo> days;
    std::vector<QuestInfo> quests;
    std::vector<TimelineInfo> timelines;

    static constexpr const char* historyKey = "Main_QuestHistorySaveData";
    Saved<QuestHistorySaveData> history{*this, historyKey};
    Saved<std::set<std::string>> clearedMissions{*this, "Main_MissionHistorySaveData"}; // of open quests
    Saved<std::string> seenDay{*this, "Main_SeenDay"};                                  // the last one
    std::set<std::string> received, cleared;                                            // what the history says
    mutable std::optional<const QuestInfo*> current;                                    // by that, once asked for
};
