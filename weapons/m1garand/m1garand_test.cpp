#include "core/game/tutorial_animation_controller.h"
#include "testing/hurried_hand.h"
#include "testing/weapon_test.h"
#include "weapons/m1garand/game.h"

WEAPON_TEST(m1garand,
            {
                .weapon = "m1garand",
                .refill = nullptr,
                .reload = "ammoClip to attached",
                .capacity = 7,
                .refilled = 8,
                .safe = "safety to on",
                .attempts =
                    {
                        {"the safety with the hammer down", GameStartMode::firing, "", "safety to on",
                         "hammer must not be 'down'"},
                        {"the housing under a locked guard", GameStartMode::detaching, "",
                         "triggerHousing to detached", "triggerGuard must not be in"},
                        {"the rod in before the bolt is back", GameStartMode::attaching, "bolt to attached",
                         "operatingRod to attached", "the bolt must be drawn back"},
                        {"the gas cylinder off a loaded rifle", GameStartMode::detaching,
                         "gasScrew to detached; gasLock to detached", "gasCylinder to detached",
                         Attempt::penalised},
                    },
            });

namespace {

class M1Garand : public WeaponTest {
protected:
    M1GarandGameCtrl& rifle() { return static_cast<M1GarandGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(m1garand, M1Garand, testing::Values(&m1garandHints));

}  // namespace

TEST_P(M1Garand, TheMouseIsLedOnWhenTheStockHasBeenPutBack) {
    start(GameStartMode::tutorial_detach);
    const std::vector<TutorClip> clips = game->tutor_animation->detachingClips();
    for (size_t step = 0; step < 3; ++step)
        ASSERT_EQ(finger->play(clips[step]), "");
    // He tries the rod, too, which doesn't come off.
    for (const char* move : {"gasScrew to unscrewed 100%", "operatingRod to attached 0%",
                             "operatingRod to detached", "stock to attached 100%", "stock to comingOff"}) {
        finger->play(move);
        finger->letGoOfAll();
        finger->wait(30);
    }
    HurriedHand mouse(*scene, {.pictures = 30, .beyond = 0.05f});
    for (int things = 0; things < 30 && game->gameState <= GameController::playing; ++things)
        mouse.doNextThing();
    EXPECT_EQ(game->gameState, GameController::win) << mouse.whatItDid();
}

TEST_P(M1Garand, TheLastShotThrowsOutTheClipAndAFullOneClosesTheBolt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    while (rounds() > 0) {
        EXPECT_EQ(rifle().ammoClipObj->AttachedPhase, m1garandClip::seated);
        ASSERT_EQ(pullTrigger(20), 1);
    }
    EXPECT_EQ(rifle().ammoClipObj->AttachedPhase, DetailDetachable::loose);
    EXPECT_TRUE(rifle().operatingRodObj->isOpen());
    finger->wait(90);
    ASSERT_EQ(finger->play(hints().reload), "");
    finger->wait(30);
    EXPECT_TRUE(rifle().operatingRodObj->isOnFirePosition());
    EXPECT_EQ(rounds(), 8);
}

TEST_P(M1Garand, AHandLeadsTheRodPastItsCatchAndNoClipGoesIntoAClosedAction) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    while (rounds() > 0)
        ASSERT_EQ(pullTrigger(20), 1);
    finger->wait(90);
    ASSERT_EQ(finger->play("operatingRod to attached 0%"), "");
    EXPECT_TRUE(rifle().operatingRodObj->isOnFirePosition());
    EXPECT_NE(finger->play(hints().reload), "");
}

TEST_P(M1Garand, AGameBegunAgainKeepsItsClip) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    while (rounds() > 0)
        ASSERT_EQ(pullTrigger(20), 1);
    game->StartGame(GameController::firing);
    finger->wait(120);
    EXPECT_EQ(rifle().ammoClipObj->AttachedPhase, m1garandClip::seated);
    EXPECT_EQ(rounds(), 7);
}

TEST_P(M1Garand, WithoutTheRecoilSpringOnlyTheTopRoundOfAFullClipIsFed) {
    start(GameStartMode::firing);
    rifle().ammoClipObj->BulletsObj->Reload(8);
    rifle().recoilGuideObj->onAllDetach();
    for (const int left : {7, 7}) {
        ASSERT_EQ(finger->play("operatingRod to attached 100%; operatingRod to attached 0%"), "");
        EXPECT_EQ(rifle().ammoClipObj->count(), left);
    }
    EXPECT_EQ(rounds(), 7) << "the first has been thrown out, and nothing lifts the next";
}

TEST_P(M1Garand, ItsLatchLetsOutAClipThatIsNotEmpty) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    game->FlipRootDetail();  // the latch is on the left; the rod can be drawn from there, too
    finger->wait(60);
    ASSERT_EQ(finger->play("operatingRod to attached 100% held; clipLatch to 0 100%"), "");
    finger->wait(20);
    EXPECT_EQ(rifle().ammoClipObj->AttachedPhase, DetailDetachable::loose) << whereParts();
    EXPECT_EQ(rifle().ammoClipObj->count(), 6);
}

TEST_P(M1Garand, WithoutTheGasScrewAShotMovesNothing) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; gasScrew to detached"), "");
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_TRUE(rifle().BulletEmmiterObj->isFired) << "the case stays in the chamber";
}

TEST_P(M1Garand, ASeatedClipKeepsTheTriggerHousingIn) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*rifle().triggerGuardObj));
    finger->drag({0, 0, -1});
    EXPECT_EQ(rifle().triggerHousingObj->travelled(), 0);
}
