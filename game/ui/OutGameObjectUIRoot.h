#pragma once

#include "engine/ui/UiEvents.h"
#include "game/core/Singleton.h"

// Holds what the UI shows over things in the town. That wants taps alone; drags and the wheel are the camera's,
// wherever they begin.
class OutGameObjectUIRoot : public ComponentSingleton<OutGameObjectUIRoot>, public IDrag {
    COMPONENT(OutGameObjectUIRoot, ComponentSingleton<OutGameObjectUIRoot>)

public:
    // Made from a layout; none if that is wrong.
    SceneObject* MakeUIObject(SceneObject& target, const std::string& key);
    void Drag(Pointer&) override {} // it is no tap any more

private:
    bool KeepAcrossScenes() const override { return false; }
};
