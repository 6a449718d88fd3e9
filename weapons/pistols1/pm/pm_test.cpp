/*
 * Gives the shared weapon tests the words and numbers they need for this pistol and adds tests for
 * its guard, magazine and slide. Those drive the scene through a finger object, then read angles
 * and states back from the parts. Each of the added tests starts its own game in firing mode.
 */
#include "testing/weapon_test.h"
#include "weapons/pistols1/blowback/row_magazine.h"

// The last test replays the load moves too, so a change to them reaches it. The first two attempts
// must be refused, while the third is to be penalised.
WEAPON_TEST(pm, {
                    .weapon = "pm",
                    .trigger = "trigger",
                    .magazine = "magazine",
                    .refill = "ammoBox",
                    .load = "safety to single; slide to attached_zaderzka",
                    .reload = "magazine to attached",
                    .slideStop = "slideStop",
                    .capacity = 8,
                    .shotsPerPull = 1,
                    .safe = "safety to hold",
                    .attempts =
                        {
                            {"the slide with the safety on", GameStartMode::detaching, "",
                             "slide to attached", Attempt::refused},
                            {"lifting the slide with the guard closed", GameStartMode::firing,
                             "safety to single", "slide to preattached_move", Attempt::refused},
                            {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                             "safety to single; slide to attached_zaderzka", Attempt::penalised},
                        },
                });

class PmTest : public WeaponTest {};
INSTANTIATE_TEST_SUITE_P(pm, PmTest, testing::Values(&pmHints));

// While the slide is held at preattached_move the guard should stop between 1 and 12 degrees,
// short of its closed 0. Once all is let go and the wait is over, it should rest at exactly 0.
TEST_P(PmTest, TheGuardRestsOnASlideThatIsBehindItsRails) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("safety to single; guard to open"), "");
    std::string mistake;
    const std::string moves = "rest: slide to preattached_move held; guard to close";
    for (const ClipMove& move : TutorClip::parse(*scene, moves, mistake).moves)
        ASSERT_EQ(finger->bring(move), "");
    const Object* guard = scene->find("guard");
    EXPECT_GT(guard->localEuler().y, 1);
    EXPECT_LT(guard->localEuler().y, 12);
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(guard->localEuler().y, 0);
}

TEST_P(PmTest, AMagazineJustDrawnOutCanBeMovedAside) {
    start(GameStartMode::firing);
    auto& magazine = *scene->find("magazine")->get<RowMagazine>();
    ASSERT_TRUE(finger->grab(magazine));
    finger->drag({0.18f, 0, -0.72f});
    const auto isOff = [&] { return magazine.state == RowMagazine::detached; };
    EXPECT_TRUE(isOff());
    finger->drag({0.4f, 0, 0.14f});
    EXPECT_TRUE(isOff()) << "it was caught again";
    // Undoes the sideways drag of 0.4 and 0.14, so that the next one, mainly along z, brings the
    // magazine back into the grip.
    finger->drag({-0.4f, 0, -0.14f});
    finger->drag({-0.1f, 0, 0.4f});
    EXPECT_FALSE(isOff()) << "it does not go in any more";
}

TEST_P(PmTest, AShotWithTheGuardOpenLeavesTheSlideTilted) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; guard to open"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    finger->wait(60);
    // The shot was fired and the slide is still on, yet it stays tilted by more than 1 degree.
    const auto& slide = *scene->find("slide")->get<DetailController>();
    EXPECT_FALSE(slide.isOff(slide.standing()));
    EXPECT_GT(slide.object->localEuler().y, 1);
}
