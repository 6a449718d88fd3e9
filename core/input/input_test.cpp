// Fingers and the mouse take hold of parts, and move the camera beside them.
#include "core/input/camera_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/fire_control/fire_selector.h"
#include "core/mechanisms/takedown/push_rod.h"
#include "engine/scene/sight.h"
#include "engine/ui/widgets.h"
#include "testing/small_game.h"

class InputTest : public GameTest {
protected:
    // That finger is on the middle of the part in the next step.
    void touch(int finger, const Object& part, Touch::Phase phase) {
        input().touches.push_back({.fingerId = finger,
                                   .position = Vec2(eye->toScreen(solidBounds(part).centre())),
                                   .phase = phase});
    }
};

TEST_F(InputTest, XRayedTheFrameLetsAFingerThroughToWhatComesOutOfIt) {
    begin(GameStartMode::firing, withLooks(R"(
  plug:
    class: RailPart
    at: [0, 10]
    points: {seat: [0, 0], out: {at: [0, 60], zone: 20}}
    AttachedBounds: seat > out
    soundIn: pinIn
    soundOut: pinOut
    shape: {material: steel, box: [-5..5, 5..15, 5]}
  works:
    class: TestLever
    at: [0, -10]
    toAngle: [0, 60, 0]
    shape: {material: steel, box: [-5..5, -15..-5, 5]}
)",
                                           "    frame: solid clear faint\n"));
    const auto taken = [&](const char* part) {
        step();
        const Vec3 place = solidBounds(*text->scene->find(part)->get<DetailController>()->object).centre();
        return game->mtCtrl->takenAt(Vec2(eye->toScreen(place))).part->object->name;
    };
    EXPECT_EQ(taken("plug"), "frame");
    game->ToggleTransparent();
    EXPECT_EQ(taken("plug"), "plug");
    EXPECT_EQ(taken("works"), "frame");
}

TEST_F(InputTest, TwoFingersHoldTwoPartsAndPausingFreesThem) {
    begin(GameStartMode::detaching);
    input().handheld = true;
    const auto touch = [&](int finger, const Object* part, Vec3 offset, Touch::Phase phase) {
        Touch made;
        made.fingerId = finger;
        made.position = Vec2(eye->toScreen(part->position() + offset));
        made.phase = phase;
        input().touches.push_back(made);
    };
    Object* cap = game->cap->object;
    Object* lever = game->lever->object;
    touch(7, cap, {0.05f, 0, 0}, Touch::began);
    step();
    touch(8, cap, {0.1f, 0, 0}, Touch::began);
    step();
    EXPECT_EQ(game->mtCtrl->touchedDetail_2, nullptr) << "a part is held by one finger";
    input().touches.pop_back();
    touch(9, lever, {-0.3f, 0, 0}, Touch::began);
    step();
    EXPECT_EQ(game->mtCtrl->touchedDetail_1, game->cap);
    EXPECT_EQ(game->mtCtrl->touchedDetail_2, game->lever);
    EXPECT_EQ(game->lever->touchFingerIndex, 2);
    game->Pause();
    step();
    EXPECT_FALSE(game->cap->touchedDown || game->lever->touchedDown);

    const Vec3 view = game->cameraCtrl->object->position();
    input().touches.pop_back();
    for (int i = 0; i < 10; ++i) {
        input().touches[0].phase = Touch::moved;
        input().touches[0].position.x += 20;
        step();
    }
    EXPECT_EQ(game->cameraCtrl->object->position(), view) << "a finger that held a part moves the picture";
}

// Two would pull it to two places, and neither could let it go.
TEST_F(InputTest, WhatOneFingerIsGivenTheOtherOneLoses) {
    begin(GameStartMode::detaching);
    input().handheld = true;
    TestCap& cap = *game->cap;
    TestLever& lever = *game->lever;
    touch(7, *cap.object, Touch::began);
    touch(9, *lever.object, Touch::began);
    step();
    ASSERT_TRUE(cap.touchedDown && lever.touchedDown);
    for (Touch& each : input().touches)
        each.phase = Touch::moved;
    cap.onTouchUp();  // it has clicked into place
    lever.ToggleTouchToOther(&cap);
    step();
    EXPECT_EQ(game->mtCtrl->touchedDetail_1, nullptr);
    EXPECT_EQ(game->mtCtrl->touchedDetail_2, &cap);
    for (Touch& each : input().touches)
        each.phase = Touch::ended;
    step();
    input().touches.clear();
    step(30);
    EXPECT_FALSE(cap.touchedDown || lever.touchedDown || game->mtCtrl->touchedDetail_2);
}

