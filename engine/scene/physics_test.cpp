/*
 * Checks rays, contacts and moving bodies in small scenes, each built afresh by its test. Rays are
 * asked either of one collider with meets() or of the whole scene with cast(), and the ray tests
 * take no step first. Bodies move only when scene.step() runs, so the other tests step in loops
 * and then judge by positions, by a listener's counters or by whether an object's moves() count
 * stands still. Several let things settle, change one thing and measure from there, so the order
 * of their blocks matters. Boxes take full sizes: one 0.2 high rests on a floor at 0 with its
 * middle at 0.1.
 */
#include "engine/scene/physics.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/scene.h"

// Each pass adds one more collider to the same object and asks that one alone. The shapes lie
// around the object's own middle, so a ray finds them at (1, 0.1, 0.5) only if the object's place
// is counted in.
TEST(Physics, RaysMeetSmallFarCollidersWhereTheyAre) {
    Scene scene;
    Object* object = scene.create("part");
    object->setPosition({1, 0.1f, 0.5f});
    for (int kind = 0; kind < 4; ++kind) {
        auto* collider = object->add<Collider>();
        if (kind == 0) collider->makeBox(Vec3(0), Vec3(0.1f));
        if (kind == 1) collider->makeSphere(Vec3(0), 0.05f);
        if (kind == 2) collider->makeCapsule({-0.3f, 0, 0}, {0.3f, 0, 0}, 0.05f);
        if (kind == 3) {
            collider->makeHull({{-0.2f, -0.05f, -0.1f},
                                {0.2f, -0.05f, -0.1f},
                                {0.2f, -0.05f, 0.1f},
                                {-0.2f, -0.05f, 0.1f},
                                {-0.2f, 0.05f, -0.1f},
                                {0.2f, 0.05f, -0.1f},
                                {0.2f, 0.05f, 0.1f},
                                {-0.2f, 0.05f, 0.1f}});
        }
        const Vec3 eye(0.3f, 3, -0.4f);
        const auto distance = collider->meets({eye, normalised(object->position() - eye)}, 20);
        ASSERT_TRUE(distance) << kind;
        // The middle is about 3.12 from the eye. The sphere is met 0.05 before it, the box and the
        // hull about 0.054, as their top is met at a slant. One range of 0.03 to 0.09 before the
        // middle therefore holds for all four kinds.
        EXPECT_NEAR(*distance, glm::length(object->position() - eye) - 0.06f, 0.03f) << kind;
        EXPECT_FALSE(collider->meets({eye, kUp}, 20)) << kind;
    }
}

// Aims many rays at points that surely lie within a thin hull, so that even one miss is an error
// of the hull's ray test and not of the aim.
TEST(Physics, RaysDontSlipThroughARod) {
    Scene scene;
    Object* rod = scene.create("rod");
    std::vector<Vec3> points;
    for (int i = 0; i < 24; ++i) {
        // 24 turns of 15 degrees close the circle. With a point at both ends of each, the hull has
        // 48 points, a radius of 0.043 and a half length of 0.177.
        const Vec3 round = aroundAxis(kRight, 15.0f * static_cast<float>(i)) * Vec3(0, 0.043f, 0);
        for (const float end : {-0.177f, 0.177f})
            points.push_back(round + kRight * end);
    }
    rod->add<Collider>()->makeHull(points);
    rod->setPosition({-1.16f, 0.05f, -0.32f});
    int missed = 0;
    for (int i = 0; i < 20000; ++i) {
        // The first angle turns the rod about its own length, so the rays come upon ever different
        // faces and edges. The second swings it by 2 degrees at most, which keeps the points aimed
        // at below inside it.
        rod->setLocalEuler({scene.randomBetween(0, 360), scene.randomBetween(0, 2), 0});
        const Vec3 eye(scene.randomBetween(-2, 2), 3.8f, scene.randomBetween(-2, 2));
        // The flat sides come as near as 0.0426 to the axis. A point 0.03 aside and 0.17 along is
        // shifted by about 0.006 more at 2 degrees, which makes 0.036 and is still within.
        const Vec3 inside =
            rod->position() + Vec3(scene.randomBetween(-0.17f, 0.17f), 0, scene.randomBetween(-0.03f, 0.03f));
        missed += !rod->get<Collider>()->meets({eye, normalised(inside - eye)}, 20);
    }
    EXPECT_EQ(missed, 0);
}

