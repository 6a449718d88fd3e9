/*
 * Plays the rifle as a user's finger would and reads the state of its parts afterwards. A test
 * starts the game in a mode, plays clips written as text, and takes an empty answer from play() to
 * mean that they went through. The hints also supply the clips for loading. Jams are brought about
 * by setting the count of shots before the trigger is pulled.
 */
#include "core/game/gui_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/m4a1/game.h"

// An attempt gives its name, the mode, the clips that prepare it, the clip that is tried and the
// answer expected. Some answers are the texts of conditions in the game's describe methods:
// whoever rewords "the bolt must be turned home" there has to do so here too. The last attempt
// expects a penalty instead of a refusal.
WEAPON_TEST(m4a1, {
                      .weapon = "m4a1",
                      .slideStop = "boltCatch",
                      .capacity = 30,
                      .automatic = "selector to automatic",
                      .safe = "selector to safe",
                      .attempts =
                          {
                              {"opening the receiver with both pins in", GameStartMode::detaching, "",
                               "lower to open", "rearPin must not be 'closed'"},
                              {"opening the receiver with the carrier half back", GameStartMode::firing,
                               "rearPin to open", "chargingHandle to attached 50% held; lower to open",
                               "boltCarrier must be off"},
                              {"closing the receiver over a carrier that stands back", GameStartMode::firing,
                               "rearPin to open; lower to open; chargingHandle to attached 30%",
                               "lower to closed", "the bolt must be turned home"},
                              {"setting the selector on safe with the hammer down", GameStartMode::firing, "",
                               "selector to safe", "hammer must not be 'down'"},
                              {"the silencer over the flash hider", GameStartMode::firing, "",
                               "silencer to attached", "flashHider must be off"},
                              {"clearing the chamber before the magazine is out", GameStartMode::detaching,
                               "", "chargingHandle to attached 100%", Attempt::penalised},
                          },
                  });

namespace {

class M4a1 : public WeaponTest {
protected:
    m4a1GameController& rifle() { return static_cast<m4a1GameController&>(*game); }
    // Fire as if it were the shot of that number since the game began.
    int fireShot(int number) {
        // The shot itself is counted on top: for shot 301 the count is set to 300.
        rifle().BulletFiredObj->FireCount = number - 1;
        return pullTrigger(20);
    }
};

INSTANTIATE_TEST_SUITE_P(m4a1, M4a1, testing::Values(&m4a1Hints));

}  // namespace

TEST_P(M4a1, JamsSeldomAndIsClearedBothWays) {
    // wasJamed refers to the menu's own state, which outlives a game, so a jam in an earlier test
    // would let the check below pass by itself.
    m4a1GameController::wasJamed = false;
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_EQ(fireShot(250), 1);
    EXPECT_FALSE(rifle().slideObj->isJamed);

    fireShot(301);
    ASSERT_TRUE(rifle().slideObj->isJamed);
    EXPECT_TRUE(m4a1GameController::wasJamed);
    EXPECT_EQ(pullTrigger(20), 0) << "the hammer falls on an open bolt";
    ASSERT_EQ(finger->play("chargingHandle to attached 100%"), "");
    EXPECT_EQ(pullTrigger(20), 1);

    fireShot(301);
    ASSERT_TRUE(rifle().slideObj->isJamed);
    // One press may not be enough. The limit of ten ends the loop if the jam never clears, and the
    // pull after it then fails the test.
    for (int presses = 0; presses < 10 && rifle().slideObj->isJamed; ++presses)
        ASSERT_EQ(finger->play("forwardAssist to pressed"), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(M4a1, ACartridgeOnItsWayGoesBackIntoThePulledMagazine) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    fireShot(301);
    const CartridgeSet& cartridges = *rifle().magazineObj->MagazineBulletsObj;
    ASSERT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::magazin) << "a jam leaves it half way";
    // Of 30 loaded, one was chambered and fired and the next is stuck on its way: 30 - 2 = 28.
    // Pulling the magazine puts that one back, which makes 29.
    ASSERT_EQ(cartridges.ammo_size, 28);
    ASSERT_EQ(finger->play("magazine to detached"), "");
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::emmited);
    EXPECT_EQ(cartridges.ammo_size, 29);
}

TEST_P(M4a1, TheDustCoverStaysShutOverAnOpenBoltUntilThatRunsForward) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; selector to automatic"), "");
    // Held this long on automatic, the rifle empties its magazine and the carrier is caught open,
    // which the rest of the test needs.
    pullTrigger(400);
    ASSERT_TRUE(rifle().slideObj->isHeldOpen);
    ASSERT_EQ(finger->play("dustCover to closed"), "");
    finger->wait(30);
    EXPECT_EQ(rifle().dustCoverObj->state, DustCover::closed);
    ASSERT_EQ(finger->play("magazine to detached; boltCatch to lowered"), "");
    finger->wait(10);
    EXPECT_EQ(rifle().dustCoverObj->state, DustCover::open);
}

