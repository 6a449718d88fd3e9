/*
 * Tests the effects of a shot in small scenes built by hand: cases from a pool, their ringing, a
 * bullet with its flash and count, the twitch of the weapon and the turn of a light. The scene's
 * time goes on through scene.step, so a test sets how many steps lie between two events and the
 * expected rates follow from that. Sounds are caught by the global onClipPlayed. Its lambdas write
 * to locals of a test, so they are taken off before those locals go.
 */
#include <gtest/gtest.h>

#include "catalogue/prefs_controller.h"
#include "core/firing/bullet_fired.h"
#include "core/firing/bullet_pool.h"
#include "core/firing/fire_shaker.h"
#include "core/firing/flame_emmiter.h"
#include "core/firing/rate_of_fire_ctrl.h"
#include "engine/scene/scene.h"
#include "testing/bare_workbench.h"

namespace {

// A scene with what effects of a shot look for.
struct FiringRange {
    // Has to stay the first member: the other two are created in it while the struct is being
    // initialised.
    Scene scene;
    Workbench* game = scene.create("GameController")->add<BareWorkbench>();
    Object* frame = scene.create("frame");

    template <class T>
    T* add(const char* name) {
        return scene.create(name, frame)->add<T>();
    }
    void wait(float seconds) {
        // Rounds to whole steps of a sixtieth of a second, so that 0.05 gives 3 and 0.1 gives 6 in
        // spite of float error.
        for (int i = 0; i < std::lround(seconds * 60); ++i)
            scene.step();
    }
};

// Models are told apart by address in the tests, so their empty contents don't matter.
const Model kLive{"live", {}};
const Model kSpent{"spent", {}};
const Clip kRing{"ring", {0}};

}  // namespace

TEST(BulletPool, ThrowsShellsOutAndReusesTheOldest) {
    FiringRange range;
    Object* pattern = range.scene.create("shell");
    pattern->add<Collider>()->makeSphere(Vec3(0), 0.05f);
    pattern->add<RigidBody>()->mass = 1;
    pattern->add<ModelView>();
    pattern->add<AudioSource>();
    auto* shell = pattern->add<BulletShell>();
    shell->bulletMesh = &kLive;
    shell->shellMesh = &kSpent;
    auto* pool = range.scene.create("pool")->add<BulletPool>();
    // With three copies the fourth EmmitNext below has to take one that is already out.
    pool->bulletCount = 3;
    pool->EmmitForceDirectionObj = range.scene.create("port");
    // Raised above the origin, so that a case put back at the port can't be mistaken for one that
    // was never placed.
    pool->EmmitForceDirectionObj->setPosition({0, 1, 0});
    pool->RootObject = range.frame;
    pool->BulletTemplate = shell;
    // The body has a mass of 1, so a push of 5 shows as a velocity of 5 along z. That is taken off
    // below and leaves the chance part alone.
    pool->flyOutForce = 5;
    pool->maxRandomForce = 2;
    range.scene.step();

    const auto shown = [&] {
        int count = 0;
        for (const Object* copy : pool->object->allChildren())
            count += copy->isActive();
        return count;
    };
    EXPECT_FALSE(pattern->isActive());
    EXPECT_EQ(shown(), 0);
    pool->EmmitNext(true);
    pool->EmmitNext(false);
    EXPECT_EQ(shown(), 2);
    Object* first = pool->object->child(0);
    EXPECT_EQ(first->get<ModelView>()->model, &kSpent);
    EXPECT_EQ(pool->object->child(1)->get<ModelView>()->model, &kLive);
    // The chance part of the push is the same along all axes.
    const Vec3 push = first->get<RigidBody>()->velocity() - Vec3(0, 0, 5);
    EXPECT_FLOAT_EQ(push.x, push.y);
    // Compared less strictly than y, because z has had the 5 added and taken off again and was
    // rounded on the way.
    EXPECT_NEAR(push.x, push.z, 1e-5f);
    // The first case must have left the port by now, or finding it there after the fourth throw
    // would prove nothing.
    for (int i = 0; i < 10; ++i)
        range.scene.step();
    EXPECT_GT(glm::length(first->position() - Vec3(0, 1, 0)), 0.3f);
    pool->EmmitNext(true);
    pool->EmmitNext(true);
    EXPECT_EQ(first->position(), Vec3(0, 1, 0)) << "the fourth of three is the first again";
    pool->HideAll();
    EXPECT_EQ(shown(), 0);
}

