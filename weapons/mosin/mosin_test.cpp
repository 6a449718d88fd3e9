/*
 * Plays moves on the rifle with a simulated finger or mouse and checks what the parts, the
 * cartridges and the game make of them. The hints at the top give shared tests the rifle's own
 * moves and the attempts that must be refused, penalised or forgiven. The tests below them cover
 * what is peculiar to this rifle: cut-off, open magazine, cocking by hand, and a bolt that leaves
 * past the trigger. Each one calls start() with a mode before it plays, and a play that succeeds
 * returns an empty text.
 */
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/root_detail.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "testing/hurried_hand.h"
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"
#include "weapons/mosin/game.h"

// An attempt reads: its name, the mode, the moves that prepare it, the move that is tried, and
// what must come of it. That last one is either the text of the refusal or a mark for its cost.
// The texts come from the conditions of the game, so rewording one there breaks the attempt here.
WEAPON_TEST(mosin, {
                       .weapon = "mosin",
                       .refill = nullptr,
                       .reload = "bolt to drawn 100%; stripperClip to seated; stripperClip pushed 5 times; "
                                 "stripperClip to detached; bolt to closed",
                       .between = "bolt to drawn 100%; bolt to closed",
                       .capacity = 4,
                       .refilled = 5,
                       .safe = "cockingPiece to safety",
                       .opens = "bolt to drawn 100%",
                       .attempts =
                           {
                               {"the bolt past the sear", GameStartMode::detaching, "bolt to drawn 100%",
                                "bolt to detached", "the trigger must be pulled"},
                               {"the bayonet before the bolt", GameStartMode::detaching, "",
                                "bayonet to detached", Attempt::penalised},
                               {"the connector before the cocking piece is free", GameStartMode::detaching,
                                "bolt to drawn 100%; trigger to pulled held; bolt to detached",
                                "connector to detached", "cockingPiece must be 'free'"},
                               {"the firing pin without its spring", GameStartMode::attaching, "",
                                "firingPin to attached", "mainspring must be in"},
                               {"lifting the handle on safe", GameStartMode::firing, "cockingPiece to safety",
                                "bolt to drawn", "cockingPiece must not be 'presafety' or 'safety'"},
                               {"a cocking piece that is free again", GameStartMode::attaching,
                                "mainspring to attached; firingPin to attached; cockingPiece to free; "
                                "boltHead to attached; connector to attached; cockingPiece to attached",
                                "cockingPiece to free; floorplate to attached; cleaningRod to attached",
                                Attempt::costsNothing},
                               {"the clip under the sight", GameStartMode::firing,
                                "opticalSight to attached; bolt to drawn 100%", "stripperClip to seated",
                                "opticalSight must be off"},
                           },
                   });

namespace {

class Mosin : public WeaponTest {
protected:
    // The cast is unchecked. It holds because this suite is instantiated with the hints of the
    // Mosin alone.
    MosinGameCtrl& rifle() { return static_cast<MosinGameCtrl&>(*game); }
    int inMagazine() { return rifle().magBulletsObj->ammo_size; }
    // Every live cartridge that there is.
    int countCartridges() {
        // Adds up the rounds in the rifle, those in the clip, and the loose shells of the port's
        // pool. A shell of the pool counts when it is active and not yet fired, so spent cases are
        // left out.
        int count = rounds() + rifle().ammoClipObj->ammo_size;
        for (const BulletShell* shell : rifle().BulletInserterObj->bulletPoolObj->shells())
            count += shell->object->isActive() && !shell->isBulletFired;
        return count;
    }
};

INSTANTIATE_TEST_SUITE_P(mosin, Mosin, testing::Values(&mosinHints));

}  // namespace

