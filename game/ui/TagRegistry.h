#pragma once

#include "engine/scene/SceneObject.h"

#include <map>
#include <string>
#include <vector>

// Finds what stands somewhere in the scene by a key: TagRegistry::Get<UIGoodsDisplay>("Energy_Display").
class TagRegistry {
public:
    // Until the object is destroyed.
    static void Register(const std::string& key, SceneObject& object);

    // On the first of the objects with this key that has a `T`, or none.
    template <class T>
    static T* Get(const std::string& key) {
        for (auto& object : objects[key])
            if (T* found = object ? object->template Get<T>() : nullptr) return found;
        return nullptr;
    }

private:
    inline static std::map<std::string, std::vector<Ref<SceneObject>>> objects;
};

template <>
SceneObject* TagRegistry::Get(const std::string& key);

// Registers its object once that has been active: <AutoTag tagKey="Energy_Display"/>
class AutoTag : public Component {
    COMPONENT(AutoTag, Component)

public:
    std::string tagKey;

private:
    void Created() override { TagRegistry::Register(tagKey, *object); }
};