TEST(Physics, RaysMeetARodAtItsSideAndItsEnds) {
    Scene scene;
    Object* rod = scene.create("rod");
    rod->add<Collider>()->makeCapsule({0, -1, 0}, {0, 1, 0}, 0.5f);
    // The capsule's middle line runs from y -1 to 1 and its ends are half spheres of 0.5, so it
    // reaches from -1.5 to 1.5. At y 1.3 the ray passes 0.3 above the end's centre, where the half
    // width is sqrt(0.25 - 0.09) = 0.4, hence 3 - 0.4 = 2.6. From below and 0.3 beside the axis it
    // is 4 - 1 - 0.4 = 2.6 likewise.
    const struct {
        Vec3 from, way;
        float distance;  // 0: it is missed
    } cases[] = {
        {{3, 0.9f, 0}, -kRight, 2.5f},  // its side
        {{3, 1.3f, 0}, -kRight, 2.6f},  // an end, beside its middle
        {{0, 4, 0}, -kUp, 2.5f},        // ... along its axis,
        {{0.3f, -4, 0}, kUp, 2.6f},     // ... and beside that
        {{3, 1.6f, 0}, -kRight, 0},     // above it
        {{0.6f, 4, 0}, -kUp, 0},        // along its side
        {{0, 0, 0}, kUp, 0},            // out of it
        {{3, 0, 0}, kRight, 0},         // away from it
    };
    for (const auto& c : cases) {
        const auto distance = rod->get<Collider>()->meets({c.from, c.way}, 20);
        // A miss has no value and becomes 0 here, which is how the table writes it.
        EXPECT_NEAR(distance.value_or(0), c.distance, 1e-4f) << c.from.x << " " << c.from.y;
    }
}

// No step is taken between the changes and the rays, so cast() has to take up a new place or layer
// by itself.
TEST(Physics, AMovedPartAndANewLayerCountForTheNextRay) {
    Scene scene;
    Object* object = scene.create("part");
    object->add<Collider>()->makeBox(Vec3(0), Vec3(0.2f));
    object->setLayer(Layer::touchable);
    const Ray down{{2, 3, 0}, {0, -1, 0}};
    // The ray goes down at x 2 while the box still reaches only to 0.1 about the origin.
    EXPECT_FALSE(scene.physics().cast(down, 20).collider);
    object->setPosition({2, 0, 0});
    EXPECT_TRUE(scene.physics().cast(down, 20, layerMask(Layer::touchable)).collider);
    object->setLayer(Layer::untouchable);
    EXPECT_FALSE(scene.physics().cast(down, 20, layerMask(Layer::touchable)).collider);
}

// The plates overlap and their tops are level at 0.35, so where both lie under the ray the
// distances tie. The one made first has to win, also right after a ray that met the other.
TEST(Physics, OfLevelPartsTheFirstIsMetWhateverTheLastRayMet) {
    Scene scene;
    const Collider* plates[2];
    for (int i = 0; i < 2; ++i) {
        auto* plate = scene.create("plate")->add<Collider>();
        // The first plate covers x from -0.25 to 0.25, the second from -0.15 to 0.35.
        plate->makeBox({0.1f * static_cast<float>(i), 0.3f, 0}, {0.5f, 0.1f, 0.5f});
        plates[i] = plate;
    }
    // The ray leans a little: it falls 2.65 to the tops and drifts 0.0265 on the way. From x 0 it
    // lands where both plates are, from 0.3 at about 0.327, where there is only the second.
    const auto metAt = [&](float x) {
        return scene.physics().cast({{x, 3, 0}, normalised({0.01f, -1, 0})}, 20).collider;
    };
    EXPECT_EQ(metAt(0), plates[0]);
    EXPECT_EQ(metAt(0.3f), plates[1]);
    // The same ray as the first, asked again after the second plate was met: the answer must not
    // depend on that.
    EXPECT_EQ(metAt(0), plates[0]);
}

