// What a game does as its parts are moved: it judges the steps, explains, shows them, and is won.
#include <gmock/gmock.h>

#include "core/game/gui_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/camera_controller.h"
#include "core/input/multi_touch_controller.h"
#include "engine/audio/sound.h"
#include "engine/scene/footprint.h"
#include "engine/scene/model_view.h"
#include "engine/scene/sight.h"
#include "testing/small_game.h"

// Makes the mistakes that a weapon's author can make.
class CarelessGame : public TestGame {
public:
    static inline std::function<void(CarelessGame&)> slip;

protected:
    void describe() override {
        TestGame::describe();
        slip(*this);
    }
    friend struct Slips;
};
COMPONENT(CarelessGame);

struct Slips {
    static void goNowhere(CarelessGame& game) { game.lever->way().go(TestLever::open, 7); }
    static void hangNowhere(CarelessGame& game) { game.lever->way().leg(7).loose(game.cap->DetachedBounds); }
    static void addToNoWay(CarelessGame& game) { game.cap->way().also(0, -1).when(off(game.lever)); }
    static void addToOneOfTwoWays(CarelessGame& game) {
        game.cap->way().go(0, 1);
        game.cap->way().also(0, 1).held();
    }
    static void addToNoLeg(CarelessGame& game) { game.cap->way().also(4).spring(Spring::toEnd(1)); }
    static void nameNoStep(CarelessGame& game) { game.detachingSteps.also("cap of").clip("off"); }
    static void forgetAStep(CarelessGame& game) { game.attachingSteps.leaveOut("lever shut"); }
    static void completeNothing(CarelessGame& game) { game.detachingSteps.step("more").clip("more"); }
    static void shutWithoutCap(CarelessGame& game) {
        game.attachingSteps.also("lever shut").wants({any(game.cap)});
    }
    static void fillInNothing(CarelessGame& game) { game.cap->isFree = {}; }
    static void fillInForNobody(CarelessGame& game) { game.cap->isPainted = off(game.lever); }
    // In place of its own steps.
    static void openFour(CarelessGame& game) {
        game.detachingSteps.leaveOut("lever opened");
        game.detachingSteps.leaveOut("cap off");
        for (const char* name : {"one", "two", "three", "four"}) {
            const auto* lever = game.object->scene().find(name)->get<TestLever>();
            game.detachingSteps.step(name).by(is(lever, TestLever::open));
        }
    }
    static void showNothing(CarelessGame& game) { game.attachingSteps.step("more").by(in(game.cap)); }
};

TEST_F(GameTest, TheMouseTakesAPartOffAndThrowsItDown) {
    begin(GameStartMode::detaching);
    EXPECT_EQ(game->gameState, GameController::waiting_start);
    Object* cap = game->cap->object;
    const Vec3 seat = cap->position();
    EXPECT_EQ(cap->get<RigidBody>(), nullptr) << "on the weapon it has no body";

    press(seat + Vec3(0.05f, 0.1f, 0));
    EXPECT_EQ(game->gameState, GameController::playing);
    EXPECT_TRUE(game->cap->touchedDown);
    for (int i = 0; i < 10; ++i) {
        input().mousePosition.x += 12;
        step();
    }
    EXPECT_EQ(game->cap->AttachedPhase, 0) << "the lever still holds it";

    game->lever->onAllDetach();  // open
    for (int i = 0; i < 100 && game->cap->AttachedPhase != -1; ++i) {
        input().mousePosition.x += 6;
        step();
    }
    ASSERT_EQ(game->cap->AttachedPhase, -1);
    EXPECT_EQ(game->cap->phasesSeen, std::vector<int>{0});
    EXPECT_TRUE(cap->get<RigidBody>()->isKinematic()) << "the finger still carries it";
    for (int i = 0; i < 20; ++i) {
        input().mousePosition.x += 12;
        step();
    }
    release();
    EXPECT_FALSE(cap->get<RigidBody>()->isKinematic());
    step(120);
    EXPECT_NEAR(cap->position().y, 0.1f, 0.02f) << "it lies on the table";
    std::vector<std::string> heard;
    onClipPlayed = [&](const Clip& clip, float, float) { heard.push_back(clip.name); };
    cap->setPosition(cap->position() + kUp * 0.5f);
    step(60);
    onClipPlayed = nullptr;
    EXPECT_THAT(heard, testing::ElementsAre("fallMedium"));
    EXPECT_EQ(cap->parent(), game->frame->object);
}

