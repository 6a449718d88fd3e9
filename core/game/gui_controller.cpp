/*
 * Runs the display during a game: the timer, tutorial text, pause and end menus, result panel and
 * quick settings. Button actions go to GameController, and the public display methods read its
 * state back to decide what is shown. frameUpdate handles what changes by itself, namely the
 * fading of the help panel and the short spell of objJustEnded after a game. A won game outside
 * the tutorial goes through takeResult, which scores it, stores it in PrefsController and reports
 * a record. The settings toggles are filled in by sceneStart, and actionQuickPrefChange saves
 * nothing until that is done.
 */
#include "core/game/gui_controller.h"

#include <algorithm>

#include "catalogue/game_start.h"
#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "catalogue/score_sync_ctrl.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/root_detail.h"
#include "engine/base/text.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"
#include "engine/scene/scenes.h"
#include "start/init.h"

COMPONENT(GUIController);

namespace {

// What a game in that mode is worth, and where a new record is reported.
const struct TimedMode {
    GameController::GameMode game;
    PrefsController::ResultType result;
    const char* leaderboard;
} kTimedModes[] = {
    {GameController::attaching, PrefsController::assembling, "a"},
    {GameController::detaching, PrefsController::disassembling, "d"},
    {GameController::detaching_attaching2, PrefsController::disassembling_assembling, "da"},
};

std::string seconds(float number) {
    return toText(number) + i18nController::achievePlusSeconds;
}

std::string points(int number) {
    return std::to_string(number) + i18nController::achievePlusPoints;
}

}  // namespace

GUIController::GUIController() {
    // Each handler is offered under a string that equals its method name. The compiler does not
    // check the strings, so a renamed method needs its string looked at too.
    offer("actionToggleTimeScaleLevel", &GUIController::actionToggleTimeScaleLevel);
    offer("actionToggleTransparentLevel", &GUIController::actionToggleTransparentLevel);
    offer("actionFlip", &GUIController::actionFlip);
    offer("actionPause", &GUIController::actionPause);
    offer("actionReplay", &GUIController::actionReplay);
    offer("actionResume", &GUIController::actionResume);
    offer("actionGoToMainMenu", &GUIController::actionGoToMainMenu);
    offer("actionQuickPrefChange", &GUIController::actionQuickPrefChange);
    offer("PlayClickSound", &GUIController::PlayClickSound);
}

void GUIController::check(const Complaint& report) {
    // The level methods use their argument as an index into these pictures, so three of them cover
    // levels 0 to 2.
    if (spriteLevel.size() != 3) report("spriteLevel: wants three pictures");
}

void GUIController::sceneStart() {
    game = object->scene().findOne<GameController>();
    audioSource = object->get<AudioSource>();
    // Has to come before the preferences are read for the picture and the toggles below.
    if (!Init::isInited) Init::Initiate();
    objAssembledIndicator->get<PictureView>()->picture =
        PrefsController::pictureOf(PrefsController::GetCurrWeaponPrefs().weaponType);

    tglPenaltyIsGameOver->setOn(PrefsController::penaltyIsGameOver);
    grpHandheld->object->setActive(input().handheld || PrefsController::winDesktopForceTouchInput);
    // Just one of the three camera toggles is switched on here. Tilt takes precedence over the
    // stored finger choice.
    Toggle* fingers = PrefsController::oneFingerCameraMove ? tglOneFingerCameraMove : tglTwoFingersCameraMove;
    (PrefsController::doesTiltMoveView() ? tglUseAccel : fingers)->setOn(true);
    if (!input().feelsTilt) {
        tglUseAccel->object->setActive(false);
        tglOneFingerCameraMove->anchor = tglUseAccel->anchor;  // the row stays even
    }
    // Set last, so that actionQuickPrefChange and PlayClickSound ignore calls that arrive while
    // the toggles are still being filled in. Otherwise a half-set row could be saved over the
    // stored preferences.
    isInited = true;
}

void GUIController::onStartGame() {
    // The game may start before the display does.
    if (!game) game = object->scene().findOne<GameController>();
    // Comes before the button test, so the timer is reset even in a display without these two
    // buttons.
    UpdateTimer(0);
    if (!btnTransparent || !btnTimeScale) return;
    btnTransparent->setActive(game->isFiringGame());
    btnTimeScale->setActive(game->isFiringGame());
}

void GUIController::UpdateTimer(float seconds) {
    textTimer->text = toText(seconds, 3);
}

