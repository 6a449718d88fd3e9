/*
 * Plays the MG 42 with a simulated finger and checks what its parts, its belt, its shots and its
 * tutorial do. A table of clips and expected answers feeds the checks shared by the weapons, and
 * the fixture's own tests follow it. A test starts the game in one mode, brings the gun into a
 * state by clips or by grabbing and carrying, waits for the parts to settle, and then reads
 * phases, positions and counts. The order within a clip matters, since many parts are held by
 * others: the cover is lifted before the belt comes off, and the carrier is drawn back before the
 * barrel door opens.
 */
#include "core/game/clip_player.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/camera_controller.h"
#include "core/parts/root_detail.h"
#include "engine/scene/footprint.h"
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"
#include "weapons/mg42/game.h"

// A clip is a row of moves, "part to phase", parted by semicolons, with a percentage where the
// part has to go a set share of its way. An attempt gives its title, the start mode, the moves
// that lead up to it, the move that is tried, and what must come of it: either the text of the
// refusal or one of the Attempt values.
WEAPON_TEST(mg42, {
                      .weapon = "mg42",
                      .magazine = "belt",
                      .frees = "cover to lifted",
                      .reload = "cover to lifted; belt to attached; cover to attached; "
                                "cockingSlide to attached 100%",
                      .capacity = 50,
                      .shotsPerPull = 50,
                      .safe = "safety to on",
                      .opens = "cover to lifted",
                      .closes = "cover to lifted; belt to attached; cover to attached",
                      .attempts =
                          {
                              {"the barrel out with its door shut", GameStartMode::firing, "",
                               "barrel to detached", "barrelDoor must be 'open'"},
                              {"the buffer off with the butt on", GameStartMode::firing, "",
                               "buffer to detached", "butt must be off"},
                              {"the door open with the carrier forward", GameStartMode::firing, "",
                               "barrelDoor to open", "boltCarrier must not be 'attached'"},
                              {"the bipod on at the rear first", GameStartMode::attaching, "",
                               "bipodClamp to atRear", Attempt::penalised},
                              {"drawing back a carrier that no sear holds", GameStartMode::detaching,
                               "cover to lifted; belt to detached; feedTray to lifted 5%; gripPin to "
                               "detached; grip to detached",
                               "cockingSlide to attached 98%", Attempt::costsNothing},
                              {"the butt off before the belt is out", GameStartMode::detaching, "",
                               "butt to detached; buffer to detached; recoilSpring to detached",
                               Attempt::penalised},
                          },
                      // With the tray lifted that would be the next step, but not a right one.
                      .undone = {{1, "coverPin to detached; cockingSlide to attached 100%"},
                                 {.steps = 2,
                                  .moves = "feedTray to attached; cover to lifted",
                                  .isAttaching = true,
                                  .told = "First open: Feed tray"}},
                  });

namespace {

class Mg42 : public WeaponTest {
protected:
    // The unchecked cast holds because this suite is instantiated with the hints of this one gun;
    // hints of another weapon would make it wrong.
    mg42GameCtrl& gun() { return static_cast<mg42GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(mg42, Mg42, testing::Values(&mg42Hints));

}  // namespace

TEST_P(Mg42, FiresAtItsRateAndSlowerWithoutItsFlashHider) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cockingSlide to attached 100%"), "");
    // Cocked once for both bursts, so the first must leave the carrier ready for the second. Both
    // also draw on the same belt of 50.
    const int shots = pullTrigger(60);
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 1200, 40);
    ASSERT_EQ(finger->play("flashHider to detached"), "");
    // The halving is of whole numbers: 21 shots give 10, so 8 to 12 pass without the flash hider.
    EXPECT_NEAR(pullTrigger(60), shots / 2, 2);
}

TEST_P(Mg42, AShotIsAMistakeAtOnceWhenItIsToBeTakenApart) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("cockingSlide to attached 100%"), "");
    EXPECT_GT(pullTrigger(20), 0);
    // The whole burst costs 0.5, however many shots the pull let off.
    EXPECT_EQ(gun().penalty, 0.5f);
    EXPECT_EQ(gun().progress_step, 1);
}

