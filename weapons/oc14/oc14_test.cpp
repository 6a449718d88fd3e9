#include "core/game/tutorial_animation_controller.h"
#include "testing/hurried_hand.h"
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"
#include "weapons/oc14/game.h"

WEAPON_TEST(oc14, {
                      .weapon = "oc14",
                      .trigger = "launcherTrigger",
                      .reload = "magazine to attached; boltCarrier to attached 100%",
                      .capacity = 20,
                      .automatic = "selector to automatic",
                      .safe = "selector to safe",
                      .stopsByHand = true,
                      .attempts =
                          {
                              {"opening the cover with the butt plate shut", GameStartMode::firing, "",
                               "cover to lifted", "buttPlate must be 'open'"},
                              {"shutting the cover over the butt plate", GameStartMode::firing,
                               "buttPlate to open; cover to lifted; buttPlate to locked", "cover to attached",
                               "buttPlate must be 'open'"},
                              {"the spring out past the butt plate", GameStartMode::firing,
                               "buttPlate to open; cover to lifted; buttPlate to locked",
                               "recoilSpring to detached", "buttPlate must be 'open'"},
                              {"unscrewing the muzzle device under the launcher", GameStartMode::firing, "",
                               "launcherMuzzle to detached", "launcher must be off"},
                              {"taking the handguard off over the launcher", GameStartMode::firing, "",
                               "handguard to detached", "launcher must be off"},
                              {"the silencer beside the launcher's muzzle device", GameStartMode::firing, "",
                               "silencer to attached", "launcherMuzzle must be off"},
                              {"the grip beside the launcher", GameStartMode::firing, "",
                               "pistolGrip to attached", "launcher must be off"},
                              {"the works out before the chamber is clear", GameStartMode::detaching,
                               "buttPlate to open; cover to lifted", "recoilSpring to detached",
                               Attempt::penalised},
                          },
                  });

namespace {

class Oc14 : public WeaponTest {
protected:
    oc14GameCtrl& rifle() { return static_cast<oc14GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(oc14, Oc14, testing::Values(&oc14Hints));

}  // namespace

TEST_P(Oc14, FiresAsManyRoundsForOnePullAsTheSelectorSays) {
    expectRoundsForOnePull({{"single", 1}, {"automatic", 20}}, [this](const std::string& place) {
        ASSERT_EQ(finger->play("selector to " + place + "; boltCarrier to attached 100%"), "");
    });
}

TEST_P(Oc14, AGrenadeFliesOnceForEachPullAndOnlyFromItsSeat) {
    start(GameStartMode::firing);
    game->ToggleTimeScale();
    const oc14GP25VOG& grenade = *rifle().VOG25Obj;
    ASSERT_EQ(finger->play("launcherSelector to launcher"), "");
    hold("grenade to unlatched 50%");
    holdTrigger();
    finger->wait(30);
    EXPECT_EQ(grenade.AttachedPhase, oc14GP25VOG::unlatched) << "half loaded";
    finger->letGoOfAll();
    for (int shot = 1; shot <= 2; ++shot) {
        ASSERT_EQ(finger->play("grenade to attached"), "") << "before shot " << shot;
        holdTrigger();
        finger->wait(3);
        EXPECT_TRUE(grenade.isFlying());
        EXPECT_EQ(grenade.object->layer(), Layer::untouchable);
        finger->wait(60);
        EXPECT_FALSE(grenade.isFlying()) << "it flies on, or once more";
        finger->letGo();
        finger->wait(60);
        expectAllInReach();
    }
    EXPECT_EQ(rifle().BulletFiredObj->FireCount, 0);
}

TEST_P(Oc14, TheTriggerFiresOnlyWhatTheSelectorSays) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("grenade to attached; " + hints().load), "");
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_TRUE(rifle().VOG25Obj->isLatched());
    ASSERT_EQ(finger->play("launcherSelector to launcher"), "");
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_EQ(rifle().VOG25Obj->FireCount, 1);
}

TEST_P(Oc14, ALaunchThrowsTheCoverOpenWhenTheButtPlateIs) {
    for (const bool isPlateOpen : {false, true}) {
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play("grenade to attached; launcherSelector to launcher"), "");
        if (isPlateOpen) {
            ASSERT_EQ(finger->play("buttPlate to open"), "");
        }
        pullTrigger(20);
        EXPECT_EQ(off(rifle().coverObj)(), isPlateOpen);
    }
}

