/*
 * Borrows an effect from the object pools and sets its place and scale; size 1 becomes a scale of
 * 0.01.
 */
#include "game/ui/Effect.h"

#include "game/ui/AddressableObjectPools.h"

void ShowEffect(const std::string& name, Vec2 position, float size) {
    SceneObject* effect = AddressableObjectPools::Get("effects/" + name);
    if (!effect) return;
    effect->SetWorldPosition(position);
    effect->scale = Vec2{size, size} / 100; // of the UI's units
}
