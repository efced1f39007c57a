#pragma once

#include "engine/draw/Atlas.h"

// Files have more detail than is seen of most pictures, so a picture's images are half as large, a quarter of the
// memory. This is the one to draw with so many pixels: where the half would look soft, the whole file's image, which
// may still have to come.
Atlas::Item& SharpImage(Atlas::Item& image, float pixels);
