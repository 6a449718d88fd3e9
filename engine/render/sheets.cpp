/*
 * Draws each sheet as a textured rectangle of four corners, in list order, so later ones cover
 * earlier ones. An image goes to the graphics card when it is first drawn, and again only when its
 * size or the sheet's version differs from what was kept for it. Drawing leaves blending on and
 * the depth test off.
 */
#include "engine/render/sheets.h"

#include <algorithm>
#include <cmath>

namespace {

// Multiplied by alpha: else the hidden colours of clear pixels would show as seams where a picture is scaled.
std::vector<uint8_t> multiplied(const Image& image) {
    std::vector<uint8_t> pixels = image.pixels;
    for (size_t i = 0; i < pixels.size(); i += 4) {
        // Adding 127 before the division rounds to the nearest value: colour 200 at alpha 128
        // gives 25727 / 255 = 100. Alpha itself stays as it is.
        for (size_t colour = 0; colour < 3; colour++)
            pixels[i + colour] = static_cast<uint8_t>((pixels[i + colour] * pixels[i + 3] + 127) / 255);
    }
    return pixels;
}

}  // namespace

SheetPainter::~SheetPainter() {
    for (const auto& [image, kept] : textures)
        glDeleteTextures(1, &kept.texture);
}

void SheetPainter::bind(const Sheet& sheet) {
    const Image& image = *sheet.image;
    Kept& kept = textures[sheet.image];
    if (!kept.texture) glGenTextures(1, &kept.texture);
    glBindTexture(GL_TEXTURE_2D, kept.texture);
    // The texture is bound by now, so an unchanged picture costs no upload. A new entry has width
    // 0 and so never passes for up to date.
    if (kept.width == image.width && kept.height == image.height && kept.version == sheet.version) return;
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, image.width, image.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 multiplied(image).data());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    // The nearest level, not a mix of two: a picture shown in its own size stays sharp.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
    // Only the full size was uploaded. The smaller levels have to be made again each time, or a
    // scaled picture would show old content.
    glGenerateMipmap(GL_TEXTURE_2D);
    kept = {kept.texture, sheet.version, image.width, image.height};
}

void SheetPainter::draw(std::span<const Sheet> sheets, int width, int height) {
    shader.use();
    glActiveTexture(GL_TEXTURE0);
    glDisable(GL_DEPTH_TEST);
    glEnable(GL_BLEND);
    // The colours are multiplied by alpha already, so the source counts in full; GL_SRC_ALPHA here
    // would darken soft edges.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (const Sheet& sheet : sheets) {
        if (!sheet.image || sheet.image->pixels.empty()) continue;
        Vec2 centre = sheet.centre;
        const Vec2 half = sheet.size * 0.5f;
        // Text and drawings stay sharp when their pixels fall on the screen's.
        if (sheet.degrees == 0 && sheet.size == Vec2(sheet.image->width, sheet.image->height))
            centre = glm::round(centre - half) + half;
        const float angle = glm::radians(sheet.degrees);
        const Vec2 right(std::cos(angle), std::sin(angle));
        if (sheet.clip.z != 0) {
            glEnable(GL_SCISSOR_TEST);
            // Both ends are rounded, rather than the width, so that clips sharing an edge meet at
            // the same pixel. A negative width would be an error to OpenGL, hence the 0 below.
            const glm::ivec2 from = glm::round(Vec2(sheet.clip));
            const glm::ivec2 to = glm::round(Vec2(sheet.clip) + Vec2(sheet.clip.z, sheet.clip.w));
            glScissor(from.x, from.y, std::max(to.x - from.x, 0), std::max(to.y - from.y, 0));
        }
        bind(sheet);
        glUniform4f(shader.place("centreAndScreen"), centre.x, centre.y, static_cast<float>(width),
                    static_cast<float>(height));
        // Two vectors from the centre to the middle of a side, turned together: at 90 degrees they
        // are (0, half.x) and (-half.y, 0).
        glUniform4f(shader.place("sides"), right.x * half.x, right.y * half.x, -right.y * half.y,
                    right.x * half.y);
        glUniform4fv(shader.place("tint"), 1, &sheet.tint[0]);
        glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
        glDisable(GL_SCISSOR_TEST);
    }
}

void SheetPainter::release(const Image* image) {
    const auto found = textures.find(image);
    if (found == textures.end()) return;
    glDeleteTextures(1, &found->second.texture);
    textures.erase(found);
}