// Else a slide would close in the hand that draws it as a lesson asks.
TEST_F(InputTest, WhatOneFingerOnlyTriedTheOtherOneMayBeAskedFor) {
    begin(GameStartMode::tutorial_detach, std::string(kBlock) + kTutorial);
    input().handheld = true;
    TestCap& cap = *game->cap;
    touch(7, *game->lever->object, Touch::began);
    touch(9, *cap.object, Touch::began);
    step();
    EXPECT_TRUE(game->mtCtrl->isUnasked(cap)) << "the lever comes first";
    for (Touch& each : input().touches)
        each.phase = Touch::ended;
    step();
    input().touches.clear();
    game->lever->onAllDetach();
    game->moveDetachingProgress(1);
    step(30);
    touch(7, *cap.object, Touch::began);
    step();
    ASSERT_EQ(game->mtCtrl->touchedDetail_1, &cap);
    EXPECT_FALSE(game->mtCtrl->isUnasked(cap));
}

TEST_F(InputTest, TheCameraPansInItsBoxAndZoomsInItsRange) {
    begin(GameStartMode::firing);
    CameraController& camera = *game->cameraCtrl;
    const Vec3 start = camera.object->position();
    for (int i = 0; i < 200; ++i) {
        camera.MoveSpeed({-200, 0, 0});
        step();
    }
    const float farthest = camera.object->position().x;
    EXPECT_NEAR(farthest, 2, 0.1f) << "the picture follows the finger: the camera goes the other way";
    input().wheel = 100;
    step();
    step(60);
    EXPECT_NEAR(camera.getZoomPercent(), 1, 1e-3f);
    camera.StartZoom({600, 0});
    camera.Zoom(Vec2(100, 0));
    EXPECT_EQ(camera.getZoomPercent(), 0);
    camera.ResetPosition();
    EXPECT_EQ(camera.object->position(), start);
    EXPECT_EQ(camera.getZoomPercent(), 0);
}

TEST_F(InputTest, TheViewStaysWhereTheUserHasPutIt) {
    begin(GameStartMode::detaching);
    const Object& rig = *game->cameraCtrl->object;
    const Object& camera = *game->cameraCtrl->Camera;
    const Vec3 begun = rig.position();
    const float depth = camera.localPosition().z;
    input().wheel = -2;
    press({-1, 0, -1});
    input().mousePosition += Vec2(-60, 30);
    step();
    release();
    step(60);
    const Vec3 panned = rig.position();
    ASSERT_GT(glm::distance(panned, begun), 0.1f);
    const float zoomed = camera.localPosition().z - depth;
    EXPECT_NEAR(zoomed, -0.5f, 0.01f);

    game->lever->onAllDetach();  // open
    press(solidBounds(*game->cap->object).centre());
    input().mousePosition.x += 300;
    step(30);
    release();
    step(90);
    EXPECT_LT(glm::distance(rig.position(), panned), 0.01f) << "after a part was taken off";
    const Vec2 window = input().screen;
    const auto edgesInPicture = [&] {
        const Box frame = solidBounds(*game->frame->object);
        return Vec2(eye->toViewport(frame.min).x, eye->toViewport(frame.max).x);
    };
    const Vec2 edges = edgesInPicture();
    input().screen = {500, 800};
    step(2);
    EXPECT_LT(glm::distance(edgesInPicture(), edges), 0.04f) << "a narrower window cuts nothing off";
    input().screen = window;
    step(2);
    EXPECT_LT(glm::distance(rig.position(), panned), 0.01f) << "after the window was another one";
    EXPECT_NEAR(camera.localPosition().z - depth, zoomed, 0.01f);

    const auto frameInPicture = [&] { return Vec2(eye->toViewport(game->frame->object->position())); };
    const Vec2 before = frameInPicture();
    game->FlipRootDetail();
    step(60);
    EXPECT_NEAR(frameInPicture().x, 1 - before.x, 0.01f) << "turned over the same side of it is seen";
    game->FlipRootDetail();
    step(60);
    EXPECT_LT(glm::distance(rig.position(), panned), 0.01f) << "turned over and back";

    game->Replay();
    step(60);
    EXPECT_LT(glm::distance(rig.position(), begun), 0.01f);
    EXPECT_NEAR(camera.localPosition().z - depth, zoomed, 0.01f) << "only the zoom stays";
}

TEST_F(InputTest, ANewGameBeginsWithAllInThePictureHoweverNearTheLastOneWasSeen) {
    std::string longer = kBlock;
    longer.replace(longer.find("-90..-40"), 8, "-250..-40");
    begin(GameStartMode::firing, longer);
    const Object& camera = *game->cameraCtrl->Camera;
    const float depth = camera.localPosition().z;
    input().wheel = 4;
    step(60);
    ASSERT_GT(camera.localPosition().z, depth + 0.5f);
    game->Replay();
    step(60);
    EXPECT_NEAR(camera.localPosition().z, depth, 0.01f);
}

