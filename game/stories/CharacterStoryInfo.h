#pragma once

#include "game/economy/Rewards.h"

#include <set>

// The rows of the table "CharacterStory": the neighbours' own stories, each a chapter with its quests, and the stamps
// that open them. Whoever asks a row how far the player is asks the `CharacterStoryManager`.

struct CharacterStoryMissionTarget {
    RECORD(CharacterStoryMissionTarget)
    std::string targetBlockID;
    int count = 1;
};

// One wish on a story's board.
struct CharacterStoryMissionInfo {
    RECORD(CharacterStoryMissionInfo)
    std::string id;
    std::vector<CharacterStoryMissionTarget> targetInfosJson;
    std::string clearDialogID; // what they say to it
    Rewards rewardsJson;

    std::string TitleKey() const { return "title_" + id; }
};

// A part of a story, on a board of its own. An id that is empty asks for nothing.
struct CharacterStoryQuestInfo {
    RECORD(CharacterStoryQuestInfo)
    std::string id; // "OLIVE_1"
    std::string chapterID;
    std::vector<std::string> conditionStampIDsJson;    // all that there are of each
    std::string conditionClearedMainQuestID;           // a wish of the town
    std::string conditionClearedCharacterStoryQuestID; // the part before
    std::string receiveDialogID, clearDialogID;
    std::set<std::string> tutorialBlockIDsJson; // blocks of its board that somebody explains
    Rewards rewardsJson;                        // beside those of its missions
    std::vector<CharacterStoryMissionInfo> missionInfos;

    std::string TitleKey() const { return "title_" + id; }
    std::string AlbumKey() const { return chapterID + "_" + id; } // of its picture
    std::string PictureName() const { return "album/" + id; }     // also that of its layout
    std::string AlbumTitleKey() const { return "title_" + AlbumKey(); }
    std::string AlbumTextKey() const { return "desc_" + AlbumKey(); }

    // None if it asks for nothing of the kind.
    std::optional<bool> CheckStampCondition() const;
    std::optional<bool> CheckMainQuestCondition() const;
    std::optional<bool> CheckStoryQuestCondition() const;
    bool IsOpen() const;

    int GetMissionCount() const { return int(missionInfos.size()); }
    int GetCurrentMissionIndex() const;                         // how many are done
    const CharacterStoryMissionInfo* GetCurrentMission() const; // none after the last
};

struct CharacterStoryChapterInfo {
    RECORD(CharacterStoryChapterInfo)
    std::string id;
    std::string characterName; // who tells it: "Olive"

    std::string TitleKey() const { return "title_" + id; }
    std::string FigureName() const; // "CHAR_OLIVE"
    std::vector<const CharacterStoryQuestInfo*> GetQuests() const;
};

struct CharacterStoryStampInfo {
    RECORD(CharacterStoryStampInfo)
    std::string id;
    int maxCount = 1;            // pieces of which it consists
    int ratio = 1, maxRatio = 0; // how often it is drawn, and how often once the player has it in full

    int GetOwnedCount() const;
    bool IsComplete() const { return GetOwnedCount() >= maxCount; }
};

// What a draw costs, in points for stamps that the player already had.
struct CharacterStoryStampSettings {
    RECORD(CharacterStoryStampSettings)
    int summonStampPoint = 10, summonItemPoint = 10;
};

struct CharacterStoryPointItemReward {
    RECORD(CharacterStoryPointItemReward)
    int id = 0;
    Rewards jsonRewards;
    int rate = 0;
};
