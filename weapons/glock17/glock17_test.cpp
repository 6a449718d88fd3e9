#include "core/game/tutorial_animation_controller.h"
#include "testing/scene_text.h"
#include "testing/weapon_test.h"
#include "weapons/glock17/game.h"

WEAPON_TEST(glock17,
            {
                .weapon = "glock17",
                .slideStop = "slideStop",
                .capacity = 17,
                .attempts =
                    {
                        {"the slide with the striker cocked", GameStartMode::firing, "slide to attached 100%",
                         "slideLock to down held; slide to detached", "not while the striker is cocked"},
                        {"the slide over a closed lock", GameStartMode::firing, "", "slide to detached",
                         "slideLock must be 'down'"},
                        {"the spring before the barrel", GameStartMode::attaching, "", "recoil to attached",
                         "barrel must be in"},
                        {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                         "slide to attached 100%", Attempt::penalised},
                        {"the magazine out after that", GameStartMode::detaching,
                         "slide to attached 100%; slide to attached 100%", "magazine to detached",
                         Attempt::penalised},
                    },
            });

namespace {

class Glock17 : public WeaponTest {
protected:
    Glock17GameController& pistol() { return static_cast<Glock17GameController&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(glock17, Glock17, testing::Values(&glock17Hints));

}  // namespace

TEST_P(Glock17, AMagazineThatIsCarriedPastTheGripDoesNotGoIn) {
    start(GameStartMode::firing);
    DetailController& magazine = *scene->find("magazine")->get<DetailController>();
    hold("magazine to detached");
    finger->carry(magazine, {1.1f, 0, 0.4f});  // so that the way to the box leads by the mouth of the well
    finger->letGoOfAll();
    finger->wait(90);
    ASSERT_TRUE(finger->grab(magazine));
    finger->carry(magazine, scene->find("carton")->position());
    EXPECT_TRUE(magazine.isOff()) << whereParts();
}

TEST_P(Glock17, ABarrelDrawnOutLeavesTheSlideWhereThatLies) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("magazine to detached; slide to attached 100%; trigger to pulled; slideLock to "
                           "down; slide to detached; recoil to detached"),
              "");
    finger->letGoOfAll();
    Object& slide = *pistol().slideObj->object;
    // Before the muzzle, so that the barrel comes against the frame.
    slide.setPosition(game->rootDetail->object->position() + Vec3(-1.69f, -0.046f, 0.58f));
    finger->wait(60);
    const Vec3 lain = slide.position();
    ASSERT_TRUE(finger->grab(*pistol().barrelObj));
    for (int i = 0; i < 10; ++i)
        finger->drag({0.08f, 0, -0.01f});
    finger->letGo();
    finger->wait(60);
    EXPECT_TRUE(pistol().barrelObj->isOff());
    EXPECT_LT(glm::distance(slide.position(), lain), 0.02f);
}

TEST_P(Glock17, ASlideCaughtOpenIsShownHomeBeforeTheTriggerIsPulled) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to detached; slide to attached 100%"), "");
    finger->wait(60);
    ASSERT_EQ(finger->play("slide to attached 100% held; slideStop to raised"), "");
    finger->letGoOfAll();
    finger->wait(60);
    ASSERT_TRUE(pistol().slideObj->isCaughtOpen());
    EXPECT_TRUE(game->tutor_animation->isHinted(*pistol().slideObj));
}

TEST_P(Glock17, ATriggerThatHasToBePulledOnceMoreIsShownAtOnce) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to detached; slide to attached 100%; trigger to pulled"), "");
    finger->letGoOfAll();
    finger->wait(20);
    ASSERT_TRUE(game->tutor_animation->isHinted(*pistol().slideLockObj));
    ASSERT_EQ(finger->play("slide to attached 100%"), "");
    finger->wait(20);
    EXPECT_TRUE(pistol().firingPinObj->isCocked);
    EXPECT_TRUE(game->tutor_animation->isHinted(*pistol().triggerObj));
}

TEST_P(Glock17, APullBesideTheBladeDoesNotFire) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    finger->wait(60);
    SearTrigger& trigger = *pistol().triggerObj;
    const Box beside = trigger.object->get<Collider>(1)->bounds();
    const auto pull = [&](Vec3 place) {
        EXPECT_TRUE(finger->grabAt(trigger, place));
        finger->drag({0.3f, 0, 0});
        const float pulled = trigger.triggeredPercent;
        finger->letGo();
        finger->wait(60);
        return pulled;
    };
    EXPECT_LT(pull(beside.centre()), 0.3f);
    EXPECT_EQ(shots(), 0);
    EXPECT_GT(pull(beside.centre() + Vec3(0, 0, -0.15f)), 0.9f) << "on the blade";
    EXPECT_EQ(shots(), 1);
}

