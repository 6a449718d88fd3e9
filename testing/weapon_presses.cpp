// What a finger has that comes down on each weapon: what is seen there.
#include <algorithm>
#include <cmath>

#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/parts/hand.h"
#include "core/parts/legs.h"
#include "core/parts/root_detail.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/sight.h"
#include "testing/weapon_test.h"

namespace {

// The parts of a weapon in the picture.
class PartsInPicture {
public:
    explicit PartsInPicture(Scene& scene)
        : game(*scene.findOne<GameController>()), eye(*scene.findOne<Camera>()), sight(scene.sight()) {}

    // The part that is drawn there; null beside all.
    const DetailController* seenAt(Vec2 point) const {
        const std::vector<Sight::Seen> seen = sight.along(eye.rayThrough(point));
        const Object* thing = seen.empty() ? nullptr : seen.back().object;
        while (thing && !thing->get<DetailController>())
            thing = thing->parent();
        return thing ? thing->get<DetailController>() : nullptr;
    }
    // Points of a grid over the part at which it is seen.
    std::vector<Vec2> placesOf(const DetailController& part) const {
        constexpr int kCells = 10;
        constexpr float kEdge = 8;  // pixels
        std::vector<Vec2> places;
        const Box around = sight.boundsOf(*part.object);
        if (around.isEmpty()) return places;
        const Box region = eye.toScreen(around);
        for (int cell = 0; cell < kCells * kCells; ++cell) {
            const Vec2 share = (Vec2(cell % kCells, cell / kCells) + 0.5f) / static_cast<float>(kCells);
            const Vec2 point = Vec2(region.min) + Vec2(region.size()) * share;
            if (point == glm::clamp(point, Vec2(kEdge), input().screen - kEdge) && seenAt(point) == &part)
                places.push_back(point);
        }
        return places;
    }
    const DetailController* takenAt(Vec2 point) const { return game.mtCtrl->takenAt(point).part; }

private:
    const GameController& game;
    const Camera& eye;
    const Sight& sight;
};

}  // namespace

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
