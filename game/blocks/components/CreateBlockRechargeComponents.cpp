/*
 * Lets a used-up producer rest on a timer until it is filled again, and gives a partly used one
 * its uses back bit by bit. The two exclude each other: OnUseCountChange runs the automatic
 * charging only while the count is above zero and below the limit. The last class recharges a
 * limited number of times and then turns into another block. Each class adds its own entry to the
 * data that its base saves and loads the base first.
 */
#include "game/blocks/components/CreateBlockRechargeComponents.h"

#include "game/blocks/BlockFactory.h"
#include "game/core/AppEventName.h"
#include "game/core/Features.h"
#include "game/core/KeyValueSaveData.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"

REGISTER(CreateBlockRechargeComponent)
REGISTER(CreateBlockCountRechargeComponent)

void CreateBlockRechargeComponent::Initialize() {
    CreateBlockComponent::Initialize();
    // A rest that was saved goes on; a block that was loaded used up but without a timer begins
    // one now.
    if (rest.timer)
        rest.Continue();
    else if (IsUsedUp())
        rest.Begin(RechargeInfo().rechargeTime);
    // Loading sets the count without SetUseCount, so the charging has to be started by hand.
    OnUseCountChange();
}

void CreateBlockRechargeComponent::Refill() {
    // Initialize and OnDoubleTab take any timer for a rest, even a finished one, so it has to go.
    rest.timer.reset();
    SetUseCount(0);
}

void CreateBlockRechargeComponent::OnUseCountChange() {
    auto& info = RechargeInfo();
    if (UseCount() == 0 || IsUsedUp() || !info.autoChargeTime || !info.autoChargeCount) {
        autoCharge.reset();
        return autoCharging.Stop();
    }
    // Further uses keep the charge that is under way. It starts over only if there is none or the
    // table now has another time.
    if (!autoCharge || autoCharge->chargeSecond != *info.autoChargeTime)
        autoCharge = PausableChargeTimer(Instant::Now(), *info.autoChargeTime);
    if (!autoCharge->IsPaused() && autoCharging.Done()) autoCharging = StartRoutine(AutoCharge());
}

Routine CreateBlockRechargeComponent::AutoCharge() {
    // Puts off the first change of the count until OnUseCountChange, which starts this, has
    // returned and kept the handle.
    co_await NextFrame();
    while (autoCharge && !autoCharge->IsPaused()) {
        // Several charges may have come due at once. With 3 used and 5 charged SetUseCount stops
        // at 0, which also clears autoCharge and so ends the charging.
        SetUseCount(UseCount() - autoCharge->Tick(Instant::Now()).count);
        co_await Seconds(1);
    }
}

void CreateBlockRechargeComponent::OnSelect() {
    if (!BoardScene::inspector || !rest.IsRunning()) return;
    rest.ShowTime(20, "expiry_time_info");
    // The first one is a present.
    auto& flags = KeyValueSaveData::Instance();
    if (Features::currentDayNumber() != 1 || flags.HasKey("FreeRecharge"))
        return rest.OfferEnd(30, "time_remove_recharge", RechargeInfo().pricePerMinute,
                             SpendItem::BLOCK_RECHARGE_INSTANT, "Creater Recharge With Jewel");
    auto fill = [this, &flags] {
        // The rest may have ended by itself before the tap; the present isn't spent then.
        if (!rest.IsRunning()) return;
        SaveDataManager::Instance().SaveTogether([&] {
            flags.SetString("FreeRecharge", "True");
            rest.End();
        });
    };
    AddButton(30, "Free Recharge Button", ButtonColor::Green, TextHelper::GetText("first_charge_free"), fill);
}

void CreateBlockRechargeComponent::OnDoubleTab() {
    if (rest.timer) ShowMessage("guide_message_block_recharge");
}

void CreateBlockRechargeComponent::OnPause() {
    rest.Pause();
    if (autoCharge) autoCharge->Pause();
}

void CreateBlockRechargeComponent::OnResume() {
    rest.Resume();
    if (autoCharge) autoCharge->Resume();
    // AutoCharge leaves its loop when it finds the timer paused, so it may have to be started
    // again.
    OnUseCountChange();
}

std::optional<ComponentSaveData> CreateBlockRechargeComponent::OnSave() {
    auto data = CreateBlockComponent::OnSave();
    // The base always returns data, so it needs no check. The rest's timer is on the first line,
    // the charge timer on the second, as OnLoad reads them.
    data->Data["CreateBlockRechargeComponent"] = ToText(rest.timer) + "\n" + ToText(autoCharge);
    return data;
}

void CreateBlockRechargeComponent::OnLoad(const ComponentSaveData& data) {
    CreateBlockComponent::OnLoad(data);
    rest.Load(data.Read<CountdownTimer>("CreateBlockRechargeComponent"), RechargeInfo().rechargeTime);
    autoCharge = data.Read<PausableChargeTimer>("CreateBlockRechargeComponent", 1);
}

void CreateBlockCountRechargeComponent::OnUsedUp() {
    auto& info = *block->GetBlockInfo().GetComponentInfo<CreateBlockInfo_CountRecharge>();
    // With a lifeCount of 2 it recharges twice and is replaced when it is used up the third time.
    // If the replacement fails, it recharges once more instead of staying empty.
    if (rechargeCount >= info.lifeCount && BlockFactory::Replace(*block, info.changeBlockID)) return;
    rechargeCount++;
    CreateBlockRechargeComponent::OnUsedUp();
}

std::optional<ComponentSaveData> CreateBlockCountRechargeComponent::OnSave() {
    auto data = CreateBlockRechargeComponent::OnSave();
    data->Data["CreateBlockCountRechargeComponent"] = std::to_string(rechargeCount);
    return data;
}

void CreateBlockCountRechargeComponent::OnLoad(const ComponentSaveData& data) {
    CreateBlockRechargeComponent::OnLoad(data);
    rechargeCount = data.Read<int>("CreateBlockCountRechargeComponent").value_or(0);
}
