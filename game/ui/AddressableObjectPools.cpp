/*
 * Lends objects out by key and takes them back: Release switches one off and hangs it below a
 * shared inactive root, and Get looks there by name before it has a new one made. The component at
 * the end lets its own object go back by itself.
 */
#include "game/ui/AddressableObjectPools.h"

#include "game/core/SceneManager.h"
#include "game/ui/AddressableInstantiator.h"

REGISTER(PoolableAddressableObjectAutoDestroy, destroyTime)

SceneObject* AddressableObjectPools::Get(const std::string& key) {
    if (Run::Ending() || SceneManager::Instance()->IsSceneLoading()) return nullptr;
    for (int i = resting ? resting->ChildCount() : 0; i-- > 0;) {
        SceneObject* object = resting->Child(i);
        if (object->name != key) continue;
        object->SetParent(nullptr);
        object->SetActive(true);
        return object;
    }
    SceneObject* made = AddressableInstantiator::Instantiate(key);
    // Get and the count in Release compare this name, so whoever borrows the object must not
    // rename it.
    if (made) made->name = key;
    return made;
}

void AddressableObjectPools::Release(SceneObject* object) {
    if (!object || object->Destroying()) return;
    if (!resting) {
        resting = &World::Current().root.AddChild("ObjectPoolRoot");
        resting->SetActive(false);
    }
    if (object->Parent() == resting) return LogError("{} is in its pool already", object->name);
    object->SetActive(false);
    // Counted before this one joins: with 99 of its key at rest it becomes the 100th, with 100 it
    // is destroyed.
    if (std::ranges::count(resting->Children(), object->name, &SceneObject::name) < maximum)
        object->SetParent(resting);
    else
        object->Destroy();
}

void PoolableAddressableObjectAutoDestroy::Enabled() { StartRoutine(ReleaseLater()); }

Routine PoolableAddressableObjectAutoDestroy::ReleaseLater() {
    co_await Seconds(destroyTime);
    AddressableObjectPools::Release(object);
}
