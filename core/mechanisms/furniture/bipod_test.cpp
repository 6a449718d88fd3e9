// A leg of a bipod.
#include "core/mechanisms/furniture/bipod.h"

#include "testing/block.h"

namespace {

class FoldedLeg : public BlockTest {
protected:
    void startLeg() {
        start(R"(
  leg:
    class: FoldingLeg
    at: [0, 0]
    fromAngle: [0, 20, 0]
    middleAngle: [0, 90, 0]
    toAngle: [0, 160, 0]
    tableAngle: [0, 90, 0]
    isFoldedAtStart: yes
    soundToggle: clickHard
    shape: {material: steel, box: [0..80, -4..4, 40]}
)");
    }
};

}  // namespace

TEST_F(FoldedLeg, ALegMayBeFoldedToEitherSide) {
    startLeg();
    play("leg to spread; leg to foldedForward; leg to folded");
    EXPECT_NEAR(part<FoldingLeg>("leg").object->localEuler().y, 20, 0.1f);
}

// Held far from its hinge it turns little under a pull that is clear enough.
TEST_F(FoldedLeg, ALegLetGoGoesWhereAHandHasClearlyLedIt) {
    const std::pair<float, const char*> cases[] = {
        {0.1f, "spread"}, {-0.1f, "spread"}, {0.3f, "foldedForward"}, {-0.3f, "folded"}};
    for (const auto& [pull, wanted] : cases) {
        startLeg();
        play("leg to spread");
        auto& leg = part<FoldingLeg>("leg");
        const Vec3 end = glm::mix(leg.object->position(), solidBounds(*leg.object).centre(), 1.8f);
        ASSERT_TRUE(finger->grabAt(leg, end));
        finger->drag({pull, 0, 0});
        EXPECT_EQ(place("leg"), "spread") << "still held";
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_EQ(place("leg"), wanted) << pull;
    }
}
