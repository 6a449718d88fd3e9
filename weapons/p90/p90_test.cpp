/*
 * Checks how bolt, dust cover, hammer and magazine act on each other, by playing finger steps and
 * measuring where things end up. The hints also feed the shared test of guarded hammers. Magazine
 * tests drag by world distances instead of named steps, because they are about the path of the
 * hand.
 */
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/root_detail.h"
#include "testing/weapon_test.h"
#include "weapons/common/guarded_hammer_test.h"
#include "weapons/p90/game.h"

// The handle has to be drawn after the magazine goes on, since attaching it alone chambers
// nothing. Three attempts must be refused with the given reason; the last succeeds but is
// penalised.
WEAPON_TEST(p90, {
                     .weapon = "p90",
                     .reload = "magazine to attached; chargingHandle to inSlot 100%",
                     .capacity = 50,
                     .automatic = "selector to automatic",
                     .safe = "selector to safe",
                     .attempts =
                         {
                             {"the receiver off under the magazine", GameStartMode::firing, "",
                              "receiver to detached", "receiver must not be in"},
                             {"the hammer group out past the butt plate", GameStartMode::firing, "",
                              "hammerGroup to detached", "buttPlate must be off"},
                             {"the butt plate off behind the bolt", GameStartMode::firing, "",
                              "buttPlate to detached", "bolt must be off"},
                             {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                              "chargingHandle to inSlot 100%", Attempt::penalised},
                         },
                 });

namespace {

class P90 : public WeaponTest {
protected:
    p90GameCtrl& gun() { return static_cast<p90GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(p90, P90, testing::Values(&p90Hints));
INSTANTIATE_TEST_SUITE_P(p90, GuardedHammer, testing::Values(&p90Hints));

}  // namespace

TEST_P(P90, TheDustCoverHoldsADrawnBoltAndAShotThrowsItOpen) {
    start(GameStartMode::firing);
    ASSERT_NE(finger->play("dustCover to closed"), "") << "the closed bolt is in its way";
    // The handle is held back while the cover closes, as the cover can't shut over a closed bolt.
    // After that only the cover keeps the bolt from running forward.
    ASSERT_EQ(finger->play("chargingHandle to inSlot 100% held; dustCover to closed"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_GT(gun().slideObj->getOpenPercent(), 0.8f) << "it keeps the bolt back";
    ASSERT_EQ(finger->play("dustCover to open"), "");
    finger->wait(60);
    EXPECT_TRUE(gun().slideObj->isOnFirePosition());
    ASSERT_EQ(finger->play("selector to automatic"), "");
    EXPECT_GT(pullTrigger(60), 10);
    // The tolerance is a tenth either way, so 810 to 990 passes.
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 900, 90);
}

TEST_P(P90, TheMagazineIsLiftedAtItsRear) {
    start(GameStartMode::firing);
    const Object* lips = gun().BulletEmmiterObj->RightMagazinBounds;
    const Object* top = gun().magObj->MagazineBulletsObj->bullets[0];
    const Vec3 up = gun().rootDetail->object->forward();
    // The distance is projected on the weapon's own up direction, so a shift to the side or along
    // the barrel doesn't count as lifting.
    const float before = glm::dot(top->position() - lips->position(), up);
    ASSERT_TRUE(finger->grab(*gun().magObj));
    finger->drag(up * 0.3f);
    EXPECT_GT(glm::dot(top->position() - lips->position(), up), before + 0.05f);
}

TEST_P(P90, OneDragTakesTheMagazineAcrossTheWeaponToTheCarton) {
    // The drag ends right at the carton, or 0.8 to either side of it. All three must take the
    // magazine off, however far the hand misses.
    for (const float past : {0.0f, 0.8f, -0.8f}) {
        start(GameStartMode::firing);
        BoxMagazine& magazine = *gun().magObj;
        // Emptied first, so that the full count at the end can only come from the carton.
        magazine.MagazineBulletsObj->Reload(0);
        ASSERT_TRUE(finger->grab(magazine));
        const Vec3 way = magazine.reloadObject->position() - magazine.object->position();
        // Height is left out: the hand moves level, and the magazine has to clear the weapon by
        // itself.
        finger->drag({way.x + past, 0, way.z});
        finger->wait(30);
        EXPECT_TRUE(magazine.isOff()) << past;
        // Only the straight drag goes on to refill; for the two that miss, coming off is all that
        // is tested.
        if (past != 0) continue;
        finger->carry(magazine, magazine.reloadObject->position());
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_EQ(magazine.count(), 50);
    }
}

TEST_P(P90, WithTheReceiverOffTheBoltStillCocksTheHammer) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; receiverButton to pressed; receiver to detached"), "");
    ASSERT_NE(finger->play("bolt to detached"), "") << "past a hammer that is down";
    // Drawing the bolt fully back cocks the hammer even without the receiver and its handle. The
    // same move that was refused above then succeeds.
    ASSERT_EQ(finger->play("bolt to attached 100%"), "");
    finger->wait(60);
    EXPECT_TRUE(gun().slideObj->isOnFirePosition()) << "its springs close it";
    EXPECT_EQ(finger->play("bolt to detached"), "");
}
