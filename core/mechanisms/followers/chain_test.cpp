/*
 * Checks the chain and the single link by geometry instead of stored results: joints lie on the
 * line and one link apart, a small shift of the beginning moves no joint far, and a sliding point
 * keeps its distance from a turning joint. The links of the chain tests have length 1, so place +
 * way is the next joint.
 */
#include "core/mechanisms/followers/chain.h"

#include <gtest/gtest.h>

TEST(Chain, EachJointIsOneLinkFromTheNextAndOnTheLine) {
    struct Case {
        const char* what;
        std::vector<Vec3> line;
        float begin;
    };
    // Radius 3 and steps of 9 degrees put neighbours about 0.47 apart, so a link of 1 has to pass
    // over points.
    std::vector<Vec3> bend;  // points that lie closer than a link
    for (int i = 0; i <= 30; ++i)
        bend.push_back(aroundAxis(kUp, 9.0f * static_cast<float>(i)) * Vec3(3, 0, 0));
    const Case cases[] = {
        {"straight", {{0, 0, 0}, {20, 0, 0}}, 0},
        {"begun further on", {{0, 0, 0}, {2, 0, 0}, {2, 9, 0}}, 3.5f},
        {"round a bend", bend, 0.3f},
        {"folded", {{0, 0, 0}, {4.3f, 0, 0}, {4.3f, 1.1f, 0}, {0, 1.1f, 0}, {0, 2.2f, 0}, {9, 2.2f, 0}}, 0},
        {"beyond the end", {{0, 0, 0}, {1.5f, 0, 0}}, 0},
        {"beyond the end from the start", {{0, 0, 0}, {1.5f, 0, 0}}, 4},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const std::vector<LaidLink> links = layChain(c.line, c.begin, 1, 12);
        ASSERT_EQ(links.size(), 12u);
        const Vec3 lastWay = normalised(c.line.back() - c.line[c.line.size() - 2]);
        std::vector<Vec3> line = c.line;
        // The chain may run past its line: begun at 4 on a line of 1.5, the twelfth joint lies at
        // 15. The added stretch gives such joints something to be measured against.
        line.push_back(line.back() + lastWay * 50.0f);
        for (size_t i = 0; i < links.size(); ++i) {
            float nearest = 100;
            for (size_t k = 1; k < line.size(); ++k) {
                const Vec3 way = line[k] - line[k - 1];
                // The share of the segment at which the joint's foot lies; clamped below, so that
                // beyond an end the distance to that end counts.
                const float along = glm::dot(links[i].place - line[k - 1], way) / glm::dot(way, way);
                nearest = std::min(nearest, glm::distance(links[i].place,
                                                          line[k - 1] + way * glm::clamp(along, 0.0f, 1.0f)));
            }
            EXPECT_NEAR(nearest, 0, 1e-4f) << "link " << i;
            const Vec3 joint = i == 0 ? links[0].place : links[i - 1].place + links[i - 1].way;
            EXPECT_LT(glm::distance(joint, links[i].place), 1e-4f) << "link " << i;
        }
    }
}

TEST(Chain, MovesOnSmoothlyThroughFolds) {
    std::vector<Vec3> line = {{0, 0, 0}};
    for (const float side : {1.0f, -1.0f, 1.0f}) {
        // Each half circle begins at the height of the last point and ends 1.2 above it, at x = 5
        // and x = 0 in turn. That is wider than a link, as layChain() asks of a bend.
        const Vec3 middle = side > 0 ? Vec3(5, line.back().y + 0.6f, 0) : Vec3(0, line.back().y + 0.6f, 0);
        for (int i = 0; i <= 6; ++i)
            line.push_back(middle +
                           aroundAxis(kForward, side * 30.0f * static_cast<float>(i)) * Vec3(0, -0.6f, 0));
    }
    constexpr float kStep = 0.02f;
    std::vector<LaidLink> before = layChain(line, 0, 1, 20);
    for (float begin = kStep; begin < 1; begin += kStep) {
        const std::vector<LaidLink> now = layChain(line, begin, 1, 20);
        for (size_t i = 0; i < now.size(); ++i)
            EXPECT_LT(glm::distance(now[i].place, before[i].place), 5 * kStep)
                << "link " << i << " at " << begin;
        before = now;
    }
}

TEST(Link, HoldsAPointOfAPartThatSlides) {
    const Vec3 start(1, 0.5f, 0);
    const Vec3 end(5, 0.5f, 0);
    constexpr float kLength = 3;
    for (int i = 0; i <= 12; ++i) {  // the joint goes round, as on a toggle or a crank
        const Vec3 joint = aroundAxis(kForward, 30.0f * static_cast<float>(i)) * Vec3(1, 0, 0);
        // With the joint at (1, 0, 0) the point stands at x = 1 + sqrt(9 - 0.25), about 3.96,
        // which is a share of about 0.74.
        const float share = shareOnLink(joint, kLength, start, end);
        const Vec3 place = glm::mix(start, end, share);
        EXPECT_NEAR(glm::distance(joint, place), kLength, 1e-4f) << "at step " << i;
        EXPECT_GT(place.x, joint.x) << "it is pushed ahead, not drawn after";
    }
    // The path passes 8.5 below the joint, far beyond a link of 1. The root is then taken of 0,
    // which leaves the foot at x = 3: 2 of 4 units, or 0.5.
    const float share = shareOnLink({3, 9, 0}, 1, start, end);
    EXPECT_NEAR(share, 0.5f, 1e-5f) << "out of reach it stands beside the joint";
}