TEST_P(Glock17, OnlyADrawnSlideReadiesTheStriker) {
    start(GameStartMode::detaching);
    EXPECT_EQ(pullTrigger(20), 0);
    EXPECT_EQ(game->penalty, 0);
    EXPECT_GT(pistol().triggerObj->triggeredPercent, 0.99f) << "it lies at the rear";
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    finger->wait(60);
    EXPECT_TRUE(pistol().firingPinObj->isCocked);
    EXPECT_LT(pistol().triggerObj->triggeredPercent, 0.01f) << "it has come forward";
}

TEST_P(Glock17, ASlideThatACockedStrikerHoldsGoesHomeAgain) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_TRUE(finger->grab(*pistol().slideLockObj));
    finger->wait(120);
    EXPECT_EQ(pistol().slideObj->AttachedPhase, RailSlide::onRails);
    EXPECT_LT(pistol().slideObj->getRailPercent(), pistol().slideObj->relaxedAt + 0.01f);
    finger->letGo();
    finger->wait(60);
    EXPECT_TRUE(pistol().slideObj->isOnFirePosition());
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Glock17, APullFreesTheSlideThatWaitsOverTheOpenLock) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    Glock17_slideLock& lock = *pistol().slideLockObj;
    lock.onTouchDown(lock.getPivot(), lock.getPivot(), 2);
    finger->wait(120);
    ASSERT_EQ(pistol().slideObj->AttachedPhase, RailSlide::onRails);
    EXPECT_EQ(pullTrigger(60), 0);
    EXPECT_FALSE(pistol().firingPinObj->isCocked);
    EXPECT_EQ(finger->play("slide to detached"), "");
}

namespace {

constexpr const char* kSelective = R"(
use: [glock17]
parts:
  trigger: {class: SearTrigger, angle: toAngle, draws: ~, blockedAngle: ~}
  selector:
    class: FireSelector
    at: [130, -6, 14]
    fromAngle: [0, 0, 0]
    safeAngle: [0, 0, 0]
    singleAngle: [0, 30, 0]
    autoAngle: [0, 60, 0]
    toAngle: [0, 60, 0]
    soundToggle: clickSoft
    shape: {material: steel, box: [115..133, -9..-3, 6], at: [0, 0, 16]}
)";

}  // namespace

TEST(SearTrigger, GivesSingleShotsAndBursts) {
    const struct {
        const char* place;
        int rounds;
    } cases[] = {{"safe", 0}, {"single", 1}, {"automatic", 17}};
    for (int slowness = 0; slowness < 3; ++slowness) {
        for (const auto& [place, rounds] : cases) {
            SCOPED_TRACE(std::string(place) + ", slow motion " + std::to_string(slowness));
            MainMenuState::gameStartMode = GameStartMode::firing;
            const SceneText text(kSelective);
            ASSERT_TRUE(text.report.isClean()) << text.report.toText();
            auto& game = *text.scene->findOne<Glock17GameController>();
            Finger finger(*text.scene);
            ASSERT_EQ(finger.play("selector to single; slide to attached 100%"), "");
            if (rounds != 1) {
                ASSERT_EQ(finger.play(std::string("selector to ") + place), "");
            }
            EXPECT_EQ(game.triggerObj->standing(), SearTrigger::holding);
            for (int i = 0; i < slowness; ++i)
                game.ToggleTimeScale();
            for (const int pulls : {1, 2}) {
                finger.turn(*game.triggerObj, 0);
                finger.wait(slowness == 2 ? 1500 : 400);
                EXPECT_EQ(game.BulletFiredObj->FireCount, std::min(pulls * rounds, 17));
                finger.letGo();
                finger.wait(30);
            }
        }
    }
}

TEST(SearTrigger, FiresAtOnceWhereTheStrikerBeginsCocked) {
    MainMenuState::gameStartMode = GameStartMode::detaching;
    const SceneText text("use: [selective]\nparts: {firingPin: {beginsCocked: yes}}",
                         {{"selective", kSelective}});
    ASSERT_TRUE(text.report.isClean()) << text.report.toText();
    Finger finger(*text.scene);
    EXPECT_EQ(finger.play("selector to single; trigger to pulled"), "");
    EXPECT_EQ(text.scene->findOne<BulletFired>()->FireCount, 1);
}
