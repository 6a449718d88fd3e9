#include "engine/render/renderer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <bit>
#include <functional>
#include <string_view>
#include <utility>
#include <vector>

#include <glm/gtc/matrix_inverse.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/enclosed.h"
#include "engine/render/mesh_store.h"
#include "engine/render/shader.h"
#include "engine/render/shadow.h"
#include "engine/render/sheets.h"
#include "engine/render/textures.h"

namespace {

constexpr const char* kStudioSky = "sky_ENV1";  // what metal mirrors, whatever the backdrop shows
constexpr const char* kGrain = "grain";
constexpr GLsizei kCornersAtOnce = 30000;
constexpr float kShadowReach = 3;     // from the middle of the table
constexpr float kLowest = 0.01f;      // so high over the table something must be to throw a shadow on it
constexpr float kClearShadow = 0.3f;  // of its height: from there something see-through throws its shadow
constexpr int kFineSamples = 4;       // for pictures, and for what stays on the screen
// Pictures are drawn several times, each shifted by part of a pixel, so that the samples of one time fall
// between those of the others: edges finer than a pixel come out even.
constexpr Vec2 kPictureShifts[] = {
    {-0.28125f, 0.09375f}, {-0.09375f, -0.28125f}, {0.09375f, 0.28125f}, {0.28125f, -0.09375f}};
constexpr int kPlainShadowsUpTo = 540;  // pixels across; the maps of larger pictures have more detail

// As the block `Frame` in common.glsl has it.
struct FrameValues {
    Mat4 toScreen;
    Mat4 toShadow;
    Vec4 eye;
    Vec4 sun;
    Vec4 flash;
    Vec4 flashColour;
    Vec4 shadeSteps;
};

// A picture to draw into, with depth, of one or more samples for each pixel.
struct Target {
    GLuint frame = 0;
    GLuint buffers[2] = {};

    void resize(int width, int height, int samples) {
        clear();
        glGenFramebuffers(1, &frame);
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        glGenRenderbuffers(2, buffers);
        const auto attach = [&](GLuint buffer, GLenum format, GLenum place) {
            glBindRenderbuffer(GL_RENDERBUFFER, buffer);
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
        };
        attach(buffers[0], GL_RGBA8, GL_COLOR_ATTACHMENT0);
        attach(buffers[1], GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    }
    void clear() {
        glDeleteFramebuffers(1, &frame);
        glDeleteRenderbuffers(2, buffers);
        *this = Target();
    }
};

// Where the scene is drawn with several samples for each pixel, and then brought down to one. With a single
// one it is drawn straight into the window.
struct Canvas {
    Target scene;
    Target smooth;
    glm::ivec3 size{0};  // with the samples

    void fit(glm::ivec3 newSize) {
        if (newSize == size) return;
        clear();
        size = newSize;
        scene.resize(size.x, size.y, size.z);
        smooth.resize(size.x, size.y, 0);
    }
    void clear() {
        scene.clear();
        smooth.clear();
        size = glm::ivec3(0);
    }
    void copy(GLuint from, GLuint to) const {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
        glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        glBindFramebuffer(GL_FRAMEBUFFER, to);
    }
    // The window's format may differ, which only a copy of single samples allows.
    void flatten() const { copy(scene.frame, smooth.frame); }
    void show() const { copy(smooth.frame, 0); }
};

struct Placed {
    const Drawable* drawable;
    const StoredMesh* mesh;
    Box bounds;  // in the world
    float distance;
};

bool isTable(const Material& material) {
    return material.shader.starts_with("table");
}

// Moves things along the light to that height. See-through ones throw their shadow from low down: it falls on
// the table, but not on what is inside them.
Mat4 flattened(float height, Vec3 light) {
    const Vec3 way = light / light.y;
    Mat4 flat(1);
    flat[1] = Vec4(-way.x, 0, -way.z, 0);
    flat[3] = Vec4(way * height, 1);
    return flat;
}

// Whether something lies in these shells, be it across two of them, or sticks out no farther than a lid does.
bool liesIn(const std::vector<Box>& shells, const Box& thing) {
    constexpr float kLid = 0.08f;
    return std::ranges::all_of(thing.corners(), [&](Vec3 corner) {
        return std::ranges::any_of(shells, [&](const Box& shell) {
            return glm::all(glm::lessThan(glm::abs(shell.nearestPoint(corner) - corner), Vec3(kLid)));
        });
    });
}

enum Turn { solid, clear, ghostly };

Turn turnOf(const Placed& thing) {
    const Material& material = *thing.drawable->material;
    return !material.isTransparent() ? solid : material.value("_Behind").x > 0 ? ghostly : clear;
}

// Solid things first, the nearest at the front, so that they hide early what lies behind; then the
// see-through ones, the farthest first, and at last those that are also seen behind others.
void sortForDrawing(std::vector<Placed>& things) {
    std::ranges::stable_sort(things, [](const Placed& a, const Placed& b) {
        const Turn turn = turnOf(a);
        if (turn != turnOf(b)) return turn < turnOf(b);
        return turn == solid ? a.distance < b.distance : a.distance > b.distance;
    });
}

// What the bound picture shows.
Image readImage(int width, int height) {
    Image image(width, height);
    for (int y = 0; y < height; y++)
        glReadPixels(0, height - 1 - y, width, 1, GL_RGBA, GL_UNSIGNED_BYTE, image.at(0, y));
    return image;
}

}  // namespace

struct Renderer::Inside {
    MeshStore meshes;
    Textures textures;
    std::unique_ptr<ShadowPainter> shadows = std::make_unique<ShadowPainter>();
    SheetPainter sheets;
    Enclosed enclosed;
    std::map<std::string, Shader, std::less<>> shaders;
    GLuint frameValues = 0;
    GLuint noVertices = 0;  // the layout of what shaders place by themselves
    Canvas canvas;
    int samples = 0;       // that were set
    glm::ivec2 window{0};  // its size