TEST_P(M4a1, AMagazineThatWasLookedAtGoesInAtItsWellAndLiesWhereItIsLaidBesideThat) {
    for (const bool isAtWell : {true, false}) {
        start(GameStartMode::firing);
        ASSERT_TRUE(finger->grab(*rifle().magazineObj));
        finger->drag({0, 0, -1.2f});
        finger->drag({-1, 0, 0});
        // The drags add up to 1.05 - 1.2 = -0.15 in height for the well and 0.9 - 1.2 = -0.3 for
        // the place beside it, while the sideways moves cancel out. So the magazine is let go just
        // below where it started, or twice as far down.
        finger->drag({1, 0, isAtWell ? 1.05f : 0.9f});
        ASSERT_TRUE(rifle().magazineObj->isOff());
        finger->letGo();
        finger->wait(90);
        EXPECT_EQ(rifle().magazineObj->isOff(), !isAtWell);
    }
}

TEST_P(M4a1, TheSilencerTakesThePlaceOfTheFlashHider) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; flashHider to detached; silencer to attached"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().BulletFiredObj->FlameEmmiterObj->flashType, FlameEmmiter::Silencer);
}

TEST_P(M4a1, TheCarrierTakesAHalfInsertedHandleHome) {
    start(GameStartMode::attaching);
    const auto clips = game->tutor_animation->attachingClips();
    ASSERT_EQ(finger->play(clips[0]), "");
    // This takes the place of clips[1], the step of carrier and handle: the handle is left half
    // way and only the carrier is pushed home. The loop below therefore goes on from clip 2.
    ASSERT_EQ(finger->play("chargingHandle to comingOut 50%; boltCarrier to attached 0%"), "");
    EXPECT_EQ(rifle().handlerObj->AttachedPhase, m4a1Handler::inside);
    for (size_t i = 2; i < clips.size(); ++i)
        ASSERT_EQ(finger->play(clips[i]), "");
    EXPECT_EQ(game->gameState, GameController::win);
}

// Else one that lies in the buffer tube would keep the receiver shut for good.
TEST_P(M4a1, WithoutItsSpringTheHandleTakesTheCarrierAlongBothWays) {
    const std::string opened = "rearPin to open; lower to open";
    // The spring is out of play in two ways: with the receiver open, and with it closed again
    // after the buffer was taken out.
    for (const std::string& unsprung : {opened, opened + "; buffer to detached; lower to closed"}) {
        SCOPED_TRACE(unsprung);
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play(unsprung + "; chargingHandle to attached 100%"), "");
        EXPECT_GT(rifle().slideObj->getOpenPercent(), 0.9f);
        ASSERT_EQ(finger->play("chargingHandle to attached 0%"), "");
        EXPECT_TRUE(rifle().slideObj->isOnFirePosition());
        EXPECT_EQ(finger->play(rifle().lowerObj->isClosed() ? "lower to open" : "lower to closed"), "");
    }
}

TEST_P(M4a1, AHandOnItsHandleDoesNotKeepItFromFiringOn) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; selector to automatic"), "");
    // The hand only rests on the handle. More than five rounds from one pull show that the carrier
    // still runs back and forth.
    ASSERT_TRUE(finger->restOn(*rifle().handlerObj));
    EXPECT_GT(pullTrigger(60), 5);
}

// Long as it is, whoever carries it by its spring brings that to the tube.
TEST_P(M4a1, TheBufferGoesInWhereAHandBringsItAndIsNeverSaidToComeBeforeItself) {
    start(GameStartMode::tutorial_attach);
    for (int step : {0, 1}) {
        ASSERT_EQ(finger->play(game->tutor_animation->clipsFor(false)[step]), "");
        finger->letGoOfAll();
        finger->wait(60);
    }
    m4a1Recoil& buffer = *rifle().recoilObj;
    const auto bring = [&](Vec3 place) {
        const Vec3 spring =
            glm::mix(buffer.object->position(), buffer.SpringEndObj->object->position(), 0.5f);
        ASSERT_TRUE(finger->grabAt(buffer, spring));
        finger->dragTo(place);
        finger->letGo();
        finger->wait(60);
    };
    const Vec3 mouth = buffer.AttachedBounds->position();
    const std::string asked = game->guiCtrl->txtTutorHelp->text;
    // Neither distance is near enough for the buffer to go in. Moving to and fro between them must
    // leave the tutorial's text as it was.
    for (const float aside : {0.8f, 0.75f, 0.8f, 0.75f}) {
        bring(mouth - Vec3(aside, 0, 0));
        ASSERT_TRUE(off(&buffer)());
        EXPECT_EQ(game->guiCtrl->txtTutorHelp->text, asked);
    }
    bring(mouth);
    EXPECT_TRUE(in(&buffer)());
}