TEST_P(Oc14, FiresWithTheGripAndWhatFitsTheBareMuzzle) {
    for (const std::string device : {"silencer", "frontGrip"}) {
        SCOPED_TRACE(device);
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play("launcherLatch to pressed; launcher to detached"), "");
        EXPECT_EQ(pullTrigger(30), 0);
        EXPECT_NE(finger->play("pistolGrip to attached"), "") << "the muzzle device is in its way";
        ASSERT_EQ(finger->play("launcherMuzzle to detached; pistolGrip to attached; " + device +
                               " to attached; opticalSight to attached"),
                  "");
        EXPECT_EQ(game->field_strip_state, GameController::all_attached);
        EXPECT_NE(finger->play("pistolGrip to detached"), "") << "the muzzle device holds it";
        ASSERT_EQ(finger->play(hints().load), "");
        for (int shot = 1; shot <= 2; ++shot) {
            ASSERT_EQ(finger->turn(*rifle().triggerGripObj, 0), "");
            finger->wait(30);
            finger->letGo();
            finger->wait(30);
            EXPECT_EQ(rifle().BulletFiredObj->FireCount, shot);
        }
        EXPECT_EQ(rifle().BulletFiredObj->FlameEmmiterObj->flashType == FlameEmmiter::Silencer,
                  device == "silencer");
    }
}

TEST_P(Oc14, AHalfScrewedSilencerStillMufflesTheShotThatThrowsItOff) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("launcherLatch to pressed; launcher to detached; launcherMuzzle to detached; "
                           "pistolGrip to attached; silencer to attached"),
              "");
    ASSERT_EQ(finger->play(hints().load), "");
    unscrew("silencer");
    rifle().BulletEmmiterObj->Fire();
    finger->wait(60);
    EXPECT_TRUE(off(rifle().silencerObj)());
    EXPECT_EQ(rifle().BulletFiredObj->FlameEmmiterObj->flashType, FlameEmmiter::Silencer);
}

TEST_P(Oc14, AShotThrowsOffAHalfScrewedMuzzleDevice) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("launcherLatch to pressed; launcher to detached"), "");
    ASSERT_EQ(finger->play(hints().load), "");
    unscrew("launcherMuzzle");
    rifle().BulletEmmiterObj->Fire();
    finger->wait(60);
    EXPECT_TRUE(off(rifle().gp25MuzzleObj)());
    expectAllInReach();
    ASSERT_EQ(finger->play("launcherMuzzle to attached; launcher to attached"), "");
}

TEST_P(Oc14, NoCartridgeIsLostHalfWayToTheChamber) {
    for (const char* out : {"magazine to detached",
                            "magazine to detached; buttPlate to open; cover to lifted; recoilSpring to "
                            "detached; boltCarrier to detached; bolt to detached"}) {
        SCOPED_TRACE(out);
        start(GameStartMode::firing);
        for (int level = 0; level < 2; ++level)  // else the carrier closes before another part is in hand
            game->ToggleTimeScale();
        const int all = rounds();
        ASSERT_EQ(finger->play("selector to single; boltCarrier to attached 100% held; "
                               "boltCarrier to attached 40% held"),
                  "");
        ASSERT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::magazin);
        ASSERT_EQ(finger->play(out), "");
        EXPECT_EQ(rounds(), all);
    }
}

TEST_P(Oc14, WhatLiesLooseDoesNotWanderAsItIsTurnedOver) {
    constexpr float kTrembles = 0.05f;
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("launcherLatch to pressed; launcher to detached"), "");
    finger->wait(90);
    const Object& launcher = *scene->find("launcher");
    const Vec3 before = launcher.position();
    for (int turn = 0; turn < 10; ++turn) {
        game->FlipRootDetail();
        finger->wait(90);
    }
    EXPECT_LT(glm::distance(launcher.position(), before), kTrembles);
}

TEST_P(Oc14, TheTutorialLeadsOnWhereTheChamberIsClearedBeforeTheGrenadeIsOut) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to detached; selector to single; boltCarrier to attached 100%"), "");
    EXPECT_EQ(followGhostsToTheEnd(*game, *finger), "") << whereParts();
}