namespace {

class Listener : public Component {
public:
    void onContactEnter(const Contact& contact) override {
        ++enters;
        speed = glm::length(contact.relativeVelocity);
    }
    void onContactStay(const Contact&) override { ++stays; }
    void onTriggerEnter(Collider&) override { ++inside; }
    void onTriggerExit(Collider&) override { --inside; }

    int enters = 0;
    int stays = 0;
    // Goes up on entering and down on leaving, so it tells how many colliders are in the trigger
    // now, and a lost or doubled report leaves it off 0 at the end.
    int inside = 0;
    float speed = 0;
};

}  // namespace

// The part falls from 1.2 through a zone layer and a trigger, both of which must let it pass, and
// comes to rest on the floor, whose top is at 0.
TEST(Physics, ADroppedBodyHitsTheFloorWithItsSpeedAndRests) {
    Scene scene;
    Object* floor = scene.create("floor");
    floor->add<Collider>()->makeBox({0, -0.5f, 0}, {10, 1, 10});
    Object* zone = scene.create("zone");
    zone->add<Collider>()->makeBox({0, 0.6f, 0}, Vec3(0.5f));
    zone->setLayer(Layer::zone);  // bodies fall through it
    Object* gate = scene.create("gate");
    gate->add<Collider>()->makeBox({0, 0.7f, 0}, {1, 0.2f, 1});
    gate->get<Collider>()->isTrigger = true;
    auto* guard = gate->add<Listener>();

    Object* part = scene.create("part");
    part->setPosition({0, 1.2f, 0});
    part->add<Collider>()->makeBox(Vec3(0), {0.3f, 0.1f, 0.2f});
    auto* body = part->add<RigidBody>();
    auto* listener = part->add<Listener>();
    int mostInside = 0;
    for (int i = 0; i < 240; ++i) {
        scene.step();
        // Asked after each step, so a contact must report a stay in the very step in which it
        // enters.
        EXPECT_GE(listener->stays, listener->enters) << "a contact lasts from its first step on";
        mostInside = std::max(mostInside, guard->inside);
    }
    EXPECT_GE(listener->enters, 1);
    EXPECT_GT(listener->stays, 10);
    // Half the part's height of 0.1. Had the zone or the gate held it, it would lie above 0.6.
    EXPECT_NEAR(part->position().y, 0.05f, 0.01f);
    EXPECT_LT(glm::length(body->velocity()), 0.01f);
    // One part with one collider counts once while it falls through, and 0 afterwards shows that
    // the leaving was reported too.
    EXPECT_EQ(mostInside, 1);
    EXPECT_EQ(guard->inside, 0);

    // It may go while it lies there.
    auto* floorListener = floor->add<Listener>();
    // Lifted a little, it lands anew, now with a listener on the floor, which has no body of its
    // own and still has to hear of the contact.
    part->setPosition({0, 0.2f, 0});
    for (int i = 0; i < 60; ++i)
        scene.step();
    // Kept before the part goes, as the limit below is counted from here.
    const int stays = floorListener->stays;
    EXPECT_GT(stays, 0);
    scene.destroy(part);
    for (int i = 0; i < 2; ++i)
        scene.step();
    // One more report may still come after the part is destroyed, but they must not go on.
    EXPECT_LE(floorListener->stays, stays + 1);
}

