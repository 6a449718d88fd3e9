/*
 * Puts small scenes of boxes before the renderer and judges it by the pixels read back from an
 * offscreen window. The window and its GL context serve the whole suite, while each test of the
 * fixture has a renderer, a frame and a list of drawables of its own. Pixels are picked by hand
 * from the scene's geometry, so moving an eye, a box or a light means working them out again. The
 * early tests draw whole frames or pictures; the late ones call update again and again, and check
 * both when it draws and that the result matches a whole drawing. The test of material mistakes
 * needs neither window nor renderer.
 */
#include "engine/render/renderer.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <gmock/gmock.h>

#include <cmath>
#include <fstream>
#include <functional>
#include <random>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/files.h"

// Keeps the graphics driver loaded to the end: the leak checker takes what an unloaded library held for lost.
extern "C" int dlclose(void*) noexcept {
    // Zero is how dlclose tells of success, so callers carry on as if the library were gone.
    return 0;
}

namespace {

using testing::HasSubstr;

// Under the default eye one unit at distance d is about 145 / d pixels, from 120 / (2 tan 22.5°).
// At distance 4 that is 36. The pixels the tests look at follow from this.
constexpr int kWidth = 160;
constexpr int kHeight = 120;

// Each face has four corners of its own, because corners shared between faces could hold only one
// normal. That makes 24 vertices and 36 indices. `half` is the distance from the centre to a face,
// so Vec3(1) gives a box two units wide.
Mesh box(Vec3 centre, Vec3 half) {
    Mesh mesh;
    for (int axis = 0; axis < 3; axis++) {
        for (const float side : {-1.0f, 1.0f}) {
            Vec3 normal(0), u(0), v(0);
            normal[axis] = side;
            u[(axis + 1) % 3] = 1;
            // Turning v along with the side keeps u × v equal to the normal on both faces: for
            // axis 0 and side -1 it is y × -z = -x. Without it one face of each pair would be
            // wound the wrong way and not be drawn.
            v[(axis + 2) % 3] = side;
            const uint32_t first = static_cast<uint32_t>(mesh.vertices.size());
            // The normal gives ±1 on one axis and the corner ±1 on the other two, so the product
            // with `half` reaches a corner of the box. The normal itself is stored unscaled and
            // keeps its length of 1.
            for (const Vec3 corner : {-u - v, u - v, u + v, -u + v})
                mesh.vertices.push_back({centre + (normal + corner) * half, normal});
            for (const uint32_t index : {0, 1, 2, 0, 2, 3})
                mesh.indices.push_back(first + index);
        }
    }
    return mesh;
}

// gtest makes a new fixture for each test, so nothing a renderer has kept passes from one test to
// the next. The renderer is made after SetUpTestSuite and goes before TearDownTestSuite, so it has
// a context for its whole life.
class RendererTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        // Has to come before SDL_Init, which picks the video driver. The 1 overrides a value set
        // from outside, so the tests run without a display.
        SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
        ASSERT_EQ(SDL_Init(SDL_INIT_VIDEO), 0) << SDL_GetError();
        // SDL reads these attributes when the window and the context are made; set later they
        // would have no effect here.
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        window = SDL_CreateWindow("test", 0, 0, kWidth, kHeight, SDL_WINDOW_OPENGL);
        // Also makes the context current on this thread, which the Renderer constructor relies on.
        context = SDL_GL_CreateContext(window);
        ASSERT_TRUE(context) << SDL_GetError();
    }
    static void TearDownTestSuite() {
        SDL_GL_DeleteContext(context);
        SDL_DestroyWindow(window);
        SDL_Quit();
    }

    // Only the mesh's address is kept, so the mesh must outlive the draws that use it. With an
    // unknown material the assertion leaves just this function: the test fails but runs on without
    // the drawable.
    void add(const Mesh& mesh, const char* material, bool castsShadow = true) {
        const Material* found = findMaterial(material);
        ASSERT_TRUE(found) << material;
        drawables.push_back({&mesh, found, Mat4(1), castsShadow});
    }
    void draw() {
        // Set before each drawing, since a push_back may have moved the vector's storage and left
        // the old span pointing at nothing.
        frame.drawables = drawables;
        renderer->draw(frame, kWidth, kHeight);
        picture = renderer->capture();
        EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
    }
    // Red, green and blue of a point, counted from the bottom left.
    Vec3 at(int x, int y) const {
        // The image's rows run from the top down, while the tests count from the bottom: y = 0
        // reads row 119. This holds only for pictures kHeight high.
        const uint8_t* pixel = picture.at(x, kHeight - 1 - y);
        return {pixel[0], pixel[1], pixel[2]};
    }
    // From 0 to 765, the three channels added up.
    float brightness(int x, int y) const { return at(x, y).r + at(x, y).g + at(x, y).b; }

    static inline SDL_Window* window = nullptr;
    static inline SDL_GLContext context = nullptr;
    const std::unique_ptr<Renderer> renderer = std::make_unique<Renderer>();
    std::vector<Drawable> drawables;
    Frame frame;
    Image picture;
};

}  // namespace

