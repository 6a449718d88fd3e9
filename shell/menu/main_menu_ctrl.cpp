/*
 * Runs the main menu: it keeps the chosen weapon, the left panels and the choice of mode in step,
 * and opens the scene for a game or a drawing. Widgets reach its methods by the names offered in
 * the constructor. sceneStart brings the panels up and picks the first tab; later a change of
 * weapon goes through changeCurrentWeapon, which saves it and redraws what depends on it. News
 * from adverts, achievements, storage and score sync arrives as flags that physicsUpdate looks up
 * and clears.
 */
#include "shell/menu/main_menu_ctrl.h"

#include <algorithm>

#include "catalogue/achievements_ctrl.h"
#include "catalogue/i18n_controller.h"
#include "catalogue/score_sync_ctrl.h"
#include "engine/base/files.h"
#include "engine/platform/input.h"
#include "engine/platform/window.h"
#include "engine/scene/scene.h"
#include "engine/scene/scenes.h"
#include "engine/services/phone.h"
#include "engine/store/store.h"
#include "engine/ui/scroll_view.h"
#include "shell/menu/menu_pictures.h"
#include "shell/menu/weapon_models.h"
#include "start/ads_controller.h"
#include "start/init.h"

COMPONENT(MainMenuCtrl);

namespace {

constexpr int kManyLaunches = 100;  // an achievement

// Decides both whether the banner is hidden during a game and whether the menu opens on the
// results afterwards.
bool isAgainstTheClock(GameStartMode mode) {
    return mode == GameStartMode::attaching || mode == GameStartMode::detaching ||
           mode == GameStartMode::detaching_attaching;
}

}  // namespace

MainMenuCtrl::MainMenuCtrl() {
    offer("startAttaching", &MainMenuCtrl::startAttaching);
    offer("startDettaching", &MainMenuCtrl::startDettaching);
    offer("startDetAttaching", &MainMenuCtrl::startDetAttaching);
    offer("startFiring", &MainMenuCtrl::startFiring);
    offer("startTutorAttaching", &MainMenuCtrl::startTutorAttaching);
    offer("startTutorDettaching", &MainMenuCtrl::startTutorDettaching);
    offer("OnWeaponChooserHide", &MainMenuCtrl::OnWeaponChooserHide);
    offer("startMap", &MainMenuCtrl::startMap);
    offer("ShowCurrentTutorial", &MainMenuCtrl::ShowCurrentTutorial);
    offer("ShowRewardedAds", &MainMenuCtrl::ShowRewardedAds);
    offer("changeLeftPanel", &MainMenuCtrl::changeLeftPanel);
    offer("PlaySidePanelSound", &MainMenuCtrl::PlaySidePanelSound);
    offer("PlayClickSound", &MainMenuCtrl::PlayClickSound);
    offer("showLeaderBoards", &MainMenuCtrl::showLeaderBoards);
}

// The order matters: the panels are started before changeCurrentWeapon redraws them, and isInited
// is set last. Until then the sounds are mute, and the current weapon counts as a change, so that
// it is drawn at all.
void MainMenuCtrl::sceneStart() {
    if (!Init::isInited) Init::Initiate();
    AdsController::SetBannerVisibility(true);
    GoogleMobileAdsController::RequestRewardBasedVideo();
    Init::nameVersion();  // a weapon that was opened first did so before there were any texts
    txtVersion->text = Init::version;
    panelPrefsCtrl->OnStart();
    panelResultsCtrl->OnStart();
    panelWeaponCtrl->onStart();
    changeCurrentWeapon(PrefsController::currentWeapon);
    OnWeaponChooserHide();

    // The exchange clears the flag, so it holds for one menu only. Without it, the first launch
    // opens on the settings, and later menus on the results after a timed game, or else on the
    // weapon's information.
    if (std::exchange(staysOnSettings, false)) {
        tglPrefs->setOn(true);
    } else if (PrefsController::runCounter > 1) {
        (isAgainstTheClock(gameStartMode) ? tglResults : tglInfo)->setOn(true);
    } else {
        tglPrefs->setOn(true);
        // Marks the first launch as over, so that coming back from a game doesn't open the
        // settings again.
        PrefsController::runCounter = 2;
    }
    changeLeftPanel();

    AchievementsCtrl::CheckGoldAchieves();
    refreshAchievements();
    if (PrefsController::runCounter >= kManyLaunches)
        AchievementsCtrl::UnlockAchieve(AchievementsCtrl::is100Launches);
    if (wasJamed) AchievementsCtrl::UnlockAchieve(AchievementsCtrl::JamedM4A1);
    isInited = true;
}

