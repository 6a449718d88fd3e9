// Slides that turn a bolt and leave over several paths, what gas drives, and what a carrier takes along.
#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/rail_slide.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/thrown_carrier.h"
#include "testing/block.h"

namespace {

// What each of them says alike.
constexpr const char* kSlide = R"(
    at: [-20, 10]
    mass: 0.3
    AttachedBounds: closed > rear
    recoilSpeed: 3
    springSpeed: 2
    fireShakerObj: weapon
    soundForward: slideRelease
    soundBack: slideBack
    shape: {material: steel, box: [-60..0, 0..20, 20]}
)";
// kSlide begins with a line break and is indented like the keys above it, so it goes on with the
// same slide. What follows it, such as kBolt, is a part beside it.
const std::string kLifted = std::string(R"(
  slide:
    class: LiftedSlide
    points: {closed: [0, 0], rear: [-60, 0], raised: [-60, 30], off: {at: [-20, 60], zone: 50}}
    LiftBounds: [rear > raised, raised > off]
    tippedAngle: [0, 340, 0]
    soundIn1: slideConnect
    soundIn2: boltLock
    soundOut1: boltOpen
    soundOut2: slideDisconnect)") +
                            kSlide;
const std::string kOnRails = std::string(R"(
  slide:
    class: RailSlide
    points: {closed: [0, 0], rear: [-60, 0], off: {at: [100, 0], zone: 50}}
    RailBounds: closed > off
    soundIn: slideConnect
    soundOut: slideDisconnect)") +
                             kSlide;
constexpr const char* kBolt = R"(
  bolt:
    class: RotatingBolt
    boltCarrier: slide
    on: slide
    at: [10, 10]
    mass: 0.1
    points: {locked: [0, 0], unlocked: [4, 0], off: {at: [50, 0], zone: 50}}
    LockedBounds: locked > unlocked
    AttachedBounds: unlocked > off
    toAngle: [40, 0, 0]
    soundIn1: pinIn
    soundIn2: boltLock
    soundOut1: boltOpen
    soundOut2: pinOut
    shape: {material: steel, box: [-4..24, 4..16, 10]}
)";

// The handle goes from -20 to -80, 60 units like the slide from closed to rear, so equal shares of
// their ways are equal distances. Each pusher lies at the other part's own place.
constexpr const char* kHandle = R"(
  handle:
    class: ChargingHandle
    at: [-20, 40]
    slide: slide
    moveBoundsObj: {at: [-20, 40], to: [-80, 40], on: frame}
    slidePusher: {on: handle, at: [-20, 10]}
    handlePusher: {on: slide, at: [-20, 40]}
    soundForward: slideRelease
    soundBack: slideBack
    shape: {material: steel, box: [-30..-10, 34..46, 10]}
)";

class Actions : public BlockTest {};

}  // namespace

TEST_F(Actions, AnySlideTurnsTheBoltThatRidesInIt) {
    for (const std::string& slide : {kLifted, kOnRails}) {
        start(slide + kBolt);
        auto& carrier = part<Slide>("slide");
        // A spring would take the carrier home in the frames between setting it and reading the
        // bolt.
        carrier.sprungWhen = never;
        if (auto* onRails = dynamic_cast<RailSlide*>(&carrier))
            onRails->way().also(RailSlide::inside, RailSlide::onRails).when(held(onRails));
        game->StartGame(GameController::firing);
        // The turn of 40 degrees is done over the first tenth of the way: 0 gives 0, 0.095 gives
        // 38, and 0.5 has to stay at 40.
        for (const float open : {0.0f, 0.095f, 0.5f}) {
            carrier.setInCurrentBoundsPercentPosition(open);
            finger->wait(2);
            EXPECT_NEAR(part<RotatingBolt>("bolt").object->localEuler().x, std::min(open / 0.1f, 1.0f) * 40,
                        0.1f);
        }
        EXPECT_NE(finger->play("bolt to detached"), "") << "the slide keeps it";
        play("slide to detached; bolt to detached; bolt to attached; slide to attached");
        EXPECT_TRUE(in(&part<RotatingBolt>("bolt"))());
    }
}

TEST_F(Actions, ALiftedSlideLeavesOverItsPathsAndTipsOnTheFirst) {
    start(kLifted);
    const auto tilt = [this] { return part<Slide>("slide").object->localEuler().y; };
    const auto bring = [this](const std::string& moves) {
        std::string mistake;
        for (const ClipMove& move : TutorClip::parse(*text->scene, "moves: " + moves, mistake).moves)
            ASSERT_EQ(finger->bring(move), mistake);
    };
    // Half of the way to 340 is 350, since 340 is 20 degrees back from 0; turning the long way
    // would show about 170.
    bring("slide to lifting 50% held");
    EXPECT_NEAR(tilt(), 350, 3) << "the shorter way";
    finger->letGoOfAll();
    finger->wait(120);
    EXPECT_TRUE(part<Slide>("slide").isOnFirePosition()) << "let go at the beginning of its way it goes home";
    // On the second path, from raised to off, the tip is complete and stays at 340. Letting go
    // here has the opposite result to letting go on the first.
    bring("slide to 2 50% held");
    EXPECT_NEAR(tilt(), 340, 0.1f);
    finger->letGoOfAll();
    finger->wait(120);
    EXPECT_EQ(place("slide"), "detached") << "let go further on it comes off";
    play("slide to attached");
    EXPECT_NEAR(tilt(), 0, 0.1f);
}

