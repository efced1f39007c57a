#pragma once

#include "engine/scene/Component.h"
#include "game/explore/ExploreInfoManager.h"

// The town's way to the map. It comes with the story, once, and then says when somebody is back.
class OutgameExploreButton : public Component {
    COMPONENT(OutgameExploreButton, Component)

public:
    void ButtonDirection(); // slides in, for good
    SceneObject* Button() const { return root; }

private:
    void Enabled() override { StartRoutine(Watch()); } // films hide the HUD
    Routine Watch();
    void OnClick();

    Ref<SceneObject> root, newObject;
};
