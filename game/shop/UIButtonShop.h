#pragma once

#include "engine/scene/SceneObject.h"

// The shop's button in the HUD, once the player has come so far. It says when there is something for nothing, or when
// something costs less.
class UIButtonShop : public Component {
    COMPONENT(UIButtonShop, Component)

private:
    void Enabled() override { StartRoutine(Watch()); } // films hide the HUD
    Routine Watch();
    void OnClickShop();

    Ref<SceneObject> root, notiObj, discountObj;
};
