/*
 * Shows the current weapon's results in three modes, the overall points and the login state.
 * redrawResultPanel runs one loop over a table that ties each mode to its texts and pictures, so
 * the modes are treated alike. Results and points are drawn only when their redraw methods are
 * called, while physicsUpdate keeps polling the login state.
 */
#include "shell/menu/panel_results.h"

#include "catalogue/achievements_ctrl.h"
#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "engine/base/text.h"

COMPONENT(PanelResults);

void PanelResults::OnStart() {
    txtGPGlimits->setActive(false);
    GPG_loggedIn->setActive(false);
    // Stands as logged out until the first physicsUpdate.
    GPG_loggedOut->setActive(true);
}

void PanelResults::redrawResultPanel() {
    PrefsController::WeaponPrefs& weapon = PrefsController::GetCurrWeaponPrefs();
    // The assembling ID alone decides for the buttons of all three modes.
    const bool hasLeaderboards = !weapon.GooglePlayIDs.assemblingID.empty();
    for (Object* button : {btnLeaderboardsA, btnLeaderboardsD, btnLeaderboardsDA})
        button->setActive(hasLeaderboards);
    txtGPGlimits->setActive(!hasLeaderboards);

    const struct {
        PrefsController::ResultType mode;
        Text* time;
        Text* points;
        Text* goldTime;
        Text* goldPoints;
        PictureView* medal;
        PictureView* buttons[2];
    } rows[] = {
        {PrefsController::assembling,
         txtAssemblingResult,
         txtAssemblingPoints,
         txtAssemblingForGoldTime,
         txtAssemblingForGoldPoints,
         imgAssemblingResult,
         {imgAResGameBtn, imgAResBtn}},
        {PrefsController::disassembling,
         txtDisasseblingResult,
         txtDisasseblingPoints,
         txtDisasseblingForGoldTime,
         txtDisasseblingForGoldPoints,
         imgDisasseblingResult,
         {imgDResGameBtn, imgDResBtn}},
        {PrefsController::disassembling_assembling,
         txtDissAssResult,
         txtDissAssPoints,
         txtDissAssForGoldTime,
         txtDissAssForGoldPoints,
         imgDissAssResult,
         {imgDAResGameBtn, imgDAResBtn}},
    };
    // In the order of the numbers in medalResult, which must lie between 0 and 3: 1 gives silver.
    const Picture* medals[] = {medalGold, medalSilver, medalBronze, medalNomedal};
    for (const auto& row : rows) {
        const PrefsController::Limits limits = weapon.normative.limits(row.mode);
        row.goldTime->text = "< " + toText(limits.goldTime) + i18nController::achievePlusSeconds;
        row.goldPoints->text = "> " + std::to_string(limits.goldPts) + i18nController::achievePlusPoints;
        // A result of 0 means none yet: the time is a blank pattern, the points are 0, the panel
        // shows medalNoresult and the two buttons medalNomedal.
        const bool hasResult = weapon.result[row.mode] > 0;
        const Picture* medal = hasResult ? medals[weapon.medalResult[row.mode]] : medalNomedal;
        row.time->text = hasResult ? toText(weapon.result[row.mode]) : "__.__";
        row.points->text = hasResult ? std::to_string(weapon.ptResult[row.mode]) : "0";
        row.medal->picture = hasResult ? medal : medalNoresult;
        for (PictureView* button : row.buttons)
            button->picture = medal;
    }
}

void PanelResults::RedrawOverallPoints() {
    // The points for achievements are added for display only: 300 and 50 show as 350 in both
    // texts, and OverallPts stays 300.
    const int points = PrefsController::OverallPts + AchievementsCtrl::getUnlockedPoints();
    txtOverallPoints->text = txtOverallPoints2->text = std::to_string(points);
}

void PanelResults::physicsUpdate() {
    GPG_loggedIn->setActive(PrefsController::GPGLoggedIn);
    GPG_loggedOut->setActive(!PrefsController::GPGLoggedIn);
}
