/*
 * Plays the M82 by finger and trigger and checks how its parts pass a move on to each other: the
 * barrel and bolt in recoil, the carrier that lifts the upper half, the leg that pulls off the
 * bipod. Where a drag goes over from one part to another, touchedDown on the second shows it
 * before the finger lets go.
 */
#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/m82/game.h"

WEAPON_TEST(m82, {
                     .weapon = "m82",
                     .reload = "magazine to attached; boltCarrier to attached 100%",
                     .capacity = 10,
                     .safe = "safety to on",
                     .attempts =
                         {
                             {"the upper off with a pin in", GameStartMode::firing, "rearPin to detached",
                              "boltCarrier to attached 100% held; upper to open", "frontPin must be off"},
                             {"the upper open over a closed bolt", GameStartMode::firing,
                              "rearPin to detached; frontPin to detached", "upper to open",
                              "boltCarrier must be off"},
                             {"the upper open over a live cartridge", GameStartMode::firing,
                              "boltCarrier to attached 100%; rearPin to detached",
                              "boltCarrier to attached 60% held; upper to open", "cartridge must be 'gone'"},
                             {"the bipod off with its pin in", GameStartMode::detaching, "",
                              "bipod to detached", "bipodPin must not be in"},
                             {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                              "boltCarrier to attached 100%", Attempt::penalised},
                         },
                 });

namespace {

class M82 : public WeaponTest {
protected:
    // The cast is unchecked; it holds because the suite is instantiated with the hints of this
    // weapon alone.
    m82GameCtrl& rifle() { return static_cast<m82GameCtrl&>(*game); }
    float recoil() { return rifle().barrelObj->travelled(); }
};

INSTANTIATE_TEST_SUITE_P(m82, M82, testing::Values(&m82Hints));

}  // namespace

TEST_P(M82, FiresOneRoundForOnePull) {
    expectRoundsForOnePull({{"single", 1}},
                           [this](const std::string&) { ASSERT_EQ(finger->play(hints().load), ""); });
}

TEST_P(M82, AShotDrivesTheBarrelBackWithTheBoltLocked) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    // At a tenth of the speed the 200 waits sample the recoil finely enough to catch the barrel
    // going back before the bolt has turned.
    game->TimeScale = 0.1f;
    holdTrigger();
    // The controller has no field for the bolt head, so it is looked up in the scene by name.
    const auto* bolt = scene->find("bolt")->get<m82Bolt>();
    float lockedRecoil = 0;
    float mostOpen = 0;
    for (int i = 0; i < 200; ++i) {
        finger->wait();
        const float turned = bolt->getInCurrentBoundsPercentPosition();
        // Only recoil with the bolt turned less than 5% counts. A peak above 0.8 thus means that
        // the barrel went most of its way before the bolt was turned free.
        if (turned < 0.05f) lockedRecoil = std::max(lockedRecoil, recoil());
        mostOpen = std::max(mostOpen, rifle().slideObj->getOpenPercent());
    }
    EXPECT_GT(lockedRecoil, 0.8f);
    EXPECT_GT(mostOpen, 0.95f);
    EXPECT_LT(recoil(), 0.01f) << "its springs take it home";
    EXPECT_TRUE(rifle().slideObj->isOnFirePosition());
}

TEST_P(M82, OneHandDrawsTheCarrierBackAndLiftsTheUpper) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("rearPin to detached; frontPin to detached"), "");
    ASSERT_TRUE(finger->grab(*rifle().slideObj));
    finger->drag({-0.4f, 0, 0});
    EXPECT_EQ(rifle().upperObj->AttachedPhase, HingedReceiver::closed);
    finger->drag({0, 0, 0.2f});
    EXPECT_TRUE(rifle().upperObj->touchedDown);
    EXPECT_EQ(rifle().upperObj->AttachedPhase, HingedReceiver::open);
    finger->letGo();
    // An upper that nobody holds falls shut below 0.1 of its way. The wait gives it time to do so,
    // had the lift left it too low.
    finger->wait(60);
    EXPECT_EQ(rifle().upperObj->AttachedPhase, HingedReceiver::open) << "it stays open";
}

TEST_P(M82, WhoHasOpenedTheUpperNeedsTheCarrierNoMore) {
    start(GameStartMode::tutorial_detach);
    const std::vector<TutorClip> clips = game->tutor_animation->detachingClips();
    ASSERT_EQ(finger->play(clips[0]), "");
    ASSERT_EQ(finger->play(clips[1]), "");
    ASSERT_EQ(finger->play("rearPin to detached; frontPin to detached"), "");
    ASSERT_TRUE(finger->grab(*rifle().slideObj));
    finger->drag({-0.8f, 0, 0});
    finger->drag({0, 0, 0.2f});
    finger->letGo();
    finger->wait(90);
    ASSERT_EQ(rifle().upperObj->AttachedPhase, HingedReceiver::open);
    // With the upper open, the tutorial must point to the upper itself and no longer to the
    // carrier that was needed to lift it.
    EXPECT_TRUE(game->tutor_animation->isHinted(*rifle().upperObj));
    EXPECT_FALSE(game->tutor_animation->isHinted(*rifle().slideObj));
}

TEST_P(M82, AShotOpensAnUnpinnedUpper) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; rearPin to detached; frontPin to detached"), "");
    const int before = rounds();
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_EQ(rifle().upperObj->AttachedPhase, HingedReceiver::open);
    finger->wait(60);
    // Drawn back under the open upper, the carrier feeds a cartridge that finds no chamber.
    ASSERT_EQ(finger->play("boltCarrier to attached 100%"), "");
    finger->wait(60);
    // The carrier's run after the shot loses one cartridge under the open upper, and drawing it by
    // hand loses the second. From a count of 10 that leaves 10 - 1 - 2 = 7.
    EXPECT_EQ(rounds(), before - 3) << "one fired, two fallen out";
    ASSERT_EQ(finger->play("upper to closed; rearPin to attached; frontPin to attached; " + hints().load), "")
        << whereParts();
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(game->field_strip_state, GameController::all_attached) << whereParts();
}

TEST_P(M82, TheUnpinnedBipodIsPulledOffByALeg) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bipodPin to detached"), "");
    ASSERT_TRUE(finger->grab(*rifle().bipodLegR));
    // The pin is out, so a downward pull on the leg passes the hold to the bipod, which is loose
    // once it is let go.
    finger->drag({0, 0, -0.4f});
    EXPECT_TRUE(rifle().bipodRootObj->touchedDown);
    finger->letGo();
    EXPECT_EQ(rifle().bipodRootObj->AttachedPhase, DetailDetachable::loose);
}
