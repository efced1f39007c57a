#pragma once

#include "engine/scene/Component.h"

#include <vector>

class BlockComponentBase;

// The components of one block. The older ones act first.
class BlockActionRegistry {
public:
    // False if the block has one of the same family already: a block is one producer, one item and so on.
    bool Register(BlockComponentBase& component);
    void Unregister(BlockComponentBase& component) { std::erase(components, &component); }

    bool HasComponentType(const ComponentType& type) const;

    // Every component that implements the interface.
    template <class Interface>
    std::vector<Ref<Interface>> Handlers() const {
        std::vector<Ref<Interface>> handlers;
        for (BlockComponentBase* component : components)
            if (auto handler = dynamic_cast<Interface*>(component)) handlers.push_back(handler);
        return handlers;
    }

    // Hands them to the action. They may come and go meanwhile, and one that throws keeps no other from acting.
    template <class Interface, class Action>
    void Dispatch(Action action) const {
        for (auto& handler : Handlers<Interface>())
            if (handler)
                Contain([&] { return Object::Describe(dynamic_cast<Component*>(handler.Get())); },
                        [&] { action(*handler); });
    }

private:
    std::vector<BlockComponentBase*> components;
};
