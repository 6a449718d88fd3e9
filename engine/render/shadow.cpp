#include "engine/render/shadow.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <functional>
#include <iterator>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/pairs.h"

namespace {

constexpr int kMapSize = 1024;
constexpr int kShadeSize = 512;
constexpr int kShadeLevels = 5;
constexpr float kStep = 0.25f;      // the covered box grows by this much
constexpr float kMargin = 0.2f;     // around all things
constexpr float kClose = 0.06f;     // units from a place
constexpr float kHigh = 0.25f;      // over the table: around such a thing the shadows of low ones fade
constexpr float kSunWidth = 0.12f;  // how fast a shadow's edge grows with the height of what throws it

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

ShadowPainter::Change ShadowPainter::update(std::vector<Caster> things, Vec3 lightDirection,
                                            float tableHeight) {
    const auto hasComeOut = [&](const Caster& caster) { return enclosed.hasComeToLight(caster.drawable); };
    const bool isOtherLight = lightDirection != light || tableHeight != table;
    if (things == casters && !isOtherLight && std::ranges::none_of(things, hasComeOut)) return {};
    const Mat4 before = worldToMap;
    light = lightDirection;
    table = tableHeight;
    fit(things);
    const Area all{glm::ivec2(0), glm::ivec2(mapSize)};
    const bool isAllNew = isOtherLight || worldToMap != before;

    std::vector<Caster> still;
    std::vector<Caster> moving;
    Area changed = isAllNew ? all : Area();
    Change change{.isEverywhere = isAllNew};
    for (const auto& [was, is] : pairsOf(casters, things, std::equal_to())) {
        const Caster& thing = was ? *was : *is;
        if (enclosed.hides(thing.drawable)) continue;
        const bool isSame = was && is && !hasComeOut(thing);
        if (is) (isSame ? still : moving).push_back(*is);
        if (isSame) continue;
        changed.add(areaOf(thing));
        change.things.push_back(moved(thing.mesh->bounds, thing.drawable.toWorld));
    }
    Area stillChanged = isAllNew ? all : Area();
    for (const auto& [was, is] : pairsOf(inStillMap, still, std::equal_to())) {
        if (!was || !is) stillChanged.add(areaOf(was ? *was : *is));
    }
    casters = std::move(things);
    changed = changed.within(all);
    stillChanged = stillChanged.within(all);

    if (!stillChanged.isEmpty()) {
        glBindFramebuffer(GL_FRAMEBUFFER, stillCanvas);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, stillMap, 0);
        drawCasters(still, stillChanged, true);
        inStillMap = std::move(still);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, canvas);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, 0, 0);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, map, 0);
    if (!changed.isEmpty()) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, stillCanvas);
        const auto [from, to] = changed;
        glBlitFramebuffer(from.x, from.y, to.x, to.y, from.x, from.y, to.x, to.y, GL_DEPTH_BUFFER_BIT,
                          GL_NEAREST);
        drawCasters(moving, changed, false);
    }
    lookForHidden(isAllNew ? std::vector<Caster>() : moving, changed);
    if (!changed.isEmpty()) soften(changed);
    return change;
}

// Whether others keep these from the sun now; and whether they still do so to those that moved behind them,
// or that lie in the area, where something has changed.
void ShadowPainter::lookForHidden(std::vector<Caster> some, const Area& area) {
    std::ranges::copy_if(casters, std::back_inserter(some), [&](const Caster& caster) {
        return enclosed.hidesMoved(caster.drawable) ||
               (enclosed.hides(caster.drawable) && !areaOf(caster).within(area).isEmpty());
    });
    if (some.empty()) return;
    glViewport(0, 0, mapSize, mapSize);
    glEnable(GL_DEPTH_TEST);
    enclosed.begin();
    for (const Caster& caster : some)
        enclosed.look(caster.drawable, *caster.mesh, toClip(), true);
    enclosed.end(area.pixels() == mapSize * mapSize);
    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
}

