/*
 * Drives an FG 42 through a scripted finger and checks what its controller and parts allow. The
 * table gives the common suite its commands and a list of moves with the answer each must get; the
 * fixture adds tests for the two sear notches, the sprung stock, the bayonet that fits two ways
 * and the tutorial. Each test calls start() before it looks up a part, since that sets the mode
 * the parts begin in.
 */
#include "core/game/tutorial_animation_controller.h"
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"
#include "weapons/fg42/game.h"

// An attempt holds its name, the starting mode, the commands that prepare it, the commands under
// test and the expected answer. The answer is the wording of the rule that refuses: "striker must
// be in" comes from the bolt's goesOn() condition in the controller, so a changed rule or part
// name has to be followed here.
WEAPON_TEST(fg42,
            {
                .weapon = "fg42",
                .reload = "magazine to attached; slide to onSear",
                .capacity = 20,
                .shotsPerPull = 20,
                .automatic = "selector to automatic",
                .safe = "selector to safe",
                .attempts =
                    {
                        {"the buffer under the stock", GameStartMode::detaching, "", "buffer to detached",
                         "stock must be off"},
                        {"the stock without its button", GameStartMode::detaching, "", "stock to detached",
                         "stockButton must be 'pressed'"},
                        {"the handle in a closed receiver", GameStartMode::detaching, "",
                         "chargingHandle to detached", "can't be grasped"},
                        {"cocking on safe", GameStartMode::firing, "selector to safe", "slide to onSear",
                         "selector must not be 'safe'"},
                        {"the bolt without its striker", GameStartMode::attaching, "", "bolt to attached",
                         "striker must be in"},
                        {"the buffer behind a slide that is half out", GameStartMode::firing,
                         "slide to onSear; stockButton to pressed; stock to detached; buffer to detached; "
                         "recoilSpring to detached; chargingHandle to detached",
                         "slide to takingOut 50% held; buffer to attached", "slide must not be 'takingOut'"},
                        {"opening the slide before the magazine is out", GameStartMode::detaching, "",
                         "slide to onSear", Attempt::penalised},
                    },
            });

namespace {

class Fg42 : public WeaponTest {
protected:
    // Shares of the slide's opening, compared with getOpenPercent() to within 0.01, so they must
    // follow the notches if those are moved in the scene.
    static constexpr float kFrontNotch = 0.109f;
    static constexpr float kRearNotch = 0.826f;

    const fg42Slide& slide() { return *static_cast<fg42GameCtrl&>(*game).objSlide; }

    // Turns the selector while the slide rests, and checks that no shot falls and that the slide
    // stays on the notch given. A failed ASSERT_EQ leaves only this helper; the calling test goes
    // on.
    void turnSelector(const std::string& mode, float waitsAt) {
        const int before = shots();
        ASSERT_EQ(finger->play("selector to " + mode), "");
        finger->wait(30);
        EXPECT_EQ(shots(), before);
        EXPECT_NEAR(slide().getOpenPercent(), waitsAt, 0.01f) << "the selector is turned to " << mode;
    }
};

INSTANTIATE_TEST_SUITE_P(fg42, Fg42, testing::Values(&fg42Hints));

}  // namespace

TEST_P(Fg42, WaitsNearlyClosedForSingleShotsAndOpenForBursts) {
    constexpr int kPull = 40;
    for (const int level : {0, 1}) {
        SCOPED_TRACE("slow motion " + std::to_string(level));
        start(GameStartMode::firing);
        for (int i = 0; i < level; ++i)
            game->ToggleTimeScale();
        // 85% lies behind the rear notch at 0.826, so the slide starts behind both notches and on
        // single has to settle on the front one.
        ASSERT_EQ(finger->play("selector to single; slide to onSear 85%"), "");
        finger->wait(60);
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(pullTrigger(kPull), 1);
        // The slide waits at 0.109 and single stays in force until the trigger lets it go; that
        // same pull then already fires a burst.
        turnSelector("automatic", kFrontNotch);
        EXPECT_GT(pullTrigger(kPull), 1);
        if (level == 0) {
            EXPECT_NEAR(scene->findOne<BulletFired>()->AverageRateOfFire, 750, 40);
        }
        finger->wait(60);
        // Now it rests at 0.826 with automatic in force. The next pull sends it forward, single
        // takes over once it is ahead of the front notch, and it is caught at 0.109 after one
        // shot.
        turnSelector("single", kRearNotch);
        EXPECT_EQ(pullTrigger(kPull), 1);
        finger->wait(60);
        EXPECT_NEAR(slide().getOpenPercent(), kFrontNotch, 0.01f);
    }
}

