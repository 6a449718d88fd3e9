#include "testing/weapon_test.h"
#include "weapons/svt40/game.h"

WEAPON_TEST(svt40,
            {
                .weapon = "svt40",
                .reload = "magazine to attached; boltCarrier to attached 100%",
                .capacity = 10,
                .safe = "safety to safe",
                .attempts =
                    {
                        {"the trigger group with the magazine in", GameStartMode::detaching,
                         "groupFlap to open", "groupButton to pressed", "magazine must be off"},
                        {"the trigger group under a closed flap", GameStartMode::detaching,
                         "magazine to detached", "groupButton to pressed", "groupFlap must not be 'locked'"},
                        {"opening the flap under the sight", GameStartMode::firing, "", "groupFlap to open",
                         "opticalSight must be off"},
                        {"the trigger group by a flap left open under the sight", GameStartMode::firing,
                         "magazine to detached; opticalSight to detached; groupFlap to open; opticalSight "
                         "to attached",
                         "groupButton to pressed", "groupFlap must not be 'locked'"},
                        {"the cleaning rod past the bayonet", GameStartMode::firing, "bayonet to attached",
                         "cleaningRod to detached", "bayonet must be off"},
                        {"a clip over a closed bolt", GameStartMode::firing, "", "stripperClip to seated",
                         "the bolt must be open"},
                        {"the carrier without its bolt", GameStartMode::attaching, "",
                         "boltCarrier to attached", "bolt must be in"},
                        {"the cover before the chamber is clear", GameStartMode::detaching,
                         "magazine to detached", "cover to detached; recoilSpring to detached",
                         Attempt::penalised},
                    },
            });

namespace {

class Svt40 : public WeaponTest {
protected:
    svt40GameCtrl& rifle() { return static_cast<svt40GameCtrl&>(*game); }
    int inClips() { return rifle().clip1Obj->ammo_size + rifle().clip2Obj->ammo_size; }
};

INSTANTIATE_TEST_SUITE_P(svt40, Svt40, testing::Values(&svt40Hints));

}  // namespace

TEST_P(Svt40, IsFilledAgainFromItsClipsByOneFinger) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    for (int shots = 1; shots <= 10; ++shots)
        ASSERT_EQ(pullTrigger(20), 1) << shots;
    finger->wait(60);
    ASSERT_TRUE(rifle().slideObj->isHeldOpen);
    const int clips = inClips();
    for (const char* moves : {"stripperClip to seated; stripperClip pushed 5 times; stripperClip to detached",
                              "stripperClip2 to seated; stripperClip2 pushed 5 times"}) {
        ASSERT_EQ(finger->play(moves), "");
        EXPECT_TRUE(rifle().slideObj->isHeldOpen) << "a clip keeps it open";
    }
    EXPECT_EQ(rounds(), 10);
    EXPECT_EQ(inClips(), clips - 10);
    EXPECT_NE(finger->play("boltCarrier to attached 100%"), "") << "the clip is in its way";
    finger->letGoOfAll();
    ASSERT_EQ(finger->play("stripperClip2 to detached"), "");
    EXPECT_EQ(rifle().clip1Obj->ammo_size, 5) << "the other one lies ready again";
    ASSERT_EQ(finger->play("boltCarrier to attached 100%"), "");
    EXPECT_EQ(rounds(), 10);
    for (int shots = 1; shots <= 10; ++shots)
        ASSERT_EQ(pullTrigger(20), 1) << shots;
    EXPECT_EQ(pullTrigger(20), 0);
}

TEST_P(Svt40, AShotWithoutTheRodMovesNothingAndThrowsOutAnUncoveredPiston) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; cleaningRod to detached; ring to detached; steelCover to "
                                          "detached; woodCover to detached; pistonRod to detached"),
              "");
    EXPECT_EQ(pullTrigger(20), 1);
    finger->wait(60);
    EXPECT_TRUE(off(rifle().pistonObj)()) << whereParts();
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::zatvor) << "the case stays in the chamber";
}

TEST_P(Svt40, PulledBeforeTheCarrierIsHomeItFiresWhenThatArrives) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_EQ(finger->play("boltCarrier to attached 10% held; trigger to pulled"), "");
    finger->wait(30);
    EXPECT_EQ(shots(), 1);
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Svt40, HeldItsButtonLetsTheTriggerGroupSpringOpenForTheOtherFinger) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("magazine to detached; groupFlap to open"), "");
    const HingedPart& group = *rifle().trGrdObj;
    finger->restOn(*rifle().trGrdLockBtnObj);
    finger->wait(40);
    EXPECT_EQ(group.AttachedPhase, HingedPart::lifted);
    EXPECT_NEAR(group.way().progress(), 0.8f, 0.01f);
    ASSERT_TRUE(finger->grab(*rifle().trGrdObj));
    finger->drag({0, 0, -0.7f});
    EXPECT_TRUE(group.isOff());
}

TEST_P(Svt40, ItsButtonHeldBeforeTheTriggerGroupIsToComeOffLeavesThatShut) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to detached; groupFlap to open"), "");
    ASSERT_TRUE(finger->grab(*rifle().trGrdLockBtnObj));
    finger->wait(40);
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_TRUE(in(rifle().trGrdObj)());
    EXPECT_EQ(finger->play("boltCarrier to attached 100%"), "");
    EXPECT_EQ(game->gameState, GameController::playing);
}
