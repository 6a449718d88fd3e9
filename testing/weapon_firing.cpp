// Each weapon is loaded, fires, and is filled again.
#include <algorithm>
#include <set>

#include "core/firing/bullet_emmiter.h"
#include "core/firing/fire_shaker.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/action/open_bolt.h"
#include "core/mechanisms/cylinder/cylinder.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/feeding/stripper_clip.h"
#include "core/mechanisms/feeding/tube_magazine.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/footprint.h"
#include "engine/scene/rigid_body.h"
#include "engine/scene/sight.h"
#include "studio/studio.h"
#include "testing/aside.h"
#include "testing/hurried_hand.h"
#include "testing/recording.h"
#include "testing/restless.h"
#include "testing/rounds.h"
#include "testing/weapon_test.h"

namespace {

constexpr int kLongPull = 120;
constexpr int kShortPull = 45;  // time enough for three shots, even in slow motion

// Those that lie where the weapon hides them.
int countHiddenCases(Scene& scene) {
    constexpr float kAbove = 0.05f;
    int hidden = 0;
    for (const auto& object : scene.objects()) {
        const auto* shell = object->get<BulletShell>();
        if (!shell || !shell->isBulletFired || !object->isActive()) continue;
        const auto* round = object->get<DetailController>();
        if (round && !round->isOff()) continue;  // it sits in a cylinder
        const Vec3 place = object->position();
        const RayHit hit =
            scene.physics().cast({place + Vec3(0, 3, 0), -kUp}, 5, layerMask(Layer::touchable));
        const auto* above = hit.collider ? hit.collider->object->get<DetailController>() : nullptr;
        hidden += above && !liesLoose(*above) && hit.point.y > place.y + kAbove;
    }
    return hidden;
}

int countUnseenCases(const Scene& scene) {
    const Camera& eye = *scene.findOne<Camera>();
    return static_cast<int>(std::ranges::count_if(scene.objects(), [&](const auto& object) {
        const auto* shell = object->template get<BulletShell>();
        const Vec3 seen = eye.toViewport(object->position());
        const bool isInPicture = std::min(seen.x, seen.y) > 0 && std::max(seen.x, seen.y) < 1;
        return shell && shell->isBulletFired && object->isActive() && !isInPicture;
    }));
}

unsigned movesOfBodies(const Scene& scene) {
    unsigned sum = 0;
    for (const auto& object : scene.objects())
        sum += object->get<RigidBody>() ? object->moves() : 0;
    return sum;
}

// From how many points of the picture, a pixel or two apart.
int cartridgesSeenIn(const BoxMagazine& magazine) {
    constexpr float kApart = 2;
    const Scene& scene = magazine.object->scene();
    const Camera& eye = *scene.findOne<Camera>();
    const Sight& sight = scene.sight();
    const Box box = sight.boundsOf(*magazine.object);
    const Vec2 one = eye.toScreen(box.min);
    const Vec2 other = eye.toScreen(box.max);
    int seen = 0;
    for (float x = std::min(one.x, other.x); x < std::max(one.x, other.x); x += kApart) {
        for (float y = std::min(one.y, other.y); y < std::max(one.y, other.y); y += kApart) {
            seen += std::ranges::any_of(sight.along(eye.rayThrough({x, y})), [&](const Sight::Seen& thing) {
                return std::ranges::count(magazine.MagazineBulletsObj->bullets, thing.object) > 0;
            });
        }
    }
    return seen;
}

}  // namespace

// Else a magazine on its way there is pushed in again, or comes back to lie in the cartridges.
TEST_P(WeaponTest, CartonStandsClearOfPartsAndOfTheMagazinesWay) {
    if (!hints().refill) GTEST_SKIP() << "it is filled by hand";
    start(GameStartMode::firing);
    const Footprint carton(*scene->find("carton"));
    const auto expectClear = [&](const DetailController& part, const char* when) {
        const Footprint lying(*part.object,
                              [](const Object& other) { return other.get<RigidBody>() != nullptr; });
        if (lying.isEmpty()) return;
        EXPECT_GT(lying.gapTo(carton), 0)
            << part.object->name << ' ' << when << " lies from " << lying.low().x << ", " << lying.low().y
            << " to " << lying.high().x << ", " << lying.high().y;
    };
    for (const DetailController* part : game->details)
        expectClear(*part, "at the start");
    auto& magazine = *scene->find(hints().magazine)->get<DetailController>();
    ASSERT_EQ(finger->play(hints().unload), "");
    Box way = seenBounds(*magazine.object);
    drawMagazineOut();
    way.add(seenBounds(*magazine.object));
    const bool isBeside = carton.low().x > way.max.x || carton.high().x < way.min.x;
    EXPECT_TRUE(isBeside || carton.low().y > way.max.z || carton.high().y < way.min.z)
        << "the magazine comes out from " << way.min.x << ", " << way.min.z << " to " << way.max.x << ", "
        << way.max.z;
}

