#include "engine/render/renderer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <bit>
#include <functional>
#include <string_view>
#include <utility>
#include <vector>

#include <glm/gtc/matrix_inverse.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/canvas.h"
#include "engine/render/enclosed.h"
#include "engine/render/mesh_store.h"
#include "engine/render/shader.h"
#include "engine/render/shadow.h"
#include "engine/render/sheets.h"
#include "engine/render/shown_picture.h"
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
constexpr int kStepsUntilStill = 8;     // then what was drawn quickly is drawn with care
constexpr int kLongest = 60;            // ... unless only light is to be set right, and something moves on
constexpr float kPassingSize = 0.7f;    // each way, of what is drawn while the eye moves
constexpr int kPassingLooks = 4;        // of so many such pictures one looks for what is hidden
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

// From the world to the pixels of a picture.
struct View {
    Mat4 toScreen;
    glm::ivec2 size;

    Area all() const { return {glm::ivec2(0), size}; }
    // Where a box with these corners is seen, after the matrix has moved it. What reaches behind the eye may
    // be seen anywhere.
    Area areaOf(const std::array<Vec3, 8>& corners, const Mat4& toWorld = Mat4(1)) const;
};

View viewOf(const Eye& eye, glm::ivec2 size, Vec2 shift = Vec2(0)) {
    const Vec2 pixels(size);
    return {glm::translate(Mat4(1), Vec3(2.0f * shift / pixels, 0)) *
                glm::perspectiveLH_NO(glm::radians(eye.fieldOfView), pixels.x / pixels.y, eye.nearest,
                                      eye.farthest) *
                glm::mat4_cast(glm::inverse(eye.rotation)) * glm::translate(Mat4(1), -eye.position),
            size};
}

Area View::areaOf(const std::array<Vec3, 8>& corners, const Mat4& toWorld) const {
    const Mat4 toPicture = toScreen * toWorld;
    Area area;
    for (const Vec3 corner : corners) {
        const Vec4 at = toPicture * Vec4(corner, 1);
        if (at.w <= 0) return all();
        const Vec2 pixel = glm::clamp((Vec2(at) / at.w * 0.5f + 0.5f), Vec2(-1), Vec2(2)) * Vec2(size);
        area.add({glm::ivec2(glm::floor(pixel)) - 1, glm::ivec2(glm::ceil(pixel)) + 1});
    }
    return area.within(all());
}

// What is drawn anew: see-through things lie over the solid ones, which need not be drawn again for them.
struct Areas {
    Area solid;
    Area all;  // with that of see-through ones

    void addSolid(const Area& area) {
        solid.add(area);
        all.add(area);
    }
};

// What becomes of things that others hide.
enum class Hidden {
    drawn,
    leftOut,
    lookedFor,  // left out, but for those that it finds to have come to light
};

struct Placed {
    const Drawable* drawable;
    const StoredMesh* mesh;
    Box bounds;  // in the world
    Area area;   // where it is seen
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
    int samples = 0;        // that were set
    bool isDrawnByCard = false;

    // What the window shows, and how well it is drawn.
    Canvas canvas;
    ShownPicture shown;
    glm::ivec2 window{0};
    bool isLost = true;
    Area rough;             // to be drawn with care: where light has changed by less than is seen at once ...
    bool isJagged = false;  // ... or also edges are jagged
    int waitsFor = 0;       // steps, since there was more of it
    int stillFor = 0;       // since anything changed
    int passing = 0;        // pictures, since the eye moves

    const Shader& shader(const std::string& name) { return shaders.try_emplace(name, name).first->second; }
    void prepareTextures(const Material& material);
    Area areaOf(const Drawable& drawable, const View& view);
    std::vector<Placed> prepare(const Frame& frame, const View& view);
    bool isUnseen(const Drawable& thing) const;
    bool hasMovedUnseen(const Drawable& thing) const;
    ShadowPainter::Change castShadows(const Frame& frame, const std::vector<Placed>& things);
    Areas changedAreas(const ShownPicture::Change& change, const std::vector<Placed>& things,
                       const View& view);
    Area shadedArea(const ShadowPainter::Change& change, const Frame& frame, const View& view,
                    bool isFaint) const;
    bool draw(const Frame& frame, const ShownPicture::Change& change, bool isDue);
    void paint(const Frame& frame, std::vector<Placed>& things, const View& view, const Areas& areas,
               Hidden hidden);
    void lookForHidden(std::span<const Placed> solids, const View& view, const Area& area);
    void setFrame(const Frame& frame, const Mat4& toScreen);
    void drawThing(const Placed& thing);
    void drawDepth(const Placed& ghost);
    void drawGhosts(std::span<const Placed> ghosts);
    void drawSky(const Material& sky, const Frame& frame, const Mat4& toScreen);
    void drawSparks(const Frame& frame);
    const Shader& dress(const Material& material);
};

