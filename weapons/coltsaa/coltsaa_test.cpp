#include <set>

#include "core/game/tutorial_animation_controller.h"
#include "testing/obedient_finger.h"
#include "testing/rounds.h"
#include "testing/weapon_test.h"
#include "weapons/coltsaa/game.h"

WEAPON_TEST(coltsaa,
            {
                .weapon = "coltsaa",
                .magazine = "cylinder",
                .frees = "gate to open; pinLatch to pressed; basePin to detached",
                .reload = "cylinder to attached; basePin to attached; gate to locked; hammer to cocked",
                .between = "hammer to cocked",
                .capacity = 5,
                .refilled = 6,
                .opens = "hammer to halfCock; gate to open",
                .closes = "gate to locked",
                .attempts =
                    {
                        {"the round with the hammer down", GameStartMode::detaching, "gate to open",
                         "round to detached", "its chamber must be open"},
                        {"the cylinder on its pin", GameStartMode::firing, "gate to open",
                         "cylinder to detached", "its pin must be out"},
                        {"the pin before the round", GameStartMode::detaching, "pinLatch to pressed",
                         "basePin to detached", Attempt::penalised},
                    },
                .undone = {{2, "basePin to unlatched; gate to locked; hammer to cocked"}},
            });

namespace {

class ColtSaa : public WeaponTest {
protected:
    coltsaaGameCtrl& revolver() { return static_cast<coltsaaGameCtrl&>(*game); }
    // Draw the hammer back so far, by hand, and let it slip.
    void slip(float degrees) {
        coltsaaHammer& hammer = *revolver().hammerObj;
        ASSERT_EQ(finger->turn(hammer, degrees / (hammer.toAngle.y - hammer.fromAngle.y)), "");
        finger->letGo();
        finger->wait(60);
    }
};

INSTANTIATE_TEST_SUITE_P(coltsaa, ColtSaa, testing::Values(&coltsaaHints));

}  // namespace

TEST_P(ColtSaa, AHammerThatSlipsFiresOnlyFromBelowTheFirstNotch) {
    start(GameStartMode::firing);
    // Let down on a live round, as it should never be carried.
    ASSERT_EQ(finger->play("hammer to cocked held; trigger to pulled held; hammer to down"), "");
    EXPECT_EQ(shots(), 0);
    slip(7);
    EXPECT_EQ(shots(), 1);
    int falls = 0;
    onClipPlayed = [&](const Clip& clip, float, float) {
        falls += &clip == revolver().hammerObj->soundMisFire;
    };
    slip(17);
    onClipPlayed = nullptr;
    EXPECT_EQ(revolver().hammerObj->CockedState, coltsaaHammer::safety);
    EXPECT_EQ(falls, 1) << "it is heard falling into its notch";
    EXPECT_EQ(shots(), 1);
}

TEST_P(ColtSaa, AtHalfCockAFingerBringsAllChambersToTheGate) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("hammer to halfCock; gate to open"), "");
    std::set<int> seen;
    for (int turn = 0; turn < 40 && seen.size() < 6; ++turn) {
        seen.insert(revolver().cylObj->atGate());
        ASSERT_TRUE(finger->grab(*revolver().cylObj));
        finger->drag({0, 0, -0.12f});  // it goes on to the next by itself
        finger->letGo();
        finger->wait(45);
    }
    seen.erase(-1);
    EXPECT_EQ(seen.size(), 6u);
}

TEST_P(ColtSaa, NoPinNoShot) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("hammer to cocked; pinLatch to pressed; basePin to detached"), "");
    EXPECT_EQ(pullTrigger(45), 0);
}

// Then it can only fall, and the round is no longer at the gate.
TEST_P(ColtSaa, WhoDrawsTheHammerTooFarIsLedOn) {
    start(GameStartMode::tutorial_detach);
    const auto isShown = [&](const DetailController* part) {
        finger->letGoOfAll();
        finger->wait(60);
        return game->tutor_animation->isHinted(*part);
    };
    ASSERT_EQ(finger->play("hammer to cocked"), "");
    EXPECT_TRUE(isShown(revolver().triggerObj));
    EXPECT_EQ(pullTrigger(20), 0);
    EXPECT_TRUE(isShown(revolver().hammerObj));
    ASSERT_EQ(finger->play("hammer to halfCock 9%; gate to open"), "");
    GatedCylinder& cylinder = *revolver().cylObj;
    for (int turn = 0; turn < 6 && isShown(&cylinder); ++turn) {
        ASSERT_TRUE(finger->grab(cylinder));
        finger->drag({0, 0, -0.12f});
    }
    EXPECT_TRUE(isShown(cylinder.round)) << whereParts();
}

// A pull would fire the live round under it, and end the tutorial: the base pin, half out, keeps it from
// that.
TEST_P(ColtSaa, AHammerCockedOverALiveRoundIsLetDownWithoutAShot) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("hammer to halfCock; gate to open"), "");
    GatedCylinder& cylinder = *revolver().cylObj;
    for (int turn = 0; turn < 4; ++turn) {
        ASSERT_TRUE(finger->grab(cylinder));
        finger->drag({0, 0, -0.12f});
        finger->letGo();
        finger->wait(45);
    }
    ASSERT_EQ(finger->play("hammer to cocked"), "");
    ASSERT_TRUE(cylinder.isLive()) << whereParts();
    EXPECT_EQ(followGhosts(*game, *finger, 0), "") << whereParts();
    EXPECT_EQ(shots(), 0);
}

// A touch takes it over, and out of the hand.
TEST_P(ColtSaa, AGateThatIsShutAgainIsAskedForAgain) {
    start(GameStartMode::tutorial_detach);
    for (const char* move : {"gate to open", "gate to locked"}) {
        ASSERT_EQ(finger->play(move), "");
        finger->wait(30);
    }
    EXPECT_EQ(followGhosts(*game, *finger, 0), "") << whereParts();
}
