/*
 * Plays the MAC-11 as a hand would and checks what its parts do. The table below gives the shared
 * weapon test its moves; the tests after it cover what depends on how far a part is drawn, when it
 * is let go, or what a shot leaves behind. Each starts the game in a mode, moves parts by `play`
 * or by grabbing and dragging, lets time pass, and then reads phases and counts. `play` answers
 * with an empty string when its moves went through. Moves build on each other within a test, so
 * their order matters.
 */
#include "core/game/tutorial_animation_controller.h"
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"
#include "weapons/mac11/game.h"

// Moves are written as "part to phase", parted by semicolons. An attempt gives its name, the mode,
// the moves that prepare it, the move that is tried, and then either the refusal or what it costs.
// Capacity and shots for each pull are both 32, because on automatic one pull empties the
// magazine.
WEAPON_TEST(mac11,
            {
                .weapon = "mac11",
                .reload = "magazine to attached; bolt to onSear",
                .capacity = 32,
                .shotsPerPull = 32,
                .automatic = "selector to automatic",
                .safe = "safety to on",
                .attempts =
                    {
                        {"the upper receiver off with its pin in", GameStartMode::firing, "",
                         "upper to detached", "pin must be off"},
                        {"the pin out with its core in", GameStartMode::firing, "", "pin to detached",
                         "pinCore must be off"},
                        {"the handle out of the closed weapon", GameStartMode::firing, "",
                         "bolt to onSear; chargingHandle to detached", "can't be grasped"},
                        {"the upper receiver off before the magazine is out", GameStartMode::detaching,
                         "pinCore to detached; pin to detached", "upper to detached", Attempt::penalised},
                        {"cocking the bolt before the magazine is out", GameStartMode::detaching, "",
                         "bolt to onSear", Attempt::penalised},
                        {"drawing back a bolt that no sear holds", GameStartMode::detaching,
                         "magazine to detached; pinCore to detached; pin to detached; "
                         "upper to detached",
                         "bolt to attached 84%; chargingHandle to detached; bolt to detached",
                         Attempt::costsNothing},
                        {"the magazine out of a cocked weapon", GameStartMode::detaching, "bolt to onSear",
                         "magazine to detached", Attempt::penalised},
                    },
                .undone = {{.steps = 1,
                            .moves = "bolt to takingOut; bolt to attached 0%; upper to attached; "
                                     "upper to detached",
                            .isAttaching = true,
                            .told = "First draw back: Bolt"}},
            });

namespace {

class Mac11 : public WeaponTest {
protected:
    mac11GameCtrl& gun() { return static_cast<mac11GameCtrl&>(*game); }
    FlameEmmiter::FlashType flash() { return gun().BulletFiredObj->FlameEmmiterObj->flashType; }
};

// `gun()` casts without a check, so these hints must be those of a game that is a mac11GameCtrl.
INSTANTIATE_TEST_SUITE_P(mac11, Mac11, testing::Values(&mac11Hints));

}  // namespace

TEST_P(Mac11, FiresVeryFastOrOneShotForEachPull) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to onSear"), "");
    EXPECT_GT(pullTrigger(60), 10);
    // Anything from 1100 to 1300 passes.
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 1200, 100);
    ASSERT_EQ(finger->play("selector to single"), "");
    struct Case {
        float letBack;  // as a share of the trigger's way
        int shots;
    };
    // The burst is wiped from the count. It isn't cleared again between the cases, so `shots` is a
    // running total.
    gun().BulletFiredObj->FireCount = 0;
    // Let back by 0 the trigger stays pulled and gives the first shot. Let back by half and pulled
    // again it gives none, so the total stays 1. Only the full way back makes it 2.
    for (const Case& c : {Case{0, 1}, Case{0.5f, 1}, Case{1, 2}}) {
        finger->turn(*gun().triggerObj, c.letBack);
        finger->turn(*gun().triggerObj, 0);
        finger->wait(30);
        EXPECT_EQ(gun().BulletFiredObj->FireCount, c.shots) << "let back by " << c.letBack;
    }
}

TEST_P(Mac11, ABoltLedHomeDoesNotFireAndThrowsItsCartridgeOutLive) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*gun().boltObj));
    finger->drag({-0.29f, 0, 0});
    // Farther forward than it was drawn back, 0.6 against 0.29, so the hand stays on the bolt
    // until it is home.
    finger->drag({0.6f, 0, 0});
    finger->letGo();
    finger->wait(30);
    EXPECT_EQ(gun().BulletFiredObj->FireCount, 0);
    ASSERT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::zatvor);
    ASSERT_EQ(finger->play("bolt to onSear"), "");
    EXPECT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::emmited);
    // 31 of 32: the bolt took one along on its way home, and cocking it throws that one out
    // without taking another.
    EXPECT_EQ(gun().magObj->count(), 31);
}

