/*
 * Plays scripts of hand movements on the gun and then reads the phases of its parts. play()
 * answers with an empty string when the whole script went through and with the reason when a move
 * was refused, so the tests compare with "" in both directions. The hints below feed the shared
 * checks and also supply the loading script that the tests here reuse through hints(). Each test
 * begins with start(), which chooses the game mode.
 */
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/root_detail.h"
#include "testing/weapon_test.h"
#include "weapons/saiga12/game.h"

// A row of attempts gives its name, the mode, the moves that must succeed first, the move under
// test, and the expected answer: a refusal text or a penalty. An empty third entry means that the
// move is tried straight from the start.
WEAPON_TEST(saiga12, {
                         .weapon = "saiga12",
                         .reload = "magazine to attached; boltCarrier to attached 100%",
                         .capacity = 5,
                         .safe = "selector to safe",
                         .stopsByHand = true,
                         .attempts =
                             {
                                 {"clearing the chamber before the magazine is out", GameStartMode::detaching,
                                  "", "boltCarrier to attached 100%", Attempt::penalised},
                                 {"a carrier without its bolt", GameStartMode::attaching, "",
                                  "boltCarrier to attached", "bolt must be in"},
                                 {"the regulator in before the piston", GameStartMode::attaching, "",
                                  "gasRegulator to attached", Attempt::penalised},
                                 {"the piston in behind its regulator", GameStartMode::firing,
                                  "gasRegulator to detached; gasPiston to detached; gasRegulator to attached",
                                  "gasPiston to attached", "gasRegulator must be off"},
                                 {"folding the stock against the table", GameStartMode::firing,
                                  "selector to safe", "stock to folded", "the weapon must be turned over"},
                             },
                     });

namespace {

class Saiga12 : public WeaponTest {
protected:
    // The cast holds because this suite is instantiated with the hints of this gun alone.
    saiga12GameCtrl& gun() { return static_cast<saiga12GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(saiga12, Saiga12, testing::Values(&saiga12Hints));

}  // namespace

TEST_P(Saiga12, AShotBlowsOffARegulatorThatIsHalfOut) {
    start(GameStartMode::firing);
    // Loading comes first, since it needs the carrier to work; the regulator is then drawn part of
    // the way and left there.
    ASSERT_EQ(finger->play(hints().load + "; gasRegulator to comingOut"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(gun().gasRegulatorObj->AttachedPhase, DetailDetachable::loose);
    EXPECT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::zatvor) << "no gas has driven the carrier";
    // Gives the thrown regulator time to come to rest before asking whether a hand can still get
    // at it.
    finger->wait(60);
    expectAllInReach();
}

TEST_P(Saiga12, AHammerLetGoWithTheCarrierOutKeepsItOutUntilItIsCockedByHand) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cover to detached; recoilSpring to detached; boltCarrier to detached"), "");
    // No shot is counted, yet the pull must still drop the hammer, which the next line checks.
    EXPECT_EQ(pullTrigger(20), 0);
    ASSERT_EQ(gun().hammerObj->CockedState, SearedHammer::free);
    // The hammer is down, so the front stop at hammerInWay halts the carrier before it is in.
    EXPECT_NE(finger->play("boltCarrier to attached 0%"), "");
    // The carrier has to come away again first: with the cover off, a thumb reaches the hammer
    // when the carrier is off or closed, not when it is stuck between.
    ASSERT_EQ(finger->play("boltCarrier to detached; hammer to cocked; boltCarrier to attached 0%; "
                           "recoilSpring to attached; cover to attached"),
              "");
    // A full load and a shot show that nothing stayed blocked after the hammer was cocked by hand.
    ASSERT_EQ(finger->play(hints().load), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Saiga12, AHammerIsCockedOnlyByAThumbThatDrawsItFarEnough) {
    // The two pulls lie on either side of the catching point: 0.05 lets the hammer fall back, 0.15
    // leaves it on the trigger.
    const std::pair<float, bool> cases[] = {{0.05f, false}, {0.15f, true}};
    for (const auto& [drawn, isCocked] : cases) {
        SCOPED_TRACE(drawn);
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play("cover to detached; recoilSpring to detached; boltCarrier to detached"), "");
        pullTrigger(20);
        const SearedHammer& hammer = *gun().hammerObj;
        // Lives to the end of the loop body, so the angle is watched through the drag, the release
        // and the wait, and an overshoot that has settled by then is caught too.
        const Finger::LookingOn whileItMoves(
            *finger, [&] { EXPECT_LT(hammer.object->localEuler().y, hammer.toAngle.y + 1); });
        ASSERT_TRUE(finger->grab(*gun().hammerObj));
        finger->drag({-drawn, 0, 0});
        finger->letGo();
        finger->wait(30);
        EXPECT_EQ(hammer.CockedState == SearedHammer::onTrigger, isCocked);
    }
}

TEST_P(Saiga12, StockAndSelectorBlockEachOther) {
    start(GameStartMode::firing);
    const auto turnOver = [&](bool isFlipped) {
        // FlipRootDetail() toggles, so it is called only when the side is wrong.
        if (game->rootDetail->isFlipped != isFlipped) game->FlipRootDetail();
        finger->wait(2);
    };
    // Turned over first, so that the refusal comes from the selector and not from the table under
    // the stock.
    turnOver(true);
    EXPECT_NE(finger->play("stock to folded"), "") << "the selector is off safe";
    turnOver(false);
    ASSERT_EQ(finger->play("selector to safe"), "");
    turnOver(true);
    ASSERT_EQ(finger->play("stock to folded"), "");
    turnOver(false);
    // The gun lies the right way up again here, which leaves the folded stock as the reason for
    // the refusal.
    EXPECT_NE(finger->play("selector to single"), "");
    turnOver(true);
    ASSERT_EQ(finger->play("stock to unfolded"), "");
    turnOver(false);
    ASSERT_EQ(finger->play("selector to single"), "");
}
