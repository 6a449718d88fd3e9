/*
 * Plays the SVD with a scripted hand, from its safety and gas system to whole lessons. The hints
 * list moves that must be refused, with the words expected, and the tests then look at single
 * rules: how far the carrier opens, what a hand can disturb during a shot, and how the tutorial
 * counts steps. Several tests depend on the order of the steps in the rifle's own description, so
 * moving a step there shifts the clip numbers used here.
 */
#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/svd/game.h"

WEAPON_TEST(svd,
            {
                .weapon = "svd",
                .reload = "magazine to attached; boltCarrier to attached 100%",
                .capacity = 10,
                .safe = "safety to safe",
                .attempts =
                    {
                        {"the cover under the telescope", GameStartMode::detaching, "coverLock to open",
                         "cover to detached", "telescope must be off"},
                        {"the safety out under the cover", GameStartMode::detaching, "", "safety to detached",
                         "cover must be off"},
                        {"the safety on behind an open carrier", GameStartMode::firing, "safety to single",
                         "boltCarrier to attached 100% held; safety to safe", "the carrier is drawn back"},
                        {"the piston with its rod in line", GameStartMode::attaching,
                         "rodSpring to attached; gasRod to attached", "gasPiston to attached",
                         "it is closed in"},
                        {"a handguard under the closed ring", GameStartMode::detaching, "",
                         "rightHandguard to detached", "guardRing must not be in"},
                        {"the telescope off a loaded rifle", GameStartMode::detaching, "",
                         "telescope to detached", Attempt::penalised},
                    },
                .undone = {{.steps = 5, .moves = "safety to detached", .told = "First fit: Safety lever"}},
            });

