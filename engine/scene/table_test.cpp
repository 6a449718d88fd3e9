/*
 * Loads a small pistol from scene text and checks where its parts come to lie: apart from one
 * another, on the table, around the middle, or at the places they are told. Variants are made by
 * inserting entries into the same text before loading it. Lengths in the text are divided by the
 * scale of 100, so the expected numbers are in hundreds of millimetres.
 */
#include "engine/scene/table.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/scene/footprint.h"
#include "engine/scene/rigid_body.h"
#include "testing/scene_text.h"

namespace {

// The barrel is carried by the slide, which shows that a part can lie apart from its carrier. The
// sight has no mass and is to stay on the slide.
const std::string kPistol = R"(
scale: 100
axes: {x: forward, z: up}
parts:
  frame: {shape: {material: steel, box: [0..160, -100..0, 30]}, solid: yes}
  slide: {at: [80, 20], mass: 0.3, solid: yes, shape: {material: steel, box: [0..170, 0..35, 25]}}
  barrel: {on: slide, at: [80, 10], mass: 0.2, solid: yes, shape: {material: steel, box: [50..165, 5..18, 13]}}
  magazine: {at: [20, -50], mass: 0.1, solid: yes, shape: {material: steel, box: [5..40, -105..5, 20]}}
  pin: {at: [60, -20], mass: 0.01, solid: yes, shape: {material: steel, box: [55..60, -22..-18, 30]}}
  sight: {on: slide, at: [150, 35], solid: yes, shape: {material: steel, box: [145..155, 35..40, 4]}}
)";

Footprint footprintOf(const Scene& scene, const char* name) {
    return Footprint(*scene.find(name), [](const Object& o) { return o.get<RigidBody>() != nullptr; });
}

}  // namespace

TEST(Table, PartsThatGiveNoPlaceAreLaidOutAroundTheWeapon) {
    const SceneText loaded(kPistol);
    ASSERT_TRUE(loaded.report.isClean()) << loaded.report.toText();
    const std::vector<const char*> names = {"frame", "slide", "barrel", "magazine", "pin"};
    Vec2 low(9), high(-9);
    for (const char* name : names) {
        const Footprint own = footprintOf(*loaded.scene, name);
        for (const char* other : names) {
            // Comparing the pointers is enough, as both loops go through the same list.
            if (name == other) continue;
            // At least 10 mm between any two.
            EXPECT_GT(own.gapTo(footprintOf(*loaded.scene, other)), 0.1f) << name << ", " << other;
        }
        EXPECT_NEAR(ownBounds(*loaded.scene->find(name)).min.y, 0, 0.02f) << name;
        low = glm::min(low, own.low());
        high = glm::max(high, own.high());
    }
    EXPECT_LT(high.x - low.x, 3.5f);
    EXPECT_LT(high.y - low.y, 2.2f);
    EXPECT_NEAR(low.y, -high.y, 0.01f) << "it all lies in the middle";
    const Object* slide = loaded.scene->find("slide");
    // From [80, 20] to [150, 35] it is 70 and 15, and the root of 70² + 15² is 71.6 mm.
    EXPECT_NEAR(glm::length(loaded.scene->find("sight")->position() - slide->position()), 0.716f, 0.01f)
        << "what doesn't come off goes along";

    // What gives a place keeps it, whatever carries it; the others lie beside it.
    std::string told = kPistol;
    // Replacing no characters inserts the entry before the mass. The comma matters for finding the
    // right part: the pin's "mass: 0.01," doesn't match.
    told.replace(told.find("mass: 0.1,"), 0, "stripped: {table: [0, -110]}, ");
    told.replace(told.find("mass: 0.2,"), 0, "stripped: {table: [120, -110]}, ");
    told.replace(told.find("frame: {"), 8, "frame: {table: [-60, 60], ");
    const SceneText partly(told);
    ASSERT_TRUE(partly.report.isClean()) << partly.report.toText();
    EXPECT_NEAR(ownBounds(*partly.scene->find("magazine")).centre().z, -1.1f, 1e-3f);
    // The slide that carries the barrel has no told place and is laid out after it, so this fails
    // if the barrel's pose isn't put back.
    EXPECT_NEAR(ownBounds(*partly.scene->find("barrel")).centre().x, 1.2f, 1e-3f);
    EXPECT_NEAR(partly.scene->find("frame")->position().x, -0.6f, 1e-3f);
    for (const char* other : {"frame", "slide", "barrel", "pin"})
        EXPECT_GT(footprintOf(*partly.scene, "magazine").gapTo(footprintOf(*partly.scene, other)), 0)
            << other;
}

TEST(Table, TellsWhichPartsLieOverOneAnother) {
    std::string told = kPistol;
    // The middle of the magazine goes to the origin, where the frame lies too.
    told.replace(told.find("mass: 0.1,"), 0, "stripped: {table: [0, 0]}, ");
    const SceneText loaded(told);
    EXPECT_THAT(loaded.report.toText(), testing::HasSubstr("stripped: it lies over 'frame'"));
    // Only the magazine is blamed: the frame is never complained of, and the parts laid out by
    // themselves find room elsewhere.
    EXPECT_EQ(loaded.report.mistakes().size(), 1u) << loaded.report.toText();
}
