#pragma once

#include "game/blocks/components/BlockWait.h"

// A chest. It has to be opened, which takes its time, before the block's producer can work. The player opens one chest
// at a time, those in the bag included.
class BoxBlockComponent : public BlockComponentBase,
                          public IOnSelect,
                          public IOnSaveAndLoad,
                          public IOnTimer,
                          public IWaitTimer {
    COMPONENT(BoxBlockComponent, BlockComponentBase)

public:
    enum class BoxOpenState { Closed, Opening, Open };
    BoxOpenState CurrentBoxState() const;
    static bool HasOpeningBox() { return OpeningBox(); }

    void OnSelect() override;
    void OnPause() override { opening.Pause(); }
    void OnResume() override { opening.Resume(); }
    std::optional<double> GetWaitSeconds() const override { return opening.GetWaitSeconds(); }
    void RemoveWaitSeconds(double seconds) override { opening.RemoveWaitSeconds(seconds); }
    std::optional<ComponentSaveData> OnSave() override;
    void OnLoad(const ComponentSaveData& data) override;

private:
    void Initialize() override;
    void Deinitialize() override { std::erase(all, this); }
    const BoxBlockInfo& Info() const { return *block->GetBlockInfo().GetComponentInfo<BoxBlockInfo>(); }
    void BeginOpening();
    void Open();

    static BoxBlockComponent* OpeningBox();
    inline static std::vector<BoxBlockComponent*> all;

    BlockWait opening{*this, "BlockUI_Timer_Box", [this] { Open(); }}; // its timer is kept when it is over
};

// Keeps a new block from producing and from being used for a while. Under a wrapping its time stands still.
class TimeLockBlockComponent : public BlockComponentBase,
                               public IOnSelect,
                               public IOnSaveAndLoad,
                               public IOnTimer,
                               public IWaitTimer {
    COMPONENT(TimeLockBlockComponent, BlockComponentBase)

public:
    void OnSelect() override;
    void OnPause() override;
    void OnResume() override;
    std::optional<double> GetWaitSeconds() const override { return lock.GetWaitSeconds(); }
    void RemoveWaitSeconds(double seconds) override { lock.RemoveWaitSeconds(seconds); }
    std::optional<ComponentSaveData> OnSave() override;
    void OnLoad(const ComponentSaveData& data) override;

private:
    void Initialize() override;
    void WakeUp();
    void FollowWaitState();

    BlockWait lock{*this, "BlockUI_Timer_Box", [this] { WakeUp(); }}; // its timer is kept when it is over
    bool parked = false;
};
