/*
 * Builds a linked program from a named GLSL file, then hands materials' values to it. The
 * constructor splits the name, compiles both stages from the same text under different defines,
 * links them and asks the driver for the active uniforms. Known textures get their fixed units
 * there, once, and uniforms whose names start with an underscore are remembered. dress() walks
 * that list for a material while the program is in use.
 */
#include "engine/render/shader.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <stdexcept>

#include "engine/base/files.h"

namespace {

// In the order of TextureUnit.
constexpr std::array kTextures{"shadowMap", "shade", "studio", "noise", "_MainTex", "_ReflectTex", "_Tex"};

std::string readShader(const std::string& name) {
    const auto file = programFile("data/shaders/" + name + ".glsl");
    const auto text = readFile(file);
    if (!text) throw std::runtime_error(file.string() + ": cannot be read");
    return *text;
}

std::string define(std::string word) {
    std::ranges::transform(word, word.begin(), [](unsigned char c) { return std::toupper(c); });
    return word.empty() ? "" : "#define " + word + "\n";
}

}  // namespace

Shader::Shader(const std::string& name) : program(glCreateProgram()) {
    const std::string file = name.substr(0, name.find('-'));
    // For "table" the file takes all 5 characters, and min() holds the start at 5 instead of 6,
    // where substr would throw; the variant is then empty and define() adds no line for it.
    const std::string variant = name.substr(std::min(name.size(), file.size() + 1));
    char log[2000] = "";
    GLint fine = 0;
    for (const bool vertex : {true, false}) {
        // Both stages live in one file, each behind its own condition, after what all files share.
        const std::string text = "#version 300 es\n" + define(vertex ? "vertex" : "") + define(variant) +
                                 readShader("common") + "\n#line 1\n" + readShader(file);
        const char* source = text.c_str();
        const GLuint stage = glCreateShader(vertex ? GL_VERTEX_SHADER : GL_FRAGMENT_SHADER);
        glShaderSource(stage, 1, &source, nullptr);
        glCompileShader(stage);
        glAttachShader(program, stage);
        glGetShaderiv(stage, GL_COMPILE_STATUS, &fine);
        if (!fine) glGetShaderInfoLog(stage, sizeof log, nullptr, log);
        // Only marks the stage: it lives on while attached to the program. Its log has to be read
        // before this.
        glDeleteShader(stage);
        if (!fine) break;
    }
    if (fine) {
        glLinkProgram(program);
        glGetProgramiv(program, GL_LINK_STATUS, &fine);
        if (!fine) glGetProgramInfoLog(program, sizeof log, nullptr, log);
    }
    if (!fine) {
        glDeleteProgram(program);
        throw std::runtime_error("data/shaders/" + file + ".glsl: " + log);
    }

    // glUniform1i below writes to the program in use, so this has to come first.
    use();
    if (const GLuint frame = glGetUniformBlockIndex(program, "Frame"); frame != GL_INVALID_INDEX)
        glUniformBlockBinding(program, frame, 0);
    GLint count = 0;
    glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; i++) {
        char called[100];
        GLint length = 0;
        Property property;
        glGetActiveUniform(program, static_cast<GLuint>(i), sizeof called, nullptr, &length, &property.type,
                           called);
        property.name = called;
        property.place = place(called);
        const auto texture = std::ranges::find(kTextures, property.name);
        if (texture != kTextures.end()) {
            // The index is the unit: "noise" is at 3, which is kNoise. The array and the enum must
            // change together.
            property.unit = static_cast<int>(texture - kTextures.begin());
            glUniform1i(property.place, property.unit);
        }
        if (property.name.starts_with("_")) properties.push_back(property);
    }
}

Shader::~Shader() {
    glDeleteProgram(program);
}

void Shader::dress(const Material& material, const std::function<void(std::string_view, int)>& bind) const {
    for (const Property& property : properties) {
        if (property.unit >= 0) {
            const auto texture = material.textures.find(property.name);
            bind(texture == material.textures.end() ? "" : texture->second, property.unit);
        } else if (property.type == GL_FLOAT) {
            glUniform1f(property.place, material.value(property.name).x);
        } else {
            // Whatever is neither a known texture nor a float is sent as four floats, so such a
            // uniform must be a vec4 in the shader.
            glUniform4fv(property.place, 1, &material.value(property.name)[0]);
        }
    }
}
