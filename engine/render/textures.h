// The textures that materials name (woods, skies). Each is painted by a shader, as data/textures.yaml tells,
// when the first material needs it.
#pragma once

#include <epoxy/gl.h>

#include "engine/render/material.h"

class Textures {
public:
    Textures();
    ~Textures();

    // Have the texture ready to be bound. Changes the shader, the viewport and the frame drawn to. Throws
    // std::runtime_error when there is no texture of that name.
    void prepare(const std::string& name);
    // Put a texture on a unit; none for an unknown name.
    void bind(std::string_view name, int unit) const;

private:
    struct Texture {
        GLenum kind = GL_TEXTURE_2D;
        GLuint id = 0;
    };

    Texture paint(const Material& recipe) const;

    Materials recipes;
    std::map<std::string, Texture, std::less<>> painted;
    GLuint canvas = 0;
};