    const Shader& shader(const std::string& name) { return shaders.try_emplace(name, name).first->second; }
    void prepareTextures(const Material& material);
    std::vector<Placed> place(const Frame& frame);
    void castShadows(const Frame& frame, const std::vector<Placed>& things);
    void setFrame(const Frame& frame, const Mat4& toScreen);
    void drawThing(const Placed& thing);
    void drawGhosts(std::span<const Placed> ghosts);
    void drawSky(const Material& sky, const Frame& frame, const Mat4& toScreen);
    void drawSparks(const Frame& frame);
    const Shader& dress(const Material& material);
};

void Renderer::Inside::prepareTextures(const Material& material) {
    for (const auto& [property, texture] : material.textures)
        textures.prepare(texture);
}

std::vector<Placed> Renderer::Inside::place(const Frame& frame) {
    std::vector<Placed> things;
    things.reserve(frame.drawables.size());
    for (const Drawable& drawable : frame.drawables) {
        if (!drawable.mesh || !drawable.material || drawable.mesh->indices.empty()) continue;
        const StoredMesh& mesh = meshes.get(drawable.mesh);
        const Box bounds = moved(mesh.bounds, drawable.toWorld);
        things.push_back({&drawable, &mesh, bounds, glm::distance(bounds.centre(), frame.eye.position)});
    }
    return things;
}

void Renderer::Inside::castShadows(const Frame& frame, const std::vector<Placed>& things) {
    const auto table =
        std::ranges::find_if(things, [](const Placed& thing) { return isTable(*thing.drawable->material); });
    const Box top = table == things.end() ? Box() : table->bounds;
    const auto castsNone = [](const Placed& thing) {
        const Material& material = *thing.drawable->material;
        return !thing.drawable->castsShadow || isTable(material) ||
               (material.isTransparent() && !material.value("_Shadow").x);
    };
    std::vector<Box> shells;
    for (const Placed& thing : things) {
        if (thing.drawable->material->value("_Shadeless").x) shells.push_back(thing.bounds);
    }
    std::vector<ShadowPainter::Caster> casters;
    for (const Placed& thing : things) {
        const bool isClear = thing.drawable->material->isTransparent();
        if (castsNone(thing) || liesIn(shells, thing.bounds)) continue;
        const Vec3 way = thing.bounds.centre() - top.centre();
        if (!top.isEmpty() &&
            (thing.bounds.max.y < top.max.y || glm::length(Vec2(way.x, way.z)) > kShadowReach))
            continue;
        const Mat4& toWorld = thing.drawable->toWorld;
        const float low = std::max(thing.bounds.min.y, top.isEmpty() ? -1e9f : top.max.y + kLowest);
        const float lower = blend(low, thing.bounds.max.y, kClearShadow);
        casters.push_back({thing.mesh, isClear ? flattened(lower, frame.lightDirection) * toWorld : toWorld});
    }
    shadows->update(std::move(casters), frame.lightDirection, top.isEmpty() ? 0 : top.max.y);
}

void Renderer::Inside::setFrame(const Frame& frame, const Mat4& toScreen) {
    const FrameValues values{
        toScreen,
        shadows->toMap(),
        Vec4(frame.eye.position, 1),
        Vec4(-normalised(frame.lightDirection), 0),
        Vec4(frame.flash, frame.flashPower),
        Vec4(frame.flashColour, 1),
        Vec4(shadows->shadeSteps(), shadows->surroundings(), shadows->closeBy(), shadows->tableHeight())};
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, frameValues);
    glBufferData(GL_UNIFORM_BUFFER, sizeof values, &values, GL_STREAM_DRAW);
}

