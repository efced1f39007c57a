#pragma once

#include "engine/scene/SceneObject.h"

// What stands above a board and asks for blocks: the washing line, or somebody's letter.
class IInGameWishes {
public:
    virtual ~IInGameWishes() = default;
    // A wish whose things are there, or whoever waits when all is done; none while there is something to merge for.
    virtual SceneObject* WaitsForTap() const = 0;
    // Who takes what is asked for.
    virtual SceneObject& Taker() const = 0;

    inline static Ref<IInGameWishes> ofScene; // puts itself here when it comes to life
};
