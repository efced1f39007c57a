#pragma once

#include "engine/animation/ClipPlayer.h"
#include "game/economy/UIGoodsDisplay.h"

// While energy costs nothing a sign takes the place of its number.
class UIGoodsDisplay_Energy : public UIGoodsDisplay_Text {
    COMPONENT(UIGoodsDisplay_Energy, UIGoodsDisplay_Text)

private:
    void Started() override;
    void SetInfinite(bool infinite);

    Ref<SceneObject> chargeLayer, infinityLayer; // there in one case and the other
    Ref<SceneObject> infinityImage;
};

// The time to the next point of energy. It is there only while there is one to wait for.
class UIEnergyChargeTimeDisplay : public Component {
    COMPONENT(UIEnergyChargeTimeDisplay, Component)

private:
    void Created() override;
    void Show(bool charging);

    Ref<SceneObject> root;
    Ref<Label> label;
    std::string format; // the key of the text around the time, if there is one
};

// How long energy still costs nothing.
class UIEnergyInfinityTimeDisplay : public Component {
    COMPONENT(UIEnergyInfinityTimeDisplay, Component)

private:
    void Created() override;

    Ref<SceneObject> root;
    Ref<Label> label;
};
