/*
 * Plays the pistol with a simulated finger and checks what its parts do. The table gives the
 * shared weapon test its moves and the answers it expects, and the Pb tests cover what is peculiar
 * to this pistol. Most of them start a game mode, play moves written as text, wait for springs to
 * settle and then read the phases of the parts. An empty string from play() or bring() means that
 * the moves went through, so a refused move is tested by expecting a text.
 */
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/hand.h"
#include "engine/scene/camera.h"
#include "engine/scene/sight.h"
#include "testing/weapon_test.h"
#include "weapons/pb/cartridge.h"
#include "weapons/pb/game.h"

// An attempt gives its name, the game mode, the moves that lead up to it, the move that is tried
// and the answer to it. The undone case takes the front ring off too and expects to be told to fit
// that first.
WEAPON_TEST(pb, {
                    .weapon = "pb",
                    .slideStop = "slideStop",
                    .capacity = 8,
                    .safe = "safety to on",
                    .attempts =
                        {
                            {"the slide lever with the safety on", GameStartMode::firing,
                             "gripButton to pressed; grip to detached; safety to on",
                             "slideLever to detached", "safety must be 'off'"},
                            {"the gas tube with the guard closed", GameStartMode::firing,
                             "silencer to detached", "gasTube to detached", "guard must not be in"},
                            {"the grip without its button", GameStartMode::firing, "", "grip to detached",
                             "grip must not be in"},
                            {"the back ring over the front one", GameStartMode::attaching,
                             "frontRing to attached", "backRing to attached", "frontRing must be off"},
                            {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                             "slide to attached 100%", Attempt::penalised},
                        },
                    .undone = {{.steps = 3,
                                .moves = "guard to opened; gasTube to detached; frontRing to detached",
                                .told = "First fit: Front ring"}},
                });

namespace {

// The cast in pistol() is unchecked, and holds because the suite is instantiated with pbHints
// alone.
class Pb : public WeaponTest {
protected:
    PBGameCtrl& pistol() { return static_cast<PBGameCtrl&>(*game); }
    // The emitter keeps the type of its last shot, so this is read after the trigger has been
    // pulled.
    FlameEmmiter::FlashType flash() { return pistol().BulletFiredObj->FlameEmmiterObj->flashType; }
};

INSTANTIATE_TEST_SUITE_P(pb, Pb, testing::Values(&pbHints));

}  // namespace

TEST_P(Pb, AShotBlowsOffOnlyAnUnlockedSilencer) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(flash(), FlameEmmiter::Silencer);
    EXPECT_EQ(pistol().silencerObj->AttachedPhase, TurnedPart::locked);

    // On its rail the silencer is no longer locked but not yet off, the one phase in which
    // DetachByFire() acts. The gas tube is still locked, so the flash turns from Silencer to
    // Muzzle.
    ASSERT_EQ(finger->play("silencer to onRail 25%"), "");
    ASSERT_EQ(pistol().silencerObj->AttachedPhase, TurnedPart::onRail);
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(flash(), FlameEmmiter::Muzzle);
    EXPECT_EQ(pistol().silencerObj->AttachedPhase, DetailDetachable::loose);
    // It must have come to rest by now, since a flying silencer is barred from touch.
    EXPECT_FALSE(pistol().silencerObj->isFlying());
}

TEST_P(Pb, TheLightOfAShotStandsAheadOfTheMuzzleOnBothSides) {
    start(GameStartMode::firing);
    const Object& muzzle = *scene->find("muzzle");
    const auto* light = scene->find("fireLight")->get<ParticleSystem>();
    // The flip at the end of the first pass sets up the second, so the same two bounds are checked
    // on either side of the weapon.
    for (const char* side : {"as it lies at first", "turned over"}) {
        finger->wait(5);
        const Vec3 away = light->lightPlace() - muzzle.position();
        // The product with the forward direction counts only what lies ahead along the barrel,
        // whichever way the weapon is turned.
        EXPECT_GT(glm::dot(away, muzzle.forward()), 0.1f) << side;
        EXPECT_GT(away.y, 0.2f) << side;
        game->FlipRootDetail();
    }
}

TEST_P(Pb, ASlideStopAheadOfTheMagazineIsAMistake) {
    start(GameStartMode::firing);
    std::string mistake;
    // The text is gathered in one string over both calls, so the first has to leave it empty for
    // the second to prove anything.
    const auto findMistake = [&] {
        pistol().slideStopObj->check([&](const std::string& what) { mistake += what; });
        return mistake;
    };
    EXPECT_EQ(findMistake(), "");
    // Putting the stop point where the slide's bounds begin provokes the mistake. Only that
    // something is reported matters, not its wording.
    pistol().slideObj->OnSlideStopPoint->setPosition(pistol().slideObj->AttachedBounds->position());
    EXPECT_NE(findMistake(), "");
}