TEST_P(Mac11, ABoltDrawnBackALittleOverALiveRoundFiresItWhenLetGo) {
    start(GameStartMode::firing);
    // Sets up the live round directly, where the test above leads it in by hand.
    gun().BulletEmmiterObj->OnZatvor();
    ASSERT_EQ(finger->play("bolt to attached 20%"), "");
    finger->wait(10);
    EXPECT_EQ(gun().BulletFiredObj->FireCount, 1);
}

TEST_P(Mac11, PutTogetherABoltDrawnBackForItsHandleStaysIn) {
    start(GameStartMode::tutorial_attach);
    ASSERT_EQ(finger->play("stock to attached; bolt to attached 0%"), "");
    // The hints need time to follow the bolt: closed, it leaves no room for the handle, so the
    // bolt itself must be hinted again.
    finger->wait(60);
    ASSERT_TRUE(game->tutor_animation->isHinted(*gun().boltObj)) << "its handle doesn't fit there";
    ASSERT_TRUE(finger->grab(*gun().boltObj));
    finger->drag({-0.8f, 0, 0});
    finger->letGo();
    // Time enough for a bolt that doesn't stay to slide home. That the hint has passed on to the
    // handle shows that it stayed back.
    finger->wait(60);
    EXPECT_TRUE(game->tutor_animation->isHinted(*gun().chargeHandleObj)) << whereParts();
    EXPECT_EQ(finger->play("chargingHandle to attached"), "");
}

TEST_P(Mac11, OnSafeItCantBeCocked) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("safety to on"), "");
    EXPECT_NE(finger->play("bolt to onSear"), "");
    EXPECT_LT(gun().boltObj->getOpenPercent(), 0.3f);
    // The same move now goes through, so it was the safety that refused it.
    ASSERT_EQ(finger->play("safety to off; bolt to onSear"), "");
}

TEST_P(Mac11, AShotThrowsOffASilencerThatIsOffItsThread) {
    start(GameStartMode::firing);
    // On single each pull gives one shot, so the silencer can be looked at between the shots.
    ASSERT_EQ(finger->play("selector to single; silencer to attached; bolt to onSear"), "");
    finger->wait(60);
    EXPECT_EQ(pullTrigger(30), 1);
    // On its thread it outlasts the shot; unscrewed, the next one throws it off and the flash is
    // the plain one again.
    EXPECT_EQ(gun().silencerObj->AttachedPhase, MuzzleDevice::onThread);
    EXPECT_EQ(flash(), FlameEmmiter::Silencer);
    unscrew("silencer");
    EXPECT_EQ(pullTrigger(30), 1);
    EXPECT_EQ(gun().silencerObj->AttachedPhase, DetailDetachable::loose);
    EXPECT_EQ(flash(), FlameEmmiter::Default);
}

TEST_P(Mac11, TheStockLocksInTwoPlacesAndComesOffBeyondTheOuterOne) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("stock to pushedIn"), "");
    ASSERT_EQ(finger->play("stock to attached"), "") << "it stops where it is drawn out";
    // Locking ends the grip, so the same drag can't carry the stock on past its outer place.
    EXPECT_FALSE(gun().stockObj->touchedDown);
    ASSERT_TRUE(finger->grab(*gun().stockObj));
    // A short push inwards frees the lock but doesn't go far enough to arm it again. That is why
    // the long pull that follows passes the outer place without being caught.
    finger->drag({0.1f, 0, 0});
    EXPECT_EQ(gun().stockObj->AttachedPhase, mac11Stock::sliding);
    finger->drag({-0.5f, 0, 0});
    EXPECT_EQ(gun().stockObj->AttachedPhase, DetailDetachable::loose) << "drawn straight through";
}

TEST_P(Mac11, ItsLockedStockStaysWhereItIsHoweverAHandDrawsAtIt) {
    start(GameStartMode::firing);
    mac11Stock& stock = *gun().stockObj;
    const Vec3 out = DetailController::alongPath(stock.PushBounds);
    for (const float way : {0.7f, -0.4f}) {
        // Held at a point half the push path inwards from its origin, not at the origin itself.
        finger->grabAt(stock, stock.object->position() - out / 2.0f);
        // 0.7 draws outwards, towards coming off, and -0.4 pushes inwards, towards sliding. The
        // stock must end drawn out both times, so the second pull starts where the first did.
        finger->drag(glm::normalize(out) * way);
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_EQ(stock.AttachedPhase, mac11Stock::drawnOut) << way;
    }
}

// Before the stock, and as far as it goes.
TEST_P(Mac11, ABoltPutInTooEarlyIsLedToItsHandle) {
    start(GameStartMode::tutorial_attach);
    ASSERT_EQ(finger->play("bolt to takingOut 0%"), "");
    // From here only the hints are followed, so they alone must lead out of the wrong order. An
    // empty answer means they reached the end.
    EXPECT_EQ(followGhostsToTheEnd(*game, *finger), "") << whereParts();
}
