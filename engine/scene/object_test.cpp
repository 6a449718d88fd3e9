/*
 * Checks what Object promises about reading back: world places to the last bit, angles in the form
 * they were set, and an unchanged world place under a new parent. The tests share a chain of three
 * turned and shifted objects, so each value has to pass through real parents. Exact comparison is
 * used where a value was just set, and a tolerant one where it was worked out again.
 */
#include "engine/scene/object.h"

#include <gtest/gtest.h>

#include "engine/scene/scene.h"

namespace {

struct Nested {
    // Must stay the first member, since the initialisers below create their objects in it.
    Scene scene;
    Object* top = scene.create("top");
    Object* middle = scene.create("middle", top);
    Object* low = scene.create("low", middle);

    Nested() {
        top->setLocalEuler({10, 123, 180});
        top->setLocalPosition({0.37f, 0.11f, -0.9f});
        middle->setLocalEuler({0, 77, 0});
        middle->setLocalPosition({0.123f, 0, 0.456f});
    }
};

}  // namespace

TEST(Object, APlaceInTheWorldReadsBackToTheLastBit) {
    Nested n;
    for (const Vec3 place : {Vec3(1.1f, 0.3f, -0.7f), Vec3(-0.123456f, 0.654321f, 0.1f)}) {
        n.low->setPosition(place);
        EXPECT_EQ(n.low->position(), place);
        // Moving the parent there and back drops the kept world place, so only near equality can
        // be asked for.
        n.middle->setLocalPosition(n.middle->localPosition() + Vec3(1, 0, 0));
        n.middle->setLocalPosition(n.middle->localPosition() - Vec3(1, 0, 0));
        EXPECT_TRUE(same(n.low->position(), place));
    }
}

TEST(Object, AnglesReadBackAsSetAsLongAsNothingElseTurnsIt) {
    Nested n;
    for (const Vec3 angles : {Vec3(0, 0, 0), Vec3(0, 359, 0), Vec3(20, 90, 270)}) {
        n.low->setLocalEuler(angles);
        n.top->setLocalEuler({0, 5, 0});
        EXPECT_EQ(n.low->localEuler(), angles);
    }
    // The short way from 350 to 10 is 20 degrees across 0: a step of 15 gives 5, and the next one
    // arrives.
    n.low->setLocalEuler({0, 350, 0});
    n.low->turnTowards({0, 10, 0}, 15);
    EXPECT_NEAR(n.low->localEuler().y, 5, 0.01f);
    n.low->turnTowards({0, 10, 0}, 15);
    EXPECT_EQ(n.low->localEuler(), Vec3(0, 10, 0));
    // A lever that turns over the top still tells how far it has come.
    n.low->setLocalEuler({0, 0, 0});
    // A hundred steps of 0.7 make 70 degrees, enough for the widest gap, from 62 to 100 or 102 to
    // 170.
    for (const float x : {60.0f, 100.0f, 170.0f}) {
        for (int i = 0; i < 100; ++i)
            n.low->turnTowards({x, 0, 0}, 0.7f);
        n.low->turnTowards({x + 5, 0, 0}, 2);
        EXPECT_NEAR(n.low->localEuler().x, x + 2, 0.01f);
    }
}

TEST(Object, ANewParentLeavesItWhereItIs) {
    Nested n;
    n.low->setPosition({1, 2, 3});
    const Quat turn = n.low->rotation();
    n.low->setParent(n.top);
    EXPECT_EQ(n.low->position(), Vec3(1, 2, 3));
    EXPECT_TRUE(same(n.low->rotation(), turn));
    // The top object is a root, so its local step of 1 in y is the same step in the world, however
    // it is turned.
    n.top->setLocalPosition(n.top->localPosition() + Vec3(0, 1, 0));
    EXPECT_TRUE(same(n.low->position(), {1, 3, 3}));
}
