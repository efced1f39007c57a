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

// The bubble over the neighbour who waits for something. There is one at a time.
class UIOutGameObjectQuestMark : public Component {
    COMPONENT(UIOutGameObjectQuestMark, Component)

public:
    void SetMissionState(int missionCount, int clearedCount);

private:
    void Created() override;

    Ref<SceneObject> questNewIcon, questProceedingIcon, questCompletedIcon;
};
