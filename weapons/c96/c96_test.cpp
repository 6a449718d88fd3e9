#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/c96/game.h"

WEAPON_TEST(c96, {
                     .weapon = "c96",
                     .reload = "magazine to attached; bolt to attached 100%",
                     .capacity = 10,
                     .safe = "safety to safe",
                     .attempts =
                         {
                             {"the grip with the hammer down", GameStartMode::detaching,
                              "magazine to detached", "gripLock to pressed", "hammer must be 'cocked'"},
                             {"the grip with the magazine in", GameStartMode::firing, "hammer to cocked",
                              "gripLock to pressed; grip to detached", "magazine must be off"},
                             {"the magazine without the grip", GameStartMode::attaching, "",
                              "magazine to attached", "grip must be in"},
                             {"the lock frame without its locking block", GameStartMode::attaching, "",
                              "lockFrame to attached", "lockingBlock must be in"},
                             {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                              "bolt to attached 100%", Attempt::penalised},
                         },
                     .undone = {{.steps = 3, .moves = "grip to attached; trigger to pulled"}},
                 });

namespace {

class C96 : public WeaponTest {
protected:
    c96GameCtrl& pistol() { return static_cast<c96GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(c96, C96, testing::Values(&c96Hints));

}  // namespace

TEST_P(C96, AClipFillsAnEmptyMagazine) {
    start(GameStartMode::firing);
    pistol().magObj->MagazineBulletsObj->Reload(0);
    ASSERT_EQ(finger->play("bolt to attached 100%; stripperClip to seated; stripperClip pushed 10 times"),
              "");
    EXPECT_TRUE(pistol().magObj->MagazineBulletsObj->isFull());
    EXPECT_GT(pistol().boltObj->getOpenPercent(), 0.5f) << "the clip holds it";
    ASSERT_EQ(finger->play("stripperClip to detached"), "");
    finger->wait(60);
    EXPECT_TRUE(pistol().boltObj->isOnFirePosition());
    for (int shot = 1; shot <= 10; ++shot)
        ASSERT_EQ(pullTrigger(20), 1) << shot;
    finger->wait(60);
    EXPECT_GT(pistol().boltObj->getOpenPercent(), 0.5f) << "the empty magazine holds it";
}

TEST_P(C96, AnEmptyClipPassesOverTheOpenPistolToTheBox) {
    start(GameStartMode::firing);
    pistol().magObj->MagazineBulletsObj->Reload(0);
    ASSERT_EQ(finger->play("bolt to attached 100%; stripperClip to seated; stripperClip pushed 10 times; "
                           "stripperClip to detached"),
              "");
    pistol().magObj->MagazineBulletsObj->Reload(0);
    ASSERT_EQ(finger->play("bolt to attached 100%"), "");
    StripperClip& clip = *pistol().clipObj;
    const Leg& guide = *clip.way().at(StripperClip::seated);
    ASSERT_TRUE(finger->grab(clip));
    for (const float share : {1.5f, 1.0f, 0.5f, 0.0f}) {
        finger->carry(clip, clip.way().spot(guide, 0).position +
                                share * DetailController::alongPath(clip.AttachedBounds));
        EXPECT_TRUE(clip.isOff()) << share;
    }
    finger->carry(clip, clip.reloadObject->position());
    finger->letGo();
    finger->wait(60);
    EXPECT_EQ(clip.ammo_size, clip.capacity());
}

TEST_P(C96, AClipHoldsTheBoltThoughTheGripIsUnlocked) {
    start(GameStartMode::firing);
    pistol().magObj->MagazineBulletsObj->Reload(0);
    ASSERT_EQ(finger->play("bolt to attached 100%; stripperClip to seated; gripLock to pressed"), "");
    finger->letGoOfAll();
    finger->wait(60);
    ASSERT_FALSE(in(pistol().gripObj)());
    EXPECT_GT(pistol().boltObj->getOpenPercent(), 0.5f);
    ASSERT_EQ(finger->play("stripperClip to detached"), "");
    finger->wait(60);
    EXPECT_TRUE(pistol().boltObj->isOnFirePosition()) << "the empty magazine holds it only by the grip";
}

TEST_P(C96, NoCartridgeLeavesTheClipWithoutAMagazine) {
    start(GameStartMode::firing);
    pistol().magObj->MagazineBulletsObj->Reload(0);
    ASSERT_EQ(finger->play("bolt to attached 100%; stripperClip to seated; magazine to detached"), "");
    EXPECT_NE(finger->play("stripperClip pushed 1 times"), "");
    EXPECT_EQ(pistol().clipObj->ammo_size, 10);
}

TEST_P(C96, ALockFrameThatIsPutInSlidesHome) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("recoilSpring to attached; bolt to attached; boltKey to attached; "
                           "firingPin to attached; lockingBlock to attached"),
              "");
    ASSERT_EQ(finger->play("lockFrame to attached 80% held"), "");
    finger->letGoOfAll();
    finger->wait(120);
    EXPECT_TRUE(in(pistol().lockFrameObj)());
    EXPECT_LT(pistol().lockFrameObj->travelled(), 0.01f);
}