void GUIController::UpdateAssemblyIndicator() {
    // In a partly assembled state neither comparison holds and both indicators are hidden.
    objAssembledIndicator->setActive(game->field_strip_state == GameController::all_attached);
    objDisassembledIndicator->setActive(game->field_strip_state == GameController::all_detached);
}

// A part that is held where the tutorial's text covers the scene.
bool GUIController::isCarriedUnderHelp() const {
    // With nothing held, this spares the camera lookup and the projection of the parts.
    if (std::ranges::none_of(game->details, &DetailController::touchedDown)) return false;
    const Camera& eye = *object->scene().findOne<Camera>();
    const Vec2 panel = objTutorHelp->get<Rect>()->extent() * pixelsPerUnit();
    // Lower left corner of the covered area, which is centred and reaches two panel heights down
    // from the top. On a 1000 by 800 screen with a 400 by 100 panel it is (300, 600), so a held
    // part counts when x is between 300 and 700 and y is above 600.
    const Vec2 corner(input().screen.x / 2 - panel.x / 2, input().screen.y - 2 * panel.y);
    return std::ranges::any_of(game->details, [&](const DetailController* part) {
        if (!part->touchedDown) return false;
        const Vec3 seen = eye.toScreen(part->object->position());
        return seen.x > corner.x && seen.x < corner.x + panel.x && seen.y > corner.y;
    });
}

void GUIController::frameUpdate() {
    constexpr float kFaint = 0.25f;
    const bool isInTheWay = game->gameState == GameController::playing && isCarriedUnderHelp();
    // Written each frame, so the panel turns opaque again as soon as the part is released, leaves
    // the area or play stops.
    objTutorHelp->get<Rect>()->opacity = isInTheWay ? kFaint : 1;
    waitForHand();
}

void GUIController::onFocusChanged(bool hasFocus) {
    // Only a running game is paused, so a finished one keeps its state. Regaining focus does not
    // resume; the player does that.
    if (!hasFocus && game->gameState == GameController::playing) game->Pause();
}

void GUIController::setTutorString(const std::string& text) {
    txtTutorHelp->text = text;
    // No wider than it has to be, it leaves the way of parts that come off upwards in sight.
    auto& panel = *objTutorHelp->get<Rect>();
    panel.enabled = !text.empty();
    // The text's width is stored as a negative offset from its panel. With a panel of 500 and an
    // offset of -20 the margins are 20 and the text is offered 480; if it needs 300, the panel
    // becomes 320.
    const float margins = -txtTutorHelp->size.x;
    // Zero means not measured yet. The full width is kept from the first call because the panel's
    // own width is overwritten below, and a short text would otherwise limit the longer ones after
    // it.
    if (widestHelp == 0) widestHelp = panel.size.x;
    panel.size.x = txtTutorHelp->snugWidth(widestHelp - margins) + margins;
}

void GUIController::showTransparentLevel(int level) {
    // The level must be from 0 to 2, as it is used directly as an index.
    imgTransparentLevel->picture = spriteLevel[static_cast<size_t>(level)];
}

void GUIController::showTimeScaleLevel(int level) {
    imgTimeScaleLevel->picture = spriteLevel[static_cast<size_t>(level)];
}

void GUIController::ShowInGameMenu() {
    inGameTransparentMenu->setActive(true);
    inGameBlackMenu->setActive(false);
    // Neither the tutorial nor a firing game shows the running time.
    textTimer->object->setActive(!game->isTutorial() && !game->isFiringGame());
    objTutorHelp->setActive(game->isTutorial());
}

void GUIController::ShowPauseMenu() {
    showBlackMenu();
}

void GUIController::ShowEndGameMenu() {
    showBlackMenu();
    objJustEnded->setActive(true);
    sinceEnd = sincePress = 0;
    // A lost game and a finished tutorial are neither scored nor stored.
    if (game->gameState == GameController::win && !game->isTutorial()) takeResult();
}

void GUIController::waitForHand() {
    constexpr float kUntilSeen = 0.5f;  // seconds
    constexpr float kLongest = 1.2f;
    if (!objJustEnded->activeSelf()) return;
    sinceEnd += kFrameTime;
    const auto isNew = [](const Touch& touch) { return touch.phase == Touch::began; };
    const bool isPressed = input().left.down || std::ranges::any_of(input().touches, isNew);
    // Only a press that begins in this frame restarts the count; a finger that simply stays down
    // does not.
    sincePress = isPressed ? 0 : sincePress + kFrameTime;
    objJustEnded->setActive(sincePress < kUntilSeen && sinceEnd < kLongest);
}