TEST(GameTables, MistakesAreToldWithTheirPlace) {
    struct Case {
        void (*slip)(CarelessGame&);
        const char* told;
    };
    std::string careless = std::string(kBlock) + kTutorial;
    careless.replace(careless.find("TestGame"), 8, "CarelessGame");
    for (const Case& c :
         {Case{Slips::goNowhere, "lever: it goes from leg 1 to 7, but has no leg 7"},
          Case{Slips::hangNowhere, "lever: nothing says where it is on"},
          Case{Slips::addToNoWay, "cap: more is said of its way from leg 0 to -1, but it has none"},
          Case{Slips::addToOneOfTwoWays, "cap: more is said of its way from leg 0 to 1, but it has 2"},
          Case{Slips::addToNoLeg, "cap: more is said of leg 4, which it does not have"},
          Case{Slips::fillInNothing, "cap: the weapon has to say when 'isFree' holds"},
          Case{Slips::fillInForNobody, "cap: the weapon says when 'isPainted' holds, but nothing asks that"},
          Case{Slips::nameNoStep, "GameController: there is no step called 'cap of'"},
          Case{Slips::completeNothing, "GameController: nothing completes the step 'more'"},
          Case{Slips::showNothing, "no clip shows step 3: none is called '_ass3'"}}) {
        CarelessGame::slip = c.slip;
        const SceneText text(careless);
        EXPECT_THAT(text.report.toText(), testing::HasSubstr(c.told));
    }
}

TEST(GameTables, MistakesInClipsAreTold) {
    struct Case {
        const char* moves;
        const char* told;
    };
    for (const Case& c : {Case{"lid to open", "'lid to open' is no move"},
                          Case{"lever to ajar", "'lever' has no leg called 'ajar'"},
                          Case{"lever to open let go", "a move doesn't end with 'let'"},
                          Case{"lever to open half", "a move doesn't end with 'half'"},
                          Case{"lever to open 50% held; with lid", "nothing here is called 'lid'"}}) {
        std::string block = std::string(kBlock) + kTutorial;
        const std::string right = "lever to open";
        block.replace(block.find(right), right.size(), c.moves);
        EXPECT_THAT(SceneText(block).report.toText(), testing::HasSubstr(c.told));
    }
}

TEST_F(GameTest, PartsLookAsTheSceneTells) {
    const std::string block = withLooks(
        "  knob: {on: frame, at: [0, 20], shape: {material: steel, box: [-5..5, 20..30, 10]}}\n"
        "  screw: {on: frame, at: [9, 20], shape: {material: steel, box: [8..10, 20..25, 2]}}\n"
        "  prop: {on: frame, at: [0, -20], shape: {material: steel, box: [-5..5, -30..-20, 10]}}\n",
        R"(    knob, cap: solid faint clear
    prop: [solid unseen unseen, unseen while lever open]
    frame:
      - solid clear faint
      - faint for "cap off" while lever open and cap not off or firing
)");
    const auto look = [&](const char* part) {
        step();
        const Material* material = text->scene->find(part)->get<ModelView>()->material;
        const std::string name = material ? material->name : "";
        return name == "xrayBlackMaterial"   ? "clear"
               : name == "xrayGreenMaterial" ? "faint"
               : name == "smokedGlass"       ? "smoked"
               : name == "unseen"            ? "unseen"
                                             : "solid";
    };
    begin(GameStartMode::detaching, block);
    EXPECT_STREQ(look("frame"), "solid");
    game->ToggleTransparent();
    EXPECT_STREQ(look("frame"), "clear");
    EXPECT_STREQ(look("screw"), "clear") << "it is only there to be seen on the frame";
    EXPECT_STREQ(look("knob"), "faint") << "it has a look of its own";
    EXPECT_STREQ(look("prop"), "unseen");
    EXPECT_STREQ(look("lever"), "solid") << "so has a part, even when nothing is said of it";
    const auto tint = [&](const char* part) { return text->scene->find(part)->get<ModelView>()->tint; };
    EXPECT_GT(std::abs(tint("knob") - tint("cap")), 0.3f)
        << "they are told apart where they lie in each other";
    EXPECT_EQ(tint("screw"), tint("frame"));
    game->progress_step = 1;
    EXPECT_STREQ(look("frame"), "clear");
    game->lever->state = TestLever::open;
    EXPECT_STREQ(look("frame"), "faint");
    game->progress_step = 0;
    EXPECT_STREQ(look("frame"), "clear") << "the cap is not the next to come off";
    game->progress_step = 1;
    game->transparentLevel = 0;
    EXPECT_STREQ(look("frame"), "smoked") << "nothing is x-rayed";
    EXPECT_STREQ(look("prop"), "unseen") << "that is no glass";
}

