// A block with two holes, two pins that fit both, and a screw.
#include "core/mechanisms/takedown/rail_part.h"

#include "testing/block.h"

namespace {

const std::string kPins = R"(
  frame: {shape: {material: steel, box: [-90..90, -20..20, 10]}}
  pin:
    class: WorkingPin
    at: [-40, 0, 10]
    mass: 0.2
    points:
      left: [0, 0]
      leftOut: {at: [0, 40], zone: 30}
      right: [80, 0]
      rightOut: {at: [80, 40], zone: 30}
    AttachedBounds: [left > leftOut, right > rightOut]
    soundIn: pinIn
    soundOut: pinOut
    others: twin
    speed: 0.4
    shape: {material: steel, box: [-46..-34, -6..20, 20]}
  twin:
    class: WorkingPin
    at: [40, 0, 10]
    mass: 0.2
    points:
      left: [-80, 0]
      leftOut: {at: [-80, 40], zone: 30}
      right: [0, 0]
      rightOut: {at: [0, 40], zone: 30}
    AttachedBounds: [left > leftOut, right > rightOut]
    soundIn: pinIn
    soundOut: pinOut
    others: pin
    speed: 0.4
    hole: 1
    shape: {material: steel, box: [34..46, -6..20, 20]}
  screw:
    class: WorkingPin
    at: [0, 0, 10]
    mass: 0.2
    points: {seat: [0, 0], out: {at: [0, 40], zone: 30}}
    AttachedBounds: seat > out
    soundIn: pinIn
    soundOut: pinOut
    speed: 0.4
    screwedAngle: [0, 300, 0]
    shape: {material: steel, box: [-6..6, -6..20, 20]}
)";

const std::string kRod = R"(
  frame: {shape: {material: steel, box: [-90..90, -20..20, 10]}}
  rod:
    class: RailPart
    at: [-40, 0, 10]
    mass: 0.2
    points: {seat: [0, 0], out: {at: [0, 100], zone: 30}}
    AttachedBounds: seat > out
    soundIn: pinIn
    soundOut: pinOut
    shape: {material: steel, box: [-46..-34, -6..20, 20]}
)";

class WorkingPins : public BlockTest {
protected:
    void SetUp() override {
        BlockTest::SetUp();
        start(kPins);
    }
    WorkingPin& pin() { return part<WorkingPin>("pin"); }
    WorkingPin& twin() { return part<WorkingPin>("twin"); }
    void press(WorkingPin& which) {
        ASSERT_TRUE(finger->grabAt(which, which.object->position() + Vec3(0, 0.1f, 0)));
    }
    // Before the way into a hole, or so far beside that.
    void carry(WorkingPin& which, size_t hole, Vec3 aside = Vec3(0)) {
        const Vec3 entry = pin().AttachedBounds[hole]->child(0)->position();
        finger->carry(which, finger->seenOver(which, entry + aside));
    }

    const Vec3 kAside{0, 0, 0.5f};
};

}  // namespace

TEST_F(WorkingPins, TakeAnyHoleThatNoOtherOneSitsIn) {
    EXPECT_EQ(twin().AttachedPhase, 1);
    press(pin());
    finger->wait(10);
    finger->letGo();
    EXPECT_EQ(pin().AttachedPhase, 0);
    finger->wait(30);
    EXPECT_TRUE(pin().standsAt(pin().AttachedBounds[0])) << "let go too early it goes back in";

    press(pin());
    finger->wait(60);
    EXPECT_EQ(pin().AttachedPhase, DetailDetachable::loose);
    carry(pin(), 0, kAside);
    carry(pin(), 0);
    EXPECT_EQ(pin().AttachedPhase, DetailDetachable::loose) << "the hand that drew it out crosses its hole";
    carry(pin(), 1);
    EXPECT_EQ(pin().AttachedPhase, DetailDetachable::loose) << "the twin sits there";
    twin().onAllDetach();
    finger->wait();
    EXPECT_EQ(pin().AttachedPhase, 1);
    EXPECT_FALSE(pin().touchedDown);
    finger->wait(60);
    EXPECT_TRUE(pin().standsAt(pin().AttachedBounds[1]));
}

TEST_F(WorkingPins, LetGoOverTheirHoleTheyCanBePickedUpAgain) {
    press(pin());
    finger->wait(60);
    finger->letGo();
    finger->wait(30);
    press(pin());
    finger->wait(10);
    EXPECT_EQ(pin().AttachedPhase, DetailDetachable::loose);
    finger->letGo();
    EXPECT_EQ(pin().AttachedPhase, DetailDetachable::loose);
    press(pin());
    carry(pin(), 0, kAside);
    carry(pin(), 0);
    EXPECT_EQ(pin().AttachedPhase, 0) << "once it has been away it goes on";
}

TEST_F(WorkingPins, LetGoOverATakenHoleTheyDontJumpToAnotherOne) {
    press(pin());
    finger->wait(60);
    carry(pin(), 0, kAside);
    finger->letGo();
    finger->wait(60);
    press(twin());
    finger->wait(60);
    carry(twin(), 1, kAside);
    carry(twin(), 0);
    finger->wait(60);
    ASSERT_EQ(twin().AttachedPhase, 0);
    press(pin());
    carry(pin(), 0);
    finger->letGo();
    EXPECT_EQ(pin().AttachedPhase, DetailDetachable::loose);
}

// However quickly they work themselves out.
TEST_F(WorkingPins, DontComeOutByATap) {
    std::string quick = kPins;
    quick.replace(quick.find("speed: 0.4"), 10, "speed: 5");
    start(quick);
    press(pin());
    finger->wait(18);
    EXPECT_GT(pin().getInCurrentBoundsPercentPosition(), 0.9f) << "it gives way to the finger";
    finger->letGo();
    finger->wait(30);
    EXPECT_TRUE(pin().standsAt(pin().AttachedBounds[0]));
    press(pin());
    finger->wait(30);
    EXPECT_EQ(pin().AttachedPhase, DetailDetachable::loose) << "it has been held";
}

TEST_F(WorkingPins, ScrewsTurnOnTheirWay) {
    auto& screw = part<WorkingPin>("screw");
    press(screw);
    finger->wait(12);
    const float out = screw.getInCurrentBoundsPercentPosition();
    EXPECT_GT(out, 0.2f);
    EXPECT_LT(out, 0.8f);
    EXPECT_NEAR(screw.object->localEuler().y, out * 300, 0.1f);
}

TEST_F(BlockTest, ARodLetGoClearlyOnItsWayComesOff) {
    start(kRod);
    for (const auto& [drawn, place] : {std::pair("30%", "attached"), std::pair("50%", "detached")}) {
        EXPECT_EQ(finger->play(std::string("rod to attached ") + drawn), "");
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_EQ(this->place("rod"), place) << drawn;
    }
}
