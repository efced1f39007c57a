#pragma once

#include <memory>

// Holds what a C library has made and ends it with the library's own function: Owned<SDL_Window, SDL_DestroyWindow>.
template <auto Delete>
struct Deleter {
    void operator()(auto* object) const { Delete(object); }
};
template <class T, auto Delete>
using Owned = std::unique_ptr<T, Deleter<Delete>>;