TEST_P(Mg42, ItsCoverStaysShutInABurst) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cockingSlide to attached 100%"), "");
    holdTrigger();
    // Gives the burst time to begin, so that the cover is not asked about while the gun is still
    // at rest.
    finger->wait(10);
    const Legs& cover = gun().coverObj->way();
    // The first transition on the way from closed to lifted, the one a hand would have to make to
    // open the cover.
    const Transition& opening = *cover.route(FeedCover::closed, FeedCover::lifted).front();
    for (int step = 0; step < 60; ++step) {
        finger->wait();
        // Asks whether the transition may be made without trying it, so the question can be put in
        // every step and the burst goes on undisturbed.
        EXPECT_FALSE(cover.isAllowed(opening)) << "in step " << step;
    }
    finger->letGoOfAll();
    // Once the trigger is free the same cover must open, which shows that it was the burst that
    // held it shut.
    EXPECT_EQ(finger->play("cover to lifted"), "");
}

TEST_P(Mg42, AHandThatCocksItTakesTheBarrelAlongAsFarAsTheBoltIsLocked) {
    start(GameStartMode::firing);
    // The barrel's place as a share of its recoil way: about 0 at rest and 1 when it is fully
    // back.
    const auto recoiled = [this] {
        return gun().barrelObj->getInCurrentBoundsPercentPosition(gun().barrelObj->RecoilBounds);
    };
    ASSERT_TRUE(finger->grab(*gun().cockingSlideObj));
    float farthest = 0;
    for (int step = 0; step < 40; ++step) {
        // Forty drags of 0.02 make 0.8 in all, towards the rear, which is negative x.
        finger->drag({-0.02f, 0, 0});
        // The farthest point is kept, because the barrel is let go when the bolt unlocks and may
        // be on its way home before the hand has finished.
        farthest = std::max(farthest, recoiled());
    }
    EXPECT_GT(farthest, 0.9f);
    finger->letGo();
    finger->wait(60);
    // With the hand gone the barrel has to be back within a hundredth of its way.
    EXPECT_LT(recoiled(), 0.01f);
}

TEST_P(Mg42, AUsedBeltIsCarriedOverTheGunButGoesOnWhereItIsLetGo) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cockingSlide to attached 100%"), "");
    ASSERT_GT(pullTrigger(30), 0);
    ASSERT_EQ(finger->play("cover to lifted; belt to detached"), "");
    // Where the belt goes in. It is read once, and both the carrying and the letting go are
    // measured from it.
    const Vec3 entry = gun().beltObj->AttachedBounds->child(0)->position();
    ASSERT_TRUE(finger->grab(*gun().beltObj));
    // To one side, straight over the entry and to the other side: even at 0, exactly over its
    // place, the belt stays loose as long as it is held.
    for (const float aside : {0.6f, 0.0f, -0.6f}) {
        finger->carry(*gun().beltObj, entry + Vec3(aside, 0, 0));
        EXPECT_EQ(gun().beltObj->AttachedPhase, Belt::loose);
    }
    finger->carry(*gun().beltObj, entry);
    finger->letGo();
    finger->wait(60);
    // The same spot as the middle one of the loop, but now let go, and that alone puts the belt on
    // the tray.
    EXPECT_EQ(gun().beltObj->AttachedPhase, Belt::onTray);
}

