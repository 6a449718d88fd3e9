/*
 * Checks what a picture reports from one frame to the next: single things, changes that touch
 * everything, and movements too small to see. Each test changes the fixture's lists or frame and
 * calls `turn()`, which hands them over and returns the difference. A second `turn()` without a
 * change has to report nothing, which shows that the first one took the new state in.
 */
#include "engine/render/shown_picture.h"

#include <gtest/gtest.h>

#include <functional>
#include <utility>

namespace {

struct ShownPictureTest : testing::Test {
    Material steel{"steel", "solid", {}, {}};
    Material glass{"glass", "xray", {}, {}};
    Mesh meshes[3];
    std::vector<Drawable> things;
    std::vector<Spark> sparks = std::vector<Spark>(1);
    std::vector<Sheet> sheets = std::vector<Sheet>(1);
    Frame frame;
    ShownPicture picture;

    ShownPictureTest() {
        for (const Mesh& mesh : meshes)
            things.push_back({&mesh, &steel, Mat4(1), true, &mesh});
    }
    // Gives the frame the lists as they are now, since tests insert, erase and swap in them. The
    // eye, the light and the sky are set in `frame` directly.
    ShownPicture::Change turn() {
        frame.drawables = things;
        frame.sparks = sparks;
        frame.sheets = sheets;
        return picture.turnTo(frame);
    }
    float placeShown(size_t thing) const { return picture.frame().drawables[thing].toWorld[3].x; }
};

}  // namespace

TEST_F(ShownPictureTest, TellsWhichThingsLookDifferent) {
    // With nothing known yet, even an unchanged frame counts as new everywhere.
    EXPECT_TRUE(turn().isEverywhere) << "nothing was shown before";
    EXPECT_TRUE(turn().isNone());

    const Mesh another;
    const struct {
        const char* what;
        std::function<void()> change;
        std::vector<const Mesh*> meshes;  // of the things as they were and as they are
    } cases[] = {
        {"a thing moves", [&] { things[1].toWorld[3].x += 0.001f; }, {&meshes[1], &meshes[1]}},
        {"it turns to glass", [&] { things[2].material = &glass; }, {&meshes[2], &meshes[2]}},
        {"a setting changes glass", [&] { glass.values["_Rim"] = Vec4(0.5f); }, {&meshes[2], &meshes[2]}},
        {"a thing appears before others",
         [&] {
             things.insert(things.begin(), {&another, &steel});
         },
         {&another}},
        {"and goes again", [&] { things.erase(things.begin()); }, {&another}},
        {"they change places in the list", [&] { std::swap(things[0], things[2]); }, {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        c.change();
        const ShownPicture::Change change = turn();
        EXPECT_FALSE(change.isEverywhere);
        std::vector<const Mesh*> changed;
        for (const Drawable& thing : change.things)
            changed.push_back(thing.mesh);
        // A changed thing is listed twice, as it was and as it is; one that came or went only
        // once.
        EXPECT_EQ(changed, c.meshes);
        EXPECT_TRUE(turn().isNone()) << "afterwards";
    }
}

TEST_F(ShownPictureTest, TellsWhatChangesEverything) {
    turn();
    // Order matters here too: the last case changes steel, which is the sky only since the case
    // before.
    const std::vector<std::pair<const char*, std::function<void()>>> changes = {
        {"the camera turns", [&] { frame.eye.rotation = aroundAxis(kUp, 1); }},
        {"a shot flashes", [&] { frame.flashPower = 1; }},
        {"there is another sky", [&] { frame.sky = &steel; }},
        {"a setting changes the sky", [&] { steel.values["_Color"] = Vec4(1); }},
    };
    for (const auto& [what, change] : changes) {
        change();
        EXPECT_TRUE(turn().isEverywhere) << what;
        EXPECT_TRUE(turn().isNone()) << "after " << what;
    }
    sparks[0].colour.w = 0.5f;
    // One spark before and one after make two: both places have to be drawn again.
    EXPECT_EQ(turn().sparks.size(), 2u) << "as it was, and as it is";
    ++sheets[0].version;
    const ShownPicture::Change change = turn();
    // Sheets lie over the picture, so a new version of one leaves `isNone()` true and is told
    // separately.
    EXPECT_TRUE(change.isNone() && change.hasOtherSheets);
}

TEST_F(ShownPictureTest, WhatTremblesStaysWhereItIsShownAndCannotCreepAway) {
    turn();
    // Half of what counts as seen, so two steps may go by unshown and the third is too far.
    constexpr float kTremble = 1e-4f;
    things[0].toWorld[3].x += kTremble;
    // The eye trembles only once and stays within its limit. If it went beyond, everything would
    // be drawn again and the thing's lag would vanish.
    frame.eye.position.x += kTremble;
    EXPECT_TRUE(turn().isNone()) << "nobody sees that";
    EXPECT_EQ(placeShown(0), 0);
    for (int step = 0; step < 10; ++step) {
        things[0].toWorld[3].x += kTremble;
        turn();
        // The lag is at most two steps; the other half leaves room for rounding. At 0.0003 the
        // thing is shown there, then it waits again.
        EXPECT_NEAR(placeShown(0), things[0].toWorld[3].x, 2.5f * kTremble);
    }
    EXPECT_GT(placeShown(0), 8 * kTremble);
}
