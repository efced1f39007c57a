#pragma once

#include "game/core/Singleton.h"
#include "game/town/OutGameObject.h"

#include <map>

// Everything in the town that has an id. Several may share one, such as a building that stands in two versions of which
// one is switched on.
class OutGameObjectRegistry : public Singleton<OutGameObjectRegistry> {
public:
    void Register(OutGameObject& object);
    void Unregister(OutGameObject& object);

    // The first one of that id that is switched on, or none.
    OutGameObject* Find(const std::string& id) const;
    // One for each id.
    std::vector<OutGameObject*> GetActiveObjects() const;

private:
    std::map<std::string, std::vector<OutGameObject*>> objects;
};