TEST_P(Mg42, ABeltLetGoAtTheClosedGunDoesNotLieAsIfItWereIn) {
    constexpr float kSeenApart = 0.3f;  // from where its first cartridge would lie
    start(GameStartMode::firing);
    // The cover is shut again after the belt is out, so the belt has no way in at any of the three
    // spots.
    ASSERT_EQ(finger->play("cover to lifted; belt to detached; cover to attached"), "");
    Belt& belt = *gun().beltObj;
    for (const float drawnOut : {0.0f, 0.5f, 1.0f}) {
        SCOPED_TRACE(drawnOut);
        ASSERT_TRUE(finger->grab(belt));
        // The place the belt would have on its tray leg if it were drawn out by this share: 0,
        // half or the whole way.
        const Vec3 hung = belt.way().spot(*belt.way().at(Belt::onTray), drawnOut).position;
        // First 0.6 off to the side, then to the spot, so that in each round the belt arrives
        // there from outside.
        finger->carry(belt, hung + Vec3(0, 0, -0.6f));
        finger->carry(belt, hung);
        finger->letGo();
        finger->wait(60);
        ASSERT_TRUE(belt.isOff());
        // A box round the positions of the links, not round their meshes; its far side in z is
        // what counts below.
        Box links;
        for (const Object* link : belt.links)
            links.add(link->position());
        // Even the link nearest the gun must lie more than 0.3 short of the first cartridge's
        // place: if that is at z 0.1, the links have to stay below -0.2.
        EXPECT_LT(links.max.z + kSeenApart, belt.line.front()->position().z);
    }
}

TEST_P(Mg42, WithItsBarrelDoorOpenItThrowsOutALiveCartridge) {
    start(GameStartMode::firing);
    // Cocked first, as the door would not open with the carrier forward.
    ASSERT_EQ(finger->play("cockingSlide to attached 100%; barrelDoor to open"), "");
    EXPECT_EQ(pullTrigger(60), 0);
    // One cartridge of the 50 has left the belt though no shot was counted, and the long pull
    // brings no second one.
    EXPECT_EQ(gun().beltObj->count(), 49);
    EXPECT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::emmited);
}

TEST_P(Mg42, AShotWithTheBufferTurnedLooseThrowsTheCarrierOut) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cockingSlide to attached 100%; butt to detached"), "");
    std::string mistake;
    // "held" leaves the buffer in the hand on its rail, turned loose but not yet off, while the
    // trigger is pulled. That is why everything is let go of only after the shot.
    const TutorClip turning = TutorClip::parse(*scene, "turning: buffer to onRail held", mistake);
    ASSERT_EQ(finger->bring(turning.moves.front()), mistake);
    // One shot and no more: it throws out the carrier, so nothing is left to feed and fire the
    // next.
    EXPECT_EQ(pullTrigger(60), 1);
    finger->letGoOfAll();
    EXPECT_EQ(gun().slideObj->AttachedPhase, mg42Slide::loose);
    EXPECT_EQ(gun().bufferObj->AttachedPhase, mg42Buffer::loose);
    EXPECT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::emmited) << "it takes its case along";
    // Puts the gun together from the inside out. The spring has to come away first to let the
    // carrier in, then it goes back behind the carrier, and buffer and butt close the receiver.
    ASSERT_EQ(finger->play("recoilSpring to detached; boltCarrier to onSear; recoilSpring to attached; "
                           "buffer to attached; butt to attached; cockingSlide to attached 100%"),
              "")
        << whereParts();
    // More than the single shot from above, so the gun cycles again and nothing is left over from
    // the accident.
    EXPECT_GT(pullTrigger(30), 1);
}

TEST_P(Mg42, WhatSitsInTheBoltFallsOutWhenThatIsPutDown) {
    start(GameStartMode::attaching);
    // Time for the inserts to drop out of the bolt, which lies on the table at the start.
    finger->wait(120);
    EXPECT_EQ(gun().boltLockerObj->AttachedPhase, FallingInsert::loose);
    EXPECT_EQ(gun().ejectorObj->AttachedPhase, FallingInsert::loose);
    // Lifting the bolt is all that is done; the inserts must find their way back in without being
    // touched.
    ASSERT_TRUE(finger->grab(*gun().boltObj));
    finger->wait(60);
    EXPECT_EQ(gun().boltLockerObj->AttachedPhase, FallingInsert::inside);
    EXPECT_EQ(gun().ejectorObj->AttachedPhase, FallingInsert::inside);
}