// A box, seen from the sun, around all that casts a shadow. It grows in steps: a small move changes nothing.
void ShadowPainter::fit(const std::vector<Caster>& things) {
    const Mat4 turn = glm::mat4_cast(glm::inverse(lookAlong(light)));
    Box all;
    for (const Caster& caster : things)
        all.add(moved(caster.mesh->bounds, turn * caster.drawable.toWorld));
    if (all.isEmpty()) all.add(Vec3(0));
    all.min = glm::floor((all.min - kMargin) / kStep) * kStep;
    all.max = glm::ceil((all.max + kMargin) / kStep) * kStep;
    const float width = std::max(all.size().x, all.size().y);
    // Room behind the things: the table there must still lie within the map's depth.
    const float depth = all.size().z + width;
    steps = static_cast<float>(shadeSize) / width;
    worldToMap =
        glm::scale(Mat4(1), Vec3(1 / width, 1 / width, 1 / depth)) * glm::translate(Mat4(1), -all.min) * turn;
}

// The points of the map that it covers.
Area ShadowPainter::areaOf(const Caster& caster) const {
    const Box box = moved(caster.mesh->bounds, worldToMap * caster.drawable.toWorld);
    const auto size = static_cast<float>(mapSize);
    return {glm::ivec2(glm::floor(Vec2(box.min) * size)) - 1,
            glm::ivec2(glm::ceil(Vec2(box.max) * size)) + 1};
}

Mat4 ShadowPainter::toClip() const {
    return glm::translate(Mat4(1), Vec3(-1)) * glm::scale(Mat4(1), Vec3(2)) * worldToMap;
}

// Those that are seen in the area; which is cleared before, or holds others already.
void ShadowPainter::drawCasters(const std::vector<Caster>& some, const Area& area, bool isFirst) const {
    glViewport(0, 0, mapSize, mapSize);
    glScissor(area.from.x, area.from.y, area.to.x - area.from.x, area.to.y - area.from.y);
    glEnable(GL_SCISSOR_TEST);
    glDepthMask(GL_TRUE);
    if (isFirst) glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CW);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 2);
    mapShader.use();
    const GLint place = mapShader.place("toMap");
    for (const Caster& caster : some) {
        if (areaOf(caster).within(area).isEmpty()) continue;
        glUniformMatrix4fv(place, 1, GL_FALSE, &(toClip() * caster.drawable.toWorld)[0][0]);
        caster.mesh->draw();
    }
    glDisable(GL_POLYGON_OFFSET_FILL);
    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_SCISSOR_TEST);
}

// Soften what has changed in the map. Each level tells of a wider part around it.
void ShadowPainter::soften(Area area) {
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, 0, 0);
    shadeShader.use();
    const Mat4 toWorld = glm::inverse(worldToMap);
    glUniform4f(shadeShader.place("heightInMap"), toWorld[0].y, toWorld[1].y, toWorld[2].y,
                toWorld[3].y - table);
    glActiveTexture(GL_TEXTURE0);
    glEnable(GL_SCISSOR_TEST);
    for (int level = 0; level < shadeLevels; level++) {
        glUniform1i(shadeShader.place("isFirst"), level == 0);
        glBindTexture(GL_TEXTURE_2D, level == 0 ? map : shade);
        glBindSampler(0, level == 0 ? plainReader : 0);
        if (level > 0) {  // read the last level only, while this one is drawn
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, level - 1);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, level - 1);
        }
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, shade, level);
        // Each point is made of the four below it and of those beside them.
        const int size = shadeSize >> level;
        area = Area{(area.from - 1) / 2, area.to / 2 + 1}.within({glm::ivec2(0), glm::ivec2(size)});
        glViewport(0, 0, size, size);
        glScissor(area.from.x, area.from.y, area.to.x - area.from.x, area.to.y - area.from.y);
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }
    glDisable(GL_SCISSOR_TEST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, 0);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, shadeLevels - 1);
}

float ShadowPainter::edgeWidth() const {
    return kSunWidth * steps;
}

// A point of each level is made of four times as many as that of the last one, and of as many again around
// those; between two points a reader takes some of both.
float ShadowPainter::seenBeside(float height) const {
    if (height > kHigh) return dimsBeside();
    return std::max(height * kSunWidth, 4 / steps);
}

float ShadowPainter::dimsBeside() const {
    return 2 * std::exp2(surroundings()) / steps;
}

float ShadowPainter::closeBy() const {
    return std::clamp(std::log2(kClose * steps), 0.0f, surroundings());
}

void ShadowPainter::bind() const {
    glActiveTexture(GL_TEXTURE0 + kShadowMap);
    glBindTexture(GL_TEXTURE_2D, map);
    glActiveTexture(GL_TEXTURE0 + kShade);
    glBindTexture(GL_TEXTURE_2D, shade);
}