TEST(GameTables, MistakesInLooksAreToldWithTheirLine) {
    struct Case {
        const char* said;
        const char* told;
    };
    const Case cases[] = {{"solid clear", "wants one look for all x-ray levels, or three"},
                          {"solid clear green", "there is no look called 'green'"},
                          {"clear for \"cap of\"", "there is no step called 'cap of'"},
                          {"clear for cap off", "wants a step's name in quotation marks, not cap off"},
                          {"clear while lever shot", "'lever' has no leg called 'shot'"},
                          {"clear while handle off", "there is no part called 'handle'"},
                          {"clear while lever is open", "'lever is open' tells no state of a part"}};
    std::string looks = std::string(kBlock) + "  looks:\n    class: PartLooks\n    cap:\n";
    auto line = std::count(looks.begin(), looks.end(), '\n');
    for (const Case& c : cases)
        looks += std::string("      - ") + c.said + '\n';
    looks.insert(looks.find("objects:"), "  bare: {on: frame, at: [0, 20]}\n");
    ++line;
    const SceneText text(looks + "    frame, lid: solid clear clear\n    bare: clear when passed\n");
    const std::string report = text.report.toText();
    for (const Case& c : cases)
        EXPECT_THAT(report, testing::HasSubstr(':' + std::to_string(++line) + ": cap: " + c.told));
    EXPECT_THAT(report, testing::HasSubstr("frame, lid: nothing here is called 'lid'"));
    EXPECT_THAT(report, testing::HasSubstr("bare: 'bare' has no 'shape' that could be seen through"));
}

TEST_F(GameTest, WrongStepsCostTimeOnceAndTheRestGoesOn) {
    begin(GameStartMode::detaching);
    game->gameState = GameController::playing;
    game->moveAttachingProgress(1);
    EXPECT_EQ(game->progress_step, 0) << "putting together does not count here";
    game->moveDetachingProgress(2);
    game->moveDetachingProgress(2);
    EXPECT_EQ(game->penalty, 0.5f);
    EXPECT_EQ(game->detachStepSequence, (std::vector<int>{-1, 0, 1}));
    game->lever->state = TestLever::open;
    game->moveDetachingProgress(1);
    EXPECT_EQ(game->penalty, 0.5f);
    EXPECT_EQ(game->detachStepSequence, (std::vector<int>{-1, 2, 1}));

    PrefsController::penaltyIsGameOver = true;
    game->StartGame(GameController::detaching);
    game->moveDetachingProgress(2);
    EXPECT_EQ(game->gameState, GameController::game_over);
    game->lever->state = TestLever::open;
    game->cap->AttachedPhase = -1;
    game->moveDetachingProgress(2);
    game->physicsUpdate();
    EXPECT_EQ(game->gameState, GameController::game_over) << "a lost game is not won afterwards";
}

