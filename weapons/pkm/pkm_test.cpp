/*
 * Plays the PKM through a simulated finger and checks the rules that its parts and its game set
 * up. The table gives the common weapon test its clips and refused attempts; the cases below it
 * cover what is particular to this gun, above all the travel of a cartridge from belt to tray.
 * Each case starts a game in a chosen mode, acts by clips, by the trigger or by setting a phase
 * directly, waits some frames for springs and falls, and then reads the state of the parts. play()
 * gives back an empty text when a clip succeeds.
 */
#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/pkm/game.h"

// An attempt holds its name, the mode, the clips that prepare it, the clip that is tried, and the
// refusal expected. The last one expects a penalty instead of a refusal. For the latches 'on'
// means open and 'off' means shut.
WEAPON_TEST(pkm, {
                     .weapon = "pkm",
                     .magazine = "box",
                     .unload = "cover to lifted; belt to inBox",
                     .reload = "box to attached; cover to lifted; belt to attached; cover to attached; "
                               "chargingHandle to inSlot 100%",
                     .capacity = 100,
                     .shotsPerPull = 100,
                     .safe = "safety to on",
                     .closes = "box to attached; cover to lifted; belt to attached; cover to attached",
                     .attempts =
                         {
                             {"making it safe with the trigger pulled", GameStartMode::attaching, "",
                              "trigger to pulled held; safety to on", "the trigger must be released"},
                             {"the barrel off with its lock shut", GameStartMode::firing, "",
                              "barrel to detached", "barrelLock must be 'on'"},
                             {"the box off with its belt in the gun", GameStartMode::firing,
                              "cover to lifted", "box to detached", "belt must not be 'attached'"},
                             {"the carrier out with its spring in", GameStartMode::firing,
                              "cover to lifted; belt to inBox; loadedCartridge to gone; feedTray to lifted",
                              "boltCarrier to detached", "recoilSpring must be off"},
                             {"the tray shut over the open lock of the barrel", GameStartMode::firing,
                              "cover to lifted; belt to inBox; loadedCartridge to gone; feedTray to lifted; "
                              "barrelLock to on",
                              "feedTray to attached", "barrelLock must be 'off'"},
                             {"the return spring out before the cleaning kit", GameStartMode::detaching,
                              "cover to lifted; belt to inBox; loadedCartridge to gone; feedTray to lifted; "
                              "box to detached",
                              "trigger to pulled; recoilSpring to detached", Attempt::penalised},
                         },
                 });

namespace {

class Pkm : public WeaponTest {
protected:
    // The cast is unchecked and holds because this fixture runs with the PKM's game alone.
    pkmGameCtrl& gun() { return static_cast<pkmGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(pkm, Pkm, testing::Values(&pkmHints));

}  // namespace

TEST_P(Pkm, TheGasKeySetsHowFastItFires) {
    start(GameStartMode::firing);
    // The key starts in the middle, and each tap moves it one setting: to one end, back through
    // the middle, then to the other end. So 650 comes up twice.
    for (const int expected : {650, 600, 650, 800}) {
        finger->wait(120);  // a burst of its own
        EXPECT_GT(pullTrigger(60), 3);
        EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, expected, 50);
        finger->grab(*gun().gasKeyObj);  // a tap is enough
        finger->letGoOfAll();
    }
}

TEST_P(Pkm, AFingerThatOnlyLiesOnItsHandleDoesNotKeepItFromFiring) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->restOn(*gun().cockingSlideObj));
    // The finger touches the handle in both rounds; 0.01 stands for a hundredth of its way, too
    // little to count as holding the carrier back.
    for (const float trembles : {0.0f, 0.01f}) {
        gun().cockingSlideObj->setInCurrentBoundsPercentPosition(trembles);
        EXPECT_GT(pullTrigger(30), 3) << "drawn by " << trembles;
    }
}

TEST_P(Pkm, UnderAnOpenCoverItFiresTheRoundOnTheTray) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cover to lifted"), "");
    // The one shot is the cartridge already on the tray. Another would have to drop there, and
    // that asks for a shut cover.
    EXPECT_EQ(pullTrigger(60), 1);
}

