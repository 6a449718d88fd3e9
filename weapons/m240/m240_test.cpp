/*
 * Plays the gun with a simulated finger and checks what its rules lead to. A table holds the
 * scripts for common work and some attempts with the result each must have. The tests after it
 * start a mode, play scripts whose empty answer means that they went through, and then read the
 * state of the live parts. Starting comes first in each of them, and waiting or holding the
 * trigger lets the mechanism run before the checks.
 */
#include <gmock/gmock.h>

#include "catalogue/i18n_controller.h"
#include "core/game/gui_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/legs.h"
#include "testing/weapon_test.h"
#include "weapons/m240/game.h"

// An attempt gives its title, the mode to start in, the moves that prepare it, the one move that
// is tried, and what must come of it: a refusal text or a mark for its cost. The refusals come
// from the rules in game.cpp; "belt must be off", for one, comes from the barrel's way out of its
// latch. A pull that is held gives 100 shots, the whole belt.
WEAPON_TEST(m240,
            {
                .weapon = "m240",
                .magazine = "belt",
                .refill = "carton",
                .frees = "cover to lifted",
                .reload = "cover to lifted; belt to attached; cover to attached; "
                          "chargingHandle to inSlot 100%",
                .capacity = 100,
                .shotsPerPull = 100,
                .safe = "safety to on",
                .opens = "cover to lifted",
                .closes = "cover to lifted; belt to attached; cover to attached",
                .attempts =
                    {
                        {"the barrel out with the belt in", GameStartMode::firing, "cover to lifted",
                         "barrel to detached", "belt must be off"},
                        {"the trigger housing off with its pin in", GameStartMode::firing, "",
                         "grip to detached", "gripLock must be off"},
                        {"the cover closed without its pin", GameStartMode::firing,
                         "cover to lifted; coverPin to detached", "cover to attached", "coverPin must be in"},
                        {"drawing back a rod that no sear holds", GameStartMode::detaching,
                         "cover to lifted; belt to detached; gripLock to detached; grip to detached",
                         "chargingHandle to inSlot 100%", Attempt::costsNothing},
                        {"cocking with the belt in", GameStartMode::detaching, "",
                         "chargingHandle to inSlot 100%", Attempt::penalised},
                    },
            });

namespace {

class M240 : public WeaponTest {
protected:
    // The cast isn't checked at run time. It holds because the suite is instantiated with the
    // M240's hints alone.
    m240GameCtrl& gun() { return static_cast<m240GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(m240, M240, testing::Values(&m240Hints));

}  // namespace

// The touch at the end of a pass sets up the next one. With a tolerance of 40 the bands are 660 to
// 740, 760 to 840 and 910 to 990; they don't overlap, so a regulator that stays where it was
// fails.
TEST_P(M240, TheRegulatorSetsHowFastItFires) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("chargingHandle to inSlot 100%"), "");
    float before = 0;
    for (const int expected : {700, 800, 950}) {
        EXPECT_GT(pullTrigger(60), 3);
        EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, expected, 40);
        EXPECT_GT(gun().BulletFiredObj->AverageRateOfFire, before);
        before = gun().BulletFiredObj->AverageRateOfFire;
        finger->grab(*gun().gasRegulatorObj);  // a touch is enough
        finger->letGoOfAll();
    }
}

TEST_P(M240, WithoutItsTriggerHousingItFiresUntilTheBeltIsOut) {
    start(GameStartMode::firing);
    // The rod is drawn back while the housing still holds it, and the pin comes out before the
    // housing, which is barred until then. Nobody pulls the trigger here: the missing housing sets
    // the rod free.
    ASSERT_EQ(finger->play("chargingHandle to inSlot 100%; gripLock to detached; grip to detached"), "");
    finger->wait(800);
    EXPECT_EQ(gun().BulletFiredObj->FireCount, 100);
}

TEST_P(M240, APartlyUsedBeltIsFilledAtTheCarton) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_GT(pullTrigger(60), 3);
    // Makes sure that the belt is really short of cartridges; a full one would pass the check
    // after the refill without proving anything.
    ASSERT_LT(gun().beltObj->count(), gun().beltObj->capacity());
    refill();
    EXPECT_EQ(gun().beltObj->count(), gun().beltObj->capacity());
    EXPECT_EQ(gun().beltObj->AttachedPhase, Belt::loose);
}

TEST_P(M240, AShotSpoilsOnlyTheFirstStep) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("chargingHandle to inSlot 100%"), "");
    // Noted after the cocking, which costs something with the belt in, as the table shows. The
    // shot and the proper moves that follow must add nothing, hence the exact comparison.
    const float penalty = game->penalty;
    EXPECT_GT(pullTrigger(20), 0);
    ASSERT_EQ(
        finger->play("cover to lifted; belt to detached; chargingHandle to inSlot 100%; barrel to detached"),
        "");
    EXPECT_EQ(game->penalty, penalty);
}

