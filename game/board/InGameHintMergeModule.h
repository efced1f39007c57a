#pragma once

#include "game/blocks/Block.h"
#include "game/board/InGameHintPlayer.h"

// Two blocks that can merge lean to each other. Those of a kind that has just come onto the board go first.
class InGameHintMergeModule : public InGameHintModule {
    COMPONENT(InGameHintMergeModule, InGameHintModule)

public:
    bool CanPlay() override;
    Block* First() const { return first; }
    Block* Second() const { return second; }

private:
    void Started() override;
    Routine PlayRoutine() override;
    void Reset() override { Lean(false); }
    bool PickPair(const std::string& blockID);
    void Lean(bool on);

    bool alsoOutOfView = false;              // then the board moves there
    std::vector<std::string> recentBlockIDs; // the newest last
    Ref<Block> first, second;
};