TEST_F(InputTest, TheFirstViewHasRoomForAllStepsAndStays) {
    std::string farOff = std::string(kBlock) + kTutorial;
    farOff.replace(farOff.find("off: {at: [60, 0]"), 17, "off: {at: [250, 0]");
    for (const GameStartMode mode : {GameStartMode::tutorial_detach, GameStartMode::detaching}) {
        begin(mode, farOff);
        const CameraController& camera = *game->cameraCtrl;
        const Vec3 place = camera.Camera->position();
        TestCap& cap = *game->cap;
        const Box there = solidBounds(*cap.object);
        const Vec3 off = cap.way().spot(*cap.way().at(0), 1).position - cap.object->position();
        EXPECT_TRUE(camera.isInPicture({there.min + off, there.max + off}));
        game->lever->onAllDetach();
        game->moveDetachingProgress(1);
        step(120);
        press(there.centre());
        cap.object->setPosition({5, 0.2f, 0});
        release();
        step(120);
        EXPECT_EQ(camera.Camera->position(), place) << "not even for what lies outside it";
    }
}

TEST_F(InputTest, TheMouseMovesTheCameraWhereThereIsNoPart) {
    begin(GameStartMode::detaching);
    const auto movedByDragFrom = [&](Vec3 place) {
        const Vec3 start = game->cameraCtrl->object->position();
        press(place);
        for (int i = 0; i < 10; ++i) {
            input().mousePosition.x -= 10;
            step();
        }
        release();
        return game->cameraCtrl->object->position().x - start.x;
    };
    EXPECT_EQ(movedByDragFrom(game->cap->object->position() + Vec3(0.05f, 0.1f, 0)), 0);
    EXPECT_GT(movedByDragFrom({-1, 0, -1}), 0.1f);
    EXPECT_EQ(game->mtCtrl->touchedDetail_1, nullptr);
}

// A second finger would stay on the stop.
TEST_F(InputTest, WhatTheMouseHasPressedStaysSoForThePartThatItFrees) {
    begin(GameStartMode::firing, withLooks(R"(
  stop:
    class: PushRod
    at: [0, 60]
    moveBoundsObj: {at: [0, 60], on: frame, to: [0, 50]}
    pushSpeed: 1
    shape: {material: steel, box: [-10..10, 50..70, 5]}
)",
                                           "    frame: solid\n"));
    auto& stop = *text->scene->find("stop")->get<PushRod>();
    TestCap& cap = *game->cap;
    const auto click = [&](const DetailController& part) {
        press(solidBounds(*part.object).centre());
        step(5);
        release();
        step(20);
    };
    click(stop);
    EXPECT_FALSE(stop.touchedDown) << "nothing needs it";
    cap.isFree = is(&stop, PushRod::pressed);
    click(stop);
    EXPECT_TRUE(stop.touchedDown);
    click(*game->lever);
    EXPECT_FALSE(stop.touchedDown) << "the hand has gone on to something else";
    click(stop);
    step(25 * 60);
    EXPECT_FALSE(stop.touchedDown) << "nothing has come of it for so long";

    click(stop);
    const Vec3 start = solidBounds(*cap.object).centre();
    press(start);
    step(25 * 60);  // the hand on that part takes its time
    for (int i = 1; i <= 40; ++i) {
        point(start + Vec3(0.02f * static_cast<float>(i), 0, 0));
        step();
    }
    release();
    step(20);
    EXPECT_TRUE(cap.isOff());
    EXPECT_FALSE(stop.touchedDown);
}

// It would begin the game, or move what lies there.
TEST_F(InputTest, WhatAButtonCoversNoHandTakesNorAnythingAfterTheEnd) {
    const struct {
        const char* where;
        bool isOnButton;
        GameController::GameState state;
        bool takes;
    } cases[] = {{"beside all buttons", false, GameController::waiting_start, true},
                 {"on a button", true, GameController::waiting_start, false},
                 {"after the end", false, GameController::win, false}};
    for (const bool isFinger : {false, true}) {
        for (const auto& one : cases) {
            begin(GameStartMode::attaching);
            TestCap& cap = *game->cap;
            Widgets widgets([](const Image*) {});
            const Vec2 button(Widgets::coveringOf(*text->scene).front().centre());
            if (one.isOnButton) {
                const Ray below = eye->rayThrough(button);
                const float height = cap.object->position().y;
                cap.object->setPosition(below.at((height - below.origin.y) / below.direction.y));
            }
            game->gameState = one.state;
            const Vec2 place =
                one.isOnButton ? button : Vec2(eye->toScreen(solidBounds(*cap.object).centre()));
            input().handheld = isFinger;
            if (isFinger) {
                input().touches = {{.fingerId = 1, .position = place}};
            } else {
                input().mousePosition = place;
                input().left = {.down = true, .held = true};
            }
            if (one.state == GameController::waiting_start) widgets.takePointer(*text->scene);
            step();
            EXPECT_EQ(cap.touchedDown, one.takes) << one.where << (isFinger ? ", by finger" : ", by mouse");
            EXPECT_EQ(game->gameState == GameController::playing, one.takes) << one.where;
        }
    }
}

