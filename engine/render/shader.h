// One program of the graphics card, made from a file in data/shaders.
#pragma once

#include <epoxy/gl.h>

#include <functional>
#include <string>
#include <vector>

#include "engine/render/material.h"

// The units of the textures that shaders read: first the renderer's own, then those of materials.
enum TextureUnit { kShadowMap, kShade, kStudio, kNoise, kMainTex, kReflectTex, kSkyTex };

class Shader {
public:
    // The file's name; "table-glossy" is table.glsl with GLOSSY defined.
    // Throws std::runtime_error with the file's name and the compiler's words when it does not compile.
    explicit Shader(const std::string& name);
    ~Shader();
    Shader(const Shader&) = delete;

    // Draw with it from now on.
    void use() const { glUseProgram(program); }
    // The place of a variable; -1, which takes any value and ignores it, when the shader has none of that
    // name.
    GLint place(const char* variable) const { return glGetUniformLocation(program, variable); }
    // Take over a material's properties; `bind` has to put the texture of that name on the unit. In use only.
    void dress(const Material& material, const std::function<void(std::string_view, int)>& bind) const;

private:
    struct Property {
        std::string name;
        GLint place = -1;
        GLenum type = 0;
        int unit = -1;  // of a texture
    };

    GLuint program;
    std::vector<Property> properties;
};
