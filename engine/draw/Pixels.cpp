/*
 * Loads, shrinks and saves images in the one form that the rest works with: four bytes a pixel,
 * premultiplied, rows without gaps. Load converts whatever the library decodes and multiplies the
 * colours by their opacity, Shrunk can therefore average all four channels alike, and Save divides
 * the opacity out again, as image files expect. Failures come back as an empty optional or false.
 */
#include "engine/draw/Pixels.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <cstring>
#include <memory>

namespace {
using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
}

std::optional<Pixels> Pixels::Load(const std::filesystem::path& file) {
    // By itself the library looks for its decoders with the first image, which several threads might do at once.
    [[maybe_unused]] static const int decoders = IMG_Init(IMG_INIT_WEBP | IMG_INIT_PNG | IMG_INIT_JPG);
    Surface loaded(IMG_Load(file.c_str()), SDL_FreeSurface);
    if (!loaded) return {};
    Surface surface(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
    if (!surface) return {};
    Pixels image(surface->w, surface->h);
    for (int y = 0; y < image.height; ++y) {
        // Row by row, because a surface's rows may be padded: pitch can be more than width * 4.
        std::memcpy(image.At(0, y), (const uint8_t*)surface->pixels + size_t(y) * surface->pitch,
                    size_t(image.width) * 4);
        for (int x = 0; x < image.width; ++x) {
            uint8_t* pixel = image.At(x, y);
            // Adding 127 rounds to the nearest: 200 at opacity 128 becomes (25600 + 127) / 255 =
            // 100.
            for (int i = 0; i < 3; ++i) pixel[i] = uint8_t((pixel[i] * pixel[3] + 127) / 255);
        }
    }
    return image;
}

Pixels Pixels::Shrunk(int toWidth, int toHeight) const {
    Pixels smaller(toWidth, toHeight);
    const float wide = float(width) / float(toWidth), high = float(height) / float(toHeight);
    // How much of a pixel lies between two places.
    auto share = [](int pixel, float from, float to) {
        // For a target pixel that spans 1.5 to 3, source pixel 1 counts 0.5 and pixel 2 counts 1.
        return std::min(to, float(pixel + 1)) - std::max(from, float(pixel));
    };
    for (int toY = 0; toY < toHeight; ++toY)
        for (int toX = 0; toX < toWidth; ++toX) {
            const float left = float(toX) * wide, right = left + wide, top = float(toY) * high, bottom = top + high;
            float sums[4]{};
            for (int y = int(top); y < std::min(height, int(std::ceil(bottom))); ++y)
                for (int x = int(left); x < std::min(width, int(std::ceil(right))); ++x)
                    for (int i = 0; i < 4; ++i)
                        sums[i] += float(At(x, y)[i]) * share(x, left, right) * share(y, top, bottom);
            // The weights add up to wide * high, so this is the average; 0.5 rounds it.
            for (int i = 0; i < 4; ++i)
                smaller.At(toX, toY)[i] = uint8_t(std::min(sums[i] / (wide * high) + 0.5f, 255.f));
        }
    return smaller;
}

bool Pixels::Save(const std::filesystem::path& file) const {
    Pixels plain = *this;
    // Opacity 0 would divide by zero, and 255 needs no change. The limit of 255 catches colours
    // that rounding left above their opacity.
    for (size_t i = 0; i < plain.pixels.size(); i += 4)
        if (int alpha = plain.pixels[i + 3]; alpha > 0 && alpha < 255)
            for (size_t k = i; k < i + 3; ++k)
                plain.pixels[k] = uint8_t(std::min(255, (plain.pixels[k] * 255 + alpha / 2) / alpha));
    // The surface only borrows the memory of plain, which has to live until the file is written.
    Surface surface(
        SDL_CreateRGBSurfaceWithFormatFrom(plain.pixels.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    if (!surface) return false;
    return (file.extension() == ".jpg" ? IMG_SaveJPG(surface.get(), file.c_str(), 92)
                                       : IMG_SavePNG(surface.get(), file.c_str())) == 0;
}
