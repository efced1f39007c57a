#pragma once

#include "engine/scene/SceneObject.h"

#include <string>

// Keeps short-lived objects, such as effects and notices, for their next use in the same scene. They are made from
// layouts, and bear their keys as names until they come back.
class AddressableObjectPools {
public:
    // It is active and hangs in no parent. There is none while a scene loads, which would lose it, and while the game
    // ends.
    static SceneObject* Get(const std::string& key);
    template <class T>
    static T* Get(const std::string& key) {
        SceneObject* object = Get(key);
        return object ? object->Get<T>() : nullptr;
    }

    static void Release(SceneObject* object);

    static constexpr int maximum = 100; // that rest at a time, of one key

private:
    inline static Ref<SceneObject> resting; // the object below which they do
};

// Goes back to its pool a while after each time it appears.
class PoolableAddressableObjectAutoDestroy : public Component {
    COMPONENT(PoolableAddressableObjectAutoDestroy, Component)

public:
    float destroyTime = 1; // in seconds

private:
    void Enabled() override;
    Routine ReleaseLater();
};
