/*
 * Describes the TT to the shared weapon tests and adds two tests of its own. The hints name parts
 * and the states to bring them to, as text that the test finger plays. The fixture at the end of
 * the table takes the same hints, so the shared helpers such as pullTrigger() and the tests below
 * work from one description.
 */
#include "testing/weapon_test.h"
#include "weapons/pistols1/tt/game.h"

// Loading cocks the hammer first, because a safety_locked hammer keeps the slide on its closed
// leg. Each attempt gives a name, a start mode, the moves that prepare it, the move tried and the
// expected answer. Several refusals mirror conditions of the parts: racking without the slide stop
// fails on hasStop, and the slide without the barrel fails because the barrel is not in
// attached_unmove.
WEAPON_TEST(tt, {
                    .weapon = "tt",
                    .trigger = "trigger",
                    .magazine = "magazine",
                    .refill = "ammoBox",
                    .load = "hammer to cocked; slide to attached_stoper",
                    .reload = "magazine to attached",
                    .slideStop = "slideStop",
                    .capacity = 8,
                    .shotsPerPull = 1,
                    .attempts =
                        {
                            {"the slide with the hammer at half cock", GameStartMode::detaching, "",
                             "slide to attached_with_barrel", Attempt::refused},
                            {"the trigger with the hammer at half cock", GameStartMode::detaching, "",
                             "trigger to pushed", Attempt::refused},
                            {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                             "hammer to cocked; slide to attached_stoper", Attempt::penalised},
                            {"taking the magazine out after a shot", GameStartMode::detaching,
                             "hammer to cocked; trigger to pushed 100%", "magazine to detached",
                             Attempt::penalised},
                            {"closing the slide that an empty magazine holds open", GameStartMode::detaching,
                             "hammer to cocked; slide to attached_stoper 100%; slide to attached_stoper 100%",
                             "slide to closed", Attempt::refused},
                            {"the slide stop with its clip closed", GameStartMode::firing, "",
                             "slideStop to predetached", Attempt::refused},
                            {"racking the slide without its stop", GameStartMode::firing,
                             "hammer to cocked; slideStopClip to opened; slideStop to detached",
                             "slide to attached_without_barrel", Attempt::refused},
                            {"the bushing without the barrel", GameStartMode::attaching, "",
                             "bushing to predetached", Attempt::refused},
                            {"locking the bushing over the spring", GameStartMode::attaching,
                             "barrel to attached_unmove; recoilGuide to attached_on_slide",
                             "bushing to attached", Attempt::refused},
                            {"the slide without the barrel", GameStartMode::attaching, "housing to attached",
                             "slide to predetached", Attempt::refused},
                            {"the hammer without its housing", GameStartMode::attaching, "",
                             "hammer to cocked", Attempt::refused},
                        },
                });

// Adds nothing to WeaponTest; a type of its own gives the tests below their own suite, which runs
// with the TT's hints alone.
class TTTest : public WeaponTest {};
INSTANTIATE_TEST_SUITE_P(tt, TTTest, testing::Values(&ttHints));

TEST_P(TTTest, AHammerLetDownByHandDoesNotFire) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    // The trigger stays held while the hammer is led down, so the sear cannot catch it and only
    // the hand slows its fall.
    ASSERT_EQ(finger->play("trigger to pushed 100% held; hammer to fire_back"), "");
    const auto& pistol = static_cast<const ttGameCtrl&>(*game);
    EXPECT_EQ(pistol.hammerObj->state, ttHammer::fire_back);
    EXPECT_EQ(pistol.bulletFiredObj->FireCount, 0);
    EXPECT_EQ(pullTrigger(30), 0) << "it fires with the hammer down";
    // Cocking by hand and firing once shows that the round was still in the chamber, so the zeros
    // above were not due to an empty pistol.
    ASSERT_EQ(finger->play("hammer to cocked"), "");
    EXPECT_EQ(pullTrigger(30), 1);
}

TEST_P(TTTest, TheCatchLetsTheMagazineOut) {
    start(GameStartMode::firing);
    const auto& pistol = static_cast<const ttGameCtrl&>(*game);
    ASSERT_TRUE(finger->grab(*pistol.magazineLockObj));
    finger->wait(5);
    EXPECT_EQ(pistol.magazineObj->state, ttMagazine::attached_move);
    // The finger lets go of the catch first, then pushes the magazine from attached_move back to
    // attached, which shows that a released magazine can be put back without being taken out.
    finger->letGo();
    EXPECT_EQ(finger->play("magazine to attached"), "");
}