void MainMenuCtrl::changeCurrentWeapon(PrefsController::CurrentWeapon w) {
    // Picking the weapon already shown just closes the chooser; nothing is saved or redrawn.
    if (w == PrefsController::currentWeapon && isInited) {
        OnWeaponChooserHide();
    } else {
        PrefsController::currentWeapon = w;
        PrefsController::saveCurrent();
        showWeapon();
    }
    PlayClickSound(true);
}

void MainMenuCtrl::showWeapon() {
    const PrefsController::CurrentWeapon weapon = PrefsController::currentWeapon;
    animContainer->ChangeAnimation(weapon);
    infoText->Refresh();
    // The text is a new one, so it is shown from its top again.
    infoText->object->parent()->get<ScrollView>()->showDownTo(0);
    panelResultsCtrl->redrawResultPanel();
    panelWeaponCtrl->RedrawPanel();

    txtWeapon->text = i18nController::GetWeaponPrefs(weapon, 0);
    // The same entry is the link that ShowCurrentTutorial opens; where it is empty, there is no
    // button to press.
    btnVideo->object->setActive(!i18nController::GetWeaponPrefs(weapon, 1).empty());
}

void MainMenuCtrl::OnWeaponChooserShow() {
    chooseMode->HidePanel();
    gameMode->HidePanel();
    tutorMode->HidePanel();
}

void MainMenuCtrl::OnWeaponChooserHide() {
    chooseMode->ShowPanel();
    gameMode->HidePanel();
    tutorMode->HidePanel();
    panelWeaponCtrl->HidePanel();
}

void MainMenuCtrl::startGame(GameStartMode mode) {
    // Kept for sceneStart, which picks its tab by the mode last played.
    gameStartMode = mode;
    AdsController::SetBannerVisibility(!isAgainstTheClock(mode));
    openScene(std::string(PrefsController::nameOf(PrefsController::currentWeapon)) + "_game");
}

void MainMenuCtrl::startMap() {
    constexpr float kUntilSeen = 0.3f;  // seconds
    PlayClickSound(true);
    const auto open = [this] {
        prepareDrawing(PrefsController::currentWeapon, *object->scene().findOne<WeaponModels>());
        openScene("WeaponScheme");
    };
    // A drawing that is ready opens at once. Otherwise the notice goes up first and the work is
    // put off for 0.3 seconds, so that there are frames in which the notice can be seen before it
    // begins.
    if (isDrawingReady(PrefsController::currentWeapon)) return open();
    txtDrawingComes->text = i18nController::imgMalLoading + "0%";
    objDrawingComes->setActive(true);
    callLater(kUntilSeen, open);
}

void MainMenuCtrl::ShowCurrentTutorial() {
    openLink(i18nController::GetWeaponPrefs(PrefsController::currentWeapon, 1));
}

void MainMenuCtrl::ShowRewardedAds() {
    AdsController::ShowRewardedAds();
}

