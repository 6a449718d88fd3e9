#include "core/game/gui_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/root_detail.h"
#include "testing/weapon_test.h"
#include "weapons/common/carrier_group_test.h"
#include "weapons/common/guarded_hammer_test.h"
#include "weapons/g36/game.h"

WEAPON_TEST(g36,
            {
                .weapon = "g36",
                .reload = "magazine to attached; boltCarrier to attached 90%",
                .capacity = 30,
                .automatic = "selector to automatic",
                .safe = "selector to safe",
                .attempts =
                    {
                        {"the grip with one of its pins in", GameStartMode::detaching,
                         "magazine to detached; frontPin to detached", "lower to detached",
                         "rearPin must not be 'attached'"},
                        {"the recoil spring with the stock unfolded", GameStartMode::detaching,
                         "rearPin to detached", "recoilSpring to detached", "stock must not be 'unfolded'"},
                        {"the gas piston from behind its rod", GameStartMode::firing,
                         "handguardPin to detached; handguard to detached", "gasPiston to detached",
                         "opRod must not be in"},
                        {"the firing pin without the cam pin", GameStartMode::attaching, "bolt to attached",
                         "firingPin to attached", "camPin must be in"},
                        {"the gas system before the carrier", GameStartMode::detaching, "",
                         "handguardPin to detached; handguard to detached", Attempt::penalised},
                        {"the bolt in with the handguard unpinned again", GameStartMode::attaching,
                         "gasPiston to attached; opRod to attached; handguard to attached; handguardPin to "
                         "attached; handguardPin to detached",
                         "bolt to attached; camPin to attached; firingPin to attached; retainingPin to "
                         "attached",
                         Attempt::penalised},
                    },
                .undone = {{.steps = 2,
                            .moves = "handguardPin to detached",
                            .isAttaching = true,
                            .told = "First fit: Handguard pin"}},
            });

namespace {

class G36 : public WeaponTest {
protected:
    g36GameCtrl& rifle() { return static_cast<g36GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(g36, G36, testing::Values(&g36Hints));
INSTANTIATE_TEST_SUITE_P(g36, GuardedHammer, testing::Values(&g36Hints));
INSTANTIATE_TEST_SUITE_P(g36, CarrierWithWindows, testing::Values(&g36Hints));

}  // namespace

TEST_P(G36, AParkedPinStaysInItsHoleWhileTheStockFolds) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("handguardPin to hole3"), "") << whereParts();
    const auto placeInStock = [&] {
        const Object& stock = *rifle().buttstockObj->object;
        return glm::inverse(stock.rotation()) * (rifle().PinObj3->object->position() - stock.position());
    };
    const Vec3 before = placeInStock();
    ASSERT_EQ(finger->play("stock to folded"), "");
    EXPECT_LT(glm::distance(placeInStock(), before), 0.01f);
    ASSERT_EQ(finger->play("stock to unfolded; handguardPin to attached"), "") << whereParts();
    EXPECT_EQ(game->field_strip_state, GameController::all_attached) << whereParts();
}

TEST_P(G36, AShotThrowsOutTheSpringThatNothingHolds) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; rearPin to detached; stock to folded"), "");
    EXPECT_EQ(pullTrigger(120), 1);
    EXPECT_EQ(rifle().recoilObj->AttachedPhase, DetailDetachable::loose);
    EXPECT_EQ(rifle().slideObj->AttachedPhase, DetailDetachable::loose);
    expectAllInReach();

    ASSERT_EQ(finger->play("boltCarrier to attached 0%; recoilSpring to attached; stock to unfolded; "
                           "rearPin to attached; " +
                           hints().load),
              "")
        << whereParts();
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().slideObj->AttachedPhase, ThrownCarrier::inside);
}

TEST_P(G36, WhatTheGasReachesMoves) {
    const std::string open = "; handguardPin to detached; handguard to detached";
    const struct {
        std::string before;
        bool moves;
        int piston;
    } cases[] = {
        {"", true, GasPiston::inside},
        {open, true, GasPiston::inside},
        {open + "; opRod to detached", false, DetailDetachable::loose},
        {open + "; opRod to detached; handguard to attached", false, GasPiston::inside},
        {open + "; opRod to detached; gasPiston to detached", false, DetailDetachable::loose},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.before);
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play(hints().load + c.before), "") << whereParts();
        EXPECT_EQ(pullTrigger(120), 1);
        EXPECT_EQ(rifle().BulletEmmiterObj->isFired, !c.moves) << "a case that stays in the chamber";
        EXPECT_EQ(rifle().pistonObj->AttachedPhase, c.piston);
        expectAllInReach();
    }
}

