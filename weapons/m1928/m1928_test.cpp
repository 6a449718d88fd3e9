#include "testing/weapon_test.h"
#include "weapons/m1928/game.h"

#include "core/game/tutorial_animation_controller.h"
#include "core/parts/root_detail.h"
#include "engine/platform/input.h"
#include "testing/aside.h"
#include "testing/hurried_hand.h"

WEAPON_TEST(m1928, {
                       .weapon = "m1928",
                       .reload = "magazine to attached; actuator to onSear",
                       .capacity = 20,
                       .shotsPerPull = 20,
                       .automatic = "selector to automatic",
                       .safe = "safety to safe",
                       .attempts =
                           {
                               {"the selector of a frame that lies on the table", GameStartMode::attaching,
                                "", "selector to single", "gripFrame must be in"},
                               {"the stock off without its button", GameStartMode::firing,
                                "magazine to detached", "gripFrame to detached", "stock must be off"},
                               {"the frame off with the action cocked", GameStartMode::firing,
                                "magazine to detached; actuator to onSear; stock to detached",
                                "frameCatch to pressed", "actuator must not be 'onSear'"},
                               {"the frame past the sear without the trigger", GameStartMode::firing,
                                "magazine to detached; stock to detached", "gripFrame to detached",
                                "the trigger must be pulled"},
                               {"the spring out under the frame", GameStartMode::firing, "",
                                "recoilSpring to detached", "gripFrame must be off"},
                               {"the stock on a frame that lies loose", GameStartMode::attaching, "",
                                "stock to attached", "gripFrame must be in"},
                               {"drawing back an action that no sear holds", GameStartMode::detaching,
                                "magazine to detached; stock to detached; gripFrame to freed 50%",
                                "actuator to onSear", Attempt::costsNothing},
                               {"cocking the action before the magazine is out", GameStartMode::detaching, "",
                                "actuator to onSear", Attempt::penalised},
                           },
                       .undone = {{.steps = 3,
                                   .moves = "bolt to detached; actuator to attached 0%",
                                   .isAttaching = true,
                                   .told = "First draw back: Actuator"}},
                   });

namespace {

class M1928 : public WeaponTest {
protected:
    m1928GameCtrl& gun() { return static_cast<m1928GameCtrl&>(*game); }
    bool isCocked() { return gun().ActuratorObj->AttachedPhase == OpenBolt::onSear; }
    void exchangeForDrum() {
        ASSERT_EQ(finger->play("actuator to onSear; magazine to detached; drum to attached"), "");
        finger->wait(60);
        ASSERT_TRUE(gun().MagazineObj->isInPlace());
    }
};

INSTANTIATE_TEST_SUITE_P(m1928, M1928, testing::Values(&m1928Hints));

}  // namespace

TEST_P(M1928, FiresBurstsOrOneShotForEachPull) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("actuator to onSear"), "");
    EXPECT_GT(pullTrigger(60), 5);
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 700, 60);
    EXPECT_TRUE(isCocked());
    ASSERT_EQ(finger->play("selector to single"), "");
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_EQ(pullTrigger(60), 1);
}

TEST_P(M1928, AnEmptyBoxHoldsTheActionBackAndAnEmptyDrumDoesNot) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("actuator to onSear"), "");
    EXPECT_EQ(pullTrigger(240), 20);
    EXPECT_TRUE(isCocked());
    EXPECT_EQ(pullTrigger(30), 0);
    EXPECT_TRUE(isCocked());

    exchangeForDrum();
    EXPECT_EQ(gun().MagazineObj->count(), 50);
    EXPECT_EQ(pullTrigger(400), 50);
    EXPECT_EQ(gun().ActuratorObj->AttachedPhase, OpenBolt::inside);
    EXPECT_EQ(game->field_strip_state, GameController::all_attached);
}

TEST_P(M1928, BoxAndDrumKeepEachOtherOut) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("actuator to onSear"), "");
    EXPECT_NE(finger->play("drum to attached"), "") << "the box is in";
    exchangeForDrum();
    EXPECT_NE(finger->play("magazine to attached"), "") << "the drum is in";
}

