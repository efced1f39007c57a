#pragma once

#include "engine/base/Math.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// "#RRGGBB", "#RRGGBBAA" or a name of content/colors.json, the palette of layouts, texts, pictures, clips and
// particles.
std::optional<Color> ParseColor(std::string_view text);

std::vector<std::string> ColorNames();