// What comes out of the weapon is carried straight on to the box. It lies free beside that then, is full, and
// goes in again.
TEST_P(WeaponTest, IsRefilledInOneGo) {
    if (!hints().refill) GTEST_SKIP() << "it is filled by hand";
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    const int roundsBefore = rounds();
    ASSERT_GT(pullTrigger(kShortPull), 0);
    auto& magazine = *scene->find(hints().magazine)->get<DetailController>();
    ASSERT_EQ(finger->play(hints().unload), "");
    drawMagazineOut();
    const Object& box = *scene->find("carton");
    finger->carry(magazine, box.position());
    EXPECT_TRUE(magazine.isOff()) << "it has gone in again on its way";
    finger->letGoOfAll();
    finger->wait(120);
    const Footprint lying(*magazine.object,
                          [](const Object& other) { return other.get<RigidBody>() != nullptr; });
    const float gap = lying.gapTo(Footprint(box));
    EXPECT_GT(gap, 0) << "it lies on the box";
    EXPECT_LT(gap, 0.5f) << "it has gone elsewhere";
    for (const DetailController* part : game->details) {
        if (part == &magazine || !liesLoose(*part)) continue;
        EXPECT_GT(lying.gapTo(Footprint(*part->object)), 0) << "it lies on " << part->object->name;
    }
    if (const auto* withBox = dynamic_cast<const BoxMagazine*>(&magazine); withBox && !hints().hasLid) {
        EXPECT_GT(cartridgesSeenIn(*withBox), 12) << "it looks like an empty one";
    }
    ASSERT_EQ(finger->play(hints().reload), "");
    EXPECT_GE(rounds(), roundsBefore) << "it is not full";
}

// Who sees the box draws the magazine there in one straight drag.
TEST_P(WeaponTest, AStraightDragToTheBoxTakesTheMagazineOut) {
    if (!hints().refill) GTEST_SKIP() << "it is filled by hand";
    start(GameStartMode::firing);
    auto* magazine = scene->find(hints().magazine)->get<BoxMagazine>();
    if (!magazine) GTEST_SKIP() << "it is filled on the weapon";
    ASSERT_TRUE(finger->grab(*magazine));
    finger->dragTo(scene->find("carton")->position());
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(magazine->isOff()) << "it stays on the weapon";
}

// Whatever a hand fills it with now, and where that ghost lies in the end.
std::vector<ClipMove> WeaponTest::waysToFill() const {
    std::vector<ClipMove> ways;
    std::set<std::string> seen;
    for (const auto& object : scene->objects()) {
        auto* part = object->get<DetailController>();
        const auto* shell = object->get<BulletShell>();
        if (!part || !object->isActive() || (shell && shell->isBulletFired)) continue;
        if (!part->isOff()) continue;
        std::vector<ClipMove> own;
        if (auto* loose = object->get<LooseCartridge>()) {
            for (const CartridgePort* port : loose->port) {
                const int in = port->wayOn() ? loose->wayThrough(*port) : loose->wayInto(*port);
                if (port->takesOne()) own.push_back({loose, in, 0});
            }
        } else if (const auto* round = object->get<Round>()) {
            for (int chamber = 0; chamber < static_cast<int>(round->chambers.size()); ++chamber) {
                const bool isFree =
                    !round->cylinder->roundIn(chamber) && round->cylinder->takesRound(chamber);
                if (isFree) own.push_back({part, chamber, 1});
            }
        } else if (const auto* clip = object->get<StripperClip>()) {
            if (clip->goesIn()) own.push_back({part, StripperClip::seated, 0});
        }
        // Of those that are alike one is enough.
        for (const ClipMove& move : own) {
            const std::string kind = std::string(typeid(*part).name()) + part->way().at(move.leg)->name;
            if (seen.insert(kind).second) ways.push_back(move);
        }
    }
    return ways;
}