TEST_F(RendererTest, EveryMaterialCanBeDrawn) {
    const Mesh mesh = box({0, 0, 3}, Vec3(1));
    for (const auto& [name, material] : readMaterials(programFile("data/materials.yaml"))) {
        if (material.shader == "asDrawn") continue;  // never reaches the renderer
        SCOPED_TRACE(name);
        drawables.clear();
        // Cleared each time, so that a sky is drawn with no box before it and a box with no sky
        // left over from the material before.
        frame.sky = nullptr;
        if (material.shader == "sky") {
            frame.sky = &material;
        } else {
            drawables.push_back({&mesh, &material});
        }
        EXPECT_NO_THROW(draw());
    }
}

TEST_F(RendererTest, XIsRightYIsUpAndZLeadsAway) {
    const Mesh upperRight = box({1, 0.7f, 4}, Vec3(0.3f));
    // Its centre is 1.5 times that of the brass box, so both lie on one line of sight. Were depth
    // ignored, the box added later would show at pixel (120, 90).
    const Mesh behindIt = box({1.5f, 1.05f, 6}, Vec3(0.2f));
    add(upperRight, "brass");
    add(behindIt, "xrayGreenMaterial");
    draw();
    // The brass box's front, at z = 3.7, covers about x 107 to 131 and y 76 to 99. The two dark
    // points below are its mirror images to the left and downwards, which a flipped axis would
    // light up.
    EXPECT_GT(brightness(120, 90), 100);
    EXPECT_GT(at(120, 90).r, at(120, 90).b);
    EXPECT_EQ(brightness(40, 90), 0);
    EXPECT_EQ(brightness(120, 30), 0);
}

TEST_F(RendererTest, OnlyClockwiseTrianglesFaceTheEye) {
    Mesh mesh;
    mesh.vertices = {{{-1, -1, 3}, -kForward}, {{0, 1, 3}, -kForward}, {{1, -1, 3}, -kForward}};
    // Lower left, top, lower right: clockwise as the eye sees it. The second mesh swaps the last
    // two corners and changes nothing else, so only the winding can make it vanish.
    mesh.indices = {0, 1, 2};
    add(mesh, "brass");
    draw();
    EXPECT_GT(brightness(80, 60), 0);
    Mesh turned = mesh;
    turned.indices = {0, 2, 1};
    drawables.clear();
    add(turned, "brass");
    draw();
    EXPECT_EQ(brightness(80, 60), 0);
}

TEST_F(RendererTest, AThingShadesTheTableBesideIt) {
    const Mesh table = box({0, -0.1f, 0}, {3, 0.1f, 3});
    const Mesh thing = box({0, 0.3f, 0}, Vec3(0.3f));
    frame.eye = {.position = {0, 4, 0}, .rotation = lookAlong({0, -1, 0}, kForward)};
    frame.lightDirection = {1, -1, 0};
    const auto besideIt = [&](bool castsShadow) {
        drawables.clear();
        add(table, "woodMaterial0");
        add(thing, "brass", castsShadow);
        draw();
        // Pixel 100 is 20 right of the middle, x = 0.55 on the table. The thing ends at x = 0.3
        // and is 0.6 high, and under light falling at 45 degrees its shadow reaches x = 0.9.
        return brightness(100, 60);
    };
    EXPECT_LT(besideIt(true), 0.6f * besideIt(false));
}

