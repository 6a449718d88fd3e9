/*
 * Paints textures on the graphics card from recipes read at the start, and keeps them by name
 * until the end. `prepare` paints a texture at its first call, and `bind` only looks it up, so
 * `prepare` has to come before it. Painting draws into the texture itself through one shared
 * framebuffer, which stays bound afterwards.
 */
#include "engine/render/textures.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/files.h"
#include "engine/render/shader.h"

Textures::Textures() : recipes(readMaterials(programFile("data/textures.yaml"))) {
    glGenFramebuffers(1, &canvas);
}

Textures::~Textures() {
    for (const auto& [name, texture] : painted)
        glDeleteTextures(1, &texture.id);
    glDeleteFramebuffers(1, &canvas);
}

void Textures::prepare(const std::string& name) {
    if (painted.contains(name)) return;
    const auto recipe = recipes.find(name);
    if (recipe == recipes.end()) throw std::runtime_error("data/textures.yaml: there is no texture " + name);
    // The right side runs first, so if painting throws, no empty entry is left behind to pass for
    // a painted texture.
    painted[name] = paint(recipe->second);
}

void Textures::bind(std::string_view name, int unit) const {
    const auto found = painted.find(name);
    // An unknown name gives id 0, which takes away the flat texture that was on the unit.
    const Texture texture = found == painted.end() ? Texture() : found->second;
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(texture.kind, texture.id);
}

Textures::Texture Textures::paint(const Material& recipe) const {
    const Shader shader(recipe.shader);
    shader.use();
    shader.dress(recipe, [](std::string_view, int) {});
    const int size = static_cast<int>(recipe.value("size", Vec4(1)).x);
    const bool isSky = recipe.shader == "studio";
    int levels = 1;
    // Counts the halvings down to a single pixel: 512 gives 10 levels, 1 gives 1.
    while (size >> levels > 0)
        levels++;

    Texture texture{isSky ? GLenum{GL_TEXTURE_CUBE_MAP} : GLenum{GL_TEXTURE_2D}, 0};
    glGenTextures(1, &texture.id);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(texture.kind, texture.id);
    // Reserves all levels at once, so that each can be drawn into. Ten bits a colour give a sky
    // 1024 steps in place of 256.
    glTexStorage2D(texture.kind, levels, isSky ? GL_RGB10_A2 : GL_RGBA8, size, size);
    // The nearest level, not a mix of two: that costs a tenth of a frame where there is no graphics card.
    glTexParameteri(texture.kind, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);

    glBindFramebuffer(GL_FRAMEBUFFER, canvas);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    // A sky grows rougher from level to level; what lies flat only grows smaller.
    for (int level = 0; level < (isSky ? levels : 1); level++) {
        glViewport(0, 0, size >> level, size >> level);
        // Runs from 0 at the full size to 1 at the smallest level. With a single level the divisor
        // would be 0, so it is held at 1.
        glUniform1f(shader.place("roughness"),
                    static_cast<float>(level) / static_cast<float>(std::max(levels - 1, 1)));
        for (int face = 0; face < (isSky ? 6 : 1); face++) {
            // OpenGL numbers the six sides of a cube one after another, so the face can be added.
            const GLenum side =
                isSky ? GL_TEXTURE_CUBE_MAP_POSITIVE_X + static_cast<GLenum>(face) : GL_TEXTURE_2D;
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, side, texture.id, level);
            glUniform1i(shader.place("face"), face);
            glDrawArrays(GL_TRIANGLES, 0, 3);
        }
    }
    // For a sky this would replace the rougher levels just painted with merely smaller ones.
    if (!isSky) glGenerateMipmap(GL_TEXTURE_2D);
    return texture;
}
