/*
 * Plays the Sten with the test finger and checks its phases, its shots and its penalties. The
 * hints feed the shared tests; those below follow what is special to this weapon: fire from a
 * cocked bolt, a handle that makes it safe, a barrel that can be shoved out, three stocks that
 * replace each other, and a spring that drives out its cap. Where a move must fail, the test looks
 * for an answer from play, then at the state that is left.
 */
#include "core/game/gui_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "engine/ui/text.h"
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"
#include "weapons/sten/game.h"

// A reload ends with the bolt on its sear, since the weapon fires from there, and one automatic
// pull empties all 32 rounds. In firing mode the attempts are refused with words. In detaching
// mode the last two can be done but cost a penalty: the step for the magazine wants the bolt
// forward, so cocking it first is a mistake.
WEAPON_TEST(sten, {
                      .weapon = "sten",
                      .reload = "magazine to attached; bolt to onSear",
                      .capacity = 32,
                      .shotsPerPull = 32,
                      .automatic = "selector to automatic",
                      .safe = "bolt to onSear; bolt to notch",
                      .attempts =
                          {
                              {"the barrel out with its sleeve on", GameStartMode::firing, "",
                               "barrel to detached", "barrelSleeve must be off"},
                              {"the handle out with the receiver closed", GameStartMode::firing, "",
                               "chargingHandle to detached", "the bolt must stand at its gap"},
                              {"the cap off with the stock on", GameStartMode::firing, "",
                               "endCap to detached", "can't be grasped"},
                              {"the cap off under a hanging stock", GameStartMode::firing,
                               "stock to unlatched 20%", "endCap to detached", "must not be 'unlatched'"},
                              {"a second stock on", GameStartMode::firing, "", "loopStock to attached",
                               "stock must be off"},
                              {"the magazine into a turned housing", GameStartMode::firing,
                               "magazine to detached; housing to turned 100%", "magazine to attached",
                               "housing must be 'locked'"},
                              {"cocking the bolt before the magazine is out", GameStartMode::detaching, "",
                               "bolt to onSear", Attempt::penalised},
                              {"the magazine out of a cocked weapon", GameStartMode::detaching,
                               "bolt to onSear", "magazine to detached", Attempt::penalised},
                          },
                  });

namespace {

class Sten : public WeaponTest {
protected:
    // Unchecked, and right as long as the suite runs with stenHints alone.
    stenGameCtrl& gun() { return static_cast<stenGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(sten, Sten, testing::Values(&stenHints));

}  // namespace

TEST_P(Sten, FiresOneShotForEachPullOnSingle) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to onSear"), "");
    EXPECT_GT(pullTrigger(60), 3);
    // Any rate from 500 to 600 passes.
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 550, 50);
    ASSERT_EQ(finger->play("selector to single"), "");
    // The first pass runs at the speed the game starts with, the second after one toggle. The sear
    // must catch the bolt after one shot at both, however far the bolt goes in a frame.
    for (const int level : {0, 1}) {
        SCOPED_TRACE("slow motion " + std::to_string(level));
        EXPECT_EQ(pullTrigger(200), 1);
        EXPECT_EQ(gun().boltObj->AttachedPhase, stenBolt::onSear);
        game->ToggleTimeScale();
    }
}

TEST_P(Sten, AfterASingleShotOnlyATriggerThatIsLetGoFiresOn) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to onSear; selector to single"), "");
    // This finger stays on the trigger while the selector is turned, so the single shot must
    // remain the only one until it is lifted.
    ASSERT_TRUE(finger->restOn(*scene->findOne<OpenBoltTrigger>()));
    finger->wait(60);
    ASSERT_EQ(finger->play("selector to automatic"), "");
    EXPECT_EQ(shots(), 1);
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_GT(pullTrigger(60), 3);
}

TEST_P(Sten, ShovesALooseBarrelOutInPlaceOfAShot) {
    start(GameStartMode::firing);
    // An unscrewed sleeve is no longer in, so firesWhen fails and the bolt that runs forward
    // pushes the barrel off its seat.
    ASSERT_EQ(finger->play("barrelSleeve to unscrewed; bolt to onSear"), "");
    EXPECT_EQ(pullTrigger(30), 0);
    EXPECT_EQ(gun().barrelObj->AttachedPhase, ScrewedBarrel::unseated);
    // The sleeve takes the barrel along.
    ASSERT_EQ(finger->play("barrelSleeve to attached; bolt to onSear"), "");
    EXPECT_GT(pullTrigger(30), 0);
}