TEST_F(InputTest, WithTouchControlOnTheMouseIsOneFinger) {
    PrefsController::winDesktopForceTouchInput = true;
    PrefsController::useAccelCamera = true;  // on another device: this one feels no tilt
    for (const bool pans : {true, false}) {
        PrefsController::oneFingerCameraMove = pans;
        begin(GameStartMode::detaching);
        press(game->cap->object->position() + Vec3(0.05f, 0.1f, 0));
        EXPECT_TRUE(game->cap->touchedDown);
        release();
        const Vec3 start = game->cameraCtrl->object->position();
        press({-1, 0, -1});
        input().mousePosition.x -= 100;
        step(5);
        EXPECT_EQ(glm::distance(game->cameraCtrl->object->position(), start) > 0.1f, pans);
    }
    PrefsController::winDesktopForceTouchInput = PrefsController::useAccelCamera = false;
    PrefsController::oneFingerCameraMove = true;
}

TEST_F(InputTest, AWindowOfAnyShapeShowsTheWholeTable) {
    begin(GameStartMode::attaching);
    for (const Vec2 window :
         {Vec2(1280, 720), Vec2(960, 720), Vec2(700, 700), Vec2(480, 1000), Vec2(2000, 700)}) {
        SCOPED_TRACE(std::to_string(window.x) + " x " + std::to_string(window.y));
        input().screen = window;
        step();
        Vec2 low(1), high(0);
        for (const DetailController* part : game->details) {
            const Box box = solidBounds(*part->object);
            for (const float x : {box.min.x, box.max.x}) {
                for (const float z : {box.min.z, box.max.z}) {
                    const Vec2 seen(eye->toViewport({x, 0, z}));
                    low = glm::min(low, seen);
                    high = glm::max(high, seen);
                }
            }
        }
        const float narrowest = std::min(low.x, 1 - high.x);
        EXPECT_TRUE(narrowest > 0.01f && low.y > 0.02f && high.y < 0.87f) << "no room for the buttons";
        if (window.x < window.y) {
            EXPECT_LT(narrowest, 0.05f) << "it is smaller than it need be";
        }
    }
}

TEST_F(InputTest, TheWheelBringsSmallPartsCloser) {
    // The cap, 30 mm long, is then as small as a pin of 4 mm on a long rifle.
    for (const std::string scale : {"100", "2000"}) {
        std::string block = kBlock;
        block.replace(block.find("scale: 100") + 7, 3, scale);
        begin(GameStartMode::detaching, block);
        input().wheel = 100;
        step();
        step(120);
        const Object* camera = game->cameraCtrl->Camera;
        if (scale == "100") {
            EXPECT_NEAR(camera->localPosition().z, -1.5f, 0.01f) << "near enough for what is large";
            continue;
        }
        const Box cap = solidBounds(*game->cap->object);
        const float length = std::abs(eye->toScreen(cap.min).x - eye->toScreen(cap.max).x);
        EXPECT_GT(length, 18) << "too small for a finger";
        EXPECT_GT(camera->position().y, 0.5f) << "parts are carried below the camera";
    }
}

TEST_F(InputTest, AFingerTakesWhatIsDrawnOnAPartAndWhatLiesJustBesideIt) {
    // A knob on the cap, which has no behaviour of its own.
    std::string block = kBlock;
    block.insert(block.find("objects:"),
                 "  knob: {on: cap, at: [60, 0], shape: {material: steel, box: [55..70, -5..5, 10]}}\n");
    begin(GameStartMode::firing, block);
    input().wheel = -100;  // from afar a fingertip covers that much
    step();
    step(60);
    const Object& cap = *game->cap->object;
    const Box box = solidBounds(cap);
    struct Case {
        const char* what;
        Vec3 place;
        const DetailController* taken;
    };
    for (const Case& c :
         {Case{"the knob", text->scene->find("knob")->position() + Vec3(0.03f, 0, 0), game->cap},
          Case{"3 mm beside the cap", {box.centre().x, box.max.y, box.min.z - 0.03f}, game->cap},
          Case{"3 mm beside it, over the frame", {box.min.x - 0.03f, box.max.y, 0}, game->cap},
          Case{"the frame", {box.min.x - 0.2f, box.max.y, 0}, game->frame},
          Case{"far beside it", {box.centre().x, 0, box.min.z - 0.4f}, nullptr}}) {
        press(c.place);
        EXPECT_EQ(game->mtCtrl->touchedDetail_1, c.taken) << c.what;
        release();
    }
}

