#include "testing/weapon_test.h"
#include "weapons/vz58/game.h"

WEAPON_TEST(vz58, {
                      .weapon = "vz58",
                      .reload = "magazine to attached; boltCarrier to attached 100%",
                      .capacity = 30,
                      .automatic = "selector to automatic",
                      .safe = "selector to safe",
                      .attempts =
                          {
                              {"the cover with its pin in", GameStartMode::detaching,
                               "magazine to detached; boltCarrier to attached 100%; trigger to pulled",
                               "cover to detached", "recoilPin must be 'open'"},
                              {"the cover over a cocked striker", GameStartMode::detaching,
                               "magazine to detached; boltCarrier to attached 100%; recoilPin to open",
                               "cover to detached", "the striker is cocked"},
                              {"the cover on over a cocked striker", GameStartMode::attaching,
                               "gasPiston to attached; gasTube to attached; gasTubePin to closed; "
                               "lockingPiece to attached; bolt to attached; striker to attached; "
                               "boltCarrier to attached 0%",
                               "cover to attached", "the striker is cocked"},
                              {"the striker past the carrier", GameStartMode::detaching,
                               "magazine to detached; boltCarrier to attached 100%; trigger to pulled; "
                               "recoilPin to open; cover to detached",
                               "striker to detached", "boltCarrier must be off"},
                              {"the bolt without what locks it", GameStartMode::attaching, "",
                               "bolt to attached", "lockingPiece must be in"},
                              {"the gas tube with its pin in", GameStartMode::detaching, "",
                               "gasTube to detached", "gasTubePin must be 'open'"},
                              {"the cover off a loaded rifle", GameStartMode::detaching, "",
                               "recoilPin to open; cover to detached", Attempt::penalised},
                          },
                      .undone = {{.steps = 2,
                                  .moves = "boltCarrier to lifting",
                                  .isAttaching = true,
                                  .told = "First push all the way home: Bolt carrier"},
                                 {.steps = 2,
                                  .moves = "striker to attached 0%",
                                  .isAttaching = true,
                                  .told = "</color>Put on the cover"}},
                  });

namespace {

class Vz58 : public WeaponTest {
protected:
    vz58GameCtrl& rifle() { return static_cast<vz58GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(vz58, Vz58, testing::Values(&vz58Hints));

}  // namespace

TEST_P(Vz58, FiresAsManyRoundsForOnePullAsTheSelectorSays) {
    expectRoundsForOnePull({{"single", 1}, {"automatic", 30}}, [this](const std::string& place) {
        ASSERT_EQ(finger->play("boltCarrier to attached 100%; selector to " + place), "");
    });
}

TEST_P(Vz58, FiresItsRate) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; " + hints().automatic), "");
    pullTrigger(60);
    EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 800, 60);
}

// Its springs sit in the cover. A hand that moves the carrier loads it and cocks the striker all the same.
TEST_P(Vz58, WithoutItsCoverAPullFiresNothing) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("recoilPin to open; cover to detached; boltCarrier to attached 100%; "
                           "boltCarrier to attached 0%"),
              "")
        << whereParts();
    ASSERT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::zatvor);
    ASSERT_TRUE(rifle().strikerObj->isCocked);
    EXPECT_EQ(pullTrigger(120), 0);
    EXPECT_FALSE(rifle().strikerObj->isCocked);
    EXPECT_FALSE(rifle().BulletEmmiterObj->isFired);
}

TEST_P(Vz58, UnderTheOpenCoverAFingerPushesTheCockedStrikerForward) {
    const std::string cocked =
        "boltCarrier to attached 100%; trigger to pulled; recoilPin to open; cover to detached; "
        "boltCarrier to attached 100%; boltCarrier to attached 0%";
    for (const char* selector : {"selector to automatic", "selector to safe"}) {
        SCOPED_TRACE(selector);
        start(GameStartMode::detaching);
        ASSERT_EQ(finger->play("magazine to detached; " + cocked + "; " + selector), "") << whereParts();
        ASSERT_TRUE(rifle().strikerObj->isCocked);
        EXPECT_EQ(finger->play("striker to attached 0%"), "");
        finger->letGoOfAll();
        finger->wait(30);
        EXPECT_FALSE(rifle().strikerObj->isCocked);
        EXPECT_EQ(finger->play("cover to attached"), "");
    }
}

TEST_P(Vz58, TheCarrierStaysOpenAfterTheLastShotUntilItIsDrawnBack) {
    for (const bool isMagazineIn : {false, true}) {
        SCOPED_TRACE(isMagazineIn);
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play("boltCarrier to attached 100%"), "");
        EXPECT_EQ(pullTrigger(400), 30);
        refill();
        if (isMagazineIn) {
            ASSERT_EQ(finger->play("magazine to attached"), "");
        }
        EXPECT_TRUE(rifle().slideObj->isHeldOpen);
        ASSERT_EQ(finger->play("boltCarrier to attached 100%"), "");
        EXPECT_TRUE(rifle().slideObj->isOnFirePosition()) << whereParts();
    }
}

// Against the springs in the cover, too. On the way off these push out what is let go.
TEST_P(Vz58, WhatIsLetGoGoesOnAsTheHandHasLedIt) {
    const auto letGo = [&](const std::string& way) {
        ASSERT_EQ(finger->play(way), "");
        finger->letGoOfAll();
        finger->wait(60);
    };
    start(GameStartMode::attaching);
    letGo("gasPiston to comingOut 40%");
    EXPECT_TRUE(in(rifle().pistonObj)());
    letGo("gasTube to comingOff 40%");
    EXPECT_TRUE(in(rifle().gasTubeObj)());

    start(GameStartMode::detaching);
    letGo("recoilPin to open; cover to lifted");
    EXPECT_TRUE(off(rifle().coverObj)());
    letGo("cover to comingOff 40%");
    EXPECT_TRUE(in(rifle().coverObj)());
    letGo("gasTubePin to open; gasTube to comingOff 10%");
    EXPECT_TRUE(in(rifle().gasTubeObj)()) << whereParts();
    letGo("gasTube to detached; gasPiston to comingOut 40%");
    EXPECT_TRUE(off(rifle().pistonObj)());
}

TEST_P(Vz58, ARaisedCatchDropsOnceTheCarrierHasGone) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("magazine to detached; recoilPin to open; cover to detached; "
                           "boltCarrier to attached 100%; boltCatch to raised held"),
              "");
    ASSERT_EQ(finger->play("boltCarrier to detached"), "") << whereParts();
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_FALSE(scene->findOne<SlideStop>()->isRaised());
}

TEST_P(Vz58, ACarrierLoweredIntoTheReceiverGoesForward) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("boltCarrier to attached 90%"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_LT(rifle().slideObj->getOpenPercent(), 0.01f) << whereParts();
}
