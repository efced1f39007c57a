/*
 * Makes a UI object below its own and ties its position to the target's, adding the component for
 * that if the layout has none.
 */
#include "game/ui/OutGameObjectUIRoot.h"

#include "game/ui/AddressableInstantiator.h"
#include "game/ui/TargetAndUIPositionSync.h"

REGISTER(OutGameObjectUIRoot)

SceneObject* OutGameObjectUIRoot::MakeUIObject(SceneObject& target, const std::string& key) {
    SceneObject* made = AddressableInstantiator::Instantiate(key, object);
    if (made) made->GetOrAdd<TargetAndUIPositionSync>().PositionSyncStart(target, *made);
    return made;
}
