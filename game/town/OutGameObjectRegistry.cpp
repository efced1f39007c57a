/*
 * Keeps the town's objects in lists by id, and on each search takes the first one in a list that
 * is active at that moment.
 */
#include "game/town/OutGameObjectRegistry.h"

SINGLETON(OutGameObjectRegistry)

void OutGameObjectRegistry::Register(OutGameObject& object) { objects[object.OutGameObjectID()].push_back(&object); }

void OutGameObjectRegistry::Unregister(OutGameObject& object) {
    // Goes through all the lists instead of looking up the id, so an object is found even if its
    // id is another one by now. Emptied lists stay.
    for (auto& [id, list] : objects) std::erase(list, &object);
}

OutGameObject* OutGameObjectRegistry::Find(const std::string& id) const {
    auto known = objects.find(id);
    if (known == objects.end()) return nullptr;
    for (OutGameObject* object : known->second)
        if (object->object->Active()) return object;
    return nullptr;
}

std::vector<OutGameObject*> OutGameObjectRegistry::GetActiveObjects() const {
    std::vector<OutGameObject*> active;
    for (const auto& [id, list] : objects)
        if (OutGameObject* object = Find(id)) active.push_back(object);
    return active;
}