TEST_F(RendererTest, ASeeThroughMagazineShadesTheTableButNotItsCartridges) {
    const Mesh table = box({0, -0.1f, 0}, {3, 0.1f, 3});
    const Mesh magazine = box({0, 0.3f, 0}, Vec3(0.3f));  // it lies on the table
    const Mesh cartridge = box({0, 0.3f, 0}, Vec3(0.1f));
    frame.eye = {.position = {0, 4, 0}, .rotation = lookAlong({0, -1, 0}, kForward)};
    frame.lightDirection = {1, -1, 0};
    const auto seen = [&](bool castsShadow) {
        drawables.clear();
        add(table, "woodMaterial0");
        add(cartridge, "cardboard");
        add(magazine, "smoke", castsShadow);
        draw();
        // The magazine's top edge shows up to about pixel 93, so 98 is bare table at about x =
        // 0.5, inside the magazine's shadow, which ends at 0.9. The cartridge casts its shadow in
        // both runs; only the magazine's changes.
        return std::pair(brightness(80, 60), brightness(98, 60));  // the cartridge, and the table beside it
    };
    const auto without = seen(false);
    const auto with = seen(true);
    EXPECT_GT(with.first, 0.9f * without.first);
    EXPECT_LT(with.second, 0.7f * without.second);
}

TEST_F(RendererTest, WhatLiesInAnXRayedPartThrowsNoShadowWithoutAReason) {
    const Mesh table = box({0, -0.1f, 0}, {3, 0.1f, 3});
    const Mesh shell = box({0, 0.3f, 0}, {0.5f, 0.28f, 0.3f});
    const Mesh spring = box({0.2f, 0.3f, 0}, Vec3(0.2f));
    frame.eye = {.position = {0, 4, 0}, .rotation = lookAlong({0, -1, 0}, kForward)};
    frame.lightDirection = {1, -1, 0};
    const auto besideIt = [&](const char* shellsLook, bool castsShadow) {
        drawables.clear();
        add(table, "woodMaterial0");
        add(spring, "steel", castsShadow);
        // The shell never casts a shadow itself, so what darkens the table can only come from the
        // spring inside it.
        add(shell, shellsLook, false);
        draw();
        // The shell's outline ends near pixel 101, and 102 meets the table at about x = 0.6. The
        // spring's shadow would reach x = 0.9, so this point lies in it when there is one.
        return brightness(102, 60);
    };
    const float lit = besideIt("xrayBlackMaterial", false);
    EXPECT_GT(besideIt("xrayBlackMaterial", true), 0.95f * lit);
    EXPECT_LT(besideIt("ghostMaterial", true), 0.7f * lit)
        << "a ghost shows where it goes, and takes nothing away";
}

TEST_F(RendererTest, HollowsAreDarkerThanWhatStandsOut) {
    const Mesh table = box({0, -0.1f, 0}, {3, 0.1f, 3});
    const Mesh plate = box({0, 0.05f, 0}, {0.5f, 0.05f, 0.5f});
    const Mesh ridge = box({0, 0.2f, 0}, {0.05f, 0.1f, 0.5f});
    frame.eye = {.position = {0, 1.5f, 0}, .rotation = lookAlong({0, -1, 0}, kForward)};
    // Straight down, so the ridges throw no shadow into the gaps between them, and darkness there
    // has to come from the hollow itself.
    frame.lightDirection = -kUp;
    add(table, "woodMaterial0");
    add(plate, "rubber");
    draw();
    const float flat = brightness(80, 60);
    for (const float x : {-0.2f, 0.0f, 0.2f}) {
        add(ridge, "rubber");
        drawables.back().toWorld = glm::translate(Mat4(1), {x, 0, 0});
    }
    draw();
    EXPECT_GT(brightness(80, 60), 1.1f * flat);
    // Pixel 91 falls on the plate at about x = 0.11, in the gap between the middle ridge, which
    // ends at 0.05, and the next, which begins at 0.15.
    EXPECT_LT(brightness(91, 60), 0.9f * flat);
}