TEST_F(InputTest, AHandThatJustMissesAPartTakesItAndClearlyBesideItMovesThePicture) {
    for (const GameStartMode mode : {GameStartMode::firing, GameStartMode::tutorial_detach}) {
        begin(mode, std::string(kBlock) + kTutorial);
        input().wheel = -4;  // from as far as a weapon is seen
        step(60);
        Vec2 edge(eye->toScreen(solidBounds(*game->cap->object).centre()));
        while (game->mtCtrl->takenAt(edge, 0).part == game->cap)
            ++edge.x;
        const auto isTakenFrom = [&](float fingertips) {
            input().mousePosition = edge + Vec2(fingertips * Grasp::kFingertip * input().screen.y, 0);
            input().left = {true, true, false};
            step();
            const bool isTaken = game->cap->touchedDown;
            release();
            return isTaken;
        };
        EXPECT_EQ(isTakenFrom(0.8f), mode == GameStartMode::firing) << "a wrong step costs";
        EXPECT_FALSE(isTakenFrom(1.3f));
    }
}

// The block with more parts, and with a tutorial that begins with these moves.
std::string blockWith(const std::string& firstMoves, const std::string& parts) {
    std::string block = kBlock + std::string(R"(  tutorial:
    class: TutorialAnimationController
    ghostMaterial: ghostMaterial
    clips: ["open: )") + firstMoves +
                        R"(", "off: cap to detached", "on: cap to detached", "shut: lever to open"]
)";
    return block.insert(block.find("objects:"), parts);
}

TEST_F(InputTest, AFingerHitsTinyPartsUnlessAStepWantsWhatIsAroundThem) {
    const std::string block = blockWith("plate to open", R"(
  plate:
    class: TestLever
    at: [0, 0]
    toAngle: [0, 60, 0]
    shape: {material: steel, box: [-40..40, -40..40, 20]}
  pin:
    class: RailPart
    at: [0, 0]
    points: {seat: [0, 0], out: {at: [0, 60], zone: 20}}
    AttachedBounds: seat > out
    soundIn: pinIn
    soundOut: pinOut
    shape: {material: steel, box: [-1..1, -1..1, 24]}
)");
    for (const bool isTutorial : {false, true}) {
        begin(isTutorial ? GameStartMode::tutorial_detach : GameStartMode::firing, block);
        step();
        const Vec2 pin(eye->toScreen(solidBounds(*text->scene->find("pin")).centre()));
        const float fingertip = Grasp::kFingertip * input().screen.y;
        const auto taken = [&](float away) {
            return game->mtCtrl->takenAt(pin + Vec2(0, away * fingertip)).part->object->name;
        };
        EXPECT_EQ(taken(0.4f), isTutorial ? "plate" : "pin");
        EXPECT_EQ(taken(1.5f), "plate");
    }
}

TEST_F(InputTest, AHurriedHandTakesWhatATutorialWantsAlsoFromBesideIt) {
    // How far beside it a finger still takes the part, in fingertips.
    const auto reach = [&](const DetailController& part, float side) {
        const float fingertip = Grasp::kFingertip * input().screen.y;
        const Box seen = eye->toScreen(solidBounds(*part.object));
        const Vec2 edge(side > 0 ? seen.max.x : seen.min.x, seen.centre().y);
        float away = 10;
        while (away > -5 && game->mtCtrl->takenAt(edge + Vec2(side * away * fingertip, 0)).part != &part)
            away -= 0.05f;
        return away;
    };
    const std::string block = std::string(kBlock) + kTutorial;
    begin(GameStartMode::detaching, block);
    const float lever = reach(*game->lever, -1);
    const float cap = reach(*game->cap, 1);
    begin(GameStartMode::tutorial_detach, block);
    EXPECT_NEAR(reach(*game->lever, -1), lever + 0.5f, 0.15f);
    EXPECT_NEAR(reach(*game->cap, 1), cap, 0.2f) << "it isn't its turn";
}

