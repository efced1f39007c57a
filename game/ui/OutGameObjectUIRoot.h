#pragma once

#include "game/core/Singleton.h"

// Holds what the UI shows over things in the town.
class OutGameObjectUIRoot : public ComponentSingleton<OutGameObjectUIRoot> {
    COMPONENT(OutGameObjectUIRoot, ComponentSingleton<OutGameObjectUIRoot>)

public:
    // Made from a layout; none if that is wrong.
    SceneObject* MakeUIObject(SceneObject& target, const std::string& key);
    void RemoveAllUIObject();

private:
    bool KeepAcrossScenes() const override { return false; }
};
