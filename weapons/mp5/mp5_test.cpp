/*
 * Plays the MP5 with scripted moves and checks its pins, its fire, its takedown and what the
 * tutorial shows. The hints table serves both the tests here and the shared ones for a guarded
 * hammer. The tests on the weapon start a game, move parts with the finger and compare phases,
 * shots or hints with what the controller's rules call for. One test stands apart: it reads a
 * drawing from text and looks for the mistakes that are reported, without playing a game.
 */
#include "core/game/tutorial_animation_controller.h"
#include "testing/obedient_finger.h"
#include "testing/scene_text.h"
#include "testing/weapon_test.h"
#include "weapons/common/guarded_hammer_test.h"
#include "weapons/mp5/game.h"

// The long attempt puts the whole weapon together, draws one pin again and then tries the
// magazine. That move is possible but must cost a penalty, since the pins belong to the finished
// step before it. The `undone` entry covers a stock put on while other parts are still to come.
WEAPON_TEST(mp5,
            {
                .weapon = "mp5",
                .reload = "magazine to attached; chargingHandle to inSlot 100%",
                .capacity = 30,
                .automatic = "selector to automatic",
                .safe = "selector to safe",
                .attempts =
                    {
                        {"the stock off with its pin in", GameStartMode::detaching, "", "stock to detached",
                         "stockPin must not be 'attached'"},
                        {"swinging the grip down with the stock on", GameStartMode::detaching,
                         "gripPin to detached", "grip to detached", "stock must not be in"},
                        {"the handguard off with its pin in", GameStartMode::firing, "",
                         "handguard to detached", "handguardPin must not be 'attached'"},
                        {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                         "chargingHandle to inSlot 100%", Attempt::penalised},
                        {"the locking piece past the carrier", GameStartMode::attaching,
                         "boltCarrier to attached 0%", "lockingPiece to attached", "boltCarrier must be off"},
                        {"the magazine in with a pin out again", GameStartMode::attaching,
                         "handguard to attached; handguardPin to attached; lockingPiece to attached; "
                         "firingPin to attached; bolt to attached; boltCarrier to attached 0%; "
                         "recoilSpring to attached; grip to attached; gripPin to attached; stock to "
                         "attached; stockPin to attached; gripPin to detached",
                         "magazine to attached", Attempt::penalised},
                    },
                .undone = {{.steps = 3,
                            .moves = "stock to attached",
                            .isAttaching = true,
                            .told = "First remove: Receiver cap"}},
            });

namespace {

class Mp5 : public WeaponTest {
protected:
    // The cast isn't checked at run time; it is right because the suite runs with `mp5Hints` and
    // so with this weapon's controller.
    mp5GameCtrl& gun() { return static_cast<mp5GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(mp5, Mp5, testing::Values(&mp5Hints));
// The shared tests for a hammer that the grip guards have their own fixture and need their own
// instantiation with the same hints.
INSTANTIATE_TEST_SUITE_P(mp5, GuardedHammer, testing::Values(&mp5Hints));

}  // namespace

// Holes 0, 1 and 2 are those of the stock, the grip and the handguard. The first game sets the
// three pins crosswise while assembling and must be won without a penalty.
TEST_P(Mp5, EveryPinFitsEveryHole) {
    start(GameStartMode::attaching);
    for (const char* moves : {"handguard to attached; stockPin to hole2",
                              "lockingPiece to attached; firingPin to attached; bolt to attached",
                              "boltCarrier to attached 0%; recoilSpring to attached",
                              "grip to attached; handguardPin to hole1; stock to attached; gripPin to hole0",
                              "magazine to attached"}) {
        ASSERT_EQ(finger->play(moves), "");
        ASSERT_EQ(game->penalty, 0) << moves << whereParts();
    }
    EXPECT_EQ(game->gameState, GameController::win);

    // The second game starts assembled and moves the pins round by one hole: the stock's to the
    // grip, the grip's to the handguard, the handguard's to the stock. The weapon must fire and
    // count as fully assembled all the same.
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("stockPin to detached; gripPin to detached; handguardPin to detached"), "");
    ASSERT_EQ(finger->play("stockPin to hole1; gripPin to hole2; handguardPin to hole0; " + hints().load), "")
        << whereParts();
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(game->field_strip_state, GameController::all_attached) << whereParts();
}

TEST_P(Mp5, ThePullDecidesBetweenOneShotAndMany) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("chargingHandle to inSlot 100%"), "");
    EXPECT_GT(pullTrigger(60), 5) << "a game begins with the selector on automatic";
    // The rate may lie between 750 and 850. It is read before the selector is moved, while the
    // burst is the last thing fired.
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 800, 50);
    // Cocked with the trigger held it does not fire until that is pulled again.
    ASSERT_EQ(finger->play("selector to single"), "");
    // Two pulls of the same length as the burst must give one shot each, so it is the selector
    // that ends the fire and not the time.
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_EQ(pullTrigger(60), 1);
}

