#pragma once

#include "engine/scene/SceneObject.h"

#include <string>

// Makes objects from layouts whose keys stand in tables and saves. A wrong one is logged and gives none, where
// `Layouts::Create` would stop the game.
struct AddressableInstantiator {
    static SceneObject* Instantiate(const std::string& key, SceneObject* parent = nullptr);

    template <class T>
    static T* Instantiate(const std::string& key, SceneObject* parent = nullptr) {
        SceneObject* made = Instantiate(key, parent);
        return made ? made->Get<T>() : nullptr;
    }
};
