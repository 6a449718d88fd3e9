/*
 * Checks how a part slides along a path, turns between angle limits and lets go of a finger, and
 * how a sound latch holds back repeats. The fixture builds a small scene: a workbench, a frame, a
 * path and one started part, under a camera that looks straight down. The tests drive the part by
 * hand, with a touch down, onTouch calls for new finger places, and a move or rotate call for each
 * pass. Expected values follow from that geometry, so a change to the path or the camera shifts
 * them.
 */
#include "core/parts/detail_controller.h"

#include <gtest/gtest.h>

#include "core/parts/legs.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"
#include "testing/bare_workbench.h"

namespace {

// A part on a path of one unit along x.
class PartTest : public testing::Test {
protected:
    Scene scene;
    // Members are built in the order they are declared: the scene before what it creates, and the
    // frame before the path and the part that hang on it.
    Workbench* game = scene.create("GameController")->add<BareWorkbench>();
    Object* frame = scene.create("frame");
    Object* path = makePath({0, 0, 0}, {1, 0, 0});
    DetailController* part = scene.create("part", frame)->add<DetailController>();

    PartTest() {
        part->moveBoundsObj = path;
        part->onStart();
        Object* eye = scene.create("camera");
        eye->add<Camera>();
        // Looking down with forward as the top of the picture makes a push along +z lead away from
        // the user.
        eye->setPosition({0, 5, 0});
        eye->setRotation(lookAlong(-kUp, kForward));
    }
    Object* makePath(Vec3 from, Vec3 to) {
        Object* start = scene.create("start", frame);
        start->setPosition(from);
        // The end is placed after its start, because moving the start later would carry its child
        // along.
        scene.create("end", start)->setPosition(to);
        return start;
    }
    void hold() { part->onTouchDown({0, 0, 0}, {0, 0, 0}, 1); }
};

}  // namespace

TEST_F(PartTest, StaysOnItsPathAndStopsExactlyAtItsEnds) {
    struct Case {
        Vec3 from, to;
    };
    // One place past the end, one before the start and one beside the path: the first two are held
    // at the nearer end, the third drops straight onto the path at x = 0.4.
    for (const Case& c : {Case{{1.5f, 0.2f, 0}, {1, 0, 0}}, Case{{-0.3f, 0, 0.4f}, {0, 0, 0}},
                          Case{{0.4f, 0.5f, 0}, {0.4f, 0, 0}}}) {
        part->object->setPosition(c.from);
        part->keepInBounds();
        EXPECT_TRUE(same(part->object->position(), c.to));
    }
    // A share of 1.7 is cut to 1, and the place must then equal the end exactly, not just within
    // the tolerance of same().
    part->setInCurrentBoundsPercentPosition(1.7f);
    EXPECT_EQ(part->object->position(), path->child(0)->position());
}

TEST_F(PartTest, SoundsAsItsWeaponIsPitched) {
    game->soundPitch = 0.8f;
    Object* bolt = scene.create("bolt", frame);
    // The fixture's part was started before the pitch changed, so a second one is started after
    // it.
    bolt->add<DetailController>()->onStart();
    EXPECT_FLOAT_EQ(bolt->get<AudioSource>()->pitch, 0.8f);
}

TEST_F(PartTest, ThePercentIsARatioOfDistances) {
    // The distance from the start is sqrt(0.09 + 0.16) = 0.5 on a path of length 1. A projection
    // onto the path would give 0.3.
    part->object->setPosition({0.3f, 0.4f, 0});
    EXPECT_FLOAT_EQ(part->getInCurrentBoundsPercentPosition(), 0.5f);
}

TEST_F(PartTest, AFingerMovesItByAShareOfItsWayInEachPass) {
    hold();
    part->onTouch({0, 0.1f, 0.05f});
    part->deltaMove(Vec3(0));
    EXPECT_EQ(part->object->position(), Vec3(0)) << "a push across the path moves nothing";
    // Back to where the hold began, so that the jump below is counted from the origin.
    part->onTouch({0, 0, 0});
    // A jump of the finger takes as many frames as it needs, each of two passes.
    const Vec3 far(0.5f, 0, 0);
    // moveDelta is the share of a single pass, at most 0.1 here. Two passes a frame give 0.2 + 0.2
    // + 0.1 = 0.5, the whole jump.
    for (const float step : {0.1f, 0.1f, 0.05f}) {
        EXPECT_FALSE(part->hasFollowedTo(far));
        part->onTouch(far);
        EXPECT_NEAR(part->moveDelta.x, step, 1e-6f);
    }
    EXPECT_TRUE(part->hasFollowedTo(far));
    part->onTouchUp();
    EXPECT_EQ(part->moveDelta, Vec3(0));
    part->onTouch({5, 0, 0});
    EXPECT_EQ(part->moveDelta, Vec3(0)) << "it is not held";
}