TEST_F(GameTest, ATutorialAsksAgainForWhatHasBeenUndoneAndThenGoesOn) {
    struct Case {
        const char* told;
        void (*slip)(CarelessGame&);
        const char* asked;
    };
    for (const Case& c : {Case{"the lever is shut over the cap", [](CarelessGame&) {}, "cap"},
                          Case{"the next step doesn't care", Slips::shutWithoutCap, "lever"}}) {
        SCOPED_TRACE(c.told);
        CarelessGame::slip = c.slip;
        std::string block = kBlock;
        block.replace(block.find("TestGame"), 8, "CarelessGame");
        begin(GameStartMode::tutorial_attach, block + kTutorial);
        game->gameState = GameController::playing;
        const auto asked = [&] {
            step(60);
            EXPECT_EQ(game->progress_step, 1);
            const auto& shown = game->tutor_animation->shown();
            return shown.empty() ? "nothing" : shown.front()->part->object->name;
        };
        const auto putOn = [&] {
            const int before = game->cap->standing();
            game->cap->onAllAttach();
            game->hasReached(*game->cap, before);
        };
        putOn();
        EXPECT_EQ(asked(), "lever");
        game->cap->onAllDetach();
        EXPECT_EQ(asked(), c.asked);
        EXPECT_EQ(game->guiCtrl->txtTutorHelp->text.starts_with("First fit"), c.asked == std::string("cap"));
        putOn();
        EXPECT_EQ(asked(), "lever");
        EXPECT_EQ(game->gameState, GameController::playing);
    }
}

TEST_F(GameTest, ATutorialShowsSomethingUntilItIsWon) {
    // By the hand that has just done the last step.
    for (const std::string undone : {"lever", "cap"}) {
        SCOPED_TRACE(undone);
        begin(GameStartMode::tutorial_attach, std::string(kBlock) + kTutorial);
        game->gameState = GameController::playing;
        auto* part = text->scene->find(undone)->get<DetailController>();
        const std::string& told = game->guiCtrl->txtTutorHelp->text;
        game->cap->onAllAttach();
        game->moveAttachingProgress(1);
        step(2);
        const std::string lastStep = told;
        game->lever->onAllAttach();
        game->moveAttachingProgress(2);
        part->onAllDetach();
        step(60);
        ASSERT_EQ(game->gameState, GameController::playing);
        ASSERT_FALSE(game->tutor_animation->shown().empty());
        EXPECT_EQ(game->tutor_animation->shown().front()->part, part);
        if (undone == "lever") {
            EXPECT_EQ(told, lastStep);
        } else {
            EXPECT_TRUE(told.starts_with("First fit")) << told;
        }
        part->onAllAttach();
        step(60);
        EXPECT_EQ(game->gameState, GameController::win);
    }
}

TEST_F(GameTest, AStepIsShownUntilItsPartIsHome) {
    std::string tutorial = kTutorial;
    tutorial.replace(tutorial.find("cap to 0"), 8, "cap to 0 0%");
    begin(GameStartMode::tutorial_attach, kBlock + tutorial);
    game->gameState = GameController::playing;
    TestCap& cap = *game->cap;
    step();
    const auto shown = [&] { return game->tutor_animation->shown().front()->part->object->name; };
    const std::string asked = game->guiCtrl->txtTutorHelp->text;
    const int before = cap.standing();
    cap.way().take(0);
    cap.object->setPosition(cap.way().spot(cap.way().current(), 0.5f).position);
    game->hasReached(cap, before);
    step(2);
    EXPECT_EQ(game->progress_step, 1);
    EXPECT_EQ(shown(), "cap");
    EXPECT_EQ(game->guiCtrl->txtTutorHelp->text, asked);
    cap.object->setPosition(cap.way().spot(cap.way().current(), 0).position);
    step(2);
    EXPECT_EQ(shown(), "lever");
    EXPECT_NE(game->guiCtrl->txtTutorHelp->text, asked);
}