// A kinematic box is set right into a part that lies on the floor. The part has to be pushed out,
// but step by step and not in one leap.
TEST(Physics, WhatIsSqueezedIsNotShotAway) {
    Scene scene;
    scene.create("floor")->add<Collider>()->makeBox({0, -0.5f, 0}, {10, 1, 10});
    Object* part = scene.create("part");
    part->add<Collider>()->makeBox(Vec3(0), Vec3(0.2f));
    part->setPosition({0, 0.1f, 0});
    part->add<RigidBody>()->topSpeed = 3;
    Object* held = scene.create("held");
    held->add<Collider>()->makeBox(Vec3(0), Vec3(0.3f));
    held->add<RigidBody>()->setKinematic(true);
    held->setPosition({-2, 0.2f, 0});
    scene.step();
    float farthest = 0;
    // The first two places overlap the part from either side, the first by 0.15 in x and in y. The
    // last takes the box away again, and what speed the part has left is measured there too.
    for (const Vec3 place : {Vec3(-0.1f, 0.2f, 0), Vec3(0.1f, 0.1f, 0), Vec3(-2, 0.2f, 0)}) {
        held->setPosition(place);
        for (int i = 0; i < 5; ++i) {
            const Vec3 before = part->position();
            scene.step();
            farthest = std::max(farthest, glm::length(part->position() - before));
        }
    }
    // Without this the limit below would also hold for a part that was not pushed at all.
    EXPECT_GT(farthest, 0.02f);
    EXPECT_LT(farthest, 0.1f) << "in one step";
}

// The three throws share one ball and build on each other: the lid stops it, then comeOutOf() lets
// it through, and once it is out the lid stops it again.
TEST(Physics, WhatIsThrownOutOfAThingPassesItsWallsOnce) {
    Scene scene;
    Object* box = scene.create("box");
    Object* lid = scene.create("lid", box);
    // The lid fills z from 0.25 to 0.35. The ball, 0.05 in radius, starts at 0.24 and so already
    // reaches 0.04 into it.
    lid->add<Collider>()->makeBox({0, 0, 0.3f}, {1, 1, 0.1f});
    Object* ball = scene.create("ball");
    ball->add<Collider>()->makeSphere(Vec3(0), 0.05f);
    auto* body = ball->add<RigidBody>();
    const auto fly = [&](Vec3 from, float speed) {
        ball->setPosition(from);
        body->setVelocity({0, 0, speed});
        for (int i = 0; i < 20; ++i)
            scene.step();
        return ball->position().z;
    };
    EXPECT_LT(fly({0, 0, 0.24f}, 2), 0.3f) << "the lid is solid";
    // It is given the box, while the collider sits on its child, so children have to count as
    // well.
    body->comeOutOf(box);
    EXPECT_GT(fly({0, 0, 0.24f}, 2), 0.6f);
    // Coming back, the ball should be held at about 0.4, the lid's face and its own radius. Below
    // 0.3 it would be past the lid's middle.
    EXPECT_GT(fly({0, 0, 0.6f}, -2), 0.3f) << "it is outside now";
}

TEST(Physics, ABodyFollowsItsParentAndItsCode) {
    Scene scene;
    Object* frame = scene.create("frame");
    Object* part = scene.create("part", frame);
    part->setPosition({1, 1, 0});
    part->add<Collider>()->makeSphere(Vec3(0), 0.1f);
    auto* body = part->add<RigidBody>();
    body->setKinematic(true);
    scene.step();
    EXPECT_EQ(part->position(), Vec3(1, 1, 0));
    // Half a turn of the parent carries the part from x 1 to -1. The body has to start from there
    // and not from where the last step left it.
    frame->setLocalEuler({0, 180, 0});
    body->setKinematic(false);
    // An impulse of twice the mass gives a speed of 2, whatever the mass is, hence 2 * kFrameTime
    // after one step. It counts in the world's directions: in the turned frame's it would go to
    // negative z.
    body->addImpulse({0, 0, 2 * body->mass});
    scene.step();
    EXPECT_NEAR(part->position().x, -1, 1e-4f);
    EXPECT_NEAR(part->position().z, 2 * kFrameTime, 1e-3f);
}