TEST_F(PartTest, WhatRisesFollowsTheFingerAwayFromTheUser) {
    part->moveBoundsObj = makePath({0, 0, 0}, {0, 1, 0});
    hold();
    part->onTouch({0, 0, 0.1f});
    part->deltaMove(Vec3(0));
    EXPECT_GT(part->object->position().y, 0.03f);
    EXPECT_GT(part->getLocalMoveDirection().y, 0);
    // The finger ends behind where it began, yet the part stops at the lower end of its path.
    part->onTouch({0, 0, -0.1f});
    part->deltaMove(Vec3(0));
    EXPECT_NEAR(part->object->position().y, 0, 1e-5f);
    // A spring is no finger: along the table it doesn't push upwards.
    part->springMove({0, 0, 0.1f}, Vec3(0));
    EXPECT_EQ(part->getLocalMoveDirection().y, 0);
}

TEST_F(PartTest, PushesAreToldAlongTheParentsAxes) {
    // Half a turn about z flips the signs of x and y and leaves z as it is.
    frame->setLocalEuler({0, 0, 180});
    part->moveDelta = {0.1f, 0.2f, 0.3f};
    EXPECT_TRUE(same(part->getLocalMoveDirection(), {-0.1f, -0.2f, 0.3f}));
    EXPECT_TRUE(same(part->getLocalRelativePosition({1, 0, 0}, {0, 0, 0}), {-1, 0, 0}));
}

TEST_F(PartTest, AnglePercentsAreReflectedNotClamped) {
    part->toAngle = {0, 90, 0};
    struct Case {
        float y, percent;
    };
    // With a range of 90 degrees, 99 is a share of 1.1 and comes back as 2 - 1.1 = 0.9. 350 is
    // 3.889, which lies 1.889 from 2.
    for (const Case& c : {Case{45, 0.5f}, Case{99, 0.9f}, Case{350, 1.8888f}}) {
        part->object->setLocalEuler({0, c.y, 0});
        EXPECT_NEAR(part->getFromToAnglePercentRotation(1), c.percent, 1e-3f) << c.y;
    }
    // The axes are numbered 0 to 2, so 3 names none and yields 0.
    EXPECT_EQ(part->getFromToAnglePercentRotation(3), 0);
    // Set for one axis, the share isn't limited: 1.5 * 90 = 135. Set without an axis, as below, it
    // stops at 90.
    part->setFromToAnglePercentRotation(1, 1.5f);
    EXPECT_EQ(part->object->localEuler(), Vec3(0, 135, 0));
    part->setFromToAnglePercentRotation(1.5f);
    EXPECT_EQ(part->object->localEuler(), Vec3(0, 90, 0));
}

TEST_F(PartTest, TurnsWithTheFingerBetweenItsLimits) {
    part->toAngle = {0, 60, 0};
    part->object->setPosition({0, 0, 0});
    part->onTouchDown({1, 0, 0}, {1, 0, 0}, 1);
    // A quarter of a turn of the finger, in steps of 10 degrees, each in two passes.
    for (int degrees = 10; degrees <= 90; degrees += 10) {
        part->onTouch(aroundAxis(kUp, static_cast<float>(degrees)) * kRight);
        part->Rotate(part->toAngle, part->fromAngle);
        part->Rotate(part->toAngle, part->fromAngle);
        EXPECT_NEAR(part->object->localEuler().y, std::min(degrees, 60), 0.2f);
    }
    // The finger went on to 90 degrees, but the part rests exactly on its limit, with no rounding
    // left over.
    EXPECT_EQ(part->object->localEuler(), Vec3(0, 60, 0));
}

TEST_F(PartTest, ALeverGoesWithThePointThatIsHeldAlsoSeenFromTheOtherSide) {
    // About the x axis, its tip goes from straight up to the far side: away from the user. From below it is
    // the other end that is held, and that comes nearer.
    part->toAngle = {90, 0, 0};
    // It starts at 45 degrees to have room both ways. The same push turns it up when held above
    // and down when held below, so multiplying by side makes both changes positive.
    for (const float side : {1.0f, -1.0f}) {
        part->object->setLocalEuler({45, 0, 0});
        part->onTouchDown(Vec3(0), part->object->rotation() * Vec3(0, side, 0), 1);
        part->onTouch({0, 0, 0.1f});
        part->RotateByDeltaMove(0, part->fromAngle, part->toAngle);
        EXPECT_GT((part->object->localEuler().x - 45) * side, 1) << side;
        part->onTouchUp();
    }
}

TEST_F(PartTest, ALeverBetweenTwoStopsThatLeaveNoRoomStaysThere) {
    const Vec3 stop(0, 0, 90);
    part->object->setLocalEuler(stop);
    part->onTouchDown(Vec3(0), Vec3(1, 0, 0), 1);
    part->onTouch({0, 0, 0.1f});
    // Both stops are the same angle, so the range to share out is zero, and the turn must come
    // through unchanged.
    part->RotateByDeltaMove(2, stop, stop);
    EXPECT_EQ(part->object->localEuler(), stop);
}