// What fills it by hand is dropped where its ghost lies in the end, a little beside that, or half-way in.
TEST_P(WeaponTest, WhatFillsItGoesInWhereItsGhostLies) {
    constexpr float kBeside = 0.06f;
    start(GameStartMode::firing);
    const bool isFilledByHand =
        scene->findOne<Cylinder>() || scene->findOne<TubePort>() || scene->findOne<StripperClip>();
    if (!isFilledByHand) GTEST_SKIP() << "it has a magazine for that";
    if (scene->findOne<Cylinder>()) {
        for (const auto& object : scene->objects()) {
            auto* round = object->get<Round>();
            if (round && round->isInCylinder()) round->hide();
        }
    } else {
        ASSERT_EQ(finger->play(hints().load), "");
        while (pullTrigger(kLongPull) > 0)
            finger->play(hints().between);
    }
    for (const ClipMove& move : movesOfText(hints().opens)) {
        if (waysToFill().empty()) finger->bring(move);
    }
    finger->wait(60);

    const std::vector<ClipMove> ways = waysToFill();
    if (const auto* cylinder = scene->findOne<Cylinder>(); cylinder && cylinder->reloadObject && ways.empty())
        GTEST_SKIP() << "its cylinder is filled at the carton";
    EXPECT_FALSE(ways.empty()) << "nothing can be put in" << whereParts();
    for (const ClipMove& ghost : ways) {
        DetailController& part = *ghost.part;
        const Legs& legs = part.way();
        const Vec3 place = legs.spot(*legs.at(ghost.leg), ghost.fraction).position;
        const int before = rounds();
        const auto letGo = [&]() -> std::string {
            finger->letGoOfAll();
            finger->wait(120);
            const auto* clip = dynamic_cast<const StripperClip*>(&part);
            const bool isIn = clip ? clip->isIn() && clip->standsAt(clip->AttachedBounds) : rounds() > before;
            return isIn ? "" : "it doesn't go in" + whereParts();
        };
        SCOPED_TRACE(part.object->name + " to " + legs.at(ghost.leg)->name);
        for (const Vec3 aside : {Vec3(0), Vec3(kBeside, 0, 0), Vec3(-kBeside, 0, 0), Vec3(0, 0, kBeside)}) {
            const auto drop = [&]() -> std::string {
                if (!finger->grab(part)) return "it can't be taken";
                // In the hand it is higher than on the table.
                for (int look = 0; look < 3 && part.touchedDown && legs.current().isLoose; ++look)
                    finger->drag(finger->seenOver(part, place + aside) - part.object->position());
                return letGo();
            };
            EXPECT_EQ(tryAside(drop), "") << "beside it by " << aside.x << " " << aside.z;
        }
        const auto letGoHalfWay = [&]() -> std::string {
            const Transition& in = *legs.route(legs.current().number, ghost.leg).front();
            const std::string trouble = finger->bring({&part, in.to, -1, true});
            if (!trouble.empty()) return trouble;
            const DetailController* held = game->mtCtrl->touchedDetail_1;
            if (held) finger->drag((place - held->object->position()) / 2.0f);
            return letGo();
        };
        EXPECT_EQ(tryAside(letGoHalfWay), "") << "let go half-way in";
    }
}

// Who loads it again and again throws out live cartridges. They lie where one sees them, and stay there.
TEST_P(WeaponTest, LiveCartridgesThatAreThrownOutLieFree) {
    constexpr float kTouches = -0.05f;
    constexpr int kTimes = 4;
    start(GameStartMode::firing);
    const auto lying = [&] {
        std::set<const Object*> live;
        for (const auto& object : scene->objects()) {
            const auto* shell = object->get<BulletShell>();
            const bool isCartridge = shell && !shell->isBulletFired && object->get<RigidBody>();
            if (isCartridge && object->isActive()) live.insert(object.get());
        }
        return live;
    };
    const std::set<const Object*> before = lying();
    Restless restless(*game);
    const Finger::LookingOn watching(*finger, [&] { restless.watch(); });
    for (int i = 0; i < kTimes; ++i) {
        finger->play(hints().load);
        finger->letGoOfAll();
        finger->wait(60);
    }
    finger->wait(120);
    EXPECT_EQ(restless.told(), "") << "they lay still, and nobody took them";
    const Footprint weapon(*game->rootDetail->object,
                           [](const Object& other) { return other.get<RigidBody>() != nullptr; });
    const std::set<const Object*> after = lying();
    for (const Object* thrown : after) {
        if (before.contains(thrown)) continue;
        const Footprint own(*thrown);
        EXPECT_GT(own.gapTo(weapon), kTouches) << "one lies at the weapon";
        for (const Object* other : after)
            EXPECT_TRUE(other == thrown || own.gapTo(Footprint(*other)) > kTouches) << "one lies on another";
    }
}