// Shared by the pause and end menus. What is visible follows from gameState alone, so the game has
// to set its new state before it asks for either menu.
void GUIController::showBlackMenu() {
    const bool isPaused = game->gameState == GameController::paused;
    const bool isWon = game->gameState == GameController::win;
    inGameTransparentMenu->setActive(false);
    inGameBlackMenu->setActive(true);
    objTutorHelp->setActive(false);
    objPause->setActive(isPaused);
    btnResume->setActive(isPaused);
    ResultPanel->setActive(isWon && !game->isTutorial());
    txtTutorSuccess->enabled = isWon && game->isTutorial();
    txtGameOver->enabled = game->gameState == GameController::game_over;
    tglPenaltyIsGameOver->object->setActive(!isPaused && !game->isTutorial());
}

void GUIController::takeResult() {
    // The game mode has to be one of those in kTimedModes, because the entry found is used
    // straight away.
    const TimedMode& mode = *std::ranges::find(kTimedModes, game->gameMode, &TimedMode::game);
    PrefsController::WeaponPrefs& weapon = PrefsController::GetCurrWeaponPrefs();
    // The rounded total is the one value used for points, display and record, so they agree. A
    // time of 12.5 with a penalty of 3 counts as 15.5.
    const float result = roundEven(game->getRoundTimer() + game->penalty, 3);  // a sum may have false digits
    const int earned = weapon.calcPtResult(result, mode.result);
    textTimerBig->text = seconds(game->getRoundTimer());
    textPenaltyBig->text = seconds(game->penalty);
    textResultBig->text = seconds(result);
    textPointsBig->text = points(earned);
    // The order is fixed by calcMedalResult, whose return value is the index: 0 picks gold and 3
    // picks no medal.
    const Picture* medals[] = {medalGoldBig, medalSilverBig, medalBronzeBig, medalNomedalBig};
    imgMedal->picture = medals[weapon.calcMedalResult(earned, mode.result)];

    // The attempt to store the result also tells whether it is a record, and that answer controls
    // both the label and the leaderboard report.
    txtNewRecord->enabled = weapon.trySetResult(result, mode.result);
    if (txtNewRecord->enabled) ScoreSyncCtrl::trySendLeaderboards(false, mode.leaderboard);

    // The limits belong to the current weapon and this mode. Times are shown as upper bounds and
    // points as lower ones, since a faster game is worth more.
    const PrefsController::Limits limits = weapon.normative.limits(mode.result);
    txtForGoldTime->text = "< " + seconds(limits.goldTime);
    txtForGoldPts->text = "> " + points(limits.goldPts);
    txtForSilverTime->text = "< " + seconds(limits.silverTime);
    txtForSilverPts->text = "> " + points(limits.silverPts);
    txtForBronzeTime->text = "< " + seconds(limits.bronzeTime);
    txtForBronzePts->text = "> " + points(limits.bronzePts);
}

// Only passes the request on. The picture changes separately, through showTimeScaleLevel.
void GUIController::actionToggleTimeScaleLevel() {
    game->ToggleTimeScale();
}

void GUIController::actionToggleTransparentLevel() {
    game->ToggleTransparent();
}

void GUIController::actionFlip() {
    game->FlipRootDetail();
}

void GUIController::actionPause() {
    game->Pause();
}

void GUIController::actionReplay() {
    game->Replay();
}

void GUIController::actionResume() {
    game->Resume();
}

void GUIController::actionGoToMainMenu() {
    game->MainMenu();
}

void GUIController::actionQuickPrefChange() {
    if (!isInited) return;
    PrefsController::penaltyIsGameOver = tglPenaltyIsGameOver->isOn();
    // Without a tilt sensor the toggle is hidden, so its position says nothing about the player's
    // wish and the stored value stays.
    if (input().feelsTilt) PrefsController::useAccelCamera = tglUseAccel->isOn();
    // While tilt moves the view the finger choice is left as stored, ready for when the player
    // goes back to fingers.
    if (!PrefsController::doesTiltMoveView()) {
        PrefsController::oneFingerCameraMove = tglOneFingerCameraMove->isOn();
    }
    PrefsController::saveCurrent();
}

void GUIController::PlayClickSound(bool isActive) {
    // A toggle being switched off makes no sound, so changing from one to another clicks once.
    if (isActive && isInited) audioSource->play();
}
