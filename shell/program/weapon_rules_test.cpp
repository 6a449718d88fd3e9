// Rules that many weapons share: each with a table of those that are easily wrong there.
#include <gmock/gmock.h>

#include "catalogue/game_start.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/mechanisms/feeding/stripper_clip.h"
#include "core/mechanisms/fire_control/double_action.h"
#include "engine/scene/loader.h"
#include "engine/scene/scenes.h"
#include "testing/finger.h"
#include "testing/obedient_finger.h"

namespace {

// A weapon's scene, stepped once, for a test to ask about. The mode is a static, so it is set
// before the scene is loaded, and it stays set when this object is gone.
struct Loaded {
    Loaded(const std::string& weapon, GameStartMode mode) {
        MainMenuState::gameStartMode = mode;
        Report report;
        scene = loadScene(sceneFile(weapon + "_game"), report);
        EXPECT_TRUE(report.isClean()) << report.toText();
        game = scene->findOne<GameController>();
        scene->step();
    }
    DetailController& part(const std::string& name) const {
        return *scene->find(name)->get<DetailController>();
    }
    // The steps that are not right once a shot has been fired; 0 is the weapon before the first one.
    std::vector<int> spoiltByAShot() const {
        // Writing the count stands in for a shot; nothing is fired. The change stays in the scene,
        // so the list for another mode needs a newly loaded weapon.
        scene->findOne<BulletFired>()->FireCount = 1;
        std::vector<int> spoilt;
        // Step 0 comes before the first entry of the table, so a table of 4 steps gives 5
        // questions, 0 to 4.
        for (int step = 0; step <= game->stepsOf(!game->startsStripped()).count(); ++step) {
            // A step may be refused for other reasons too; the word in the refusal picks out those
            // that want an unfired weapon.
            if (game->refusalOf(step).find("unfired") != std::string::npos) spoilt.push_back(step);
        }
        return spoilt;
    }

    // Owns what game and the result of part() refer to, so neither may be used after this object
    // is gone.
    std::unique_ptr<Scene> scene;
    GameController* game;
};

}  // namespace

// Puts in one part of a step, which must not complete it, and then the others, which must. For
// step 2 of vz58 the boltCarrier alone is not enough; it takes bolt and striker as well.
TEST(WeaponRules, AStepIsJudgedOnlyWhenAllItsPartsAreIn) {
    const struct {
        const char* weapon;
        int step;
        const char* first;  // put in before the others
        std::vector<const char*> others;
    } cases[] = {
        {"svt40", 1, "pistonRod", {"gasPiston", "pusher"}},
        {"svt40", 5, "cover", {"recoilSpring"}},
        {"famas", 2, "housingPin", {"hammerHousing"}},
        {"vz58", 2, "boltCarrier", {"bolt", "striker"}},
        {"sks", 3, "coverLever", {"cover"}},
        {"spas12", 1, "action", {"recoilSpring"}},
        {"pkm", 1, "barrelLock", {"barrel"}},
    };
    for (const auto& c : cases) {
        const Loaded loaded(c.weapon, GameStartMode::attaching);
        DetailController& first = loaded.part(c.first);
        // Taken before the part goes in. Both questions pass this same place, so the second still
        // asks about the first part's move, though the others went in later.
        const int before = first.standing();
        const auto isJudged = [&] {
            return testing::Matches(testing::Contains(c.step))(
                loaded.game->stepsOf(false).completedBy(first, before));
        };
        first.onAllAttach();
        EXPECT_FALSE(isJudged()) << c.weapon << ": " << c.first;
        for (const char* other : c.others)
            loaded.part(other).onAllAttach();
        EXPECT_TRUE(isJudged()) << c.weapon << ": " << c.first;
    }
}