void Renderer::Inside::prepareTextures(const Material& material) {
    for (const auto& [property, texture] : material.textures)
        textures.prepare(texture);
}

Area Renderer::Inside::areaOf(const Drawable& drawable, const View& view) {
    return view.areaOf(meshes.get(drawable.mesh).bounds.corners(), drawable.toWorld);
}

// All that there is to draw, with its textures.
std::vector<Placed> Renderer::Inside::prepare(const Frame& frame, const View& view) {
    glBindVertexArray(noVertices);
    for (const Drawable& drawable : frame.drawables) {
        if (drawable.material) prepareTextures(*drawable.material);
    }
    if (frame.sky) prepareTextures(*frame.sky);
    std::vector<Placed> things;
    things.reserve(frame.drawables.size());
    for (const Drawable& drawable : frame.drawables) {
        if (!drawable.mesh || !drawable.material || drawable.mesh->indices.empty()) continue;
        const StoredMesh& mesh = meshes.get(drawable.mesh);
        const Box bounds = moved(mesh.bounds, drawable.toWorld);
        things.push_back({&drawable, &mesh, bounds, areaOf(drawable, view),
                          glm::distance(bounds.centre(), frame.eye.position)});
    }
    return things;
}

ShadowPainter::Change Renderer::Inside::castShadows(const Frame& frame, const std::vector<Placed>& things) {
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
        casters.push_back({{.mesh = thing.drawable->mesh,
                            .toWorld = isClear ? flattened(lower, frame.lightDirection) * toWorld : toWorld,
                            .owner = thing.drawable->owner},
                           thing.mesh});
    }
    return shadows->update(std::move(casters), frame.lightDirection, top.isEmpty() ? 0 : top.max.y);
}

bool Renderer::Inside::isUnseen(const Drawable& thing) const {
    return !thing.material->isTransparent() && enclosed.hides(thing);
}

// It moved behind other things: the picture stays as it is, unless it has come out.
bool Renderer::Inside::hasMovedUnseen(const Drawable& thing) const {
    return isUnseen(thing) && enclosed.hidesMoved(thing);
}

// Where these differ from how they were shown, and what has come to light.
Areas Renderer::Inside::changedAreas(const ShownPicture::Change& change, const std::vector<Placed>& things,
                                     const View& view) {
    if (change.isEverywhere) return {view.all(), view.all()};
    Areas areas;
    for (const Drawable& drawable : change.things) {
        if (!drawable.mesh || !drawable.material || isUnseen(drawable)) continue;
        const Area area = areaOf(drawable, view);
        areas.all.add(area);
        if (!drawable.material->isTransparent()) areas.solid.add(area);
    }
    for (const Spark& spark : change.sparks)
        areas.all.add(view.areaOf(Box{spark.position - spark.size, spark.position + spark.size}.corners()));
    for (const Placed& thing : things) {
        if (enclosed.hasComeToLight(*thing.drawable)) areas.addSolid(thing.area);
    }
    return areas;
}

// Where the light of a thing is seen to be another one: around it, and on the way from there to the table.
// `isFaint`: also so little that nobody sees it at once.
Area Renderer::Inside::shadedArea(const ShadowPainter::Change& change, const Frame& frame, const View& view,
                                  bool isFaint) const {
    const Vec3 light = frame.lightDirection;
    if (change.isEverywhere || light.y == 0) return view.all();
    const float table = shadows->tableHeight();
    Area area;
    for (Box thing : change.things) {
        const float beside = isFaint ? shadows->dimsBeside() : shadows->seenBeside(thing.max.y - table);
        thing.min -= beside;
        thing.max += beside;
        area.add(view.areaOf(thing.corners()));
        std::array<Vec3, 8> shadow = thing.corners();
        for (Vec3& corner : shadow)
            corner += light * ((table - corner.y) / light.y);
        area.add(view.areaOf(shadow));
    }
    return area;
}

