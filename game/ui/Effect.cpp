#include "game/ui/Effect.h"

#include "game/ui/AddressableObjectPools.h"

void ShowEffect(const std::string& name, Vec2 position) {
    if (SceneObject* effect = AddressableObjectPools::Get("effects/" + name)) effect->SetWorldPosition(position);
}
