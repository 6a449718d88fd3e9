#include "core/game/tutorial_animation_controller.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "testing/hurried_hand.h"
#include "testing/weapon_test.h"
#include "weapons/vector/game.h"

WEAPON_TEST(
    vector,
    {
        .weapon = "vector",
        .reload = "magazine to attached; chargingHandle to inSlot 100%",
        .capacity = 25,
        .automatic = "selector to automatic",
        .safe = "safety to on",
        .attempts =
            {
                {"the receiver off with a pin in", GameStartMode::detaching,
                 "frontPin to detached; middlePin to detached", "upper to detached",
                 "rearPin must not be 'hole0' or 'hole1' or 'attached'"},
                {"the recoil assembly out with its pin in", GameStartMode::detaching, "rearPin to detached",
                 "recoilAssembly to detached", "blockPin must not be 'hole2' or 'attached'"},
                {"the bolt out before the recoil assembly", GameStartMode::firing,
                 "frontPin to detached; middlePin to detached; rearPin to detached; upper to detached",
                 "bolt to detached", "recoilAssembly must be off"},
                {"the recoil assembly in without the bolt", GameStartMode::attaching, "",
                 "recoilAssembly to attached", "bolt must be in"},
                {"the stock off with its pin in", GameStartMode::firing, "", "stock to detached",
                 "stockPin must be off"},
                {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                 "chargingHandle to inSlot 100%", Attempt::penalised},
                {"the magazine in after a block pin that came last", GameStartMode::attaching,
                 "bolt to attached; recoilAssembly to attached; upper to attached; frontPin to attached; "
                 "middlePin to attached; rearPin to attached; blockPin to attached",
                 "magazine to attached", Attempt::penalised},
            },
    });

namespace {

class Vector : public WeaponTest {
protected:
    vectorGameCtrl& gun() { return static_cast<vectorGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(vector, Vector, testing::Values(&vectorHints));

}  // namespace

TEST_P(Vector, FiresAsManyRoundsForOnePullAsTheSelectorSays) {
    expectRoundsForOnePull(
        {{"single", 1}, {"burst", 2}, {"automatic", 25}}, [this](const std::string& place) {
            ASSERT_EQ(finger->play("chargingHandle to inSlot 100%; selector to " + place), "");
        });
}

TEST_P(Vector, FiresItsRate) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("chargingHandle to inSlot 100%"), "");
    EXPECT_GT(pullTrigger(60), 5) << "a game begins with the selector on automatic";
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 1200, 100);
}

TEST_P(Vector, EveryPinFitsEveryHole) {
    start(GameStartMode::attaching);
    for (const char* moves : {"bolt to attached 0%; recoilAssembly to attached; frontPin to hole3",
                              "upper to attached; middlePin to hole0; rearPin to hole1; blockPin to hole2",
                              "magazine to attached"}) {
        ASSERT_EQ(finger->play(moves), "") << whereParts();
        ASSERT_EQ(game->penalty, 0) << moves << whereParts();
    }
    EXPECT_EQ(game->gameState, GameController::win);

    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("frontPin to detached; middlePin to hole0; frontPin to hole1; rearPin to "
                           "detached; blockPin to detached; "
                           "blockPin to hole2; rearPin to hole3; " +
                           hints().load),
              "")
        << whereParts();
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(game->field_strip_state, GameController::all_attached) << whereParts();
}

TEST_P(Vector, InATutorialAnyPinPassesForTheOneWhoseHoleItFills) {
    start(GameStartMode::tutorial_attach);
    ASSERT_EQ(finger->play(
                  "bolt to attached 0%; recoilAssembly to attached; blockPin to attached; upper to attached"),
              "");
    const Legs& wanted = gun().pin0Obj->way();
    const Vec3 hole = wanted.spot(*wanted.at(wanted.first()), 0).position;
    const Vec3 lay = gun().pin0Obj->object->position();
    ASSERT_TRUE(finger->grab(*gun().pin1Obj));
    finger->carry(*gun().pin1Obj, finger->seenOver(*gun().pin1Obj, hole));
    finger->letGo();
    finger->wait(60);
    EXPECT_TRUE(in(gun().pin0Obj)()) << whereParts();
    EXPECT_LT(glm::distance(gun().pin1Obj->object->position(), lay), 0.1f) << "it lies where that one lay";
    ASSERT_EQ(finger->play("middlePin to attached; rearPin to attached; magazine to attached"), "");
    EXPECT_EQ(game->gameState, GameController::win) << whereParts();
}