TEST_P(Pb, TheSafetyLetsTheHammerDownAndLocksTheRest) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; safety to on"), "");
    finger->wait(10);
    EXPECT_TRUE(pistol().hammerObj->isDown());
    EXPECT_EQ(pullTrigger(20), 0);
    // The chamber was loaded, so this shows that letting the hammer down by the safety fires
    // nothing.
    EXPECT_EQ(pistol().BulletFiredObj->FireCount, 0);

    // The safety does not bar the slide from touch, so the grab succeeds; what holds the slide
    // against the drag is its rear stop.
    ASSERT_TRUE(finger->grab(*pistol().slideObj));
    finger->drag({1, 0, 0});
    EXPECT_TRUE(pistol().slideObj->isOnFirePosition());
}

TEST_P(Pb, TheTriggerCocksTheHammerAndLetsItGo) {
    start(GameStartMode::firing);
    // Switching the safety on and off again leaves the round in the chamber and the hammer down,
    // where a double action pull begins.
    ASSERT_EQ(finger->play(hints().load + "; safety to on; safety to off"), "");
    ASSERT_TRUE(pistol().hammerObj->isDown());

    ASSERT_TRUE(finger->grab(*pistol().triggerObj));
    // The steps are bounded, so a trigger that never cocks the hammer fails the test at the next
    // line and does not hang it.
    for (int steps = 0; steps < 50 && pistol().hammerObj->isDown(); ++steps)
        finger->drag({0.012f, 0, 0});
    EXPECT_FALSE(pistol().hammerObj->isDown());
    EXPECT_FALSE(pistol().triggerObj->isReleasing());
    finger->wait(kLongestClick);  // a shorter touch is a click, and that a whole pull
    finger->letGo();
    finger->wait(30);
    EXPECT_TRUE(pistol().hammerObj->isDown());
    EXPECT_EQ(pistol().BulletFiredObj->FireCount, 0) << "it was let down gently";

    // A whole pull from the same state does fire, which shows that the round was still there after
    // the gentle release.
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_FALSE(pistol().hammerObj->isDown()) << "the slide has cocked it";
}

TEST_P(Pb, AShotTipsUpASlideThatNothingHolds) {
    start(GameStartMode::firing);
    // These moves meet every condition of canTip: the guard open, the lever off and the barrel
    // bare. With grip and lever gone the slide is not sprung either.
    ASSERT_EQ(finger->play(hints().load + "; silencer to detached; guard to opened; gasTube to detached; "
                                          "frontRing to detached; mesh to detached; backRing to detached; "
                                          "gripButton to pressed; grip to detached; slideLever to detached; "
                                          "slide to attached 0%"),
              "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(pistol().slideObj->AttachedPhase, TippingSlide::tipping);
    EXPECT_FALSE(pistol().slideObj->isFireback);
    const TriggerGuard& guard = *pistol().triggerGuardObj;
    // The move is accepted although the guard cannot shut: the tipped slide stops it at
    // onSlideAngle.
    ASSERT_EQ(finger->play("guard to closed"), "");
    finger->wait(30);
    EXPECT_NEAR(guard.object->localEuler().y, guard.onSlideAngle.y, 0.5f) << "it rests on the slide";
    // The guard has to open first to make room, then the slide goes home, and only then can the
    // guard close.
    ASSERT_EQ(finger->play("guard to opened; slide to attached 0%; guard to closed"), "");
}

TEST_P(Pb, TheTubeThatAStepShowsTheBafflesThroughIsTakenItself) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to detached; slide to attached 100%; silencer to detached; "
                           "gripButton to pressed; grip to detached; slideLever to detached; "
                           "guard to opened; gasTube to detached; frontRing to detached; mesh to detached; "
                           "backRing to detached; slide to detached; guard to closed; recoil to detached; "
                           "silencerButton to pressed"),
              "");
    // With its button pressed the tube is neither in nor off, and in that state the silencer's
    // parts behind it are barred. The point is the tube's own middle on the screen.
    const DetailController& tube = *pistol().silencerCoverObj;
    const Vec2 point(scene->findOne<Camera>()->toScreen(tube.object->position()));
    EXPECT_EQ(game->mtCtrl->takenAt(point).part, &tube);
}

