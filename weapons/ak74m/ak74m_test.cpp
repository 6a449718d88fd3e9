#include "core/game/clip.h"
#include "testing/weapon_test.h"
#include "weapons/ak74m/game.h"

WEAPON_TEST(ak74m, {
                       .weapon = "ak74m",
                       .reload = "magazine to attached; boltCarrier to attached 100%",
                       .capacity = 30,
                       .automatic = "selector to automatic",
                       .safe = "selector to safe",
                       .stopsByHand = true,
                       .attempts =
                           {
                               {"lifting the cover under the sight", GameStartMode::firing,
                                "opticalSight to attached", "cover to lifted", "opticalSight must be off"},
                               {"the silencer over the muzzle brake", GameStartMode::firing, "",
                                "silencer to attached", "muzzleBrake must be off"},
                               {"the bayonet beside the grenade launcher", GameStartMode::firing,
                                "launcher to attached", "bayonet to attached", "launcher must be off"},
                               {"the launcher beside the bayonet", GameStartMode::firing,
                                "bayonet to attached", "launcher to attached", "bayonet must be off"},
                               {"unscrewing the brake under the bayonet", GameStartMode::firing,
                                "bayonet to attached", "muzzleBrake to detached", "bayonet must be off"},
                               {"the stock's pin out under the cover", GameStartMode::firing, "",
                                "stockPin to detached", "cover must be off"},
                               {"folding the stock against the table", GameStartMode::firing, "",
                                "stock to folded", "the weapon must be turned over"},
                               {"the spring out before the chamber is clear", GameStartMode::detaching,
                                "cover to detached", "recoilSpring to detached", Attempt::penalised},
                           },
                   });

namespace {

class Ak74m : public WeaponTest {
protected:
    AK74MGameController& rifle() { return static_cast<AK74MGameController&>(*game); }
    void pullLauncher() { EXPECT_EQ(finger->turn(*rifle().LauncherTriggerObj, 0), ""); }
};

INSTANTIATE_TEST_SUITE_P(ak74m, Ak74m, testing::Values(&ak74mHints));

}  // namespace

TEST_P(Ak74m, AGrenadeFliesOnceAndOnlyFromItsSeat) {
    start(GameStartMode::firing);
    Grenade& grenade = *rifle().Vog25Obj;
    ASSERT_EQ(finger->play("launcher to attached"), "");
    hold("grenade to unlatched 50%");
    pullLauncher();
    EXPECT_EQ(grenade.AttachedPhase, Grenade::unlatched);
    finger->letGoOfAll();
    for (int shot = 1; shot <= 3; ++shot) {
        ASSERT_EQ(finger->play("grenade to attached"), "") << "before shot " << shot;
        EXPECT_NE(finger->play("grenade to detached"), "") << "its catch holds it";
        pullLauncher();
        EXPECT_TRUE(grenade.isFlying());
        EXPECT_EQ(grenade.object->layer(), Layer::untouchable);
        finger->wait(60);
        EXPECT_FALSE(grenade.isFlying()) << "it flies on, or once more";
        finger->letGo();
        finger->wait(60);
        expectAllInReach();
        game->ToggleTimeScale();  // slow motion does not slow it
    }
}

TEST_P(Ak74m, ANewGameEndsAGrenadesFlight) {
    start(GameStartMode::firing);
    game->ToggleTimeScale();
    ASSERT_EQ(finger->play("launcher to attached; grenade to attached"), "");
    pullLauncher();
    ASSERT_TRUE(rifle().Vog25Obj->isFlying());
    game->Replay();
    finger->wait(60);
    EXPECT_FALSE(rifle().Vog25Obj->isFlying());
    expectAllInReach();
    ASSERT_EQ(finger->play("launcher to attached; grenade to attached"), "");
}

TEST_P(Ak74m, TheEjectorFreesALoadedGrenadeAndNoOther) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("launcher to attached"), "");
    const auto press = [&] {
        ASSERT_TRUE(finger->grab(*rifle().LauncherUnloaderObj));
        finger->wait(30);
        finger->letGo();
    };
    press();
    EXPECT_TRUE(off(rifle().Vog25Obj)()) << "it has come from the table";
    ASSERT_EQ(finger->play("grenade to attached"), "");
    press();
    EXPECT_EQ(rifle().Vog25Obj->AttachedPhase, Grenade::unlatched);
    ASSERT_EQ(finger->play("grenade to detached"), "");
}

TEST_P(Ak74m, TheStocksChangePlacesOnOneHinge) {
    start(GameStartMode::firing);
    game->FlipRootDetail();
    EXPECT_NE(finger->play("stock to detached"), "") << "the pin holds it";
    ASSERT_EQ(finger->play("cover to detached; stockPin to detached; stock to detached"), "");
    EXPECT_NE(game->field_strip_state, GameController::all_attached);
    ASSERT_EQ(finger->play("strutStock to unfolded; stockPin to attached; cover to attached"), "");
    EXPECT_NE(finger->play("stock to unfolded"), "") << "the hinge is taken";
    ASSERT_EQ(finger->play("strutStock to folded; strutStock to unfolded"), "");
    EXPECT_NE(finger->play("strutStock to detached"), "");
    ASSERT_EQ(finger->play("muzzleBrake to detached; silencer to attached"), "");
    EXPECT_EQ(game->field_strip_state, GameController::all_attached) << "with the other stock and a silencer";
}

TEST_P(Ak74m, UnfoldingTheStockPushesInTheTrapOfTheCleaningKit) {
    start(GameStartMode::firing);
    game->FlipRootDetail();
    ASSERT_EQ(finger->play("stock to folded"), "");
    const DetailController& trap = *rifle().penalObj->LockObj;
    ASSERT_LT(trap.travelled(), 0.01f);
    std::string mistake;
    const TutorClip open = TutorClip::parse(*scene, "open: stock to swinging held", mistake);
    ASSERT_EQ(finger->bring(open.moves.front()), mistake);
    EXPECT_GT(trap.travelled(), 0.1f);
    finger->wait(60);
    EXPECT_LT(trap.travelled(), 0.01f);
    EXPECT_EQ(rifle().penalObj->AttachedPhase, CleaningKit::seated);
}

TEST_P(Ak74m, AShotLeavesAHalfScrewedBrakeOn) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; muzzleBrake to attached 60% held"), "");
    ASSERT_GT(rifle().DTKObj->travelled(), 0.2f);
    rifle().BulletEmmiterObj->Fire();
    finger->letGoOfAll();
    finger->wait(120);
    EXPECT_TRUE(rifle().DTKObj->standsAt(rifle().DTKObj->AttachedBounds));
}

TEST_P(Ak74m, NoCartridgeIsLostHalfWayToTheChamber) {
    for (const char* out : {"magazine to detached",
                            "magazine to detached; cover to detached; recoilSpring to detached; "
                            "boltCarrier to detached; bolt to detached"}) {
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

TEST_P(Ak74m, ARecoilSpringThatIsLetGoSoonSlidesHomeAndHalfWayItComesOff) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cover to detached"), "");
    for (const auto& [drawn, phase] : {std::pair("20%", +RecoilRod::seated), {"60%", +RecoilRod::loose}}) {
        ASSERT_EQ(finger->play(std::string("recoilSpring to comingOut ") + drawn), "");
        finger->wait(60);
        EXPECT_EQ(rifle().recoilObj->AttachedPhase, phase) << drawn;
    }
}

TEST_P(Ak74m, FiresItsRate) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; " + hints().automatic), "");
    pullTrigger(60);
    EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 625, 30);
}
