#include "testing/weapon_test.h"
#include "weapons/pm/game.h"

WEAPON_TEST(pm, {
                    .weapon = "pm",
                    .slideStop = "slideStop",
                    .capacity = 8,
                    .safe = "safety to safe",
                    .attempts =
                        {
                            {"lifting the slide with the guard closed", GameStartMode::firing,
                             "safety to single", "slide to tipping", "guard must be 'opened'"},
                            {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                             "safety to single; slide to attached 100%", Attempt::penalised},
                            {"the spring off before the guard is closed", GameStartMode::detaching,
                             "magazine to detached; safety to single; slide to attached 100%; guard to "
                             "opened; slide to detached",
                             "recoil to detached", Attempt::penalised},
                        },
                });

class PmTest : public WeaponTest {
protected:
    PMGameController& pistol() { return static_cast<PMGameController&>(*game); }
    // The slide stands at its rear stop, where it can be lifted, and a hand has it yet. Tells the way there.
    void drawOverOpenGuard(Vec3& back) {
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play("safety to single; guard to opened"), "");
        const Object* path = pistol().slideObj->AttachedBounds;
        back = path->child(0)->position() - path->position();
        ASSERT_TRUE(finger->grab(*pistol().slideObj));
        finger->drag(back * 1.3f);
    }
};
INSTANTIATE_TEST_SUITE_P(pm, PmTest, testing::Values(&pmHints));

TEST_P(PmTest, TheSafetyLocksTheSlide) {
    start(GameStartMode::detaching);
    ASSERT_TRUE(finger->grab(*pistol().slideObj));
    finger->drag({1, 0, 0});
    EXPECT_TRUE(pistol().slideObj->isOnFirePosition());
}

TEST_P(PmTest, TheGuardRestsOnASlideThatIsBehindItsRails) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("safety to single; guard to opened"), "");
    std::string mistake;
    const std::string moves = "rest: slide to tipping 50% held; guard to closed";
    for (const ClipMove& move : TutorClip::parse(*scene, moves, mistake).moves)
        ASSERT_EQ(finger->bring(move), "");
    finger->wait(10);
    const TriggerGuard& guard = *pistol().triggerGuardObj;
    EXPECT_NEAR(guard.object->localEuler().y, guard.onSlideAngle.y, 0.1f);
    ASSERT_EQ(finger->play("slide to attached"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_NEAR(guard.object->localEuler().y, guard.toAngle.y, 0.1f);
}

TEST_P(PmTest, AMagazineJustDrawnOutCanBeMovedAside) {
    start(GameStartMode::firing);
    BoxMagazine& magazine = *pistol().magObj;
    const Vec3 out = DetailController::alongPath(magazine.AttachedBounds);
    const Vec3 aside = Vec3(-out.z, 0, out.x) * 0.55f;
    ASSERT_TRUE(finger->grab(magazine));
    finger->drag(out * 1.05f);
    const auto isOff = [&] { return magazine.isOff(); };
    EXPECT_TRUE(isOff());
    finger->drag(aside);
    EXPECT_TRUE(isOff()) << "it was caught again";
    finger->drag(-aside);
    finger->drag(out * -0.55f);
    EXPECT_FALSE(isOff()) << "it does not go in any more";
}

TEST_P(PmTest, AShotWithTheGuardOpenLeavesTheSlideTilted) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; guard to opened"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    finger->wait(60);
    EXPECT_EQ(pistol().slideObj->AttachedPhase, TippingSlide::tipping);
    EXPECT_LT(pistol().slideObj->object->localEuler().y, pistol().slideObj->fromAngle.y - 1);
}

TEST_P(PmTest, TheClosedGuardHoldsASlideThatAShotHasTilted) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; guard to opened"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    finger->wait(60);
    ASSERT_EQ(finger->play("guard to closed"), "");
    ASSERT_TRUE(finger->grab(*pistol().slideObj));
    finger->drag(pistol().slideObj->OffBounds->child(0)->position() -
                 pistol().slideObj->OffBounds->position());
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_TRUE(pistol().slideObj->isOnFirePosition()) << whereParts();
}

TEST_P(PmTest, AHandThatLiftsTheSlideNotQuiteStraightTipsIt) {
    Vec3 back;
    ASSERT_NO_FATAL_FAILURE(drawOverOpenGuard(back));
    finger->drag(Vec3(0, 0, 0.2f) - back * 0.1f);
    EXPECT_NE(pistol().slideObj->AttachedPhase, TippingSlide::inside);
}

TEST_P(PmTest, ASlideThatIsLiftedAslantComesOffForwards) {
    Vec3 back;
    ASSERT_NO_FATAL_FAILURE(drawOverOpenGuard(back));
    finger->drag(Vec3(0, 0, 0.3f) + back * 0.1f);
    finger->drag(Vec3(0, 0, -0.03f) - back * 4.0f);
    EXPECT_EQ(pistol().slideObj->AttachedPhase, TippingSlide::loose);
}

TEST_P(PmTest, ATippedSlideThatIsLetGoFliesOff) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("safety to single; guard to opened; slide to slidingOff 10%"), "");
    finger->wait(60);
    EXPECT_EQ(pistol().slideObj->AttachedPhase, TippingSlide::loose);
    expectAllInReach();
}
