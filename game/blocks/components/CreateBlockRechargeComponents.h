#pragma once

#include "game/blocks/components/BlockWait.h"
#include "game/blocks/components/CreateBlockComponent.h"

// A producer that rests when it is used up, and then is full again. Some also win back single uses before that.
class CreateBlockRechargeComponent : public CreateBlockComponent,
                                     public IOnSelect,
                                     public IOnDoubleTap,
                                     public IOnTimer,
                                     public IWaitTimer {
    COMPONENT(CreateBlockRechargeComponent, CreateBlockComponent)

public:
    void OnSelect() override;
    void OnDoubleTab() override;
    void OnPause() override;
    void OnResume() override;
    std::optional<double> GetWaitSeconds() const override { return rest.GetWaitSeconds(); }
    void RemoveWaitSeconds(double seconds) override { rest.RemoveWaitSeconds(seconds); }
    std::optional<ComponentSaveData> OnSave() override;
    void OnLoad(const ComponentSaveData& data) override;

protected:
    void Initialize() override;
    void OnUsedUp() override { rest.Begin(RechargeInfo().rechargeTime); }

private:
    const CreateBlockInfo_Recharge& RechargeInfo() const {
        return *block->GetBlockInfo().FindComponentInfo<CreateBlockInfo_Recharge>();
    }
    void Refill();
    void OnUseCountChange() override;
    Routine AutoCharge();

    BlockWait rest{*this, "BlockUI_Timer_CreaterRecharge", [this] { Refill(); }};
    std::optional<PausableChargeTimer> autoCharge; // while it is partly used
    RoutineHandle autoCharging;
};

// One that rests only so many times. Then it becomes another block.
class CreateBlockCountRechargeComponent : public CreateBlockRechargeComponent {
    COMPONENT(CreateBlockCountRechargeComponent, CreateBlockRechargeComponent)

public:
    std::optional<ComponentSaveData> OnSave() override;
    void OnLoad(const ComponentSaveData& data) override;

private:
    void OnUsedUp() override;

    int rechargeCount = 0;
};