TEST_P(Sten, ATapOnTheHandleBlocksTheClosedBolt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("chargingHandle to pushedIn"), "");
    EXPECT_NE(finger->play("bolt to onSear"), "");
    // The refused move may have left a finger on the bolt, and isTapped doesn't hold while the
    // bolt is touched.
    finger->letGoOfAll();
    EXPECT_EQ(gun().boltHandlerObj->AttachedPhase, stenBoltHandler::pushedIn);
    ASSERT_EQ(finger->play("chargingHandle to attached; bolt to onSear"), "");
    EXPECT_EQ(gun().boltHandlerObj->AttachedPhase, stenBoltHandler::seated);

    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("chargingHandle to pushedIn; magazine to detached"), "");
    EXPECT_EQ(game->penalty, 0) << "one may make it safe first";
}

TEST_P(Sten, FiresWithAnyOfItsStocks) {
    start(GameStartMode::firing);
    // The order matters: each line takes off the stock that was on before, as a stock goes on only
    // when both others are off.
    for (const char* moves : {"stock to detached; loopStock to attached; bolt to onSear",
                              "loopStock to detached; woodenStock to attached; bolt to onSear"}) {
        ASSERT_EQ(finger->play(moves), "");
        // True with any stock, because the assembled list joins the three with "or".
        EXPECT_EQ(game->field_strip_state, GameController::all_attached) << moves;
        EXPECT_GT(pullTrigger(20), 0) << moves;
    }
}

TEST_P(Sten, ItsStockIsDrawnOffByItsBody) {
    start(GameStartMode::firing);
    const stenStock& stock = *gun().stock1Obj;
    // Half a unit along X from the stock's own position, so that the finger takes hold of its
    // body.
    finger->grabAt(*gun().stock1Obj, stock.object->position() - Vec3(0.5f, 0, 0));
    finger->drag({0, 0, -0.9f});
    EXPECT_EQ(stock.AttachedPhase, DetailDetachable::loose);
}

TEST_P(Sten, TheSpringDrivesItsCapOutAndNoShotWithoutIt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to onSear; stock to detached; endCap to unlocked"), "");
    // No finger is on the cap now, so whatever way it makes is the work of the spring.
    finger->wait(60);
    EXPECT_GT(gun().recoilCapObj->travelled(), 0.5f);
    // The bolt is cocked, but it has no drive while the cap is out of its seat.
    EXPECT_EQ(pullTrigger(30), 0);
    ASSERT_EQ(finger->play("endCap to attached; stock to attached; bolt to onSear"), "");
    EXPECT_GT(pullTrigger(30), 0);
}

TEST_P(Sten, APulledTriggerDoesNotFireABoltThatTheOtherHandMakesSafe) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to onSear"), "");
    hold("bolt to onSear 100%");
    DetailController& trigger = *scene->find(hints().trigger)->get<DetailController>();
    // The trigger is touched directly with an index of its own, apart from the finger's holds.
    // That is why letGoOfAll further down frees the bolt and leaves the trigger pulled.
    trigger.onTouchDown(trigger.getPivot(), trigger.getPivot(), 2);
    finger->wait(30);
    // The bolt goes from fully drawn back to the notch without being let go, or the pulled trigger
    // would let it run.
    hold("bolt to notch");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(gun().boltObj->AttachedPhase, stenBolt::inNotch);
    // Without this the zero shots would prove nothing, as the trigger might have been released.
    EXPECT_TRUE(trigger.touchedDown);
    EXPECT_EQ(shots(), 0);
}

TEST_P(Sten, TheTutorialLeadsABoltOutOfItsNotch) {
    start(GameStartMode::tutorial_detach);
    for (int step = 0; step < 2; ++step)
        ASSERT_EQ(followGhosts(*game, *finger, step), "");
    // The player strays from the lesson here. The next step can still be done, since isBoltIn
    // counts a bolt in its notch as in.
    ASSERT_EQ(finger->play("bolt to notch"), "");
    ASSERT_EQ(followGhosts(*game, *finger, 2), "");
    finger->wait(60);
    // The tutorial must notice the notch and lead the bolt back to the sear before it goes on.
    EXPECT_EQ(TutorClip::told(game->tutor_animation->shown()), "bolt to onSear");
    EXPECT_EQ(game->guiCtrl->txtTutorHelp->text, "First turn: Bolt") << "drawn back it would stay there";
    EXPECT_EQ(followGhostsToTheEnd(*game, *finger), "") << whereParts();
}