TEST_P(Fg42, WhatIsShownToMakeItReadyChambersARoundForASingleShotToo) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("selector to single"), "");
    ASSERT_EQ(finger->play(game->tutor_animation->clipToFire()), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Fg42, EasedOntoItsFrontNotchItFiresAndTheEmptyMagazineHoldsItOpen) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("selector to single"), "");
    DetailController* led = scene->find("slide")->get<DetailController>();
    ASSERT_EQ(finger->bring({led, fg42Slide::onSear, 0.85f, true}), "");
    // Brought forward by hand from 0.85 to 0.109, it is laid on the front notch instead of running
    // onto it.
    ASSERT_EQ(finger->bring({led, fg42Slide::onSear, kFrontNotch}), "");
    for (int i = 0; i < hints().capacity; ++i)
        ASSERT_EQ(pullTrigger(30), 1) << "after " << i << " shots";
    // With the last round fired the controller's isSpent asks for the rear notch, although the
    // selector is still on single.
    EXPECT_NEAR(slide().getOpenPercent(), kRearNotch, 0.01f);
}

TEST_P(Fg42, WhoTakesTheBayonetByItsPointFixesIt) {
    // Indices of the bayonet's colliders, in the order of Grasp in fg42Bayonet::onTouchDown().
    constexpr int kRear = 0;
    constexpr int kPoint = 1;
    start(GameStartMode::attaching);
    auto* bayonet = scene->find("bayonet")->get<fg42Bayonet>();
    // With the point first, the bayonet comes off turned for fixing, so the second pass also shows
    // that a grasp at the rear turns it back.
    for (const int end : {kPoint, kRear}) {
        const Vec3 place = bayonet->object->get<Collider>(end)->bounds().centre();
        ASSERT_TRUE(finger->grabAt(*bayonet, place));
        const auto way = end == kPoint ? fg42Bayonet::fixed : fg42Bayonet::stowed;
        EXPECT_EQ(finger->bring({bayonet, way}), "");
        EXPECT_TRUE(in(bayonet)());
        ASSERT_EQ(finger->play("bayonet to detached"), "");
    }
}

TEST_P(Fg42, TheSeatedStockGivesAndClicksAtBothEnds) {
    start(GameStartMode::firing);
    auto* stock = scene->find("stock")->get<fg42Stock>();
    // A sound is known to a part once it has played it.
    const auto isHeard = [&](const Clip* clip) { return stock->soundCtrl->isAllowedToPlay(clip); };
    const float home = stock->object->position().x;
    ASSERT_TRUE(finger->grab(*stock));
    EXPECT_FALSE(isHeard(stock->soundFront));
    finger->drag({0.1f, 0, 0});
    EXPECT_GT(stock->object->position().x, home + 0.01f);
    EXPECT_TRUE(stock->isLatched());
    EXPECT_TRUE(isHeard(stock->soundFront));
    EXPECT_FALSE(isHeard(stock->soundRear));
    finger->letGoOfAll();
    finger->wait(20);
    EXPECT_TRUE(stock->isHome());
    EXPECT_TRUE(isHeard(stock->soundRear));
}

TEST_P(Fg42, AHandThatDrawsAtTheStockPressesItsButton) {
    start(GameStartMode::firing);
    auto* stock = scene->find("stock")->get<fg42Stock>();
    ASSERT_TRUE(finger->grab(*stock));
    // No hand is on the button, so the touch passes from the stock to the button, and that
    // unlatches the stock.
    finger->drag({-0.3f, 0, 0});
    EXPECT_FALSE(stock->isLatched()) << whereParts();
}

TEST_P(Fg42, ATutorialHasItsSelectorSetBeforeTheSlideIsToStayOpen) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to detached; selector to single"), "");
    finger->letGoOfAll();
    // On single the slide and its handle are barred while "slide open" is the next step, so the
    // ghosts have to turn the selector to automatic first.
    EXPECT_EQ(followGhosts(*game, *finger, 1), "") << whereParts();
}

TEST_P(Fg42, AHandOnTheButtonLetsTheOtherOneDrawTheStockOff) {
    start(GameStartMode::detaching);
    fg42GameCtrl& rifle = static_cast<fg42GameCtrl&>(*game);
    ASSERT_TRUE(finger->restOn(*rifle.objStockBtn));
    finger->wait(60);
    ASSERT_TRUE(rifle.objStock->isHome()) << "held alone the button frees nothing";
    // The button is already held, so the stock keeps this second touch instead of passing it on.
    ASSERT_TRUE(finger->grab(*rifle.objStock));
    finger->drag({-0.5f, 0, 0});
    finger->letGoOfAll();
    EXPECT_TRUE(rifle.objStock->isOff());
}