TEST_P(WeaponTest, AClickFiresAlsoInTheSlowestMotion) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    for (int i = 0; i < 2; ++i)
        game->ToggleTimeScale();
    ASSERT_TRUE(finger->grab(*scene->find(hints().trigger)->get<DetailController>()));
    finger->wait(5);
    finger->letGo();
    finger->wait(120);
    EXPECT_GE(shots(), 1);
    EXPECT_LE(shots(), 3) << "a tap of an automatic";
}

TEST_P(WeaponTest, EveryClickIsAShotHoweverQuicklyTheyFollow) {
    constexpr int kClicks = 4;
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_TRUE(finger->grab(*scene->find(hints().trigger)->get<DetailController>()));
    finger->clickOn(kClicks, 5, 5);
    EXPECT_GE(shots(), hints().between.empty() ? std::min(1 + kClicks, hints().capacity) : 1);
}

TEST_P(WeaponTest, AFingerRestsOnAnyPartWhileTheOtherOneFires) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(game->tutor_animation->clipToFire()), "");
    const auto restOn = [this](DetailController& part) -> std::string {
        if (!finger->restOn(part)) return {};  // it is on the other side, or lets go at once
        pullTrigger(kShortPull);
        finger->letGoOfAll();
        finger->wait(60);
        const auto held = std::ranges::find_if(game->details, &DetailController::touchedDown);
        return held != game->details.end() ? (*held)->object->name + " is still held" : "";
    };
    for (DetailController* part : game->details) {
        const bool isInReach = part->object->isActive() && part->object->layer() == Layer::touchable;
        if (!isInReach || part == game->rootDetail || part->object->name == hints().trigger) continue;
        const Legs& legs = part->way();
        // What a finger unscrews by holding it has no rest.
        if (!legs.isEmpty() && legs.comesOff() && !legs.current().heldSprings.empty()) continue;
        EXPECT_EQ(tryAside([&] { return restOn(*part); }), "") << "with a finger on " << part->object->name;
    }
}

TEST_P(WeaponTest, FiresUntilEmptyAndAgainAfterARefill) {
    start(GameStartMode::firing);
    const auto* cartridge = scene->findOne<BulletEmmiter>();
    int shotsBefore = 0;
    for (const int slowness : {0, 1}) {
        SCOPED_TRACE("slow motion " + std::to_string(slowness));
        if (slowness > 0 && hints().refill) refill();
        ASSERT_EQ(finger->play(slowness == 0 ? hints().load : hints().reload), "");
        if (slowness > 0 && !hints().slideStop.empty()) pushDown(hints().slideStop);
        if (cartridge && !scene->findOne<OpenBolt>()) {
            ASSERT_EQ(cartridge->state, BulletEmmiter::zatvor) << "nothing is chambered";
        }
        EXPECT_EQ(shots(), shotsBefore) << "loading it makes up for clicks on the empty weapon";
        const int loaded = slowness > 0 && hints().refilled ? hints().refilled : hints().capacity;
        int fired = 0;
        const Recording heard(*scene);
        while (fired < loaded) {
            const int casesBefore = countCases(*scene);
            const int inPull = pullTrigger(hints().shotsPerPull == 1 ? kShortPull : kLongPull);
            ASSERT_GT(inPull, 0) << "after " << fired << " shots";
            if (hints().shotsPerPull == 1) {
                ASSERT_EQ(inPull, 1);
            }
            fired += inPull;
            if (!hints().between.empty()) {
                if (fired >= loaded) break;  // an empty magazine may keep the bolt from closing
                ASSERT_EQ(finger->play(hints().between), "");
            }
            // The oldest case is used again when all have been thrown out.
            ASSERT_EQ(countCases(*scene), std::min(casesBefore + inPull, mostCases(*scene)));
        }
        EXPECT_EQ(fired, loaded);
        EXPECT_LE(heard.peak(), 1) << "its sounds add up to more than a sound device can play";
        EXPECT_EQ(pullTrigger(kLongPull), 0) << "it fires without cartridges";
        ASSERT_TRUE(finger->grab(*scene->find(hints().trigger)->get<DetailController>()));
        finger->clickOn(3, 5, 5);
        shotsBefore = shots();
        EXPECT_LE(countHiddenCases(*scene), countCases(*scene) / 5) << "cases lie under the weapon";
        EXPECT_LE(countUnseenCases(*scene), countCases(*scene) / 5) << "cases have left the picture";
        expectSoundPlaces();
        game->ToggleTimeScale();
    }
    finger->wait(600);
    const unsigned moves = movesOfBodies(*scene);
    finger->wait(60);
    EXPECT_EQ(movesOfBodies(*scene), moves) << "a heap that nobody touches never comes to rest";
}