TEST_F(RendererTest, LinesFinerThanAPixelAreEvenOnPictures) {
    // The height of one pixel in units at distance 3, about 0.02. The line is 0.3 of that high, so
    // it can slip between sample points.
    const float pixel = 2 * 3 * std::tan(glm::radians(frame.eye.fieldOfView / 2)) / kHeight;
    const Mesh line = box(Vec3(0), {1, pixel * 0.15f, 0.001f});
    add(line, "brass");
    // The slope of 3 degrees takes the line over about three pixel rows within the columns
    // measured, so that it meets the rows at many different heights.
    drawables[0].toWorld = glm::translate(Mat4(1), {0, 0, 3}) * glm::mat4_cast(aroundAxis(kForward, 3));
    frame.drawables = drawables;
    picture = renderer->drawPicture(frame, kWidth, kHeight);
    int least = 1000;
    int most = 0;
    for (int x = 50; x < 110; ++x) {
        int covered = 0;
        // With no sky the background is clear, so alpha tells how much of a pixel the line covers.
        // Adding up a column makes it not matter over how many rows the line is spread.
        for (int y = 0; y < kHeight; ++y)
            covered += picture.at(x, y)[3];
        least = std::min(least, covered);
        most = std::max(most, covered);
    }
    EXPECT_GT(least, 0.6f * static_cast<float>(most));
}

TEST_F(RendererTest, GroovesFinerThanAPixelDoNotFlicker) {
    const float pixel = 2 * 3 * std::tan(glm::radians(frame.eye.fieldOfView / 2)) / kHeight;
    Mesh grooves;
    for (uint32_t i = 0; i < 100; ++i) {  // their sides lean to the left and the right by turns
        const float x = (static_cast<float>(i) - 50) * 0.7f * pixel;
        const Vec3 normal = normalised({i % 2 ? 1 : -1, 0, -0.6f});
        grooves.vertices.push_back({{x, -0.5f, 3}, normal});
        grooves.vertices.push_back({{x, 0.5f, 3}, normal});
        if (i == 0) continue;
        // The negative numbers wrap around as unsigned and come back in the sum: for i = 1 the
        // corners are 0, 1, 2 and 2, 1, 3. This joins the pair of vertices before to the present
        // one, clockwise to the eye, which is why i = 0 is skipped.
        for (const uint32_t corner : {-2, -1, 0, 0, -1, 1})
            grooves.indices.push_back(2 * i + corner);
    }
    add(grooves, "steelBright");
    frame.lightDirection = kForward;  // somewhere each groove mirrors the sun
    constexpr int kSteps = 8;
    float change = 0;
    float light = 0;
    std::vector<float> before;
    for (int step = 0; step < kSteps; ++step) {
        // An eighth of a pixel for each step, so the grooves creep across less than one pixel in
        // all. Large changes in a column are then flicker and not movement.
        drawables[0].toWorld = glm::translate(Mat4(1), {static_cast<float>(step) * pixel / kSteps, 0, 0});
        draw();
        std::vector<float> now;
        for (int x = 60; x < 100; ++x)
            now.push_back(brightness(x, 60));
        // Empty on the first step, which has nothing to be compared with.
        for (size_t i = 0; i < before.size(); ++i) {
            change += std::abs(now[i] - before[i]);
            light += now[i];
        }
        before = now;
    }
    EXPECT_LT(change, 0.15f * light);
}

