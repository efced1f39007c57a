#pragma once

#include "engine/ui/Label.h"
#include "game/blocks/BlockRenderer.h"
#include "game/core/Modules.h"

class RewardBlockBox;

// The round button that hands out the blocks in the reward box: it shows the next one and how many there are, and a tap
// puts that one on the board.
class InGameRewardBlockBoxDisplay : public Component, public IInitialization {
    COMPONENT(InGameRewardBlockBoxDisplay, Component)

public:
    void Initialization() override;
    // What is won anywhere goes into the box of the town's board. This is what shows that one, if the scene has it.
    static InGameRewardBlockBoxDisplay* OfRewards();

    // While a reward flies here it waits with the new count, but is there to receive it. Each pause needs its own end.
    bool IsDisplayPause() const { return pauses > 0; }
    void SetDisplayPause(bool pause);
    int RewardCount() const { return rewardCount; }

    void OnClick();

private:
    static Routine RefreshLater(Ref<InGameRewardBlockBoxDisplay> display);
    void Refresh();
    // Where in the box those blocks are that this version knows. Others wait there for theirs.
    std::vector<size_t> Known() const;
    void ShowNext();
    void Appear(bool appear);
    void LetLineGlide() const;
    Routine CloseGap();

    Ref<BlockRenderer> blockIcon;
    Ref<SceneObject> countBadge;
    Ref<Label> rewardCountText;
    RewardBlockBox* box = nullptr;
    int rewardCount = 0, pauses = 0;
    bool isShown = false;
};