// The barrel overlaps the slide by 0.12 in x throughout the first part of the test. Only being its
// child keeps the two from pushing each other apart.
TEST(Physics, WhatRidesOnABodyDoesNotPushIt) {
    Scene scene;
    Object* floor = scene.create("floor");
    floor->add<Collider>()->makeBox({0, -0.5f, 0}, {10, 1, 10});
    const auto makePart = [&](const char* name) {
        Object* part = scene.create(name);
        part->setPosition({0, 0.1f, 0});
        part->add<Collider>()->makeBox(Vec3(0), Vec3(0.2f));
        part->add<RigidBody>();
        return part;
    };
    Object* slide = makePart("slide");
    for (int i = 0; i < 60; ++i)
        scene.step();
    const Vec3 rest = slide->position();
    Object* barrel = makePart("barrel");
    // makePart() put the barrel right where the slide lies. It has to be made kinematic, a child
    // and moved aside before the next step, or the two would be driven apart.
    barrel->get<RigidBody>()->setKinematic(true);
    barrel->setParent(slide);
    barrel->setPosition(rest + Vec3(0.08f, 0.05f, 0));
    for (int i = 0; i < 60; ++i)
        scene.step();
    EXPECT_NEAR(glm::length(slide->position() - rest), 0, 1e-3f);
    // Beside the other part it is in the way.
    barrel->setParent(nullptr);
    for (int i = 0; i < 60; ++i)
        scene.step();
    EXPECT_GT(glm::length(slide->position() - rest), 0.05f);
}

// Where that came in it would have hung over.
TEST(Physics, ABodyBalancesWithWhatWasPushedIntoIt) {
    // The barrel has a collider but no body, so it belongs to the slide's body and shifts its
    // balance.
    Scene scene;
    Object* floor = scene.create("floor");
    floor->add<Collider>()->makeBox({0, -0.5f, 0}, {10, 1, 10});
    Object* slide = scene.create("slide");
    slide->setPosition({0, 0.15f, 0});
    slide->add<Collider>()->makeBox(Vec3(0), {1, 0.3f, 0.2f});
    slide->add<RigidBody>();
    Object* barrel = scene.create("barrel", slide);
    barrel->setLocalPosition({0, 0.1f, 0.5f});
    barrel->add<Collider>()->makeBox(Vec3(0), {0.8f, 0.1f, 0.1f});
    // This step lets the body take in the barrel while that sticks out, at z 0.45 to 0.55 beside a
    // slide that ends at 0.1.
    scene.step();
    barrel->setLocalPosition(Vec3(0));
    for (int i = 0; i < 240; ++i)
        scene.step();
    // The height of the slide's own up direction: 0.99 allows it to lean by about 8 degrees.
    EXPECT_GT((slide->rotation() * Vec3(0, 1, 0)).y, 0.99f);
}

TEST(Physics, ABodyLiesDownWhenAPinUnderItIsPushedIn) {
    Scene scene;
    Object* floor = scene.create("floor");
    floor->add<Collider>()->makeBox({0, -0.5f, 0}, {10, 1, 10});
    Object* carrier = scene.create("carrier");
    carrier->setPosition({0, 0.5f, 0});
    carrier->add<Collider>()->makeBox(Vec3(0), {0.4f, 0.2f, 0.4f});
    carrier->add<RigidBody>();
    Object* pin = scene.create("pin", carrier);
    pin->setLocalPosition({0, -0.2f, 0});
    pin->add<Collider>()->makeBox(Vec3(0), {0.3f, 0.1f, 0.3f});
    for (int i = 0; i < 240; ++i)
        scene.step();
    // The pin's lower face is 0.2 + 0.05 below the carrier's middle, so the carrier stands on it
    // at 0.25.
    EXPECT_NEAR(carrier->position().y, 0.25f, 0.01f);
    // Only the child is moved here. The carrier has long come to rest, and must notice that its
    // support is gone and sink to half its own height.
    pin->setLocalPosition(Vec3(0));
    for (int i = 0; i < 120; ++i)
        scene.step();
    EXPECT_NEAR(carrier->position().y, 0.1f, 0.01f);
}

