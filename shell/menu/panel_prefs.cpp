#include "shell/menu/panel_prefs.h"

#include "catalogue/prefs_controller.h"
#include "engine/audio/sound.h"
#include "engine/platform/input.h"
#include "engine/render/display_options.h"

COMPONENT(PanelPrefs);

namespace {

void takeLook(Material& material, const Material& from) {
    const std::string name = material.name;
    material = from;
    material.name = name;
}

}  // namespace

PanelPrefs::PanelPrefs() {
    offer("changeCurrentSettings", &PanelPrefs::changeCurrentSettings);
}

void PanelPrefs::apply() const {
    using Prefs = PrefsController;
    constexpr int kSamples[] = {0, 2, 4, 8};
    if (Prefs::AntialiasingLevel >= 0 && Prefs::AntialiasingLevel < 4)
        displayOptions().samples = kSamples[Prefs::AntialiasingLevel];
    displayOptions().syncInterval = Prefs::VSync ? 1 : 0;

    takeLook(*xrayBlackMaterial, Prefs::xRayHiQuality ? *xrayBlackMaterial1 : *xrayBlackMaterial0);
    takeLook(*xrayGreenMaterial, Prefs::xRayHiQuality ? *xrayGreenMaterial1 : *xrayGreenMaterial0);
    takeLook(*woodMaterial, Prefs::Glossiness ? *woodMaterial1 : *woodMaterial0);
    const std::string* woods[] = {&wood0, &wood1, &wood2};
    if (Prefs::tableTextureID < 0 || Prefs::tableTextureID > 2) return;
    woodMaterial->textures["_MainTex"] = *woods[Prefs::tableTextureID];
    const bool isDark = Prefs::tableTextureID == 0 && !Prefs::Glossiness;
    skyBoxMaterial->textures["_Tex"] = isDark ? sky_BLACK : sky_ENV1;
}

void PanelPrefs::showWhatFitsTheDevice() const {
    const bool isHandheld = input().handheld;
    tglVibrateOnFire->object->setActive(isHandheld);
    tglWinForceTouchInput->object->setActive(!isHandheld);
    grpHandheld->object->setActive(isHandheld || PrefsController::winDesktopForceTouchInput);
}

void PanelPrefs::OnStart() {
    using Prefs = PrefsController;
    isStartInit = true;
    tglPenaltyIsGameOver->setOn(Prefs::penaltyIsGameOver);
    tglShowRateOfFire->setOn(Prefs::showRateOfFire);
    tglVibrateOnFire->setOn(Prefs::vibrateOnFire);
    tglCameraLooksToCenter->setOn(Prefs::useCameraLookToCenter);
    tglInvertCameraMove->setOn(Prefs::invertCameraMove);
    tglWinForceTouchInput->setOn(Prefs::winDesktopForceTouchInput);
    Toggle* fingers = Prefs::oneFingerCameraMove ? tglOneFingerCameraMove : tglTwoFingersCameraMove;
    (Prefs::useAccelCamera ? tglUseAccel : fingers)->setOn(true);
    sldAudioVoulume->setValue(Prefs::audioVolume);
    setListenerVolume(Prefs::audioVolume);
    tglShowFPS->setOn(Prefs::showFPS);
    tglXRayHQ->setOn(Prefs::xRayHiQuality);
    tglGloss->setOn(Prefs::Glossiness);
    tglVSync->setOn(Prefs::VSync);
    sldAntialiasing->setValue(static_cast<float>(Prefs::AntialiasingLevel));
    Toggle* tables[] = {tglTableTexture0, tglTableTexture1, tglTableTexture2};
    if (Prefs::tableTextureID >= 0 && Prefs::tableTextureID < 3) tables[Prefs::tableTextureID]->setOn(true);
    apply();
    showWhatFitsTheDevice();
    isStartInit = false;
    auto* source = object->get<AudioSource>();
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
    Prefs::useAccelCamera = tglUseAccel->isOn();
    if (!Prefs::useAccelCamera) Prefs::oneFingerCameraMove = tglOneFingerCameraMove->isOn();
    Prefs::audioVolume = sldAudioVoulume->value();
    Prefs::showFPS = tglShowFPS->isOn();
    Prefs::xRayHiQuality = tglXRayHQ->isOn();
    Prefs::Glossiness = tglGloss->isOn();
    Prefs::VSync = tglVSync->isOn();
    Prefs::AntialiasingLevel = static_cast<int>(sldAntialiasing->value());
    const Toggle* tables[] = {tglTableTexture0, tglTableTexture1, tglTableTexture2};
    for (int i = 2; i >= 0; --i) {
        if (tables[i]->isOn()) Prefs::tableTextureID = i;
    }
}

void PanelPrefs::changeCurrentSettings() {
    if (!isStartInit) {
        readWidgets();
        setListenerVolume(PrefsController::audioVolume);
        apply();
        PrefsController::saveCurrent();
        showWhatFitsTheDevice();
    }
    textFPS->enabled = PrefsController::showFPS;
}
