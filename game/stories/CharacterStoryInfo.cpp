/*
 * Lists the fields of the story table's rows and answers what depends on the player. The rows hold
 * no progress themselves: they ask the manager through Stories(), or Features for the town's
 * wishes. The manager asks the rows in turn, as when IsNewQuest calls IsOpen, so its tables and
 * progress have to be there first.
 */
#include "game/stories/CharacterStoryInfo.h"

#include "engine/text/Characters.h"
#include "game/core/Features.h"
#include "game/stories/CharacterStoryManager.h"

MEMBERS(CharacterStoryMissionTarget, targetBlockID, count)
MEMBERS(CharacterStoryMissionInfo, id, targetInfosJson, clearDialogID, rewardsJson)
MEMBERS(CharacterStoryQuestInfo, id, chapterID, conditionStampIDsJson, conditionClearedMainQuestID,
        conditionClearedCharacterStoryQuestID, receiveDialogID, clearDialogID, tutorialBlockIDsJson, rewardsJson,
        missionInfos)
MEMBERS(CharacterStoryChapterInfo, id, characterName)
MEMBERS(CharacterStoryStampInfo, id, maxCount, ratio, maxRatio)
MEMBERS(CharacterStoryStampSettings, summonStampPoint, summonItemPoint)
MEMBERS(CharacterStoryPointItemReward, id, jsonRewards, rate)

static CharacterStoryManager& Stories() { return CharacterStoryManager::Instance(); }

std::optional<bool> CharacterStoryQuestInfo::CheckStampCondition() const {
    if (conditionStampIDsJson.empty()) return {};
    return std::ranges::all_of(conditionStampIDsJson, [](auto& id) {
        auto stamp = Stories().GetStampInfo(id);
        return !stamp || stamp->IsComplete(); // nobody could ever get one that doesn't exist
    });
}

std::optional<bool> CharacterStoryQuestInfo::CheckMainQuestCondition() const {
    if (conditionClearedMainQuestID.empty()) return {};
    return Features::isQuestCleared(conditionClearedMainQuestID);
}

std::optional<bool> CharacterStoryQuestInfo::CheckStoryQuestCondition() const {
    if (conditionClearedCharacterStoryQuestID.empty()) return {};
    return Stories().IsQuestCleared(conditionClearedCharacterStoryQuestID);
}

bool CharacterStoryQuestInfo::IsOpen() const {
    // A kind of condition that the quest doesn't have counts as met. One that only names a wish of
    // the town opens as soon as that is cleared.
    return CheckStampCondition().value_or(true) && CheckMainQuestCondition().value_or(true) &&
           CheckStoryQuestCondition().value_or(true);
}

int CharacterStoryQuestInfo::GetCurrentMissionIndex() const {
    // The index follows from the last cleared mission: with the second of three cleared it is 2,
    // which is the third mission. An id that isn't among this quest's missions gives 0.
    auto cleared = std::ranges::find(missionInfos, Stories().GetClearedMissionID(), &CharacterStoryMissionInfo::id);
    return cleared == missionInfos.end() ? 0 : int(cleared - missionInfos.begin()) + 1;
}

const CharacterStoryMissionInfo* CharacterStoryQuestInfo::GetCurrentMission() const {
    const int index = GetCurrentMissionIndex();
    // With three of three done the index equals the count and there is no mission left, which
    // ClearQuest takes as its sign.
    return index < GetMissionCount() ? &missionInfos[size_t(index)] : nullptr;
}

// The manager cuts these five characters of the prefix off again for the blocks, so both have to
// change together.
std::string CharacterStoryChapterInfo::FigureName() const { return "CHAR_" + InCapitals(characterName); }

std::vector<const CharacterStoryQuestInfo*> CharacterStoryChapterInfo::GetQuests() const {
    return Stories().FindChapterQuests(id);
}

int CharacterStoryStampInfo::GetOwnedCount() const { return Stories().GetStampCount(id); }