TEST(BulletShell, RingsOnceForEachNewHardHitButNotOnTheWeapon) {
    Scene scene;
    Object* object = scene.create("shell");
    object->add<AudioSource>();
    object->add<ModelView>();
    auto* shell = object->add<BulletShell>();
    shell->audioFallDownShell = &kRing;
    shell->Init(true);
    Object* table = scene.create("table");
    std::vector<float> heard;
    onClipPlayed = [&](const Clip&, float volume, float) { heard.push_back(volume); };
    // Each of these hits has a step of its own. Of the six hits in this test just two may be
    // heard, at the volumes 1 and 0.75.
    for (const float speed : {3.0f, 6.5f, 6.4f, 4.5f}) {
        scene.step();
        shell->onContactEnter({table, {0, speed, 0}});
    }
    shell->onContactEnter({table, {0, 9, 0}});  // it has hit the next one of a heap, too
    // A step goes by first, so that the silence of the next hit is owed to what is hit and not to
    // the hit just before.
    scene.step();
    Object* slide = scene.create("slide");
    // This is what makes the slide a part of a weapon; the table has none.
    slide->add<DetailController>();
    shell->onContactEnter({slide, {0, 9, 0}});
    onClipPlayed = nullptr;
    EXPECT_EQ(heard, (std::vector<float>{1, 0.75f}));
}

TEST(BulletShell, RollsOffAFlatPartAndStaysOnTheTable) {
    FiringRange range;
    auto* receiver = range.add<DetailController>("receiver");
    // Its top is at 0.1 + 0.2 / 2 = 0.2, and the top of the table at -0.5 + 1 / 2 = 0.
    receiver->object->add<Collider>()->makeBox(Vec3(0, 0.1f, 0), {4, 0.2f, 0.4f});
    range.scene.create("table")->add<Collider>()->makeBox(Vec3(0, -0.5f, 0), {10, 1, 10});
    Object* shell = range.scene.create("shell");
    shell->add<Collider>()->makeBox(Vec3(0), {0.04f, 0.04f, 0.1f});
    shell->add<RigidBody>();
    shell->add<AudioSource>();
    shell->add<BulletShell>()->audioFallDownShell = &kRing;
    // Just above the receiver and near its middle line, so the case comes down on the flat top and
    // not past its edge.
    shell->setPosition({0.5f, 0.25f, 0.05f});
    range.wait(2);
    // Below 0.1 it can't be lying on the receiver, the top of which is at 0.2.
    EXPECT_LT(shell->position().y, 0.1f);
    const Vec3 rest = shell->position();
    // One more second shows that it has come to rest and doesn't creep on.
    range.wait(1);
    EXPECT_LT(glm::distance(shell->position(), rest), 0.01f);
}

TEST(BulletFired, CountsShotsAndTheirRateAndFlashesAtTheMuzzle) {
    FiringRange range;
    auto* flame = range.add<FlameEmmiter>("flame");
    flame->object->add<AudioSource>();
    flame->soundDefault = &kRing;
    flame->psMuzzle = range.add<ParticleSystem>("flash");
    auto* bullet = range.add<BulletFired>("bullet");
    bullet->moveBoundsObj = range.scene.create("chamber", range.frame);
    range.scene.create("far", bullet->moveBoundsObj)->setPosition({0, 0, 2});
    // The muzzle stands at 1, between the chamber at 0 and the far end at 2. Three updates are to
    // bring the bullet out of the barrel, and three more to end its flight.
    bullet->flamePosition = range.scene.create("muzzle", range.frame);
    bullet->flamePosition->setPosition({0, 0, 1});
    bullet->FlameEmmiterObj = flame;
    bullet->onStart();
    range.wait(3);

    flame->flashType = FlameEmmiter::Muzzle;  // which has no sound of its own
    std::vector<float> pitches;
    onClipPlayed = [&](const Clip&, float, float pitch) { pitches.push_back(pitch); };
    // FlameEmmiter lowers the pitch by a quarter for each level: 1 - 0.25 * 2 = 0.5.
    range.game->timeScaleLevel = 2;
    bullet->Fire(30);
    EXPECT_TRUE(bullet->object->isActive());
    // Updates called by hand don't move the scene's clock, so they don't count in the rate of
    // fire.
    for (int i = 0; i < 3; ++i)
        bullet->onUpdate();
    EXPECT_TRUE(bullet->isBulletOutTheBarrel);
    EXPECT_EQ(pitches, std::vector<float>{0.5f});
    EXPECT_TRUE(flame->psMuzzle->isPlaying());
    // Twice the flame's lifetime of 0.05 seconds, so FireFlameEnd has been called by then.
    range.wait(0.1f);
    EXPECT_FALSE(flame->psMuzzle->isPlaying());
    for (int i = 0; i < 3; ++i)
        bullet->onUpdate();
    EXPECT_FALSE(bullet->object->isActive());
    onClipPlayed = nullptr;

    bullet->Fire(30);
    // Since the first shot the clock has gone on by 0.1 seconds only, and 60 / 0.1 is 600.
    EXPECT_NEAR(bullet->AverageRateOfFire, 600, 1);
    range.wait(0.05f);
    bullet->Fire(30);
    // The last gap of 0.05 seconds is a rate of 1200, and the mean of 600 and 1200 is 900. Two
    // gaps in 0.15 seconds would give 800.
    EXPECT_NEAR(bullet->AverageRateOfFire, 900, 1) << "the mean of the rates, not of the times";
    // No time lies between this shot and the last, so the rate has no bound but MAX_RATE.
    bullet->Fire(30);
    EXPECT_EQ(RateOfFireCtrl::RateOfFire, RateOfFireCtrl::MAX_RATE) << "two shots at once";
    EXPECT_EQ(bullet->FireCount, 4);
    bullet->onAllAttach();
    EXPECT_EQ(bullet->FireCount, 0);
}

