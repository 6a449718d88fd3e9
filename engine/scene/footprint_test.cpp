/*
 * Tries footprints of real box colliders, some made in code and some read from scene text, against
 * distances worked out by hand.
 */
#include "engine/scene/footprint.h"

#include <gtest/gtest.h>

#include "engine/scene/collider.h"
#include "engine/scene/scene.h"
#include "testing/scene_text.h"

TEST(Footprint, AThingGoesToTheNearestFreePlaceOrToWhereItLiesOverOthersLeast) {
    Scene scene;
    const auto lying = [&](Vec3 place, Vec3 size) {
        Object* thing = scene.create("thing");
        thing->add<Collider>()->makeBox(Vec3(0), size);
        thing->setPosition(place);
        return Footprint(*thing);
    };
    const Footprint thing = lying({0, 0, 0}, {1, 1, 1});
    const std::vector<Footprint> weapon = {lying({0, 0, 0}, {2, 1, 3})};
    const struct {
        float right;  // so far the table goes there
        // Half widths of 0.5 and 1 make 1.5 the first free way to the right. With the table's edge
        // at 1.7 the thing can go only 1.2, where it overlaps least. The 0.05 leaves room for the
        // search step of 0.04.
        float way;
    } cases[] = {{3, 1.5f}, {1.7f, 1.2f}};
    for (const auto& [right, way] : cases) {
        const Vec2 found = wayToFreePlace(thing, weapon, {-1, -1.5f}, {right, 1.5f}, 0);
        EXPECT_NEAR(found.x, way, 0.05f) << "of " << right;
    }
}

TEST(Footprint, ARingIsAroundWhatGetsOutOfItNowhere) {
    SceneText text(R"(
objects:
  ring:
    colliders:
      - {box: [0.6, 0.1, 0.1], at: [0, 0, 0.25]}
      - {box: [0.6, 0.1, 0.1], at: [0, 0, -0.25]}
      - {box: [0.1, 0.1, 0.6], at: [0.25, 0, 0]}
      - {box: [0.1, 0.1, 0.6], at: [-0.25, 0, 0]}
  hook:
    colliders:
      - {box: [0.6, 0.1, 0.1], at: [0, 0, 0.25]}
      - {box: [0.1, 0.1, 0.6], at: [0.25, 0, 0]}
      - {box: [0.1, 0.1, 0.6], at: [-0.25, 0, 0]}
  pin:
    colliders: [{box: [0.1, 0.1, 0.1]}]
)");
    ASSERT_TRUE(text.report.isClean()) << text.report.toText();
    const auto footprint = [&](const char* name) { return Footprint(*text.scene->find(name)); };
    // The pin has 0.15 to each wall, so its fourth step of 0.04 hits one. From 0.8 it starts
    // outside, and the hook is open towards -z.
    EXPECT_TRUE(footprint("ring").isAround(footprint("pin"), Vec2(0)));
    EXPECT_FALSE(footprint("ring").isAround(footprint("pin"), Vec2(0.8f, 0)));
    EXPECT_FALSE(footprint("hook").isAround(footprint("pin"), Vec2(0)));
}