TEST_F(GameTest, GhostsFirstLeadWhatHasGotIntoTheWay) {
    begin(GameStartMode::tutorial_detach, std::string(kBlock) + kTutorial);
    TestLever& lever = *game->lever;
    // Nothing but code can tell it.
    game->cap->way().also(0, 1).when({[&] { return lever.travelled() > 0.5f; }, "the lever must be open"});
    lever.onAllDetach();
    game->moveDetachingProgress(1);
    const auto expectLed = [&](const std::string& part, const std::string& told) {
        step(60);
        ASSERT_FALSE(game->tutor_animation->shown().empty()) << told;
        EXPECT_EQ(game->tutor_animation->shown().front()->part->object->name, part) << told;
        EXPECT_EQ(game->guiCtrl->txtTutorHelp->text.find("First") == 0, part == "lever") << told;
    };
    expectLed("cap", "the lever is open");
    lever.object->setLocalEuler(glm::mix(lever.fromAngle, lever.toAngle, 0.3f));
    expectLed("lever", "it has been turned half back");
    lever.object->setLocalEuler(lever.toAngle);
    expectLed("cap", "it is open again");
    lever.onAllAttach();
    expectLed("lever", "it has been shut");
}

TEST_F(GameTest, ASmallPartThatGhostsLeadIsRinged) {
    std::string block = kBlock + std::string(kTutorial) + kHalo;
    const std::string_view wide = "[-90..-40, -5..5, 20]";
    block.replace(block.find(wide), wide.size(), "[-42..-40, -1..1, 2]");
    begin(GameStartMode::tutorial_detach, block);
    const Object& ring = *text->scene->find("haloRing");
    const Sight& sight = text->scene->sight();
    step(10);
    ASSERT_TRUE(ring.isActive()) << "the ghost of a small lever is soon gone from it";
    const Box around = eye->toScreen(sight.boundsOf(ring));
    const Box lever = eye->toScreen(sight.boundsOf(*game->lever->object));
    EXPECT_GT(around.size().x, 25) << "pixels";
    EXPECT_TRUE(glm::all(glm::lessThan(Vec2(around.min), Vec2(lever.min)))) << "it is all around the lever";
    EXPECT_TRUE(glm::all(glm::greaterThan(Vec2(around.max), Vec2(lever.max))));
    game->lever->onAllDetach();
    game->moveDetachingProgress(1);
    step(60);
    ASSERT_EQ(game->tutor_animation->shown().front()->part, game->cap);
    EXPECT_FALSE(ring.isActive()) << "the cap is seen well enough";
}

TEST_F(GameTest, AGhostTurnsBackBeforeItLeavesThePicture) {
    begin(GameStartMode::tutorial_detach, std::string(kBlock) + kTutorial);
    game->lever->onAllDetach();
    game->moveDetachingProgress(1);
    Object& rig = *text->scene->findOne<CameraController>()->object;
    const auto edgeOf = [&](const Object& thing, float further = 0) {
        const Box box = text->scene->sight().boundsOf(thing);
        return eye->toScreen(Vec3(box.max.x + further, box.max.y, box.centre().z)).x;
    };
    constexpr float kWay = 0.6f;  // to where it comes off
    input().wheel = -100;         // from afar
    step(60);
    while (edgeOf(*game->cap->object, kWay) < input().screen.x - 50)
        rig.setPosition(rig.position() - Vec3(0.02f, 0, 0));
    const Object* ghost = nullptr;
    float farthest = 0;
    for (int i = 0; i < 200; ++i) {
        step();
        if (!ghost) ghost = text->scene->find("cap.ghost");
        if (ghost) farthest = std::max(farthest, edgeOf(*ghost));
    }
    EXPECT_GT(farthest, edgeOf(*game->cap->object, kWay) + 10) << "it is seen going off";
    EXPECT_LT(farthest, input().screen.x);
}

TEST_F(GameTest, AGhostLeadsOnFromWhereItsPartLiesThoughAHandHoldsAnother) {
    begin(GameStartMode::tutorial_attach, std::string(kBlock) + kTutorial);
    const Object& lever = *game->lever->object;
    press(lever.position() + lever.rotation() * Vec3(-0.25f, 0.1f, 0));
    ASSERT_TRUE(game->lever->touchedDown);
    game->cap->giveWay();
    step(60);
    const Object* ghost = text->scene->find("cap.ghost");
    ASSERT_TRUE(ghost && ghost->isActive());
    float farthest = 0;
    for (int i = 0; i < 120; ++i) {
        step();
        farthest = std::max(farthest, glm::distance(ghost->position(), game->cap->object->position()));
    }
    EXPECT_GT(farthest, 0.5f);
}

