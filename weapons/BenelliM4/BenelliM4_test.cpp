/*
 * Plays written moves on the shotgun with a simulated finger and checks where its parts and shells
 * end up. The table comes first and gives the general weapon test its moves, its capacity and the
 * attempts that must be refused or penalised. The tests after it, apart from the one that fires
 * slowly, start a game mode, play moves, let steps pass and then read the state of tube, lifter,
 * chamber and carrier. The finger's play returns an empty text when all the moves went, so a
 * comparison with "" checks a whole row of them.
 */
#include <sstream>

#include "core/game/tutorial_animation_controller.h"
#include "weapons/BenelliM4/game.h"
#include "weapons/common/tube_test.h"

// An attempt has a name, a start mode, the moves that prepare it, the moves that are tried and the
// expected outcome. That is either the text of the condition that refuses the move, or penalised
// for a move that goes but comes too early in the order of steps. "The barrel under its cap" needs
// no preparation and must fail with "cap must be off", which stems from the condition on the
// barrel's way in describeOrder. A changed condition there needs its text changed here.
WEAPON_TEST(BenelliM4,
            {
                .weapon = "BenelliM4",
                .refill = nullptr,
                .reload = "shellRelease to lowered; tubePort loaded 7 times; boltCarrier to attached 100%",
                .capacity = 7,  // one has left its chamber before
                .safe = "safety to on",
                .opens = "shellRelease to lowered",
                .attempts =
                    {
                        {"the barrel before the shells are out", GameStartMode::detaching, "",
                         "cap to detached; barrel to detached; rightHandguard to detached; "
                         "leftHandguard to detached",
                         Attempt::penalised},
                        {"the trigger group before the barrel", GameStartMode::detaching, "",
                         "housingPin to open; triggerHousing to detached", Attempt::penalised},
                        {"the trigger group before the gas pistons", GameStartMode::attaching, "",
                         "triggerHousing to attached; housingPin to closed", Attempt::penalised},
                        {"the carrier out past its handle", GameStartMode::firing,
                         "cap to detached; barrel to detached", "boltCarrier to detached",
                         "chargingHandle must be off"},
                        {"the cap onto the bare tube", GameStartMode::firing,
                         "cap to detached; barrel to detached", "cap to attached", "barrel must be in"},
                        {"the barrel under its cap", GameStartMode::firing, "", "barrel to detached",
                         "cap must be off"},
                        {"a gas piston behind its plug", GameStartMode::attaching,
                         "rightGasPiston to attached; rightGasPlug to attached", "rightGasPiston to detached",
                         "rightGasPlug must be off"},
                        {"the trigger group with its pin in", GameStartMode::firing, "",
                         "triggerHousing to detached", "housingPin must not be 'closed'"},
                        {"a carrier without its cam pin", GameStartMode::attaching, "bolt to attached",
                         "boltCarrier to attached", "camPin must be in"},
                        {"a bare carrier", GameStartMode::attaching, "", "boltCarrier to attached",
                         "camPin must be in"},
                    },
                .undone = {{1, "liftedShell loaded 1 times"}},
            });

namespace {

class BenelliM4 : public TubeTest {
protected:
    // The cast relies on the game being this weapon's, which is why the suite gets no other hints
    // than BenelliM4Hints.
    BenelliM4GameCtrl& gun() { return static_cast<BenelliM4GameCtrl&>(*game); }
};

// This runs the tests that all tube guns share on this gun. The next line runs the ones below.
INSTANTIATE_TEST_SUITE_P(BenelliM4, TubeTest, testing::Values(&BenelliM4Hints));
INSTANTIATE_TEST_SUITE_P(BenelliM4, BenelliM4, testing::Values(&BenelliM4Hints));

}  // namespace

TEST_P(BenelliM4, OneGasPistonIsEnough) {
    start(GameStartMode::firing);
    // Only the right plug comes out, so the left piston can still work. The handguards stay off,
    // which keeps the left plug within reach once the barrel is back on.
    ASSERT_EQ(finger->play("cap to detached; barrel to detached; rightHandguard to detached; "
                           "leftHandguard to detached; rightGasPlug to detached; barrel to attached; "
                           "cap to attached; boltCarrier to attached 100%"),
              "");
    // The shot has driven the carrier, so a fresh shell has taken the place of the fired one.
    EXPECT_EQ(pullTrigger(30), 1);
    EXPECT_EQ(cartridge().state, BulletEmmiter::zatvor);
    EXPECT_FALSE(cartridge().isFired) << "the next one is in the chamber";
    // Now both plugs are out. The gun still fires once, but nothing moves the carrier and the
    // fired shell stays in the chamber.
    ASSERT_EQ(finger->play("leftGasPlug to detached"), "");
    EXPECT_EQ(pullTrigger(30), 1);
    EXPECT_TRUE(gun().slideObj->isOnFirePosition());
    EXPECT_TRUE(cartridge().isFired) << "without gas it stays closed";
}