namespace {

// As game is cast without a check, these tests hold only for hints that build a svdGameCtrl.
class Svd : public WeaponTest {
protected:
    svdGameCtrl& rifle() { return static_cast<svdGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(svd, Svd, testing::Values(&svdHints));

}  // namespace

TEST_P(Svd, TheSafetyStopsTheCarrierEarly) {
    start(GameStartMode::firing);
    const LiftedSlide& carrier = *rifle().boltCarrierObj;
    // Pulls the carrier as far as it will go and returns how far that was. The value is read while
    // the hand still holds it, because the spring in the cover closes it afterwards; the wait lets
    // it get home before the next pull.
    const auto opensTo = [&] {
        std::string mistake;
        const TutorClip clip = TutorClip::parse(*scene, "back: boltCarrier to attached 100% held", mistake);
        EXPECT_EQ(finger->bring(clip.moves.front()), mistake);
        const float open = carrier.getOpenPercent();
        finger->letGoOfAll();
        finger->wait(20);
        return open;
    };
    // The game begins on safe with the hammer down, so the nearer rule, hammerStop, is the one met
    // here.
    EXPECT_FLOAT_EQ(opensTo(), carrier.hammerStop) << "the hammer is down";
    ASSERT_EQ(finger->play("safety to single"), "");
    // This full stroke also cocks the hammer, which is why the next pull on safe ends at safeStop
    // instead of hammerStop.
    EXPECT_NEAR(opensTo(), 1, 1e-4f);
    ASSERT_EQ(finger->play("safety to safe"), "");
    EXPECT_FLOAT_EQ(opensTo(), carrier.safeStop);
}

TEST_P(Svd, NoHandKeepsTheCarrierFromAShot) {
    // The two delays place the hand at different moments of the same shot, and each round starts a
    // new game so that nothing carries over.
    for (const int steps : {0, 4}) {  // until the gas has come to the piston, and until that strikes
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play(hints().load), "");
        for (int i = 0; i < 2; ++i)
            game->ToggleTimeScale();
        holdTrigger();
        while (shots() == 0)
            finger->wait();
        // The trigger is let go before the carrier is taken, so that the hand is free and no
        // second shot follows.
        finger->letGo();
        finger->wait(steps);
        finger->grab(*rifle().boltCarrierObj);
        finger->drag({-0.3f, 0, 0});
        finger->letGoOfAll();
        game->ToggleTimeScale();
        finger->wait(60);
        // One more shot proves that the carrier made its full way and loaded a round in spite of
        // the hand.
        EXPECT_EQ(pullTrigger(20), 1) << "taken hold of after " << steps << " steps";
    }
}

TEST_P(Svd, AShotThrowsOutThePistonBehindALoweredRod) {
    start(GameStartMode::firing);
    // The order matters: the lever frees the ring, the ring frees the halves, and the rod can be
    // lowered only when both halves are off.
    ASSERT_EQ(finger->play(hints().load + "; guardLever to open; guardRing to on; leftHandguard to detached; "
                                          "rightHandguard to detached; gasRod to lowered"),
              "");
    EXPECT_EQ(pullTrigger(20), 1);
    finger->wait(60);
    // With the rod out of line nothing holds the piston in, and nothing drives the carrier, so the
    // fired case is not thrown out.
    EXPECT_TRUE(off(rifle().pistonObj)()) << whereParts();
    EXPECT_TRUE(rifle().BulletEmmiterObj->isFired) << "the case stays in the chamber";
    expectAllInReach();
}

TEST_P(Svd, IsPutTogetherWithTheLeverOnFireOrOnSafe) {
    start(GameStartMode::attaching);
    const auto clips = game->tutor_animation->attachingClips();
    for (size_t i = 0; i < clips.size(); ++i) {
        // The fourth attaching step puts the bolt in its carrier. The third one ends with the
        // lever on safe, so this is the first moment at which it can be turned without undoing a
        // step.
        if (i == 3) {
            ASSERT_EQ(finger->play("safety to single"), "");
        }
        ASSERT_EQ(finger->play(clips[i]), "") << whereParts();
        // Checked after each clip, so that a failure names the clip that cost the penalty.
        ASSERT_EQ(game->penalty, 0) << "after " << clips[i].name;
    }
    EXPECT_EQ(game->gameState, GameController::win);
}

TEST_P(Svd, AMagazineThatIsLetGoHalfWayFallsOut) {
    start(GameStartMode::detaching);
    std::string mistake;
    const TutorClip clip = TutorClip::parse(*scene, "half: magazine to unlatched held", mistake);
    ASSERT_EQ(finger->bring(clip.moves.front()), mistake);
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(off(rifle().magazineObj)()) << whereParts();
    // Falling out counts as taking it out: the first step is done, and without a penalty.
    EXPECT_EQ(game->progress_step, 1);
    EXPECT_EQ(game->penalty, 0);
}

// On its way home it pauses on its hook.
TEST_P(Svd, AMagazineThatIsHungInTooEarlyEndsTheLesson) {
    start(GameStartMode::tutorial_attach);
    // The magazine belongs to the last attaching step, so hanging it in first is out of turn. The
    // answer of the move is not checked, only how the lesson ends.
    finger->play("magazine to hanging 0%");
    finger->wait(60);
    EXPECT_EQ(game->gameState, GameController::game_over);
}

TEST_P(Svd, ALooseTriggerGroupIsCarriedByItsMagazineCatch) {
    for (const GameStartMode mode : {GameStartMode::attaching, GameStartMode::firing}) {
        start(mode);
        if (mode == GameStartMode::firing) {
            // In the firing game the rifle is whole, so the group has to be freed first, each move
            // opening the way for a later one: telescope before cover, cover before safety, and
            // safety and magazine before the group.
            ASSERT_EQ(finger->play("magazine to detached; telescope to detached; coverLock to open; cover to "
                                   "detached; safety to detached; triggerGroup to detached"),
                      "");
        }
        DetailController& group = *rifle().usmObj;
        const Vec3 before = group.object->position();
        // The hand goes to the place of the magazine catch, yet it is the group that must be held,
        // as the catch of a loose group passes the hand on.
        ASSERT_TRUE(finger->grabAt(group, rifle().magazineObj->magLockObj->object->position()));
        finger->drag({0, 0, -0.2f});
        EXPECT_TRUE(group.touchedDown);
        // Half of the 0.2 drag is enough, which leaves room for the group to lag behind the hand.
        EXPECT_LT(group.object->position().z, before.z - 0.1f);
        finger->letGoOfAll();
    }
}

TEST_P(Svd, ACarrierThatClearsTheChamberOnItsWayOutNeedNotGoBackForThat) {
    start(GameStartMode::tutorial_detach);
    const auto clips = game->tutor_animation->detachingClips();
    // The first five clips end with the cover off, so the carrier is the next part to come out.
    for (size_t i = 0; i < 5; ++i)
        ASSERT_EQ(finger->play(clips[i]), "") << clips[i].name;
    // Working the carrier with the magazine back in loads the chamber again, which undoes the
    // second step before the carrier is drawn.
    ASSERT_EQ(finger->play("magazine to attached; boltCarrier to attached 99%; boltCarrier to attached 0%; "
                           "magazine to detached"),
              "");
    finger->wait(90);
    ASSERT_TRUE(game->tutor_animation->wants(*rifle().boltCarrierObj));
    ASSERT_TRUE(finger->grab(*rifle().boltCarrierObj));
    // Back and up in one drag, so the carrier clears the chamber and leaves the rifle without
    // being put down in between.
    finger->drag({-0.5f, 0, 0.25f});
    finger->letGoOfAll();
    finger->wait(90);
    ASSERT_TRUE(rifle().boltCarrierObj->isOff());
    // Wanting the bolt means that the lesson went on, and did not return to the step that clears
    // the chamber.
    EXPECT_TRUE(game->tutor_animation->wants(*rifle().boltObj));
}