TEST_P(Mg42, LosesNoCartridgeInTheSlowestMotion) {
    start(GameStartMode::firing);
    // Switched twice to reach the slowest of the time scales.
    game->ToggleTimeScale();
    game->ToggleTimeScale();
    ASSERT_EQ(finger->play("cockingSlide to attached 100%"), "");
    holdTrigger();
    // Runs until the belt has left the tray. The limit of 300 rounds makes a gun that stops
    // feeding fail on the count below instead of keeping the test running for ever.
    for (int steps = 0; steps < 300 && gun().beltObj->AttachedPhase == Belt::onTray; ++steps)
        finger->wait(60);
    EXPECT_EQ(gun().BulletFiredObj->FireCount, hints().capacity);
}

TEST_P(Mg42, TheLooseBipodIsCarriedByItsLegs) {
    start(GameStartMode::attaching);
    const Vec3 leg = gun().legLObj->object->get<Collider>()->bounds().centre();
    // The point lies on the left leg, but the part that must answer to the touch is the clamp that
    // carries it.
    ASSERT_TRUE(finger->grabAt(*gun().bipodsRootObj, leg));
    finger->wait(30);
    EXPECT_TRUE(gun().bipodsRootObj->touchedDown);
}

TEST_P(Mg42, ItsBipodIsDrawnOffByALegToo) {
    start(GameStartMode::detaching);
    const Vec3 leg = gun().legRObj->object->get<Collider>()->bounds().centre();
    ASSERT_TRUE(finger->grabAt(*gun().bipodsHeadObj, leg));
    // Away from the clamp towards the leg. Normalising makes the pull 0.6 long wherever the leg's
    // centre lies.
    finger->drag(0.6f * normalised(leg - gun().bipodsRootObj->object->position()));
    finger->letGo();
    // The bipod head was grabbed, yet it is the clamp that has to come off the gun.
    EXPECT_EQ(gun().bipodsRootObj->AttachedPhase, mg42BipodsRoot::loose);
}

TEST_P(Mg42, TheCarrierIsPutDownWhereItRests) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("boltPusher to attached; bolt to attached"), "");
    ASSERT_TRUE(finger->grab(*gun().slideObj));
    const Vec3 rest = gun().slideObj->OnSearPoint->position();
    // Carried to where the part is seen over its resting place, as a player would aim it.
    finger->carry(*gun().slideObj, finger->seenOver(*gun().slideObj, rest));
    // Being over its place is not enough: the carrier is still loose in the hand and goes onto the
    // sear when it is let go.
    EXPECT_EQ(gun().slideObj->AttachedPhase, mg42Slide::loose);
    finger->letGo();
    finger->wait(60);
    EXPECT_EQ(gun().slideObj->AttachedPhase, mg42Slide::onSear);
}

TEST_P(Mg42, AClickNeitherOpensItsCoverNorShutsIt) {
    start(GameStartMode::firing);
    // Closed comes first because the game starts with the cover shut, so the clip is needed for
    // the second round alone.
    for (const int phase : {FeedCover::closed, FeedCover::lifted}) {
        ASSERT_EQ(phase == FeedCover::closed ? "" : finger->play("cover to lifted"), "");
        ASSERT_TRUE(finger->grab(*gun().coverObj));
        // Let go without any drag between, which makes it a click.
        finger->letGo();
        finger->wait(90);
        EXPECT_EQ(gun().coverObj->AttachedPhase, phase);
    }
}

TEST_P(Mg42, ThePictureStandsStillWhileTheBeltIsOff) {
    start(GameStartMode::firing);
    // The camera stands at negative local z, so the sign is turned to get a distance.
    const auto distance = [this] { return -game->cameraCtrl->Camera->localPosition().z; };
    finger->wait(300);
    // Taken after the long wait, when the camera has come to rest; a reading on its way would
    // spoil both comparisons.
    const float near = distance();
    ASSERT_EQ(finger->play("cover to lifted; belt to detached"), "");
    finger->wait(300);
    // Within two hundredths: from a distance of 5 the camera may shift by 0.1.
    EXPECT_NEAR(distance(), near, 0.02f * near) << "there is room for it";
    ASSERT_EQ(finger->play("belt to attached; cover to attached"), "");
    finger->wait(300);
    EXPECT_NEAR(distance(), near, 0.02f * near);
}