TEST_F(InputTest, ASmallThingThatLiesBesideWhatATutorialWantsIsTakenWhereItIsHit) {
    const char* const kPart = R"(
    class: RailPart
    points: {seat: [0, 0], out: {at: [0, 60], zone: 20}}
    AttachedBounds: seat > out
    soundIn: pinIn
    soundOut: pinOut
    shape: {material: steel, box: )";
    const std::string slider = "[-5..5, -5..5, 12]}\n", small = "[-1..1, -1..1, 2]}\n";
    begin(GameStartMode::tutorial_detach,
          blockWith("slider to detached",
                    std::string("  slider:") + kPart + slider + "  pebble:" + kPart + small));
    const Object& wanted = *text->scene->find("slider");
    Object& pebble = *text->scene->find("pebble");
    pebble.get<DetailController>()->onAllDetach();
    step();
    const float fingertip = Grasp::kFingertip * input().screen.y;
    const auto boxOf = [&](const Object& part) { return eye->toScreen(solidBounds(part)); };
    const auto taken = [&](float apart) {  // from edge to edge, in fingertips
        constexpr float kOver = 0.2f;
        pebble.setPosition(wanted.position() + kUp * kOver);
        const float pixels = boxOf(wanted).max.x - boxOf(pebble).min.x + apart * fingertip;
        const float unit = eye->toScreen(pebble.position() + kRight).x - eye->toScreen(pebble.position()).x;
        pebble.setPosition(pebble.position() + kRight * (pixels / unit));
        Vec2 edge(boxOf(pebble).min.x, boxOf(pebble).centre().y);
        while (!text->scene->sight().meets(eye->rayThrough(edge), pebble))
            ++edge.x;
        return game->mtCtrl->takenAt(edge).part->object->name;
    };
    EXPECT_EQ(taken(0.7f), "pebble");
    EXPECT_EQ(taken(0.35f), "pebble");
}

TEST_F(InputTest, FingersAndMouseTakeTurns) {
    begin(GameStartMode::detaching);
    const Vec3 cap = game->cap->object->position() + Vec3(0.05f, 0.1f, 0);
    const auto touch = [&](int finger, Vec2 place, Touch::Phase phase) {
        input().touches.push_back({.fingerId = finger, .position = place, .phase = phase});
    };
    const auto* held = &game->mtCtrl->touchedDetail_1;

    touch(0, Vec2(eye->toScreen(cap)), Touch::began);
    input().touches[0].isTaken = true;
    step();
    EXPECT_EQ(*held, nullptr) << "the finger is on a button";
    EXPECT_EQ(game->gameState, GameController::waiting_start);
    input().touches.clear();

    press(cap);
    EXPECT_EQ(*held, game->cap);
    touch(0, Vec2(10, 10), Touch::began);
    step();
    EXPECT_EQ(*held, nullptr) << "the mouse has lost it";
    touch(1, Vec2(eye->toScreen(cap)), Touch::began);
    step();
    EXPECT_EQ(*held, game->cap) << "a finger takes it, on a desktop too";
    input().touches.clear();
    step();
    EXPECT_EQ(*held, nullptr);

    touch(0, Vec2(100, 10), Touch::began);
    touch(1, Vec2(500, 10), Touch::began);
    step();
    input().touches[1].position.x = 700;
    input().touches[0].phase = input().touches[1].phase = Touch::moved;
    step();
    const float zoom = game->cameraCtrl->getZoomPercent();
    EXPECT_GT(zoom, 0.5f);
    input().touches.clear();
    step(60);
    EXPECT_NEAR(game->cameraCtrl->getZoomPercent(), zoom, 0.01f) << "the wheel goes on from there";
}

TEST_F(InputTest, AShortClickPressesAPartAllTheWay) {
    begin(GameStartMode::detaching);
    TestLever& lever = *game->lever;
    lever.way().also(TestLever::shut).whileHeld(Spring::turnTo(lever.toAngle, 270));
    press(solidBounds(*lever.object).centre());
    release();
    step(60);
    EXPECT_EQ(lever.state, TestLever::open);
    EXPECT_FALSE(lever.touchedDown);
}

TEST_F(InputTest, AQuickHandTakesAPartAllTheWay) {
    begin(GameStartMode::detaching);
    const TestCap& cap = *game->cap;
    game->lever->onAllDetach();  // open
    press(solidBounds(*cap.object).centre());
    input().mousePosition.x += 300;
    step();
    release();
    EXPECT_TRUE(cap.touchedDown) << "it still follows";
    step(30);
    EXPECT_FALSE(cap.touchedDown);
    EXPECT_EQ(cap.AttachedPhase, DetailDetachable::loose);
}