TEST_F(RendererTest, StraightThingsThrowStraightShadowsOnPictures) {
    constexpr int kWide = 1280;
    constexpr int kHigh = 320;
    const Mesh table = box({0, -0.1f, 0}, {3, 0.1f, 3});
    const Mesh thing = box({0, 0.08f, 0}, {1, 0.08f, 0.2f});
    add(table, "paper");
    add(thing, "steel");
    drawables[1].toWorld = glm::mat4_cast(aroundAxis(kUp, 4));
    frame.drawables = drawables;
    frame.eye = {.position = {0, 3, -0.3f}, .rotation = lookAlong(-kUp, kForward), .fieldOfView = 12};
    picture = renderer->drawPicture(frame, kWide, kHigh);
    // Where the shadow ends in each column, coming from the lit table.
    constexpr int kHalfLit = 160;
    std::vector<float> edge;
    for (int x = 400; x < 880; ++x) {
        int y = kHigh - 1;
        // Rows count from the top here, so this climbs from the lit table at the bottom of the
        // picture to the first pixel in shadow. The light leans towards -z, which is down in this
        // view. The bottom row has to be lit, for the row below the one found is read next.
        while (y > 0 && picture.at(x, y)[1] >= kHalfLit)
            --y;
        const auto dark = static_cast<float>(picture.at(x, y)[1]);
        const auto bright = static_cast<float>(picture.at(x, y + 1)[1]);
        // Finds the edge between two rows by how far each is from half lit: with 100 above and 220
        // below it is y + 60 / 120, half a row further down. The first is under 160 and the second
        // is not, so the divisor isn't zero.
        edge.push_back(static_cast<float>(y) + (kHalfLit - dark) / (bright - dark));
    }
    constexpr size_t kNear = 16;  // pixels: longer than a step of the shadow's edge would be
    float wave = 0;
    // Compares a point with the middle between its neighbours 16 columns to either side. On a
    // straight line that gives 0 whatever the slope, so the thing's turn of 4 degrees doesn't
    // count. Writing i + kNear < size avoids an unsigned subtraction.
    for (size_t i = kNear; i + kNear < edge.size(); ++i)
        wave = std::max(wave, std::abs(edge[i] - (edge[i - kNear] + edge[i + kNear]) / 2));
    EXPECT_LT(wave, 0.8f);
}

TEST_F(RendererTest, InnerPartsShowThroughXrayShells) {
    const Mesh shell = box({0, 0, 4}, Vec3(1));
    const Mesh inner = box({0, 0, 4}, Vec3(0.3f));
    add(shell, "xrayBlackMaterial1");
    add(inner, "brass");
    draw();
    // The shell's front is nearer than the brass all over the middle, so a shell that hid things
    // as solid ones do would leave no brass here.
    EXPECT_GT(brightness(80, 60), 100);
}

TEST_F(RendererTest, SheetsLandWhereTheyAreTold) {
    Image flag(2, 1);  // red, and half-clear green
    flag.pixels = {255, 0, 0, 255, 0, 255, 0, 128};
    // Covers x 20 to 60 and y 90 to 110. The points checked are near the ends, away from the seam
    // where the two colours meet.
    Sheet sheet{.image = &flag, .centre = {40, 100}, .size = {40, 20}};
    Sheet turned = sheet;
    turned.centre = {120, 60};
    turned.degrees = 90;  // red to the bottom
    Sheet clipped = sheet;
    clipped.centre = {40, 20};
    // Lets through x 20 to 25 only. Pixel 28 would be red without it, which is why it is checked
    // for black.
    clipped.clip = {20, 10, 5, 20};
    const std::vector sheets{sheet, turned, clipped};
    frame.sheets = sheets;
    draw();
    EXPECT_EQ(at(25, 100), Vec3(255, 0, 0));
    // Green with alpha 128 over black leaves 255 × 128 / 255 = 128.
    EXPECT_EQ(at(55, 100), Vec3(0, 128, 0));
    EXPECT_EQ(at(55, 112), Vec3(0));
    EXPECT_EQ(at(120, 45), Vec3(255, 0, 0));
    EXPECT_EQ(at(120, 75), Vec3(0, 128, 0));
    EXPECT_EQ(at(22, 20), Vec3(255, 0, 0));
    EXPECT_EQ(at(28, 20), Vec3(0));
    // The flag goes out of scope before the fixture's renderer does, so what is kept for it is
    // dropped while its address still means this image.
    renderer->release(&flag);
}

