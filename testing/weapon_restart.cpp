// "Restart" begins the same game as before, and only that takes the picture away from where the user has put
// it.
#include <gmock/gmock.h>

#include <map>
#include <set>

#include "core/firing/bullet_shell.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/camera_controller.h"
#include "core/parts/legs.h"
#include "core/parts/root_detail.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/sight.h"
#include "studio/studio.h"
#include "testing/rounds.h"
#include "testing/weapon_test.h"

namespace {

// How a part lies, and what it is.
struct Lying {
    Vec3 place{0};
    Quat turn = kNoRotation;
    std::string state;
    bool isSeen = false;
};

std::map<std::string, Lying> partsOf(const GameController& game) {
    std::map<std::string, Lying> parts;
    for (const DetailController* part : game.details) {
        const Object& thing = *part->object;
        if (thing.get<BulletShell>()) continue;  // they roll
        const bool isSeen = thing.isActive() && !seenBounds(thing).isEmpty();
        std::string state = isSeen ? "seen" : "unseen";
        if (!part->way().isEmpty()) state += " " + part->way().current().name;
        parts[thing.name] = {thing.position(), thing.rotation(), state, isSeen};
    }
    return parts;
}

std::string differences(const std::map<std::string, Lying>& first, const std::map<std::string, Lying>& now) {
    constexpr float kElsewhere = 0.08f;
    constexpr float kAskew = 20;  // degrees
    std::string all;
    for (const auto& [name, lying] : now) {
        const auto known = first.find(name);
        if (known == first.end()) {
            all += "\n" + name + " is new";
            continue;
        }
        const Lying& before = known->second;
        if (lying.state != before.state) all += "\n" + name + " is " + lying.state + ", not " + before.state;
        if (!lying.isSeen && !before.isSeen) continue;
        const Vec3 away = lying.place - before.place;
        if (glm::length(away) > kElsewhere)
            all += "\n" + name + " lies " + std::to_string(away.x) + " " + std::to_string(away.y) + " " +
                   std::to_string(away.z) + " from its place";
        if (const float turned = angleBetween(lying.turn, before.turn); turned > kAskew)
            all += "\n" + name + " is turned by " + std::to_string(turned);
    }
    return all;
}

}  // namespace

TEST_P(WeaponTest, ARestartIsANewGame) {
    constexpr int kComesToRest = 60;
    for (const GameStartMode mode : {GameStartMode::firing, GameStartMode::detaching,
                                     GameStartMode::attaching, GameStartMode::detaching_attaching}) {
        SCOPED_TRACE("mode " + std::to_string(static_cast<int>(mode)));
        start(mode);
        finger->wait(kComesToRest);
        const auto first = partsOf(*game);
        const int roundsBefore = rounds();
        if (mode == GameStartMode::firing) {
            ASSERT_EQ(finger->play(hints().load), "");
            pullTrigger(30);
        }
        const bool isDetaching = mode != GameStartMode::attaching;
        const std::vector<TutorClip> clips = game->tutor_animation->clipsFor(isDetaching);
        const size_t all = mode == GameStartMode::detaching_attaching ? clips.size() : clips.size() * 2 / 3;
        for (size_t i = 0; i < all; ++i)
            finger->play(clips[i]);
        if (mode == GameStartMode::detaching_attaching)
            finger->play(game->tutor_animation->attachingClips()[0]);
        game->FlipRootDetail();
        finger->restart();
        finger->wait(kComesToRest);
        EXPECT_EQ(differences(first, partsOf(*game)), "");
        EXPECT_EQ(rounds(), roundsBefore);
        EXPECT_EQ(game->gameState, GameController::waiting_start);
        EXPECT_EQ(game->progress_step, 0);
        EXPECT_EQ(game->penalty, 0);
    }
}

// One that begins between two places, and would go on the way it went last.
TEST_P(WeaponTest, AfterARestartAClickTakesALeverWhereTheFirstOneDid) {
    start(GameStartMode::firing);
    for (DetailController* part : std::vector(game->details)) {
        const Legs& way = part->way();
        const auto isClickFromHere = [&](const Transition& next) {
            return next.goesAtClick && next.from == way.current().number;
        };
        if (std::ranges::count_if(way.transitions(), isClickFromHere) < 2) continue;
        const auto click = [&] {
            EXPECT_TRUE(finger->grab(*part)) << part->object->name;
            finger->letGoOfAll();
            finger->wait(30);
            return way.current().name;
        };
        const std::string first = click();
        click();
        finger->restart();
        EXPECT_EQ(click(), first) << part->object->name;
        finger->restart();
    }
}

TEST_P(WeaponTest, TheWindowsEdgeCutsNothingOffAsAGameBegins) {
    constexpr int kComesToRest = 60;
    constexpr float kBetween = 6;  // pixels
    const auto cutOff = [&] {
        std::set<std::string> names;
        const auto look = [&](Vec2 point) {
            for (const Sight::Seen& seen :
                 scene->sight().along(scene->findOne<Camera>()->rayThrough(point))) {
                const Object* thing = seen.object;
                while (thing && !thing->get<DetailController>())
                    thing = thing->parent();
                if (thing) names.insert(thing->name);
            }
        };
        const Vec2 last = input().screen - 1.0f;
        for (float x = 0; x < last.x; x += kBetween) {
            look({x, 1});
            look({x, last.y});
        }
        for (float y = 0; y < last.y; y += kBetween) {
            look({1, y});
            look({last.x, y});
        }
        return names;
    };
    for (const GameStartMode mode : {GameStartMode::firing, GameStartMode::detaching,
                                     GameStartMode::attaching, GameStartMode::tutorial_attach}) {
        SCOPED_TRACE("mode " + std::to_string(static_cast<int>(mode)));
        start(mode);
        finger->wait(kComesToRest);
        EXPECT_THAT(cutOff(), testing::IsEmpty());
        game->FlipRootDetail();
        finger->wait(kComesToRest);
        EXPECT_THAT(cutOff(), testing::IsEmpty()) << "turned over";
    }
}

TEST_P(WeaponTest, ThePictureStaysWhereTheUserHasPutIt) {
    constexpr int kSteps = 3;
    start(GameStartMode::detaching);
    const Object& rig = *game->cameraCtrl->object;
    const Vec3 begun = rig.position();
    for (int i = 0; i < 10; ++i) {
        game->cameraCtrl->MoveSpeed({6, 4, 0});
        finger->wait();
    }
    finger->wait(60);
    const Vec3 panned = rig.position();
    ASSERT_GT(glm::distance(panned, begun), 0.1f);
    for (int step = 0; step < kSteps; ++step) {
        const TutorClip clip = game->tutor_animation->detachingClips()[static_cast<size_t>(step)];
        ASSERT_EQ(finger->play(clip), "");
        finger->letGoOfAll();
        finger->wait(60);
        if (!game->rootDetail->isFlipped) {
            ASSERT_LT(glm::distance(rig.position(), panned), 0.01f) << "after " << clip.name;
        }
    }
}
