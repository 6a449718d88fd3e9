#include "core/game/tutorial_animation_controller.h"
#include "testing/rounds.h"
#include "testing/weapon_test.h"
#include "weapons/nagant/game.h"

WEAPON_TEST(nagant,
            {
                .weapon = "nagant",
                .magazine = "cylinder",
                .frees = "ramrod to unblockTube; ramrodTube to open; gate to open; drumAxis to detached",
                .reload = "cylinder to attached; drumAxis to attached; gate to locked",
                .capacity = 7,
                .opens = "gate to open",
                .closes = "gate to locked",
                .attempts =
                    {
                        {"the axis with the rod in it", GameStartMode::firing, "gate to open",
                         "drumAxis to detached", "ramrodTube must be 'open'"},
                        {"the drum on its axis", GameStartMode::firing, "gate to open",
                         "cylinder to detached", "its pin must be out"},
                        {"closing the gate before the drum is in", GameStartMode::attaching, "",
                         "gate to locked", Attempt::penalised},
                        {"the axis before the drum's gate is shut", GameStartMode::attaching,
                         "cylinder to attached", "drumAxis to attached", Attempt::penalised},
                        {"the drum over the stowed rod", GameStartMode::attaching,
                         "gate to open; ramrodTube to locked; ramrod to attached", "cylinder to attached",
                         "the ejector's rod must be out of it"},
                        {"the drum before the rod is out of its step", GameStartMode::detaching, "",
                         "gate to open; cylinder to detached", "the ejector's rod must be out of it"},
                    },
                .undone = {{2, "hammer to cocked", true}},
            });

namespace {

class Nagant : public WeaponTest {
protected:
    NagantGameCtrl& revolver() { return static_cast<NagantGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(nagant, Nagant, testing::Values(&nagantHints));

}  // namespace

TEST_P(Nagant, IsWonWithTheRodLetGoNearItsSeat) {
    start(GameStartMode::attaching);
    ASSERT_EQ(
        finger->play("cylinder to attached; gate to locked; drumAxis to attached; ramrodTube to locked; "
                     "ramrod to blockTube 15%"),
        "");
    finger->wait(60);
    EXPECT_EQ(game->gameState, GameController::win);
    EXPECT_EQ(game->penalty, 0);
}

TEST_P(Nagant, AsManyRoundsLieReadyAsItHolds) {
    start(GameStartMode::firing);
    int all = 0;
    for (const auto& object : scene->objects())
        all += object->isActive() && object->get<Round>();
    EXPECT_EQ(all, 14);
}

TEST_P(Nagant, TheRodPushesACaseOutOfTheChamberAtTheGate) {
    start(GameStartMode::firing);
    EXPECT_EQ(pullTrigger(45), 1);
    ASSERT_EQ(finger->play("ramrod to unblockTube; ramrodTube to open; gate to open"), "");
    const int before = rounds();
    ASSERT_EQ(finger->play("ramrod to inDrum 0%"), "");
    finger->wait(60);
    EXPECT_EQ(rounds(), before - 1);
    ASSERT_EQ(finger->play("ramrodTube to locked; ramrod to attached; gate to locked"), "");
}

TEST_P(Nagant, ClicksOpenAndShutItsGateAndBringTheNextChamberThere) {
    start(GameStartMode::firing);
    const auto click = [&](DetailController& part) {
        ASSERT_TRUE(finger->grab(part));
        finger->wait(5);
        finger->letGo();
        finger->wait(60);
    };
    click(*revolver().drumDoorObj);
    ASSERT_EQ(revolver().drumDoorObj->state, LockLever::open);
    const int atGate = revolver().drumObj->atGate();
    ASSERT_GE(atGate, 0);
    for (int i = 1; i <= 2; ++i) {
        click(*revolver().drumObj);
        EXPECT_EQ(revolver().drumObj->atGate(), (atGate + i) % 7);
    }
    click(*revolver().drumDoorObj);
    ASSERT_EQ(revolver().drumDoorObj->state, LockLever::locked);
    EXPECT_EQ(pullTrigger(45), 1);
}

TEST_P(Nagant, ItsTubeIsSwungAsideByTheRod) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("ramrod to unblockTube"), "");
    ASSERT_TRUE(finger->grab(*revolver().ramrodObj));
    finger->drag({0, 0, 0.3f});
    EXPECT_EQ(revolver().ramrodTubeObj->state, LockLever::open);
}

TEST_P(Nagant, TriggerAndHammerStandStillWhileTheDrumCannotTurn) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("ramrod to unblockTube; ramrodTube to open; gate to open"), "");
    finger->play("ramrod to inDrum 30% held; trigger to pulled held");
    EXPECT_TRUE(revolver().ramrodObj->isInDrum()) << revolver().ramrodObj->travelled();
    EXPECT_LT(revolver().triggerObj->triggeredPercent, 0.1f);
    ASSERT_EQ(finger->play("drumAxis to detached"), "");
    EXPECT_EQ(pullTrigger(45), 0);
    ASSERT_TRUE(finger->grab(*revolver().hammerObj));
    finger->drag({-0.4f, 0, 0});
    EXPECT_LT(revolver().hammerObj->getCockedPercent(), 0.1f);
    EXPECT_EQ(shots(), 0);
}

TEST_P(Nagant, WithItsGateOpenTheDrumComesBackFromEachPull) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("gate to open"), "");
    EXPECT_EQ(pullTrigger(45), 1);
    EXPECT_EQ(pullTrigger(45), 0) << "the same chamber is before the barrel again";
    ASSERT_EQ(finger->play("gate to locked"), "");
    EXPECT_EQ(pullTrigger(45), 0);
    EXPECT_EQ(pullTrigger(45), 1);
}

TEST_P(Nagant, ADrumLetGoHalfWaySlidesBackIn) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().frees + "; cylinder to comingOff"), "");
    finger->wait(60);
    EXPECT_EQ(revolver().drumObj->AttachedPhase, Cylinder::inside);
}

TEST_P(Nagant, ARoundThatSticksOutHoldsGateAndDrumAndGoesHomeAsTheDrumComesOut) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("ramrod to unblockTube; ramrodTube to open; gate to open"), "");
    const int atGate = revolver().drumObj->atGate();
    ASSERT_GE(atGate, 0);
    const std::string name = revolver().drumObj->roundIn(atGate)->object->name;
    ASSERT_EQ(finger->play(name + " to chamber" + std::to_string(atGate) + " 50%"), "");
    EXPECT_NE(finger->play("gate to locked"), "");
    EXPECT_EQ(pullTrigger(45), 0);
    EXPECT_EQ(revolver().drumObj->atGate(), atGate);
    ASSERT_EQ(finger->play("drumAxis to detached; cylinder to detached"), "");
    finger->wait(30);
    EXPECT_TRUE(revolver().drumObj->areRoundsSeated());
}
