#include "engine/render/shadow.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include <glm/gtc/matrix_transform.hpp>

namespace {

constexpr int kMapSize = 1024;
constexpr int kShadeSize = 512;
constexpr int kShadeLevels = 7;
constexpr float kStep = 0.25f;   // the covered box grows by this much
constexpr float kMargin = 0.2f;  // around all things
constexpr float kClose = 0.06f;  // units from a place

GLuint makeTexture(GLenum format, int size, int levels) {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexStorage2D(GL_TEXTURE_2D, levels, format, size, size);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    return texture;
}

}  // namespace

ShadowPainter::ShadowPainter(int detail)
    : mapSize(kMapSize * detail),
      shadeSize(kShadeSize * detail),
      shadeLevels(kShadeLevels + std::bit_width(static_cast<unsigned>(detail)) - 1) {
    glActiveTexture(GL_TEXTURE0);
    shade = makeTexture(GL_RGB10_A2, shadeSize, shadeLevels);
    map = makeTexture(GL_DEPTH_COMPONENT24, mapSize, 1);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    stillMap = makeTexture(GL_DEPTH_COMPONENT24, mapSize, 1);
    glGenSamplers(1, &plainReader);
    glSamplerParameteri(plainReader, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glSamplerParameteri(plainReader, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glGenFramebuffers(1, &canvas);
    glGenFramebuffers(1, &stillCanvas);
}

ShadowPainter::~ShadowPainter() {
    for (const GLuint texture : {map, stillMap, shade})
        glDeleteTextures(1, &texture);
    for (const GLuint frame : {canvas, stillCanvas})
        glDeleteFramebuffers(1, &frame);
    glDeleteSamplers(1, &plainReader);
}

void ShadowPainter::update(std::vector<Caster> things, Vec3 lightDirection, float tableHeight) {
    if (things == casters && lightDirection == light && tableHeight == table) return;
    std::vector<Caster> still;
    std::vector<Caster> moving;
    for (const Caster& thing : things)
        (std::ranges::count(casters, thing) ? still : moving).push_back(thing);
    casters = std::move(things);
    light = lightDirection;
    table = tableHeight;
    const Mat4 before = worldToMap;
    fit();

    if (still != inStillMap || worldToMap != before) {
        glBindFramebuffer(GL_FRAMEBUFFER, stillCanvas);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, stillMap, 0);
        glDepthMask(GL_TRUE);
        glClear(GL_DEPTH_BUFFER_BIT);
        drawCasters(still);
        inStillMap = std::move(still);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, canvas);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, 0, 0);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, map, 0);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, stillCanvas);
    glBlitFramebuffer(0, 0, mapSize, mapSize, 0, 0, mapSize, mapSize, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    drawCasters(moving);
    soften();
}

// A box, seen from the sun, around all that casts a shadow. It grows in steps: a small move changes nothing.
void ShadowPainter::fit() {
    const Mat4 turn = glm::mat4_cast(glm::inverse(lookAlong(light)));
    Box all;
    for (const Caster& caster : casters)
        all.add(moved(caster.mesh->bounds, turn * caster.toWorld));
    if (all.isEmpty()) all.add(Vec3(0));
    all.min = glm::floor((all.min - kMargin) / kStep) * kStep;
    all.max = glm::ceil((all.max + kMargin) / kStep) * kStep;
    const float width = std::max(all.size().x, all.size().y);
    // Room behind the things: the table there must still lie within the map's depth.
    const float depth = all.size().z + width;
    steps = shadeSize / width;
    worldToMap =
        glm::scale(Mat4(1), Vec3(1 / width, 1 / width, 1 / depth)) * glm::translate(Mat4(1), -all.min) * turn;
}

void ShadowPainter::drawCasters(const std::vector<Caster>& some) const {
    glViewport(0, 0, mapSize, mapSize);
    glDepthMask(GL_TRUE);
    glEnable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CW);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 2);
    mapShader.use();
    const Mat4 toClip = glm::translate(Mat4(1), Vec3(-1)) * glm::scale(Mat4(1), Vec3(2)) * worldToMap;
    const GLint place = mapShader.place("toMap");
    for (const Caster& caster : some) {
        glUniformMatrix4fv(place, 1, GL_FALSE, &(toClip * caster.toWorld)[0][0]);
        caster.mesh->draw();
    }
    glDisable(GL_POLYGON_OFFSET_FILL);
    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
}

void ShadowPainter::soften() {
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, 0, 0);
    shadeShader.use();
    const Mat4 toWorld = glm::inverse(worldToMap);
    glUniform4f(shadeShader.place("heightInMap"), toWorld[0].y, toWorld[1].y, toWorld[2].y,
                toWorld[3].y - table);
    for (int level = 0; level < shadeLevels; level++) {
        glUniform1i(shadeShader.place("isFirst"), level == 0);
        glBindTexture(GL_TEXTURE_2D, level == 0 ? map : shade);
        glBindSampler(0, level == 0 ? plainReader : 0);
        if (level > 0) {  // read the last level only, while this one is drawn
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, level - 1);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, level - 1);
        }
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, shade, level);
        glViewport(0, 0, shadeSize >> level, shadeSize >> level);
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, 0);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, shadeLevels - 1);
}

float ShadowPainter::closeBy() const {
    return std::max(std::log2(kClose * steps), 0.0f);
}

void ShadowPainter::bind() const {
    glActiveTexture(GL_TEXTURE0 + kShadowMap);
    glBindTexture(GL_TEXTURE_2D, map);
    glActiveTexture(GL_TEXTURE0 + kShade);
    glBindTexture(GL_TEXTURE_2D, shade);
}
