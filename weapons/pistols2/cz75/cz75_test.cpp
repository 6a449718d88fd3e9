#include "weapons/pistols2/cz75/game.h"
#include "weapons/pistols2/shared/moving_barrel_test.h"

WEAPON_TEST(cz75, {
                      .weapon = "cz75",
                      .trigger = "trigger",
                      .magazine = "magazine",
                      .refill = "ammoBox",
                      .load = "slide to attached 100%",
                      .reload = "magazine to attached",
                      .slideStop = "slideStop",
                      .capacity = 16,
                      .shotsPerPull = 1,
                      .safe = "safety to safe",
                      .attempts =
                          {
                              {"the slide with its pin in", GameStartMode::firing, "", "slide to detached",
                               Attempt::refused},
                              {"the pin with the safety on", GameStartMode::firing, "safety to safe",
                               "slideStop to detached", Attempt::refused},
                              {"the slide without its barrel", GameStartMode::attaching, "",
                               "slide to attached", Attempt::refused},
                              {"the slide stop before the slide", GameStartMode::attaching, "",
                               "slideStop to lowered", Attempt::refused},
                              {"clearing the chamber before the magazine is out", GameStartMode::detaching,
                               "", "slide to attached 100%", Attempt::penalised},
                          },
                  });

namespace {

class Cz75 : public MovingBarrelTest {
protected:
    // Draw the pin so far out; it stays held.
    void drawPin(const char* share) {
        std::string mistake;
        const std::string half = std::string("pin: slideStop to comingOut ") + share + " held";
        ASSERT_EQ(finger->bring(TutorClip::parse(*scene, half, mistake).moves.front()), mistake);
    }
};

INSTANTIATE_TEST_SUITE_P(cz75, Cz75, testing::Values(&cz75Hints));
INSTANTIATE_TEST_SUITE_P(cz75, MovingBarrelTest, testing::Values(&cz75Hints));

}  // namespace

TEST_P(Cz75, APinLetGoHalfWaySeatsAgain) {
    start(GameStartMode::firing);
    drawPin("50%");
    EXPECT_TRUE(pistol().slideObj->isAtMark());
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(pistol().slideStopObj->AttachedPhase, SlideStop::seated);
    EXPECT_TRUE(pistol().slideObj->isOnFirePosition());
    EXPECT_EQ(finger->play(hints().load), "");
}

TEST_P(Cz75, AShotWhileThePinComesOutLeavesTheSlideFree) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    drawPin("20%");
    pistol().BulletEmmiterObj->Fire();
    finger->wait(60);
    EXPECT_FALSE(pistol().slideObj->isFireback);
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(finger->play("slide to attached 100%"), "");
}

TEST_P(Cz75, TheSafetyLocksTheCockedHammerAndTheSlide) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; safety to safe; slide to attached 100%"), "");
    EXPECT_EQ(pistol().BulletEmmiterObj->state, BulletEmmiter::zatvor) << "the slide still opens";
    EXPECT_EQ(pullTrigger(20), 0);
    ASSERT_EQ(finger->play("safety to single"), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Cz75, LoweringTheSlideStopDoesNotPushItOut) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("slide to attached 100%; slide to attached 100%"), "");
    ASSERT_TRUE(pistol().slideStopObj->isRaised()) << "the magazine is empty";
    ASSERT_TRUE(finger->grab(*pistol().slideStopObj));
    finger->drag({0, 0, -0.3f});
    finger->wait(60);
    EXPECT_EQ(pistol().slideStopObj->AttachedPhase, SlideStop::seated);
}
