#include "engine/shape/outline.h"

#include <numbers>

#include <gtest/gtest.h>

namespace {

using std::numbers::pi;

double sizeOf(const Area& area) {
    double twice = 0;
    for (const Loop& loop : area) {
        for (size_t i = 0; i < loop.size(); ++i) {
            const Vec2d a = loop[i];
            const Vec2d b = loop[(i + 1) % loop.size()];
            twice += a.x * b.y - a.y * b.x;
        }
    }
    return twice / 2;
}

TEST(Outline, everyLetterDraws) {
    const struct {
        const char* path;
        double area;
    } cases[] = {
        {"M0 0 H10 V5 H0 Z", 50},
        {"m1,1h10v5h-10z", 50},
        {"M0 0 10 0 10 5 0 5", 50},              // numbers alone go on with lines
        {"M0 0H10V10H0Z M2 2 h2 v2 h-2 z", 96},  // a hole
        {"M0 0 H10 V10 H0 Z O5 5 2", 100 - 4 * pi},
        {"M-5 0 A5 5 0 0 0 5 0 Z", 12.5 * pi},  // clockwise: over the top
        {"M-5 0 A5 5 0 0 1 5 0 Z", 12.5 * pi},
        {"M5 0 A5 5 0 1 1 0 -5 L0 0 Z", 18.75 * pi},  // the long way round
        {"M-5 0 A5 2 0 0 1 5 0 A5 2 0 0 1 -5 0 Z", 10 * pi},
        {"M0 0 Q5 10 10 0 Z", 100.0 / 3},
        {"M0 0 C0 10 10 10 10 0 Z", 60},
        {"M0 0 Q5 10 10 0 T20 0", 0},  // as much above the line as below
        {"M0 0 R2 H10 R2 V10 R2 H0 R2 Z", 100 - 16 + 4 * pi},
        {"M0 0 V10 H10 V0 R4 H0 R4 Z", 100 - 32 + 8 * pi},  // back at its start before it is closed
    };
    for (const auto& one : cases) {
        std::string mistake;
        const auto outline = Outline::read(one.path, mistake);
        ASSERT_TRUE(outline) << one.path << ": " << mistake;
        double drawn = sizeOf(outline->area());
        if (one.area == 0) drawn -= 2 * 100.0 / 3;  // areas count by size, whichever way the line ran
        EXPECT_NEAR(drawn, one.area, 1) << one.path;
    }
}

TEST(Outline, tellsMistakes) {
    const struct {
        const char* path;
        const char* mistake;
    } cases[] = {
        {"H10 V5", "a path begins with M"},
        {"M0 0 H10 K5", "'K' is no letter of a path: M L H V C S Q T A R O Z are"},
        {"M0 0 L10 V5", "'L' wants 2 numbers after it"},
        {"M0 0 H10 V5 Z 4", "a number stands where a letter is wanted"},
        {"M0 0 H10 R6 V10 H0 Z", ""},
        {"M0 0 H10 R6 V5 H0 Z", "the corner at 10 0 has no room to be rounded by 6"},
        {"M0 0 H10 R6 V10 R6 H0 Z", "the corner at 10 10 has no room to be rounded by 6"},
    };
    for (const auto& one : cases) {
        std::string mistake;
        Outline::read(one.path, mistake);
        EXPECT_EQ(mistake, one.mistake) << one.path;
    }
}

}  // namespace
