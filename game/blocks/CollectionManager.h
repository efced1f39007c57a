#pragma once

#include "game/blocks/Block.h"
#include "game/core/Saved.h"
#include "game/economy/Earn.h"

#include <set>

// Which blocks the player has seen on a board, uncovered, and for which of them he has taken his jewel.
class CollectionManager : public ISaveLoad, public IInitialization {
public:
    bool IsDiscovered(const std::string& blockID) const { return discovered->contains(blockID); }
    bool IsRewardTaken(const std::string& blockID) const { return rewarded->contains(blockID); }
    bool HasReward(const std::string& blockID) const { return IsDiscovered(blockID) && !IsRewardTaken(blockID); }
    // Once for each discovered block.
    Earned TakeFirstReward(const std::string& blockID);
    Event<> changed;

    void Initialization() override;

private:
    Routine LookAtBlock(Ref<Block> block);

    Saved<std::set<std::string>> discovered{*this, "Main_FirstBlocks"}, rewarded{*this, "Main_GetFirstRewardBlocks"};
};