TEST(Physics, WhatSleepsOnAnotherThingFallsWhenThatIsTakenAway) {
    for (const char* way : {"carried off", "gone", "pushed away", "drawn away slowly"}) {
        Scene scene;
        const auto add = [&](const char* name, Vec3 place, Vec3 size) {
            Object* object = scene.create(name);
            object->setPosition(place);
            object->add<Collider>()->makeBox(Vec3(0), size);
            return object;
        };
        add("table", {0, -0.5f, 0}, {40, 1, 40});
        Object* below = add("below", {0, 0.1f, 0}, {0.4f, 0.2f, 0.4f});
        Object* above = add("above", {0, 0.3f, 0}, {0.4f, 0.2f, 0.4f});
        below->add<RigidBody>();
        above->add<RigidBody>();
        // It reaches down to y 0.25 and begins at x 0.21. The lower box, up to 0.2, slides beneath
        // it, while the upper one is held after 0.01 and can't ride along.
        add("stop", {0.26f, 0.5f, 0}, {0.1f, 0.5f, 0.4f});  // only the one above meets it
        // Long enough for both to fall asleep, as the upper one has to be woken by what happens to
        // the lower.
        for (int i = 0; i < 400; ++i)
            scene.step();
        ASSERT_NEAR(above->position().y, 0.3f, 0.02f);
        // way is a plain pointer, so one side is made a string to compare the text and not the
        // addresses.
        if (way == std::string("carried off")) {
            below->get<RigidBody>()->setKinematic(true);
            scene.step();
            below->setPosition({1, 0.5f, 0});
        } else if (way == std::string("gone")) {
            below->setActive(false);
        } else if (way == std::string("pushed away")) {
            below->get<RigidBody>()->setVelocity({30, 0, 0});
        } else {
            // The speed is set anew before each step, as friction would soon use it up.
            for (int i = 0; i < 800; ++i) {
                below->get<RigidBody>()->setVelocity({0.3f, 0, 0});
                scene.step();
            }
        }
        for (int i = 0; i < 120; ++i)
            scene.step();
        EXPECT_NEAR(above->position().y, 0.1f, 0.02f) << way;
    }
}

// Links of a belt lie on three loops each, and lean on one another.
TEST(Physics, AHeapComesToRest) {
    constexpr float kLoop = 0.022f;
    // The second heap gets 6 steps between links where the first gets 5, so the links fall
    // otherwise and the rest doesn't hang on one lucky pile.
    for (int heap = 0; heap < 2; ++heap) {
        Scene scene;
        scene.create("table")->add<Collider>()->makeBox({0, -0.5f, 0}, {10, 1, 10});
        std::vector<Object*> links;
        for (int i = 0; i < 60; ++i) {
            Object* link = links.emplace_back(scene.create("link"));
            for (const Vec3 loop : {Vec3(-0.03f, 0, 0), Vec3(0.03f, 0, 0), Vec3(0, 0.048f, 0)})
                link->add<Collider>()->makeSphere(loop, kLoop);
            link->setPosition({scene.randomBetween(-0.1f, 0.1f), 0.6f, scene.randomBetween(-0.1f, 0.1f)});
            link->setLocalEuler({scene.randomBetween(0, 360), scene.randomBetween(0, 360), 0});
            auto* body = link->add<RigidBody>();
            body->angularDrag = 15;
            body->setVelocity({0.5f, 0, 0});
            for (int steps = 0; steps < 5 + heap; ++steps)
                scene.step();
        }
        for (int i = 0; i < 600; ++i)
            scene.step();
        // The counts of moves are compared and not the places, as a tolerance would let a slow
        // creeping or trembling pass.
        std::vector<unsigned> moves, later;
        std::ranges::transform(links, std::back_inserter(moves), &Object::moves);
        for (int i = 0; i < 60; ++i)
            scene.step();
        std::ranges::transform(links, std::back_inserter(later), &Object::moves);
        EXPECT_EQ(later, moves) << heap;
    }
}

