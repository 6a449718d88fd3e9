#include "core/game/tutorial_animation_controller.h"
#include "engine/scene/collider.h"
#include "weapons/common/tube_test.h"
#include "weapons/win1873/game.h"

WEAPON_TEST(win1873,
            {
                .weapon = "win1873",
                .refill = nullptr,
                .reload = "tubePort loaded 15 times; lever to open; lever to attached",
                .between = "lever to open; lever to attached",
                .capacity = 15,
                .attempts =
                    {
                        {"the carrier's lever without the carrier", GameStartMode::attaching, "",
                         "carrierLever to attached", "carrier must be in"},
                        {"the side plates before the cartridges are out", GameStartMode::detaching, "",
                         "plateScrew to detached; rightPlate to detached; leftPlate to detached; "
                         "rightLink to detached; leftLink to detached",
                         Attempt::penalised},
                        {"a side plate under its screw", GameStartMode::firing, "", "rightPlate to detached",
                         "plateScrew must be off"},
                        {"a link from under its plate", GameStartMode::firing, "", "rightLink to detached",
                         "rightPlate must be off"},
                        {"the stock with its screws in", GameStartMode::firing, "", "stock to detached",
                         "upperStockScrew must be off"},
                        {"the lever before the carrier", GameStartMode::attaching, "", "lever to attached",
                         "carrierLever must be in"},
                        {"the lever past its catch", GameStartMode::firing, "leverLock to engaged",
                         "lever to open", "leverLock must not be 'engaged'"},
                    },
            });

namespace {

class Win1873 : public TubeTest {
protected:
    win1873GameCtrl& rifle() { return static_cast<win1873GameCtrl&>(*game); }
    // The lever is held so far open.
    void holdLever(float fraction) {
        win1873Lever& lever = *rifle().leverObj;
        lever.onTouchDown(lever.getPivot(), lever.getPivot(), 2);
        lever.object->setLocalEuler(glm::mix(lever.fromAngle, lever.toAngle, fraction));
        finger->wait(2);
    }
};

INSTANTIATE_TEST_SUITE_P(win1873, TubeTest, testing::Values(&win1873Hints));
INSTANTIATE_TEST_SUITE_P(win1873, Win1873, testing::Values(&win1873Hints));

}  // namespace

TEST_P(Win1873, FiresOnlyWithItsLeverClosed) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_GT(rifle().leverObj->getPercent(), 0.015f) << "let go it stands a little open";
    // The catch keeps an open lever from closing fully.
    ASSERT_EQ(finger->play("lever to open; leverLock to engaged"), "");
    finger->play("lever to attached");
    EXPECT_EQ(pullTrigger(20), 0);
    ASSERT_EQ(finger->play("leverLock to free; lever to attached"), "");
    EXPECT_EQ(pullTrigger(20), 1) << "the hand at the trigger closes it";
}

TEST_P(Win1873, AHammerEasedDownByTheThumbFiresNothing) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    DoubleActionHammer& hammer = *rifle().hammerObj;
    ASSERT_EQ(hammer.CockedState, DoubleActionHammer::onSear);
    hammer.onTouchDown(hammer.getPivot(), hammer.getPivot(), 2);
    holdTrigger();
    while (hammer.object->localEuler().y > hammer.fromAngle.y + 2) {
        hammer.object->setLocalEuler(hammer.object->localEuler() - Vec3(0, 1, 0));
        finger->wait();
    }
    hammer.onTouchUp();
    finger->wait(30);
    finger->letGoOfAll();
    EXPECT_EQ(shots(), 0);
}

TEST_P(Win1873, TheBoltCocksTheHammerThroughItsFiringPinAndOnlyInTheRifle) {
    start(GameStartMode::detaching);
    const DoubleActionHammer& hammer = *rifle().hammerObj;
    const auto isLiftedByBolt = [&] {
        EXPECT_EQ(finger->play("slide to attached 100%"), "");
        return hammer.object->localEuler().y > hammer.fromAngle.y + 1;
    };
    for (const TutorClip& clip : game->tutor_animation->detachingClips()) {
        if (off(rifle().gripObj)()) break;
        ASSERT_EQ(finger->play(clip), "");
    }
    EXPECT_EQ(hammer.CockedState, DoubleActionHammer::free) << "its sear stays behind";
    EXPECT_FALSE(isLiftedByBolt()) << "from the table";
    ASSERT_EQ(finger->play("slide to attached 0%; linkPin to detached; retractor to detached; firingPin to "
                           "detached; tang to attached"),
              "");
    EXPECT_FALSE(isLiftedByBolt()) << "without the firing pin";
}

TEST_P(Win1873, FromHalfCockTheTriggerOnlyLetsTheHammerDown) {
    start(GameStartMode::firing);
    const DoubleActionHammer& hammer = *rifle().hammerObj;
    EXPECT_EQ(hammer.CockedState, DoubleActionHammer::free);
    ASSERT_EQ(finger->play("hammer to halfCock"), "");
    EXPECT_FALSE(hammer.soundCtrl->isAllowedToPlay(hammer.soundMisFire));
    EXPECT_EQ(pullTrigger(20), 0);
    EXPECT_EQ(hammer.CockedState, DoubleActionHammer::free);
    EXPECT_TRUE(hammer.soundCtrl->isAllowedToPlay(hammer.soundMisFire)) << "it is heard";
}