// Drawn to 0% is not closed: the bolt is forward but its handle still up, so the cut-off keeps
// holding. The first stroke forward takes one and leaves 3. The second throws that one out and
// finds nothing risen, so 3 remain. Once the bolt has been closed the next cartridge rises, and
// the stroke after that leaves 2.
TEST_P(Mosin, TheCutOffHoldsTheNextCartridgeUntilTheHandleIsDown) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to drawn 100%; bolt to drawn 0%"), "");
    ASSERT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::zatvor);
    EXPECT_EQ(inMagazine(), 3);
    ASSERT_EQ(finger->play("bolt to drawn 100%; bolt to drawn 0%"), "");
    EXPECT_EQ(inMagazine(), 3) << "the first one was thrown out, and no other rose";
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::emmited);
    ASSERT_EQ(finger->play("bolt to drawn 100%"), "");
    // The port is barred while the cut-off holds and the feeding state is emmited, and both are
    // true at this point.
    EXPECT_FALSE(finger->grab(*rifle().BulletInserterObj)) << "it is out of reach";
    ASSERT_EQ(finger->play("bolt to closed; bolt to drawn 100%"), "");
    EXPECT_TRUE(finger->grab(*rifle().BulletInserterObj));
    // The finger must be free again before it can work the bolt.
    finger->letGo();
    ASSERT_EQ(finger->play("bolt to drawn 0%"), "");
    EXPECT_EQ(inMagazine(), 2);
}

TEST_P(Mosin, LosesNoCartridgeAndMakesNone) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to drawn 100%"), "");
    // The reference is taken with the bolt already open, so what the opening itself throws out
    // does not disturb the count.
    const int all = countCartridges();
    // Going back to 40% and drawing again must neither feed a cartridge twice nor drop one. The
    // clip then adds one to the magazine, which is merely moved and not made.
    for (const char* moves : {"bolt to drawn 40%", "bolt to drawn 100%", "stripperClip to seated",
                              "stripperClip pushed 1 times", "stripperClip to detached"}) {
        ASSERT_EQ(finger->play(moves), "");
        EXPECT_EQ(countCartridges(), all) << moves;
    }
    // Four were in it and the clip gave one. With the floorplate open the magazine then empties
    // down to 1, while the sum stays the same because the fallen ones lie about as live shells.
    ASSERT_EQ(inMagazine(), 5);
    ASSERT_EQ(finger->play("floorplate to detached"), "");
    finger->wait(120);
    EXPECT_EQ(inMagazine(), 1) << "the top one stays under the lips";
    EXPECT_EQ(countCartridges(), all);
    const CartridgePool& pool = *rifle().BulletInserterObj->bulletPoolObj;
    const Object& frame = *rifle().rootDetail->object;
    for (size_t i = 0; i < static_cast<size_t>(pool.bulletCount); ++i) {
        const Object& shell = *pool.shells()[i]->object;
        // Shells that wait unused in the pool are passed over.
        if (!shell.isActive()) continue;
        // The distance from the magazine is measured along the frame's forward axis, and a
        // negative value is on the side of the floorplate.
        EXPECT_LT(glm::dot(shell.position() - rifle().magBulletsObj->object->position(), frame.forward()), 0)
            << "they fall out at the bottom";
    }
}

// The port empties an open magazine while more than one cartridge is in it. One loaded from above
// therefore makes two for a moment, and the count must come back to 1.
TEST_P(Mosin, AnOpenMagazineHoldsJustItsTopCartridge) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to drawn 100%; floorplate to detached"), "");
    for (const char* moves : {"", "loadingPort loaded 1 times"}) {
        ASSERT_EQ(finger->play(moves), "");
        finger->wait(120);
        EXPECT_EQ(inMagazine(), 1) << moves;
    }
    ASSERT_EQ(finger->play("bolt to closed"), "");
    // The one that stayed under the lips can still be chambered and fired.
    EXPECT_EQ(pullTrigger(20), 1);
}

// After a shot the case stays in the chamber and the piece is down. Drawn back by hand it must
// stay on the sear, and the next pull must drop it without a shot.
TEST_P(Mosin, IsCockedAgainByHand) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_EQ(pullTrigger(20), 1);
    MosinBoltHammer& piece = *rifle().boltHammerObj;
    ASSERT_FALSE(piece.isCocked);
    ASSERT_EQ(finger->bring({&piece, MosinBoltHammer::inside, 0.9f, true}), "");
    // The finger lets go before the check, so that it is the sear that holds the piece and not the
    // hand.
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_TRUE(piece.isCocked);
    EXPECT_EQ(pullTrigger(20), 0) << "there is but a spent case before it";
    EXPECT_FALSE(piece.isCocked);
}

