// A belt of five cartridges on a block, which a bolt moves on.
#include "core/mechanisms/feeding/belt.h"

#include "core/mechanisms/action/slide.h"
#include "testing/block.h"

namespace {

const std::string kBelt = R"(
  bolt:
    class: Slide
    at: [40, 0]
    points: {front: [0, 0], rear: [-50, 0]}
    AttachedBounds: front > rear
    recoilSpeed: 1
    springSpeed: 2
    fireShakerObj: weapon
    soundForward: slideBack
    soundBack: slideBack
    shape: {material: steel, box: [30..50, -5..5, 10]}
  belt:
    class: Belt
    at: [0, 22]
    mass: 0.3
    points: {seat: [0, 0], off: {at: [0, -60], zone: 40}}
    AttachedBounds: seat > off
    links: {count: 5, at: [0, 22], step: [0, 0, 10], shape: {material: brass, rod: 8, x: -20..20}}
    line: [{at: [0, 22], on: frame}, {at: [0, 22, 25], on: frame}, {at: [0, -90, 25], on: frame}]
    emptyLinks: {count: 3, at: [0, 22], step: [0, 0, -10], shape: {material: steel, rod: 8, x: -5..5}}
    emptyLine: [{at: [0, 22], on: frame}, {at: [0, 22, -60], on: frame}]
    looseLine: [{at: [0, 0, 15]}, {at: [0, -90, 15]}]
    feeder: bolt
    reloadObject: {at: [100, 0, -100], on: frame}
    loadedToStrip: 2
    soundIn: magIn1
    soundOut: magOut1
    soundReload: reload
    colliders: [{box: [40, 60, 10], at: [0, -50, 15]}]
)";

class BeltOnBlock : public BlockTest {
protected:
    void SetUp() override {
        BlockTest::SetUp();
        start(kBelt);
        part<Slide>("bolt").sprungWhen = never;
    }
    Belt& belt() { return part<Belt>("belt"); }
    void moveBolt(float to) {
        part<Slide>("bolt").setInCurrentBoundsPercentPosition(to);
        finger->wait();
    }
    Vec3 placeOf(size_t link) { return belt().links[link]->position(); }
    static size_t shown(const std::vector<Object*>& row) {
        return static_cast<size_t>(
            std::count_if(row.begin(), row.end(), [](const Object* link) { return link->isActive(); }));
    }
};

}  // namespace

TEST_F(BeltOnBlock, MovesOnByOneLinkForEachCartridge) {
    EXPECT_EQ(belt().count(), 5);
    const Vec3 first = placeOf(0);
    const Vec3 second = placeOf(1);
    EXPECT_TRUE(same(first, belt().object->position()));
    for (int left = 4; left > 0; --left) {
        moveBolt(1);
        belt().take();
        EXPECT_EQ(shown(belt().links), static_cast<size_t>(left));
        EXPECT_EQ(shown(belt().emptyLinks), std::min<size_t>(5 - left, 3));
        EXPECT_TRUE(same(placeOf(0), second)) << "the others don't jump when one is taken";
        moveBolt(0);
        EXPECT_TRUE(same(placeOf(0), (first + second) / 2.0f));
        EXPECT_TRUE(same(belt().emptyLinks[0]->position(), first - (second - first) / 2.0f));
        moveBolt(0.4f);
        moveBolt(0.2f);
        EXPECT_TRUE(same(placeOf(0), glm::mix(first, second, 0.3f))) << "a pawl keeps it from going back";
        moveBolt(1);
        EXPECT_TRUE(same(placeOf(0), first));
    }
}

TEST_F(BeltOnBlock, TakesACartridgeBack) {
    const Vec3 first = placeOf(0);
    moveBolt(1);
    belt().take();
    belt().giveBack();
    EXPECT_EQ(belt().count(), 5);
    EXPECT_TRUE(same(placeOf(0), first));
}

TEST_F(BeltOnBlock, LeavesTheWeaponWhenItIsEmpty) {
    for (const GameController::GameMode mode : {GameController::firing, GameController::detaching}) {
        game->StartGame(mode);
        while (belt().AttachedPhase == Belt::onTray) {
            moveBolt(1);
            if (!belt().isEmpty()) belt().take();
            EXPECT_EQ(belt().AttachedPhase, Belt::onTray) << "its last cartridge is on its way yet";
            moveBolt(0);
        }
        EXPECT_EQ(belt().count(), mode == GameController::firing ? 5 : 0);
        EXPECT_FALSE(belt().isInPlace());
    }
}
