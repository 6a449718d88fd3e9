/*
 * Carries the settings between PrefsController and the widgets, in both directions. OnStart fills
 * the widgets from the stored values. After that changeCurrentSettings reads the widgets back,
 * applies the result, saves it and shows the widgets that suit the device. isStartInit keeps the
 * two directions apart while the widgets are being filled.
 */
#include "shell/menu/panel_prefs.h"

#include "catalogue/prefs_controller.h"
#include "engine/platform/input.h"
#include "start/applied_settings.h"

COMPONENT(PanelPrefs);

PanelPrefs::PanelPrefs() {
    offer("changeCurrentSettings", &PanelPrefs::changeCurrentSettings);
}

void PanelPrefs::showWhatFitsTheDevice() const {
    const bool isHandheld = input().handheld;
    tglVibrateOnFire->object->setActive(isHandheld);
    tglUseAccel->object->setActive(input().feelsTilt);
    tglWinForceTouchInput->object->setActive(!isHandheld);
    // On a desktop the group appears only with forced touch input, so this has to run again after
    // each change.
    grpHandheld->object->setActive(isHandheld || PrefsController::winDesktopForceTouchInput);
}

void PanelPrefs::OnStart() {
    using Prefs = PrefsController;
    // While this is set, a change reported by the half-filled panel is not read back over settings
    // that are still to be shown.
    isStartInit = true;
    tglPenaltyIsGameOver->setOn(Prefs::penaltyIsGameOver);
    tglShowRateOfFire->setOn(Prefs::showRateOfFire);
    tglVibrateOnFire->setOn(Prefs::vibrateOnFire);
    tglCameraLooksToCenter->setOn(Prefs::useCameraLookToCenter);
    tglInvertCameraMove->setOn(Prefs::invertCameraMove);
    tglWinForceTouchInput->setOn(Prefs::winDesktopForceTouchInput);
    Toggle* fingers = Prefs::oneFingerCameraMove ? tglOneFingerCameraMove : tglTwoFingersCameraMove;
    (Prefs::doesTiltMoveView() ? tglUseAccel : fingers)->setOn(true);
    sldAudioVoulume->setValue(Prefs::audioVolume);
    tglShowFPS->setOn(Prefs::showFPS);
    tglXRayHQ->setOn(Prefs::xRayHiQuality);
    tglGloss->setOn(Prefs::Glossiness);
    tglVSync->setOn(Prefs::VSync);
    sldAntialiasing->setValue(static_cast<float>(Prefs::AntialiasingLevel));
    Toggle* tables[] = {tglTableTexture0, tglTableTexture1, tglTableTexture2};
    // An ID outside 0 to 2 turns none of the three on here.
    if (Prefs::tableTextureID >= 0 && Prefs::tableTextureID < 3) tables[Prefs::tableTextureID]->setOn(true);
    applySettings();
    showWhatFitsTheDevice();
    isStartInit = false;
    auto* source = object->get<AudioSource>();
    // Attached last, so that setting the slider above plays no sound.
    sldAudioVoulume->onChange([this, source](float) { source->playOneShot(soundChangeVolume); });
}

void PanelPrefs::readWidgets() const {
    using Prefs = PrefsController;
    Prefs::penaltyIsGameOver = tglPenaltyIsGameOver->isOn();
    Prefs::showRateOfFire = tglShowRateOfFire->isOn();
    Prefs::vibrateOnFire = tglVibrateOnFire->isOn();
    Prefs::useCameraLookToCenter = tglCameraLooksToCenter->isOn();
    Prefs::invertCameraMove = tglInvertCameraMove->isOn();
    Prefs::winDesktopForceTouchInput = tglWinForceTouchInput->isOn();
    if (input().feelsTilt) Prefs::useAccelCamera = tglUseAccel->isOn();
    // With tilt in use the one-finger toggle is off whatever was chosen before, and reading it
    // would lose that choice.
    if (!Prefs::doesTiltMoveView()) Prefs::oneFingerCameraMove = tglOneFingerCameraMove->isOn();
    Prefs::audioVolume = sldAudioVoulume->value();
    Prefs::showFPS = tglShowFPS->isOn();
    Prefs::xRayHiQuality = tglXRayHQ->isOn();
    Prefs::Glossiness = tglGloss->isOn();
    Prefs::VSync = tglVSync->isOn();
    Prefs::AntialiasingLevel = static_cast<int>(sldAntialiasing->value());
    const Toggle* tables[] = {tglTableTexture0, tglTableTexture1, tglTableTexture2};
    // The lowest toggle that is on is stored last and wins: with 0 and 2 on, the ID becomes 0.
    // With none on, it keeps its value.
    for (int i = 2; i >= 0; --i) {
        if (tables[i]->isOn()) Prefs::tableTextureID = i;
    }
}

void PanelPrefs::changeCurrentSettings() {
    if (!isStartInit) {
        readWidgets();
        applySettings();
        PrefsController::saveCurrent();
        showWhatFitsTheDevice();
    }
    textFPS->enabled = PrefsController::showFPS;
}