TEST_P(BenelliM4, ItsStockHasToBeTurnedAndLocksAtTheNextOfThreePlaces) {
    // The stock is barred in the other games.
    start(GameStartMode::firing);
    BenelliM4stock& stock = *gun().stockObj;
    const Vec3 way = BenelliM4stock::alongPath(stock.moveBoundsObj);
    // Degrees between the stock's present rotation and the one it locks in.
    const auto turned = [&] {
        return angleBetween(stock.object->localRotation(), fromEuler(stock.fromAngle));
    };
    // The places are 0, 0.6 and 1, and placeNear divides them at 0.4 and 0.8. The four values lie
    // just beside these limits: 0.79 and 0.42 lock at 0.6, 0.38 at 0 and 0.82 at 1.
    for (const auto& [led, locksAt] : {std::pair(0.79f, 0.6f), {0.42f, 0.6f}, {0.38f, 0.0f}, {0.82f, 1.0f}}) {
        ASSERT_TRUE(finger->grab(stock));
        const float before = stock.getInCurrentBoundsPercentPosition();
        // Holding it still is enough to draw the lock and turn the stock by 12 degrees, but must
        // not shift it along its way.
        finger->wait(20);
        EXPECT_FLOAT_EQ(stock.lockObj->travelled(), 1);
        EXPECT_NEAR(turned(), 12, 0.1f);
        EXPECT_FLOAT_EQ(stock.getInCurrentBoundsPercentPosition(), before);
        // Each round begins where the last one locked, so only the difference is dragged: from 0.6
        // to 0.42 is -0.18 of the way.
        finger->drag(way * (led - before));
        EXPECT_NEAR(stock.getInCurrentBoundsPercentPosition(), led, 0.01f);
        finger->letGo();
        // Time to slide into its place, turn back and lock.
        finger->wait(60);
        EXPECT_NEAR(stock.getInCurrentBoundsPercentPosition(), locksAt, 0.001f) << led;
        EXPECT_LT(turned(), 0.1f);
        EXPECT_FLOAT_EQ(stock.lockObj->travelled(), 0);
    }
}

TEST_P(BenelliM4, APlugWithoutItsPistonCanBeTakenOutAgain) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("leftGasPiston to attached; leftGasPlug to attached; rightGasPlug to attached"),
              "");
    // Closing the right side without its piston costs nothing, as that can still be put right.
    EXPECT_EQ(game->penalty, 0);
    ASSERT_EQ(finger->play("rightGasPlug to detached; rightGasPiston to attached; rightGasPlug to attached"),
              "");
    // The first step asks for both pistons and both plugs, so it is done only now.
    EXPECT_EQ(game->progress_step, 1);
}

TEST_P(BenelliM4, AGasPlugLetGoOnItsWayScrewsItselfBackIn) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cap to detached; barrel to detached; rightHandguard to detached; "
                           "leftHandguard to detached; leftGasPlug to comingOut"),
              "");
    // Let go halfway, it has to run back to the start of its way by itself, neither staying there
    // nor coming off.
    finger->wait(90);
    EXPECT_EQ(gun().gasValueLObj->AttachedPhase, GasPlug::open);
    EXPECT_LT(gun().gasValueLObj->way().progress(), 0.01f);
}

TEST_P(BenelliM4, ALiveShellFallsOutBehindTheBarrel) {
    start(GameStartMode::firing);
    // Counted before and after, to show that the shell has only moved and was neither lost nor
    // doubled.
    const int all = countShells();
    // Unlatching is enough, since the shell falls at that change of the barrel's state and not
    // when the barrel comes off.
    ASSERT_EQ(finger->play("cap to detached; barrel to unlatched"), "");
    EXPECT_EQ(cartridge().state, BulletEmmiter::emmited);
    EXPECT_EQ(countShells(), all);
}

