#pragma once

#include "game/core/Saved.h"
#include "game/core/Singleton.h"
#include "game/economy/Earn.h"

struct UserLevelInfo {
    RECORD(UserLevelInfo)
    int nextLevel = 0, exp = 0; // what it takes to get there from the level before
    Rewards jsonRewards;        // for getting there
};

// The player's level. Experience is a total that only grows; the level follows it when the player asks for it.
class UserLevelManager : public Singleton<UserLevelManager>, public ISaveLoad {
public:
    int Level() const { return *level; }
    bool IsMaxLevel() const { return *level >= int(entries.size()); }
    bool CanLevelUp(int exp) const { return !IsMaxLevel() && exp >= Entry().nextExp; }
    // Goes up by one and gives the rewards, if the experience suffices.
    Earned LevelUp(int exp);

    // Within the level. The last one has no end: its span is -1.
    int GetLevelExp(int exp) const { return std::max(0, exp - Entry().startExp); }
    int GetLevelExpSpan() const { return IsMaxLevel() ? -1 : Entry().nextExp - Entry().startExp; }
    float GetExpRatio(int exp) const { return IsMaxLevel() ? 1 : float(GetLevelExp(exp)) / float(GetLevelExpSpan()); }
    const Rewards& GetLevelRewards() const { return Entry().rewards; }

    void AddLevelUpListener(Object* owner, std::function<void(int before, int now)> listener) {
        changed.Add(owner, listener);
    }
    void RemoveLevelUpListener(Object* owner) { changed.Remove(owner); }
    // Unlike the listeners, this doesn't hear of loaded levels.
    inline static Event<int> levelReached;

    void Load() override;

private:
    struct UserLevelEntry {
        int startExp, nextExp; // totals
        Rewards rewards;
    };
    void Init() override;
    // A save may come from a game that has more levels.
    const UserLevelEntry& Entry() const { return entries[std::min(size_t(*level), entries.size()) - 1]; }
    void SetLevel(int to);

    std::vector<UserLevelEntry> entries; // from level 1 on
    Saved<int> level{*this, "Main_CheckOutUserLevel", 1};
    Event<int, int> changed;
};
