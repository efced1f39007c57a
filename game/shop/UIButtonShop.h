#pragma once

#include "engine/scene/SceneObject.h"
#include "game/ui/Watcher.h"

// The shop's button in the HUD, once the player has come so far. It says when there is something for nothing, or when
// something costs less.
class UIButtonShop : public Watcher {
    COMPONENT(UIButtonShop, Watcher)

private:
    void Refresh() override;
    void OnClickShop();

    Ref<SceneObject> root, notiObj, discountObj;
};
