#pragma once

#include "game/blocks/components/TargetingItemBlockComponent.h"

// Turns a block into the next one of its chain.
class LevelUPItemBlockComponent : public TargetingItemBlockComponent {
    COMPONENT(LevelUPItemBlockComponent, TargetingItemBlockComponent)

    bool IsValidTarget(const Block& target) const override;
    UIPopupBase* OpenGuidePopup(Block& target) override;
    bool Use(Block& target) override;
};

// Cuts a block into two of the level before.
class LevelDownItemBlockComponent : public TargetingItemBlockComponent {
    COMPONENT(LevelDownItemBlockComponent, TargetingItemBlockComponent)

    bool IsValidTarget(const Block& target) const override;
    UIPopupBase* OpenGuidePopup(Block& target) override;
    bool Use(Block& target) override;
    std::optional<GridPoint> FindRoom(const Block& target) const;
    Routine SplitRoutine(Ref<Block> target);
    bool Split(Block& target);
};

// Makes a broken block whole.
class RepairToolItemBlockComponent : public TargetingItemBlockComponent {
    COMPONENT(RepairToolItemBlockComponent, TargetingItemBlockComponent)

    bool IsValidTarget(const Block& target) const override { return target.repairState.IsAvailable(); }
    UIPopupBase* OpenGuidePopup(Block& target) override;
    bool Use(Block& target) override;
};

// Holds seconds, which it takes off whatever a block is waiting for. Those that aren't needed stay in it.
class WaitTimeRemoverBlockComponent : public TargetingItemBlockComponent, public IOnSelect {
    COMPONENT(WaitTimeRemoverBlockComponent, TargetingItemBlockComponent)

public:
    void OnSelect() override;

private:
    int InitialCount() const override;
    std::string GetCountText(int seconds) const override;
    bool IsValidTarget(const Block& target) const override { return target.waitState.IsAvailable(); }
    UIPopupBase* OpenGuidePopup(Block& target) override;
    bool Use(Block& target) override;
};
