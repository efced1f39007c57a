#pragma once

#include "engine/scene/Component.h"

// Keeps an object of the UI over a thing in the world, such as a sign over a house, and goes with it.
class TargetAndUIPositionSync : public Component {
    COMPONENT(TargetAndUIPositionSync, Component)

public:
    void PositionSyncStart(SceneObject& target, SceneObject& uiObject);
    SceneObject* Target() const { return target; }

private:
    void BeforeDraw() override;

    bool inSight = false;      // it steps in from the screen's edge
    bool staysInSight = false; // it waits there for what is far away

    Ref<SceneObject> target, uiObject;
    bool isStarted = false;
};
