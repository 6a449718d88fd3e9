// What a finger has that comes down on each weapon: what is seen there.
#include <algorithm>
#include <cmath>
#include <iterator>
#include <vector>

#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/parts/hand.h"
#include "core/parts/legs.h"
#include "core/parts/root_detail.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/sight.h"
#include "testing/aside.h"
#include "testing/parts_in_picture.h"
#include "testing/weapon_test.h"

// Neither what lies under a part comes through it, nor does its body stand for its catch.
TEST_P(WeaponTest, APressTakesNothingThatIsHidden) {
    constexpr int kDirections = 12;
    constexpr int kRings = 8;
    constexpr size_t kEdge = 3;   // one in so many: there its neighbour may be felt
    constexpr size_t kSlit = 15;  // places, of a hundred over the part
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    finger->wait(60);
    const PartsInPicture picture(*scene);
    const float reach = Grasp::kFingertip * input().screen.y;
    const auto isSeenNear = [&](const DetailController& part, Vec2 point) {
        for (int i = 0; i < kRings * kDirections; ++i) {
            const float turn = glm::two_pi<float>() * static_cast<float>(i % kDirections) / kDirections;
            const float away = reach * static_cast<float>(1 + i / kDirections) / kRings;
            const DetailController* beside =
                picture.seenAt(point + Vec2(std::cos(turn), std::sin(turn)) * away);
            if (beside && beside->object->isPartOf(*part.object)) return true;
        }
        return false;
    };
    for (const DetailController* part : game->details) {
        if (!part->object->isActive() || part == game->rootDetail) continue;
        std::string wrong;
        size_t count = 0;
        const std::vector<Vec2> places = picture.placesOf(*part);
        if (places.size() < kSlit) continue;  // no finger fits on what shows there
        for (const Vec2 place : places) {
            const DetailController* taken = picture.takenAt(place);
            const bool isOwn =
                taken && (part->object->isPartOf(*taken->object) || taken->object->isPartOf(*part->object));
            if (!taken || isOwn || isSeenNear(*taken, place) || picture.placesOf(*taken).empty()) continue;
            ++count;
            wrong = taken->object->name;
        }
        EXPECT_LE(kEdge * count, places.size()) << "a press on " << part->object->name << " takes " << wrong
                                                << " at " << count << " of " << places.size() << " places";
    }
}

// A tap on it frees only what its scene says; the finger that stays takes the magazine along.
TEST_P(WeaponTest, AFingerOnTheCatchDrawsTheMagazineOut) {
    constexpr int kDirections = 8;
    start(GameStartMode::firing);
    auto* magazine = scene->findOne<BoxMagazine>();
    MagazineCatch* hold = magazine ? magazine->magLockObj : nullptr;
    if (!hold || hold->object->layer() != Layer::touchable) GTEST_SKIP() << "no finger can press one";
    ASSERT_TRUE(finger->grab(*hold));
    finger->wait(kLongestTap);
    ASSERT_EQ(magazine->isLatched(), !hold->freesAtTouch);
    if (hold->freesAtTouch) return;
    for (int i = 0; i < kDirections && magazine->isLatched(); ++i) {
        const float turn = glm::two_pi<float>() * static_cast<float>(i) / kDirections;
        const Vec3 way(std::cos(turn), 0, std::sin(turn));
        if (magazine->way().isWayOff(way)) finger->drag(way * 0.3f);
    }
    EXPECT_TRUE(magazine->touchedDown);
    EXPECT_FALSE(magazine->isLatched());
}

TEST_P(WeaponTest, TheHandThatTookTheMagazineOutPutsItBack) {
    start(GameStartMode::firing);
    auto* magazine = scene->findOne<BoxMagazine>();
    if (!magazine) GTEST_SKIP() << "it has none";
    const std::string home = magazine->way().current().name;
    ASSERT_EQ(finger->play(hints().frees), "");
    ASSERT_TRUE(finger->grab(*magazine));
    const Vec3 away(-1, 0, -1.2f);
    finger->drag(away);
    if (!magazine->way().current().isLoose) GTEST_SKIP() << "it comes out another way";
    finger->drag(-away);
    finger->letGo();
    finger->wait(60);
    EXPECT_EQ(magazine->way().current().name, home);
}

// However long it is pressed, and let go again.
TEST_P(WeaponTest, WhatACatchFreesWaitsThereForAHand) {
    start(GameStartMode::firing);
    for (DetailController* hold : game->details) {
        std::vector<DetailController*> parts;
        std::ranges::copy_if(game->details, std::back_inserter(parts), [&](const DetailController* part) {
            return part->isFreedBy(*hold) && !part->isOff();
        });
        if (parts.empty() || hold->object->layer() != Layer::touchable) continue;
        const std::string gone = tryAside([&]() -> std::string {
            if (!finger->grab(*hold)) return "";
            finger->wait(2 * kLongestTap);
            finger->letGo();
            finger->wait(90);
            const auto part = std::ranges::find_if(parts, &DetailController::isOff);
            return part == parts.end() ? "" : (*part)->object->name;
        });
        EXPECT_EQ(gone, "") << "has come off by itself after a press on " << hold->object->name;
    }
}
