#pragma once

#include "game/economy/Rewards.h"

// The rows of the tables that tell the story: days with their quests, quests with their missions, and what becomes of
// the town. An id that is empty asks for nothing.

// One wish within a quest: a block or two that somebody would like to have.
struct MissionInfo {
    RECORD(MissionInfo, missionID, conditionFirstBlockID, conditionSecondBlockID, jsonRewards)
    std::string missionID;
    std::string conditionFirstBlockID, conditionSecondBlockID;
    Rewards jsonRewards;

    std::string TitleKey() const { return missionID + "_title"; }
};

struct QuestInfo {
    RECORD(QuestInfo, questID, dayID, conditionQuestID, jsonRewards, missionInfos, characterID, spineAnimationName,
           characterTextKey, receiveTimelineID, clearTimelineID)
    std::string questID; // "Q_001_04" is the fourth one of day 1
    std::string dayID;
    std::string conditionQuestID; // the quest or day that must be cleared before
    Rewards jsonRewards;          // beside those of its missions
    std::vector<MissionInfo> missionInfos;
    std::string characterID;                             // the neighbour who asks
    std::string spineAnimationName = "explore_complete"; // how he is glad in the end
    std::string characterTextKey;                        // and what he says then
    std::string receiveTimelineID, clearTimelineID;

    std::string NameKey() const { return "character_name_" + characterID; }
    std::string TitleKey() const { return questID + "_title"; }
    std::string InfoKey() const { return questID + "_info"; } // why he asks
    bool IsFirstQuestOfDay() const { return questID.ends_with("_01"); }
};

struct DayInfo {
    RECORD(DayInfo, dayID, clearTimelineID, questIDs)
    std::string dayID; // "D_001"
    std::string clearTimelineID;
    std::vector<std::string> questIDs;

    int GetDayNumber() const { return std::stoi(dayID.substr(dayID.rfind('_') + 1)); }
    std::string LeafKey() const { return dayID + "_leaf"; } // what the cat writes on the calendar that evening
};

// What a quest or day changes in the town. A cutscene may have the same name.
struct TimelineStepInfo {
    RECORD(TimelineStepInfo, outGameObjectID, step)
    std::string outGameObjectID;
    int step = 0;
};
struct TimelineInfo {
    RECORD(TimelineInfo, timelineID, jsonStepInfos)
    std::string timelineID;
    std::vector<TimelineStepInfo> jsonStepInfos;
};