TEST_P(Pb, TheHalfDrawnLeverKeepsTheGripOffAndGoesBack) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("gripButton to pressed; grip to detached"), "");
    std::string mistake;
    // The move is brought and not played, and marked as held, because a lever that is let go would
    // slide back before anything could be checked.
    const auto hold = [&] {
        const TutorClip clip = TutorClip::parse(*scene, "half: slideLever to halfOut 20% held", mistake);
        return finger->bring(clip.moves.front());
    };
    ASSERT_EQ(hold(), "");
    finger->wait(20);
    const TippingSlide& slide = *pistol().slideObj;
    // The half drawn lever drives the slide to slideMark, and the wait before this gives it time
    // to get there.
    EXPECT_NEAR(slide.getOpenPercent(), pistol().slidePusherObj->slideMark, 0.01f);
    EXPECT_NE(finger->play("grip to attached"), "");
    // Without a finger the lever springs to the start of its leg, which takes it back to seated
    // and frees the grip to go on.
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(pistol().slidePusherObj->AttachedPhase, pbSlidePusher::seated);
    ASSERT_EQ(finger->play("grip to attached"), "");
    EXPECT_TRUE(slide.isOnFirePosition());
}

TEST_P(Pb, ATapOnTheButtonOfTheSilencersTubeLeavesThatShut) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("recoil to attached; silencerCover to attached"), "");
    ASSERT_TRUE(finger->grab(*pistol().silencerCoverBtnObj));
    // The finger rests on the button without drawing it anywhere, and that alone must not release
    // the latch.
    finger->wait(10);
    finger->letGo();
    EXPECT_TRUE(pistol().silencerCoverObj->isLatched());
}

TEST_P(Pb, EachPartBeforeTheBarrelDampensTheShot) {
    start(GameStartMode::firing);
    // Each case goes on from where the one before it ended, so their order matters. At 25% off the
    // mesh gives 0.3 + 0.7 * 0.5 = 0.65.
    const struct {
        const char* moves;
        float loudness;
    } cases[] = {
        {"silencer to detached; guard to opened", 1},  // the tube has a sound of its own
        {"gasTube to detached", 0.3f},
        {"frontRing to detached; mesh to attached 25% held", 0.65f},
        {"mesh to detached", 1},
    };
    for (const auto& [moves, loudness] : cases) {
        std::string mistake;
        // The moves are brought one at a time so that a held part stays held until the volume has
        // been read.
        for (const ClipMove& move : TutorClip::parse(*scene, std::string("off: ") + moves, mistake).moves)
            ASSERT_EQ(finger->bring(move), "");
        EXPECT_NEAR(scene->findOne<pbBulletEmmiter>()->getLoudPercent(), loudness, 0.02f) << moves;
        // The mesh is let go only after the reading, and the finger is then free for the next
        // case.
        finger->letGoOfAll();
    }
}

TEST_P(Pb, ItsCatchesAreHeard) {
    start(GameStartMode::firing);
    const DoubleActionTrigger& trigger = *pistol().triggerObj;
    const DoubleActionHammer& hammer = *pistol().hammerObj;
    // A sound is known to a part once it has played it.
    const auto isHeard = [](const DetailController& part, const Clip* clip) {
        return part.soundCtrl->isAllowedToPlay(clip);
    };
    ASSERT_EQ(finger->play(hints().load), "");
    EXPECT_FALSE(isHeard(trigger, trigger.soundConnect));
    // The hammer is cocked already, so this pull gives the trigger's first sound but not the one
    // of double action.
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_TRUE(isHeard(trigger, trigger.soundConnect));
    EXPECT_FALSE(isHeard(trigger, trigger.soundOnDoubleAction)) << "the hammer is cocked";
    EXPECT_FALSE(isHeard(hammer, hammer.soundDecock));
    // The safety alone lets the hammer down, and that is heard from both the trigger and the
    // hammer.
    ASSERT_EQ(finger->play("safety to on"), "");
    EXPECT_TRUE(isHeard(trigger, trigger.soundOnDoubleAction));
    EXPECT_TRUE(isHeard(hammer, hammer.soundDecock));
    const pbSilencer& silencer = *pistol().silencerObj;
    // Taking hold is enough for the first sound; no drag is needed.
    ASSERT_TRUE(finger->grab(*pistol().silencerObj));
    EXPECT_TRUE(isHeard(silencer, silencer.soundOut1));
}
