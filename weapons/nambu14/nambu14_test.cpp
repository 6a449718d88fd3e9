#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/nambu14/game.h"

WEAPON_TEST(nambu14, {
                         .weapon = "nambu14",
                         .reload = "magazine to attached; bolt to attached 100%",
                         .capacity = 8,
                         .safe = "safety to on",
                         .attempts =
                             {
                                 {"the barrel under its knob", GameStartMode::firing, "",
                                  "barrel to detached", "cap must be off"},
                                 {"the trigger guard with the magazine in", GameStartMode::firing, "",
                                  "guard to detached", "guard must not be in"},
                                 {"the barrel without its locking block", GameStartMode::attaching, "",
                                  "barrel to attached", "lockingBlock must be in"},
                                 {"the striker through the cap", GameStartMode::attaching,
                                  "lockingBlock to attached; bolt to attached; recoilSpringLeft to attached; "
                                  "recoilSpringRight to attached; barrel to attached; cap to attached",
                                  "striker to attached", "cap must be off"},
                                 {"clearing the chamber before the magazine is out", GameStartMode::detaching,
                                  "", "bolt to attached 100%", Attempt::penalised},
                             },
                     });

namespace {

class Nambu14 : public WeaponTest {
protected:
    nambu14GameCtrl& pistol() { return static_cast<nambu14GameCtrl&>(*game); }
    // The hand rests on the knob until it is off, and lays it aside.
    void unscrewKnob() {
        ASSERT_TRUE(finger->grab(*pistol().capObj));
        finger->wait(60);
        finger->drag({0.6f, 0, 0});
        finger->letGoOfAll();
        finger->wait(30);
        ASSERT_TRUE(pistol().capObj->isOff());
    }
    float opening() {
        finger->letGoOfAll();
        finger->wait(60);
        return pistol().boltObj->getOpenPercent();
    }
};

INSTANTIATE_TEST_SUITE_P(nambu14, Nambu14, testing::Values(&nambu14Hints));

}  // namespace

TEST_P(Nambu14, TheBoltClosesWhenTheEmptyMagazineIsDrawn) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    for (int shot = 1; shot <= hints().capacity; ++shot)
        ASSERT_EQ(pullTrigger(20), 1) << shot;
    EXPECT_GT(opening(), 0.5f) << "the follower holds it";
    ASSERT_EQ(finger->play("magazine to detached"), "");
    EXPECT_LT(opening(), 0.02f);
}

TEST_P(Nambu14, AStraightPullOnTheKnobCocksIt) {
    for (const float inAPass : {0.05f, 0.01f}) {
        start(GameStartMode::firing);
        ASSERT_TRUE(finger->grab(*pistol().capObj));
        finger->wait(20);
        for (float drawn = 0; drawn < 0.7f; drawn += inAPass)
            finger->drag(pistol().boltObj->object->parent()->rotation() * Vec3(inAPass, 0, 0));
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_EQ(pullTrigger(20), 1) << "drawn by " << inAPass << " in a pass";
    }
}

TEST_P(Nambu14, TheKnobComesOffOverACockedStriker) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_TRUE(pistol().strikerObj->isCocked);
    unscrewKnob();
    ASSERT_EQ(finger->play("cap to attached"), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Nambu14, WithoutItsSpringTheStrikerStaysWhereItIs) {
    start(GameStartMode::firing);
    unscrewKnob();
    ASSERT_EQ(finger->play("strikerGuide to detached; cap to attached; " + hints().load), "") << whereParts();
    const float cocked = pistol().strikerObj->getAttachedPercent();
    EXPECT_EQ(pullTrigger(60), 0);
    EXPECT_NEAR(pistol().strikerObj->getAttachedPercent(), cocked, 0.01f);
    unscrewKnob();
    ASSERT_EQ(finger->play("strikerGuide to attached; cap to attached; " + hints().load), "") << whereParts();
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Nambu14, WithoutItsCapTheSpringPushesItsGuideOut) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    unscrewKnob();
    finger->wait(60);
    EXPECT_GT(pistol().strikerGuideObj->travelled(), 0.1f);
    EXPECT_EQ(pullTrigger(20), 0);
    ASSERT_EQ(finger->play("cap to attached"), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Nambu14, DoesNotFireWithoutItsMagazine) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("bolt to attached 100%; magazine to detached"), "");
    EXPECT_EQ(pistol().BulletEmmiterObj->state, BulletEmmiter::zatvor);
    EXPECT_EQ(pullTrigger(20), 0);
    ASSERT_EQ(finger->play("magazine to attached"), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Nambu14, TheSafetyKeepsTheBoltShut) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("safety to on; bolt to attached 100% held"), "");
    EXPECT_LT(pistol().boltObj->getOpenPercent(), 0.02f);
    EXPECT_LT(pistol().barrelObj->travelled(), pistol().barrelObj->takeDownMark + 0.01f);
    finger->letGoOfAll();
    ASSERT_EQ(finger->play("safety to off; bolt to attached 100% held"), "");
    EXPECT_GT(pistol().boltObj->getOpenPercent(), 0.5f);
}

TEST_P(Nambu14, AMagazineThatIsLetGoAsItComesFreeFallsClearOfTheGrip) {
    start(GameStartMode::detaching);
    const TutorClip drawn = game->tutor_animation->detachingClips().front();
    ASSERT_EQ(finger->playUntil(off(pistol().magObj), drawn), "");
    finger->wait(90);
    const Box magazine = solidBounds(*pistol().magObj->object);
    EXPECT_LT(magazine.max.y, 0.3f) << "it leans on something";
}

TEST_P(Nambu14, TheTriggerGuardComesOffForAHandThatDrawsAtIt) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("magazine to detached"), "");
    const LatchedPart& guard = *pistol().guardObj;
    ASSERT_TRUE(finger->grab(*pistol().magazineCatchObj));
    finger->wait(60);
    finger->letGo();
    EXPECT_TRUE(guard.isLatched()) << "the catch was only held";
    const Box box = solidBounds(*guard.object);
    finger->grabAt(*pistol().guardObj, {box.centre().x, box.max.y, box.min.z + 0.03f});
    finger->drag({0, 0, -0.4f});
    finger->letGoOfAll();
    EXPECT_TRUE(guard.isOff());
}