namespace {

// A shot goes from the piston through rod and pusher to the slide. The key piston in each rod
// names the part that stands before it, which for the pusher is the rod. The piston goes 10 units
// back and either rod can give 12, so neither runs out of way first.
const std::string kGas = kLifted + R"(
  piston:
    class: GasPiston
    at: [60, 40]
    mass: 0.05
    points: {rest: [0, 0], struck: [-10, 0], off: {at: [60, 0], zone: 40}}
    AttachedBounds: rest > struck
    PreAttachedBounds: rest > off
    slide: slide
    rod: [rod, pusher]
    slidePusher: {on: pusher, at: [-20, 10]}
    soundIn: pinIn
    soundOut: pinOut
    shape: {material: steel, box: [60..90, 36..44, 8]}
  rod:
    class: GasRod
    at: [10, 40]
    mass: 0.05
    points: {rest: [0, 0], free: [-12, 0], off: {at: [0, 60], zone: 40}}
    AttachedBounds: rest > free
    PreAttachedBounds: free > off
    piston: piston
    rodPusher: {on: piston, at: [10, 40]}
    soundIn1: springOn
    soundIn2: click
    soundOut1: clickSoft
    soundOut2: springOff
    shape: {material: steel, box: [10..58, 36..44, 8]}
  pusher:
    class: GasRod
    at: [-40, 40]
    mass: 0.05
    points: {rest: [0, 0], back: [-12, 0], off: {at: [60, 0], zone: 40}}
    AttachedBounds: rest > back
    PreAttachedBounds: rest > off
    piston: rod
    rodPusher: {on: rod, at: [-40, 40]}
    soundIn1: springOn
    soundIn2: click
    soundOut1: clickSoft
    soundOut2: springOff
    shape: {material: steel, box: [-40..8, 36..44, 8]}
)";

class GasSystem : public Actions {
protected:
    // How far a shot opens the slide, and drives the piston.
    std::pair<float, float> shoot() {
        // Peaks are kept, since the slide may be home again when the 90 steps are over. Both start
        // at zero, so a part that doesn't move reports 0.
        std::pair<float, float> most;
        part<GasPiston>("piston").Fire();
        for (int step = 0; step < 90; ++step) {
            finger->wait();
            most.first = std::max(most.first, part<Slide>("slide").getOpenPercent());
            most.second = std::max(most.second, part<GasPiston>("piston").way().progress());
        }
        return most;
    }
};

}  // namespace

// Without the rod the slide stays shut although the piston goes its way, so it is the chain that
// carries the blow. Without gas the piston itself stays at rest, which is why the second number is
// checked there.
TEST_F(GasSystem, APistonThrowsTheSlideThroughItsRods) {
    start(kGas);
    EXPECT_GT(shoot().first, 0.9f);
    play("rod to detached");
    const auto [opened, driven] = shoot();
    EXPECT_LT(opened, 0.01f) << "it strikes nothing";
    EXPECT_GT(driven, 0.9f);
    play("rod to attached");
    EXPECT_GT(shoot().first, 0.9f);
    part<GasPiston>("piston").getsGas = never;
    EXPECT_LT(shoot().second, 0.01f) << "the gas escapes";
}

// The rod's way off begins at free, 12 units back from rest, the pusher's at rest itself. The
// pusher leaves forwards by 60 units, through the places of rod and piston, so those come off
// before it and go back after it.
TEST_F(GasSystem, ARodLeavesFromItsRestOrFromWhereItIsPushedBack) {
    start(kGas);
    auto& piston = part<GasPiston>("piston");
    piston.isUncovered = off(&part<GasRod>("rod"));
    play("rod to detached; piston to detached; pusher to detached");
    play("pusher to attached; piston to attached; rod to attached");
    EXPECT_GT(shoot().first, 0.9f);
}

