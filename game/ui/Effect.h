#pragma once

#include "engine/base/Math.h"

#include <string>

// Shows an effect of content/layouts/effects at a place in the world, larger or smaller. It goes by itself.
void ShowEffect(const std::string& name, Vec2 position, float size = 1);