TEST_P(Mg42, TheSpentEndOfItsBeltHangsDownOrLiesOnTheTable) {
    constexpr float kOnTable = 0.04f;
    constexpr size_t kClearOfTheGun = 5;
    for (const bool isTurned : {false, true}) {
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play("cockingSlide to attached 100%"), "");
        // Turned before the first burst, so that all the empty links come out on the turned gun.
        if (isTurned) gun().rootDetail->Flip();
        finger->wait(120);
        for (int burst = 0; burst < 4; ++burst) {
            EXPECT_GT(pullTrigger(6), 0);
            const auto spent = static_cast<size_t>(gun().beltObj->capacity() - gun().beltObj->count());
            // With fewer than five links out, the end is still too near the gun to hang freely.
            // The check also keeps the indices below from running under zero.
            if (spent < kClearOfTheGun) continue;
            const Vec3 end = gun().beltObj->emptyLinks[spent - 1]->position();
            // Points from the last link up to its neighbour, so on a hanging belt it is nearly all
            // y.
            const Vec3 hung = gun().beltObj->emptyLinks[spent - 2]->position() - end;
            // A share of 0.9 allows a lean of about 26 degrees: links 0.1 apart need at least 0.09
            // of it in height.
            EXPECT_TRUE(end.y < kOnTable || hung.y > 0.9f * glm::length(hung)) << spent << " empty links";
        }
    }
}

TEST_P(Mg42, ItsRaisedLegIsSeenThroughWhileAPartIsCarriedPastIt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("butt to detached"), "");
    game->FlipRootDetail();
    finger->wait(120);
    const DetailController& leg = *gun().legLObj;
    // Compares the material itself, so it tells a leg that was switched to the game's transparent
    // one from any other look.
    const auto isClear = [&] { return leg.object->get<ModelView>()->material == game->transparentMaterial; };
    ASSERT_TRUE(finger->grab(*gun().stockObj));
    // Grabbing the butt must not clear the leg yet; it has to be in the way first.
    EXPECT_FALSE(isClear());
    const Box foot = ownBounds(*leg.object);
    // How far the butt's middle lies from its origin. Carrying sets the origin, so this is taken
    // off to bring the middle over the foot: with the middle 0.2 to the right, the origin goes 0.2
    // to the left.
    const Vec3 middle = ownBounds(*gun().stockObj->object).centre() - gun().stockObj->object->position();
    finger->carry(*gun().stockObj, Vec3(foot.centre().x, 0, foot.min.z) - middle);
    finger->wait();
    EXPECT_TRUE(isClear());
    // Well away from the leg, which must then get its solid material back.
    finger->carry(*gun().stockObj, {0, 0, 1});
    finger->wait();
    EXPECT_FALSE(isClear());
}

TEST_P(Mg42, WithTheBufferOffAHandFindsTheRecoilSpringBehindTheReceiver) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("butt to detached; buffer to detached"), "");
    // Laid aside, so that the buffer cannot catch the touch meant for the spring.
    finger->carry(*gun().bufferObj, {-1, 0, 1});
    finger->letGo();
    finger->wait(30);
    const Vec3 head = gun().recoilObj->object->position();
    // Negative x is to the rear, so the spring's head stands out behind the place where the buffer
    // sits.
    EXPECT_LT(head.x, gun().bufferObj->AttachedBounds->position().x);
    EXPECT_TRUE(finger->grabAt(*gun().recoilObj, head));
}

TEST_P(Mg42, ItsOpenCoverIsDrawnOffAlongItsLength) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cover to lifted; belt to detached; coverPin to detached"), "");
    finger->wait(60);
    ASSERT_TRUE(finger->grab(*gun().coverObj));
    // From the cover's origin to its middle, which is the way it points. The height is dropped
    // below, so the pull runs level even though the cover stands open.
    const Vec3 length = ownBounds(*gun().coverObj->object).centre() - gun().coverObj->object->position();
    finger->drag(0.6f * normalised({length.x, 0, length.z}));
    // Checked with the cover still in the hand: the drag alone has to free it once its pin is out.
    EXPECT_EQ(gun().coverObj->AttachedPhase, FeedCover::loose);
}