TEST_P(Win1873, ALinkPutOnAgainLeavesTheBoltWhereItIs) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("lever to open; plateScrew to detached; rightPlate to detached; "
                           "rightLink to detached; rightLink to attached"),
              "");
    EXPECT_EQ(lifter().state, ShellLifter::resting) << "the bolt hasn't fetched its cartridge";
}

TEST_P(Win1873, ALeverOpenedTooLittleDoesNotCloseOnACartridge) {
    start(GameStartMode::firing);
    holdLever(0.88f);
    ASSERT_GT(rifle().carrierObj->raised, 0.4f);
    rifle().leverObj->onTouchUp();
    finger->play("lever to attached");
    EXPECT_EQ(cartridge().state, BulletEmmiter::emmited);
    EXPECT_EQ(lifter().state, ShellLifter::resting);
}

TEST_P(Win1873, ALeverThatJamsShowsWhy) {
    start(GameStartMode::firing);
    const auto& jam = *scene->find("jam")->get<win1873Jam>();
    for (const float opened : {0.8f, 0.82f, 0.88f}) {
        holdLever(opened);
        EXPECT_EQ(jam.standing(), win1873Jam::none) << "it is being opened, " << opened;
    }
    holdLever(0.86f);
    EXPECT_EQ(jam.standing(), win1873Jam::stuck);
    rifle().leverObj->onTouchUp();
    finger->wait(2);
    EXPECT_EQ(jam.standing(), win1873Jam::none);
}

TEST_P(Win1873, WhereverTheCartridgeIsHalfUpTheLeverDoesNotClose) {
    start(GameStartMode::firing);
    const win1873Lever& lever = *rifle().leverObj;
    ASSERT_TRUE(finger->grab(*rifle().leverObj));
    finger->drag({0, 0, -0.35f});
    finger->drag({0.3f, 0, -0.2f});
    while (rifle().carrierObj->raised < 0.4f)
        finger->drag({0.02f, 0, 0});
    const float opened = lever.getPercent();
    ASSERT_LT(opened, 0.85f);
    finger->drag({-0.3f, 0, 0});
    EXPECT_NEAR(lever.getPercent(), opened, 0.03f);
}

TEST_P(Win1873, AHandThatClosesTheLeverDoesNotPullItOut) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_EQ(finger->play("plateScrew to detached; rightPlate to detached; leftPlate to detached; "
                           "rightLink to detached; leftLink to detached; leverScrew to detached; "
                           "carrierPin to detached"),
              "");
    // The finger takes it each time at another place.
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(finger->play("lever to open; lever to attached"), "");
}

TEST_P(Win1873, AllCartridgesThatFallOutOfItsOpenSideLieOnTheTable) {
    start(GameStartMode::firing);
    const int all = countShells();
    ASSERT_EQ(finger->play("plateScrew to detached; rightPlate to detached"), "");
    finger->letGoOfAll();
    finger->wait(900);
    EXPECT_TRUE(tube().isEmpty());
    EXPECT_EQ(lifter().state, ShellLifter::empty);
    EXPECT_EQ(countShells(), all);
}

TEST_P(Win1873, TheLastLinkLeavesTheBoltWhereItIs) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("plateScrew to detached; rightPlate to detached; leftPlate to detached; "
                           "leftLink to detached"),
              "");
    LiftedSlide& bolt = *rifle().slideObj;
    const float before = bolt.way().progress();
    float furthest = before;
    const Finger::LookingOn watching(*finger, [&] { furthest = std::max(furthest, bolt.way().progress()); });
    ASSERT_EQ(finger->play("rightLink to detached"), "");
    EXPECT_NEAR(furthest, before, 0.01f);
}

TEST_P(Win1873, TurnedOverItsThinPlatesComeToRestOnTheTable) {
    constexpr float kSunk = 0.003f;
    start(GameStartMode::attaching);
    game->FlipRootDetail();
    finger->wait(60);
    for (int step = 0; step < 4; ++step) {
        finger->wait();
        for (const DetailController* plate : {rifle().plateLObj, rifle().plateRObj})
            EXPECT_GT(plate->object->get<Collider>()->snugBounds().min.y, -kSunk) << plate->object->name;
    }
}

TEST_P(Win1873, ThePinOfTheBoltMayComeOutBeforeLeverAndStock) {
    start(GameStartMode::detaching);
    const std::vector<TutorClip> clips = game->tutor_animation->detachingClips();
    for (int i = 0; i < 2; ++i)
        ASSERT_EQ(finger->play(clips[static_cast<size_t>(i)]), "");
    ASSERT_EQ(finger->play("linkPin to detached; retractor to detached"), "");
    ASSERT_EQ(finger->play(clips[2]), "");
    ASSERT_EQ(finger->play(clips[3]), "");
    EXPECT_EQ(game->progress_step, 4);
    EXPECT_EQ(game->penalty, 0);
}

TEST_P(Win1873, TheLoadingGateShutsBehindACartridge) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("lever to open; lever to attached; tubePort loaded 1 times"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_LT(scene->find("gate")->localEuler().z, 0.1f);
}

TEST_P(Win1873, ACarrierLetGoRightAtItsPlaceIsIn) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("carrier to attached"), "");
    finger->letGoOfAll();
    ASSERT_TRUE(finger->grab(*rifle().carrierObj));
    finger->drag({0, 0, -0.02f});
    EXPECT_EQ(rifle().carrierObj->AttachedPhase, win1873Carrier::leaving);
    finger->letGo();
    EXPECT_EQ(rifle().carrierObj->AttachedPhase, win1873Carrier::inside);
}