TEST_P(Mosin, OneFingerTakesTheBoltOutByTheTrigger) {
    // These are the two places where the trigger takes the bolt along: at its rear stop, and
    // already on its way out by less than half. The 10% lies well within the 50% that it reaches.
    for (const char* before :
         {"bolt to drawn 100%", "bolt to drawn 100%; trigger to pulled held; bolt to comingOut 10%"}) {
        start(GameStartMode::detaching);
        ASSERT_EQ(finger->play(before), "");
        ASSERT_TRUE(finger->grab(*rifle().triggerObj));
        // The root's right is rearwards for this rifle. A drag the other way would not take the
        // bolt along.
        finger->drag(rifle().rootDetail->object->right() * 2.0f);
        EXPECT_TRUE(off(rifle().boltLeverObj)()) << before;
    }
}

// The mouse has no second finger that could keep it pulled. Whoever clicks on it with the bolt half open
// wants a shot.
TEST_P(Mosin, ATappedTriggerWaitsForTheBoltThatIsDrawnRightBackAndFiresNothing) {
    struct Case {
        const char* before;
        bool isKept;
        bool isDrawn;  // then; else closed
    };
    // With the bolt right back a click keeps the trigger down, and then the bolt can leave by a
    // pull or be closed. At 50% the click is not kept, so even a pull to the rear must leave the
    // bolt on the rifle.
    for (const Case& c : {Case{"bolt to drawn 100%", true, true},
                          {"bolt to drawn 100%", true, false},
                          {"bolt to drawn 50%", false, true}}) {
        SCOPED_TRACE(std::string(c.before) + (c.isDrawn ? ", drawn" : ", closed"));
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play(c.before), "");
        // Clears what the round before has left, such as the handheld flag that is set at its end.
        // The click has to come from a mouse.
        input() = Input();
        ASSERT_TRUE(HurriedHand(*scene, {.pictures = 60, .beyond = 0}).click(*rifle().triggerObj));
        EXPECT_EQ(rifle().triggerObj->touchedDown, c.isKept);
        const Camera& eye = *scene->findOne<Camera>();
        const Vec3 from = solidBounds(*rifle().boltLeverObj->object).centre();
        const Vec3 rear = rifle().rootDetail->object->right();
        // Drawn means one unit to the rear. Closed means 1.5 forwards and 0.7 down along z, so
        // that the same stroke pushes the bolt home and turns its handle.
        const Vec3 to = from + (c.isDrawn ? rear : Vec3(0, 0, -0.7f) - rear * 1.5f);
        constexpr int kQuick = 15;
        // The pointer travels in 16 pictures, from 0 to 15. The button goes down in the first and
        // is held in all of them, as in one quick drag.
        for (int i = 0; i <= kQuick; ++i) {
            input().mousePosition = Vec2(eye.toScreen(glm::mix(from, to, static_cast<float>(i) / kQuick)));
            input().left = {.down = i == 0, .held = true};
            finger->wait();
        }
        input().left = {.up = true};
        finger->wait(60);
        // Whatever the bolt has done, a kept trigger must be let go by now, and closing the bolt
        // under it must not have fired.
        EXPECT_FALSE(rifle().triggerObj->touchedDown);
        EXPECT_EQ(off(rifle().boltLeverObj)(), c.isKept && c.isDrawn);
        EXPECT_EQ(shots(), 0);
        input().handheld = true;
        if (!c.isDrawn) {
            // A bolt that was closed has chambered a round and left the piece cocked, so a pull of
            // its own gives one shot.
            EXPECT_EQ(pullTrigger(20), 1);
        }
    }
}

