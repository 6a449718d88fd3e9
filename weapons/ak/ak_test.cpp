#include "catalogue/i18n_controller.h"
#include "core/game/gui_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "engine/scene/footprint.h"
#include "engine/ui/text.h"
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"
#include "weapons/ak/game.h"

WEAPON_TEST(ak, {
                    .weapon = "ak",
                    .reload = "magazine to attached; boltCarrier to attached 100%",
                    .capacity = 30,
                    .automatic = "selector to automatic",
                    .safe = "selector to safe",
                    .stopsByHand = true,
                    .attempts =
                        {
                            {"setting the selector on safe with the carrier back", GameStartMode::firing,
                             "selector to automatic", "boltCarrier to attached 100% held; selector to safe",
                             "not while the carrier is drawn back"},
                            {"lifting the gas tube with its lever locked", GameStartMode::detaching, "",
                             "gasTube to detached", "gasTubeLock must be 'open'"},
                            {"the cleaning rod past the bayonet", GameStartMode::firing,
                             "bayonet to attached", "cleaningRod to detached", "bayonet must be off"},
                            {"the spring out before the chamber is clear", GameStartMode::detaching, "",
                             "cover to detached; recoilSpring to detached", Attempt::penalised},
                            {"the selector on safe over a cocked hammer", GameStartMode::attaching,
                             "gasTube to attached; gasTubeLock to locked; bolt to attached; boltCarrier to "
                             "attached 0%; recoilSpring to attached; cover to attached",
                             "selector to safe", Attempt::penalised},
                        },
                    .undone = {{.steps = 1,
                                .moves = "selector to automatic; boltCarrier to attached 40%",
                                .told = "</color>Draw the bolt carrier all the way back"}},
                });

namespace {

class Ak : public WeaponTest {
protected:
    AKGameController& rifle() { return static_cast<AKGameController&>(*game); }
    void playSteps(size_t count) {
        const std::vector<TutorClip> clips = game->tutor_animation->detachingClips();
        for (size_t i = 0; i < count; ++i)
            ASSERT_EQ(finger->play(clips[i]), "");
    }
};

INSTANTIATE_TEST_SUITE_P(ak, Ak, testing::Values(&akHints));

}  // namespace

// Without its spring it stays where a hand has left it.
TEST_P(Ak, BehindAHalfOpenCarrierTheTriggerDropsNothing) {
    for (const std::string mode : {"single", "automatic"}) {
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play("selector to " + mode + "; cover to detached; recoilSpring to detached; " +
                               "boltCarrier to attached 100%; boltCarrier to attached 30%"),
                  "");
        EXPECT_EQ(pullTrigger(20), 0) << mode;
        ASSERT_EQ(finger->play("boltCarrier to attached 0%"), "");
        EXPECT_EQ(pullTrigger(20), 1) << mode;
    }
}

TEST_P(Ak, TheSelectorOnSafeStopsTheCarrier) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("magazine to detached; boltCarrier to attached 100% held"), "");
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::zatvor);

    start(GameStartMode::firing);
    const auto drawBack = [&] {
        std::string mistake;
        const TutorClip clip = TutorClip::parse(*scene, "back: boltCarrier to attached 100% held", mistake);
        EXPECT_EQ(finger->bring(clip.moves.front()), mistake);
        const float open = rifle().slideObj->getOpenPercent();
        finger->letGoOfAll();
        finger->wait(20);
        return open;
    };
    EXPECT_FLOAT_EQ(drawBack(), rifle().slideObj->hammerStop);
    ASSERT_EQ(finger->play("selector to automatic"), "");
    EXPECT_NEAR(drawBack(), 1, 1e-4f);
    ASSERT_EQ(finger->play("selector to safe"), "");
    EXPECT_FLOAT_EQ(drawBack(), rifle().slideObj->safeStop);
    EXPECT_EQ(pullTrigger(20), 0);
}

TEST_P(Ak, InATutorialAPressThatDoesNotTurnTheSelectorChangesNothing) {
    start(GameStartMode::tutorial_attach);
    for (const int steps : {5, 25, 90}) {
        ASSERT_TRUE(finger->grab(*rifle().selectorObj));
        finger->wait(steps);
        finger->letGo();
        finger->wait(30);
        EXPECT_EQ(rifle().selectorObj->fireMode(), FireSelector::automatic) << "held for " << steps;
    }
    EXPECT_EQ(game->gameState, GameController::playing);
}

