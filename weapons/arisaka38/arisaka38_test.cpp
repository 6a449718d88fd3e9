/*
 * Plays the rifle through a simulated finger and checks its loading, firing and stripping. The
 * hints feed the shared weapon tests; the fixture adds help for counting cartridges, finding loose
 * ones and shooting the magazine empty. The tests then follow cartridges between magazine, clip,
 * hand and ground, and try the bolt, its stop, the floorplate and the mainspring in unusual
 * orders.
 */
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/root_detail.h"
#include "testing/weapon_test.h"
#include "weapons/arisaka38/game.h"

// The rifle starts with 4 rounds, while a clip brings 5. In each attempt the last entry is the
// reason for a refusal, or says that the move works and whether it costs a penalty; an empty third
// text means that nothing has to be done first.
WEAPON_TEST(
    arisaka38,
    {
        .weapon = "arisaka38",
        .refill = nullptr,
        .reload = "bolt to drawn 100%; stripperClip to seated; stripperClip pushed 5 times; "
                  "stripperClip to detached; bolt to closed",
        .between = "bolt to drawn 100%; bolt to closed",
        .capacity = 4,
        .refilled = 5,
        .safe = "safety to safe",
        .opens = "bolt to drawn 100%",
        .attempts =
            {
                {"the bolt past its stop", GameStartMode::detaching, "bolt to drawn 100%", "bolt to detached",
                 "boltStop must not be 'closed'"},
                {"the bolt before the chamber is clear", GameStartMode::detaching, "",
                 "cleaningRod to detached; floorplate to detached; bolt to drawn 100%", Attempt::penalised},
                {"a bolt without its safety knob", GameStartMode::attaching,
                 "mainspring to attached; striker to attached", "bolt to closed", "safety must be in"},
                {"the dust cover over a bolt that is in the rifle", GameStartMode::attaching,
                 "bolt to closed", "boltCover to attached", "bolt must be off"},
                {"the striker into a bolt that is in the rifle", GameStartMode::attaching, "bolt to closed",
                 "striker to attached", "bolt must be off"},
                {"the safety knob before the mainspring", GameStartMode::attaching, "striker to attached",
                 "safety to attached", "mainspring must be in"},
                {"making it safe while it is not cocked", GameStartMode::firing, "", "safety to safe",
                 "the striker must be cocked"},
                {"the floorplate and the rod on safe", GameStartMode::attaching,
                 "mainspring to attached; striker to attached; safety to attached; boltCover to attached; "
                 "bolt to closed; safety to safe",
                 "floorplate to attached; cleaningRod to attached", Attempt::costsNothing},
                {"an empty bolt on its rails", GameStartMode::attaching,
                 "floorplate to attached; cleaningRod to attached", "bolt to drawn", Attempt::costsNothing},
                {"a cartridge through a loaded clip", GameStartMode::firing,
                 "bolt to drawn 100%; stripperClip to seated", "loadingPort loaded 1 times",
                 "the port must take one"},
                {"the cleaning rod past the bayonet", GameStartMode::firing, "bayonet to attached",
                 "cleaningRod to detached", "bayonet must be off"},
            },
    });

namespace {

class Arisaka38 : public WeaponTest {
protected:
    Arisaka38GameCtrl& rifle() { return static_cast<Arisaka38GameCtrl&>(*game); }

    // Every live cartridge that there is.
    int countCartridges() {
        // Rounds in the rifle and in the clip are plain numbers, loose ones are objects. Of the
        // pool only active shells exist in the game, and fired ones are left out, so a cartridge
        // that changes place must leave the sum as it was.
        int count = rounds() + rifle().clipObj->ammo_size;
        for (const BulletShell* shell : rifle().BulletInserterObj->bulletPoolObj->shells())
            count += shell->object->isActive() && !shell->isBulletFired;
        return count;
    }
    // Gives the first loose shell that is fired or live, as asked, and null if there is none, so a
    // caller must see to it that one lies there.
    LooseCartridge* lying(bool isFired) {
        for (const BulletShell* shell : rifle().BulletInserterObj->bulletPoolObj->shells()) {
            if (shell->object->isActive() && shell->isBulletFired == isFired)
                return shell->object->get<LooseCartridge>();
        }
        return nullptr;
    }
    // Hands back the finger's complaint, empty on success, after letting go and giving the
    // cartridge time to settle.
    std::string loadLoose(LooseCartridge* cartridge) {
        const std::string trouble = finger->bring({cartridge, LooseCartridge::loaded});
        finger->letGoOfAll();
        finger->wait(60);
        return trouble;
    }
    // It returns nothing because the ASSERT macros of GoogleTest can only be used in void
    // functions.
    void fireEmpty() {
        ASSERT_EQ(finger->play(hints().load), "");
        for (int shots = 1; shots <= hints().capacity; ++shots) {
            ASSERT_EQ(pullTrigger(20), 1);
            // The bolt is worked between shots but not after the last: 4 shots take 3 strokes. An
            // empty magazine would keep it from closing, so it is only drawn, which also throws
            // out the last case.
            if (shots < hints().capacity) {
                ASSERT_EQ(finger->play(hints().between), "");
            }
        }
        ASSERT_EQ(finger->play("bolt to drawn 100%"), "");
    }
};

INSTANTIATE_TEST_SUITE_P(arisaka38, Arisaka38, testing::Values(&arisaka38Hints));

}  // namespace

