#include "core/input/camera_controller.h"
#include "testing/weapon_test.h"
#include "weapons/ppk42/game.h"

WEAPON_TEST(ppk42, {
                       .weapon = "ppk42",
                       .reload = "magazine to attached; bolt to attached 100%",
                       .capacity = 25,
                       .automatic = "selector to automatic",
                       .safe = "selector to safe",
                       .attempts =
                           {
                               {"the bolt's tube out before the bolt", GameStartMode::detaching,
                                "magazine to detached; bolt to attached 100%; ramrod to detached; lower to "
                                "open",
                                "boltTube to detached", "can't be grasped"},
                               {"the cleaning rod out before the chamber is clear", GameStartMode::detaching,
                                "magazine to detached", "ramrod to detached", Attempt::penalised},
                               {"closing the gun without its bolt", GameStartMode::attaching,
                                "boltTube to attached", "lower to closed", Attempt::penalised},
                           },
                   });

namespace {

class Ppk42 : public WeaponTest {
protected:
    ppk42GameCtrl& gun() { return static_cast<ppk42GameCtrl&>(*game); }
    FireSelector& selector() { return *scene->find("selector")->get<FireSelector>(); }
};

INSTANTIATE_TEST_SUITE_P(ppk42, Ppk42, testing::Values(&ppk42Hints));

}  // namespace

TEST_P(Ppk42, FiresAsItsSelectorSays) {
    expectRoundsForOnePull({{"single", 1}, {"automatic", hints().capacity}}, [&](const std::string& place) {
        ASSERT_EQ(finger->play("selector to " + place + "; bolt to attached 100%"), "");
    });
}

TEST_P(Ppk42, FiresAbout700RoundsAMinute) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("selector to automatic; bolt to attached 100%"), "");
    pullTrigger(60);
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 700, 50);
}

TEST_P(Ppk42, OnlyTheTutorialShowsTheNextCatchSeeThrough) {
    for (const GameStartMode mode : {GameStartMode::detaching, GameStartMode::tutorial_detach}) {
        start(mode);
        ASSERT_EQ(finger->play("magazine to detached; bolt to attached 100%; ramrod to detached"), "");
        finger->wait(2);
        const Material* look = gun().lowerLockObj->object->get<ModelView>()->material;
        EXPECT_EQ(look != game->solidMaterial, mode == GameStartMode::tutorial_detach);
    }
}

// The rod slides apart as it lies there.
TEST_P(Ppk42, TurnedOverAndBackItIsSeenAsLargeAsBefore) {
    start(GameStartMode::attaching);
    finger->wait(60);
    const Object& camera = *game->cameraCtrl->Camera;
    const float away = camera.localPosition().z;
    for (int i = 0; i < 2; ++i) {
        game->FlipRootDetail();
        finger->wait(60);
    }
    EXPECT_NEAR(camera.localPosition().z, away, 0.05f);
}

TEST_P(Ppk42, OpenOverALiveRoundItFiresNothingAndKeepsItsBolt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("selector to single; bolt to attached 100%; lower to open"), "");
    ASSERT_TRUE(gun().strikerObj->isCocked);
    const int live = rounds();
    EXPECT_EQ(pullTrigger(45), 0);
    EXPECT_TRUE(gun().strikerObj->isCocked);
    EXPECT_NE(finger->play("bolt to detached"), "");
    EXPECT_EQ(rounds(), live);
    ASSERT_EQ(finger->play("bolt to attached 100%"), "");
    EXPECT_EQ(rounds(), live - 1) << "it is thrown out, and no other one follows";
    ASSERT_EQ(finger->play("bolt to detached"), "");
}

// Its tip lies behind the axis when the weapon fires on. Each grab takes it on by one place.
TEST_P(Ppk42, ItsSelectorGoesWithTheHandAlongItsArcAndStraightOver) {
    struct Case {
        Vec3 push;
        int place;
    };
    for (const Case& c :
         {Case{{0, 0, -0.18f}, FireSelector::single}, Case{{0, 0, 0.12f}, FireSelector::automatic},
          Case{{0.25f, 0, 0}, FireSelector::single}}) {
        start(GameStartMode::firing);
        ASSERT_TRUE(finger->grab(selector()));
        finger->drag(c.push);
        finger->letGo();
        finger->wait(30);
        EXPECT_EQ(selector().fireMode(), c.place);
    }
}
