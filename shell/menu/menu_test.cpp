/*
 * These tests drive the main menu through its real scene: all but the last load it, act on it
 * through the global input state or by calling its widgets, step frames by hand, and look at what
 * is active and what it says. The fixture owns the scene and keeps a pointer to the menu's
 * controller, so open() comes before any use of either. Much of the state lies outside the scene,
 * in Prefs, MainMenuState, input() and hooks such as onClipPlayed. What the menu reads at its
 * start has to be set before open(), and globals that TearDown doesn't put back are restored by
 * the test that changed them.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <fstream>

#include "catalogue/score_sync_ctrl.h"
#include "catalogue/user_fixture.h"
#include "engine/audio/sound.h"
#include "engine/base/files.h"
#include "engine/base/settings.h"
#include "engine/platform/input.h"
#include "engine/render/display_options.h"
#include "engine/scene/camera.h"
#include "engine/scene/loader.h"
#include "engine/scene/scenes.h"
#include "engine/services/phone.h"
#include "engine/ui/widgets.h"
#include "shell/menu/advert_view.h"
#include "shell/menu/leaderboard_view.h"
#include "shell/menu/main_menu_ctrl.h"
#include "shell/menu/menu_pictures.h"
#include "shell/menu/panel_languages.h"
#include "shell/menu/weapon_models.h"
#include "start/google_mobile_ads_controller.h"
#include "start/init.h"

namespace {

// The real menu, for a user who has started the program before.
class MenuTest : public UserTest {
protected:
    // Sets the globals anew for each test, since tests leave them changed. With a counter of 2 and
    // firing as the last mode the menu opens on panelInfo, which the tests can take as their
    // start.
    void SetUp() override {
        UserTest::SetUp();
        Init::isInited = true;
        Prefs::runCounter = 2;
        MainMenuState::gameStartMode = GameStartMode::firing;
    }
    // The sound hook may refer to locals of the test body, which are gone by now, so it is cleared
    // before another test can play a clip. The scene asked for is taken and dropped, so that a
    // request left by one test isn't read by the next.
    void TearDown() override {
        scene.reset();
        onClipPlayed = nullptr;
        input() = Input();
        takeSceneAskedFor();
        UserTest::TearDown();
    }

    // Can be called again within a test to see what a new menu makes of the state left behind. The
    // old scene is destroyed before the new one loads, so pointers into it, `menu` included, don't
    // outlive the call. It returns nothing because ASSERT_TRUE needs a void function.
    void open() {
        scene.reset();
        Report report;
        scene = loadScene(sceneFile("mainMenu"), report);
        ASSERT_TRUE(report.isClean()) << report.toText();
        menu = scene->findOne<MainMenuCtrl>();
        // A hook set earlier is dropped here, so a test that counts sounds sets its own after
        // open() and doesn't count those of the first step.
        onClipPlayed = nullptr;
        scene->step();
    }

    // The name has to exist in the scene, since the object is used without asking whether it was
    // found.
    bool isSeen(const char* name) const { return scene->find(name)->isActive(); }
    // The weapon that turns in the light, once it has come; "" while there is none.
    std::string shown() const {
        const Object* carrier = menu->animContainer->object;
        return carrier->childCount() > 0 ? carrier->child(0)->name : "";
    }
    // Loading needs real time and not just frames, hence the sleep. After 5000 rounds of 2 ms, at
    // least 10 seconds, it gives up and the check below fails instead of the test hanging. It
    // returns at the first match, so a later change of weapon goes unnoticed here.
    void waitFor(const std::string& weapon) {
        for (int i = 0; i < 5000 && shown() != weapon; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            scene->step();
        }
        EXPECT_EQ(shown(), weapon);
    }

    std::unique_ptr<Scene> scene;
    // Points into `scene` and is good only until the next open() or reset.
    MainMenuCtrl* menu = nullptr;
};

// The first run leads to the settings. Later the last mode decides: the two game modes lead to the
// results, firing and the tutorial to the information.
TEST_F(MenuTest, OpensWithThePanelThatIsOfUse) {
    const struct {
        int runCounter;
        GameStartMode lastMode;
        const char* panel;
    } cases[] = {
        {1, GameStartMode::firing, "panelPrefs"},
        {2, GameStartMode::firing, "panelInfo"},
        {2, GameStartMode::tutorial_detach, "panelInfo"},
        {2, GameStartMode::detaching, "panelResults"},
        {2, GameStartMode::detaching_attaching, "panelResults"},
    };
    for (const auto& [runCounter, lastMode, panel] : cases) {
        Prefs::runCounter = runCounter;
        MainMenuState::gameStartMode = lastMode;
        open();
        // All five panels are looked at, so that one left open behind the right one is found too.
        for (const char* other :
             {"panelPrefs", "panelInfo", "panelResults", "panelAchieves", "panelAditional"})
            EXPECT_EQ(isSeen(other), std::string(other) == panel) << other << " for " << panel;
        // The first case starts from 1 and has to store 2. The others start from 2 and must not
        // count further.
        EXPECT_EQ(preferences().getInt("runCounter"), 2);
    }
}

TEST_F(MenuTest, ChooserShowsACategoryInOrderAndMovesTheMark) {
    open();
    PanelWeaponChooser& chooser = *menu->panelWeaponCtrl;
    // Reads the buttons afresh at each call, because ShowPanel and the order's checkbox change the
    // list.
    const auto names = [&] {
        std::vector<std::string> all;
        for (const WeaponChooseBtn* button : chooser.currBtns)
            all.push_back(Prefs::nameOf(button->weapon));
        return all;
    };
    const auto marked = [&] {
        std::vector<Prefs::CurrentWeapon> all;
        for (const WeaponChooseBtn* button : chooser.currBtns) {
            if (button->selectionObj->isActive()) all.push_back(button->weapon);
        }
        return all;
    };
    // Keeps the order of the weapon table, so comparing with it checks the sequence of the buttons
    // as well as which ones are there.
    const auto namesIn = [](Prefs::WeaponType category) {
        std::vector<std::string> all;
        for (const auto& [weapon, entry] : Prefs::WeaponsPrefs) {
            if (entry.weaponType == category) all.push_back(entry.gunName);
        }
        return all;
    };

    chooser.ShowPanel(Prefs::revolver);
    EXPECT_EQ(names(), namesIn(Prefs::revolver));
    EXPECT_EQ(names().front(), "m1909") << "the newest design";
    // The list is sorted again at once, without another ShowPanel.
    chooser.tglChronoOrder->setOn(false);
    EXPECT_EQ(names().front(), "nagant") << "the first of them that joined the game";
    EXPECT_EQ(preferences().getInt("sortReleaseOrder"), 1);
    chooser.tglChronoOrder->setOn(true);

    chooser.ShowPanel(Prefs::pistol);
    EXPECT_EQ(names(), namesIn(Prefs::pistol));
    EXPECT_FALSE(isSeen("chooseMode"));
    const Vec2 view = scene->find("weaponView")->get<Rect>()->extent();
    // Four buttons go to a row and three rows fill the view. Index 17 is therefore in column 17 %
    // 4 = 1 and row 17 / 4 = 4, one quarter of the width to the right and four thirds of the
    // height down. Down is negative.
    const Vec3 eighteenth = chooser.currBtns[17]->object->localPosition();
    EXPECT_NEAR(eighteenth.x, view.x / 4, 2);
    EXPECT_NEAR(eighteenth.y, -4 * view.y / 3, 12);
    // Rounds up, so that a last row that isn't full still counts: 18 buttons give 21 / 4 = 5 rows.
    const size_t rows = (chooser.currBtns.size() + 3) / 4;
    EXPECT_NEAR(chooser.contentObj->extent().y, static_cast<float>(rows) * view.y / 3, 12)
        << "three are seen";

    // The first press only moves the mark and leaves the list open for another look. A press on
    // the weapon that is already marked confirms it and closes the list.
    chooser.currBtns[3]->selectWeapon();
    EXPECT_THAT(marked(), testing::ElementsAre(chooser.currBtns[3]->weapon));
    EXPECT_TRUE(isSeen("chooser"));
    chooser.currBtns[3]->selectWeapon();
    EXPECT_FALSE(isSeen("chooser")) << "the current weapon again";
    EXPECT_TRUE(isSeen("chooseMode"));

    // Asking for the category that is already open closes it, so the second call works as a
    // toggle.
    chooser.ShowPanel(Prefs::mg);
    chooser.ShowPanel(Prefs::mg);
    EXPECT_FALSE(isSeen("chooser"));

    // The current weapon isn't among the pistols, so there is nothing to scroll to.
    menu->changeCurrentWeapon(Prefs::rpg7);
    chooser.ShowPanel(Prefs::pistol);
    EXPECT_NEAR(chooser.contentObj->object->localPosition().y, 0, 1) << "a list begins at its top";
    menu->changeCurrentWeapon(chooser.currBtns[17]->weapon);
    // Without this the next ShowPanel of the same category would close the list instead of
    // building it again.
    chooser.HidePanel();
    chooser.ShowPanel(Prefs::pistol);
    // The choice is in row 4 and three rows fit, so the list moves up by two rows to show rows 2
    // to 4.
    EXPECT_NEAR(chooser.contentObj->object->localPosition().y, 2 * view.y / 3, 12) << "its choice is in view";
    for (const bool isNewestFirst : {false, true}) {
        chooser.tglChronoOrder->setOn(isNewestFirst);
        const auto chosen =
            std::ranges::find(chooser.currBtns, Prefs::currentWeapon, &WeaponChooseBtn::weapon);
        // How far the button's top lies below the top of the view. With rows 100 high, row 4 is at
        // -400, and a list moved up by 200 gives 400 - 200 = 200. In a view of 300 that is the
        // last place where the whole button shows, hence the upper limit of two thirds, with 12 to
        // spare.
        const float below =
            -(*chosen)->object->localPosition().y - chooser.contentObj->object->localPosition().y;
        EXPECT_GT(below, -12) << "in either order";
        EXPECT_LT(below, view.y - view.y / 3 + 12) << "in either order";
    }
}

TEST_F(MenuTest, EscapeAndAClickBesideCloseWhatIsOpen) {
    int minimised = 0;
    // Counts how often Escape gets through to the phone. The hook refers to a local and TearDown
    // doesn't clear it, so the test does so at its end.
    phoneBridge()->minimise = [&] { ++minimised; };
    open();
    Widgets widgets([](const Image*) {});
    // The widgets take the pointer before the scene steps, and endFrame comes last, so that a
    // press set for this frame is still there when both read it.
    const auto step = [&] {
        widgets.takePointer(*scene);
        scene->step();
        input().endFrame();
    };
    const auto escape = [&] {
        input().escape.down = true;
        step();
    };
    // A click takes two frames, one for the press and one for the release at the same spot.
    const auto click = [&](Vec2 at) {
        input().mousePosition = at;
        input().left = {.down = true, .held = true};
        step();
        input().left = {.up = true};
        step();
    };
    // A point outside each of the panels listed below.
    const Vec2 besideAll(700, 690);
    const struct {
        const char* panel;
        std::function<void()> open;
    } cases[] = {
        {"chooser", [&] { menu->panelWeaponCtrl->ShowPanel(Prefs::pistol); }},
        {"gameMode", [&] { menu->gameMode->ShowPanel(); }},
        {"tutorMode", [&] { menu->tutorMode->ShowPanel(); }},
        {"panelLanguages", [&] { scene->find("panelLanguages")->get<GUIPanelAniCtrl>()->ShowPanel(); }},
        {"objLeaderboard", [&] { scene->find("objLeaderboard")->setActive(true); }},
        {"AchievementPanel", [&] { menu->AchievementPanel->ShowPanel(); }},
    };
    // Opens each panel twice, to close it once with Escape and once with a click beside it. The
    // count has to stay 0, because an Escape that closes a panel must not minimise the program as
    // well.
    for (const auto& each : cases) {
        each.open();
        escape();
        EXPECT_FALSE(isSeen(each.panel)) << each.panel;
        EXPECT_EQ(minimised, 0) << each.panel;
        each.open();
        for (int i = 0; i < 15; ++i)  // until it has come
            step();
        click(besideAll);
        EXPECT_FALSE(isSeen(each.panel)) << each.panel;
    }
    EXPECT_TRUE(isSeen("chooseMode"));
    menu->panelWeaponCtrl->ShowPanel(Prefs::pistol);
    click({700, 420});
    EXPECT_TRUE(isSeen("chooser")) << "on its own edge";
    // The click on the edge left the chooser open, so the first Escape closes it and only the
    // second one minimises.
    escape();
    escape();
    EXPECT_EQ(minimised, 1) << "nothing else is open";
    phoneBridge()->minimise = {};
}

TEST_F(MenuTest, APressOnTheOpenTabStaysThere) {
    open();
    for (Toggle* tab : {menu->tglResults, menu->tglInfo, menu->tglAchieves, menu->tglPrefs}) {
        // Whatever the first press does, the second meets a tab that is already on, and it must
        // not switch it off.
        tab->letGo(true);
        tab->letGo(true);
        EXPECT_TRUE(tab->isOn());
    }
    menu->panelLanguages->ShowPanel();
    // The settings tab is still on from the loop, so this press changes no tab, yet it has to
    // close the languages. Below, a change to another tab has to do the same.
    menu->tglPrefs->letGo(true);
    EXPECT_TRUE(isSeen("panelPrefs") && !isSeen("panelLanguages")) << "the languages lie over the settings";
    menu->panelLanguages->ShowPanel();
    menu->tglResults->setOn(true);
    EXPECT_TRUE(isSeen("panelResults") && !isSeen("panelLanguages"));
}

TEST_F(MenuTest, AnUprightWindowShowsLargeLettersAndAllOfTheMenu) {
    // Set before open(), so that the menu is laid out for this window from its first frame.
    input().screen = {400, 700};
    // Taken while no menu exists, since the menu enlarges the scale for as long as it lives.
    // Destroying the scene at the end has to bring exactly this value back.
    const float before = pixelsPerUnit();
    open();
    EXPECT_GT(pixelsPerUnit(), 1.3f * before);
    for (const char* widget : {"title", "categories", "modes", "panels"}) {
        const Rect* rect = scene->find(widget)->get<Rect>();
        EXPECT_LE(rect->extent().x, canvasSize().x) << widget;
    }
    EXPECT_GT(scene->find("stage")->get<Rect>()->extent().y, 200) << "the weapon";
    menu->panelWeaponCtrl->ShowPanel(Prefs::pistol);
    EXPECT_LE(scene->find("chooserPanel")->get<Rect>()->extent().x, canvasSize().x);
    scene.reset();
    EXPECT_EQ(pixelsPerUnit(), before) << "games need the room";
}

TEST_F(MenuTest, TheOpenChooserLeavesTheWeaponInSight) {
    for (const Vec2 window : {Vec2(1280, 720), Vec2(900, 900), Vec2(760, 1050), Vec2(400, 700)}) {
        input().screen = window;
        open();
        menu->panelWeaponCtrl->ShowPanel(Prefs::pistol);
        // Gives whatever moves when the chooser opens time to come to rest.
        for (int i = 0; i < 120; ++i)
            scene->step();
        // "rest" is the place where the weapon ends up after sliding in, so the test needn't wait
        // for one to load.
        const Vec3 seen = scene->findOne<Camera>()->toScreen(scene->find("rest")->position());
        const Rect& panel = *scene->find("chooserPanel")->get<Rect>();
        // Screen heights count from the bottom, where the panel lies. Its extent is in canvas
        // units and has to be turned into pixels before the two can be compared.
        EXPECT_GT(seen.y, panel.extent().y * pixelsPerUnit()) << window.x;
        EXPECT_LT(seen.y, window.y) << window.x;
    }
}

TEST_F(MenuTest, LanguageIsChosenAndRemembered) {
    open();
    scene->find("panelLanguages")->setActive(true);
    scene->step();
    // The first child isn't a button for a language, so each language sits one place after its own
    // number.
    auto* german = scene->find("languages")->child(1 + i18nController::german)->get<LanguageChooseBtn>();
    EXPECT_EQ(german->txtName->text, "Deutsch");
    german->choose();
    // Choosing only asks for the menu's scene. The test has to load it itself, and the new texts
    // are looked for in that second menu.
    EXPECT_EQ(takeSceneAskedFor(), "mainMenu");
    open();
    EXPECT_EQ(scene->find("txtFiring")->get<Text>()->text, "Freies Schießen");
    EXPECT_TRUE(isSeen("panelPrefs")) << "one who has taken the wrong language finds the list again";
    EXPECT_THAT(menu->achieveText->text, testing::HasSubstr("Gold in allen drei"));
    // Goes back to English first, so that the German found below can only come from what was
    // stored.
    i18nController::English();
    startOn("home");
    i18nController::AutoChooseLang();
    EXPECT_EQ(i18nController::current_lang, i18nController::german);
}

TEST_F(MenuTest, LinksAreThereOnlyWithAPageToLeadTo) {
    open();
    EXPECT_FALSE(isSeen("tglAdditional"));
    const auto hasToVisit = testing::HasSubstr("Visit the community page");
    EXPECT_THAT(menu->achieveText->text, testing::Not(hasToVisit));
    ::setenv("ARMOURER_HOME", folder.c_str(), 1);
    // The stream is a temporary and closes at the end of the statement, so the file is complete
    // before it is read.
    std::ofstream(folder / "settings.yaml") << "communityPage: https://a.example/\n";
    readSettings();
    // The menu decides at its start which links it offers, so it has to be opened again after the
    // settings have changed.
    open();
    menu->tglAdditional->setOn(true);
    EXPECT_TRUE(isSeen("btnCommunity"));
    EXPECT_FALSE(isSeen("btnRate"));
    EXPECT_THAT(menu->achieveText->text, hasToVisit);
    EXPECT_EQ(scene->find("btnCommunity")->get<PushButton>()->actions.front().argument, "https://a.example/");
    ::unsetenv("ARMOURER_HOME");
    // The settings outlive the test, so they are read again without this folder.
    readSettings();
}

TEST_F(MenuTest, StartsTheChosenWeaponInTheChosenMode) {
    open();
    menu->changeCurrentWeapon(Prefs::pm);
    menu->startDettaching();
    EXPECT_EQ(takeSceneAskedFor(), "pm_game");
    EXPECT_EQ(MainMenuState::gameStartMode, GameStartMode::detaching);
}

// Loading runs on while the choice changes, so a weapon that arrives late must not replace the one
// chosen last.
TEST_F(MenuTest, TheLastChoiceIsShownHoweverQuick) {
    open();
    menu->changeCurrentWeapon(Prefs::pm);
    scene->step();  // it begins to load
    menu->changeCurrentWeapon(Prefs::rpg7);
    waitFor("rpg7");
    // Three changes without a frame between them, ending on the one that came first.
    menu->changeCurrentWeapon(Prefs::pm);
    menu->changeCurrentWeapon(Prefs::ak);
    menu->changeCurrentWeapon(Prefs::pm);
    waitFor("pm");
    // Time for a weapon given up earlier to turn up after all. waitFor stopped at the first match
    // and wouldn't have seen it.
    for (int i = 0; i < 100; ++i)
        scene->step();
    EXPECT_EQ(shown(), "pm");
    EXPECT_GT(menu->animContainer->object->child(0)->childCount(), 5);
    EXPECT_TRUE(same(scene->find("carrier")->position(), scene->find("rest")->position()))
        << "it has slid in";
}

TEST_F(MenuTest, WeaponSpinsOnWhenItIsPushed) {
    open();
    for (int i = 0; i < 60; ++i)
        scene->step();
    MainMenuAnimations& weapon = *menu->animContainer;
    const Camera* eye = scene->findOne<Camera>();
    // Presses at `start`, makes one frame for each step and lets go in a frame of its own without
    // moving. endFrame isn't called here, so `down` is taken back by hand to last a single frame.
    const auto drag = [&](Vec2 start, std::vector<Vec2> steps) {
        input().left = {.down = true, .held = true};
        input().mousePosition = start;
        scene->step();
        input().left.down = false;
        for (const Vec2 step : steps) {
            input().mousePosition += step;
            scene->step();
        }
        input().left = {.up = true};
        scene->step();
        input().left = {};
    };
    const Vec2 middle = Vec2(eye->toScreen(weapon.object->position()));
    const float before = weapon.deltaQuaternionH.z;
    // The press lands too far from the weapon to take hold of it, so its spin stays as it was.
    drag(middle + Vec2(0, 340), {{50, 0}});
    EXPECT_EQ(weapon.deltaQuaternionH.z, before) << "beside it";
    // Only the direction with the larger movement counts, so the 3 pixels upwards are lost. The
    // width of 1280 stands for 360, so 20 pixels would make 5.6, but the spin is held to 1. Moving
    // right gives a negative value.
    drag(middle, {{20, 3}});
    EXPECT_EQ(weapon.deltaQuaternionH.z, -1);
    EXPECT_EQ(weapon.deltaQuaternionV.x, 0);
    // Here the vertical part is larger: -2 * 360 / 1280 = -0.5625, which is below the limit and
    // kept as it is.
    drag(middle, {{1, -2}});
    EXPECT_EQ(weapon.deltaQuaternionH.z, 0);
    EXPECT_NEAR(weapon.deltaQuaternionV.x, -2 * 360 / 1280.0f, 1e-4f);
    // The last movement before the release sets the spin, so a final frame without any stops the
    // weapon.
    drag(middle, {{20, 3}, {0, 0}});
    EXPECT_EQ(weapon.deltaQuaternionH.z, 0) << "held still before it was let go";
}

TEST_F(MenuTest, SettingsAreShownAppliedAndStored) {
    // Set before open(), because the menu has to show these values and also apply them to the
    // display and the materials when it starts.
    Prefs::oneFingerCameraMove = false;
    Prefs::Glossiness = false;
    Prefs::AntialiasingLevel = 2;
    int sounds = 0;
    input().feelsTilt = true;
    open();
    onClipPlayed = [&](const Clip& clip, float, float) { sounds += clip.name == "uiVolume"; };
    PanelPrefs& panel = *menu->panelPrefsCtrl;
    EXPECT_TRUE(panel.tglTwoFingersCameraMove->isOn());
    EXPECT_FALSE(panel.tglGloss->isOn());
    // The level is a power of two: level 2 gives 4 samples, and level 3 further down gives 8.
    EXPECT_EQ(displayOptions().samples, 4);
    EXPECT_EQ(findMaterial("woodMaterial")->shader, "table");
    EXPECT_EQ(findMaterial("skyBoxMaterial")->textures["_Tex"], "sky_BLACK");

    panel.tglGloss->setOn(true);
    EXPECT_EQ(findMaterial("woodMaterial")->shader, "table-glossy");
    // The shader changes but the material keeps its name, by which the rest of the program finds
    // it.
    EXPECT_EQ(findMaterial("woodMaterial")->name, "woodMaterial");
    EXPECT_EQ(findMaterial("skyBoxMaterial")->textures["_Tex"], "sky_ENV1");
    panel.tglTableTexture2->setOn(true);
    EXPECT_EQ(findMaterial("woodMaterial")->textures["_MainTex"], "wood2");
    panel.tglXRayHQ->setOn(false);
    EXPECT_EQ(findMaterial("xrayGreenMaterial")->shader, "xray-plain");
    panel.sldAntialiasing->setValue(3);
    panel.tglVSync->setOn(true);
    EXPECT_EQ(displayOptions().samples, 8);
    EXPECT_EQ(displayOptions().syncInterval, 1);
    panel.sldAudioVoulume->setValue(0.5f);
    // Two different values in a row, so that each change is heard once and the last one stays.
    panel.sldAudioVoulume->setValue(0.25f);
    EXPECT_EQ(listenerVolume(), 0.25f);
    EXPECT_EQ(sounds, 2);
    panel.tglUseAccel->setOn(true);
    EXPECT_FALSE(Prefs::oneFingerCameraMove) << "of no matter while the device is tilted";
    EXPECT_FALSE(isSeen("grpHandheld"));
    // Forcing touch input brings the choice between one and two fingers back, although tilting is
    // still on.
    panel.tglWinForceTouchInput->setOn(true);
    EXPECT_TRUE(panel.grpHandheld->object->activeSelf());

    startOn("home");  // again
    EXPECT_TRUE(Prefs::Glossiness && Prefs::VSync && Prefs::useAccelCamera && !Prefs::xRayHiQuality);
    EXPECT_EQ(Prefs::tableTextureID, 2);
    EXPECT_EQ(Prefs::AntialiasingLevel, 3);
    EXPECT_EQ(Prefs::audioVolume, 0.25f);
}

TEST_F(MenuTest, ButtonsAndCheckboxesClick) {
    open();
    int clicks = 0;
    onClipPlayed = [&](const Clip& clip, float, float) { clicks += clip.name == "uiClick"; };
    for (const char* name :
         {"btnTimed", "btnTutorDettaching", "btnFiring", "btnAttaching", "btnCloseAchievement"}) {
        clicks = 0;
        // Runs the actions directly instead of clicking, so it doesn't matter whether the button
        // can be seen at the moment.
        for (const Action& action : scene->find(name)->get<PushButton>()->actions)
            action.run();
        EXPECT_EQ(clicks, 1) << name;
    }
    clicks = 0;
    Toggle& box = *menu->panelPrefsCtrl->tglGloss;
    // Turning the box over twice works from either state and leaves the setting as it was. Each
    // turn has to click.
    box.setOn(!box.isOn());
    box.setOn(!box.isOn());
    EXPECT_EQ(clicks, 2);
}

TEST_F(MenuTest, ResultsShowTimesMedalsAndWhatGoldNeeds) {
    Prefs::currentWeapon = Prefs::pm;
    Prefs::WeaponPrefs& pm = Prefs::GetCurrWeaponPrefs();
    // 6.5 s is under the 7 s that gold needs, and 60 s is too slow for any medal. The third mode
    // isn't played at all. The menu has to tell these three cases apart.
    pm.trySetResult(6.5f, Prefs::assembling);
    pm.trySetResult(60, Prefs::disassembling);
    open();
    const PanelResults& panel = *menu->panelResultsCtrl;
    EXPECT_EQ(panel.txtAssemblingResult->text, "6.5");
    EXPECT_EQ(panel.txtAssemblingPoints->text, std::to_string(pm.ptResult.assembling));
    EXPECT_EQ(panel.txtAssemblingForGoldTime->text, "< 7 s");
    EXPECT_EQ(panel.txtAssemblingForGoldPoints->text, "> 1000 pts");
    EXPECT_EQ(panel.txtDissAssResult->text, "__.__");
    EXPECT_EQ(panel.txtDissAssPoints->text, "0");
    // "medal-none" means a result without a medal, "medal-no-result" a mode without any result.
    // The buttons for the modes have to show the same medals as the panel.
    const std::pair<const PictureView*, const char*> medals[] = {{panel.imgAssemblingResult, "medal-gold"},
                                                                 {panel.imgAResGameBtn, "medal-gold"},
                                                                 {panel.imgAResBtn, "medal-gold"},
                                                                 {panel.imgDisasseblingResult, "medal-none"},
                                                                 {panel.imgDissAssResult, "medal-no-result"},
                                                                 {panel.imgDAResBtn, "medal-none"}};
    for (const auto& [view, medal] : medals)
        EXPECT_EQ(view->picture->name, medal) << view->object->name;
    EXPECT_EQ(panel.txtOverallPoints->text, std::to_string(Prefs::OverallPts));

    // The two sides of a limit: the 65th weapon still has its leaderboard buttons, the 66th shows
    // a note instead.
    for (const int order : {65, 66}) {
        const auto weapon = std::ranges::find_if(
            Prefs::WeaponsPrefs, [&](const auto& entry) { return entry.second.gameReleaseOrder == order; });
        menu->changeCurrentWeapon(weapon->first);
        EXPECT_EQ(panel.btnLeaderboardsDA->activeSelf(), order == 65);
        EXPECT_EQ(panel.txtGPGlimits->activeSelf(), order == 66);
    }
}

TEST_F(MenuTest, NewsFromOthersAreShown) {
    MainMenuState::wasJamed = true;
    open();
    // The flag is global and TearDown leaves it alone, so it is taken back as soon as the menu has
    // seen it.
    MainMenuState::wasJamed = false;
    scene->step();
    EXPECT_TRUE(isSeen("AchievementPanel"));
    EXPECT_EQ(menu->txtAchievement->text, i18nController::achieveJamedM4A1);
    EXPECT_TRUE(AchievementsCtrl::getAchieve(AchievementsCtrl::JamedM4A1).isUnlocked);
    EXPECT_THAT(menu->achieveText->text,
                testing::HasSubstr("<color=orange> <b>" + i18nController::achieveJamedM4A1));
    for (int i = 0; i < 400; ++i)
        scene->step();
    EXPECT_FALSE(isSeen("AchievementPanel")) << "it goes by itself";

    // Another device has gold in everything.
    for (const Prefs::ResultType mode : Prefs::kResultTypes)
        Prefs::GetCurrWeaponPrefs(Prefs::tt).trySetResult(1, mode);
    // The test plays the part of the synchronisation. The menu has to take over the status in the
    // next frame and clear both values, so that the news is handled once. The achievement is
    // looked for one frame later.
    ScoreSyncCtrl::syncComplete = true;
    ScoreSyncCtrl::syncStatus = "done";
    scene->step();
    EXPECT_EQ(menu->panelResultsCtrl->txtSyncStatus->text, "done");
    EXPECT_FALSE(ScoreSyncCtrl::syncComplete || ScoreSyncCtrl::syncStatus);
    scene->step();
    EXPECT_TRUE(isSeen("AchievementPanel")) << "the gold brought an achievement";
}

TEST_F(MenuTest, BannerIsThereWheneverTheMenuStarts) {
    // The second round follows a started game, which hides the banner. The new menu has to bring
    // it back.
    for (const char* before : {"the start", "a game against the clock"}) {
        open();
        settle();
        scene->step();
        EXPECT_TRUE(isSeen("objBanner")) << "after " << before;
        menu->startDettaching();
        scene->step();
        EXPECT_FALSE(isSeen("objBanner"));
    }
}

TEST_F(MenuTest, AnAdvertThatIsOpenedIsAnAchievementAtOnce) {
    open();
    settle();
    scene->step();
    menu->object->get<AdvertView>()->OpenBanner();
    settle();
    scene->step();
    // Checked while the page is still open, since the achievement must not wait until it is
    // closed.
    EXPECT_TRUE(AchievementsCtrl::getAchieve(AchievementsCtrl::isAds).isUnlocked);
    EXPECT_TRUE(isSeen("AchievementPanel"));
    menu->object->get<AdvertView>()->ClosePage();
    scene->step();
    EXPECT_FALSE(isSeen("objBanner") || isSeen("objPage")) << "one press closes it";
    // Global and not reset by TearDown, so later tests would start with an advert already opened.
    GoogleMobileAdsController::wasOpened = false;
}

TEST_F(MenuTest, BannerIsClosedForALookAtAnotherAdvert) {
    open();
    settle();
    scene->step();
    ASSERT_TRUE(isSeen("btnCloseBanner"));
    for (const Action& action : scene->find("btnCloseBanner")->get<PushButton>()->actions)
        action.run();
    scene->step();
    ASSERT_TRUE(isSeen("objPage"));
    // After the page is closed, the next menu has to do without the banner as well, which is why
    // open() is called again.
    menu->object->get<AdvertView>()->ClosePage();
    settle();
    open();
    scene->step();
    EXPECT_FALSE(isSeen("objBanner") || isSeen("objPage"));
    GoogleMobileAdsController::isNoAdsReward = false;
}

TEST_F(MenuTest, ResultsThatCantBeSavedAreToldOfOnce) {
    // The parent folder doesn't exist, so nothing can be saved there.
    openPreferences(folder / "missing" / "home");
    preferences().setInt("runCounter", 2);
    open();
    EXPECT_TRUE(isSeen("NotSavedPanel"));
    EXPECT_THAT(menu->txtNotSaved->text, testing::EndsWith(userFolder().string())) << "its folder is missing";
    // A second menu in the same run must not repeat the message.
    open();
    EXPECT_FALSE(isSeen("NotSavedPanel"));
}

TEST_F(MenuTest, LeaderboardShowsTheBestResult) {
    Prefs::currentWeapon = Prefs::pm;
    // The only result, so the overall points below are those of this one: 1076, above the 1000
    // that gold asks for. Disassembly stays without a result.
    Prefs::GetCurrWeaponPrefs().trySetResult(6.5f, Prefs::assembling);
    open();
    const struct {
        const char *kind, *title, *score;
    } cases[] = {{"d", "Makarov PM\nDisassembly", "No results yet"},
                 {"a", "Makarov PM\nAssembly", "6.5 s"},
                 {"o", "Overall leaderboard", "1076 pts"}};
    for (const auto& [kind, title, score] : cases) {
        menu->showLeaderBoards(kind);
        // The board is filled after the call returns, so its texts can be read only once this is
        // done.
        settle();
        ASSERT_TRUE(isSeen("objLeaderboard"));
        EXPECT_EQ(scene->find("txtLeaderboard")->get<Text>()->text, title);
        EXPECT_EQ(scene->find("txtScore")->get<Text>()->text, score);
    }
    scene->findOne<LeaderboardView>()->CloseLeaderboard();
    EXPECT_FALSE(isSeen("objLeaderboard"));
    settle();
    scene->step();
    EXPECT_EQ(menu->panelResultsCtrl->txtSyncStatus->text, i18nController::syncStatusComplete);
}

TEST_F(MenuTest, DrawingsAreKeptUntilAnythingChangesThatTheyAreMadeOf) {
    ::setenv("ARMOURER_HOME", folder.c_str(), 1);
    int drawn = 0;
    // Stands in for the renderer and counts its calls. A single pixel is enough to be saved as a
    // file.
    drawAside = [&](const Frame&, int, int) {
        ++drawn;
        return Image(1, 1);
    };
    // The weapon models are a component and need an object in a scene to live on. The menu itself
    // isn't needed.
    Scene carrier;
    auto& models = *carrier.create("models")->add<WeaponModels>();
    prepareDrawing(Prefs::apb, models);
    prepareDrawing(Prefs::apb, models);
    EXPECT_EQ(drawn, 1);

    // Its own scene is not the last thing that has changed.
    const auto picture = userFolder() / "drawings" / i18nController::weaponTextLanguage() /
                         i18nController::GetWeaponPrefs(Prefs::apb, 2);
    // A picture counts as up to date only if its time equals that of the newest file among the
    // program, its data and the weapons. The time of its own scene alone isn't enough, so it has
    // to be drawn again.
    std::filesystem::last_write_time(picture,
                                     std::filesystem::last_write_time(WeaponModels::sceneOf(Prefs::apb)));
    prepareDrawing(Prefs::apb, models);
    EXPECT_EQ(drawn, 2);

    const auto time = std::filesystem::last_write_time(picture);
    std::filesystem::resize_file(picture, 0);
    // Emptying the file changed its time. With the old time put back, only the size shows that the
    // picture is lost.
    std::filesystem::last_write_time(picture, time);
    prepareDrawing(Prefs::apb, models);
    EXPECT_EQ(drawn, 3) << "emptied by a power cut";
    // The hook refers to a local, and without it other tests go back to having no pictures.
    drawAside = {};
    ::unsetenv("ARMOURER_HOME");
}

}  // namespace