TEST(Materials, MistakesAreToldWithFileAndLine) {
    const std::string path = testing::TempDir() + "materials.yaml";
    const auto complaint = [&](const char* text) -> std::string {
        // The stream is a temporary: it is closed at the end of this statement, so the text is in
        // the file before it is read. Each call overwrites the text before.
        std::ofstream(path) << text;
        try {
            readMaterials(path);
        } catch (const std::runtime_error& e) {
            return e.what();
        }
        return "none";
    };
    EXPECT_EQ(complaint("steel: {shader: solid, _Rough: 0.5}"), "none");
    EXPECT_THAT(complaint("steel: {shader: solid}\nbrass: {_Rough: 0.5}"),
                HasSubstr("materials.yaml:2: brass"));
    EXPECT_THAT(complaint("steel: {shader: solid}\nsteel: {shader: glossy}"),
                HasSubstr("materials.yaml:2: steel is there already"));
    EXPECT_THAT(complaint("steel:\n  shader: solid\n  _Color: [a, b]"), HasSubstr("materials.yaml:3"));
    // Only some line number is asked for, as a brace left open may be noticed at more than one
    // place.
    EXPECT_THAT(complaint("steel: {shader: solid\n"), HasSubstr("materials.yaml:"));
}

TEST_F(RendererTest, WhatIsEnclosedIsLeftOutUntilItIsSeenAgain) {
    Mesh round = box({0, 0, 4}, Vec3(0.2f));
    while (round.indices.size() < 400)  // a small box isn't worth the trouble
        round.indices.insert(round.indices.end(), round.indices.begin(), round.indices.begin() + 36);
    const Mesh magazine = box({0, 0, 4}, Vec3(0.5f));
    // Gives back whether anything was drawn, which is what most of this test is about. It sets the
    // span again because drawables come and go between calls.
    const auto update = [&] {
        frame.drawables = drawables;
        return renderer->update(frame, kWidth, kHeight);
    };
    const auto brightnessNow = [&] {
        picture = renderer->capture();
        return brightness(80, 60);
    };
    add(round, "brass");
    renderer->setSamples(4);  // it is drawn finely at once
    ASSERT_TRUE(update());
    const float seen = brightnessNow();
    ASSERT_GT(seen, 100);
    for (int i = 0; i < 20; ++i)
        ASSERT_FALSE(update()) << "it does not hide itself";

    add(magazine, "brass");
    EXPECT_TRUE(update());
    const float covered = brightnessNow();
    // Both are brass, but the magazine's front is nearer and lit differently, so a changed value
    // shows that it now covers the round.
    EXPECT_NE(covered, seen);
    // Runs until there is nothing left to draw, so that by then the renderer has had time to find
    // the round hidden.
    while (update()) {
    }

    drawables.pop_back();
    ASSERT_TRUE(update());
    // The first update takes the magazine away, and this one puts back the round that had been
    // left out. One update alone isn't enough, hence the second check for true.
    EXPECT_TRUE(update()) << "the magazine has gone, and with it what it hid";
    EXPECT_EQ(brightnessNow(), seen);
    while (update()) {
    }
    EXPECT_EQ(brightnessNow(), seen);
}

