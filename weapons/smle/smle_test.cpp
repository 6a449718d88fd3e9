#include "core/parts/root_detail.h"
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"
#include "weapons/smle/game.h"

WEAPON_TEST(smle,
            {
                .weapon = "smle",
                .reload = "magazine to attached; bolt to drawn 100%; bolt to closed",
                .between = "bolt to drawn 100%; bolt to closed",
                .capacity = 10,
                .safe = "safety to safe",
                .opens = "bolt to drawn 100%",
                .attempts =
                    {
                        {"the bolt with its head on the rail", GameStartMode::detaching, "bolt to drawn 100%",
                         "bolt to detached", "boltHead must be 'turnedUp'"},
                        {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                         "bolt to drawn 100%", Attempt::penalised},
                        {"the bolt without its head", GameStartMode::attaching, "", "bolt to closed",
                         "boltHead must be 'turnedUp'"},
                        {"the bolt under the bridge with its head turned up", GameStartMode::attaching,
                         "boltHead to turnedUp; bolt to comingOut", "bolt to closed", "boltHead must be in"},
                        {"lifting the handle on safe", GameStartMode::firing,
                         "bolt to drawn 100%; bolt to closed; safety to safe", "bolt to drawn",
                         "safety must not be 'safe'"},
                        {"the second charger beside the first", GameStartMode::firing,
                         "bolt to drawn 100%; stripperClip to seated", "stripperClip2 to seated",
                         "stripperClip must be off"},
                        {"the magazine before the bolt", GameStartMode::attaching, "boltHead to turnedUp",
                         "magazine to attached", Attempt::penalised},
                    },
            });

namespace {

class Smle : public WeaponTest {
protected:
    smleGameCtrl& rifle() { return static_cast<smleGameCtrl&>(*game); }
    std::string drawCockingPiece(float fraction) {
        const std::string trouble = finger->bring({rifle().boltHammerObj, Striker::inside, fraction});
        finger->wait(30);
        return trouble;
    }
};

INSTANTIATE_TEST_SUITE_P(smle, Smle, testing::Values(&smleHints));

}  // namespace

TEST_P(Smle, TheCockingPieceIsDrawnBackByHand) {
    start(GameStartMode::detaching);
    EXPECT_EQ(pullTrigger(20), 0) << "it is not cocked";
    ASSERT_EQ(drawCockingPiece(0.6f), "");
    EXPECT_TRUE(rifle().boltHammerObj->isHalfCocked);
    EXPECT_EQ(pullTrigger(20), 0) << "half cocked";
    EXPECT_NE(finger->play("bolt to drawn"), "") << "half cocked";
    finger->letGoOfAll();
    ASSERT_EQ(drawCockingPiece(0.95f), "");
    EXPECT_TRUE(rifle().boltHammerObj->isCocked);
    EXPECT_EQ(pullTrigger(20), 1);

    // A rifle that has been fired is no longer stripped by the rules.
    ASSERT_EQ(finger->play("magazine to detached"), "");
    EXPECT_EQ(game->penalty, 0);
    ASSERT_EQ(finger->play("bolt to drawn 100%"), "");
    EXPECT_EQ(game->penalty, 0.5f);
}

TEST_P(Smle, OneSlantingDragLiftsTheHandleAndDrawsTheBolt) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*rifle().boltLeverObj));
    const Object& frame = *game->rootDetail->object;
    finger->drag(frame.right() * 0.43f + frame.forward() * 0.25f);
    EXPECT_GT(rifle().boltLeverObj->getOpenPercent(), 0.95f) << "it has not followed the hand";
}

TEST_P(Smle, ABoltDrawnTooLittleDoesNotClose) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to drawn 8%"), "");
    EXPECT_TRUE(rifle().boltHammerObj->isHalfCocked);
    EXPECT_NE(finger->play("bolt to closed"), "");
    finger->letGoOfAll();
    ASSERT_EQ(finger->play(hints().load), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Smle, ABoltThatAHandPushesFarPastItsPlaceStaysHome) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to drawn 100%"), "");
    finger->letGoOfAll();
    const TurnBolt& bolt = *rifle().boltLeverObj;
    const Object& frame = *game->rootDetail->object;
    int opened = 0;
    onClipPlayed = [&](const Clip& clip, float, float) { opened += &clip == bolt.soundUp; };
    ASSERT_TRUE(finger->grab(*rifle().boltLeverObj));
    finger->drag(frame.right() * -2.0f + frame.forward() * 0.4f);
    onClipPlayed = nullptr;
    EXPECT_EQ(bolt.getOpenPercent(), 0);
    EXPECT_EQ(opened, 0);
}

TEST_P(Smle, AHandThatEasesTheCockingPieceForwardFiresNothing) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    smleBoltHammer& piece = *rifle().boltHammerObj;
    for (const bool isEased : {true, false}) {
        ASSERT_EQ(finger->bring({&piece, Striker::inside, 0.95f, true}), "");
        holdTrigger();
        const Object* way = piece.AttachedBounds;
        finger->carry(piece, (isEased ? way : way->child(0))->position());
        finger->letGo();
        finger->wait(30);
        finger->letGoOfAll();
        EXPECT_EQ(rifle().BulletFiredObj->FireCount, isEased ? 0 : 1);
    }
}