TEST_P(Ak, TheCleaningKitAndTheRodComeOutInAnyOrder) {
    for (const char* moves : {"cleaningKit to detached; cleaningRod to detached",
                              "cleaningRod to detached; cleaningKit to detached"}) {
        SCOPED_TRACE(moves);
        start(GameStartMode::detaching);
        playSteps(2);
        ASSERT_EQ(finger->play(moves), "");
        EXPECT_EQ(game->progress_step, 3);
        EXPECT_EQ(game->penalty, 0);
    }
}

TEST_P(Ak, TheSpringHoldsTheCoverOnlyWhenItIsNearlyShut) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cover to lifted"), "");
    EXPECT_EQ(rifle().coverObj->AttachedPhase, HingedPart::closed);
    ASSERT_EQ(finger->play("cover to comingOff"), "");
    finger->wait(60);
    EXPECT_EQ(rifle().coverObj->AttachedPhase, HingedPart::lifted);
}

TEST_P(Ak, AShotWithoutTheSpringTipsTheCarrierUp) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; cover to detached; recoilSpring to detached"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().slideObj->AttachedPhase, LiftedCarrier::lifted);
    EXPECT_FALSE(rifle().slideObj->isFireback);
    ASSERT_EQ(finger->play("boltCarrier to attached 0%; recoilSpring to attached; cover to attached"), "");
    EXPECT_TRUE(rifle().slideObj->isOnFirePosition());
}

TEST_P(Ak, FiresSixHundredRoundsAMinute) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; " + hints().automatic), "");
    pullTrigger(60);
    EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 600, 30);
}

TEST_P(Ak, AMagazineSwungOutAndDrawnDownComesOutHoweverTheHandTrembles) {
    for (int hand = 0; hand < 10; ++hand) {
        SCOPED_TRACE("hand " + std::to_string(hand));
        start(GameStartMode::firing);
        scene->setSeed(static_cast<unsigned>(hand));
        ASSERT_TRUE(finger->grab(*rifle().magObj));
        constexpr float kTurn = -2;
        for (int i = 0; i < 15; ++i) {
            const Vec3 lever = rifle().magObj->heldLever();
            finger->drag(aroundAxis(kUp, kTurn) * lever - lever);
        }
        for (int i = 0; i < 40; ++i)
            finger->drag({scene->randomBetween(-0.02f, 0.02f), 0, scene->randomBetween(-0.045f, 0.005f)});
        EXPECT_EQ(rifle().magObj->AttachedPhase, DetailDetachable::loose) << whereParts();
    }
}

TEST_P(Ak, AMagazineThatHangsALittleBelowItsHookIsSwungHomeByAPushThatIsNotQuiteStraight) {
    start(GameStartMode::firing);
    DetailController& magazine = *rifle().magObj;
    finger->bring({.part = &magazine, .leg = BoxMagazine::hanging, .fraction = 0.2f});
    finger->letGoOfAll();
    finger->wait(60);
    ASSERT_EQ(magazine.way().current().number, BoxMagazine::hanging);
    ASSERT_TRUE(finger->grab(magazine));
    for (int i = 0; i < 30; ++i)
        finger->drag({-0.02f, 0, -0.004f});
    finger->letGo();
    finger->wait(60);
    EXPECT_EQ(magazine.way().current().number, BoxMagazine::latched) << whereParts();
}

TEST_P(Ak, AShotTakesTheCarrierOutOfTheHand) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_TRUE(finger->grab(*rifle().slideObj));
    rifle().BulletEmmiterObj->Fire();
    finger->wait(30);
    EXPECT_FALSE(rifle().slideObj->touchedDown);
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::zatvor) << "the next one is chambered";
    EXPECT_FALSE(rifle().BulletEmmiterObj->isFired);
}