TEST_F(RendererTest, WhatMovesBehindOthersIsDrawnOnlyOnceItComesOut) {
    const Mesh table = box({0, -0.1f, 0}, {3, 0.1f, 3});
    const Mesh magazine = box({0, 0.3f, 0}, Vec3(0.25f));
    Mesh round = box({0, 0.3f, 0}, Vec3(0.1f));
    while (round.indices.size() < 400)  // a small box isn't worth the trouble
        round.indices.insert(round.indices.end(), round.indices.begin(), round.indices.begin() + 36);
    frame.eye = {.position = {0, 4, 0}, .rotation = lookAlong(-kUp, kForward)};
    renderer->setSamples(4);
    const auto moveTo = [&](float x) {
        // Index 2 is the round, by the order in which the loop below adds the three.
        drawables[2].toWorld = glm::translate(Mat4(1), {x, 0, 0});
        frame.drawables = drawables;
        return renderer->update(frame, kWidth, kHeight);
    };
    for (const bool castsShadow : {false, true}) {
        SCOPED_TRACE(castsShadow);
        drawables.clear();
        add(table, "paper");
        add(magazine, "steel");
        add(round, "brass", castsShadow);
        float x = 0;
        for (int i = 0; i < 3; ++i)  // until it is known to be hidden, from the eye and from the sun
            moveTo(x += 0.01f);
        while (moveTo(x)) {
        }
        // The magazine reaches x = 0.25 and the round 0.1 beyond its own centre, so up to about
        // 0.12 it stays wholly inside, out of sight and, when it casts a shadow, out of the sun
        // too.
        while (x < 0.12f)
            ASSERT_FALSE(moveTo(x += 0.01f)) << "nobody sees that it is at " << x;
        for (int i = 0; i < 20; ++i)
            moveTo(0.3f);
        renderer->showAgain();
        moveTo(0.3f);
        // Has to be read before `whole` draws, because both renderers draw into the one window.
        const Image partly = renderer->capture();
        const auto whole = std::make_unique<Renderer>();
        whole->setSamples(4);
        whole->draw(frame, kWidth, kHeight);
        picture = whole->capture();
        EXPECT_GT(at(94, 60).r, 1.2f * at(94, 60).b) << "the brass is seen";
        int different = 0;
        for (size_t i = 0; i < partly.pixels.size(); ++i)
            different += std::abs(partly.pixels[i] - picture.pixels[i]) > 10;
        EXPECT_EQ(different, 0);
    }
}

TEST_F(RendererTest, OnlyWhatChangesIsDrawnAndLaterAllOfItFinely) {
    const Mesh thing = box({0, 0, 4}, Vec3(0.2f));
    add(thing, "brass");
    add(thing, "brass");
    // Turned by 10 degrees so that its edges cut across pixels at a slant; edges along the pixel
    // rows would show little difference between smooth and jagged.
    drawables[1].toWorld = glm::translate(Mat4(1), {1, 0.5f, 0}) * glm::mat4_cast(aroundAxis(kForward, 10));
    // Lists the steps at which update drew something, so a test can tell both how often and when.
    const auto stepsDrawn = [&](int steps) {
        std::vector<int> drawn;
        frame.drawables = drawables;
        for (int step = 0; step < steps; ++step) {
            if (renderer->update(frame, kWidth, kHeight)) drawn.push_back(step);
        }
        picture = renderer->capture();
        return drawn;
    };
    // Edges are smooth where there are colours between that of the thing and the dark behind it.
    const auto edges = [&] {
        int between = 0;
        for (int y = 0; y < kHeight; ++y) {
            // From column 90 on only the second thing is counted: the first ends near 88 and later
            // moves further left. Pixel (112, 74) lies on the second thing's front and gives its
            // full brightness.
            for (int x = 90; x < kWidth; ++x)
                between += brightness(x, y) > 15 && brightness(x, y) < 0.6f * brightness(112, 74);
        }
        return between;
    };
    EXPECT_THAT(stepsDrawn(1), testing::SizeIs(1));
    const int smooth = edges();
    EXPECT_THAT(stepsDrawn(30), testing::IsEmpty()) << "under a resting eye edges are smooth at once";
    frame.eye.position.x += 0.1f;
    EXPECT_THAT(stepsDrawn(1), testing::SizeIs(1));
    // Back to exactly where it was, so that the picture can differ from the first one only in how
    // finely it is drawn.
    frame.eye.position.x -= 0.1f;
    EXPECT_THAT(stepsDrawn(1), testing::SizeIs(1));
    EXPECT_NE(edges(), smooth) << "a moving eye sees less";
    // One drawing in 30 resting steps: the fine one that follows a movement of the eye. After it
    // there is nothing more to do.
    EXPECT_THAT(stepsDrawn(30), testing::SizeIs(1));
    EXPECT_EQ(edges(), smooth);
    drawables[0].toWorld[3].x -= 0.1f;
    EXPECT_EQ(stepsDrawn(1), std::vector{0});
    EXPECT_EQ(edges(), smooth) << "what stays as it is keeps its smooth edges";
    renderer->showAgain();
    EXPECT_EQ(stepsDrawn(1), std::vector{0}) << "the window was covered";
}

