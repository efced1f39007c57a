/*
 * Tells which blocks the current giver's missions ask for and whether they are there, and carries
 * out the clearing of a mission. Current asks the guest hook each time, so whoever keeps a giver
 * must ask again when the wishes change.
 */
#include "game/town/quests/MissionGiver.h"

#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/BlockCountHelper.h"
#include "game/core/AppEventName.h"
#include "game/town/quests/QuestManager.h"

// Runs at program start and links the board's wishes to the current giver; a game other than Main
// gets an empty list.
static const bool connected = WantedBlocks::wishes.Add(
    [](auto& game) { return game == "Main" ? MissionGiver::Current().GetWantedBlocks() : std::vector<std::string>(); });

MissionGiver& MissionGiver::Current() {
    MissionGiver* other = guest();
    return other ? *other : QuestManager::Instance();
}

bool MissionGiver::IsOpen(const MissionInfo& mission) const {
    return std::ranges::count(GetOpenMissions(), mission.missionID, &MissionInfo::missionID);
}

std::vector<std::string> MissionGiver::GetWantedBlocks() const {
    std::vector<std::string> wanted;
    for (auto mission : GetOpenMissions())
        for (auto& id : {mission->conditionFirstBlockID, mission->conditionSecondBlockID})
            if (!id.empty()) wanted.push_back(id);
    return wanted;
}

bool MissionGiver::IsWanted(const std::string& blockID) const { return std::ranges::count(GetWantedBlocks(), blockID); }

std::pair<bool, bool> MissionGiver::HasBlocks(const MissionInfo& mission) {
    auto has = [](const std::string& id, int count) {
        return id.empty() || BlockCountHelper::CountUsableBlocks(id) >= count;
    };
    const std::string &first = mission.conditionFirstBlockID, &second = mission.conditionSecondBlockID;
    // If both ids are A and one A is there, this gives {true, false}; two of them give {true,
    // true}.
    return {has(first, 1), has(second, first == second ? 2 : 1)};
}

Earned MissionGiver::ClearMission(const std::string& missionID) {
    const auto open = GetOpenMissions();
    const auto found = std::ranges::find(open, missionID, &MissionInfo::missionID);
    if (found == open.end()) return {};
    const MissionInfo& mission = **found;
    return Earn(mission.jsonRewards, EarnPlacement::MISSION, [&] {
        // Consuming comes first: if it fails, the mission stays open, no points are given and no
        // listener is called.
        if (!BlockCountHelper::TryConsumeBlocks(
                {{mission.conditionFirstBlockID, 1}, {mission.conditionSecondBlockID, 1}}))
            return false;
        // Asked for while the mission still counts as open, given once it is cleared.
        const auto extra = points(mission);
        SetCleared(mission);
        for (auto& its : extra) its.give();
        onMissionClear(missionID);
        WantedBlocks::changed();
        AppEventLog::SendEventName("MISSION_COMPLETE_" + missionID); // the events count it, too
        return true;
    });
}