void MainMenuCtrl::changeLeftPanel() {
    using Prefs = PrefsController;
    const struct {
        Toggle* tab;
        GUIPanelAniCtrl* panel;
        Prefs::CurrentLeftPanelItem item;
    } panels[] = {
        {tglPrefs, panelPrefs, Prefs::prefs},
        {tglResults, panelResults, Prefs::results},
        {tglInfo, panelInfo, Prefs::info},
        {tglAchieves, panelAchieves, Prefs::achieves},
        {tglAdditional, panelAditional, Prefs::additional},
    };
    // The first tab in the list that is on wins. With none on, the panels and the saved choice
    // stay as they are.
    const auto* chosen = std::ranges::find_if(panels, [](const auto& panel) { return panel.tab->isOn(); });
    if (chosen == std::end(panels)) return;
    for (const auto& panel : panels) {
        if (&panel != chosen) panel.panel->HidePanel();
    }
    // It lies over the settings and has no tab of its own, so a change of tab has to close it
    // separately.
    panelLanguages->HidePanel();
    chosen->panel->ShowPanel();
    Prefs::currentLeftPanelItem = chosen->item;
    Prefs::saveCurrent();
}

void MainMenuCtrl::PlaySidePanelSound(bool isActive) {
    // Silent for false, so a tab that goes off makes no sound, and silent while sceneStart sets up
    // the menu.
    if (isActive && isInited) object->get<AudioSource>()->playOneShot(soundSlide);
}

void MainMenuCtrl::PlayClickSound(bool isActive) {
    if (isActive && isInited) object->get<AudioSource>()->playOneShot(soundClick);
}

void MainMenuCtrl::showLeaderBoards(const std::string& resultType) {
    PlayClickSound(true);
    ScoreSyncCtrl::showLeaderBoards(resultType);
}

void MainMenuCtrl::refreshAchievements() {
    achieveText->text = AchievementsCtrl::getUnlockedRichText();
    panelResultsCtrl->RedrawOverallPoints();
}

void MainMenuCtrl::physicsUpdate() {
    // An advert may open within the menu, without its window losing the focus.
    if (AdsController::WasOpened() || AdsController::noAds)
        AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isAds);
    // Cleared below, so one achievement is announced once. The text and the points are refreshed
    // along with it, as both may have changed.
    if (canShowAchieveMessege) {
        object->get<AudioSource>()->playOneShot(SoundAchieve);
        txtAchievement->text = AchievementsCtrl::newest;
        AchievementPanel->ShowPanel();
        refreshAchievements();
        canShowAchieveMessege = false;
    }
    // Taking the trouble rather than reading it keeps the panel from opening again in each step.
    // Only a refusing folder is named with its path, since there the user needs to know which one
    // it is.
    if (const Trouble trouble = preferences().takeTrouble(); trouble != Trouble::none) {
        txtNotSaved->text = trouble == Trouble::damage ? i18nController::wasDamaged
                            : trouble == Trouble::folder
                                ? i18nController::folderRefuses + userFolder().string()
                                : i18nController::notSaved;
        NotSavedPanel->ShowPanel();
    }
    if (ScoreSyncCtrl::syncComplete) {
        panelResultsCtrl->redrawResultPanel();
        panelResultsCtrl->RedrawOverallPoints();
        // After the sync the results may be better than before, so the gold achievements are
        // checked again, as at the start.
        AchievementsCtrl::CheckGoldAchieves();
        ScoreSyncCtrl::syncComplete = false;
    }
    // Empty means no news; the text on the panel then stays as it was.
    if (ScoreSyncCtrl::syncStatus) {
        panelResultsCtrl->txtSyncStatus->text = *ScoreSyncCtrl::syncStatus;
        ScoreSyncCtrl::syncStatus.reset();
    }
}

void MainMenuCtrl::frameUpdate() {
    // A currType of -1 is the closed chooser. With it open and widthForBoth at 1000, a canvas 900
    // wide hides the left panels and one 1000 wide keeps them. Checked in each frame, as the
    // window may change its size.
    leftPanels->setActive(panelWeaponCtrl->currType == -1 || canvasSize().x >= widthForBoth);
    // Sends the program to the background instead of ending it, so the menu is still there on
    // return.
    if (input().escape.down) phoneBridge()->moveTaskToBack();
}
