#include "core/game/tutorial_animation_controller.h"
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"
#include "weapons/ak107/game.h"

WEAPON_TEST(ak107,
            {
                .weapon = "ak107",
                .reload = "magazine to attached; boltCarrier to attached 100%",
                .capacity = 30,
                .automatic = "selector to automatic",
                .safe = "selector to safe",
                .stopsByHand = true,
                .attempts =
                    {
                        {"the cover off with its lever locked", GameStartMode::firing, "",
                         "cover to detached", "coverLock must be 'open'"},
                        {"the front cover off before the rear one", GameStartMode::firing, "",
                         "coverFront to detached", "cover must be off"},
                        {"the spring out under the counter-slide", GameStartMode::firing,
                         "coverLock to open; cover to detached; coverFront to detached",
                         "recoilSpring to detached", "counterSlideBlock must not be in"},
                        {"folding the stock against the table", GameStartMode::firing, "", "stock to folded",
                         "the weapon must be turned over"},
                        {"the lever of the cover first", GameStartMode::detaching, "coverLock to open",
                         "magazine to detached; selector to automatic; boltCarrier to attached 95%; "
                         "trigger to pulled",
                         Attempt::costsNothing},
                        {"the covers off before the chamber is clear", GameStartMode::detaching, "",
                         "coverLock to open; cover to detached; coverFront to detached", Attempt::penalised},
                    },
            });

namespace {

class Ak107 : public WeaponTest {
protected:
    ak107GameCtrl& rifle() { return static_cast<ak107GameCtrl&>(*game); }
    void load(const std::string& place) {
        ASSERT_EQ(finger->play("selector to " + place + "; boltCarrier to attached 100%"), "");
    }
};

INSTANTIATE_TEST_SUITE_P(ak107, Ak107, testing::Values(&ak107Hints));

constexpr const char* kUncovered = "coverLock to open; cover to detached; coverFront to detached";

}  // namespace

TEST_P(Ak107, FiresAsManyRoundsForOnePullAsTheSelectorSays) {
    expectRoundsForOnePull({{"single", 1}, {"burst", 3}, {"automatic", 30}},
                           [this](const std::string& place) { load(place); });
}

TEST_P(Ak107, FiresAsFastAsTheRealOne) {
    start(GameStartMode::firing);
    load("automatic");
    pullTrigger(60);
    EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 875, 30);
}

TEST_P(Ak107, ABurstThatIsBrokenOffBeginsAnew) {
    start(GameStartMode::firing);
    load("burst");
    game->ToggleTimeScale();
    EXPECT_EQ(pullTrigger(5), 1);
    finger->wait(60);
    EXPECT_EQ(pullTrigger(150), 3);
}

TEST_P(Ak107, TheWeightRunsAgainstTheCarrier) {
    start(GameStartMode::firing);
    const DetailController& weight = *rifle().counterSlideBlockObj->counterSlideObj;
    const Vec3 rest = weight.object->position();
    const Vec3 closed = rifle().slideObj->object->position();
    std::string mistake;
    const TutorClip back =
        TutorClip::parse(*scene, "back: selector to automatic; boltCarrier to attached 100% held", mistake);
    for (const ClipMove& move : back.moves)
        ASSERT_EQ(finger->bring(move), mistake);
    EXPECT_FLOAT_EQ(rifle().slideObj->getOpenPercent(), rifle().slideObj->counterStop);
    const Vec3 way = weight.object->position() - rest;
    const Vec3 against = rifle().slideObj->object->position() - closed;
    EXPECT_LT(glm::dot(way, against), -0.05f);
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_LT(glm::distance(weight.object->position(), rest), 0.001f);
}

// With the counter-slide latched, uncovered, on its way out, and off.
TEST_P(Ak107, AShotMovesWhatIsThere) {
    start(GameStartMode::firing);
    load("single");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().counterSlideBlockObj->AttachedPhase, ak107CounterSlideBlock::closed);

    ASSERT_EQ(finger->play(kUncovered), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().counterSlideBlockObj->AttachedPhase, ak107CounterSlideBlock::lifted);

    std::string mistake;
    const TutorClip out = TutorClip::parse(*scene, "out: counterSlideBlock to comingOff 60% held", mistake);
    ASSERT_EQ(finger->bring(out.moves.front()), mistake);
    EXPECT_EQ(pullTrigger(20), 1);
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(rifle().counterSlideBlockObj->AttachedPhase, ak107CounterSlideBlock::loose);
    EXPECT_FALSE(rifle().counterSlideBlockObj->isFlying());

    ASSERT_EQ(finger->play("boltCarrier to attached 100%"), "");
    const Object& weapon = *scene->find("weapon");
    const Quat still = weapon.rotation();
    bool isFelt = false;
    const Finger::LookingOn watching(*finger, [&] { isFelt |= !same(weapon.rotation(), still); });
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_TRUE(isFelt);
    EXPECT_TRUE(rifle().BulletEmmiterObj->isFired) << "nothing drives the carrier back";
    ASSERT_EQ(finger->play("counterSlideBlock to attached; coverFront to "
                           "attached; cover to attached; "
                           "coverLock to locked; boltCarrier to attached 100%"),
              "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Ak107, ACarrierWithoutItsBoltIsNoStepYet) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("boltCarrier to attached 0%"), "");
    EXPECT_EQ(game->penalty, 0);
    EXPECT_EQ(game->progress_step, 0);
}

TEST_P(Ak107, AllTheWayDownItsSelectorIsOffSafeToo) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to detached; selector to single"), "");
    finger->wait(60);
    EXPECT_TRUE(game->tutor_animation->isHinted(*rifle().slideObj));
}

// The counterweight stops the carrier before its end.
TEST_P(Ak107, GhostsLoadAChamberThatWasClearedTooEarly) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to unlatched; selector to automatic; boltCarrier to attached 95%"), "");
    finger->letGoOfAll();
    finger->wait(60);
    ASSERT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::emmited);
    EXPECT_EQ(followGhostsToTheEnd(*game, *finger), "");
}

TEST_P(Ak107, TheSpringLiftsALatchedBlockOnItsWayIn) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("bolt to attached; boltCarrier to attached 0%; counterSlideBlock to attached; "
                           "recoilSpring to attached"),
              "");
    EXPECT_FALSE(in(rifle().counterSlideBlockObj)());
    EXPECT_EQ(game->progress_step, 1);
    ASSERT_EQ(finger->play("counterSlideBlock to attached"), "");
    EXPECT_EQ(game->progress_step, 2);
    EXPECT_EQ(game->penalty, 0);
}
