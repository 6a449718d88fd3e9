// A bolt on a block, with a handle on top of it.
#include "core/mechanisms/action/bolt_handle.h"

#include "testing/block.h"

namespace {

const std::string kHandledBolt = R"(
  bolt:
    class: Slide
    at: [40, 10]
    points: {front: [0, 0], rear: [-80, 0]}
    AttachedBounds: front > rear
    recoilSpeed: 1
    springSpeed: 2
    fireShakerObj: weapon
    soundForward: slideBack
    soundBack: slideBack
    shape: {material: steel, box: [30..50, 0..20, 20]}
  handle:
    class: BoltHandle
    on: bolt
    at: [40, 20]
    mass: 0.2
    points: {seat: [0, 0], out: {at: [0, 40], zone: 40}}
    AttachedBounds: seat > out
    GapPoint: {at: [-20, 10], on: frame}
    soundIn: pinIn
    soundOut: pinOut
    shape: {material: steel, box: [34..46, 20..50, 20]}
)";

class HandledBolt : public BlockTest {
protected:
    static constexpr float kGap = 0.75f;

    void SetUp() override {
        BlockTest::SetUp();
        start(kHandledBolt);
        bolt().sprungWhen = [this] { return !isOpen; };
        handle().canPass = [this] { return isOpen; };
    }
    Slide& bolt() { return part<Slide>("bolt"); }
    BoltHandle& handle() { return part<BoltHandle>("handle"); }
    void press() { finger->grabAt(handle(), handle().object->position() + Vec3(0, 0.1f, 0.1f)); }
    void release() {
        finger->letGo();
        finger->wait(60);
    }

    bool isOpen = true;
};

}  // namespace

TEST_F(HandledBolt, OnlyAnOpenWeaponGivesItsHandleAway) {
    for (const bool isItOpen : {false, true}) {
        SCOPED_TRACE(isItOpen ? "open" : "closed");
        isOpen = isItOpen;
        press();
        finger->drag({0, 0, 0.4f});
        EXPECT_EQ(handle().AttachedPhase, BoltHandle::seated) << "with the bolt closed";
        finger->drag({0.65f, 0, -0.4f});
        EXPECT_NEAR(bolt().getOpenPercent(), 0.8f, 0.1f) << "the handle draws the bolt";
        finger->drag({0, 0, 0.5f});
        EXPECT_EQ(handle().isOff(), isOpen);
        release();
    }
    EXPECT_NEAR(bolt().getOpenPercent(), kGap, 0.001f) << "it came into line";
}

TEST_F(HandledBolt, LetGoSoonTheHandleSlidesHomeAndHalfWayItComesOff) {
    bolt().setInCurrentBoundsPercentPosition(kGap);
    press();
    finger->drag({0, 0, 0.1f});
    EXPECT_EQ(handle().AttachedPhase, BoltHandle::drawn);
    release();
    EXPECT_EQ(handle().AttachedPhase, BoltHandle::seated);
    EXPECT_TRUE(handle().standsAt(handle().AttachedBounds));
    press();
    finger->drag({0, 0, 0.25f});
    release();
    EXPECT_EQ(handle().AttachedPhase, DetailDetachable::loose);
}

TEST_F(HandledBolt, GoesInOnlyWhereItCameOut) {
    bolt().setInCurrentBoundsPercentPosition(kGap);
    press();
    finger->drag({0, 0, 0.8f});
    ASSERT_EQ(handle().AttachedPhase, DetailDetachable::loose);
    bolt().setInCurrentBoundsPercentPosition(0);
    finger->drag({-0.6f, 0, 0});
    finger->drag({0, 0, -0.7f});
    EXPECT_EQ(handle().AttachedPhase, DetailDetachable::loose) << "the bolt is closed";
    finger->drag({0, 0, 0.7f});
    bolt().setInCurrentBoundsPercentPosition(kGap - 0.1f);
    finger->drag({0.6f, 0, 0});
    finger->drag({0, 0, -0.7f});
    release();
    EXPECT_EQ(handle().AttachedPhase, BoltHandle::seated);
}