TEST_P(WeaponTest, FiresTurnedOver) {
    start(GameStartMode::firing);
    game->FlipRootDetail();
    finger->wait(60);
    ASSERT_EQ(finger->play(hints().load), "");
    if (!game->rootDetail->isFlipped) {  // what loads it is on the other side
        game->FlipRootDetail();
        finger->wait(60);
    }
    const Object& muzzle = *scene->findOne<FireShaker>()->muzzle;
    const Vec3 rest = muzzle.position();
    float lifted = 0;
    std::map<const DetailController*, Vec3> beside;
    for (const DetailController* part : game->details) {
        if (liesLoose(*part)) beside[part] = part->object->position();
    }
    {
        const Finger::LookingOn watching(*finger, [&] {
            const float up = muzzle.position().z - rest.z;
            if (std::abs(up) <= std::abs(lifted)) return;
            lifted = up;
            for (const auto& [part, place] : beside)
                EXPECT_LT(glm::distance(part->object->position(), place), 0.02f) << part->object->name;
        });
        EXPECT_GT(pullTrigger(kShortPull), 0);
    }
    EXPECT_GT(lifted, 0) << "the muzzle dips in the picture";
    EXPECT_TRUE(game->rootDetail->isFlipped) << "the trigger can't be pulled on this side";
}

TEST_P(WeaponTest, FiresSteadyBurstsWhenSetToAutomatic) {
    if (hints().automatic.empty()) GTEST_SKIP() << "it has no such selector";
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; " + hints().automatic), "");
    const int burst = pullTrigger(20);
    EXPECT_GT(burst, 1);
    EXPECT_LT(burst, hints().capacity) << "it goes on when the trigger is let go";

    holdTrigger();
    const Recording heard(*scene);
    std::vector<int> pauses;
    for (int steps = 0; steps < 8 * hints().capacity && shots() < hints().capacity; ++steps) {
        const int before = shots();
        finger->wait();
        if (pauses.empty() || shots() > before) pauses.push_back(0);
        ++pauses.back();
    }
    EXPECT_EQ(shots(), hints().capacity);
    EXPECT_LE(heard.peak(), 1) << "its sounds add up to more than a sound device can play";
    ASSERT_GT(pauses.size(), 4u);
    const auto [least, most] = std::minmax_element(pauses.begin() + hints().quickShots, pauses.end() - 1);
    EXPECT_LE(*most - *least, 1) << "steps between two shots";
}

TEST_P(WeaponTest, MakingItSafeFiresNothing) {
    start(GameStartMode::firing);
    const std::string safe = hints().safe;
    if (safe.empty()) GTEST_SKIP() << "it has no safety";
    for (const std::string& set : {std::string(), hints().automatic}) {
        for (const int slowness : {0, 1}) {
            SCOPED_TRACE("set by '" + set + "', slow motion " + std::to_string(slowness));
            start(GameStartMode::firing);
            ASSERT_EQ(finger->play(hints().load + (set.empty() ? "" : "; " + set)), "");
            if (slowness > 0) game->ToggleTimeScale();
            ASSERT_EQ(finger->play(safe), "");
            finger->wait(60);
            EXPECT_EQ(pullTrigger(kShortPull), 0);
            EXPECT_EQ(shots(), 0);
        }
    }
}
