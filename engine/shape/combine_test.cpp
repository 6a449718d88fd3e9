#include <cmath>
#include <map>
#include <random>

#include <gtest/gtest.h>

#include "engine/shape/forms.h"

namespace {

// How many edges have no counterpart.
int gapsOf(const Solid& solid) {
    std::map<std::pair<int, int>, int> balance;
    for (const Solid::Triangle& triangle : solid.triangles) {
        for (size_t i = 0; i < 3; ++i) {
            const int a = triangle.corners[i];
            const int b = triangle.corners[(i + 1) % 3];
            balance[{std::min(a, b), std::max(a, b)}] += a < b ? 1 : -1;
        }
    }
    int gaps = 0;
    for (const auto& [edge, sum] : balance)
        gaps += sum != 0;
    return gaps;
}

// Boxes with whole numbers for corners meet face on face and edge on edge most of the time. Counting the
// cells of a grid tells what must come out.
TEST(Combine, boxesThatMeetFlush) {
    constexpr int kSize = 6;
    std::mt19937 random(7);
    std::uniform_int_distribution<int> corner(0, kSize);
    for (int run = 0; run < 60; ++run) {
        bool cells[kSize][kSize][kSize] = {};
        Solid body;
        for (int step = 0; step < 8; ++step) {
            int low[3], high[3];
            for (int axis = 0; axis < 3; ++axis) {
                do {
                    low[axis] = corner(random);
                    high[axis] = corner(random);
                } while (low[axis] >= high[axis]);
            }
            const Solid next = box({low[0], low[1], low[2]}, {high[0], high[1], high[2]});
            const bool isAdded = step % 2 == 0;
            body = isAdded ? join(body, next) : cut(body, next);
            int full = 0;
            for (int x = 0; x < kSize; ++x) {
                for (int y = 0; y < kSize; ++y) {
                    for (int z = 0; z < kSize; ++z) {
                        const bool isIn = x >= low[0] && x < high[0] && y >= low[1] && y < high[1] &&
                                          z >= low[2] && z < high[2];
                        if (isIn) cells[x][y][z] = isAdded;
                        full += cells[x][y][z];
                    }
                }
            }
            ASSERT_NEAR(body.volume(), full, 1e-3) << "run " << run << ", step " << step;
            ASSERT_EQ(gapsOf(body), 0) << "run " << run << ", step " << step;
        }
    }
}

// Round bodies at any angle: what two of them share and what each has alone adds up to the whole.
TEST(Combine, roundBodiesAtAnyAngle) {
    std::mt19937 random(3);
    std::uniform_real_distribution<double> number(-1, 1);
    for (int run = 0; run < 16; ++run) {
        const Solid one = turned({{{-10, 0}, {10, 0}, {10, 4}, {4, 6}, {-10, 5}}});
        Solid two = turned({{{-8, 2}, {8, 2}, {8, 5}, {-8, 5}}});
        const Vec3d axis = glm::normalize(Vec3d(number(random), number(random), number(random)));
        const double angle =
            run % 4 == 0 ? 0 : number(random) * 3;  // every fourth lies in line with the other
        glm::dmat4 placed(glm::mat4_cast(glm::angleAxis(angle, axis)));
        placed[3] = glm::dvec4(number(random) * 5, run % 2 ? number(random) * 5 : 0, 0, 1);
        two.transform(placed);
        const Solid common = overlap(one, two);
        const Solid left = cut(one, two);
        const Solid both = join(one, two);
        EXPECT_NEAR(common.volume() + left.volume(), one.volume(), 0.05) << "run " << run;
        EXPECT_NEAR(both.volume(), one.volume() + two.volume() - common.volume(), 0.05) << "run " << run;
        EXPECT_GT(common.volume(), 0) << "run " << run;
        for (const Solid* solid : {&common, &left, &both})
            EXPECT_EQ(gapsOf(*solid), 0) << "run " << run;
    }
}

}  // namespace