const Shader& Renderer::Inside::dress(const Material& material) {
    const Shader& with = shader(material.shader);
    with.use();
    with.dress(material, [this](std::string_view texture, int unit) { textures.bind(texture, unit); });
    return with;
}

void Renderer::Inside::drawThing(const Placed& thing) {
    const Material& material = *thing.drawable->material;
    const Shader& with = dress(material);
    const Mat4& toWorld = thing.drawable->toWorld;
    glUniformMatrix4fv(with.place("toWorld"), 1, GL_FALSE, &toWorld[0][0]);
    glUniformMatrix3fv(with.place("turn"), 1, GL_FALSE, &glm::inverseTranspose(glm::mat3(toWorld))[0][0]);
    glUniform1f(with.place("tint"), thing.drawable->tint);
    thing.mesh->draw();
}

// Of all these together only the surface that is nearest to the eye, so that what lies in them, or under
// them, makes no tangle; behind other things it is weaker. Afterwards there is no depth but theirs.
void Renderer::Inside::drawGhosts(std::span<const Placed> ghosts) {
    if (ghosts.empty()) return;
    const float behind = ghosts.front().drawable->material->value("_Behind").x;
    const auto drawAll = [&](bool isSeen) {
        glColorMask(isSeen, isSeen, isSeen, isSeen);
        glDepthMask(!isSeen);
        for (const Placed& ghost : ghosts)
            drawThing(ghost);
    };
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(-2, -8);  // where one touches another thing, it is before that
    drawAll(false);
    glBlendColor(0, 0, 0, 1 - behind);
    glBlendFunc(GL_CONSTANT_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    drawAll(true);
    glDisable(GL_POLYGON_OFFSET_FILL);
    // The rest of their strength they have everywhere.
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
    drawAll(false);
    glBlendColor(0, 0, 0, behind);
    glBlendFunc(GL_CONSTANT_ALPHA, GL_ONE);
    drawAll(true);
}

void Renderer::Inside::drawSky(const Material& sky, const Frame& frame, const Mat4& toScreen) {
    const Shader& with = dress(sky);
    const Mat4 fromScreen = glm::inverse(toScreen * glm::translate(Mat4(1), frame.eye.position));
    glUniformMatrix4fv(with.place("fromScreen"), 1, GL_FALSE, &fromScreen[0][0]);
    glBindVertexArray(noVertices);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void Renderer::Inside::drawSparks(const Frame& frame) {
    if (frame.sparks.empty()) return;
    const Shader& with = shader("spark");
    with.use();
    glBindVertexArray(noVertices);
    glUniform4fv(with.place("right"), 1, &Vec4(frame.eye.rotation * kRight, 0)[0]);
    glUniform4fv(with.place("up"), 1, &Vec4(frame.eye.rotation * kUp, 0)[0]);
    for (const Spark& spark : frame.sparks) {
        glUniform4fv(with.place("centreAndSize"), 1, &Vec4(spark.position, spark.size)[0]);
        glUniform4fv(with.place("tint"), 1, &spark.colour[0]);
        glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    }
}

Renderer::Renderer() : inside(std::make_unique<Inside>()) {
    glGenBuffers(1, &inside->frameValues);
    glGenVertexArrays(1, &inside->noVertices);
    inside->textures.prepare(kStudioSky);
    inside->textures.prepare(kGrain);
}

Renderer::~Renderer() {
    inside->canvas.clear();
    glDeleteBuffers(1, &inside->frameValues);
    glDeleteVertexArrays(1, &inside->noVertices);
}

bool Renderer::isDrawnByCard() const {
    const auto* text = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const std::string_view name = text ? text : "";
    constexpr std::string_view kInPlaceOfCards[] = {"llvmpipe", "softpipe", "swrast", "SwiftShader"};
    return std::ranges::none_of(
        kInPlaceOfCards, [&](std::string_view other) { return name.find(other) != std::string_view::npos; });
}

void Renderer::setSamples(int samples) {
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    inside->samples = std::min(samples, most);
}

void Renderer::draw(const Frame& frame, int width, int height) {
    inside->enclosed.learn();
    draw(frame, width, height, inside->samples, true);
}

void Renderer::drawFinely(const Frame& frame, int width, int height) {
    inside->enclosed.learn();
    draw(frame, width, height, std::max(inside->samples, kFineSamples), true);
}

void Renderer::drawSheets(std::span<const Sheet> sheets) {
    inside->canvas.show();
    glBindVertexArray(inside->noVertices);
    inside->sheets.draw(sheets, inside->window.x, inside->window.y);
}

bool Renderer::isIncomplete() {
    return inside->enclosed.learn();
}

void Renderer::draw(const Frame& frame, int width, int height, int samples, bool isForScreen, Vec2 shift) {
    if (width <= 0 || height <= 0) return;
    const Eye& eye = frame.eye;
    const Vec3 shifted(2 * shift.x / static_cast<float>(width), 2 * shift.y / static_cast<float>(height), 0);
    const Mat4 toScreen = glm::translate(Mat4(1), shifted) *
                          glm::perspectiveLH_NO(glm::radians(eye.fieldOfView),
                                                static_cast<float>(width) / static_cast<float>(height),
                                                eye.nearest, eye.farthest) *
                          glm::mat4_cast(glm::inverse(eye.rotation)) * glm::translate(Mat4(1), -eye.position);
    Inside& in = *inside;
    if (isForScreen) in.window = {width, height};
    if (samples > 0) in.canvas.fit({width, height, samples});
    glBindVertexArray(in.noVertices);
    for (const Drawable& drawable : frame.drawables) {
        if (drawable.material) in.prepareTextures(*drawable.material);
    }
    if (frame.sky) in.prepareTextures(*frame.sky);
    std::vector<Placed> things = in.place(frame);
    in.castShadows(frame, things);
    sortForDrawing(things);
    in.setFrame(frame, toScreen);

    glBindFramebuffer(GL_FRAMEBUFFER, samples > 0 ? in.canvas.scene.frame : 0);
    glViewport(0, 0, width, height);
    glDepthMask(GL_TRUE);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDisable(GL_BLEND);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CW);
    in.shadows->bind();
    in.textures.bind(kStudioSky, kStudio);
    in.textures.bind(kGrain, kNoise);
    const auto firstClear = std::ranges::lower_bound(things, clear, {}, turnOf);
    const auto firstGhost = std::ranges::lower_bound(things, ghostly, {}, turnOf);
    GLsizei waiting = 0;
    std::for_each(things.begin(), firstClear, [&](const Placed& thing) {
        if (isForScreen && in.enclosed.hides(*thing.drawable)) return;
        in.drawThing(thing);
        // Where there is no graphics card, the driver paints these while it gets the next ones ready.
        waiting += thing.mesh->count;
        if (waiting > kCornersAtOnce) {
            glFlush();
            waiting = 0;
        }
    });
    if (isForScreen) {
        in.enclosed.begin();
        std::for_each(things.begin(), firstClear,
                      [&](const Placed& thing) { in.enclosed.look(*thing.drawable, *thing.mesh, toScreen); });
        in.enclosed.end();
    }
    glDisable(GL_CULL_FACE);
    if (frame.sky) in.drawSky(*frame.sky, frame, toScreen);
    glEnable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthMask(GL_FALSE);
    std::for_each(firstClear, firstGhost, [&](const Placed& thing) { in.drawThing(thing); });
    glDisable(GL_CULL_FACE);
    in.drawSparks(frame);
    glEnable(GL_CULL_FACE);
    in.drawGhosts({firstGhost, things.end()});
    glDisable(GL_CULL_FACE);

    if (samples > 0) in.canvas.flatten();
    if (samples > 0 && isForScreen) in.canvas.show();
    glBindVertexArray(in.noVertices);
    in.sheets.draw(frame.sheets, width, height);
}

Image Renderer::capture() const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    Image image = readImage(inside->window.x, inside->window.y);
    for (size_t i = 3; i < image.pixels.size(); i += 4)
        image.pixels[i] = 255;
    return image;
}

