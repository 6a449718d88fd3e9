#include <gmock/gmock.h>

#include "catalogue/i18n_controller.h"
#include "core/game/gui_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "engine/ui/text.h"
#include "testing/rounds.h"
#include "testing/weapon_test.h"
#include "weapons/webley4/game.h"

namespace {

const std::string kOpen = "barrelLock to pushed; barrel to open 100%";

}  // namespace

WEAPON_TEST(webley4, {
                         .weapon = "webley4",
                         .refill = nullptr,
                         .reload = kOpen + fillChambers(6) + "; barrel to closed",
                         .capacity = 6,
                         .opens = "barrelLock to pushed; barrel to open 100%",
                         .closes = "barrel to closed",
                         .attempts =
                             {
                                 {"the barrel without its lock", GameStartMode::firing, "", "barrel to open",
                                  "barrelLock must be 'pushed'"},
                                 {"the cylinder with its lever fixed", GameStartMode::detaching, kOpen,
                                  "cylinder to detached", "camLever must be 'open'"},
                                 {"the cylinder with the round in it", GameStartMode::detaching,
                                  kOpen + "; camScrew to detached; camLever to open", "cylinder to detached",
                                  Attempt::penalised},
                                 {"the screw without the cylinder", GameStartMode::attaching,
                                  "camLever to locked", "camScrew to attached", "cylinder must be in"},
                                 {"a shot before it is taken apart", GameStartMode::detaching, "",
                                  "trigger to pulled", Attempt::penalised},
                             },
                     });

namespace {

class Webley : public WeaponTest {
protected:
    webleyGameCtrl& revolver() { return static_cast<webleyGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(webley4, Webley, testing::Values(&webley4Hints));

}  // namespace

TEST_P(Webley, OpenedItThrowsOutTheCasesAndKeepsTheLiveRounds) {
    start(GameStartMode::firing);
    for (int shot = 0; shot < 4; ++shot)
        EXPECT_EQ(pullTrigger(45), 1);
    ASSERT_EQ(finger->play("barrelLock to pushed"), "");
    finger->wait(120);
    EXPECT_LT(revolver().barrelObj->travelled(), 0.9f) << "by itself it opens only so far";
    for (int chamber = 0; chamber < 6; ++chamber) {
        const Round* left = revolver().cylObj->roundIn(chamber);
        EXPECT_FALSE(left && left->isFired()) << "a case is left in chamber " << chamber;
    }
    ASSERT_EQ(finger->play("barrel to open 100%"), "");
    finger->wait(60);
    EXPECT_EQ(rounds(), 2);
    EXPECT_EQ(countCases(*scene), 4);
    EXPECT_FALSE(revolver().cylObj->areRoundsSeated()) << "the live ones stick out";
    // They stop the barrel, slide home, and let it close.
    ASSERT_EQ(finger->play("round7 to chamber2 40%; barrel to closed"), "");
    EXPECT_TRUE(revolver().cylObj->areRoundsSeated());
    EXPECT_EQ(rounds(), 3);
    int fired = 0;
    for (int pull = 0; pull < 6; ++pull)
        fired += pullTrigger(45);
    EXPECT_EQ(fired, 3);
}

TEST_P(Webley, AHandThatClosesItQuicklyNeedNotWaitForTheRounds) {
    start(GameStartMode::firing);
    webleyBarrel& barrel = *revolver().barrelObj;
    ASSERT_EQ(finger->play("barrelLock to pushed"), "");
    finger->wait(120);
    ASSERT_FALSE(revolver().cylObj->areRoundsSeated());
    ASSERT_TRUE(finger->grab(barrel));
    finger->drag(barrel.leverWay(barrel.object->localEuler(), barrel.fromAngle) * 1.1f);
    finger->wait(60);
    EXPECT_TRUE(barrel.isClosed());
}

TEST_P(Webley, FlungOpenItThrowsOutTheCasesToo) {
    start(GameStartMode::firing);
    for (int shot = 0; shot < 6; ++shot)
        EXPECT_EQ(pullTrigger(45), 1);
    ASSERT_EQ(finger->play("barrelLock to pushed"), "");
    finger->wait(120);
    revolver().barrelObj->object->setLocalEuler(revolver().barrelObj->toAngle);  // within one step
    finger->wait(60);
    EXPECT_EQ(countCases(*scene), 6);
}

TEST_P(Webley, AHammerThatSlipsFromTheThumbFiresNothing) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->turn(*revolver().hammerObj, 0.3f), "");
    finger->letGo();
    finger->wait(60);
    EXPECT_TRUE(revolver().hammerObj->isDown());
    EXPECT_EQ(shots(), 0);
}

TEST_P(Webley, ClosedItPushesTheCylinderHomeAndTheLeverDown) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(kOpen + "; camScrew to detached; camLever to open; cylinder to detached; "
                                   "barrel to closed"),
              "");
    EXPECT_TRUE(in(revolver().cylCamLeverObj)());
    ASSERT_EQ(finger->play(kOpen + "; cylinder to comingOff; barrel to closed; camScrew to attached"), "");
    EXPECT_TRUE(in(revolver().cylObj)());
    EXPECT_EQ(pullTrigger(45), 1);
}

TEST_P(Webley, TurnedOverAlreadyItIsNotToBeTurnedOver) {
    i18nController::English();
    PrefsController::currentWeapon = PrefsController::webley4;
    start(GameStartMode::tutorial_attach);
    const auto told = [&] {
        finger->wait(10);
        return game->guiCtrl->txtTutorHelp->text;
    };
    EXPECT_THAT(told(), testing::HasSubstr("Turn the revolver over, and lay on the right grip"));
    game->FlipRootDetail();
    EXPECT_THAT(told(), testing::HasSubstr("Lay on the right grip"));
    game->FlipRootDetail();
    EXPECT_THAT(told(), testing::HasSubstr("Turn the revolver over"));
}

TEST_P(Webley, TheCylinderGoesOnWithItsLeverDownToo) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("camLever to locked; cylinder to attached; camScrew to attached"), "");
    EXPECT_TRUE(in(revolver().cylObj)());
}

TEST_P(Webley, ACylinderPutOnTooEarlyComesOffOnceTheBarrelIsWideOpenAgain) {
    i18nController::English();
    PrefsController::currentWeapon = PrefsController::webley4;
    for (const auto& [open, told] :
         {std::pair("85%", "First open: Barrel"), {"91%", "First remove: Cylinder"}}) {
        start(GameStartMode::tutorial_attach);
        ASSERT_EQ(finger->play(std::string("cylinder to attached; barrel to open ") + open), "");
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_EQ(game->guiCtrl->txtTutorHelp->text, told) << open;
    }
}

TEST_P(Webley, AClickOnItsLockOpensTheBarrel) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*revolver().barrelLockObj));
    finger->wait(6);
    finger->letGo();
    finger->wait(30);
    EXPECT_FALSE(in(revolver().barrelObj)());
}