TEST_F(InputTest, APullGoesToWhatCanFollowIt) {
    // A lever that sits on the cap, and turns across the cap's way.
    std::string block = kBlock;
    block.insert(
        block.find("objects:"),
        "  latch: {class: TestLever, on: cap, at: [60, 0], fromAngle: [0, 10, 0], toAngle: [0, 60, 0], "
        "shape: {material: steel, box: [60..80, -5..5, 30]}}\n");
    struct Case {
        Vec2 pull;  // pixels a frame
        bool isCapTaken;
    };
    for (const Case& c : {Case{{4, 0}, true}, Case{{0, -4}, false}}) {
        begin(GameStartMode::detaching, block);
        game->lever->onAllDetach();  // open
        Object* latch = text->scene->find("latch");
        press(solidBounds(*latch).centre());
        ASSERT_TRUE(latch->get<DetailController>()->touchedDown);
        for (int i = 0; i < 15; ++i) {
            input().mousePosition += c.pull;
            step();
        }
        EXPECT_EQ(game->cap->touchedDown, c.isCapTaken);
        EXPECT_EQ(game->cap->AttachedPhase != 0, c.isCapTaken);
    }
}

TEST_F(InputTest, APullThatStirsASwitchStillTakesWhatIsUnderIt) {
    std::string block = kBlock;
    block.insert(
        block.find("objects:"),
        "  latch: {class: SlidingSwitch, on: cap, at: [60, 0], soundToggle: click, moveBoundsObj: {at: "
        "[60, 0], on: cap, to: [60, 30]}, shape: {material: steel, box: [60..80, -5..5, 30]}}\n");
    for (const float aside : {-0.6f, 0.6f}) {  // of which one is the way of the switch
        begin(GameStartMode::detaching, block);
        Object* latch = text->scene->find("latch");
        press(solidBounds(*latch).centre());
        ASSERT_TRUE(latch->get<DetailController>()->touchedDown);
        for (int i = 0; i < 15; ++i) {
            input().mousePosition += Vec2(4, aside);
            step();
        }
        EXPECT_TRUE(game->cap->touchedDown) << aside;
    }
}

// What hangs together on the table is drawn apart by its parts, and carried by its body.
TEST_F(InputTest, WhatComesOutOfALooseThingDoesNotCarryItAlong) {
    const std::string block = blockWith("cap to 0", R"(
  core:
    class: RailPart
    on: cap
    at: [30, 0]
    points: {seat: [0, 0], out: {at: [0, -30], zone: 20}}
    AttachedBounds: seat > out
    soundIn: pinIn
    soundOut: pinOut
    shape: {material: steel, box: [25..45, -10..10, 30]}
)");
    struct Case {
        GameStartMode mode;
        Vec2 pull;  // pixels a frame
        bool isDrawnOut, isCarried;
    };
    using enum GameStartMode;
    const Vec2 out(0, -12), home(-3, 3);
    for (const Case& c : {Case{firing, out, true, false}, Case{firing, home, false, false},
                          Case{detaching, home, false, false}, Case{attaching, home, false, true}}) {
        SCOPED_TRACE(testing::Message() << static_cast<int>(c.mode) << " " << c.pull.x << "," << c.pull.y);
        begin(c.mode, block);
        game->lever->onAllDetach();  // open
        game->cap->onAllDetach();    // on the table
        auto& core = *text->scene->find("core")->get<DetailController>();
        core.way().take(core.way().first());
        step(60);
        step(2);
        const Vec3 before = game->cap->object->position();
        press(solidBounds(*core.object).centre());
        ASSERT_TRUE(core.touchedDown);
        for (int i = 0; i < 20; ++i) {
            input().mousePosition += c.pull;
            step();
        }
        step(20);
        EXPECT_EQ(core.isOff(), c.isDrawnOut);
        EXPECT_EQ(game->cap->touchedDown, c.isCarried);
        EXPECT_EQ(glm::distance(game->cap->object->position(), before) > 0.1f, c.isCarried);
        release();
    }
}

const std::string kSelectorOnCap = R"(
  selector:
    class: FireSelector
    on: cap
    at: [60, 0]
    fromAngle: [0, 130, 0]
    toAngle: [0, 210, 0]
    safeAngle: [0, 130, 0]
    singleAngle: [0, 170, 0]
    autoAngle: [0, 210, 0]
    atStart: single
    atStartStripped: single
    soundToggle: click
    shape: {material: steel, box: [60..75, -3..3, 30]}
)";

