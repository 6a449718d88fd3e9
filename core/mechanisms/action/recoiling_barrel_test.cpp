// A barrel, and the bolt behind it: locked to it, or only pushed by it.
#include "core/mechanisms/action/recoiling_barrel.h"

#include "core/mechanisms/action/lifted_slide.h"
#include "testing/block.h"

namespace {

const std::string kBoltBehind = R"(
  bolt:
    class: LiftedSlide
    at: [-10, 10]
    mass: 0.3
    points: {shut: [0, 0], open: [-50, 0], off: {at: [-50, 60], zone: 50}}
    AttachedBounds: shut > open
    LiftBounds: open > off
    recoilSpeed: 3
    springSpeed: 2
    fireShakerObj: weapon
    soundForward: slideBack
    soundBack: slideBack
    soundIn1: slideConnect
    soundIn2: boltLock
    soundOut1: boltOpen
    soundOut2: slideDisconnect
    shape: {material: steel, box: [-25..8, 2..18, 20]}
)";
const std::string kBarrel = R"(
  barrel:
    class: RecoilingBarrel
    at: [30, 10]
    mass: 0.3
    takeDownMark: 0.4
    recoilSpeed: 2
    springSpeed: 2
    action: bolt
    shape: {material: steel, box: [10..80, 2..18, 20]}
    points: {seat: [0, 0], rear: [-12, 0], ahead: [30, 0], off: {at: [30, 50], zone: 50}}
    AttachedBounds: seat > rear
)";
const std::string kWayOff = R"(
    OffBounds: [seat > ahead, ahead > off]
    homeSpeeds: [1, 0]
    tippedAngle: [0, 10, 0]
    soundIn: pinIn
    soundOut: pinOut
)";
const std::string kLocked =
    kBoltBehind + "    on: barrel\n" + kBarrel + "    curveOnAction: [[0, 0], [0.02, 1]]\n";

class Recoil : public BlockTest {
protected:
    void start(const std::string& parts) {
        BlockTest::start(parts);
        if (bolt().object->parent() == barrel().object) barrel().locks(bolt());
    }
    RecoilingBarrel& barrel() { return part<RecoilingBarrel>("barrel"); }
    Slide& bolt() { return part<Slide>("bolt"); }
    // How far the barrel has gone back.
    float recoil() { return barrel().getInCurrentBoundsPercentPosition(barrel().AttachedBounds); }
    float opening() { return bolt().getOpenPercent(); }
    void expectHome() {
        finger->wait(60);
        EXPECT_NEAR(recoil(), 0, 1e-3f);
        EXPECT_NEAR(opening(), 0, 1e-3f);
    }
};

}  // namespace

TEST_F(Recoil, AShotDrivesTheBarrelToItsStopAndThenTheBolt) {
    start(kLocked);
    barrel().Fire();
    float mostOpen = 0;
    for (int step = 0; step < 60; ++step) {
        finger->wait();
        mostOpen = std::max(mostOpen, opening());
        EXPECT_TRUE(opening() < 0.02f || recoil() > 0.999f) << "the open bolt keeps it back";
    }
    EXPECT_GT(mostOpen, 0.9f);
    expectHome();
}

TEST_F(Recoil, AHandOnTheBoltDrawsTheBarrelBackFirst) {
    start(kLocked);
    ASSERT_TRUE(finger->grab(bolt()));
    finger->drag({0.06f, 0, 0});
    EXPECT_NEAR(recoil(), 0.5f, 0.2f);
    EXPECT_EQ(opening(), 0);
    finger->drag({0.3f, 0, 0});
    EXPECT_NEAR(recoil(), 1, 1e-3f);
    EXPECT_GT(opening(), 0.3f);
    finger->drag({-0.3f, 0, 0});
    EXPECT_NEAR(opening(), 0, 0.02f);
    EXPECT_LT(recoil(), 0.8f);
    finger->letGo();
    expectHome();
}

TEST_F(Recoil, AnActionThatDoesNotRideOnItIsPushed) {
    start(kBoltBehind + kBarrel + "    actionPusher: {at: [-10, 10]}\n");
    barrel().Fire();
    float mostOpen = 0;
    bool isLeftBehind = false;
    for (int step = 0; step < 60; ++step) {
        finger->wait();
        mostOpen = std::max(mostOpen, opening());
        isLeftBehind |= opening() > 0.5f && recoil() < 0.5f;
    }
    EXPECT_GT(mostOpen, 0.9f);
    EXPECT_TRUE(isLeftBehind) << "the barrel goes home by itself";
    expectHome();
    game->StartGame(GameController::attaching);
    EXPECT_EQ(place("barrel"), "attached") << "it never leaves";
}

TEST_F(Recoil, ItIsDrawnToItsMarkAndLeavesAlongItsPaths) {
    start(kLocked + kWayOff);
    barrel().drawnToMarkWhen = [] { return true; };
    finger->wait(60);
    EXPECT_NEAR(recoil(), 0.4f, 1e-3f);
    barrel().drawnToMarkWhen = never;
    expectHome();
    play("barrel to detached; barrel to attached");
    expectHome();
}

TEST_F(Recoil, AShotDrivesABarrelThatNothingHoldsOffItsSeat) {
    start(kLocked + kWayOff);
    barrel().overrunsWhen = [] { return true; };
    barrel().Fire();
    finger->wait(120);
    EXPECT_EQ(barrel().AttachedPhase, barrel().lastPath());
    EXPECT_NEAR(barrel().way().progress(), barrel().overrunsTo, 0.01f);
    play("barrel to attached");
    expectHome();
}
