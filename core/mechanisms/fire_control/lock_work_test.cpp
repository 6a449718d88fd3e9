// A hammer and a trigger without a slide, as a revolver has them.
#include "core/mechanisms/fire_control/double_action.h"
#include "testing/block.h"

// It is both a detail, so that the drawing can name it as a part, and the primer the hammer
// strikes. It does nothing but count, so a blow too many shows as clearly as a missing one.
class CountingCylinder : public DetailController, public Primer {
public:
    int blows = 0;
    void takeBlow() override { ++blows; }
};
COMPONENT(CountingCylinder);

namespace {

// The text ends inside the hammer's block, so a test adds further hammer fields by appending lines
// indented by four spaces before `kTrigger` follows.
const std::string kHammer = R"(
  cylinder: {class: CountingCylinder}
  hammer:
    class: DoubleActionHammer
    at: [-50, 10]
    fromAngle: [0, 0, 0]
    CockedAngle: [0, 50, 0]
    toAngle: [0, 60, 0]
    cartridge: cylinder
    soundFire: hammerFall
    soundMisFire: hammerFall
    soundCock: hammerCock
    shape: {material: steel, box: [-55..-45, 10..60, 10]}
)";
const std::string kTrigger = R"(
  trigger:
    class: DoubleActionTrigger
    at: [0, -20]
    soundConnect: clickSoft
    shape: {material: steel, box: [-5..5, -60..-21, 10]}
)";
// These lines continue the trigger's block and must come straight after `kTrigger`. The trigger
// rests at 34 degrees and is fully pulled at 8, a travel of 26.
const std::string kTurns = R"(
    angle: toAngle
    fromAngle: [0, 8, 0]
    toAngle: [0, 34, 0]
)";
// The order of the pieces matters: `DoubleActionEndAngle` has to land in the hammer's block,
// `onCockedAngle` and `goesWithHammer` in the trigger's.
const std::string kDoubleAction = kHammer + "    DoubleActionEndAngle: [0, 48, 0]\n" + kTrigger + kTurns + R"(
    onCockedAngle: [0, 22, 0]
    goesWithHammer: yes
)";

class LockWork : public BlockTest {
protected:
    DoubleActionHammer& hammer() { return part<DoubleActionHammer>("hammer"); }
    DoubleActionTrigger& trigger() { return part<DoubleActionTrigger>("trigger"); }
    int blows() { return part<CountingCylinder>("cylinder").blows; }
    // Gives the difference, not the total, so that several moves can be tested one after the other
    // on the same weapon.
    int blowsOf(const std::string& moves) {
        const int before = blows();
        play(moves);
        return blows() - before;
    }
    // Draw the hammer back so far, by hand, and let it slip.
    int blowsOfSlip(float degrees) {
        const int before = blows();
        // The finger takes a share of the whole turn, not degrees: 15 degrees of the 60 in
        // `toAngle` are 0.25. This holds because the hammer's `fromAngle` is zero.
        EXPECT_EQ(finger->turn(hammer(), degrees / hammer().toAngle.y), "");
        finger->letGo();
        // The hammer needs time to fall or to be caught before the blows are counted.
        finger->wait(60);
        return blows() - before;
    }
    void expectAtRest() {
        EXPECT_TRUE(hammer().isDown());
        EXPECT_LT(trigger().triggeredPercent, 0.01f);
    }
};

}  // namespace

TEST_F(LockWork, AThumbCocksTheHammerAndThatTakesTheTriggerAlong) {
    start(kDoubleAction);
    EXPECT_EQ(blowsOf("hammer to cocked"), 0);
    EXPECT_EQ(hammer().CockedState, DoubleActionHammer::onSear);
    // The cocked hammer holds the trigger at 22 degrees: from 34 that is 12 of its 26 degrees,
    // about 0.46 of the pull.
    EXPECT_NEAR(trigger().triggeredPercent, 12.0f / 26, 0.01f);
    EXPECT_EQ(blowsOf("trigger to pulled"), 1);
    expectAtRest();
    // The hand still has the hammer when the trigger frees it, and leads it down, so no blow may
    // be counted.
    EXPECT_EQ(blowsOf("hammer to cocked held; trigger to pulled held; hammer to down"), 0) << "let down";
    expectAtRest();
}