// The bolt goes on only while the cocking piece is in. Any text from the last play means that the
// move was refused.
TEST_P(Mosin, ABoltWithItsCockingPieceFreeStaysOut) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("bolt to drawn 100%; trigger to pulled held; bolt to detached"), "");
    ASSERT_EQ(finger->play("cockingPiece to free"), "");
    EXPECT_NE(finger->play("bolt to closed"), "");
}

// Put back just as far as comingOut and let go, the bolt has to settle at drawn and not run home
// by itself.
TEST_P(Mosin, ABoltPutBackWaitsForAHandToCloseIt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to drawn 100%; trigger to pulled held; bolt to detached"), "");
    ASSERT_EQ(finger->play("bolt to comingOut"), "");
    finger->letGoOfAll();
    finger->wait(120);
    EXPECT_EQ(rifle().boltLeverObj->AttachedPhase, TurnBolt::drawn);
    EXPECT_EQ(finger->play("bolt to closed"), "");
}

// Playing the first clip takes the bolt out, and the moves after it undo that. The tutorial must
// start over with the bolt and not go on to the bayonet.
TEST_P(Mosin, ABoltThatWasPutBackAndClosedIsFirstDrawnBack) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play(game->tutor_animation->detachingClips().front()), "");
    ASSERT_EQ(finger->play("bolt to closed"), "");
    finger->letGoOfAll();
    finger->wait(60);
    const std::vector<const ClipMove*> shown = game->tutor_animation->shown();
    ASSERT_FALSE(shown.empty());
    EXPECT_EQ(shown.front()->part, rifle().boltLeverObj);
}

TEST_P(Mosin, IsWonOnlyWithItsBoltClosed) {
    start(GameStartMode::attaching);
    const std::vector<TutorClip> clips = game->tutor_animation->attachingClips();
    // Plays every clip but the last, which would put the bolt in and close it at once. Adding 1 on
    // the left avoids an unsigned wrap if there were no clips.
    for (size_t clip = 0; clip + 1 < clips.size(); ++clip)
        ASSERT_EQ(finger->play(clips[clip]), "");
    ASSERT_EQ(finger->play("bolt to drawn 50%"), "");
    finger->wait(10);
    // Half drawn, the bolt is on the rifle but not in, and a game of putting together is not won
    // by that.
    EXPECT_EQ(game->gameState, GameController::playing);
    ASSERT_EQ(finger->play("bolt to closed"), "");
    EXPECT_EQ(game->gameState, GameController::win);
    EXPECT_EQ(game->penalty, 0);

    // In these modes a drawn bolt must still count as assembled. Otherwise working the action
    // would look like taking the rifle apart.
    for (const GameStartMode mode : {GameStartMode::firing, GameStartMode::detaching}) {
        start(mode);
        ASSERT_EQ(finger->play("bolt to drawn 100%"), "");
        finger->wait(10);
        EXPECT_EQ(game->field_strip_state, GameController::all_attached) << "that takes nothing off";
    }
}

// Even with the connector on, nothing may pull the piece home: it stays free until a hand draws
// it.
TEST_P(Mosin, TheCockingPieceWaitsForAHandToDrawItHome) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("mainspring to attached; firingPin to attached; cockingPiece to free; "
                           "boltHead to attached; connector to attached"),
              "");
    finger->letGoOfAll();
    finger->wait(120);
    EXPECT_EQ(rifle().boltHammerObj->AttachedPhase, MosinBoltHammer::free);
    EXPECT_EQ(finger->play("cockingPiece to attached"), "");
}

TEST_P(Mosin, TheFloorplateTurnsWithTheFinger) {
    constexpr float kStep = 0.03f;
    start(GameStartMode::firing);
    const Object& plate = *rifle().magazineObj->object;
    ASSERT_TRUE(finger->grab(*rifle().magazineObj));
    for (int i = 1; i <= 5; ++i) {
        const float before = plate.localEuler().y;
        finger->drag({0, 0, -kStep});
        // Each of the five equal drags must turn the plate by 1.9 to 4.9 degrees. That rules out a
        // plate that sticks at first and then jumps.
        EXPECT_NEAR(plate.localEuler().y - before, 3.4f, 1.5f) << i;
    }
}