TEST(FireShaker, TwitchesAndComesBack) {
    Scene scene;
    auto* shaker = scene.create("weapon")->add<FireShaker>();
    // Turned beforehand, so that coming back means coming back to this and not to no rotation at
    // all.
    shaker->object->setLocalEuler({0, 30, 0});
    // The first step runs sceneStart, which takes the present rotation as the one to come back to.
    // A twitch before that would be forgotten.
    scene.step();
    const Quat rest = shaker->object->rotation();
    shaker->Shake(5, true);
    float farthest = 0;
    for (int i = 0; i < 90; ++i) {
        scene.step();
        farthest = std::max(farthest, angleBetween(rest, shaker->object->rotation()));
    }
    EXPECT_NEAR(farthest, 5, 0.2f);
    EXPECT_LT(angleBetween(rest, shaker->object->rotation()), 0.2f);
}

TEST(FireShaker, LiftsTheMuzzleInThePictureWhicheverWayThatPoints) {
    for (const float points : {90.0f, 60.0f, 270.0f, 300.0f}) {  // to the right, and to the left
        Scene scene;
        auto* shaker = scene.create("weapon")->add<FireShaker>();
        shaker->muzzle = scene.create("muzzle", shaker->object);
        shaker->muzzle->setLocalEuler({0, points, 0});
        scene.step();
        const float rest = shaker->muzzle->forward().z;
        float most = rest;
        float least = rest;
        shaker->Kick(5);
        for (int i = 0; i < 90; ++i) {
            scene.step();
            most = std::max(most, shaker->muzzle->forward().z);
            least = std::min(least, shaker->muzzle->forward().z);
        }
        // Five degrees lift a muzzle at 90 from cos 90 = 0 to cos 85 = 0.087, and one at 60 from
        // 0.5 to cos 55 = 0.574. Both are well over 0.04.
        EXPECT_GT(most, rest + 0.04f) << points;
        EXPECT_GT(least, rest - 0.001f) << points;
    }
}

TEST(FireShaker, ComesDownBetweenTheShotsOfABurst) {
    constexpr int kStepsBetweenShots = 4;  // 900 a minute
    Scene scene;
    auto* shaker = scene.create("weapon")->add<FireShaker>();
    scene.step();
    float highest = 0;
    float lowest = 90;
    for (int step = 0; step < 10 * kStepsBetweenShots; ++step) {
        if (step % kStepsBetweenShots == 0) shaker->Kick();
        scene.step();
        const float turned = angleBetween(kNoRotation, shaker->object->rotation());
        highest = std::max(highest, turned);
        // The first shot starts from rest, so its steps are left out: low values there are no
        // coming down.
        if (step > kStepsBetweenShots) lowest = std::min(lowest, turned);
    }
    EXPECT_NEAR(highest, 1, 0.01f);
    // With one update a step, a later shot is out after one step and turns round in the next. Two
    // steps back, each by a third of what is left, take it from 1 to 0.67 and 0.44.
    EXPECT_LT(lowest, highest / 2) << "it hangs in the air";
}

TEST(FireLight, ShinesFromTheSideOnWhichItStands) {
    Scene scene;
    auto* light = scene.create("light")->add<FireLight>();
    light->lAngle = {0, 270, 0};
    light->rAngle = {0, 90, 0};
    // The middle, 0, belongs to the right side.
    for (const float x : {-0.1f, 0.0f}) {
        light->object->setPosition({x, 0, 0});
        scene.step();
        EXPECT_NEAR(light->object->forward().x, x < 0 ? -1 : 1, 0.001f) << "at " << x;
    }
}
