/*
 * Plays the MP 40 with scripted moves and checks its fire, its takedown and the way its parts hold
 * or push each other. The hints table gives the ordinary handling and the refused attempts, and
 * the tests below go into the special cases. Many of them first take the magazine out, open the
 * lock and pull the trigger, since the receiver comes free in that order only. They then compare
 * phases, progress along a leg or step counts with what the rules in the controller call for.
 */
#include "core/parts/hand.h"
#include "testing/weapon_test.h"
#include "weapons/mp40/game.h"

// One pull is expected to empty the whole magazine, so `shotsPerPull` equals `capacity`. The
// attempts cover both kinds of failure: a move that is refused with its reason, and one that is
// possible but out of order and costs a penalty.
WEAPON_TEST(mp40, {
                      .weapon = "mp40",
                      .reload = "magazine to attached; bolt to onSear",
                      .capacity = 32,
                      .shotsPerPull = 32,
                      .safe = "bolt to notch",
                      .attempts =
                          {
                              {"drawing the receiver off while it is locked", GameStartMode::firing,
                               "magazine to detached; trigger to pulled", "receiver to detached",
                               "receiver must not be in"},
                              {"the bolt out of the receiver on the frame", GameStartMode::firing, "",
                               "trigger to pulled held; bolt to detached", "receiver must be off"},
                              {"the lock with the magazine in", GameStartMode::firing, "",
                               "receiverLock to open", "magazine must be off"},
                              {"cocking the bolt before the magazine is out", GameStartMode::detaching, "",
                               "bolt to onSear", Attempt::penalised},
                              {"the magazine in before the receiver is locked", GameStartMode::attaching,
                               "recoilSpring to attached; bolt to takingOut; receiver to closed",
                               "magazine to attached", Attempt::penalised},
                          },
                  });

namespace {

class Mp40 : public WeaponTest {
protected:
    // The cast is unchecked and relies on the suite being instantiated with `mp40Hints`, whose
    // weapon has this controller.
    mp40GameCtrl& gun() { return static_cast<mp40GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(mp40, Mp40, testing::Values(&mp40Hints));

}  // namespace

TEST_P(Mp40, FiresSlowlyAndStopsOnTheSearWhenLetGo) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to onSear"), "");
    // A pull of this length must give three to six shots, and the bolt must then be back on the
    // sear and not closed on an empty chamber. The measured rate may lie between 440 and 560.
    const int first = pullTrigger(30);
    EXPECT_GT(first, 2);
    EXPECT_LT(first, 7);
    EXPECT_EQ(gun().boltObj->AttachedPhase, mp40Bolt::onSear);
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 500, 60);
}

// The trigger is moved in three ways: by the passing bolt, by a finger that draws it half, and by
// a full pull. The first two must leave the receiver closed, although its lock is open all the
// time.
TEST_P(Mp40, OnlyAFullPullFreesTheUnlockedReceiver) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; receiverLock to open"), "");
    ASSERT_EQ(finger->play("bolt to onSear"), "");  // takes the trigger along on its way over the sear
    finger->wait(30);
    EXPECT_EQ(gun().boltObj->AttachedPhase, mp40Bolt::onSear) << "the sear holds it until the receiver turns";
    EXPECT_EQ(gun().receiverObj->AttachedPhase, mp40Receiver::closed) << "the passing bolt";
    std::string mistake;
    // The half pull is parsed into a single move and handed to the finger, which keeps holding it,
    // so that its length can be set by the wait that follows.
    const TutorClip half = TutorClip::parse(*scene, "half: trigger to released 50% held", mistake);
    ASSERT_EQ(finger->bring(half.moves.front()), "");
    finger->wait(kLongestClick);  // a shorter touch is a click, and that a whole pull
    finger->letGoOfAll();
    finger->wait(5);
    EXPECT_EQ(gun().receiverObj->AttachedPhase, mp40Receiver::closed) << "a touch";
    ASSERT_EQ(finger->play("trigger to pulled"), "");
    EXPECT_EQ(gun().receiverObj->AttachedPhase, mp40Receiver::turning);
}