TEST_P(Mg42, TheBoltLetGoInTheMouthOfItsCarrierGoesHome) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("boltPusher to attached"), "");
    std::string mistake;
    // Brings the bolt just into the mouth of the carrier and keeps hold of it there, so that the
    // letting go can be tested by itself.
    const TutorClip putting = TutorClip::parse(*scene, "putting: bolt to comingOut held", mistake);
    ASSERT_EQ(finger->bring(putting.moves.front()), mistake);
    EXPECT_EQ(gun().boltObj->AttachedPhase, RollerBolt::comingOut);
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(gun().boltObj->AttachedPhase, RollerBolt::inside);
}

TEST_P(Mg42, TheTutorialShowsTheBarrelGoingInWithoutTurningItAbout) {
    start(GameStartMode::tutorial_attach);
    // The two steps before the barrel's, so that the tutorial goes on to show the barrel.
    ASSERT_EQ(finger->play("bipodClamp to attached; barrelBushing to attached"), "");
    const Object* barrel = gun().barrelObj->object;
    const auto& objects = scene->objects();
    // The moving picture of the barrel is an object of its own in the scene, known by its Ghost
    // pointing to the real barrel. Objects without a Ghost are passed over.
    const auto found = std::ranges::find_if(objects, [&](const auto& object) {
        const auto* ghost = object->template get<Ghost>();
        return ghost && ghost->of == barrel;
    });
    ASSERT_NE(found, objects.end());
    constexpr float kAlongTheGun = 10;
    for (int step = 0; step < 200; ++step) {
        finger->wait();
        // Measured against the gun as it lies, in every step, since a turn in the middle would not
        // show at the end.
        ASSERT_LT(angleBetween((*found)->rotation(), gun().rootDetail->object->rotation()), kAlongTheGun);
    }
}

TEST_P(Mg42, BarrelAndFlashHiderArePutDownStraightInTheirPlaces) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("barrelBushing to attached"), "");
    // An ASSERT in here leaves the lambda but not the test; a part that could not be grabbed then
    // shows up in the phase checks after the call.
    const auto putDown = [&](DetailController& part, const Object& place) {
        ASSERT_TRUE(finger->grab(part));
        finger->carry(part, finger->seenOver(part, place.position()));
        finger->letGo();
        finger->wait(60);
    };
    putDown(*gun().barrelObj, *gun().barrelObj->AttachedBounds);
    EXPECT_EQ(gun().barrelObj->AttachedPhase, mg42Barrel::seated);
    // The barrel goes in first, as the flash hider's place is on it. Put down there, the hider is
    // on the thread but not yet screwed home.
    putDown(*gun().flashHiderObj, *gun().flashHiderObj->AttachedBounds);
    EXPECT_EQ(gun().flashHiderObj->AttachedPhase, MuzzleDevice::onThread);
}

TEST_P(Mg42, PartsOfLaterStepsMayGoOnBeforeTheBipod) {
    start(GameStartMode::attaching);
    // The clamp comes last on purpose: the three parts before it belong to later steps.
    ASSERT_EQ(finger->play("barrelBushing to attached; boltPusher to attached; grip to attached; "
                           "bipodClamp to attached"),
              "");
    // Four parts are on, but progress stands at one step, and going ahead has cost nothing.
    EXPECT_EQ(game->progress_step, 1);
    EXPECT_EQ(game->penalty, 0);
}

TEST_P(Mg42, TheEmptyBeltLiesWhereItHasComeOut) {
    for (const bool isTurnedOver : {false, true}) {
        SCOPED_TRACE(isTurnedOver ? "turned over" : "as it lies first");
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play("cockingSlide to attached 100%"), "");
        if (isTurnedOver) game->FlipRootDetail();
        // One long pull empties the belt: all 50 are fired, after which it must have left the gun
        // by itself.
        EXPECT_EQ(pullTrigger(300), 50);
        finger->wait(120);
        const Belt& belt = *gun().beltObj;
        ASSERT_EQ(belt.AttachedPhase, Belt::loose);
        // One link well inside the belt stands for the rest; it has to lie beyond the cover in z,
        // whichever side of the gun is up.
        EXPECT_GT(belt.emptyLinks[10]->position().z, gun().coverObj->object->position().z);
    }
}

