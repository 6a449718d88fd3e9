#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/common/carrier_group_test.h"
#include "weapons/l85a2/game.h"

WEAPON_TEST(l85a2, {
                       .weapon = "l85a2",
                       .slideStop = "boltCatch",
                       .capacity = 30,
                       .automatic = "selector to automatic",
                       .safe = "safety to on",
                       .attempts =
                           {
                               {"the housing with a pin in", GameStartMode::firing, "frontPin to open",
                                "lower to open", "rearPin must not be 'closed'"},
                               {"a pin in with the housing off", GameStartMode::firing,
                                "magazine to detached; frontPin to open; rearPin to open; lower to detached",
                                "frontPin to closed", "lower must be in"},
                               {"the gas parts under their cover", GameStartMode::firing, "",
                                "gasPusher to detached", "gasTubeCover must not be 'locked'"},
                               {"the gas pusher before the plug", GameStartMode::attaching,
                                "gasPiston to attached", "gasPusher to attached", "gas plug must be home"},
                               {"the sight before the chamber is cleared", GameStartMode::detaching,
                                "magazine to detached", "opticalSight to detached", Attempt::penalised},
                           },
                       .undone = {{.steps = 2,
                                   .moves = "boltCarrier to attached 100%; recoilSpring to attached",
                                   .isAttaching = true,
                                   .told = "First press: Rear pin"}},
                   });

namespace {

class L85a2 : public WeaponTest {
protected:
    l85a2GameCtrl& rifle() { return static_cast<l85a2GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(l85a2, L85a2, testing::Values(&l85a2Hints));
INSTANTIATE_TEST_SUITE_P(l85a2, CarrierWithWindows, testing::Values(&l85a2Hints));

}  // namespace

TEST_P(L85a2, GasThatDoesNotReachTheCarrierBlowsOutWhatIsLoose) {
    struct Case {
        const char* before;
        bool cycles;
        bool losesPort;
        bool losesPiston;
    };
    for (const Case& c :
         {Case{"gasTubeCover to open", true, false, false},
          Case{"gasTubeCover to open; gasPusher to onRail; gasPort to attached 30%", false, false, false},
          Case{"gasTubeCover to open; gasPusher to onRail; gasPort to attached 80%", false, true, false},
          Case{"gasTubeCover to open; gasPusher to detached", false, false, true}}) {
        SCOPED_TRACE(c.before);
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play(hints().load + "; " + c.before), "");
        EXPECT_EQ(pullTrigger(20), 1);
        finger->wait(60);
        EXPECT_EQ(rifle().BulletEmmiterObj->isFired, !c.cycles);
        EXPECT_EQ(rifle().gasPortObj->isOff(), c.losesPort);
        EXPECT_EQ(rifle().gasPistonObj->isOff(), c.losesPiston);
        expectAllInReach();
    }
}

TEST_P(L85a2, GasPartsLeftALittleOutStillLock) {
    for (const char* parts : {
             "gasPort to attached 60%; gasPiston to attached; gasPusher to attached",
             "gasPort to attached; gasPiston to attached; gasPort to attached 60%; gasPusher to attached",
             "gasPort to attached 60%; gasPiston to attached; gasPusher to onRail 50%",
             "gasPiston to attached; gasPusher to onRail 50%; gasPort to attached 60%",
             "gasPort to attached; gasPiston to attached; gasPusher to attached; gasPusher to onRail 30%; "
             "gasPiston to detached; gasPusher to onRail 0%; gasPiston to attached",
         }) {
        SCOPED_TRACE(parts);
        start(GameStartMode::attaching);
        ASSERT_EQ(finger->play(parts), "");
        finger->wait(60);
        EXPECT_EQ(rifle().gasPusherObj->AttachedPhase, TurnedPart::locked);
        EXPECT_EQ(finger->play("gasTubeCover to locked"), "");
        EXPECT_EQ(game->progress_step, 1);
    }
}

TEST_P(L85a2, EitherPinMayGoInLast) {
    for (const char* pins :
         {"frontPin to closed; rearPin to closed", "rearPin to closed; frontPin to closed"}) {
        SCOPED_TRACE(pins);
        start(GameStartMode::attaching);
        const auto clips = game->tutor_animation->attachingClips();
        for (size_t i = 0; i < 3; ++i)
            ASSERT_EQ(finger->play(clips[i]), "");
        ASSERT_EQ(finger->play(std::string("lower to closed; ") + pins), "");
        EXPECT_EQ(game->progress_step, 4);
        for (size_t i = 4; i < clips.size(); ++i)
            ASSERT_EQ(finger->play(clips[i]), "");
        EXPECT_EQ(game->gameState, GameController::win);
        EXPECT_EQ(game->penalty, 0);
    }
}

TEST_P(L85a2, AShotWithBothPinsOutSwingsTheHousingOpen) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; frontPin to open; rearPin to open"), "");
    const int before = rounds();
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().lowerObj->AttachedPhase, l85a2Lower::open);
    EXPECT_EQ(rounds(), before - 1) << "a round is lost or gained";
}

TEST_P(L85a2, ACarrierThatIsPutInStopsWhereItsHandleGoesIn) {
    start(GameStartMode::attaching);
    const auto clips = game->tutor_animation->attachingClips();
    for (size_t i = 0; i < 2; ++i)
        ASSERT_EQ(finger->play(clips[i]), "");
    ASSERT_EQ(finger->play("boltCarrier to attached 0%"), "");
    EXPECT_EQ(rifle().slideObj->travelled(), 1);
    EXPECT_EQ(finger->play("chargingHandle to attached; boltCarrier to attached 0%"), "");
    EXPECT_EQ(rifle().slideObj->travelled(), 0);
}

TEST_P(L85a2, FiresAtItsRate) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; selector to automatic"), "");
    EXPECT_GT(pullTrigger(60), 7);
    EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 650, 65);
}

TEST_P(L85a2, TheHousingOpensAgainWhenItWasClosedWithoutTheSpring) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("lower to closed; rearPin to closed"), "");
    EXPECT_NE(finger->play("lower to open"), "") << "a pin is in";
    ASSERT_EQ(finger->play("rearPin to drawn; lower to open"), "");
    EXPECT_EQ(finger->play("recoilSpring to attached"), "");
}

TEST_P(L85a2, ASightThatWasOnlyLiftedOffLiesClearOfTheRifle) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*rifle().susatObj));
    finger->drag({0, 0, 0.1f});
    finger->letGo();
    finger->wait(90);
    ASSERT_TRUE(rifle().susatObj->isOff());
    const Vec3 aside = rifle().susatObj->object->position() - rifle().susatObj->AttachedBounds->position();
    EXPECT_GT(glm::length(Vec2(aside.x, aside.z)), 0.3f) << "it looks as if it were on";
}