Image Renderer::drawPicture(const Frame& frame, int width, int height) {
    const auto detail = std::bit_floor(static_cast<unsigned>(std::clamp(width / kPlainShadowsUpTo, 1, 4)));
    auto forScreen =
        std::exchange(inside->shadows, std::make_unique<ShadowPainter>(static_cast<int>(detail)));
    Canvas shown = std::exchange(inside->canvas, Canvas());
    Image image(width, height);
    std::vector<uint16_t> sum(image.pixels.size());
    for (const Vec2 shift : kPictureShifts) {
        draw(frame, width, height, kFineSamples, false, shift);
        const Image pass = readImage(width, height);
        std::ranges::transform(sum, pass.pixels, sum.begin(), std::plus());
    }
    inside->shadows = std::move(forScreen);
    inside->canvas.clear();
    inside->canvas = shown;
    constexpr int kPasses = std::size(kPictureShifts);
    for (size_t i = 0; i < sum.size(); i += 4) {  // at edges colours come multiplied by alpha
        const int alpha = std::max<int>(sum[i + 3], 1);
        for (size_t colour = 0; colour < 3; colour++)
            image.pixels[i + colour] = static_cast<uint8_t>(std::min(sum[i + colour] * 255 / alpha, 255));
        image.pixels[i + 3] = static_cast<uint8_t>(sum[i + 3] / kPasses);
    }
    for (const Sheet& sheet : frame.sheets)
        release(sheet.image);
    return image;
}

void Renderer::release(const Image* image) {
    inside->sheets.release(image);
}
