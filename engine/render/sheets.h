// Draws flat pictures over a frame, and keeps their textures.
#pragma once

#include <epoxy/gl.h>

#include <span>
#include <unordered_map>

#include "engine/render/renderer.h"
#include "engine/render/shader.h"

class SheetPainter {
public:
    ~SheetPainter();

    void draw(std::span<const Sheet> sheets, int width, int height);
    // Call this before an image is freed: textures are found by its address, and a new image there
    // with the same size and version would show the old picture.
    void release(const Image* image);

private:
    struct Kept {
        GLuint texture = 0;
        int version = 0;
        int width = 0;
        int height = 0;
    };

    void bind(const Sheet& sheet);

    Shader shader{"sheet"};
    std::unordered_map<const Image*, Kept> textures;
};
