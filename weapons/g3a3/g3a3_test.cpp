#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/common/guarded_hammer_test.h"
#include "weapons/g3a3/game.h"

WEAPON_TEST(g3a3, {
                      .weapon = "g3a3",
                      .reload = "magazine to attached; chargingHandle to inSlot 100%",
                      .capacity = 20,
                      .automatic = "selector to automatic",
                      .safe = "selector to safe",
                      .attempts =
                          {
                              {"the stock off with one pin in", GameStartMode::detaching,
                               "lowerStockPin to detached", "stock to detached",
                               "upperStockPin must not be 'hole0' or 'attached'"},
                              {"swinging the grip down with the stock on", GameStartMode::detaching,
                               "gripPin to detached", "grip to detached", "stock must not be in"},
                              {"the carrier in without its bolt head", GameStartMode::attaching, "",
                               "boltCarrier to attached", "bolt must be in"},
                              {"clearing the chamber before the magazine is out", GameStartMode::detaching,
                               "", "chargingHandle to inSlot 100%", Attempt::penalised},
                          },
                      .undone = {{.steps = 2,
                                  .moves = "stock to attached",
                                  .isAttaching = true,
                                  .told = "First remove: Stock"},
                                 {.steps = 2,
                                  .moves = "upperStockPin to hole2; lowerStockPin to hole3; "
                                           "stock to detached",
                                  .told = "</color>Hold the pin of the grip until it is out"}},
                  });

namespace {

class G3a3 : public WeaponTest {
protected:
    g3a3GameCtrl& rifle() { return static_cast<g3a3GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(g3a3, G3a3, testing::Values(&g3a3Hints));
INSTANTIATE_TEST_SUITE_P(g3a3, GuardedHammer, testing::Values(&g3a3Hints));

}  // namespace

TEST_P(G3a3, EitherPinFitsEitherHole) {
    start(GameStartMode::attaching);
    for (const char* moves :
         {"handguard to attached; gripPin to hole0",
          "firingPin to attached; lockingPiece to attached; bolt to attached; boltCarrier to attached 0%",
          "grip to attached; handguardPin to hole1; stock to attached",
          "lowerStockPin to hole1; upperStockPin to hole0", "magazine to attached"}) {
        ASSERT_EQ(finger->play(moves), "");
        ASSERT_EQ(game->penalty, 0) << moves << whereParts();
    }
    EXPECT_EQ(game->gameState, GameController::win);

    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("lowerStockPin to detached; upperStockPin to hole0; lowerStockPin to hole1; " +
                           hints().load),
              "")
        << whereParts();
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(game->field_strip_state, GameController::all_attached) << whereParts();
}

TEST_P(G3a3, AParkedPinGoesWithTheStock) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("lowerStockPin to hole2; upperStockPin to hole3"), "") << whereParts();
    const auto placeInStock = [&] {
        const Object& stock = *rifle().stockObj->object;
        return glm::inverse(stock.rotation()) * (rifle().pin3Obj->object->position() - stock.position());
    };
    const Vec3 before = placeInStock();
    ASSERT_EQ(finger->play("stock to detached"), "");
    EXPECT_LT(glm::distance(placeInStock(), before), 0.01f);
    EXPECT_EQ(rifle().pin3Obj->AttachedPhase, g3a3GameCtrl::frontStore);
    ASSERT_EQ(finger->play("stock to attached; upperStockPin to attached; lowerStockPin to attached"), "")
        << whereParts();
    EXPECT_EQ(game->field_strip_state, GameController::all_attached) << whereParts();
}

TEST_P(G3a3, AShotThrowsOutWhatALooseStockLetsGo) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; lowerStockPin to detached; upperStockPin to detached"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().stockObj->AttachedPhase, DrawnStock::comingOff);
    EXPECT_EQ(pullTrigger(120), 1);
    EXPECT_EQ(rifle().stockObj->AttachedPhase, DetailDetachable::loose);
    EXPECT_EQ(rifle().slideObj->AttachedPhase, ThrownCarrier::inside) << "the shot is spent on the stock";
    ASSERT_EQ(finger->play("boltCarrier to attached 0%"), "");
    EXPECT_EQ(pullTrigger(120), 1);
    EXPECT_EQ(rifle().slideObj->AttachedPhase, DetailDetachable::loose);
    expectAllInReach();

    ASSERT_EQ(finger->play("boltCarrier to attached 0%; stock to attached; upperStockPin to attached; "
                           "lowerStockPin to attached; " +
                           hints().load),
              "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().slideObj->AttachedPhase, ThrownCarrier::inside);
}

TEST_P(G3a3, TheLeverStandsOutWhileItHoldsTheBoltOpen) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*rifle().slidePusherObj));
    finger->drag({0.45f, 0, 0});
    finger->drag({0, 0, 0.3f});
    finger->letGo();
    finger->wait(60);
    EXPECT_GT(rifle().slideObj->getOpenPercent(), 0.95f);
    EXPECT_GT(rifle().slidePusherLeverObj->travelled(), 0.99f);
    ASSERT_EQ(finger->play("chargingHandle to inSlot"), "");
    finger->wait(60);
    EXPECT_TRUE(rifle().slideObj->isOnFirePosition());
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::zatvor);
    EXPECT_LT(rifle().slidePusherLeverObj->travelled(), 0.01f);
}

TEST_P(G3a3, FiresItsRate) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; " + hints().automatic), "");
    pullTrigger(60);
    EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 550, 40);
}

TEST_P(G3a3, TheSearStaysDrawnUntilTheToothOfTheFallingHammerHasPassed) {
    constexpr float kPassed = 62;  // degrees
    int passing = 0;
    int risen = 0;
    fireSlowly([&] {
        const auto& sear = *scene->find("sear")->get<PullSear>();
        const float drawn = sear.getFromToAnglePercentRotation(1);
        const bool isFalling =
            sear.hammer->CockedState == PulledHammer::free && sear.trigger->triggeredPercent > sear.oncePast;
        if (!isFalling || shots() > 0) return;
        if (sear.hammer->object->localEuler().y > kPassed) {
            ++passing;
            EXPECT_GT(drawn, sear.oncePast);
        } else {
            ++risen;
            EXPECT_LT(drawn, 0.01f);
        }
    });
    EXPECT_GT(passing, 0);
    EXPECT_GT(risen, 0);
}

TEST_P(G3a3, WhoTurnsItsSelectorOnceTooOftenDoesntTakeOffTheGrip) {
    start(GameStartMode::firing);
    auto& selector = *scene->find("selector")->get<FireSelector>();
    const Vec3 place = solidBounds(*selector.object).centre();
    ASSERT_EQ(finger->play("selector to safe"), "");
    finger->grabAt(selector, place);  // where it was
    ASSERT_TRUE(selector.touchedDown);
    finger->drag({0.2f, 0, 0.12f});
    finger->letGoOfAll();
    finger->wait(90);
    EXPECT_TRUE(in(rifle().lowerObj)());
}