TEST_P(M1928, TheDrumComesOutOnTheSideThatLiesUpUnlessTheBoltIsOverIt) {
    start(GameStartMode::firing);
    for (const bool isTurned : {false, true}) {
        SCOPED_TRACE(isTurned ? "turned over" : "as it lies at first");
        if (game->rootDetail->isFlipped != isTurned) game->FlipRootDetail();
        exchangeForDrum();
        EXPECT_GT(solidBounds(*gun().MagazineObj->object).min.y, -0.02f) << "the weapon lies on it";
        gun().MagazineObj->MagazineBulletsObj->Reload(0);
        EXPECT_EQ(pullTrigger(30), 0);
        EXPECT_NE(finger->play("drum to detached"), "") << "the bolt is over it";
        ASSERT_EQ(finger->play("actuator to onSear; drum to detached"), "");
        EXPECT_EQ(game->rootDetail->isFlipped, isTurned);
    }
}

TEST_P(M1928, OneFingerTakesTheFrameOff) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; stock to detached"), "");
    m1928Frame& frame = *gun().FrameObj;
    ASSERT_TRUE(finger->grab(frame));
    finger->drag({0.4f, 0, 0});
    finger->letGo();
    EXPECT_EQ(frame.AttachedPhase, m1928Frame::freed) << "the sear stops it";
    ASSERT_TRUE(finger->grab(*gun().TriggerObj));
    finger->drag({0.8f, 0, 0});
    EXPECT_EQ(frame.AttachedPhase, DetailDetachable::loose);
    EXPECT_TRUE(frame.touchedDown);
}

// The mouse has no second finger that could keep it pulled.
TEST_P(M1928, ATappedTriggerWaitsForTheFrameThatItsSearStops) {
    for (const bool isDrawn : {false, true}) {
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play("magazine to detached; stock to detached"), "");
        if (isDrawn) {
            ASSERT_EQ(finger->play("gripFrame to freed 45%"), "");
        }
        input() = Input();
        ASSERT_TRUE(HurriedHand(*scene, {.pictures = 60, .beyond = 0}).click(*gun().TriggerObj));
        EXPECT_EQ(gun().TriggerObj->touchedDown, isDrawn);
    }
}

// Who has forgotten the spring could else not get at it any more.
TEST_P(M1928, WithoutItsSpringTheFrameComesOffACockedActionUnlessThatIsOnSafe) {
    start(GameStartMode::firing);
    const std::vector<TutorClip> apart = game->tutor_animation->detachingClips();
    for (size_t i = 0; i < 5; ++i)
        ASSERT_EQ(finger->play(apart[i]), "");
    ASSERT_EQ(finger->play("actuator to onSear 92%; gripFrame to attached; safety to safe"), "");
    const auto takeOff = [&] { return finger->play(apart[3]); };
    EXPECT_NE(tryAside(takeOff), "") << "it is on safe";
    ASSERT_EQ(finger->play("safety to fire"), "");
    EXPECT_EQ(takeOff(), "");
}

TEST_P(M1928, APressedButtonStaysInUntilItsPartIsDrawnOrAnotherIsTouched) {
    const auto press = [&] {
        ASSERT_TRUE(finger->grab(*gun().StockObj)) << "by its button";
        finger->wait(30);
        finger->letGo();
        finger->wait(60);
    };
    start(GameStartMode::firing);
    press();
    ASSERT_EQ(gun().stockButtonObj->state, ReleaseButton::pressed);
    ASSERT_TRUE(finger->grab(*gun().TriggerObj));
    finger->letGo();
    EXPECT_EQ(gun().stockButtonObj->state, ReleaseButton::out);
    EXPECT_EQ(gun().StockObj->object->layer(), Layer::untouchable);
    press();
    EXPECT_EQ(gun().StockObj->object->layer(), Layer::touchable);
    ASSERT_EQ(finger->play("stock to detached"), "");
    EXPECT_EQ(gun().stockButtonObj->state, ReleaseButton::out);
}
