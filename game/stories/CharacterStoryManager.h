#pragma once

#include "engine/scene/Event.h"
#include "game/core/Saved.h"
#include "game/core/Singleton.h"
#include "game/stories/CharacterStoryInfo.h"

#include <map>

// What the player has done of the neighbours' stories, and what he has for their album.
struct CharacterStorySaveData {
    RECORD(CharacterStorySaveData)
    std::string receivedQuestID;                        // the one that he is playing
    bool isPlayReceivedQuest = false;                   // its board has been laid out
    std::string clearedMissionID;                       // the last one of that quest
    std::set<std::string> questClearList, oldQuestList; // finished; once shown as new
    std::map<std::string, int> getStamps;
    std::set<std::string> newStampList, albumClick; // not looked at yet; pictures that he has opened
    int masterPointPickCountStamp = 0, masterPointPickCountItem = 0;
};

// How far the player is in the stories that the neighbours tell by post, one at a time, and which stamps he has. Nobody
// else writes that down. Saving is left to the caller, who gives something for it or takes it (`Earn`).
class CharacterStoryManager : public Singleton<CharacterStoryManager>, public ISaveLoad {
public:
    // The town's wishes after which it shows the button of the stories, and that of the album.
    static constexpr const char *storyButtonQuestID = "Q_002_07", *albumButtonQuestID = "Q_001_08";

    // All in the order of the tables.
    const std::vector<CharacterStoryChapterInfo>& GetChapters() const { return chapters; }
    const std::vector<CharacterStoryQuestInfo>& GetQuestInfos() const { return quests; }
    const std::vector<CharacterStoryStampInfo>& GetStampInfos() const { return stamps; }
    std::vector<const CharacterStoryQuestInfo*> FindChapterQuests(const std::string& chapterID) const;
    // None if there is no such row.
    const CharacterStoryChapterInfo* GetChapterInfo(const std::string& id) const;
    const CharacterStoryQuestInfo* GetQuestInfo(const std::string& id) const;
    const CharacterStoryStampInfo* GetStampInfo(const std::string& id) const;

    // The quest that the player is working on, or none.
    const CharacterStoryQuestInfo* GetReceivedQuest() const { return GetQuestInfo(progress->receivedQuestID); }
    const std::string& GetClearedMissionID() const { return progress->clearedMissionID; }
    bool IsReceivedQuestPlayed() const { return progress->isPlayReceivedQuest; }
    void MarkReceivedQuestPlayed() { progress->isPlayReceivedQuest = true; }

    // These return false, and do nothing, if it isn't their turn.
    bool ReceiveQuest(const std::string& questID);
    bool ClearMission(const std::string& missionID);
    bool ClearQuest(const std::string& questID);
    // For one that can't be played: another one may begin.
    void GiveUpQuest() {
        progress->receivedQuestID.clear();
        progress->clearedMissionID.clear();
    }
    bool IsQuestCleared(const std::string& questID) const { return progress->questClearList.contains(questID); }

    // Can begin, and the list hasn't shown that yet.
    bool IsNewQuest(const std::string& questID) const;
    bool HasNewQuest() const;
    void MarkQuestSeen(const std::string& questID) { progress->oldQuestList.insert(questID); }

    bool IsAlbumClicked(const std::string& albumKey) const { return progress->albumClick.contains(albumKey); }
    void SetAlbumClicked(const std::string& albumKey) { progress->albumClick.insert(albumKey); }

    // All or nothing: false if there aren't so many more of it.
    bool AddStamp(const std::string& stampID, int count = 1);
    int GetStampCount(const std::string& stampID) const;
    bool IsAllStampsComplete() const;
    bool IsNewStamp(const std::string& stampID) const { return progress->newStampList.contains(stampID); }
    bool HasNewStamp() const { return !progress->newStampList.empty(); }
    void ClearNewStamps() { progress->newStampList.clear(); }

    // Those of envelopes may be one that the player has in full, those for points are one that he lacks. None if there
    // is nothing to draw.
    const CharacterStoryStampInfo* DrawStamp() const { return DrawStampFrom(false); }
    const CharacterStoryStampInfo* DrawIncompleteStamp() const { return DrawStampFrom(true); }
    const CharacterStoryPointItemReward* DrawPointItemReward() const;
    const std::vector<CharacterStoryPointItemReward>& GetPointItemRewards() const { return pointItems; }
    int GetSummonStampPoint() const { return stampSettings.summonStampPoint; }
    int GetSummonItemPoint() const { return stampSettings.summonItemPoint; }
    // For the statistics: the new count.
    int IncreaseStampPickCount() { return ++progress->masterPointPickCountStamp; }
    int IncreaseItemPickCount() { return ++progress->masterPointPickCountItem; }

    Event<const std::string&> onQuestClear, onMissionClear, onStampAdd;

private:
    void Init() override;
    void Loaded() override;
    void Recover(const std::string& text);
    const CharacterStoryStampInfo* DrawStampFrom(bool incompleteOnly) const;

    std::vector<CharacterStoryChapterInfo> chapters;
    std::vector<CharacterStoryQuestInfo> quests;
    std::vector<CharacterStoryStampInfo> stamps;
    std::vector<CharacterStoryPointItemReward> pointItems;
    CharacterStoryStampSettings stampSettings;

    Saved<CharacterStorySaveData> progress{*this, "CharacterStory"};
};
