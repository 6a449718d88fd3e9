/*
 * Checks the conventions other code relies on: the order of Euler turns, exact arrival, the axes
 * of lookAlong and the sign of ray distances.
 */
#include "engine/base/maths.h"

#include <gtest/gtest.h>

TEST(Maths, EulerAnglesTurnByZThenXThenY) {
    const Vec3 p = fromEuler({30, 90, 45}) * kRight;
    const Vec3 expected =
        aroundAxis(kUp, 90) * (aroundAxis(kRight, 30) * (aroundAxis(kForward, 45) * kRight));
    EXPECT_TRUE(same(p, expected));
}

TEST(Maths, EulerAnglesReadBackAsWritten) {
    for (float x : {0.0f, 20.0f, 340.0f}) {
        for (float y : {0.0f, 90.0f, 181.0f, 359.0f}) {
            for (float z : {0.0f, 180.0f, 270.0f}) {
                const Vec3 back = toEuler(fromEuler({x, y, z}));
                // Rotations are compared, not angles, since one rotation has two forms.
                EXPECT_TRUE(same(fromEuler(back), fromEuler({x, y, z}))) << x << " " << y << " " << z;
                // Stricter than same(), which lets through about 0.16 degrees.
                EXPECT_LT(glm::length(fromEuler(back) * kForward - fromEuler({x, y, z}) * kForward), 1e-5f);
                EXPECT_TRUE(back.x >= 0 && back.x < 360 && back.y >= 0 && back.y < 360 && back.z >= 0 &&
                            back.z < 360);
            }
        }
    }
}

TEST(Maths, SmallTurnsArriveExactly) {
    const Quat target = fromEuler({0, 90, 0});
    Quat q = fromEuler({0, 89.9f, 0});
    EXPECT_NEAR(angleBetween(q, target), 0.1f, 0.001f);
    q = turnTowards(q, target, 0.2f);
    // Exact equality holds because a target within reach is returned as it is, without
    // interpolation.
    EXPECT_EQ(q, target);
}

TEST(Maths, LookAlongPointsForwardAndKeepsUp) {
    const Quat q = lookAlong({1, 0, 1}, kUp);
    EXPECT_TRUE(same(q * kForward, normalised({1, 0, 1})));
    EXPECT_TRUE(same(q * kUp, kUp));
    // Here the direction runs along `up`, so the helper axis is used.
    EXPECT_TRUE(same(lookAlong({0, 2, 0}, kUp) * kForward, kUp));
}

TEST(Maths, RayMeetsPlaneAheadBehindAndNever) {
    const Plane table({0, -1, 0}, {0, 0, 0});
    EXPECT_FLOAT_EQ(table.distanceAlong({{0, 2, 0}, {0, -1, 0}}), 2);
    // The sign follows the ray's direction: the plane now lies behind it.
    EXPECT_FLOAT_EQ(table.distanceAlong({{0, 2, 0}, {0, 1, 0}}), -2);
    EXPECT_FLOAT_EQ(table.distanceAlong({{0, 2, 0}, {1, 0, 0}}), 0);
}
