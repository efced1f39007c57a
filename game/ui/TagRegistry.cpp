/*
 * Keeps lists of objects by key; destroyed ones are dropped from a list when another object joins
 * it.
 */
#include "game/ui/TagRegistry.h"

REGISTER(AutoTag, tagKey)

void TagRegistry::Register(const std::string& key, SceneObject& object) {
    auto& list = objects[key];
    std::erase_if(list, [](auto& old) { return !old; });
    list.push_back(&object);
}

template <>
SceneObject* TagRegistry::Get(const std::string& key) {
    for (auto& object : objects[key])
        if (object) return object;
    return nullptr;
}
