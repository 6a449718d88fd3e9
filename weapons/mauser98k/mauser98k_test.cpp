#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/mauser98k/game.h"

WEAPON_TEST(
    mauser98k,
    {
        .weapon = "mauser98k",
        .refill = nullptr,
        .reload = "bolt to drawn 100%; stripperClip to seated; stripperClip pushed 5 times; bolt to closed",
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
                 "cleaningRod to detached; floorplateCatch to pressed; floorplate to detached; "
                 "bolt to drawn 100%",
                 Attempt::penalised},
                {"the floorplate of a loaded magazine", GameStartMode::firing, "",
                 "floorplateCatch to pressed", "the magazine must be empty"},
                {"lifting the handle on safe", GameStartMode::firing,
                 "bolt to drawn 100%; bolt to closed; safety to safe", "bolt to drawn",
                 "safety must not be 'safe'"},
                {"the cocking piece before the sleeve", GameStartMode::attaching, "mainspring to attached",
                 "cockingPiece to attached", "sleeve must be 'pushedIn'"},
                {"the bolt on its rails before the striker is in it", GameStartMode::attaching,
                 "floorplate to attached; cleaningRod to attached", "bolt to drawn", Attempt::costsNothing},
            },
        // Let go where it goes in it waits there for a hand.
        .undone = {{.steps = 2,
                    .moves = "bolt to drawn",
                    .isAttaching = true,
                    .told = "</color>Push the bolt forward"}},
    });

namespace {

class Mauser98k : public WeaponTest {
protected:
    mauser98kGameCtrl& rifle() { return static_cast<mauser98kGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(mauser98k, Mauser98k, testing::Values(&mauser98kHints));

}  // namespace

TEST_P(Mauser98k, TheClosingBoltThrowsOutAnEmptyClip) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to drawn 100%; stripperClip to seated; stripperClip pushed 1 times"), "");
    EXPECT_NE(finger->play("bolt to closed"), "") << "there are cartridges in the clip";
    finger->letGoOfAll();
    rifle().MagazineBulletsObj->Reload(0);
    ASSERT_EQ(finger->play("stripperClip pushed 4 times; bolt to closed"), "");
    EXPECT_TRUE(off(rifle().clipObj)());
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Mauser98k, TheSafetyDrawsTheStrikerOffItsSear) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to drawn 100%; bolt to closed"), "");
    const float onSear = rifle().strikerObj->getAttachedPercent();
    for (const char* place : {"safety to middle", "safety to safe"}) {
        ASSERT_EQ(finger->play(place), "");
        EXPECT_GT(rifle().strikerObj->getAttachedPercent(), onSear + 0.05f) << place;
        EXPECT_EQ(pullTrigger(20), 0) << place;
    }
    ASSERT_EQ(finger->play("safety to attached"), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Mauser98k, AHalfScrewedStrikerKeepsTheBoltOut) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("bolt to drawn 100%; boltStop to open held; bolt to detached"), "");
    ASSERT_EQ(finger->bring({rifle().strikerObj, mauser98kStriker::unscrewing, -1, true}), "");
    EXPECT_NE(finger->play("bolt to closed"), "");
}
