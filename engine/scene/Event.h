#pragma once

#include "engine/base/Contain.h"
#include "engine/scene/Ref.h"

#include <functional>
#include <memory>
#include <vector>

// A list of listeners, called in the order in which they were added. It runs over a snapshot: listeners that come or go
// meanwhile take effect with the next call. A listener ends with its owner; one that throws doesn't keep the others
// from hearing.
template <class... Args>
class Event {
public:
    using Handler = std::function<void(Args...)>;

    void Add(Object* owner, Handler handler) { Add(Listener{owner, owner, std::move(handler)}); }
    template <class T>
    void Add(T* owner, void (T::*handler)(Args...)) {
        Add(owner, [owner, handler](Args... args) { (owner->*handler)(args...); });
    }
    // For owners that outlive the event, or that remove themselves.
    void Add(Handler handler) { Add(Listener{nullptr, nullptr, std::move(handler)}); }
    // Takes away all that this owner added.
    void Remove(const Object* owner) {
        std::erase_if(listeners, [&](const auto& listener) { return listener->key == owner; });
    }
    void Clear() { listeners.clear(); }
    bool Empty() const { return listeners.empty(); }

    void operator()(Args... args) const {
        const auto snapshot = listeners;
        for (const auto& listener : snapshot)
            if (!listener->key || listener->owner)
                Contain([&] { return "A listener of " + Object::Describe(listener->owner); },
                        [&] { listener->handler(args...); });
    }

private:
    struct Listener {
        const Object* key; // only compared
        Ref<Object> owner;
        Handler handler;
    };
    void Add(Listener listener) {
        // Before the list grows it lets go of those whose owners are gone.
        if (listeners.size() == listeners.capacity())
            std::erase_if(listeners, [](const auto& old) { return old->key && !old->owner; });
        listeners.push_back(std::make_shared<const Listener>(std::move(listener)));
    }

    std::vector<std::shared_ptr<const Listener>> listeners;
};