TEST_P(Smle, TwoChargersFillAnEmptyMagazine) {
    start(GameStartMode::firing);
    rifle().magObj->MagazineBulletsObj->Reload(0);
    ASSERT_EQ(finger->play("bolt to drawn 100%; bolt to closed"), "") << "an empty magazine does not stop it";
    ASSERT_EQ(finger->play("bolt to drawn 100%; stripperClip to seated; magazine to detached"), "");
    EXPECT_NE(finger->play("stripperClip pushed 1 times"), "") << "there is no magazine";
    finger->letGoOfAll();
    ASSERT_EQ(finger->play("magazine to attached; stripperClip pushed 5 times"), "");
    ASSERT_EQ(finger->play("bolt to closed"), "") << "it throws out the empty charger";
    EXPECT_TRUE(off(rifle().clip1Obj)());
    ASSERT_EQ(finger->play("bolt to drawn 100%; stripperClip2 to seated; stripperClip2 pushed 5 times"), "");
    EXPECT_EQ(rifle().magObj->count(), 9) << "and one was thrown out of the chamber";
    ASSERT_EQ(finger->play("stripperClip2 to detached"), "");
    EXPECT_EQ(rifle().clip1Obj->ammo_size, 5) << "a full one lies ready again";
    ASSERT_EQ(finger->play("stripperClip to seated; stripperClip pushed 1 times"), "");
    EXPECT_NE(finger->play("stripperClip pushed 1 times"), "") << "it is full";
    EXPECT_NE(finger->play("bolt to closed"), "") << "there are cartridges in the charger";
}

TEST_P(Smle, AHalfFedCartridgeLeavesWithTheMagazine) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to drawn 100%; bolt to drawn 60%"), "");
    ASSERT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::magazin);
    EXPECT_EQ(rifle().magObj->count(), 9);
    ASSERT_EQ(finger->play("magazine to detached"), "");
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::emmited);
    EXPECT_EQ(rifle().magObj->count(), 10);
    ASSERT_EQ(finger->play("bolt to closed"), "");
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::emmited) << "there is nothing to feed";
}

TEST_P(Smle, ACartonMayFillAChargerThatIsEmptyOrNotFull) {
    const struct {
        const char* pushed;
        bool isToppedUp;
        int left;
    } cases[] = {{"2", false, 3}, {"2", true, 5}, {"5", false, 5}};
    for (const auto& c : cases) {
        start(GameStartMode::firing);
        StripperClip& clip = *rifle().clip1Obj;
        clip.isToppedUp = c.isToppedUp;
        rifle().magObj->MagazineBulletsObj->Reload(0);
        ASSERT_EQ(
            finger->play(std::string("bolt to drawn 100%; stripperClip to seated; stripperClip pushed ") +
                         c.pushed + " times; stripperClip to detached"),
            "");
        ASSERT_TRUE(finger->grab(clip));
        finger->carry(clip, clip.reloadObject->position());
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_EQ(clip.ammo_size, c.left) << c.pushed << " pushed";
    }
}

TEST_P(Smle, AfterAShotTheTriggerStaysBackUntilTheCockingPieceIsDrawn) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    const auto& trigger = *scene->find("trigger")->get<Trigger>();
    EXPECT_EQ(trigger.triggeredPercent, 0);
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_GT(trigger.triggeredPercent, 0.3f);
    ASSERT_EQ(finger->play("cockingPiece to attached 100%"), "");
    finger->wait(30);
    EXPECT_EQ(trigger.triggeredPercent, 0);
}

TEST_P(Smle, TheBoltHeadStaysOnUntilAHandDrawsItOff) {
    for (const bool isDrawn : {true, false}) {
        start(GameStartMode::detaching);
        ASSERT_EQ(
            finger->play("magazine to detached; bolt to drawn 100%; boltHead to turnedUp; bolt to detached"),
            "");
        const smleBoltHead& head = *rifle().boltHeadObj;
        ASSERT_TRUE(finger->grab(*rifle().boltHeadObj));
        finger->wait(180);
        EXPECT_FALSE(head.isOff()) << "it has unscrewed in the hand that holds it";
        EXPECT_GT(head.way().progress(), 0.99f);
        if (isDrawn) {
            finger->drag({0.2f, 0, 0});
        } else {
            finger->letGo();
            finger->wait(30);
        }
        EXPECT_TRUE(head.isOff()) << isDrawn;
    }
}

TEST_P(Smle, TheBoltWaitsForAHandOnceItsHeadIsTurnedDown) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("boltHead to turnedUp; bolt to drawn; boltHead to attached"), "");
    finger->wait(120);
    EXPECT_GT(rifle().boltLeverObj->getOpenPercent(), 0.9f);
    EXPECT_EQ(finger->play("bolt to closed"), "");
}

TEST_P(Smle, TheTutorialLeadsOnFromAHalfCockedPiece) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(drawCockingPiece(0.6f), "");
    ASSERT_TRUE(rifle().boltHammerObj->isHalfCocked);
    EXPECT_EQ(followGhostsToTheEnd(*game, *finger), "") << whereParts();
}
