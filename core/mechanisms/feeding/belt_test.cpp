// A belt of five cartridges on a block, which a bolt moves on.
#include "core/mechanisms/feeding/belt.h"

#include <gtest/gtest.h>

#include "catalogue/game_start.h"
#include "catalogue/user_fixture.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/action/slide.h"
#include "core/parts/root_detail.h"
#include "testing/scene_text.h"

class BeltGame : public GameController {
public:
    FIELD(RootDetail*, frame);
    FIELD(Slide*, bolt);
    FIELD(Belt*, belt);

protected:
    void describe() override { bolt->sprungWhen = never; }
};
COMPONENT(BeltGame);

namespace {

constexpr const char* kBlock = R"(
use: [bench, display]
scale: 100
axes: {x: forward, z: up}
parts:
  frame:
    class: RootDetail
    on: weapon
    fromAngle: [0, 0, 0]
    toAngle: [0, 0, 180]
    shape: {material: steel, box: [-90..90, -20..20, 40]}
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
    reloadObject: box
    loadedToStrip: 2
    soundIn: magIn1
    soundOut: magOut1
    soundReload: reload
    colliders: [{box: [40, 60, 10], at: [0, -50, 15]}]
objects:
  box: {at: [1, 0, -1]}
  GameController: {class: [BeltGame, AudioSource], soundError: error, soundWin: win}
)";

class BeltOnBlock : public UserTest {
protected:
    void start(GameStartMode mode) {
        MainMenuState::gameStartMode = mode;
        text = std::make_unique<SceneText>(kBlock);
        ASSERT_TRUE(text->report.isClean()) << text->report.toText();
        game = text->scene->findOne<BeltGame>();
        text->scene->step();
    }
    void moveBolt(float to) {
        game->bolt->setInCurrentBoundsPercentPosition(to);
        text->scene->step();
    }
    Vec3 placeOf(size_t link) const { return game->belt->links[link]->position(); }
    static size_t shown(const std::vector<Object*>& row) {
        return static_cast<size_t>(
            std::count_if(row.begin(), row.end(), [](const Object* link) { return link->isActive(); }));
    }

    std::unique_ptr<SceneText> text;
    BeltGame* game = nullptr;
};

}  // namespace

TEST_F(BeltOnBlock, MovesOnByOneLinkForEachCartridge) {
    start(GameStartMode::firing);
    const Belt& belt = *game->belt;
    EXPECT_EQ(belt.count(), 5);
    const Vec3 first = placeOf(0);
    const Vec3 second = placeOf(1);
    EXPECT_TRUE(same(first, belt.object->position()));
    for (int left = 4; left > 0; --left) {
        moveBolt(1);
        game->belt->take();
        EXPECT_EQ(shown(belt.links), static_cast<size_t>(left));
        EXPECT_EQ(shown(belt.emptyLinks), std::min<size_t>(5 - left, 3));
        EXPECT_TRUE(same(placeOf(0), second)) << "the others don't jump when one is taken";
        moveBolt(0);
        EXPECT_TRUE(same(placeOf(0), (first + second) / 2.0f));
        EXPECT_TRUE(same(belt.emptyLinks[0]->position(), first - (second - first) / 2.0f));
        moveBolt(0.4f);
        moveBolt(0.2f);
        EXPECT_TRUE(same(placeOf(0), glm::mix(first, second, 0.3f))) << "a pawl keeps it from going back";
        moveBolt(1);
        EXPECT_TRUE(same(placeOf(0), first));
    }
}

TEST_F(BeltOnBlock, TakesACartridgeBack) {
    start(GameStartMode::firing);
    const Vec3 first = placeOf(0);
    moveBolt(1);
    game->belt->take();
    game->belt->giveBack();
    EXPECT_EQ(game->belt->count(), 5);
    EXPECT_TRUE(same(placeOf(0), first));
}

TEST_F(BeltOnBlock, LeavesTheWeaponWhenItIsEmpty) {
    for (const GameStartMode mode : {GameStartMode::firing, GameStartMode::detaching}) {
        start(mode);
        while (game->belt->AttachedPhase == Belt::onTray) {
            moveBolt(1);
            if (!game->belt->isEmpty()) game->belt->take();
            EXPECT_EQ(game->belt->AttachedPhase, Belt::onTray) << "its last cartridge is on its way yet";
            moveBolt(0);
        }
        EXPECT_EQ(game->belt->count(), mode == GameStartMode::firing ? 5 : 0);
        EXPECT_FALSE(game->belt->isInPlace());
    }
}
