#include "core/input/multi_touch_controller.h"
#include "engine/scene/camera.h"
#include "engine/scene/sight.h"
#include "testing/weapon_test.h"
#include "weapons/famas/game.h"

WEAPON_TEST(famas, {
                       .weapon = "famas",
                       .reload = "magazine to attached; cockingLever to inSlot 100%",
                       .capacity = 25,
                       .automatic = "selector to automatic",
                       .safe = "selector to safe",
                       .attempts =
                           {
                               {"the butt off with its pin in", GameStartMode::detaching, "",
                                "butt to detached", "buttPin must not be in"},
                               {"the carrying handle off with its pin in", GameStartMode::detaching, "",
                                "carryingHandle to detached", "handlePin must be off"},
                               {"the hammer housing off under the butt", GameStartMode::detaching, "",
                                "housingPin to open", "butt must not be in"},
                               {"the locking piece from under the bolt", GameStartMode::attaching,
                                "firingPin to attached; lockingPiece to attached; bolt to attached",
                                "lockingPiece to detached", "bolt must be off"},
                               {"the slide in without its bolt", GameStartMode::attaching, "",
                                "boltCarrier to attached", "bolt must be in"},
                               {"clearing the chamber before the magazine is out", GameStartMode::detaching,
                                "", "cockingLever to inSlot 100%", Attempt::penalised},
                           },
                   });

namespace {

class Famas : public WeaponTest {
protected:
    famasGameCtrl& rifle() { return static_cast<famasGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(famas, Famas, testing::Values(&famasHints));

}  // namespace

TEST_P(Famas, AFoldedLegSlidesOutLongerWhileItIsHeld) {
    start(GameStartMode::firing);
    const auto& foot = *scene->find("rightFoot")->get<DetailController>();
    ASSERT_TRUE(finger->grab(*rifle().bipodR));
    finger->wait(60);
    EXPECT_EQ(foot.travelled(), 1);
    finger->letGo();
    finger->wait(60);
    EXPECT_EQ(foot.travelled(), 0);
}

TEST_P(Famas, ItsLegsSpreadApart) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("leftLeg to spread; rightLeg to spread"), "");
    finger->waitForRest();
    const Object& left = *rifle().bipodL->object;
    const Object& right = *rifle().bipodR->object;
    const float feet = solidBounds(left).centre().y - solidBounds(right).centre().y;
    EXPECT_GT(std::abs(feet), std::abs(left.position().y - right.position().y));
}

TEST_P(Famas, FiresItsRate) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cockingLever to inSlot 100%"), "");
    EXPECT_GT(pullTrigger(60), 8) << "a game begins with the selector on automatic";
    EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 950, 60);
}

TEST_P(Famas, FiresAsManyRoundsForOnePullAsItsSelectorsSay) {
    expectRoundsForOnePull(
        {{"single", 1}, {"burst", 3}, {"automatic", 25}}, [this](const std::string& place) {
            const std::string moves = place == "burst"
                                          ? "selector to automatic; burstSelector to burst"
                                          : "selector to " + place + "; burstSelector to automatic";
            ASSERT_EQ(finger->play("cockingLever to inSlot 100%; " + moves), "");
        });
}

TEST_P(Famas, APressBetweenSelectorAndReadyTriggerPullsThat) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cockingLever to inSlot 100%; selector to single"), "");
    finger->wait(60);
    const Camera& eye = *scene->findOne<Camera>();
    const DetailController& trigger = *rifle().triggerObj;
    const DetailController& selector = *rifle().selectorObj;
    const auto isOn = [&](const DetailController& part, Vec2 point) {
        return scene->sight().meets(eye.rayThrough(point), *part.object);
    };
    // Along a line from the one to the other.
    const Vec2 start = Vec2(eye.toScreen(scene->sight().boundsOf(*trigger.object).centre()));
    const Vec2 end = Vec2(eye.toScreen(scene->sight().boundsOf(*selector.object).centre()));
    const Vec2 step = glm::normalize(end - start);
    Vec2 triggersEdge = start;
    while (isOn(trigger, triggersEdge))
        triggersEdge += step;
    Vec2 selectorsEdge = triggersEdge;
    while (!isOn(selector, selectorsEdge))
        selectorsEdge += step;
    ASSERT_GT(glm::distance(triggersEdge, selectorsEdge), 2);
    const auto taken = [&](Vec2 point) { return game->mtCtrl->takenAt(point).part; };
    EXPECT_EQ(taken(glm::mix(triggersEdge, selectorsEdge, 0.6f)), &trigger);
    EXPECT_EQ(taken(selectorsEdge + step), &selector);
}

// The first shot drives the butt loose, the second one off; then only the pin of the recoil part holds the
// slide.
TEST_P(Famas, ShotsThrowOutWhatItsPinsLetGo) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; buttPin to detached"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().coverBackObj->AttachedPhase, DrawnStock::comingOff);
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_EQ(rifle().coverBackObj->AttachedPhase, DetailDetachable::loose);
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_EQ(rifle().slideObj->AttachedPhase, ThrownCarrier::inside);
    ASSERT_EQ(finger->play("recoilPin to open"), "");
    EXPECT_EQ(pullTrigger(120), 1);
    EXPECT_EQ(rifle().slideObj->AttachedPhase, DetailDetachable::loose);
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::emmited) << "it takes its case along";
    expectAllInReach();

    ASSERT_EQ(finger->play("boltCarrier to attached 0%; recoilPin to closed; butt to attached; buttPin to "
                           "attached; " +
                           hints().load),
              "")
        << whereParts();
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().field_strip_state, GameController::all_attached) << whereParts();
}