TEST_F(LockWork, TheTriggerCocksItTooAndOnlyAWholePullGivesABlow) {
    start(kDoubleAction);
    // Each pull must leave the lock ready for the next one, without a hand on the hammer.
    for (int round = 0; round < 3; ++round)
        EXPECT_EQ(blowsOf("trigger to pulled"), 1);
    // Three tenths of a pull already bring the hammer past half of its way, but not to where it is
    // let go. It has to sink back unheard by the primer, so the count stays at the three of the
    // loop.
    ASSERT_EQ(finger->turn(trigger(), 0.3f), "");
    EXPECT_GT(hammer().getCockedPercent(), 0.5f);
    finger->letGo();
    finger->wait(60);
    EXPECT_EQ(blows(), 3);
    expectAtRest();
}

TEST_F(LockWork, ATriggerThatACockedHammerHoldsTooFarBackIsAMistake) {
    start(kDoubleAction);
    std::string mistakes;
    const auto complain = [&](const std::string& what) { mistakes += what; };
    trigger().check(complain);
    EXPECT_EQ(mistakes, "");
    // At 10 degrees the held trigger would stand at 24 of its 26 degrees, about 0.92 of the pull,
    // instead of 0.46.
    trigger().onCockedAngle.y = 10;
    trigger().check(complain);
    EXPECT_NE(mistakes, "");
}

// A quick thumb stops short of the end.
TEST_F(LockWork, AHammerDrawnAboutHalfWayIsCocked) {
    start(kDoubleAction);
    // 25 degrees are half of the 50 in `CockedAngle`. The hammer must not fall from there but go
    // on by itself to its notch, which the next lines measure.
    EXPECT_EQ(blowsOfSlip(25), 0);
    EXPECT_EQ(hammer().CockedState, DoubleActionHammer::onSear);
    EXPECT_NEAR(hammer().object->localEuler().y, hammer().CockedAngle.y, 0.6f);
    EXPECT_EQ(blowsOf("trigger to pulled"), 1);
}

TEST_F(LockWork, AHammerThatSlipsStrikesOnlyWhereTheWeaponSaysSo) {
    start(kDoubleAction);
    int falls = 0;
    // Both the fire and the misfire sound are `hammerFall` in this drawing, so a fall is counted
    // whether or not it strikes.
    onClipPlayed = [&](const Clip& clip, float, float) { falls += clip.name == "hammerFall"; };
    EXPECT_EQ(blowsOfSlip(15), 0);
    EXPECT_EQ(falls, 1) << "it is heard all the same";
    // The callback refers to the local `falls`, so it is taken off once that has been read.
    onClipPlayed = nullptr;
    expectAtRest();
    // The same slip of 15 degrees that gave no blow before gives one here, since it is beyond the
    // `weakAngle` of 10; one of 6 degrees still gives none.
    start(kHammer + "    strikesWhenSlipped: yes\n    weakAngle: [0, 10, 0]\n" + kTrigger + kTurns);
    EXPECT_EQ(blowsOfSlip(6), 0);
    EXPECT_EQ(blowsOfSlip(15), 1);
    EXPECT_EQ(blowsOf("hammer to cocked; trigger to pulled"), 1);
}

TEST_F(LockWork, ATriggerMaySlideAndBeStoppedByHalfCock) {
    start(kHammer + "    PreCockedAngle: [0, 12, 0]\n    isCockedWhenStripped: yes\n" + kTrigger + R"(
    points: {rest: [0, 0], pulled: [-10, 0]}
    moveBoundsObj: rest > pulled
    halfCockPull: 0.2
)");
    EXPECT_EQ(place("hammer"), "halfCock");
    // An answer that isn't empty means the move was refused: at half cock the trigger can't be
    // pulled through.
    EXPECT_NE(finger->play("trigger to pulled"), "");
    // The refused pull may leave the finger on the trigger, and the next moves need a free hand.
    finger->letGoOfAll();
    EXPECT_EQ(blowsOf("hammer to cocked; trigger to pulled"), 1);
    EXPECT_EQ(blowsOf("hammer to halfCock"), 0);
    EXPECT_EQ(place("hammer"), "halfCock");
    // A new start doesn't keep the half cock in which the last move left the hammer.
    game->StartGame(GameController::attaching);
    EXPECT_EQ(place("hammer"), "cocked");
}

