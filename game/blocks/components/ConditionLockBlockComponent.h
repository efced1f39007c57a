#pragma once

#include "game/blocks/components/BlockWait.h"

// Blocks that a lock asks for, side by side.
class UIConditionLockInfo : public Component {
    COMPONENT(UIConditionLockInfo, Component)

public:
    void AddBlocks(const std::string& blockID, const std::string& count);
};

// Shows above a locked block for a moment what it still asks for.
class UIConditionLockLeftover : public BlockUI {
    COMPONENT(UIConditionLockLeftover, BlockUI)

public:
    Ref<UIConditionLockInfo> blocks;

    void Show();

private:
    Routine Hide();

    RoutineHandle hiding;
};

struct ConditionLockSaveData {
    RECORD(ConditionLockSaveData)
    std::optional<CountdownTimer> lockTimer;
    int firstConditionBlockCount = 0, secondConditionBlockCount = 0; // that it has been given
};

// Keeps a block from producing and from being used until the player has dropped on it what it asks for. Then it takes
// its time to open.
class ConditionLockBlockComponent : public BlockComponentBase,
                                    public IOnSaveAndLoad,
                                    public IOnMerge,
                                    public IOnInteraction,
                                    public IOnSelect,
                                    public IOnFirstTab,
                                    public IOnDoubleTap,
                                    public IOnTimer,
                                    public IWaitTimer {
    COMPONENT(ConditionLockBlockComponent, BlockComponentBase)

public:
    std::vector<std::string> WantedBlockIDs(); // that it still lacks
    bool OnInteractionCheck(Block& below, Block& dragged) override { return &below == block && CountFor(dragged); }
    bool OnMerge(Block& other, bool isOwner) override;
    void OnSelect() override;
    void OnFirstTab() override { ShowLeftovers(); }
    void OnDoubleTab() override { ShowLeftovers(); }
    void OnPause() override { opening.Pause(); }
    void OnResume() override { opening.Resume(); }
    std::optional<double> GetWaitSeconds() const override;
    void RemoveWaitSeconds(double seconds) override;
    std::optional<ComponentSaveData> OnSave() override;
    void OnLoad(const ComponentSaveData& data) override;

private:
    struct Condition {
        std::string blockID;
        int wanted;
        int* given;
        int Left() const { return wanted - *given; }
    };
    std::vector<Condition> Conditions();
    int* CountFor(const Block& other); // the count to which it would add one; none if it isn't wanted
    int Given() const { return saved.firstConditionBlockCount + saved.secondConditionBlockCount; }
    const ConditionLockBlockInfo& Info() const {
        return *block->GetBlockInfo().GetComponentInfo<ConditionLockBlockInfo>();
    }

    void Initialize() override;
    void ShowProgress();
    void ShowLeftovers();
    void Open();

    ConditionLockSaveData saved;
    BlockWait opening{*this, "BlockUI_Timer_Box", [this] { Open(); }}; // its timer is kept when it is over
    Ref<BlockUI> bar;                                                  // there while something is wanted
    Ref<UIConditionLockLeftover> leftovers;
};