TEST_F(GameTest, ATutorialEndsWhenTheHandHasPutDownTheLastPart) {
    begin(GameStartMode::tutorial_detach);
    press(game->cap->object->position() + Vec3(0.05f, 0.1f, 0));
    game->lever->onAllDetach();  // open
    game->moveDetachingProgress(1);
    for (int i = 0; i < 100 && game->cap->AttachedPhase != -1; ++i) {
        input().mousePosition.x += 6;
        step();
    }
    step();
    EXPECT_EQ(game->progress_step, 2);
    EXPECT_EQ(game->gameState, GameController::playing);
    release();
    step();
    EXPECT_EQ(game->gameState, GameController::win);
}

TEST_F(GameTest, TheCombinedGameGoesOnWithPuttingTogether) {
    begin(GameStartMode::detaching_attaching);
    game->gameState = GameController::playing;
    game->lever->state = TestLever::open;
    game->moveDetachingProgress(1);
    game->cap->AttachedPhase = -1;
    game->moveDetachingProgress(2);
    game->physicsUpdate();
    EXPECT_EQ(game->gameMode, GameController::detaching_attaching2);
    EXPECT_EQ(game->gameState, GameController::playing);
    EXPECT_EQ(game->progress_step, 0);
    PrefsController::penaltyIsGameOver = true;
    game->moveAttachingProgress(2);
    EXPECT_EQ(game->gameState, GameController::game_over);
    game->Replay();
    EXPECT_EQ(game->gameMode, GameController::detaching_attaching1);
}

TEST_F(GameTest, IsWonByWhateverIsDoneLast) {
    CarelessGame::slip = Slips::forgetAStep;
    std::string block = kBlock;
    block.replace(block.find("TestGame"), 8, "CarelessGame");
    begin(GameStartMode::attaching, block);
    game->gameState = GameController::playing;
    game->cap->onAllAttach();
    game->moveAttachingProgress(1);
    step();
    EXPECT_EQ(game->gameState, GameController::playing) << "the lever is still open";
    game->lever->onAllAttach();
    step();
    EXPECT_EQ(game->gameState, GameController::win) << "though shutting it is no step";
}

TEST_F(GameTest, IsWonByWhateverIsDoneLastAlsoWithAStepLeftOut) {
    begin(GameStartMode::detaching);
    game->gameState = GameController::playing;
    game->cap->AttachedPhase = -1;
    game->moveDetachingProgress(2);
    step();
    EXPECT_EQ(game->gameState, GameController::playing) << "the lever is still shut";
    game->lever->state = TestLever::open;
    step();
    EXPECT_EQ(game->gameState, GameController::win) << "though nothing reported that";
}

TEST_F(GameTest, IsWonAfterAPauseInWhichTheLastPartHasComeOff) {
    begin(GameStartMode::detaching);
    game->Pause();
    game->lever->state = TestLever::open;  // a step left out
    game->cap->AttachedPhase = -1;
    game->moveDetachingProgress(2);
    step();
    EXPECT_EQ(game->gameState, GameController::paused);
    game->Resume();
    step();
    EXPECT_EQ(game->gameState, GameController::win);
}

TEST_F(GameTest, EscapePausesAndTheClockRunsOnlyInPlay) {
    begin(GameStartMode::attaching);
    const auto escape = [&] {
        input().escape.down = true;
        step();
    };
    step(30);
    EXPECT_EQ(game->timer, 0);
    escape();
    EXPECT_EQ(game->gameState, GameController::paused);
    escape();
    EXPECT_EQ(game->gameState, GameController::playing);
    step(60);
    EXPECT_NEAR(game->timer, 1, 0.03f);
    const auto pitchOf = [](const Component* thing) { return thing->object->get<AudioSource>()->pitch; };
    const float before = pitchOf(game->cap);
    game->ToggleTimeScale();
    EXPECT_EQ(game->TimeScale, game->TimeScale1);
    EXPECT_FLOAT_EQ(pitchOf(game->cap), 0.75f * before);
    EXPECT_EQ(pitchOf(game->guiCtrl), 1);
    game->Replay();
    EXPECT_EQ(game->timer, 0);
    EXPECT_EQ(game->TimeScale, game->TimeScale1) << "slow motion outlasts a new game";
}

