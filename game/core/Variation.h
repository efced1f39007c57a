#pragma once

#include <string>

// A thing in another colour and with something more to it has the thing's id and that of the variation:
// "CAT_HAT@SCARF". Pictures, texts and skins make it out of the thing's own.
struct Variation {
    static std::string BaseOf(const std::string& id) { return id.substr(0, id.find('@')); }
};