TEST_P(Mg42, TheSearCatchesABoltCarrierThatNoSpringHasDriven) {
    start(GameStartMode::firing);
    // The carrier is drawn back and the slide pushed forward again before the buffer comes off, so
    // the carrier is left behind without a spring to drive it.
    ASSERT_EQ(finger->play("cockingSlide to attached 100%; cockingSlide to attached 0%; butt to detached; "
                           "buffer to detached"),
              "");
    EXPECT_EQ(pullTrigger(30), 0);
    ASSERT_EQ(finger->play("buffer to attached"), "");
    finger->wait(60);
    // Putting the buffer back must not set off a shot: the carrier has stayed on the sear and
    // waits for the next pull.
    EXPECT_EQ(shots(), 0);
    EXPECT_GT(pullTrigger(30), 0);
}

TEST_P(Mg42, TheBarrelsDoorStopsAgainstAHandWhileTheCarrierIsForward) {
    start(GameStartMode::firing);
    const Vec3 shut = gun().barrelDoorObj->object->localEuler();
    // Pushed both ways, because a door that gives in either direction would look open.
    for (const float way : {-0.4f, 0.4f}) {
        ASSERT_TRUE(finger->grab(*gun().barrelDoorObj));
        finger->drag({0, 0, way});
        // Compared exactly, so not even a slight give under the hand is let through.
        EXPECT_EQ(gun().barrelDoorObj->object->localEuler(), shut);
        finger->letGo();
    }
    // With the carrier back the same door opens.
    ASSERT_EQ(finger->play("cockingSlide to attached 100%; barrelDoor to open"), "");
}

TEST_P(Mg42, AFeedTrayThatIsPutOnAndShutIsOn) {
    start(GameStartMode::tutorial_attach);
    for (int step = 0; step < 2; ++step)
        ASSERT_EQ(followGhosts(*game, *finger, step), "");
    ASSERT_EQ(finger->play("feedTray to attached"), "");
    finger->wait(60);
    // With the tray down the tutorial must go on to the cover; asking for the tray again would
    // mean that it was not taken as on.
    EXPECT_EQ(TutorClip::told(game->tutor_animation->shown()), "cover to lifted");
    ASSERT_EQ(finger->play("cover to lifted; coverPin to attached"), "");
    finger->wait(60);
    EXPECT_EQ(TutorClip::told(game->tutor_animation->shown()), "cockingSlide to attached");
}

TEST_P(Mg42, ACockingSlideLetGoBehindItsSlotGoesIn) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("cockingSlide to attached 0%"), "");
    finger->letGoOfAll();
    // Just 1% out of the slot, a place where a hand may well leave it.
    ASSERT_EQ(finger->play("cockingSlide to comingOff 1%"), "");
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_EQ(gun().cockingSlideObj->AttachedPhase, mg42CockingSlide::inSlot);
}

TEST_P(Mg42, NoCockingSlideIsAskedForThatWouldDrawNothing) {
    start(GameStartMode::tutorial_attach);
    // Kept in a vector of its own, as the tutorial shows other clips while these are played.
    const std::vector<TutorClip> clips = game->tutor_animation->attachingClips();
    for (size_t step = 0; step < 5; ++step)
        ASSERT_EQ(finger->play(clips[step]), "");
    // Taken out and put back five times, so that the answer does not hang on what was done before.
    for (int times = 0; times < 5; ++times) {
        ASSERT_EQ(finger->play("boltCarrier to detached"), "");
        finger->letGoOfAll();
        finger->wait(60);
        // Guards the front() below, which needs at least one move to be shown.
        ASSERT_FALSE(game->tutor_animation->shown().empty());
        // With the carrier out, the cocking slide would have nothing to draw, so the carrier has
        // to be asked for first.
        EXPECT_EQ(game->tutor_animation->shown().front()->part->object->name, "boltCarrier");
        ASSERT_EQ(finger->play("boltCarrier to onSear"), "");
        finger->letGoOfAll();
        finger->wait(60);
    }
}
