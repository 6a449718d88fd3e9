/*
 * Starts the small scene in which mechanisms are tested: the test's parts are joined to a fixed
 * block through SceneText, and a Finger then plays moves on them. start must come before play,
 * which uses that finger.
 */
#include "testing/block.h"

#include "catalogue/game_start.h"
#include "core/game/game_controller.h"

class BlockGame : public GameController {};
COMPONENT(BlockGame);

namespace {

constexpr const char* kBlock = R"(
use: [bench, display]
scale: 100
axes: {x: back, z: up}
parts:
  frame:
    class: RootDetail
    on: weapon
    toAngle: [0, 0, 180]
    shape: {material: steel, box: [-100..100, -20..0, 20]}
objects:
  GameController: {class: [BlockGame, AudioSource], soundError: error, soundWin: win}
)";

}  // namespace

void BlockTest::start(const std::string& parts) {
    MainMenuState::gameStartMode = GameStartMode::firing;
    // The test's text follows "parts:" directly, so its lines must be indented as entries there.
    text = std::make_unique<SceneText>("use: [block]\nparts:\n" + parts,
                                       std::map<std::string, std::string>{{"block", kBlock}});
    // A failure leaves start alone; game and finger are then not set.
    ASSERT_TRUE(text->report.isClean()) << text->report.toText();
    game = text->scene->findOne<GameController>();
    finger = std::make_unique<Finger>(*text->scene);
}

void BlockTest::play(const std::string& moves) {
    EXPECT_EQ(finger->play(moves), "");
    finger->letGoOfAll();
    finger->wait(60);
}