TEST_P(Pkm, AShotIsAMistakeAtOnceWhenItIsToBeTakenApart) {
    start(GameStartMode::detaching);
    EXPECT_GT(pullTrigger(60), 1);
    // The burst has several shots, yet it costs a single 0.5, because the first one already counts
    // as trying the step of unloading.
    EXPECT_EQ(gun().penalty, 0.5f);
    EXPECT_EQ(gun().progress_step, 1);
    // In the tutorial the same mistake ends the game instead of costing points.
    start(GameStartMode::tutorial_detach);
    pullTrigger(60);
    EXPECT_EQ(gun().gameState, GameController::game_over);
}

TEST_P(Pkm, AShotBeforeItIsTakenApartCostsButOnce) {
    start(GameStartMode::detaching);
    game->gameState = GameController::playing;
    // The shot is entered as a count rather than fired, so the penalty can only come with the
    // first clip, when the step is judged.
    gun().BulletFiredObj->FireCount = 1;
    const std::vector<TutorClip> clips = game->tutor_animation->detachingClips();
    ASSERT_EQ(finger->play(clips[0]), "");
    EXPECT_EQ(game->penalty, 0.5f);
    ASSERT_EQ(finger->play(clips[1]), "");
    ASSERT_EQ(finger->play(clips[2]), "");
    EXPECT_EQ(game->progress_step, 3);
    // Two more steps are done with the shot still counted, and the penalty has not grown.
    EXPECT_EQ(game->penalty, 0.5f);
}

TEST_P(Pkm, TheRamrodFallsApartWhenItIsPutDown) {
    start(GameStartMode::attaching);
    // Time for the front and rear pieces to fall out of a rod that lies loose when the game starts
    // in parts.
    finger->wait(120);
    EXPECT_EQ(gun().ramrod2Obj->AttachedPhase, FallingInsert::loose);
    EXPECT_EQ(gun().ramrod3Obj->AttachedPhase, FallingInsert::loose);
    finger->grab(*gun().ramrod3Obj);
    finger->wait(60);
    EXPECT_TRUE(gun().ramrodObj->touchedDown) << "any piece brings all of it";
    EXPECT_EQ(gun().ramrod2Obj->AttachedPhase, FallingInsert::inside);
    EXPECT_EQ(gun().ramrod3Obj->AttachedPhase, FallingInsert::inside);
}

TEST_P(Pkm, InPartsItsGasKeyStandsInTheMiddle) {
    start(GameStartMode::attaching);
    // Other parts begin apart here, with latches open, but the key has to stand at its normal
    // setting even so.
    EXPECT_EQ(gun().gasKeyObj->state, pkmGasKey::normally);
}

TEST_P(Pkm, ABeltTakenOffGetsItsHalfDrawnCartridgeBack) {
    start(GameStartMode::firing);
    EXPECT_GT(pullTrigger(20), 0);
    // Led home by hand the carrier grips the next one.
    ASSERT_EQ(finger->play("safety to on; safety to off"), "");
    holdTrigger();
    // Waits frame by frame, since the claw grips only when the carrier is home and the tray is
    // empty.
    while (gun().BulletInserterObj->state != pkmBulletInserter::drawn)
        finger->wait();
    // Read after the grip, which has already lowered the count by one. If 90 are left here, the
    // cartridge given back makes it 91.
    const int left = gun().beltObj->count();
    gun().beltObj->way().take(pkmBelt::inBox);
    // One frame is enough: the cartridge goes back as soon as it finds the belt in the box.
    finger->wait(1);
    EXPECT_EQ(gun().beltObj->count(), left + 1);
    EXPECT_EQ(gun().BulletInserterObj->state, pkmBulletInserter::gone);
}

TEST_P(Pkm, ACarrierLoweredOntoItsRailsGoesForward) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("bolt to attached; boltCarrier to turning"), "");
    // No hand and no return spring are at work here. The carrier has to finish turning and run
    // forward by the springs of its own legs.
    finger->wait(60);
    EXPECT_TRUE(gun().slideObj->isOnFirePosition()) << whereParts();
}

TEST_P(Pkm, TheCoverTakesTheTrayAlongInOneMovement) {
    start(GameStartMode::attaching);
    // Three clips for three steps: barrel locked, return spring in, cover closed. The last names
    // the cover alone, though its step also wants the tray shut.
    for (const char* clip :
         {"barrel to attached; barrelLock to off",
          "bolt to attached; boltCarrier to attached 0%; recoilSpring to attached", "cover to attached"})
        ASSERT_EQ(finger->play(clip), "");
    EXPECT_EQ(gun().feedTrayObj->AttachedPhase, FeedTray::closed);
    EXPECT_EQ(gun().progress_step, 3);
    EXPECT_EQ(gun().penalty, 0);
}

