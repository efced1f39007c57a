#pragma once

#include "engine/animation/Ease.h"

#include <optional>
#include <vector>

struct CurveKey {
    float time = 0, value = 0;
    float in = 0, out = 0;    // the slopes before and after it
    std::optional<Ease> ease; // comes here like this, whatever the slopes
};

// A value that changes over time: cubic between its keys, still before the first and after the last.
struct Curve {
    std::vector<CurveKey> keys;

    float At(float time) const;
    float End() const { return keys.empty() ? 0 : keys.back().time; }
    // Sets the slopes so that it runs evenly through its keys and never past them.
    void Smooth();
};
