#pragma once

#include "engine/scene/Event.h"
#include "game/core/Hook.h"
#include "game/core/Hooks.h"
#include "game/economy/Earn.h"
#include "game/town/quests/QuestInfo.h"

// What an event pays for a wish beside its reward.
struct MissionPoints {
    std::string picture;
    int count = 0;
    std::function<void()> give;  // saved together with the wish
    std::function<Vec2()> place; // in the world, where they are counted
};

// Somebody whose wishes hang on the washing line above the town's board, and who takes what they ask for. That is the
// story (QuestManager), or a guest who has his turn in its place, such as a race.
class MissionGiver {
public:
    virtual ~MissionGiver() = default;

    // What is left, in its order. Whoever changes that otherwise than below raises `WantedBlocks::changed`.
    virtual std::vector<const MissionInfo*> GetOpenMissions() const = 0;
    bool IsOpen(const MissionInfo& mission) const;
    // All blocks that they ask for.
    std::vector<std::string> GetWantedBlocks() const;
    bool IsWanted(const std::string& blockID) const;

    // Takes the blocks, gives the rewards and saves in one step. False, and nothing happens, if it isn't open or
    // something is missing.
    Earned ClearMission(const std::string& missionID);
    // Before the save, so that it includes what listeners change.
    Event<const std::string&> onMissionClear;

    // Whether each of the mission's two blocks is there; it takes two to have the same one twice.
    static std::pair<bool, bool> HasBlocks(const MissionInfo& mission);
    static bool IsClearReady(const MissionInfo& mission) { return HasBlocks(mission) == std::pair(true, true); }

    static MissionGiver& Current();
    inline static Hook<MissionGiver*()> guest;
    inline static Hooks<std::vector<MissionPoints>(const MissionInfo& mission)> points;

protected:
    virtual void SetCleared(const MissionInfo& mission) = 0;
};
