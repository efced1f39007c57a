#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <vector>

// Pixels in memory: red, green, blue and opacity, premultiplied, rows from the top down.
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;

    Pixels() = default;
    Pixels(int width, int height) : width(width), height(height), pixels(size_t(width) * height * 4) {}
    uint8_t* At(int x, int y) { return &pixels[(size_t(y) * width + x) * 4]; }
    const uint8_t* At(int x, int y) const { return &pixels[(size_t(y) * width + x) * 4]; }

    // Smaller, each pixel the average of those that it stands for.
    Pixels Shrunk(int toWidth, int toHeight) const;

    // None if there is no such file or it can't be read.
    static std::optional<Pixels> Load(const std::filesystem::path& file);
    // As PNG, or as JPEG if it is called so. False if it can't be written.
    bool Save(const std::filesystem::path& file) const;
};