// As a case does that rolls past a heap of others.
TEST(Physics, WhatMovesBesideAThingLeavesItAsleep) {
    Scene scene;
    scene.create("table")->add<Collider>()->makeBox({0, -0.5f, 0}, {10, 1, 10});
    Object* rod = scene.create("rod");
    rod->setPosition({0, 0.05f, 0});
    // Turned by 45 degrees, the rod has an upright box around it that reaches about 0.74 each way
    // in x and z, most of it empty.
    rod->setLocalEuler({0, 45, 0});
    rod->add<Collider>()->makeBox(Vec3(0), {2, 0.1f, 0.1f});
    rod->add<RigidBody>();
    Object* ball = scene.create("ball");
    ball->add<Collider>()->makeSphere(Vec3(0), 0.05f);
    auto* rolling = ball->add<RigidBody>();
    // The ball is put back before each step, so it is always moving and always near the rod,
    // however long this goes on.
    const auto roll = [&] {
        for (int i = 0; i < 120; ++i) {
            ball->setPosition({0.5f, 0.05f, 0.4f});  // in the box around the rod
            rolling->setVelocity({0, 0, 1});
            scene.step();
        }
    };
    // The first round gives the rod time to settle and fall asleep. Only the second is measured.
    roll();
    const unsigned moves = rod->moves();
    roll();
    EXPECT_EQ(rod->moves(), moves) << "it is kept awake";
}

// As parts on the table do when the weapon jumps in a shot.
TEST(Physics, WhatIsPutBackWhereItSleptSleepsOn) {
    Scene scene;
    scene.create("table")->add<Collider>()->makeBox({0, -0.5f, 0}, {10, 1, 10});
    Object* weapon = scene.create("weapon");
    std::vector<Object*> parts;
    for (int i = 0; i < 20; ++i) {
        Object* part = parts.emplace_back(scene.create("part"));
        part->add<Collider>()->makeBox({0.31f, 0.02f, 0}, {0.3f, 0.1f, 0.1f});  // its middle is elsewhere
        part->add<RigidBody>();
        part->setPosition({0.07f * static_cast<float>(i), 0.1f, 0.3f * static_cast<float>(i - 10)});
        part->setLocalEuler({0, scene.randomBetween(-20, 20), 0});
        part->setParent(weapon);
    }
    for (int i = 0; i < 200; ++i)
        scene.step();
    std::vector<std::pair<Vec3, Quat>> places;
    for (const Object* part : parts)
        places.emplace_back(part->position(), part->rotation());
    // The parts are the weapon's children, so this moves them all. Each is then put back to the
    // world place it slept at, with no step in between.
    weapon->setLocalEuler({0, 0, 1});
    for (size_t i = 0; i < parts.size(); ++i) {
        parts[i]->setRotation(places[i].second);
        parts[i]->setPosition(places[i].first);
    }
    // Counted only now, after the parts were moved and put back, so that just what the steps do to
    // them shows.
    std::vector<unsigned> moves, later;
    std::ranges::transform(parts, std::back_inserter(moves), &Object::moves);
    for (int i = 0; i < 30; ++i)
        scene.step();
    std::ranges::transform(parts, std::back_inserter(later), &Object::moves);
    EXPECT_EQ(later, moves) << "some have woken";
}