TEST_F(GameTest, AGameThatIsStartedAgainKnowsNothingOfTheOneBefore) {
    const auto isSpringMoving = [&] {
        game->cap->onAllAttach();
        game->cap->springMove({-0.01f, 0, 0}, Vec3(0));
        return true;
    };
    const auto isGlidingOffTheLever = [&] {
        press(solidBounds(*game->cap->object).centre());
        for (const float z : {-0.9f, 0.0f}) {
            point({-0.6f, 0, z});
            step(30);
        }
        game->Pause();
        step(5);
        return game->cap->object->get<RigidBody>()->isKinematic();
    };
    struct Case {
        const char* told;
        const char* table;  // where the cap lies at first
        std::function<bool()> isSo;
    };
    for (const Case& c :
         {Case{"right before its way in, where any push puts it on", "[80, 0]", isSpringMoving},
          Case{"gliding", "[100, -60]", isGlidingOffTheLever}}) {
        SCOPED_TRACE(c.told);
        std::string block = kBlock;
        block.replace(block.find("[100, -60]"), 10, c.table);
        begin(GameStartMode::attaching, block);
        step(60);
        const Vec3 first = game->cap->object->position();
        ASSERT_TRUE(c.isSo());
        game->Replay();
        step(60);
        EXPECT_EQ(game->cap->AttachedPhase, DetailDetachable::loose);
        EXPECT_LT(glm::distance(game->cap->object->position(), first), 0.02f);
    }
}

TEST_F(GameTest, LoosePartsStayOnTheTableWhenTheWeaponIsTurnedOver) {
    begin(GameStartMode::attaching);
    step(30);
    Object& cap = *game->cap->object;
    const Object& frame = *game->rootDetail->object;
    const auto gap = [&] {
        return Footprint(frame, [&](const Object& o) { return &o == &cap; }).gapTo(Footprint(cap));
    };
    for (int i = 0; i < 4; ++i) {
        if (i == 2) cap.setPosition(frame.position() + Vec3(0, 0.3f, 0));  // it lies on the weapon
        game->FlipRootDetail();
        EXPECT_GE(solidBounds(cap).min.y, 0);
        EXPECT_GE(gap(), 0);
        step(60);
        EXPECT_NEAR(solidBounds(cap).min.y, 0, 0.02f);
        EXPECT_GE(gap(), 0);
    }
    EXPECT_FALSE(game->rootDetail->isFlipped);

    press(solidBounds(cap).centre());
    ASSERT_TRUE(game->cap->touchedDown);
    step();
    EXPECT_GT(solidBounds(cap).min.y, solidBounds(*game->lever->object).max.y)
        << "it is carried over the weapon";
    game->FlipRootDetail();
    EXPECT_FALSE(game->cap->touchedDown) << "a finger lets go";
    release();

    for (const Vec3 lost : {Vec3(9, 0.1f, 0), Vec3(0.5f, -0.6f, -1), Vec3(0, -50, 0)}) {
        cap.setPosition(lost);
        step(60);
        EXPECT_TRUE(text->scene->find("tableArea")
                        ->get<Collider>()
                        ->bounds()
                        .contains(cap.position() + Vec3(0, 0.1f, 0)));
        EXPECT_GE(gap(), 0);
    }
}

TEST_F(GameTest, WhatIsTurnedOverStaysInView) {
    std::string aside = kBlock;
    aside.replace(aside.find("on: weapon"), 10, "on: weapon\n    table: [-150, 30]");
    aside.replace(aside.find("objects:"), 8, R"(
  box:
    on: stand
    tag: shown
    touch: no
    colliders: [{box: [10, 10, 10], at: [0, 5]}]
    shape: {material: steel, box: [-5..5, 0..10, 10]}
objects:
  stand: {at: [-2.2, 0, -0.5]})");
    begin(GameStartMode::attaching, aside);
    const Box before = solidBounds(*game->rootDetail->object);
    const float standing = text->scene->find("stand")->position().x;
    game->FlipRootDetail();
    const Box after = solidBounds(*game->rootDetail->object);
    constexpr float kAsGood = 0.2f;
    EXPECT_NEAR(after.min.x, before.min.x, kAsGood);
    EXPECT_NEAR(after.max.x, before.max.x, kAsGood);
    const float turned = text->scene->find("stand")->position().x;
    EXPECT_NEAR(after.max.x - turned, standing - before.min.x, 0.02f) << "what stands beside it goes along";
    game->FlipRootDetail();
    EXPECT_NEAR(text->scene->find("stand")->position().x, standing, 1e-4f);
}