TEST_F(PartTest, APointOfThePartIsTurnedTowardsAPlace) {
    frame->setLocalEuler({0, 0, 180});
    Object* point = scene.create("point", part->object);
    point->setLocalPosition({0.3f, 0.1f, 0});
    const Vec3 place(0.2f, 0.7f, 0.9f);
    part->turnPointTowards(point, place);
    const Vec3 now = point->position();
    // Turning keeps the point's distance, so only its direction seen from above is compared, as x
    // / z.
    EXPECT_NEAR(now.x / now.z, place.x / place.z, 1e-4f);
    // The opposite direction has the same ratio; the sign of z rules it out.
    EXPECT_GT(now.z, 0);
}

TEST_F(PartTest, ASmallLeverFollowsTheFingerOnItsArcAndOnAStraightLine) {
    constexpr float kLength = 0.05f;
    const Vec3 tip(kLength, 0, 0);
    // Each call starts afresh from zero, leads the finger along the given way in 30 frames, and
    // returns the angle reached after letting go.
    const auto turnedBy = [&](const std::function<Vec3(float share)>& way) {
        constexpr int kFrames = 30;
        part->object->setLocalEuler(Vec3(0));
        part->onTouchDown(tip, tip, 1);
        for (int i = 1; i <= kFrames; ++i) {
            part->onTouch(way(static_cast<float>(i) / kFrames));
            for (int pass = 0; pass < game->UpdateMultiplier; ++pass)
                part->Rotate({0, 180, 0}, {0, 0, 0});
        }
        part->onTouchUp();
        return part->object->localEuler().y;
    };
    EXPECT_NEAR(turnedBy([&](float share) { return aroundAxis(kUp, 90 * share) * tip; }), 90, 5);
    // The finger ends 1.5 lengths to the side of the tip, at an angle of atan(1.5), about 56
    // degrees, so the lever should pass 50.
    EXPECT_GT(turnedBy([&](float share) { return tip - kForward * share * kLength * 1.5f; }), 50);
}

TEST_F(PartTest, IsSeenOnlyOverAZoneThatIsThere) {
    Object* zone = scene.create("zone");
    zone->setLayer(Layer::zone);
    zone->add<Collider>()->makeBox(Vec3(0), Vec3(1));
    const auto isSeenOver = [&](Vec3 place) {
        return part->isSeenOverWay(zone->get<Collider>(), zone->position(), place);
    };
    // The place is two units up: height doesn't count, only whether it is above the zone.
    EXPECT_TRUE(isSeenOver({0.3f, 2, 0.3f}));
    EXPECT_FALSE(isSeenOver({1.3f, 2, 0.3f}));
    zone->setActive(false);
    EXPECT_FALSE(isSeenOver({0.3f, 2, 0.3f}));
}

TEST_F(PartTest, HandsItsFingerOnOnlyToAFreePart) {
    auto* other = scene.create("other", frame)->add<DetailController>();
    other->onStart();
    // Without a touch controller no finger's slot can be written, so nothing may be handed over.
    hold();
    other->onTouchDown(Vec3(0), Vec3(0), 2);
    part->ToggleTouchToOther(other);
    // The part lets go all the same, while the other keeps its own finger 2 and doesn't take over
    // 1.
    EXPECT_FALSE(part->touchedDown);
    EXPECT_EQ(other->touchFingerIndex, 2);
}

TEST(SoundLatch, AClickSoundsOnceForEachArrival) {
    Scene scene;
    auto* source = scene.create("source")->add<AudioSource>();
    SoundCtrl sounds(source);
    const Clip click{"click", {0}};
    std::vector<float> heard;
    onClipPlayed = [&](const Clip&, float volume, float) { heard.push_back(volume); };
    // An unplayed clip isn't reported as allowed, though the first try below does sound; the
    // second is held back.
    EXPECT_FALSE(sounds.isAllowedToPlay(&click));
    sounds.tryPlaySound(&click);
    sounds.tryPlaySound(&click);
    EXPECT_EQ(heard.size(), 1u);
    // PlaySound ignores the latch and leaves it shut; setCanPlay opens it again for the next try.
    sounds.PlaySound(&click, 0.5f);
    EXPECT_FALSE(sounds.isAllowedToPlay(&click));
    sounds.setCanPlay(&click, true);
    sounds.tryPlaySound(&click, 0.25f);
    sounds.PlaySound(nullptr);
    EXPECT_EQ(heard, (std::vector<float>{1, 0.5f, 0.25f}));
    // The hook outlives this test and refers to the local list, so it has to be cleared before
    // that goes.
    onClipPlayed = nullptr;
}