TEST_P(Vector, UnderAFittedReceiverTheBoltStaysIn) {
    start(GameStartMode::firing);
    finger->looksFromNearer = true;  // of the recoil assembly little more than the edge is seen
    ASSERT_EQ(finger->play("rearPin to detached; blockPin to detached; recoilAssembly to detached"), "");
    EXPECT_NE(finger->play("bolt to detached"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(gun().boltObj->isOnFirePosition()) << "it closes by itself";
    EXPECT_EQ(finger->play("recoilAssembly to attached; blockPin to attached; rearPin to attached"), "")
        << whereParts();
}

TEST_P(Vector, TheBoltPressesTheBlockDownOnlyInTheGun) {
    start(GameStartMode::firing);
    finger->looksFromNearer = true;  // of the recoil assembly little more than the edge is seen
    const Object& block = *scene->find("block");
    const auto fallenBehindTheOpenBolt = [&] {
        EXPECT_TRUE(finger->grab(*gun().boltPusherObj));
        finger->drag({0.5f, 0, 0});
        EXPECT_GT(gun().boltObj->getOpenPercent(), 0.9f);
        return block.get<DetailController>()->travelled();
    };
    EXPECT_GT(fallenBehindTheOpenBolt(), 0.9f);
    finger->letGoOfAll();
    ASSERT_EQ(finger->play("rearPin to detached; blockPin to detached; recoilAssembly to detached"), "");
    EXPECT_LT(fallenBehindTheOpenBolt(), 0.01f);
}

TEST_P(Vector, TheBoltPressesOutAnUnpinnedRecoilAssembly) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; selector to single; rearPin to detached; blockPin to detached"),
              "");
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_EQ(gun().recoilObj->AttachedPhase, LatchedPart::unlatched);
    ASSERT_EQ(finger->play(hints().load), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_TRUE(gun().boltObj->isOnFirePosition()) << "out of its seat it takes up no recoil";
    ASSERT_EQ(finger->play("recoilAssembly to attached; blockPin to attached; rearPin to attached; " +
                           hints().load),
              "")
        << whereParts();
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Vector, ItsButtonsHoldTheBoltOpenAndLetItGo) {
    start(GameStartMode::firing);
    EXPECT_FALSE(finger->grab(*gun().slideStopObj)) << "there is nothing to let go";
    ASSERT_EQ(finger->play("holdOpenButton to pressed held; chargingHandle to inSlot 100%"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(gun().boltObj->standsAt(gun().boltObj->OnSlideStopPoint));
    EXPECT_LT(gun().boltPusherObj->travelled(), 0.01f) << "its own spring takes the handle home";
    ASSERT_TRUE(finger->grab(*gun().slideStopObj));
    finger->wait(10);
    finger->letGo();
    finger->wait(60);
    EXPECT_TRUE(gun().boltObj->isOnFirePosition());
    EXPECT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::zatvor);
}

// The mouse has no second finger for the button.
TEST_P(Vector, TheMousePressesTheButtonAndThenDrawsTheBoltOpen) {
    start(GameStartMode::firing);
    input() = Input();
    ASSERT_TRUE(HurriedHand(*scene, {.pictures = 60, .beyond = 0}).click(*gun().slideStopOnBtnObj));
    EXPECT_TRUE(gun().slideStopOnBtnObj->touchedDown);
    const Camera& eye = *scene->findOne<Camera>();
    const Vec3 from = solidBounds(*gun().boltPusherObj->object).centre();
    constexpr int kDraws = 40;
    for (int i = 0; i <= kDraws; ++i) {
        const Vec3 way(0.02f * static_cast<float>(i), 0, 0);
        input().mousePosition = Vec2(eye.toScreen(from + way));
        input().left = {.down = i == 0, .held = true};
        finger->wait();
    }
    input().left = {.up = true};
    finger->wait(60);
    EXPECT_TRUE(gun().boltObj->standsAt(gun().boltObj->OnSlideStopPoint)) << whereParts();
    EXPECT_FALSE(gun().slideStopOnBtnObj->touchedDown) << "the bolt rests on the stop";
}

TEST_P(Vector, AFoldedStockSwingsOpenWhenTheReceiverComesOff) {
    start(GameStartMode::firing);
    game->FlipRootDetail();
    finger->wait(60);
    ASSERT_EQ(finger->play("stock to folded"), "");
    game->FlipRootDetail();
    finger->wait(60);
    ASSERT_EQ(
        finger->play("frontPin to detached; middlePin to detached; rearPin to detached; upper to detached"),
        "");
    finger->wait(60);
    EXPECT_EQ(gun().stockObj->AttachedPhase, SideFoldingStock::unfolded);
    finger->grab(*gun().stockObj);
    finger->drag({0.05f, 0, 0.05f});
    EXPECT_TRUE(gun().upperObj->touchedDown) << "who takes hold of it now has the receiver";
}
