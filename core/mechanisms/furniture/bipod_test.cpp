// A leg of a bipod.
#include "core/mechanisms/furniture/bipod.h"

#include "testing/block.h"

namespace {

class FoldedLeg : public BlockTest {};

}  // namespace

TEST_F(FoldedLeg, ALegMayBeFoldedToEitherSide) {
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
    EXPECT_EQ(place("leg"), "folded");
    play("leg to spread; leg to foldedForward; leg to folded");
    EXPECT_NEAR(part<FoldingLeg>("leg").object->localEuler().y, 20, 0.1f);
}