TEST_F(LockWork, ATriggerStaysPulledUnderAFingerThatTrembles) {
    const std::string trigger = R"(
  trigger:
    class: Trigger
    at: [0, -20]
    shape: {material: steel, box: [-5..5, -60..-21, 10]}
)";
    const std::string slides =
        "    points: {rest: [0, 0], pulled: [-10, 0]}\n    moveBoundsObj: rest > pulled\n";
    // One trigger turns and the other slides, but both have to answer the same movements of the
    // finger alike.
    for (const std::string& moves : {kTurns, slides}) {
        start(trigger + moves);
        auto& its = part<Trigger>("trigger");
        ASSERT_TRUE(finger->grab(its));
        // The direction of the pull comes from the path if there is one, else from the turn from
        // `toAngle`, at rest, to `fromAngle`, pulled.
        const Vec3 way = its.moveBoundsObj ? Trigger::alongPath(its.moveBoundsObj)
                                           : its.leverWay(its.toAngle, its.fromAngle);
        const Vec3 pull = Trigger::seenWay(way);
        finger->drag(pull * 0.3f);
        EXPECT_EQ(place("trigger"), "pulled");
        // The steps add up to nothing: the finger is behind its furthest point by 0.015, 0.005,
        // 0.015 and 0, which is too little to let the trigger go.
        for (const float back : {0.015f, -0.01f, 0.01f, -0.015f}) {
            finger->drag(pull * -back);
            EXPECT_GT(its.triggeredPercent, 0.99f) << moves;
        }
        // The finger is still 0.1 beyond where it took hold, yet the trigger is released: what
        // counts is how far it comes back, not where it began.
        finger->drag(pull * -0.2f);
        EXPECT_EQ(place("trigger"), "released") << moves;
        EXPECT_LT(its.triggeredPercent, 0.01f) << "it comes forward in the hand";
        finger->letGoOfAll();
    }
}

TEST_F(LockWork, EachClickIsAWholePullThoughItSlipsOrTheNextOneFollowsAtOnce) {
    constexpr int kClicks = 4;
    struct {
        int down, up;
        float slip;
    } const cases[] = {{5, 5, 0}, {5, 2, 0}, {1, 7, 0}, {5, 5, 4}};
    // The cases are an even click, one followed early by the next, one of a single step, and one
    // that slips aside by 4 pixels.
    for (const auto& one : cases) {
        start(kDoubleAction);
        ASSERT_TRUE(finger->grab(trigger()));
        finger->clickOn(kClicks, one.down, one.up, one.slip);
        // The grab before the clicks is a pull of its own, so four clicks give five blows. Each
        // `start` begins the count at zero again.
        EXPECT_EQ(blows(), 1 + kClicks)
            << one.down << " steps down, " << one.up << " up, " << one.slip << " pixels aside";
        expectAtRest();
    }
}

TEST_F(LockWork, InSlowMotionAClickThatCanLetNothingGoIsOverWithTheFinger) {
    // Without `DoubleActionEndAngle` the trigger can't cock the hammer, so clicks on a lowered
    // hammer have nothing to let go.
    start(kHammer + kTrigger + kTurns);
    for (int i = 0; i < 2; ++i)
        game->ToggleTimeScale();
    ASSERT_TRUE(finger->grab(trigger()));
    finger->clickOn(2, 5, 5);
    // A click that was kept waiting would drop the hammer as soon as it is cocked.
    EXPECT_EQ(blowsOf("hammer to cocked"), 0) << "nobody has pulled since";
    EXPECT_EQ(place("hammer"), "cocked");
    ASSERT_TRUE(finger->grab(trigger()));
    finger->wait(5);
    finger->letGo();
    // Twice the wait of the other tests, because time runs slower here.
    finger->wait(120);
    EXPECT_EQ(blows(), 1);
}
