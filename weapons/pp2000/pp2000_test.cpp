#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/common/guarded_hammer_test.h"
#include "weapons/pp2000/game.h"

WEAPON_TEST(pp2000, {
                        .weapon = "pp2000",
                        .reload = "magazine to attached; slide to attached 100%",
                        .capacity = 20,
                        .automatic = "selector to automatic",
                        .safe = "selector to safe",
                        .attempts =
                            {
                                {"the slide out under the receiver", GameStartMode::firing, "",
                                 "slide to detached", "receiver must be off"},
                                {"the receiver on over an open slide", GameStartMode::firing,
                                 "receiver to detached; slide to attached 100%", "receiver to attached",
                                 "slide must be off"},
                                {"a second magazine in the well", GameStartMode::firing, "",
                                 "longMagazine to attached", "the well must be free"},
                                {"a magazine in the socket with the stock on it", GameStartMode::firing, "",
                                 "longMagazine to asStock", "stockRoot must be off"},
                                {"clearing the chamber before the magazine is out", GameStartMode::detaching,
                                 "", "slide to attached 100%", Attempt::penalised},
                            },
                    });

namespace {

class Pp2000 : public WeaponTest {
protected:
    pp2000GameCtrl& gun() { return static_cast<pp2000GameCtrl&>(*game); }
    // Let the slide go, and stop it with a round on its way into the chamber.
    void feedHalf() {
        game->TimeScale = 0.1f;
        ASSERT_EQ(finger->play("slide to attached 100%"), "");
        for (int i = 0; i < 60 && gun().BulletEmmiterObj->state != BulletEmmiter::magazin; ++i)
            finger->wait();
        game->TimeScale = 0;
        ASSERT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::magazin);
    }
};

INSTANTIATE_TEST_SUITE_P(pp2000, Pp2000, testing::Values(&pp2000Hints));
INSTANTIATE_TEST_SUITE_P(pp2000, GuardedHammer, testing::Values(&pp2000Hints));

}  // namespace

TEST_P(Pp2000, FiresFromEitherMagazineAndTakesTheOtherAsItsStock) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; stockRoot to detached; longMagazine to attached"), "");
    ASSERT_EQ(finger->play("magazine to asStock; slide to attached 100%; selector to automatic"), "");
    EXPECT_EQ(gun().field_strip_state, GameController::all_attached);
    const Vec3 bore = gun().BulletFiredObj->object->forward();
    EXPECT_GT(std::abs(glm::dot(gun().BulletEmmiterObj->object->forward(), bore)), 0.999f);
    EXPECT_EQ(pullTrigger(600), 44);
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 600, 60);
    EXPECT_NE(finger->play("stockRoot to attached"), "") << "over the magazine";
    finger->letGoOfAll();
    ASSERT_EQ(finger->play("longMagazine to detached; receiver to detached; slide to detached; "
                           "recoilSpring to detached"),
              "");
    EXPECT_EQ(gun().field_strip_state, GameController::all_detached) << "the other magazine is its stock";
}

TEST_P(Pp2000, ARoundHalfFedIsNeitherLostNorDoubled) {
    for (const char* opening : {"magazine to detached", "receiver to released"}) {
        SCOPED_TRACE(opening);
        start(GameStartMode::firing);
        const int before = rounds();
        feedHalf();
        ASSERT_EQ(finger->play(opening), "");
        EXPECT_EQ(rounds(), before);
        EXPECT_NE(gun().BulletEmmiterObj->state, BulletEmmiter::magazin);
    }
}

TEST_P(Pp2000, ASlideThatIsLedHomeSlowlyFiresUnderAHeldTrigger) {
    constexpr float kSlowly = 0.002f;
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("selector to automatic"), "");
    ASSERT_TRUE(finger->restOn(*scene->findOne<HookedTrigger>()));
    ASSERT_TRUE(finger->grab(*gun().slideObj));
    finger->drag({-1, 0, 0});
    const float drawn = gun().slideObj->getOpenPercent();
    ASSERT_GT(drawn, 0.9f);
    finger->drag(
        {0.9f * drawn * glm::length(DetailController::alongPath(gun().slideObj->AttachedBounds)), 0, 0});
    for (int i = 0; i < 200 && shots() == 0; ++i)
        finger->drag({kSlowly, 0, 0});
    EXPECT_GT(shots(), 0) << whereParts();
}

TEST_P(Pp2000, AFingerThatOnlyRestsOnItsLeverLoosensNothing) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; selector to automatic"), "");
    finger->restOn(*gun().receiverLockObj);
    ASSERT_TRUE(gun().receiverObj->touchedDown);
    EXPECT_GT(pullTrigger(120), 10);
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_TRUE(in(gun().receiverObj)());
    EXPECT_TRUE(gun().slideObj->isOnFirePosition());
}

TEST_P(Pp2000, OnSafeTheSlideOpensOnlyALittle) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("selector to safe"), "");
    ASSERT_TRUE(finger->grab(*gun().slideObj));
    finger->drag({-1, 0, 0});
    EXPECT_NEAR(gun().slideObj->getOpenPercent(), gun().slideObj->safeStop, 1e-4f);
}

TEST_P(Pp2000, OfTwoMagazinesTheOneJustDrawnIsShownToGoIn) {
    for (const char* before : {"", "stockRoot to detached; longMagazine to asStock"}) {
        SCOPED_TRACE(before);
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play(before), "");
        ASSERT_EQ(finger->play("magazine to detached"), "");
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_EQ(pullTrigger(30), 0);
        finger->wait(60);
        const std::vector<const ClipMove*> shown = game->tutor_animation->shown();
        ASSERT_EQ(shown.size(), 1u);
        EXPECT_EQ(shown.front()->part->object->name, "magazine");
    }
}

TEST_P(Pp2000, ItsButtSlidesOutBeforeItSwingsOpen) {
    start(GameStartMode::firing);
    game->FlipRootDetail();
    finger->wait(40);
    const pp2000Stock& butt = *gun().stockObj;
    ASSERT_TRUE(finger->grab(*gun().stockObj));
    finger->wait(2);
    EXPECT_EQ(butt.AttachedPhase, SideFoldingStock::folded);
    EXPECT_GT(butt.travelled(), 0.1f);
    finger->letGo();
    finger->wait(60);
    EXPECT_LT(butt.travelled(), 0.01f) << "it springs back";
    EXPECT_EQ(finger->play("stock to unfolded; stock to folded"), "");
}

TEST_P(Pp2000, ItsStockIsOnAtTheStartOfEveryGame) {
    for (const auto mode : {GameStartMode::attaching, GameStartMode::detaching, GameStartMode::firing}) {
        start(mode);
        EXPECT_TRUE(in(gun().stockRootObj)());
    }
}
