#pragma once

#include "engine/scene/Ref.h"

#include <functional>

// What somebody wants done later, and who: {this, [this] { Refresh(); }}. It isn't done if he has gone by then. A
// function that holds nothing needs no owner.
template <class... Args>
class Callback {
public:
    Callback() = default;
    Callback(const Object* owner, std::function<void(Args...)> action)
        : isOwned(true), owner(owner), action(std::move(action)) {}
    template <std::convertible_to<void (*)(Args...)> Function>
    Callback(Function action) : action(static_cast<void (*)(Args...)>(action)) {}

    // Whether there is something to do, and still somebody who wants it.
    explicit operator bool() const { return action && (!isOwned || owner); }
    void operator()(Args... args) const {
        if (*this) action(args...);
    }

private:
    bool isOwned = false;
    Ref<const Object> owner;
    std::function<void(Args...)> action;
};