TEST_P(M240, TheFeedArmStaysUnderItsCover) {
    constexpr float kOneLink = 0.05f;
    start(GameStartMode::firing);
    const Object& pawl = *scene->find("innerPawl");
    const Vec3 atRest = pawl.position();
    ASSERT_TRUE(finger->grab(*gun().handlerObj));
    float farthest = 0;
    for (int step = 0; step < 40; ++step) {
        finger->drag({-0.02f, 0, 0});
        // Taken after every small drag, so that a jump half-way isn't missed when the arm has come
        // back by the end. The drags add up to 40 times 0.02, or 0.8.
        farthest = std::max(farthest, glm::distance(pawl.position(), atRest));
    }
    EXPECT_GT(gun().slideObj->getOpenPercent(), 0.9f);
    // An arm that never moved would pass the upper limit as well.
    EXPECT_GT(farthest, 0);
    EXPECT_LT(farthest, kOneLink);
}

TEST_P(M240, FiredWithoutItsButtItThrowsTheReturnSpringOut) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("butt to detached; chargingHandle to inSlot 100%"), "");
    // The first recoil finds the butt off and unlatches the spring, and no second shot follows.
    // Unlatched and loose both satisfy the check below.
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_NE(gun().recoilObj->AttachedPhase, m240Recoil::latched);
}

TEST_P(M240, LosesNoCartridgeInTheSlowestMotion) {
    start(GameStartMode::firing);
    game->ToggleTimeScale();
    game->ToggleTimeScale();
    ASSERT_EQ(finger->play("chargingHandle to inSlot 100%"), "");
    holdTrigger();
    // Ends when the belt leaves the tray; the 300 rounds keep a stuck gun from hanging the test.
    for (int steps = 0; steps < 300 && gun().beltObj->AttachedPhase == Belt::onTray; ++steps)
        finger->wait(60);
    EXPECT_EQ(gun().BulletFiredObj->FireCount, hints().capacity);
}

TEST_P(M240, ItsLastCartridgeIsFedHoweverSlowlyTheBoltCloses) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("chargingHandle to inSlot 100%"), "");
    gun().beltObj->Reload(1);
    game->ToggleTimeScale();
    game->ToggleTimeScale();
    holdTrigger();
    for (int steps = 0; steps < 300 && gun().slideObj->getOpenPercent() > 0.2f; ++steps)
        finger->wait();
    // Put just short of closed, so that the slow motion has to carry the rod over a tiny remainder
    // and still feed the single cartridge.
    gun().slideObj->setInCurrentBoundsPercentPosition(0.005f);
    finger->wait(60);
    EXPECT_EQ(shots(), 1);
}

// Else a barrel that is taken by its middle would lose it, and the tutorial could not go back.
TEST_P(M240, TheTutorialLeavesTheHeatShieldOnTheLooseBarrel) {
    start(GameStartMode::tutorial_attach);
    auto clips = game->tutor_animation->attachingClips();
    clips.pop_back();  // the barrel goes on last
    for (const TutorClip& clip : clips)
        ASSERT_EQ(finger->play(clip), "");
    const Vec3 shield = solidBounds(*gun().heatCoverObj->object).centre();
    // The aim is the middle of the shield, yet it is the barrel that must answer to the hand.
    EXPECT_TRUE(finger->grabAt(*gun().barrelObj, shield));
}

// It can't be drawn while the regulator is on: a hand gets the barrel, which has to go on last.
TEST_P(M240, ASlipAtTheGasTubeDoesNotPutTheBarrelOn) {
    start(GameStartMode::tutorial_attach);
    auto clips = game->tutor_animation->attachingClips();
    clips.pop_back();
    for (const TutorClip& clip : clips)
        ASSERT_EQ(finger->play(clip), "");
    ASSERT_TRUE(finger->grabAt(*gun().barrelObj, solidBounds(*gun().gasTubeObj->object).centre()));
    finger->drag({0, 0, -0.48f});
    finger->letGo();
    // Gives a wrongly caught barrel time to go on before it is checked.
    finger->wait(60);
    EXPECT_TRUE(gun().barrelObj->isOff());
}

TEST_P(M240, AButtDraggedAcrossItsWayStaysOn) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("grip to attached"), "");
    // Both directions are tried in one run, so the butt must also be unmoved by the first drag
    // when the second begins.
    for (const float way : {1.8f, -1.8f}) {
        ASSERT_TRUE(finger->grab(*gun().buttStockObj));
        finger->drag({0, 0, way});
        EXPECT_LT(gun().buttStockObj->travelled(), 0.05f);
        finger->letGo();
    }
}

TEST_P(M240, ABeltThatRollsOffTheGripDoesNotComeToLieAsIfItWereIn) {
    constexpr float kSeenApart = 0.15f;
    start(GameStartMode::firing);
    const Object& belt = *gun().beltObj->object;
    // A copy of the height while the belt is in. The reference above stays live, so the last check
    // compares the new height with this one.
    const float hung = belt.position().z;
    ASSERT_EQ(finger->play("cover to lifted; belt to detached; cover to attached"), "");
    ASSERT_TRUE(finger->grab(*gun().beltObj));
    finger->drag({-0.35f, 0, 0.35f});
    finger->letGo();
    finger->wait(120);
    EXPECT_LT(belt.position().z, hung - kSeenApart);
}
