// A magazine within the weapon, and its floorplate.
#include "core/mechanisms/feeding/built_in_magazine.h"

#include "testing/block.h"

namespace {

class BuiltIn : public BlockTest {};

}  // namespace

TEST_F(BuiltIn, AFloorplateWithoutAWayOffCountsAsOffWhileItIsOpen) {
    start(R"(
  floorplate:
    class: HingedFloorplate
    at: [40, 10]
    mass: 0.1
    points: {shut: [0, 0], unhooked: [1, 0]}
    AttachedBounds0: shut > unhooked
    toAngle: [0, 80, 0]
    MagazineBulletsObj: cartridges
    soundIn2: guardClose
    soundOut1: guardOpen
    shape: {material: steel, box: [-40..40, 2..14, 20]}
  cartridges:
    class: BuiltInMagazine
    at: [0, 0]
    touch: no
    columns: 1
    bullets: {count: 3, at: [0, -5], step: [0, -4], shape: {material: steel, box: [0..2, -6..-4, 2]}}
)");
    play("floorplate to open");
    EXPECT_TRUE(off(&part<HingedFloorplate>("floorplate"))());
    EXPECT_FALSE(part<BuiltInMagazine>("cartridges").isInPlace());
    play("floorplate to attached");
    EXPECT_TRUE(part<BuiltInMagazine>("cartridges").isInPlace());
    game->StartGame(GameController::attaching);
    EXPECT_EQ(place("floorplate"), "open");
}
