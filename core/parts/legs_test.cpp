// What a hand means by the way it goes, on the shortest of tables.
#include "core/mechanisms/takedown/rail_part.h"
#include "testing/block.h"

namespace {

class LegsTest : public BlockTest {};

}  // namespace

TEST_F(LegsTest, AHandThatGoesAcrossItsWayMovesNoPart) {
    start(R"(
  plug:
    class: RailPart
    at: [0, 10]
    mass: 0.1
    points: {seat: [0, 0], out: {at: [60, 0], zone: 20}}
    AttachedBounds: seat > out
    soundIn: pinIn
    soundOut: pinOut
    shape: {material: steel, box: [-5..5, 5..15, 5]}
)");
    auto& plug = part<RailPart>("plug");
    const Vec3 out = normalised(DetailController::alongPath(plug.AttachedBounds));
    const Vec3 across{out.z, 0, -out.x};
    ASSERT_TRUE(finger->grab(plug));
    finger->drag(across * 0.6f + out * 0.08f);
    EXPECT_LT(plug.way().progress(), 0.05f);
    finger->drag(out * 0.3f);
    EXPECT_GT(plug.way().progress(), 0.2f) << "now it means that";
}