TEST_P(Mp40, ABoltLetGoHalfOutStaysThereAndGivesUpItsSpring) {
    start(GameStartMode::firing);
    // The bolt comes from inside the receiver and not from outside it, so the spring that would
    // draw it home doesn't act. It must stay within 0.02 of the half way, and that is far enough
    // out for the spring to be taken.
    ASSERT_EQ(finger->play("magazine to detached; receiverLock to open; trigger to pulled; receiver to "
                           "detached; bolt to takingOut 50%"),
              "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_NEAR(gun().boltObj->way().progress(), 0.5f, 0.02f);
    EXPECT_EQ(finger->play("recoilSpring to detached"), "");
}

TEST_P(Mp40, AMagazineAtItsWellShutsTheOpenLockAndDoesNoStepByThat) {
    start(GameStartMode::attaching);
    // The receiver is closed but its lock is still open when the magazine reaches the well. The
    // held `unlatched` keeps the magazine short of its own step.
    ASSERT_EQ(finger->play("recoilSpring to attached; bolt to takingOut; receiver to closed; "
                           "magazine to unlatched held"),
              "");
    EXPECT_EQ(gun().receiverLockObj->state, LockLever::locked);
    // The two steps are the spring and the bolt. The third asks for a locked receiver, which is
    // now the case, but must not be counted because the magazine did it and not the player.
    EXPECT_EQ(game->progress_step, 2);
    EXPECT_EQ(game->penalty, 0);
}

// It lies in line with the frame, and goes on from the place where that draws it in.
TEST_P(Mp40, AReceiverDrawnFartherOffDoesNotGoBackOn) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; receiverLock to open; trigger to pulled"), "");
    // The first pass takes the receiver off by a long drag, and the second moves the loose part on
    // by a shorter one. After both it must still be off and not be caught by the zone where it
    // goes on.
    for (const float far : {1.1f, 0.3f}) {
        ASSERT_TRUE(finger->grab(*gun().receiverObj));
        finger->drag({-far, 0, 0});
        finger->letGo();
        finger->wait(60);
        EXPECT_TRUE(off(gun().receiverObj)()) << whereParts();
    }
}

TEST_P(Mp40, OneDragToTheFrontTurnsTheFreeReceiverAndTakesItOff) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; receiverLock to open; trigger to pulled"), "");
    mp40Receiver& receiver = *gun().receiverObj;
    // The way is measured from the seat to the place where the receiver comes off, so the drag
    // keeps its proportion if the drawing changes.
    const Vec3 way = receiver.AttachedBounds->child(0)->position() - receiver.AttachedBounds->position();
    ASSERT_TRUE(finger->grab(receiver));
    finger->drag(way * 0.7f);
    // At 0.7 of the way the same drag has turned the receiver and begun to slide it, but not taken
    // it off. The rest is left to the spring once the finger lets go.
    EXPECT_EQ(receiver.AttachedPhase, mp40Receiver::sliding);
    finger->letGo();
    finger->wait(30);
    EXPECT_TRUE(receiver.isOff()) << "the recoil spring pushes it on";
}

TEST_P(Mp40, TheRecoilSpringKeepsUpWithTheBolt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to onSear"), "");
    const Object& coil = *scene->find("coil");
    const Object& end = *scene->find("rearTube");
    // The coil's length divided by the distance it has to fill. If the distance halves, the scale
    // must halve too, and the quotient stays the same.
    const auto stretch = [&] { return coil.localScale().z / glm::distance(coil.position(), end.position()); };
    const float atRest = stretch();
    holdTrigger();
    // The trigger is held so that the bolt keeps running, and the coil is compared with its first
    // measure after each wait. A lag of more than one hundredth fails at the place where it
    // occurs.
    for (int step = 0; step < 60; ++step) {
        finger->wait();
        ASSERT_NEAR(stretch() / atRest, 1, 0.01f) << "it sticks out of the weapon or hangs back";
    }
}
