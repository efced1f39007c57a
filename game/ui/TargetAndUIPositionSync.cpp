#include "game/ui/TargetAndUIPositionSync.h"

REGISTER(TargetAndUIPositionSync)

void TargetAndUIPositionSync::PositionSyncStart(SceneObject& followed, SceneObject& moved) {
    target = &followed;
    uiObject = &moved;
    isStarted = true;
}

void TargetAndUIPositionSync::BeforeDraw() {
    if (!isStarted) return;
    if (target && uiObject)
        uiObject->SetWorldPosition(target->WorldPosition());
    else
        object->Destroy();
}