TEST_P(Ak, TheSentenceWhoseTurnItIsStandsOut) {
    i18nController::English();
    PrefsController::currentWeapon = PrefsController::ak;
    start(GameStartMode::tutorial_detach);
    const auto standsOut = [&] {
        finger->wait(2);
        std::string text = game->guiCtrl->txtTutorHelp->text;
        const std::string close = "</color>";
        for (size_t pale = 0; (pale = text.find("<color")) != std::string::npos;)
            text.erase(pale, text.find(close, pale) + close.size() - pale);
        return text;
    };
    EXPECT_EQ(standsOut(), "Swing the magazine forward and take it out");
    ASSERT_EQ(finger->play("magazine to detached"), "");
    EXPECT_EQ(standsOut(), "Push the selector down off safe. ");
    ASSERT_EQ(finger->play("selector to automatic"), "");
    EXPECT_EQ(standsOut(), "Draw the bolt carrier all the way back and let it go. ");
    ASSERT_EQ(finger->play("boltCarrier to attached 95%"), "");
    EXPECT_EQ(standsOut(), "Pull the trigger");
    ASSERT_EQ(followGhosts(*game, *finger, 4), "");
    ASSERT_EQ(finger->play("gasTubeLock to open"), "");
    EXPECT_EQ(standsOut(), "Lift the rear of the gas tube and draw it off");
    ASSERT_TRUE(finger->grab(*rifle().gasTubeObj));
    finger->drag({0, 0, 0.2f});
    finger->drag({-0.3f, 0, 0.3f});
    finger->wait(20);
    EXPECT_TRUE(rifle().gasTubeObj->isOff());
    EXPECT_EQ(standsOut(), "") << "all is done, but for letting go";
}

// Put on safe with the hammer cocked it would be a wrong step.
TEST_P(Ak, AHammerThatIsCockedAgainIsLetDownBeforeItIsPutOnSafe) {
    start(GameStartMode::tutorial_attach);
    const std::vector<TutorClip> clips = game->tutor_animation->attachingClips();
    for (size_t i = 0; i < 3; ++i)
        ASSERT_EQ(finger->play(clips[i]), "");
    ASSERT_EQ(finger->play("trigger to pulled; boltCarrier to attached 100%"), "");
    finger->wait(20);
    EXPECT_EQ(followGhosts(*game, *finger, 3), "") << whereParts();
}

TEST_P(Ak, ACoverThatIsDrawnHalfOffComesOffAndLiesBesideTheRifle) {
    start(GameStartMode::firing);
    auto& cover = *scene->find("cover")->get<DetailController>();
    ASSERT_TRUE(finger->grab(cover));
    finger->drag({-0.05f, 0, 0.18f});
    finger->drag({-0.1f, 0, 0.02f});
    EXPECT_FALSE(cover.isOff());
    finger->letGo();
    finger->wait(120);
    EXPECT_TRUE(cover.isOff());
    const auto isAlone = [](const Object& other) { return other.get<RigidBody>() != nullptr; };
    EXPECT_GT(Footprint(*cover.object, isAlone).gapTo(Footprint(*scene->find("frame"), isAlone)), -0.03f);
}

TEST_P(Ak, WhoPullsTheSpringAmissIsToldHowItComesOut) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(followGhosts(*game, *finger, 3), "");
    ASSERT_EQ(finger->play("cover to detached"), "");
    finger->wait(30);
    const std::string told = game->guiCtrl->txtTutorHelp->text;
    for (int pulls = 0; pulls < 3; ++pulls) {
        ASSERT_TRUE(finger->grab(*rifle().recoilObj));
        finger->drag({-0.1f, 0, 0.2f});
        finger->letGo();
        finger->wait(30);
        EXPECT_EQ(game->guiCtrl->txtTutorHelp->text, told) << "not that it has to come off before itself";
    }
}

TEST_P(Ak, AMagazineThatIsDrawnAsideComesOutOrStays) {
    for (int turn = 0; turn < 24; ++turn) {
        SCOPED_TRACE(turn);
        start(GameStartMode::firing);
        BoxMagazine& magazine = *rifle().magObj;
        const Vec3 seat = magazine.object->position();
        ASSERT_TRUE(finger->grab(magazine));
        const float angle = glm::radians(15.0f * static_cast<float>(turn));
        finger->drag(Vec3(std::cos(angle), 0, std::sin(angle)) * 0.4f);
        finger->letGo();
        finger->wait(90);
        EXPECT_TRUE(!in(&magazine)() || same(magazine.object->position(), seat));
    }
}

TEST_P(Ak, AMagazineThatIsSlowlyDrawnDownAndBackComesOut) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*rifle().magObj));
    for (int i = 0; i < 45; ++i)
        finger->drag({-0.0075f, 0, -0.0083f});
    finger->letGo();
    finger->wait(60);
    EXPECT_EQ(rifle().magObj->AttachedPhase, DetailDetachable::loose) << whereParts();
}
