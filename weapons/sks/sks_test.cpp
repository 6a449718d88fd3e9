#include <cmath>

#include "engine/scene/camera.h"
#include "testing/weapon_test.h"
#include "weapons/sks/game.h"

WEAPON_TEST(sks,
            {
                .weapon = "sks",
                .refill = nullptr,
                .reload = "stripperClip to seated; stripperClip pushed 10 times; stripperClip to "
                          "detached; boltCarrier to attached 100%",
                .capacity = 9,
                .refilled = 10,
                .safe = "safety to safe",
                .opens = "boltCarrier to attached 85%",
                .attempts =
                    {
                        {"the cover under its lever", GameStartMode::detaching, "", "cover to detached",
                         "its lever must be out"},
                        {"the gas tube under its lever", GameStartMode::detaching, "", "gasTube to detached",
                         "gasTubeLever must not be 'locked'"},
                        {"the stock in the field strip", GameStartMode::detaching, "floorplate to open",
                         "stock to detached", "it must be a game with shots"},
                        {"the cleaning rod past the bayonet", GameStartMode::firing, "bayonet to extended",
                         "cleaningRod to detached", "bayonet must not be 'extended'"},
                        {"a clip over a closed bolt", GameStartMode::firing, "", "stripperClip to seated",
                         "the port must be open"},
                        {"a clip without the carrier that guides it", GameStartMode::firing,
                         "coverLever to open; cover to detached; recoilSpring to detached; boltCarrier to "
                         "detached",
                         "stripperClip to seated", "boltCarrier must be in"},
                        {"clearing the chamber before the magazine is empty", GameStartMode::detaching, "",
                         "boltCarrier to attached 100%", Attempt::penalised},
                    },
                .undone = {{4, "cover to attached"}},
            });

namespace {

class Sks : public WeaponTest {
protected:
    sksGameCtrl& rifle() { return static_cast<sksGameCtrl&>(*game); }
    // Every live cartridge that there is.
    int countCartridges() {
        int count = rounds() + rifle().clipObj->ammo_size;
        for (const BulletShell* shell : rifle().BulletInserterObj->bulletPoolObj->shells())
            count += shell->object->isActive() && !shell->isBulletFired;
        return count;
    }
};

INSTANTIATE_TEST_SUITE_P(sks, Sks, testing::Values(&sksHints));

}  // namespace

TEST_P(Sks, AnOpenMagazineDropsAllCartridgesAndTheyCanBeLoadedAgain) {
    start(GameStartMode::firing);
    const int all = countCartridges();
    ASSERT_EQ(finger->play("floorplate to open"), "");
    finger->wait(400);
    EXPECT_EQ(rounds(), 0);
    EXPECT_EQ(countCartridges(), all);
    ASSERT_EQ(finger->play("floorplate to attached; boltCarrier to attached 100%"), "") << whereParts();
    ASSERT_TRUE(rifle().slideObj->isHeldOpen) << "an empty magazine keeps it open";
    ASSERT_EQ(finger->play("loadingPort loaded 3 times"), "");
    EXPECT_EQ(rounds(), 3);
    EXPECT_EQ(countCartridges(), all);
    ASSERT_EQ(finger->play("boltCarrier to attached 100%"), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Sks, AShotThrowsOutAnUnlockedCoverAndTheSpring) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; coverLever to open"), "");
    finger->wait(60);
    EXPECT_EQ(pullTrigger(20), 1);
    finger->wait(60);
    EXPECT_TRUE(off(rifle().coverObj)()) << whereParts();
    EXPECT_TRUE(off(rifle().recoilObj)()) << whereParts();
    EXPECT_FALSE(off(rifle().slideObj)());
    ASSERT_EQ(finger->play("boltCarrier to attached 0%; recoilSpring to attached; cover to attached; "
                           "coverLever to locked; boltCarrier to attached 100%"),
              "")
        << whereParts();
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Sks, TheSpringThatAShotThrowsOutLiesInThePictureAndClosesNothing) {
    for (const char* cover : {"coverLever to open", "coverLever to open; cover to detached"}) {
        SCOPED_TRACE(cover);
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play(hints().load + "; " + cover), "");
        EXPECT_EQ(pullTrigger(20), 1);
        finger->wait(150);
        EXPECT_GT(rifle().slideObj->getOpenPercent(), 0.9f);
        for (const DetailController* thrown :
             std::initializer_list<const DetailController*>{rifle().recoilObj, rifle().coverObj}) {
            EXPECT_TRUE(thrown->isOff());
            EXPECT_GT(scene->findOne<Camera>()->toViewport(thrown->object->position()).x, 0)
                << thrown->object->name;
        }
    }
}

TEST_P(Sks, TheSpringPushesOutAnUnlockedCover) {
    start(GameStartMode::firing);
    const DrawnStock& cover = *rifle().coverObj;
    ASSERT_EQ(finger->play("coverLever to open"), "");
    finger->wait(60);
    EXPECT_EQ(cover.AttachedPhase, DrawnStock::comingOff);
    EXPECT_TRUE(cover.soundCtrl->isAllowedToPlay(cover.soundOut1)) << "it is heard";
    ASSERT_EQ(finger->play("cover to attached"), "");
    finger->wait(60);
    EXPECT_EQ(cover.AttachedPhase, DrawnStock::seated);
    ASSERT_EQ(finger->play("coverLever to locked"), "");
}

TEST_P(Sks, ItsCarrierIsHeardAtTheCoverThatStopsIt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    const CoveredSlide& carrier = *rifle().slideObj;
    EXPECT_TRUE(carrier.soundCtrl->isAllowedToPlay(carrier.soundBack));
}

TEST_P(Sks, ComesOutOfItsStockOnlyWhenItIsFiredWith) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("floorplate to open"), "");
    finger->wait(400);
    ASSERT_EQ(finger->play("coverLever to open; cover to detached; recoilSpring to detached; boltCarrier to "
                           "detached; safety to safe; triggerHousing to detached; magazineBody to detached; "
                           "cleaningRod to detached; bayonet to between; stock to detached"),
              "")
        << whereParts();
    const float before = rifle().magObj->object->position().x;
    finger->grab(*rifle().magCoverObj);
    finger->drag({0.3f, 0, 0});
    EXPECT_GT(rifle().magObj->object->position().x, before + 0.1f) << "the floorplate carries it";
    finger->letGoOfAll();
    ASSERT_EQ(finger->play("stock to attached; magazineBody to attached; triggerHousing to attached"), "")
        << whereParts();
}

TEST_P(Sks, AnEmptyClipIsFilledOnTheCarton) {
    start(GameStartMode::firing);
    rifle().MagazineBulletsObj->Reload(0);
    ASSERT_EQ(finger->play("boltCarrier to attached 100%; stripperClip to seated; stripperClip pushed 10 "
                           "times; stripperClip to detached"),
              "");
    StripperClip& clip = *rifle().clipObj;
    ASSERT_TRUE(finger->grab(clip));
    finger->carry(clip, clip.reloadObject->position());
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(clip.ammo_size, 10);
}

TEST_P(Sks, TheFollowerSlopesWithTheCartridges) {
    start(GameStartMode::firing);
    const Object& follower = *scene->find("follower");
    const auto slope = [&](int cartridges) {
        rifle().MagazineBulletsObj->Reload(cartridges);
        finger->wait(20);
        return std::abs(std::remainder(follower.localEuler().y, 360.0f));
    };
    EXPECT_NEAR(slope(0), 0, 3);
    EXPECT_NEAR(slope(10), 20, 3);
}