// In any order, and while the last change is still at work.
TEST_F(RendererTest, WhateverChangesThePictureIsThereAsIfDrawnWhole) {
    constexpr int kChanges = 80;
    constexpr int kThings = 6;
    constexpr const char* kLooks[] = {"steel", "brass", "xrayBlackMaterial", "smoke", "ghostMaterial"};
    constexpr const char* kTables[] = {"woodMaterial0", "woodMaterial1", "paper"};
    // A fixed seed, so a failure comes back with the same changes in the same order.
    std::minstd_rand random(1);
    // Includes `most` itself, so upTo(4) picks among five entries. The numbers in the calls have
    // to follow the lengths of the lists they choose from.
    const auto upTo = [&](int most) { return static_cast<int>(random() % (most + 1)); };
    const auto between = [&](float least, float most) {
        return glm::mix(least, most, static_cast<float>(upTo(1000)) / 1000);
    };
    const Mesh table = box({0, -0.1f, 0}, {3, 0.1f, 3});
    const Mesh part = box(Vec3(0), {0.3f, 0.1f, 0.15f});
    glm::ivec2 size(kWidth, kHeight);
    // Skips index 0, the table, which has its own list of materials.
    const auto aThing = [&]() -> Drawable& { return drawables[1 + upTo(kThings - 1)]; };
    const auto put = [&](Drawable& thing) {
        thing.toWorld = glm::translate(Mat4(1), {between(-1, 1), between(0.1f, 0.4f), between(-1, 1)});
    };
    const std::function<void()> changes[] = {
        [&] {  // another scene
            drawables.clear();
            add(table, "paper");
            for (int i = 0; i < kThings; ++i) {
                add(part, kLooks[upTo(4)]);
                put(drawables.back());
            }
        },
        [&] {
            frame.eye.position = {between(-0.5f, 0.5f), between(2.5f, 4), between(-0.5f, 0.5f)};
            frame.eye.rotation = lookAlong(-frame.eye.position, kForward);
        },
        [&] {
            // Steps of 10 from 160 × 120 down to 60 × 40, so the squares compared below fit
            // without a rest.
            size = {kWidth - 10 * upTo(10), kHeight - 10 * upTo(8)};
        },
        [&] { renderer->setSamples(2 * upTo(2)); },
        [&] { drawables[0].material = findMaterial(kTables[upTo(2)]); },
        [&] { aThing().material = findMaterial(kLooks[upTo(4)]); },  // as x-rays do
        [&] { put(aThing()); },
    };
    const auto whole = std::make_unique<Renderer>();
    whole->setSamples(4);
    for (int change = 0; change < kChanges; ++change) {
        // The first two rounds make a scene and set the eye, since the later changes expect
        // drawables to be there. After that any of the seven may come, a new scene included.
        changes[change < 2 ? change : upTo(6)]();
        frame.drawables = drawables;
        // Between 1 and 16 updates, so the next change sometimes arrives before the work of the
        // last is done.
        for (int left = upTo(15); left >= 0; --left)
            renderer->update(frame, size.x, size.y);
        // `whole` drew over the shared window in the round before, so the picture has to be
        // brought back before it is captured.
        renderer->showAgain();
        renderer->update(frame, size.x, size.y);
        const Image partly = renderer->capture();
        whole->draw(frame, size.x, size.y);
        picture = whole->capture();
        // Edges may be jagged yet: the colour of whole squares counts.
        constexpr int kSquare = 10;
        int most = 0;
        for (int y = 0; y < size.y; y += kSquare) {
            for (int x = 0; x < size.x; x += kSquare) {
                int sum = 0;
                // Walks a square by rows and adds signed differences in green, so a jagged edge
                // that is too bright in one pixel and too dark in the next mostly cancels out. A
                // thing missing or left behind shifts the whole square and stays in the sum.
                for (int i = 0; i < kSquare * kSquare; ++i)
                    sum += partly.at(x + i % kSquare, y + i / kSquare)[1] -
                           picture.at(x + i % kSquare, y + i / kSquare)[1];
                most = std::max(most, std::abs(sum) / (kSquare * kSquare));
            }
        }
        EXPECT_LT(most, 40) << "after change " << change;
    }
}