// A shot may spoil steps in one direction and not in the other: sig516 loses steps 1 and 2 of
// detaching and none of attaching.
TEST(WeaponRules, AShotSpoilsOnlyStepsThatWantNone) {
    const struct {
        const char* weapon;
        std::vector<int> detaching;
        std::vector<int> attaching;
    } cases[] = {
        {"win1873", {}, {}},
        {"pp19", {}, {}},
        {"svd", {}, {}},
        {"sig516", {1, 2}, {}},
        {"spas12", {1, 2}, {3, 4}},
        {"ppk", {1, 2, 3}, {1, 2, 3}},
        {"p08", {1, 2, 3, 4, 5}, {1, 2, 3, 4}},
        {"nambu14", {1, 2, 3, 4, 5}, {1, 2, 3, 4}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Loaded(c.weapon, GameStartMode::detaching).spoiltByAShot(), c.detaching) << c.weapon;
        EXPECT_EQ(Loaded(c.weapon, GameStartMode::attaching).spoiltByAShot(), c.attaching) << c.weapon;
    }
}

TEST(WeaponRules, WithTheSlideOffAPullLetsTheHammerFall) {
    const struct {
        const char* weapon;
        const char* before;
    } cases[] = {
        {"pm", ""}, {"aps", "guard to closed"}, {"pb", ""}, {"tt", "housing to attached"}, {"cz75", ""}};
    for (const auto& c : cases) {
        MainMenuState::gameStartMode = GameStartMode::attaching;
        Report report;
        const auto scene = loadScene(sceneFile(std::string(c.weapon) + "_game"), report);
        Finger finger(*scene);
        ASSERT_EQ(finger.play(c.before), "") << c.weapon;
        auto& hammer = *scene->findOne<DoubleActionHammer>();
        // A hammer that is already on the sear is left alone; another is cocked by hand and given
        // time to settle.
        if (hammer.CockedState != DoubleActionHammer::onSear) {
            EXPECT_EQ(finger.turn(hammer, 1), "") << c.weapon;
            finger.letGo();
            finger.wait(60);
        }
        EXPECT_EQ(hammer.CockedState, DoubleActionHammer::onSear) << c.weapon;
        EXPECT_EQ(finger.turn(*hammer.trigger, 0), "") << c.weapon;
        finger.wait(30);
        EXPECT_NE(hammer.CockedState, DoubleActionHammer::onSear) << c.weapon;
    }
}

TEST(WeaponRules, ACartridgeThatIsLetGoIsHeardOnTheTable) {
    for (const char* weapon : {"mosin", "spas12", "nagant", "webley4", "win1873"}) {
        const Loaded loaded(weapon, GameStartMode::firing);
        Finger finger(*loaded.scene);
        finger.wait(60);
        DetailController* cartridge = nullptr;
        for (const auto& object : loaded.scene->objects()) {
            auto* part = object->get<BulletShell>() ? object->get<DetailController>() : nullptr;
            if (part && object->isActive() && part->isOff()) cartridge = part;
        }
        // The null check comes first, so grab is not reached without a cartridge.
        ASSERT_TRUE(cartridge && finger.grab(*cartridge)) << weapon;
        finger.drag({0, 0, 0.2f});
        std::vector<std::string> heard;
        // Set after the grab and the drag, so that their sounds do not count.
        onClipPlayed = [&](const Clip& clip, float, float) { heard.push_back(clip.name); };
        finger.letGo();
        finger.wait(60);
        // The hook refers to heard, which ends with this round of the loop, so it is taken away
        // first.
        onClipPlayed = nullptr;
        EXPECT_THAT(heard, testing::ElementsAre("cartridgeFall")) << weapon;
    }
}

TEST(WeaponRules, NothingClicksAsAGameBegins) {
    for (const char* weapon : {"g36", "vector", "m82", "mosin"}) {
        // Set before the scene is loaded, since the sounds in question would come while it loads
        // and takes its first step.
        onClipPlayed = [&](const Clip& clip, float, float) { ADD_FAILURE() << weapon << ": " << clip.name; };
        const Loaded loaded(weapon, GameStartMode::firing);
        onClipPlayed = nullptr;
    }
}