TEST_P(Arisaka38, LosesNoCartridgeAndMakesNone) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to drawn 100%"), "");
    // Counted with the bolt already drawn; every move from here on must keep this number.
    const int all = countCartridges();
    // The half stroke and back come first, since a bolt that turns round on its way must neither
    // feed a round twice nor lose one.
    for (const char* moves : {"bolt to drawn 40%", "bolt to drawn 100%", "stripperClip to seated",
                              "stripperClip pushed 1 times", "stripperClip to detached"}) {
        ASSERT_EQ(finger->play(moves), "");
        EXPECT_EQ(countCartridges(), all) << moves;
    }
    // 4 rounds and the one pushed from the clip make 5, a full magazine. Thumbing one out below
    // brings it back to 4.
    ASSERT_TRUE(rifle().MagazineBulletsObj->isFull());

    // Thumb one out, and lay it down.
    ASSERT_EQ(finger->bring({rifle().BulletInserterObj, LoadingPort::passing, -1, true}), "");
    finger->wait(60);
    finger->drag({0, 0, 0.6f});
    EXPECT_EQ(countCartridges(), all) << "with one in the hand";
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(rifle().MagazineBulletsObj->ammo_size, 4);
    EXPECT_EQ(countCartridges(), all);

    ASSERT_EQ(finger->play("bolt to closed; floorplate to detached"), "");
    finger->wait(120);
    // What leaves the magazine must turn up as loose shells, so the sum holds although the
    // magazine is empty.
    EXPECT_TRUE(rifle().MagazineBulletsObj->isEmpty());
    EXPECT_EQ(countCartridges(), all) << "fallen out of the open magazine";
}

TEST_P(Arisaka38, AFloorplateComesOffOnlyInTheHand) {
    start(GameStartMode::firing);
    const HingedFloorplate& plate = *rifle().magObj;
    const int all = rounds();
    // Makes all its drags in one hold and only then lets go, so that what the plate does by itself
    // shows afterwards.
    const auto drag = [&](std::initializer_list<float> ways) {
        ASSERT_TRUE(finger->grab(*rifle().magObj));
        for (const float way : ways)
            finger->drag({0, 0, way});
        finger->letGoOfAll();
        finger->wait(100);
    };
    // Opened by 0.03 and pushed back by 0.05, which is 0.02 more than needed to shut it.
    drag({-0.03f, 0.05f});
    EXPECT_EQ(plate.AttachedPhase, HingedFloorplate::closed) << "opened a little, and pushed home";
    // Let go while a little open, the plate must swing to open and stay on the rifle, with no
    // round lost.
    drag({-0.04f});
    EXPECT_EQ(plate.AttachedPhase, HingedFloorplate::open) << "the cartridges push it";
    EXPECT_EQ(rounds(), all);
    EXPECT_EQ(finger->play("floorplate to attached"), "");
    EXPECT_EQ(plate.AttachedPhase, HingedFloorplate::closed);
}