TEST_F(GameTest, AnAssembledWeaponIsTurnedOverInItsPlaceHoweverFarItsPartsLay) {
    std::string farApart = kBlock;
    farApart.replace(farApart.find("[100, -60]"), 10, "[300, -60]");
    begin(GameStartMode::detaching, farApart);
    const Box before = solidBounds(*game->rootDetail->object);
    game->FlipRootDetail();
    const Box after = solidBounds(*game->rootDetail->object);
    EXPECT_NEAR(after.min.x, before.min.x, 0.02f);
    EXPECT_NEAR(after.max.x, before.max.x, 0.02f);
}

TEST_F(GameTest, TheWeaponLiesOnTheSideThatIsDown) {
    std::string thick = kBlock;
    thick.replace(thick.find("[-90..-40, -5..5, 20]"), 21, "[-90..-40, -5..5, -10..40]");
    begin(GameStartMode::detaching, thick);
    step(2);
    for (int i = 0; i < 3; ++i) {
        const Box box = solidBounds(*game->rootDetail->object);
        EXPECT_NEAR(box.min.y, 0, 0.02f);
        EXPECT_NEAR(box.max.y, 0.5f, 0.02f);
        EXPECT_NEAR(game->rootDetail->top(), 0.5f, 0.03f);
        game->FlipRootDetail();
    }
}

TEST_F(GameTest, WhatTheWeaponLayOnLetsItDownAsItComesOff) {
    std::string thick = kBlock;
    thick.replace(thick.find("[20..50, -15..15, 20]"), 21, "[20..50, -15..15, -50..40]");
    begin(GameStartMode::attaching, thick);
    const Object& frame = *game->rootDetail->object;
    const Object& cap = *game->cap->object;
    const auto expectToLie = [&](const char* when) {
        EXPECT_NEAR(ownBounds(frame).min.y, 0, 0.02f) << when;
        EXPECT_NEAR(solidBounds(cap).min.y, 0, 0.02f) << when;
    };
    step(60);
    for (int side = 0; side < 2; ++side) {
        expectToLie("taken apart");
        EXPECT_NEAR(frame.position().y, 0.1f, 0.02f);
        game->cap->onAllAttach();
        step(60);
        expectToLie("assembled");
        game->cap->onAllDetach();
        step();
        EXPECT_GT(ownBounds(frame).min.y, 0.2f) << "it doesn't fall at once";
        step(60);
        expectToLie("taken apart again");
        game->FlipRootDetail();
        step(60);
    }
}

TEST_F(GameTest, ALongWeaponGetsALargerTable) {
    const auto widthOf = [](const SceneText& loaded, const char* name) {
        EXPECT_TRUE(loaded.report.isClean()) << loaded.report.toText();
        return solidBounds(*loaded.scene->find(name)).size().x;
    };
    const auto roomOf = [](const SceneText& loaded) {
        return loaded.scene->find("tableArea")->get<Collider>()->bounds();
    };
    const SceneText usual(kBlock);
    std::string longer = kBlock;
    longer.replace(longer.find("[-20..20, -20..20, 20]"), 22, "[-90..390, -20..20, 20]");
    const SceneText large(longer);
    for (const float end : {-3.9f, 3.9f})
        EXPECT_TRUE(roomOf(large).contains({end, 0.5f, 0})) << "as it lies, and turned over";
    const float factor = roomOf(large).size().x / roomOf(usual).size().x;
    for (const char* thing : {"rim", "table"})
        EXPECT_NEAR(widthOf(large, thing) / widthOf(usual, thing), factor, 0.01f) << thing;
}