TEST_P(G36, TheHandleSwingsOutToTheSideThatShows) {
    start(GameStartMode::firing);
    for (const bool isFlipped : {false, true}) {
        SCOPED_TRACE(isFlipped);
        if (rifle().rootDetail->isFlipped != isFlipped) game->FlipRootDetail();
        finger->wait(60);
        ASSERT_TRUE(finger->grab(*rifle().slideObj));
        finger->wait(30);
        EXPECT_GT(rifle().handlerObj->object->right().y, 0.95f) << "up from the table";
        finger->letGo();
        finger->wait(30);
        EXPECT_NEAR(rifle().handlerObj->object->right().y, 0, 0.05f);
    }
}

TEST_P(G36, TheFiringPinIsReachedThroughTheWindowsOfTheCarrier) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("bolt to attached; camPin to attached; firingPin to attached"), "")
        << whereParts();
    if (!rifle().rootDetail->isFlipped) game->FlipRootDetail();
    finger->wait(60);
    const auto pinSeat = [&] { return rifle().strikerPinObj->AttachedBounds[0]->position(); };
    // A millimetre: the striker's point lies 78 ahead of the retaining pin.
    const float size = glm::distance(rifle().strikerObj->object->position(), pinSeat()) / 78;
    for (const float side : {-300.0f, 300.0f}) {  // seen askew from the left and the right
        ASSERT_TRUE(finger->grab(*rifle().slideObj));
        finger->carry(*rifle().slideObj, Vec3(side, 0, 110) * size);
        finger->letGo();
        finger->wait(60);
        const Vec3 along = glm::normalize(rifle().strikerObj->object->position() - pinSeat());
        for (const float ahead : {-14.0f, 11.0f}) {  // of the retaining pin
            SCOPED_TRACE(std::to_string(side) + " " + std::to_string(ahead));
            const Vec3 window = pinSeat() + (along * ahead + Vec3(0, 12, 0)) * size;
            EXPECT_TRUE(finger->grabAt(*rifle().strikerObj, window));
            finger->letGo();
            finger->wait(10);
        }
    }
}

TEST_P(G36, FiresItsRate) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; " + hints().automatic), "");
    pullTrigger(60);
    EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 750, 60);
}

TEST_P(G36, APinJustDrawnGoesStraightIntoAnotherHole) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("frontPin to detached"), "");
    WorkingPin& pin = *rifle().PinObj1;
    ASSERT_TRUE(finger->grab(pin));
    for (int i = 0; i < 120 && !pin.isOff(); ++i)
        finger->wait();
    ASSERT_TRUE(pin.touchedDown);
    finger->carry(pin, pin.AttachedBounds[g36GameCtrl::front]->child(0)->position());
    EXPECT_EQ(pin.AttachedPhase, g36GameCtrl::front);
}

TEST_P(G36, TurnedOverItAsksToBeTurnedBackBeforeItsStockFolds) {
    start(GameStartMode::tutorial_detach);
    const auto clips = game->tutor_animation->detachingClips();
    for (size_t i = 0; i < 3; ++i)
        ASSERT_EQ(finger->play(clips[i]), "");
    finger->wait(60);
    const std::string asked = game->guiCtrl->txtTutorHelp->text;
    game->FlipRootDetail();
    finger->wait(60);
    EXPECT_EQ(game->guiCtrl->txtTutorHelp->text, "First turn the weapon over") << "before any try in vain";
    EXPECT_NE(finger->play("stock to folded"), "") << "it lies on that side";
    finger->wait(60);
    EXPECT_EQ(game->guiCtrl->txtTutorHelp->text, "First turn the weapon over");
    game->FlipRootDetail();
    finger->wait(60);
    EXPECT_EQ(game->guiCtrl->txtTutorHelp->text, asked);
    EXPECT_EQ(finger->play("stock to folded"), "");
}

TEST_P(G36, TheStockGoesOnToWhereAHandHasClearlySwungIt) {
    struct {
        const char* from;
        float pull;
        const char* wanted;
    } const cases[] = {{"unfolded", 0.25f, "unfolded"},
                       {"unfolded", 0.5f, "folded"},
                       {"folded", -0.1f, "folded"},
                       {"folded", -0.5f, "unfolded"}};
    start(GameStartMode::firing);
    DetailController& stock = *rifle().buttstockObj;
    for (const auto& [from, pull, wanted] : cases) {
        if (stock.way().current().name != from) {
            ASSERT_EQ(finger->play(std::string("stock to ") + from), "");
            finger->letGoOfAll();
        }
        ASSERT_TRUE(finger->grab(stock));
        finger->drag({pull, 0, 0});
        EXPECT_EQ(stock.way().current().name, "swinging") << "still held";
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_EQ(stock.way().current().name, wanted) << from << " " << pull;
    }
}