// As when one finger steadies a lever while the other takes off what it sits on.
TEST_F(InputTest, AHandThatLosesALeverHasNotClickedIt) {
    for (const bool isLost : {false, true}) {
        begin(GameStartMode::detaching, blockWith("selector to automatic", kSelectorOnCap));
        auto& selector = *text->scene->find("selector")->get<DetailController>();
        bool isBarred = false;
        game->bar(&selector, {[&isBarred] { return isBarred; }, "it is out of reach"});
        press(solidBounds(*selector.object).centre());
        isBarred = isLost;
        step(2);
        EXPECT_EQ(selector.touchedDown, !isLost);
        release();
        step(30);
        EXPECT_EQ(selector.standing() == FireMode::single, isLost);
    }
}

// Who pulls at the grooves of a slide may have a small selector under the finger.
TEST_F(InputTest, AStraightPullAtASelectorTakesTheSlideUnderIt) {
    const std::string block = blockWith("selector to automatic", kSelectorOnCap);
    struct Case {
        Vec2 pull;  // pixels a frame
        bool isCapTaken;
        bool isBarred = false;  // while a hand is on the selector
    };
    for (const Case& c : {Case{{4, 0}, true}, Case{{4, 0}, true, true}, Case{{0, -4}, false}}) {
        begin(GameStartMode::detaching, block);
        game->lever->onAllDetach();  // open
        Object* part = text->scene->find("selector");
        if (c.isBarred) game->bar(game->cap, held(part->get<DetailController>()));
        const int before = part->get<DetailController>()->standing();
        press(solidBounds(*part).centre());
        ASSERT_TRUE(part->get<DetailController>()->touchedDown);
        for (int i = 0; i < 15; ++i) {
            input().mousePosition += c.pull;
            step();
        }
        release();
        step(30);
        EXPECT_EQ(game->cap->AttachedPhase != 0, c.isCapTaken);
        EXPECT_EQ(part->get<DetailController>()->standing() == before, c.isCapTaken);
    }
}

// The ghosts show it through what lies over it.
TEST_F(InputTest, WhatAStepWantsIsTakenThroughThePartInWhichItLies) {
    const std::string block = blockWith("plug to detached", R"(
  plug:
    class: RailPart
    at: [0, 0]
    points: {seat: [0, 0], out: {at: [0, 60], zone: 20}}
    AttachedBounds: seat > out
    soundIn: pinIn
    soundOut: pinOut
    shape: {material: steel, box: [-5..5, -5..5, 4]}
)");
    for (const bool isTutorial : {false, true}) {
        begin(isTutorial ? GameStartMode::tutorial_detach : GameStartMode::firing, block);
        step();
        const Vec2 there(eye->toScreen(solidBounds(*text->scene->find("plug")).centre()));
        EXPECT_EQ(game->mtCtrl->takenAt(there).part->object->name, isTutorial ? "plug" : "frame");
    }
}

// Both shine through what lies over them, and the ghost comes over another part as it shows the way.
TEST_F(InputTest, APressOnAGhostOrOnWhatItLeadsTakesThat) {
    const std::string slider = R"(
  slider:
    class: RailPart
    at: [0, 0]
    points: {seat: [0, 0], out: {at: [0, 60], zone: 20}}
    AttachedBounds: seat > out
    soundIn: pinIn
    soundOut: pinOut
    shape: {material: steel, box: [-15..15, -10..10, 12]}
  other: {class: TestLever, at: [0, 50], toAngle: [0, 60, 0], shape: {material: steel, box: )";
    const std::string over = "[-10..10, -8..8, 20]}}\n", before = "[-5..5, 45..55, 20]}}\n";
    struct Case {
        GameStartMode mode;
        std::string other;
        bool isTakenAtFirst, isTakenLater;
    };
    for (const Case& c : {Case{GameStartMode::tutorial_detach, over, true, true},
                          Case{GameStartMode::tutorial_detach, before, false, true}}) {
        begin(c.mode, blockWith("slider to detached", slider + c.other));
        step();
        step();
        const Vec2 there(eye->toScreen(solidBounds(*text->scene->find("other")).centre()));
        const auto isTaken = [&] { return game->mtCtrl->takenAt(there).part->object->name == "slider"; };
        EXPECT_EQ(isTaken(), c.isTakenAtFirst) << c.other;
        for (int i = 0; i < 120 && (i == 0 || !isTaken()); ++i)
            step();
        EXPECT_EQ(isTaken(), c.isTakenLater) << c.other;
        if (!isTaken()) continue;
        const Object& part = *text->scene->find("slider");
        const float start = part.position().z;
        press(solidBounds(*text->scene->find("other")).centre());
        for (int i = 0; i < 10; ++i) {
            input().mousePosition.y += 2;
            step();
        }
        EXPECT_GT(part.position().z, start + 0.02f) << "it follows the hand";
        release();
    }
}
