#pragma once

#include "game/ui/Watcher.h"

// The town's way to the map. It comes with the story, once, and then says when somebody is back.
class OutgameExploreButton : public Watcher {
    COMPONENT(OutgameExploreButton, Watcher)

public:
    void ButtonDirection(); // slides in, for good
    SceneObject* Button() const { return root; }

private:
    void Refresh() override;
    void OnClick();

    Ref<SceneObject> root, newObject;
};