TEST_P(Mp5, TheNotchHoldsTheBoltOpen) {
    start(GameStartMode::firing);
    // Draws the handle back, pushes it up by the given amount and lets go. The wait gives the
    // carrier time to run forward if the notch didn't catch it.
    const auto drawBack = [&](float upwards) {
        ASSERT_TRUE(finger->grab(*gun().chargeTubeObj));
        finger->drag({0.4f, 0, 0});
        finger->drag({0, 0, upwards});
        finger->letGo();
        finger->wait(60);
    };
    drawBack(0.01f);
    EXPECT_TRUE(gun().slideObj->isOnFirePosition()) << "it was hardly pushed upwards";
    // The same pull with a push of 0.3 and not 0.01 must catch. The carrier then stays more than
    // 95% open and the trigger does nothing.
    drawBack(0.3f);
    EXPECT_GT(gun().slideObj->getOpenPercent(), 0.95f);
    EXPECT_EQ(pullTrigger(20), 0);
    // Back in its slot the handle sets the carrier free, which closes and takes a round along, so
    // the next pull fires.
    ASSERT_EQ(finger->play("chargingHandle to inSlot"), "");
    finger->wait(30);
    EXPECT_TRUE(gun().slideObj->isOnFirePosition());
    EXPECT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::zatvor);
    EXPECT_GT(pullTrigger(20), 0);
}

// A shot drives an unpinned stock loose, and the next one throws out everything behind the bolt.
TEST_P(Mp5, AShotThrowsOutWhatALooseStockLetsGo) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; stockPin to detached"), "");
    // The first shot must loosen the stock but leave the carrier inside, which shows that the
    // damage comes in two stages.
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(gun().buttStockRootObj->AttachedPhase, DrawnStock::comingOff);
    EXPECT_EQ(gun().slideObj->AttachedPhase, ThrownCarrier::inside);
    // The second shot still counts as one. After it the stock, the spring and the carrier have all
    // to be loose, as nothing is left behind the bolt to stop them.
    EXPECT_EQ(pullTrigger(120), 1);
    for (const DetailDetachable* part :
         std::initializer_list<DetailDetachable*>{gun().buttStockRootObj, gun().recoilObj, gun().slideObj})
        EXPECT_EQ(part->AttachedPhase, DetailDetachable::loose) << part->object->name;
    // Parts that were thrown out must land where a finger can take them, or the weapon couldn't be
    // put together again.
    expectAllInReach();

    // The carrier goes in before its spring, because the spring asks for it, and the stock closes
    // the receiver behind both.
    ASSERT_EQ(finger->play("boltCarrier to attached 0%; recoilSpring to attached; stock to attached; "
                           "stockPin to attached; " +
                           hints().load),
              "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(gun().slideObj->AttachedPhase, ThrownCarrier::inside);
}

TEST_P(Mp5, TheStockComesOffOnceTheArmsOfTheButtAreClear) {
    start(GameStartMode::firing);
    // Measures from the seat to the end of the stock's way, which moves along with the butt, so it
    // has to be read anew after the butt was pushed in.
    const auto wayOff = [&] {
        const Object* seat = gun().buttStockRootObj->AttachedBounds;
        return glm::distance(seat->position(), seat->child(0)->position());
    };
    const float pulledOut = wayOff();
    ASSERT_TRUE(finger->grab(*gun().buttStockObj));
    finger->drag({-1, 0, 0});
    finger->letGo();
    finger->wait(30);
    EXPECT_EQ(gun().buttStockObj->state, 0);
    // With the butt pushed in its arms reach farther into the receiver, and the stock needs more
    // than three times the way to clear them.
    EXPECT_GT(wayOff(), 3 * pulledOut);
    // The longer way must still be passable in both directions, so the stock is taken off and put
    // back with the butt left pushed in.
    EXPECT_EQ(finger->play("stockPin to detached; stock to detached"), "");
    EXPECT_EQ(finger->play("stock to attached; stockPin to attached"), "");
}