void Renderer::Inside::setFrame(const Frame& frame, const Mat4& toScreen) {
    const FrameValues values{
        toScreen,
        shadows->toMap(),
        Vec4(frame.eye.position, 1),
        Vec4(-normalised(frame.lightDirection), 0),
        Vec4(frame.flash, frame.flashPower),
        Vec4(frame.flashColour, 1),
        Vec4(shadows->edgeWidth(), shadows->surroundings(), shadows->closeBy(), shadows->tableHeight())};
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

// In the same places as `drawThing` does, to the last bit.
void Renderer::Inside::drawDepth(const Placed& ghost) {
    const Shader& with = shader("xray-depth");
    with.use();
    glUniformMatrix4fv(with.place("toWorld"), 1, GL_FALSE, &ghost.drawable->toWorld[0][0]);
    ghost.mesh->draw();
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
            isSeen ? drawThing(ghost) : drawDepth(ghost);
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

// Among the solid things that were drawn in the area, or may have come out from behind others.
void Renderer::Inside::lookForHidden(std::span<const Placed> solids, const View& view, const Area& area) {
    enclosed.begin();
    const bool isEverywhere = canvas.keeps(view.all());
    if (isEverywhere) glDisable(GL_SCISSOR_TEST);
    for (const Placed& thing : solids)
        enclosed.look(*thing.drawable, *thing.mesh, view.toScreen, isEverywhere || area.contains(thing.area));
    if (isEverywhere) glEnable(GL_SCISSOR_TEST);
    enclosed.end(area == view.all());
}

// All that is seen in these areas of the canvas.
void Renderer::Inside::paint(const Frame& frame, std::vector<Placed>& things, const View& view,
                             const Areas& areas, Hidden hidden) {
    std::erase_if(things, [&](const Placed& thing) {
        const Area& area = thing.drawable->material->isTransparent() ? areas.all : areas.solid;
        return thing.area.within(area).isEmpty() && !hasMovedUnseen(*thing.drawable);
    });
    sortForDrawing(things);
    setFrame(frame, view.toScreen);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDisable(GL_BLEND);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CW);
    shadows->bind();
    textures.bind(kStudioSky, kStudio);
    textures.bind(kGrain, kNoise);
    const auto firstClear = std::ranges::lower_bound(things, clear, {}, turnOf);
    const auto firstGhost = std::ranges::lower_bound(things, ghostly, {}, turnOf);
    GLsizei waiting = 0;
    std::for_each(things.begin(), firstClear, [&](const Placed& thing) {
        if (hidden != Hidden::drawn && enclosed.hides(*thing.drawable)) return;
        drawThing(thing);
        // Where there is no graphics card, the driver paints these while it gets the next ones ready.
        waiting += thing.mesh->count;
        if (waiting > kCornersAtOnce) {
            glFlush();
            waiting = 0;
        }
    });
    if (hidden == Hidden::lookedFor) lookForHidden({things.begin(), firstClear}, view, areas.solid);
    glDisable(GL_CULL_FACE);
    if (frame.sky) drawSky(*frame.sky, frame, view.toScreen);
    if (firstClear == things.end() && frame.sparks.empty()) return;
    if (hidden != Hidden::drawn) canvas.beginOver(areas.all);
    glEnable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthMask(GL_FALSE);
    std::for_each(firstClear, firstGhost, [&](const Placed& thing) { drawThing(thing); });
    glDisable(GL_CULL_FACE);
    drawSparks(frame);
    glEnable(GL_CULL_FACE);
    drawGhosts({firstGhost, things.end()});
    glDisable(GL_CULL_FACE);
}

Renderer::Renderer() : inside(std::make_unique<Inside>()) {
    glGenBuffers(1, &inside->frameValues);
    glGenVertexArrays(1, &inside->noVertices);
    inside->textures.prepare(kStudioSky);
    inside->textures.prepare(kGrain);
    inside->isDrawnByCard = isDrawnByCard();
}

Renderer::~Renderer() {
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
    inside->shown.forget();
}

void Renderer::draw(const Frame& frame, int width, int height) {
    inside->shown.forget();
    update(frame, width, height);
}

bool Renderer::update(const Frame& frame, int width, int height) {
    if (width <= 0 || height <= 0) return false;
    Inside& in = *inside;
    const glm::ivec2 window(width, height);
    if (std::exchange(in.window, window) != window) in.shown.forget();
    const bool hasMoreLight = in.shadows->learn();
    const bool hasMoreToShow = in.enclosed.learn() || hasMoreLight;
    const ShownPicture::Change change = in.shown.turnTo(frame);
    const Frame& now = in.shown.frame();
    in.stillFor = hasMoreToShow || !change.isNone() ? 0 : in.stillFor + 1;
    ++in.waitsFor;
    const bool isDue = !in.rough.isEmpty() && (in.stillFor >= kStepsUntilStill ||
                                               in.waitsFor >= (in.isJagged ? kStepsUntilStill : kLongest));
    const bool isWanted = change.hasOtherSheets || in.isLost;
    const bool isMissing = isWanted && in.canvas.size() == glm::ivec2(0);
    const bool isDrawn =
        (hasMoreToShow || isDue || isMissing || !change.isNone()) && in.draw(now, change, isDue);
    if (!isDrawn && !isWanted) return false;
    in.isLost = false;
    in.canvas.show(window);
    glBindVertexArray(in.noVertices);
    in.sheets.draw(now.sheets, width, height);
    return true;
}

// Bring the picture up to date. False when nothing in it looks different.
bool Renderer::Inside::draw(const Frame& frame, const ShownPicture::Change& change, bool isDue) {
    // While the eye moves nobody sees how sharp it is, and the processor has a lot to do.
    const bool isPassing = change.isOtherView && !isDrawnByCard && samples == 0;
    passing = isPassing ? passing + 1 : 0;
    const View view = viewOf(frame.eye, isPassing ? glm::ivec2(Vec2(window) * kPassingSize) : window);
    std::vector<Placed> things = prepare(frame, view);
    Areas areas = changedAreas(change, things, view);
    const ShadowPainter::Change light = castShadows(frame, things);
    areas.addSolid(shadedArea(light, frame, view, false));
    const bool isOtherSize = canvas.size() != view.size;
    if (isOtherSize || (isDue && !change.isOtherView)) {
        // Of a picture that had another size nothing is left.
        areas.addSolid(isOtherSize ? view.all() : rough);
        rough = Area();
        isJagged = false;
    }
    // In all that moves under a resting eye, as in a shot, thin edges would break into dashes.
    const int care = change.isOtherView ? samples : std::max(samples, kFineSamples);
    const bool isQuick = care < kFineSamples || isPassing;
    Area unseen;  // looked for behind what hides it, or drawn anew where that isn't known
    for (const Placed& thing : things) {
        if (hasMovedUnseen(*thing.drawable)) unseen.add(thing.area);
    }
    if (isQuick || !canvas.keeps(view.all())) areas.addSolid(unseen);
    if (isQuick || !canvas.keeps(areas.all)) areas.addSolid(areas.all);
    if (areas.all.isEmpty() && unseen.isEmpty()) return false;
    const Area faint = shadedArea(light, frame, view, true);
    if (isQuick || !(areas.solid.contains(faint) || rough.contains(faint))) {
        if (isQuick) rough.add(areas.all);
        rough.add(faint);
        isJagged |= isQuick;
        waitsFor = 0;
    }
    // What changes everywhere will soon do so again. The processor shows smaller pictures then.
    if (isDrawnByCard && care == 0 && change.isEverywhere) {
        canvas.beginInWindow(view.size);
    } else {
        canvas.begin(view.size, areas.solid, care);
    }
    paint(frame, things, view, areas, passing % kPassingLooks == 0 ? Hidden::lookedFor : Hidden::leftOut);
    canvas.end(areas.all);
    return !areas.all.isEmpty();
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
    Canvas canvas;
    Image image(width, height);
    std::vector<uint16_t> sum(image.pixels.size());
    for (const Vec2 shift : kPictureShifts) {
        const View view = viewOf(frame.eye, {width, height}, shift);
        std::vector<Placed> things = inside->prepare(frame, view);
        inside->castShadows(frame, things);
        canvas.begin(view.size, view.all(), kFineSamples);
        inside->paint(frame, things, view, {view.all(), view.all()}, Hidden::drawn);
        canvas.end(view.all());
        glBindVertexArray(inside->noVertices);
        inside->sheets.draw(frame.sheets, width, height);
        const Image pass = readImage(width, height);
        std::ranges::transform(sum, pass.pixels, sum.begin(), std::plus());
    }
    inside->shadows = std::move(forScreen);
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

void Renderer::showAgain() {
    inside->isLost = true;
}

void Renderer::release(const Image* image) {
    inside->sheets.release(image);
}