TEST_P(BenelliM4, TheReleaseDropsAShellFromTheWindowAndClosesTheCarrier) {
    start(GameStartMode::firing);
    // With an empty tube, one pull throws out the chambered shell and brings no other, so the
    // release rises and holds the carrier open.
    gun().magBullets->Reload(0);
    ASSERT_EQ(finger->play("boltCarrier to attached 100%"), "");
    ASSERT_TRUE(gun().shellReleaseObj->isRaised());
    ASSERT_TRUE(gun().slideObj->isHeldOpen);
    const int all = countShells();
    ASSERT_EQ(finger->bring({lying(false), LooseCartridge::loaded + 1}), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(lifter().state, ShellLifter::arriving) << "it lies in the window";
    EXPECT_EQ(countShells(), all);
    // While a shell is arriving the release stays up, so another pull at the carrier must not let
    // it close.
    ASSERT_EQ(finger->play("boltCarrier to attached 100%"), "");
    EXPECT_TRUE(gun().shellReleaseObj->isRaised()) << "its handle doesn't close it";
    ASSERT_TRUE(finger->grab(*gun().shellReleaseObj));
    // Two steps make a short press. The shell drops only while the release is held, and even this
    // has to suffice.
    finger->wait(2);
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(cartridge().state, BulletEmmiter::zatvor) << "a short press is enough";
    EXPECT_EQ(countShells(), all);
    EXPECT_EQ(pullTrigger(30), 1);
}

// No step asks for that then.
TEST_P(BenelliM4, ATapOnTheReleaseClosesTheEmptyCarrierInATutorial) {
    start(GameStartMode::tutorial_detach);
    // The first clip empties the gun and leaves its carrier held open.
    ASSERT_EQ(finger->play(game->tutor_animation->detachingClips().front()), "");
    finger->letGoOfAll();
    ASSERT_TRUE(gun().slideObj->isHeldOpen);
    ASSERT_TRUE(finger->grab(*gun().shellReleaseObj));
    finger->wait(2);
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(gun().slideObj->isOnFirePosition());
    // The unasked tap must neither end the tutorial nor fail it.
    EXPECT_EQ(game->gameState, GameController::playing);
}

TEST_P(BenelliM4, ACarrierThatIsNearlyDrawnBackFeedsTheNextShell) {
    // Both pulls end short of the full way but beyond 0.85, where the window is open.
    for (const char* pull : {"boltCarrier to attached 89%", "boltCarrier to attached 94%"}) {
        SCOPED_TRACE(pull);
        start(GameStartMode::firing);
        const int inTube = tube().ammo_size;
        ASSERT_EQ(finger->play(pull), "");
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_EQ(cartridge().state, BulletEmmiter::zatvor);
        // The shell from the tube has replaced the one that the pull threw out.
        EXPECT_EQ(tube().ammo_size, inTube - 1);
        EXPECT_TRUE(gun().slideObj->isOnFirePosition());
        EXPECT_EQ(pullTrigger(30), 1);

        start(GameStartMode::tutorial_detach);
        // One pull for each shell, so the step must still be open before every pull and done after
        // the last.
        for (int shells = rounds(); shells > 0; --shells) {
            ASSERT_EQ(game->progress_step, 0);
            ASSERT_EQ(finger->play(pull), "");
            finger->wait(60);
        }
        EXPECT_EQ(game->progress_step, 1) << "that has emptied it";
        // The cap is the next part only if the carrier stayed open. After a pull that let it
        // close, the tutorial first asks for the carrier again.
        EXPECT_EQ(game->tutor_animation->wants(*gun().capObj), gun().slideObj->isHeldOpen)
            << "only a closed one is still to be drawn open";
    }
}

TEST_P(BenelliM4, WhoHasLoadedItAgainIsToldWhatEmptiesIt) {
    // Each row of moves comes with a function that picks the part to be shown, because there is no
    // gun to point into before start.
    const std::pair<const char*, const DetailController* (*)(BenelliM4GameCtrl&)> cases[] = {
        {"liftedShell loaded 1 times; boltCarrier to attached 100%",
         [](BenelliM4GameCtrl& its) -> const DetailController* { return its.shellReleaseObj; }},
        {"shellRelease to lowered; tubePort loaded 2 times; boltCarrier to attached 100%; "
         "boltCarrier to attached 50%; boltCarrier to attached 50%",
         [](BenelliM4GameCtrl& its) -> const DetailController* { return its.slideObj; }},
    };
    for (const auto& [moves, wanted] : cases) {
        SCOPED_TRACE(moves);
        start(GameStartMode::tutorial_detach);
        // Two full pulls empty the gun and finish the first step, which the moves then undo by
        // loading it again.
        ASSERT_EQ(finger->play("boltCarrier to attached 100%; boltCarrier to attached 100%"), "");
        ASSERT_EQ(game->progress_step, 1);
        std::istringstream all(moves);
        // The moves are split at the semicolons and played singly, so that 60 steps pass after
        // each and the parts come to rest.
        for (std::string move; std::getline(all, move, ';'); finger->wait(60))
            ASSERT_EQ(finger->play(move), "");
        ASSERT_FALSE(game->tutor_animation->shown().empty());
        EXPECT_EQ(game->tutor_animation->shown().front()->part, wanted(gun()));
    }
}

TEST_P(BenelliM4, TheLeverLetsTheNextShellOutOfAClosedGun) {
    start(GameStartMode::firing);
    const int inTube = tube().ammo_size;
    // The lever must be held at its end while the steps pass, since the tube gives a shell only to
    // a lever that is touched.
    ASSERT_EQ(finger->turn(*gun().shellReleaseLeverObj, 0), "");
    finger->wait(30);
    finger->letGoOfAll();
    // The shell waits on the lifter, as the closed carrier can't take it on.
    EXPECT_EQ(lifter().state, ShellLifter::resting);
    EXPECT_EQ(tube().ammo_size, inTube - 1);
}

TEST_P(BenelliM4, AShellOnTheLifterFallsOutWithTheTriggerGroup) {
    start(GameStartMode::firing);
    const int all = countShells();
    ASSERT_EQ(finger->turn(*gun().shellReleaseLeverObj, 0), "");
    finger->wait(30);
    finger->letGoOfAll();
    ASSERT_EQ(lifter().state, ShellLifter::resting);
    ASSERT_EQ(finger->play("housingPin to open; triggerHousing to detached"), "");
    // The lifter has lost its shell but the total stays the same: it lies loose and hasn't
    // vanished.
    EXPECT_EQ(lifter().state, ShellLifter::empty);
    EXPECT_EQ(countShells(), all);
}

TEST_P(BenelliM4, OnSafeAHammerThatIsDownKeepsTheCarrierClosed) {
    start(GameStartMode::firing);
    gun().magBullets->Reload(0);
    ASSERT_EQ(finger->play("boltCarrier to attached 100%"), "");
    // Closes the carrier on an empty chamber, so that the trigger below drops the hammer without a
    // shot.
    ASSERT_TRUE(finger->grab(*gun().shellReleaseObj));
    finger->wait(30);
    finger->letGoOfAll();
    EXPECT_EQ(pullTrigger(30), 0);
    ASSERT_EQ(gun().hammerObj->CockedState, SearedHammer::free);
    ASSERT_EQ(finger->play("safety to on"), "");
    // The answer is left unread, since this pull is meant to be stopped. The hammer shows that it
    // didn't get far enough to cock.
    finger->play("boltCarrier to attached 100%");
    EXPECT_EQ(gun().hammerObj->CockedState, SearedHammer::free) << "it was not drawn so far";
    // Off safe, the same pull goes all the way and cocks the hammer.
    ASSERT_EQ(finger->play("safety to off; boltCarrier to attached 100%"), "");
    EXPECT_NE(gun().hammerObj->CockedState, SearedHammer::free);
}

TEST_P(BenelliM4, TheNextShellIsNotPushedIntoTheOneThatLeavesTheTube) {
    int leaving = 0;
    fireSlowly([&] {
        // Looks only while one shell is on its way to the lifter and another is left behind it in
        // the tube.
        if (lifter().state != ShellLifter::arriving || tube().isEmpty()) return;
        ++leaving;
        // The tube's free room is also the index of the shell that leaves next.
        const Object* next = tube().bullets[static_cast<size_t>(tube().room())];
        // Nearly a full spacing must lie between the two, or they would run into each other. The
        // hundredth allows for rounding.
        EXPECT_GT(glm::distance(next->position(), lifter().object->position()), 0.99f * tube().spacing());
    });
    // Without this the test would also pass if the check above never ran.
    EXPECT_GT(leaving, 0);
}

TEST_P(BenelliM4, ItsHandleGoesInThoughTheBarrelIsOn) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cap to detached; barrel to detached; chargingHandle to detached; "
                           "barrel to attached; cap to attached; chargingHandle to attached"),
              "");
    // The barrel blocks the handle's way out but not its way in.
    EXPECT_NE(finger->play("chargingHandle to detached"), "");
    finger->letGoOfAll();
    ASSERT_EQ(finger->play("boltCarrier to attached 100%"), "");
    EXPECT_EQ(pullTrigger(30), 1);
}
