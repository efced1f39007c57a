/*
 * Binds three HUD displays to the events of EnergyManager: the energy counter, the time to the
 * next charge and the time of free energy. Start and stop events switch layers on and off, and
 * timer events write the remaining seconds as a clock. Each display registers itself as the owner
 * of its listeners.
 */
#include "game/economy/UIEnergyDisplays.h"

#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/economy/EnergyManager.h"

REGISTER(UIGoodsDisplay_Energy, chargeLayer, infinityLayer, infinityImage)
REGISTER(UIEnergyChargeTimeDisplay, root, label, format)
REGISTER(UIEnergyInfinityTimeDisplay, root, label)

void UIGoodsDisplay_Energy::Started() {
    UIGoodsDisplay_Text::Started();
    auto energy = EnergyManager::Instance();
    energy->infinityStartEvent.Add(this, [this] { SetInfinite(true); });
    energy->infinityStopEvent.Add(this, [this] { SetInfinite(false); });
    // Comes after both listeners are added, so that they hear what it may raise.
    energy->RefreshInfinityTime();
}

void UIGoodsDisplay_Energy::SetInfinite(bool infinite) {
    // Only the step from hidden to shown is animated; a repeated start leaves the scales alone.
    if (infinite && !infinityLayer->Active()) {
        infinityImage->scale = {1.4f, 1.4f};
        Tween::Scale(*infinityImage, 1, 0.3f);
        Tween::Scale(*object, 1.1f, 0.05f).Yoyo(2);
    }
    infinityLayer->SetActive(infinite);
    chargeLayer->SetActive(!infinite);
    count->object->SetActive(!infinite);
}

void UIEnergyChargeTimeDisplay::Created() {
    auto energy = EnergyManager::Instance();
    energy->chargeStartEvent.Add(this, [this] { Show(true); });
    energy->chargeStopEvent.Add(this, [this] { Show(false); });
    energy->chargeTimerEvent.Add(this, [this](int seconds) {
        std::string time = TimeFormatter::ToClockText(seconds);
        label->text = format.empty() ? time : TextHelper::GetFormatText(format, time);
    });
    // The events tell of changes only, so a charge that is already running has to be asked for.
    Show(energy->IsCharging());
}

void UIEnergyChargeTimeDisplay::Show(bool charging) {
    // An old time must not stand there until the next timer event.
    label->text.clear();
    root->SetActive(charging);
}

void UIEnergyInfinityTimeDisplay::Created() {
    auto energy = EnergyManager::Instance();
    energy->infinityStartEvent.Add(this, [this] { root->SetActive(true); });
    energy->infinityStopEvent.Add(this, [this] { root->SetActive(false); });
    energy->infinityTimerEvent.Add(this, [this](int seconds) { label->text = TimeFormatter::ToClockText(seconds); });
}