TEST_P(Pkm, OnSafeItCanNotBeCocked) {
    start(GameStartMode::firing);
    // The cartridge is taken out first, so that the pulled trigger lets the carrier forward
    // without a shot. The safety comes last because it needs the trigger released.
    ASSERT_EQ(finger->play("cover to lifted; belt to inBox; loadedCartridge to gone; trigger to pulled; "
                           "safety to on"),
              "");
    ASSERT_TRUE(gun().slideObj->isOnFirePosition());
    finger->drawOut(*gun().cockingSlideObj);
    // The stop for safe lies below 0.3 of the travel. The same pull with the safety off must pass
    // 0.9, which shows that it was the safety that held it.
    EXPECT_LT(gun().slideObj->getOpenPercent(), 0.3f);
    finger->letGoOfAll();
    finger->wait(30);
    ASSERT_EQ(finger->play("safety to off"), "");
    finger->drawOut(*gun().cockingSlideObj);
    EXPECT_GT(gun().slideObj->getOpenPercent(), 0.9f);
}

TEST_P(Pkm, ABoxThatIsNotFullGoesOnOnlyWhereItIsLetGo) {
    start(GameStartMode::firing);
    gun().beltObj->Reload(50);
    // In the box the belt no longer holds the box in the gun. With 50 cartridges it is not full,
    // so the box goes on only on release.
    gun().beltObj->way().take(pkmBelt::inBox);
    // Taken while the box still hangs in the gun, as the place to carry it back to.
    const Vec3 seat = gun().boxMagObj->object->position();
    ASSERT_EQ(finger->play("box to detached"), "");
    ASSERT_TRUE(finger->grab(*gun().boxMagObj));
    finger->carry(*gun().boxMagObj, seat);
    finger->carry(*gun().boxMagObj, scene->find("carton")->position());
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(gun().beltObj->count(), gun().beltObj->capacity())
        << "its way to the carton leads over the gun";

    // The carton has filled the belt, so it is set to 50 again. Otherwise the box would go on by
    // the ordinary way, without being let go.
    gun().beltObj->Reload(50);
    ASSERT_TRUE(finger->grab(*gun().boxMagObj));
    finger->carry(*gun().boxMagObj, seat);
    EXPECT_EQ(gun().boxMagObj->AttachedPhase, DetailDetachable::loose);
    finger->letGoOfAll();
    EXPECT_EQ(gun().boxMagObj->AttachedPhase, pkmBoxMag::latched);
}

TEST_P(Pkm, TheBrushIsScrewedOffTheRamrodInAGameOfFiringAlone) {
    start(GameStartMode::firing);
    EXPECT_EQ(finger->play("brush to detached; brush to attached"), "");
    start(GameStartMode::detaching);
    // The hand is barred from the brush outside a game of firing, so the clip must come back with
    // a refusal.
    EXPECT_NE(finger->play("brush to detached"), "");
}

TEST_P(Pkm, TheFoldedLegsOfItsBipodAreHookedTogether) {
    start(GameStartMode::firing);
    const auto hookAngle = [this] { return scene->find("bipodLatch")->localEuler().z; };
    finger->wait(2);
    EXPECT_NEAR(hookAngle(), 24, 0.1f);
    // Both folded positions must bring the hook from 24 to 90 degrees.
    for (const char* fold : {"bipod to folded", "bipod to foldedForward"}) {
        ASSERT_EQ(finger->play(fold), "");
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_NEAR(hookAngle(), 90, 0.1f) << fold;
    }
}

TEST_P(Pkm, UnderAnOpenCoverTheClawThrowsItsCartridgeOut) {
    start(GameStartMode::firing);
    game->ToggleTimeScale();
    game->ToggleTimeScale();
    holdTrigger();
    while (gun().BulletInserterObj->state != pkmBulletInserter::drawn)
        finger->wait();
    const int left = gun().beltObj->count();
    // The cover is set open directly while the cartridge is half drawn, so the next frames have to
    // throw it out instead of letting it drop.
    gun().coverObj->way().take(pkmCover::lifted);
    finger->wait(120);
    EXPECT_EQ(gun().BulletInserterObj->state, pkmBulletInserter::gone);
    // The cartridge left the belt when it was gripped. Thrown out, it is not given back, so the
    // count stays as it was.
    EXPECT_EQ(gun().beltObj->count(), left);
    EXPECT_EQ(gun().BulletFiredObj->FireCount, 1) << "the carrier has nothing to take along";
}

