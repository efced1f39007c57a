#pragma once

#include "engine/scene/Callback.h"
#include "engine/scene/Component.h"
#include "game/core/UserGoodsKind.h"

#include <memory>
#include <string>

// A handful of small pictures, as a rule of goods, that pop up in a ring around a point and then fly, one after
// another, to where they are counted.
struct GoodsIconFlight {
    std::string picture;
    int count = 1;
    Vec2 from, to;                // in the world
    float radius = 25;            // of the ring; a single one pops up in its middle
    float interval = 0.05f;       // seconds from one to the next
    Callback<> onFirstEnd, onEnd; // the first one has arrived, the last one has

    // With a radius in the world's units.
    static void Play(Component& host, GoodsIconFlight flight) { host.StartRoutine(Fly(std::move(flight), nullptr)); }
    // In those of the canvas, above popups.
    static void PlayUI(Component& host, GoodsIconFlight flight);
    // From a place on the board to a counter, if that can be seen: it goes on with the first one. What lets it wait
    // ends with the last one.
    static void PlayTo(UserGoodsKind counter, int count, Vec2 from, std::shared_ptr<const void> waiting);

private:
    static Routine Fly(GoodsIconFlight flight, SceneObject* parent);
};
