/*
 * Creates the layout, or logs the ContentError of a bad key and returns null, so callers must
 * check what they get.
 */
#include "game/ui/AddressableInstantiator.h"

#include "engine/base/Content.h"
#include "engine/base/Log.h"
#include "engine/scene/Layout.h"

SceneObject* AddressableInstantiator::Instantiate(const std::string& key, SceneObject* parent) {
    try {
        return &Layouts::Create(key, parent);
    } catch (const ContentError& error) {
        LogError("{}", error.what());
        return nullptr;
    }
}