TEST_P(Arisaka38, FiresOnlyWithItsHandleDown) {
    start(GameStartMode::firing);
    // With the bolt half drawn a pull must do nothing; closing it again makes the rifle ready for
    // the second case.
    ASSERT_EQ(finger->play(hints().load + "; bolt to drawn 50%"), "");
    EXPECT_EQ(pullTrigger(20), 0) << "with the bolt open";
    ASSERT_EQ(finger->play("bolt to closed"), "");

    TurnBolt& bolt = *rifle().boltObj;
    ASSERT_EQ(finger->bring({&bolt, TurnBolt::turning, -1, true}), "");
    // Sets the handle at 0.4 of its turn while the finger still holds the bolt, so that it cannot
    // drop before the trigger is pulled.
    bolt.setFromToAnglePercentRotation(0, 0.4f);
    EXPECT_EQ(pullTrigger(20), 0) << "with the handle half up";
    finger->letGoOfAll();
    finger->wait(60);
    ASSERT_EQ(bolt.getLift(), 0);
    // The pull with the handle raised has let the striker down. The handle is home again, but
    // until the bolt is worked there is nothing to fire with.
    EXPECT_EQ(pullTrigger(20), 0) << "it has only clicked, but must be cocked again";
    ASSERT_EQ(finger->play(hints().between), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Arisaka38, AnEmptyMagazineKeepsTheBoltOpen) {
    start(GameStartMode::firing);
    fireEmpty();
    // The refusal is the point here: the bolt must not get past the empty magazine. The finger may
    // still be holding it, hence the letting go before loading.
    EXPECT_NE(finger->play("bolt to closed"), "");
    finger->letGoOfAll();
    // Single cartridges through the port do as well as a clip; with rounds in the magazine the
    // bolt closes again.
    ASSERT_EQ(finger->play("loadingPort loaded 4 times"), "");
    EXPECT_EQ(rifle().MagazineBulletsObj->ammo_size, 4);
    ASSERT_EQ(finger->play("bolt to closed"), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Arisaka38, TakesNoSpentCaseAndNothingWhenItIsFull) {
    start(GameStartMode::firing);
    fireEmpty();
    // fireEmpty has left spent cases lying about, so lying(true) finds one.
    EXPECT_NE(loadLoose(lying(true)), "") << "a spent case";
    ASSERT_EQ(finger->play("stripperClip to seated; stripperClip pushed 5 times; stripperClip to detached"),
              "");
    EXPECT_NE(finger->play("loadingPort loaded 1 times"), "");
    // The clip is filled again while it is out of the rifle. Seating it over a full magazine is
    // allowed, but pushing must fail and leave all 5 in it.
    rifle().clipObj->refill();
    ASSERT_EQ(finger->play("stripperClip to seated"), "");
    EXPECT_NE(finger->play("stripperClip pushed 1 times"), "");
    EXPECT_EQ(rifle().clipObj->ammo_size, 5);
}

TEST_P(Arisaka38, OneFingerTakesTheBoltOutByItsStop) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("bolt to drawn 100%"), "");
    // The finger takes hold of the stop, not of the bolt, and is not let go until the end: once
    // the stop has opened, the same drag must carry the bolt out.
    ASSERT_TRUE(finger->grab(*rifle().boltStopObj));
    finger->wait(30);
    ASSERT_EQ(rifle().boltStopObj->state, BoltStop::open);
    // Measured along the rifle's own axis, so the drag fits however the rifle lies.
    finger->drag(rifle().rootDetail->object->right() * 1.2f);
    EXPECT_TRUE(off(rifle().boltObj)());
}

TEST_P(Arisaka38, ItsStrikerPressesTheMainspringAsItCocks) {
    start(GameStartMode::firing);
    const Object& spring = *scene->find("mainspringCoil");
    // Taken before the bolt is first worked, as the game starts with the striker not cocked.
    const float relaxed = spring.localScale().z;
    ASSERT_EQ(finger->play("bolt to drawn 100%; bolt to closed"), "");
    ASSERT_TRUE(rifle().strikerObj->isCocked);
    // Cocked, the coil must be more than a tenth shorter: from a scale of 1 to below 0.9. After
    // the shot it has to be back within 0.001.
    EXPECT_LT(spring.localScale().z, 0.9f * relaxed);
    pullTrigger(20);
    EXPECT_NEAR(spring.localScale().z, relaxed, 1e-3f);
}

// It stops the bolt, and only its follower pressed down lets that close.
TEST_P(Arisaka38, IsPutTogetherThoughTheMagazineWasShutBeforeTheBolt) {
    start(GameStartMode::attaching);
    // Only the first two clips are played as taught; floorplate and rod then go on ahead of the
    // bolt, which is left drawn. The game must still be won at no cost.
    const std::vector<TutorClip> together = game->tutor_animation->attachingClips();
    for (const TutorClip& clip : {together[0], together[1]})
        ASSERT_EQ(finger->play(clip), "");
    ASSERT_EQ(finger->play("floorplate to attached; cleaningRod to attached; bolt to drawn"), "");
    finger->wait(10);
    EXPECT_EQ(game->gameState, GameController::win);
    EXPECT_EQ(game->penalty, 0);
}
