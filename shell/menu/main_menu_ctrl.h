// The main menu: the chosen weapon and mode, the panels on the left, and news of achievements and results.
#pragma once

#include "catalogue/game_start.h"
#include "catalogue/i18n_components.h"
#include "shell/menu/gui_panel_ani_ctrl.h"
#include "shell/menu/main_menu_animations.h"
#include "shell/menu/panel_prefs.h"
#include "shell/menu/panel_results.h"
#include "shell/menu/panel_weapon_chooser.h"

class MainMenuCtrl : public Component, public MainMenuState {
public:
    FIELD(const Clip*, SoundAchieve);
    FIELD(const Clip*, soundClick);
    FIELD(const Clip*, soundSlide);
    FIELD(Text*, txtVersion);
    // The tabs of the left panels, and the panels.
    FIELD(Toggle*, tglPrefs);
    FIELD(Toggle*, tglResults);
    FIELD(Toggle*, tglInfo);
    FIELD(Toggle*, tglAchieves);
    FIELD(Toggle*, tglAdditional);
    FIELD(GUIPanelAniCtrl*, panelPrefs);
    FIELD(GUIPanelAniCtrl*, panelResults);
    FIELD(GUIPanelAniCtrl*, panelInfo);
    FIELD(GUIPanelAniCtrl*, panelAchieves);
    FIELD(GUIPanelAniCtrl*, panelAditional);
    FIELD(GUIPanelAniCtrl*, panelLanguages);  // covers the settings
    FIELD(PanelWeaponChooser*, panelWeaponCtrl);
    FIELD(Object*, leftPanels);           // they make way for the open chooser,
    FIELD(float, widthForBoth, kAbove0);  // ... unless the canvas is so wide
    FIELD(PanelPrefs*, panelPrefsCtrl);
    FIELD(PanelResults*, panelResultsCtrl);
    FIELD(i18nWeaponInfo*, infoText);
    FIELD(Text*, achieveText);
    FIELD(GUIPanelAniCtrl*, AchievementPanel);
    FIELD(Text*, txtAchievement);            // in it: what was done
    FIELD(GUIPanelAniCtrl*, NotSavedPanel);  // tells of a full disk, or of a folder that can't be written to
    FIELD(Text*, txtNotSaved);
    // The choice between the kinds of game, then the modes against the clock and those of the tutorial.
    FIELD(GUIPanelAniCtrl*, chooseMode);
    FIELD(GUIPanelAniCtrl*, gameMode);
    FIELD(GUIPanelAniCtrl*, tutorMode);
    FIELD(MainMenuAnimations*, animContainer);

    FIELD(Text*, txtWeapon);
    FIELD(PushButton*, btnVideo);  // only for weapons that have one

    // Over the menu while a drawing is made.
    FIELD(Object*, objDrawingComes);
    FIELD(Text*, txtDrawingComes);

    // The next menu opens on its settings: only its language changes.
    static inline bool staysOnSettings = false;

    MainMenuCtrl();

    void startAttaching() { startGame(GameStartMode::attaching); }
    void startDettaching() { startGame(GameStartMode::detaching); }
    void startDetAttaching() { startGame(GameStartMode::detaching_attaching); }
    void startFiring() { startGame(GameStartMode::firing); }
    void startTutorAttaching() { startGame(GameStartMode::tutorial_attach); }
    void startTutorDettaching() { startGame(GameStartMode::tutorial_detach); }
    // Open the weapon's drawing.
    void startMap();
    // Open the weapon's video in the browser.
    void ShowCurrentTutorial();
    // Close the banner until the next start, for a look at one more advert.
    void ShowRewardedAds();
    void changeCurrentWeapon(PrefsController::CurrentWeapon w);
    void OnWeaponChooserShow();
    void OnWeaponChooserHide();
    // Show the panel whose tab is on.
    void changeLeftPanel();
    void PlaySidePanelSound(bool isActive);
    void PlayClickSound(bool isActive);
    // See ScoreSyncCtrl::showLeaderBoards.
    void showLeaderBoards(const std::string& resultType);

    void sceneStart() override;
    void physicsUpdate() override;
    void frameUpdate() override;

private:
    void startGame(GameStartMode mode);
    void showWeapon();
    void refreshAchievements();

    bool isInited = false;
};