TEST_P(C96, AHammerThatIsDownBlocksTheCatchOfTheGrip) {
    start(GameStartMode::firing);
    const auto pressedIn = [&] {
        EXPECT_TRUE(finger->grab(*pistol().gripLockObj));
        finger->wait(60);
        const float travel = pistol().gripLockObj->way().progress();
        finger->letGoOfAll();
        return travel;
    };
    EXPECT_LT(pressedIn(), 0.3f);
    ASSERT_EQ(finger->play("hammer to cocked; gripLock to pressed"), "");
}

TEST_P(C96, ALooseGripThatIsOnlyTouchedStaysBesideThePistol) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; hammer to cocked; gripLock to pressed"), "");
    finger->letGoOfAll();
    finger->wait(30);
    ASSERT_TRUE(finger->grab(*pistol().gripObj));
    finger->drag({-0.8f, 0, 0});
    finger->letGo();
    finger->wait(30);
    ASSERT_TRUE(off(pistol().gripObj)());
    ASSERT_TRUE(finger->grab(*pistol().gripObj));
    finger->wait(30);
    finger->letGo();
    finger->wait(30);
    EXPECT_TRUE(off(pistol().gripObj)());
}

TEST_P(C96, AHandThatPullsTheGripOnToItsSeatDoesNotMeanTheCatch) {
    for (const auto& [pull, isOut] : {std::pair(0.6f, false), std::pair(-0.6f, true)}) {
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play("magazine to detached; hammer to cocked"), "");
        finger->letGoOfAll();
        const Box box = solidBounds(*pistol().gripObj->object);
        finger->grabAt(*pistol().gripObj, box.min + box.size() * Vec3(0.87f, 1, 0.4f));
        finger->drag(pistol().gripObj->object->right() * pull);
        finger->letGo();
        finger->wait(30);
        EXPECT_EQ(!in(pistol().gripObj)(), isOut);
    }
}

TEST_P(C96, AGripThatIsPushedBackRightAwayIsLocked) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; hammer to cocked"), "");
    finger->letGoOfAll();
    ASSERT_TRUE(finger->grab(*pistol().gripLockObj));
    finger->wait(40);
    ASSERT_FALSE(in(pistol().gripObj)());
    finger->drag({0.12f, 0, 0});
    finger->letGo();
    finger->wait(30);
    EXPECT_TRUE(in(pistol().gripObj)());
}

TEST_P(C96, WhoBringsAClipToTheFullPistolIsNotShownToEmptyIt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to attached 100%"), "");
    DetailController& clip = *scene->find("stripperClip")->get<DetailController>();
    ASSERT_TRUE(finger->grab(clip));
    finger->carry(clip, clip.way().spot(*clip.way().at(clip.way().first()), 1).position);
    finger->letGo();
    finger->wait(60);
    ASSERT_TRUE(clip.way().current().isLoose);
    EXPECT_TRUE(game->tutor_animation->shown().empty());
}