TEST_P(Pkm, NothingHoldsTheBeltOnceItsFirstCartridgeIsDrawnOutUnderTheOpenCover) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cover to lifted"), "");
    finger->wait(60);
    // The carrier on the sear is open past 0.7, and that alone keeps the belt on the tray under an
    // open cover.
    EXPECT_EQ(gun().beltObj->AttachedPhase, pkmBelt::onTray) << "the carrier stands behind it";
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_EQ(gun().beltObj->AttachedPhase, pkmBelt::inBox) << whereParts();
    // With the carrier forward its claw grips the next one, and then throws it out.
    ASSERT_EQ(finger->play("safety to off; trigger to pulled; belt to attached"), "") << whereParts();
    finger->wait(60);
    EXPECT_EQ(gun().BulletInserterObj->state, pkmBulletInserter::drawn);
    const int left = gun().beltObj->count();
    // Drawing the handle moves the carrier back, and the cartridge follows it out of its link.
    // Past 0.72 of that way nothing holds it down, and it is thrown out.
    finger->drawOut(*gun().cockingSlideObj);
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_EQ(gun().BulletInserterObj->state, pkmBulletInserter::gone);
    EXPECT_EQ(gun().beltObj->count(), left);
}

TEST_P(Pkm, TheNewBeltLiesInsideItsBox) {
    start(GameStartMode::firing);
    const pkmBelt& belt = *gun().beltObj;
    // Two on the belt and one on the tray make three shots, after which the belt runs out and
    // falls loose.
    gun().beltObj->Reload(2);
    pullTrigger(200);
    ASSERT_EQ(belt.AttachedPhase, pkmBelt::loose);
    belt.object->setLocalEuler({20, 30, 40});  // the empty one has fallen anyhow
    ASSERT_TRUE(gun().beltObj->ReloadAll());
    finger->wait(2);
    // The new belt must hang on the box and take its pose from there, whatever angle the fallen
    // one had.
    EXPECT_EQ(belt.object->parent(), gun().boxMagObj->object);
    EXPECT_LT(angleBetween(belt.object->localRotation(), fromEuler(belt.fromAngle)), 0.1f);
}

TEST_P(Pkm, ItsBeltHangsIntoTheBoxInEveryMode) {
    for (const GameStartMode mode : {GameStartMode::firing, GameStartMode::detaching}) {
        start(mode);
        finger->wait(2);
        const pkmBelt& belt = *gun().beltObj;
        const Box box = solidBounds(*gun().boxMagObj->object);
        // The index needs at least one cartridge on the belt: with none, -1 would become a huge
        // unsigned number.
        const Vec3 last = belt.links[static_cast<size_t>(belt.ammo_size - 1)]->position();
        EXPECT_TRUE(box.contains(last)) << last.x << ' ' << last.y << ' ' << last.z;
    }
}

TEST_P(Pkm, TheEmptyBeltFallsBesideTheGun) {
    // The gun is tried both ways round, as the empty belt must land clear of it on either side.
    for (const bool isTurned : {false, true}) {
        start(GameStartMode::firing);
        if (isTurned) game->FlipRootDetail();
        gun().beltObj->Reload(2);
        EXPECT_EQ(pullTrigger(120), 3);
        finger->wait(60);
        EXPECT_EQ(gun().beltObj->AttachedPhase, pkmBelt::loose);
        EXPECT_TRUE(finger->grab(*gun().beltObj));
        finger->letGoOfAll();
        // A belt lying on the gun would get in the way of the cover.
        EXPECT_EQ(finger->play("cover to lifted"), "") << "it lies on the gun";
    }
}

TEST_P(Pkm, ItIsTogetherOnlyWithItsLatchesShut) {
    start(GameStartMode::firing);
    finger->wait(2);
    ASSERT_EQ(game->field_strip_state, GameController::all_attached);
    // This opens the latch while every part stays on, so the change to medium comes from the latch
    // alone.
    ASSERT_EQ(finger->play("ramrodLatch to on"), "");
    finger->wait(2);
    EXPECT_EQ(game->field_strip_state, GameController::medium);
}
