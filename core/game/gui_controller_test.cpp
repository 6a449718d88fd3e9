/*
 * Runs the display from its prefab beside a game that stands still, and checks what the user then
 * sees, hears and has stored. A test writes mode, state and times straight into the game, calls
 * the display or works its toggles, buttons and focus, and reads the widgets back. Preferences,
 * input and the clip hook are shared by the whole program, so a test sets the ones it needs before
 * the scene's first step, and the fixture resets the input and the hook afterwards.
 */
#include "core/game/gui_controller.h"

#include "catalogue/user_fixture.h"
#include "core/game/game_controller.h"
#include "engine/base/files.h"
#include "engine/platform/input.h"
#include "engine/scene/loader.h"
#include "engine/scene/scenes.h"
#include "engine/ui/widgets.h"
#include "start/init.h"

namespace {

// Only what the display reads.
class StillGame : public GameController {
public:
    // With these three empty, a step of the scene leaves the state, the timer and the penalty as
    // the test has written them.
    void sceneStart() override {}
    void frameUpdate() override {}
    void physicsUpdate() override {}
};

class DisplayTest : public UserTest {
protected:
    void SetUp() override {
        UserTest::SetUp();
        Init::isInited = true;
        // Every clip counts as a click, whatever it is. The hook holds this fixture, so it must
        // not outlive the test.
        onClipPlayed = [this](const Clip&, float, float) { ++clicks; };
    }
    void TearDown() override {
        onClipPlayed = nullptr;
        // A test may have set a handheld device, a tilt sensor or a pressed button; the next one
        // has to begin without them.
        input() = Input();
        UserTest::TearDown();
    }

    // Takes no step yet, so that a test can act on the scene before it has begun. The prefab has
    // no game of its own here, so one is added before the first step.
    void load() {
        Report report;
        scene = loadScene(programFile("data/prefabs/display.yaml"), report);
        ASSERT_TRUE(report.isClean()) << report.toText();
        game = scene->create("GameController")->add<StillGame>();
        display = scene->findOne<GUIController>();
    }
    void open() {
        load();
        scene->step();
    }

    // Those of the widgets that tell the states apart which the user sees now.
    std::string seen() const {
        // The names come in the order of this list, each with a space behind it, so an expected
        // string has to keep both: "objPause btnResume " and not the reverse.
        std::string names;
        for (const char* name :
             {"textTimer", "txtTutorHelp", "btnTransparent", "btnTimeScale", "objPause", "btnResume",
              "ResultPanel", "txtGameOver", "txtTutorSuccess", "tglPenaltyIsGameOver"}) {
            // Both must hold: a widget can be off because an object above it is, or because only
            // its own rectangle is disabled. Each name has to exist in the prefab, as the result
            // is used unchecked.
            const Object* widget = scene->find(name);
            if (widget->isActive() && widget->get<Rect>()->enabled) names += std::string(name) + ' ';
        }
        return names;
    }