TEST_F(GasSystem, TheHandThatPutsAPistonInDoesNotDrawItOutAgain) {
    start(kGas);
    auto& piston = part<GasPiston>("piston");
    piston.isUncovered = off(&part<GasRod>("rod"));
    play("rod to detached; piston to detached");
    // This points from the seat outwards, so its negative pushes the piston home. The same grip
    // then pulls by one and a half times the path, and still the piston has to stay.
    const Vec3 out = GasPiston::seenWay(piston.alongPath(piston.PreAttachedBounds));
    ASSERT_TRUE(finger->grab(piston));
    finger->carry(piston, piston.PreAttachedBounds->child(0)->position());
    finger->drag(-out);
    ASSERT_EQ(place("piston"), "attached");
    finger->drag(out * 1.5f);
    EXPECT_EQ(place("piston"), "attached");
    finger->letGoOfAll();
    // A new grip is free to draw it, and a fifth of the path is already enough to leave attached;
    // comingOut lies between that and detached.
    ASSERT_TRUE(finger->grab(piston));
    finger->drag(out * 0.2f);
    EXPECT_EQ(place("piston"), "comingOut") << "the next one does";
}

TEST_F(Actions, AHandleGoesWithTheCarrierWhileItIsJoinedToIt) {
    start(kLifted + kHandle);
    auto& slide = part<Slide>("slide");
    auto& handle = part<ChargingHandle>("handle");
    for (const bool isJoined : {false, true}) {
        // Captured by value, as the handle keeps the condition beyond this pass of the loop.
        handle.goesAlong = [isJoined] { return isJoined; };
        slide.Fire();
        float most = 0;
        for (int step = 0; step < 60; ++step) {
            finger->wait();
            most = std::max(most, handle.getInCurrentBoundsPercentPosition());
        }
        EXPECT_NEAR(most, isJoined ? 1 : 0, 0.01f);
        EXPECT_NEAR(handle.getInCurrentBoundsPercentPosition(), 0, 0.01f);
    }
}

TEST_F(Actions, AHandleThatIsLetGoNearlyDrawnTakesAnUnsprungCarrierAllTheWay) {
    for (const bool isSprung : {false, true}) {
        // Each pass needs a new scene: without its spring the carrier is left open at the rear.
        start(kLifted + kHandle);
        auto& slide = part<Slide>("slide");
        slide.sprungWhen = [isSprung] { return isSprung; };
        // 90% of 60 units leaves 6 to go when the handle is let go. It still takes the unsprung
        // carrier over these, while a sprung one ends with it at 0.
        play("handle to inSlot 90%");
        finger->wait(60);
        EXPECT_NEAR(slide.getOpenPercent(), isSprung ? 0 : 1, 0.01f);
        EXPECT_NEAR(part<ChargingHandle>("handle").travelled(), isSprung ? 0 : 1, 0.01f);
    }
}

TEST_F(Actions, WhatFollowsTheCarrierKeepsUpWithTheHandleThatDrawsIt) {
    start(kLifted + kBolt + kHandle);
    auto& slide = part<Slide>("slide");
    const auto& bolt = *part<RotatingBolt>("bolt").object;
    float behind = 0;
    // Keeps the greatest gap seen during play, so that a passing lag counts, too: with the slide
    // half unlocked the bolt must show 20 degrees. The watcher needs a name, as a temporary would
    // be gone before play begins.
    const Finger::LookingOn watching(*finger, [&] {
        behind = std::max(behind, std::abs(bolt.localEuler().x - 40 * slide.getUnlockedPercent()));
    });
    play("handle to inSlot 100%");
    EXPECT_LT(behind, 0.1f) << "degrees";
}

TEST_F(Actions, ACarrierStrikesTheStockOnlyAtTheVeryRear) {
    start(std::string(R"(
  slide:
    class: ThrownCarrier
    points: {closed: [0, 0], rear: [-60, 0], off: {at: [-120, 0], zone: 50}}
    PreAttachedBounds: rear > off
    blowOffSpeed: 2
    stock: stock
    soundIn: slideConnect
    soundOut: slideDisconnect)") +
          kSlide + R"(
  stock:
    class: DrawnStock
    at: [-90, 40]
    mass: 0.3
    points: {seat: [0, 0], off: {at: [-40, 0], zone: 50}}
    AttachedBounds: seat > off
    blowOffSpeed: 2
    leavesAtOnce: yes
    soundIn1: slideConnect
    soundIn2: boltLock
    soundOut1: boltOpen
    soundOut2: slideDisconnect
    shape: {material: steel, box: [-100..-80, 30..50, 20]}
)");
    static constexpr float kHalfWay = 0.5f;
    bool isStopped = true;
    auto& slide = part<ThrownCarrier>("slide");
    // Captured by reference, so clearing isStopped below lifts the stop from the same slide. Until
    // then the carrier turns back after 30 of its 60 units, and has to be home again for the
    // second shot.
    slide.way().also(ThrownCarrier::inside).rearStop(kHalfWay, {[&] { return isStopped; }, "it is stopped"});
    slide.Fire();
    finger->wait(60);
    EXPECT_EQ(place("stock"), "attached");
    EXPECT_TRUE(slide.isOnFirePosition());
    isStopped = false;
    slide.Fire();
    finger->wait(60);
    EXPECT_EQ(place("stock"), "detached");
    EXPECT_EQ(place("slide"), "detached");
}
