// A picture in memory: widgets, textures and screenshots.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Rows run from the top; a pixel is red, green, blue, alpha with colours not multiplied by alpha.
struct Image {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> pixels;

    Image() = default;
    Image(int w, int h) : width(w), height(h), pixels(static_cast<size_t>(w) * h * 4) {}
    uint8_t* at(int x, int y) { return &pixels[(static_cast<size_t>(y) * width + x) * 4]; }
    const uint8_t* at(int x, int y) const { return &pixels[(static_cast<size_t>(y) * width + x) * 4]; }
};

// Write the picture as a PNG file; false when that fails.
bool savePng(const Image& image, const std::string& path);

// The picture in a PNG or JPEG file. Nothing when it is neither, is damaged, is larger than allowed,
// or is made to take long.
std::optional<Image> decodeImage(std::string_view file, int maxWidth, int maxHeight);