    std::unique_ptr<Scene> scene;
    StillGame* game = nullptr;
    GUIController* display = nullptr;
    int clicks = 0;
};

TEST_F(DisplayTest, EachStateShowsWhatBelongsToIt) {
    open();
    // A mode, how its game stops, and what is seen before and after that. Firing has no clock but
    // two buttons, and a tutorial shows its text instead and ends without the penalty toggle.
    const struct {
        GameController::GameMode mode;
        GameController::GameState end;
        const char* during;
        const char* after;
    } cases[] = {
        {GameController::detaching, GameController::paused, "textTimer ", "objPause btnResume "},
        {GameController::detaching, GameController::game_over, "textTimer ",
         "txtGameOver tglPenaltyIsGameOver "},
        {GameController::attaching, GameController::win, "textTimer ", "ResultPanel tglPenaltyIsGameOver "},
        {GameController::firing, GameController::paused, "btnTransparent btnTimeScale ",
         "objPause btnResume "},
        {GameController::tutorial_attach, GameController::game_over, "txtTutorHelp ", "txtGameOver "},
        {GameController::tutorial_detach, GameController::win, "txtTutorHelp ", "txtTutorSuccess "},
    };
    // All rows use one scene, so each also proves that the panels of the row before it have gone.
    // The state goes back to playing first, as the last row left it paused or ended.
    for (const auto& [mode, end, during, after] : cases) {
        game->gameMode = mode;
        game->gameState = GameController::playing;
        display->onStartGame();
        display->ShowInGameMenu();
        EXPECT_EQ(seen(), during) << mode;
        game->gameState = end;
        if (end == GameController::paused) {
            display->ShowPauseMenu();
        } else {
            display->ShowEndGameMenu();
        }
        EXPECT_EQ(seen(), after) << mode << " " << end;
    }
}

TEST_F(DisplayTest, AClickThatStillMeantTheWeaponLeavesTheResultInSight) {
    open();
    game->gameMode = GameController::detaching;
    game->gameState = GameController::win;
    display->onStartGame();
    display->ShowEndGameMenu();
    Widgets widgets([](const Image*) {});
    // From the middle of the screen in pixels, which is why half the screen is added to it below.
    const Vec2 button = Vec2(scene->find("btnMainMenu")->localPosition()) * pixelsPerUnit();
    // One click takes two frames, the press and then the release, and it counts as leading away
    // when a scene has been asked for.
    const auto leadsAway = [&] {
        for (const Button press : {Button{.down = true, .held = true}, Button{.up = true}}) {
            input().mousePosition = input().screen / 2.0f + button;
            input().left = press;
            widgets.takePointer(*scene);
            scene->step();
            input().endFrame();
        }
        return !takeSceneAskedFor().empty();
    };
    // A click and its pause make 14 steps, so the fourth press comes 42 steps after the end and is
    // still refused. The last click comes 12 + 30 = 42 steps after the fourth and gets through:
    // the wait counts from the latest press, not just from the end.
    for (int click = 0; click < 4; ++click) {
        EXPECT_FALSE(leadsAway()) << "the hand is still at it";
        for (int i = 0; i < 12; ++i)
            scene->step();
    }
    for (int i = 0; i < 30; ++i)
        scene->step();
    EXPECT_TRUE(leadsAway());
}

TEST_F(DisplayTest, ClockIsSteadyAndStandsWhileTheUserIsElsewhere) {
    open();
    // The game's own start is empty here, so the link back to the display is set by hand.
    game->guiCtrl = display;
    // Trailing zeros stay, so that the number keeps its width while it runs.
    display->UpdateTimer(7.85f);
    EXPECT_EQ(display->textTimer->text, "7.850");
    // Losing the focus pauses only a game that is being played. Getting it back changes nothing,
    // neither while playing nor by resuming.
    game->gameState = GameController::waiting_start;
    scene->tellFocus(false);
    EXPECT_EQ(game->gameState, GameController::waiting_start) << "it has not begun to run";
    game->gameState = GameController::playing;
    scene->tellFocus(true);
    EXPECT_EQ(game->gameState, GameController::playing);
    scene->tellFocus(false);
    EXPECT_EQ(game->gameState, GameController::paused);
    EXPECT_EQ(seen(), "objPause btnResume ");
}

TEST_F(DisplayTest, AWindowMayBeLeftBeforeTheGameHasBegun) {
    // Not open(): the focus goes before the scene has taken its first step, and the display must
    // cope with that.
    load();
    scene->tellFocus(false);
    EXPECT_EQ(game->gameState, GameController::waiting_start);
}

TEST_F(DisplayTest, WinAgainstTheClockIsRatedKeptAndReported) {
    open();
    // A reference, so the results read further down are those that ShowEndGameMenu() has stored.
    Prefs::WeaponPrefs& ak = Prefs::GetCurrWeaponPrefs();
    gamesService()->signIn({});
    settle();
    Prefs::GPGLoggedIn = true;
    const struct {
        GameController::GameMode mode;
        Prefs::ResultType type;
        const std::string& leaderboard;
    } cases[] = {
        {GameController::attaching, Prefs::assembling, ak.GooglePlayIDs.assemblingID},
        {GameController::detaching, Prefs::disassembling, ak.GooglePlayIDs.disassemblingID},
        {GameController::detaching_attaching2, Prefs::disassembling_assembling, ak.GooglePlayIDs.dis_assID},
    };
    for (const auto& [mode, type, leaderboard] : cases) {
        game->gameMode = mode;
        game->gameState = GameController::win;
        // 12.3456 is shown as 12.346, and with the penalty of 1 s the result is 13.346 s. The
        // leaderboard gets the same in whole milliseconds, 13346.
        game->timer = 12.3456f;
        game->penalty = 1;
        display->ShowEndGameMenu();
        EXPECT_EQ(display->textTimerBig->text, "12.346 s");
        EXPECT_EQ(display->textPenaltyBig->text, "1 s");
        EXPECT_EQ(display->textResultBig->text, "13.346 s");
        EXPECT_EQ(display->textPointsBig->text, std::to_string(ak.ptResult[type]) + " pts");
        EXPECT_EQ(display->txtForGoldPts->text, "> 1000 pts");
        EXPECT_TRUE(display->txtNewRecord->enabled);
        EXPECT_EQ(ak.result[type], 13.346f);

        // Stays 0 if the service has no score for this leaderboard, so a result sent to the wrong
        // one fails too.
        int64_t reported = 0;
        gamesService()->presenter = [&](const std::string&, const std::vector<Score>& scores,
                                        const auto& closed) {
            if (!scores.empty()) reported = scores.front().value;
            closed();
        };
        settle();
        gamesService()->showLeaderboard(leaderboard, [] {});
        settle();
        EXPECT_EQ(reported, 13346) << mode;

        // The same time again equals the stored best, and only a shorter one is a record.
        display->ShowEndGameMenu();
        EXPECT_FALSE(display->txtNewRecord->enabled) << "as good as the best, but no better";
    }
    // The mode is still that of the last row. 5.817 + 3 has to be rounded again after the sum, or
    // the text and the stored value could differ in the last digits.
    game->timer = 5.817f;
    game->penalty = 3;
    display->ShowEndGameMenu();
    EXPECT_EQ(display->textResultBig->text, "8.817 s") << "the sum of floats has more digits";
    // The limits of the last mode.
    EXPECT_EQ(display->txtForGoldTime->text,
              "< " + std::to_string(std::lround(ak.normative.dis_assToGoldTime)) + " s");
}

TEST_F(DisplayTest, MedalFollowsTheResult) {
    open();
    game->gameMode = GameController::attaching;
    game->gameState = GameController::win;
    // The best time comes first, and the worse ones after it still get their own medals: the
    // picture rates the game just ended, not the stored record.
    const std::pair<float, const char*> cases[] = {
        {14, "medal-gold"}, {17, "medal-silver"}, {21, "medal-bronze"}, {23, "medal-none"}};
    for (const auto& [time, medal] : cases) {
        game->timer = time;
        display->ShowEndGameMenu();
        EXPECT_EQ(display->imgMedal->picture->name, medal) << time;
    }
}

TEST_F(DisplayTest, ButtonsClick) {
    open();
    int buttons = 0;
    for (const auto& object : scene->objects()) {
        const auto* button = object->get<PushButton>();
        if (!button) continue;
        // Only the first action of a button is run, and it has to play exactly one clip.
        button->actions.front().run();
        EXPECT_EQ(clicks, ++buttons) << object->name;
    }
    // Without this the test would also pass in a scene that has no buttons.
    EXPECT_GT(buttons, 0);
}

TEST_F(DisplayTest, TheTiltIsOfferedOnlyWhereItIsFeltAndStaysChosen) {
    Prefs::useAccelCamera = true;
    // Stored, so that the last check can tell whether the choice survives. The device is handheld
    // but feels no tilt, so one of the finger toggles is on instead, and choosing between those
    // must not overwrite the stored wish.
    Prefs::saveCurrent();
    input().handheld = true;
    open();
    EXPECT_FALSE(display->tglUseAccel->object->isActive());
    EXPECT_TRUE(display->tglOneFingerCameraMove->isOn());
    display->tglTwoFingersCameraMove->setOn(true);
    EXPECT_FALSE(Prefs::oneFingerCameraMove);
    EXPECT_EQ(preferences().getInt("useAccelCamera"), 1);
}

TEST_F(DisplayTest, OnlyTheUsersOwnChoicesAreStoredAndHeard) {
    // Set in memory only. Showing these on the toggles at the start changes the toggles, which
    // must neither store anything nor click.
    Prefs::penaltyIsGameOver = true;
    Prefs::useAccelCamera = true;
    Prefs::oneFingerCameraMove = false;
    input().handheld = input().feelsTilt = true;
    open();
    EXPECT_TRUE(display->tglPenaltyIsGameOver->isOn());
    EXPECT_TRUE(display->tglUseAccel->isOn());
    EXPECT_TRUE(display->grpHandheld->object->activeSelf());
    EXPECT_EQ(preferences().getInt("penaltyIsGameOver"), 0) << "set before, but not stored";
    EXPECT_EQ(clicks, 0);

    // One change by the user stores the other choices as well, so useAccelCamera is now 1 in the
    // store although its toggle wasn't touched.
    display->tglPenaltyIsGameOver->setOn(false);
    EXPECT_FALSE(Prefs::penaltyIsGameOver);
    EXPECT_FALSE(Prefs::oneFingerCameraMove) << "of no matter while the device is tilted";
    EXPECT_EQ(preferences().getInt("useAccelCamera"), 1);
    EXPECT_EQ(clicks, 0) << "only switching on clicks";

    // The toggles of the group exclude each other, so this one also ends the use of the tilt.
    display->tglOneFingerCameraMove->setOn(true);
    EXPECT_FALSE(Prefs::useAccelCamera);
    EXPECT_EQ(preferences().getInt("oneFingerCameraMove"), 1);
    EXPECT_EQ(clicks, 1);
}

}  // namespace