TEST_P(Mp5, ACartridgeOnItsWayGoesBackIntoThePulledMagazine) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*gun().chargeTubeObj));
    finger->drag({0.4f, 0, 0});
    // The handle goes forward in small steps until a cartridge is on its way out of the magazine.
    // At most 60 steps of 0.01 make 0.6, more than the 0.4 it was drawn back, and the limit ends
    // the loop if no cartridge comes.
    for (int i = 0; i < 60 && gun().BulletEmmiterObj->state != BulletEmmiter::magazin; ++i)
        finger->drag({-0.01f, 0, 0});
    ASSERT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::magazin);
    const CartridgeSet& cartridges = *gun().magObj->MagazineBulletsObj;
    // The cartridge on its way has already left the count of 30. When the magazine is pulled it
    // must be added again and not be lost.
    EXPECT_EQ(cartridges.ammo_size, 29);
    ASSERT_EQ(finger->play("chargingHandle to inSlot 60% held; magazine to detached"), "");
    EXPECT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::emmited);
    EXPECT_EQ(cartridges.ammo_size, 30);
}

// The drawing alone decides what the selector does; it has to be told when that would be wrong.
TEST(Mp5Drawing, ATriggerThatFiresOnSafeIsAMistake) {
    // Each case replaces one limit of the trigger by a wrong one. A smaller angle allows a longer
    // pull here: 16 is too short for a single shot, while 6 reaches as far as automatic fire.
    const struct {
        const char* limits;
        const char* mistake;
    } cases[] = {
        {"safetyAngle: [0, 8, 0]", "on safe the trigger can be pulled far enough to fire"},
        {"singleAngle: [0, 16, 0]", "for single shots the trigger can't be pulled far enough"},
        {"singleAngle: [0, 6, 0]", "for single shots the trigger can be pulled as far as for automatic fire"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.limits);
        // The faulty limit is laid over the weapon's own drawing, so the rest of it stays valid
        // and the report can be searched for this mistake.
        const SceneText text(std::string("use: [mp5]\nparts:\n  trigger: {") + each.limits + "}\n");
        EXPECT_NE(text.report.toText().find(each.mistake), std::string::npos) << text.report.toText();
    }
}

// The hand that pulls at it presses its catch.
TEST_P(Mp5, TheMagazineIsShownToComeOutAndNotItsCatchToBePressed) {
    start(GameStartMode::tutorial_detach);
    // Pressing the catch by itself and waiting is the likely wrong turn. The hint must name the
    // magazine's move, because pulling at that already works the catch.
    ASSERT_TRUE(finger->grab(*scene->find("magazineCatch")->get<DetailController>()));
    finger->letGo();
    finger->wait(120);
    EXPECT_EQ(TutorClip::told(game->tutor_animation->shown()), "magazine to detached");
}

TEST_P(Mp5, APinDrawnTooEarlyIsShownBackBeforeTheMagazineComesOut) {
    start(GameStartMode::tutorial_detach);
    // The pin belongs to a later step. The hints must first have it put back and then lead through
    // the whole takedown to its end.
    ASSERT_EQ(finger->play("gripPin to detached"), "");
    EXPECT_EQ(followGhostsToTheEnd(*game, *finger), "") << whereParts();
}

TEST_P(Mp5, APinIsAskedForUntilItIsIn) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("gripPin to detached"), "");
    DetailController& pin = *scene->find("gripPin")->get<DetailController>();
    // The pin is dragged to and fro and let go each time, so it ends in changing places. After
    // each drag the first hint must still be for this pin and not for the next part.
    for (const float way : {0.3f, -0.3f, 0.3f, -0.3f}) {
        ASSERT_TRUE(finger->grab(pin));
        finger->drag({way, 0, 0});
        finger->letGoOfAll();
        finger->wait(60);
        ASSERT_FALSE(game->tutor_animation->shown().empty());
        EXPECT_EQ(game->tutor_animation->shown().front()->part, &pin) << "a hand has brought it half-way";
    }
}
