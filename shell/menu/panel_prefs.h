// The settings panel of the main menu: shows the settings, stores what the user changes, and applies it.
#pragma once

#include "engine/render/material.h"
#include "engine/scene/audio_source.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

class PanelPrefs : public Component {
public:
    // Named after the settings that they stand for.
    FIELD(Toggle*, tglPenaltyIsGameOver);
    FIELD(Toggle*, tglShowRateOfFire);
    FIELD(Toggle*, tglVibrateOnFire);
    FIELD(Toggle*, tglCameraLooksToCenter);
    FIELD(Toggle*, tglInvertCameraMove);
    FIELD(Toggle*, tglWinForceTouchInput);
    FIELD(ToggleGroup*, grpHandheld);  // the choice between the next three
    FIELD(Toggle*, tglUseAccel);
    FIELD(Toggle*, tglOneFingerCameraMove);
    FIELD(Toggle*, tglTwoFingersCameraMove);
    FIELD(Toggle*, tglShowFPS);
    FIELD(Toggle*, tglXRayHQ);
    FIELD(Toggle*, tglGloss);
    FIELD(Toggle*, tglVSync);
    FIELD(Toggle*, tglTableTexture0);
    FIELD(Toggle*, tglTableTexture1);
    FIELD(Toggle*, tglTableTexture2);
    FIELD(Slider*, sldAudioVoulume);
    FIELD(Slider*, sldAntialiasing);
    FIELD(Text*, textFPS);
    FIELD(const Clip*, soundChangeVolume);

    // What is seen in every scene, and its plain (0) and its fine (1) look.
    FIELD(Material*, woodMaterial);
    FIELD(Material*, woodMaterial0);
    FIELD(Material*, woodMaterial1);
    FIELD(Material*, xrayBlackMaterial);
    FIELD(Material*, xrayBlackMaterial0);
    FIELD(Material*, xrayBlackMaterial1);
    FIELD(Material*, xrayGreenMaterial);
    FIELD(Material*, xrayGreenMaterial0);
    FIELD(Material*, xrayGreenMaterial1);
    FIELD(Material*, skyBoxMaterial);
    // Textures.
    FIELD(std::string, wood0);
    FIELD(std::string, wood1);
    FIELD(std::string, wood2);
    FIELD(std::string, sky_ENV1);
    FIELD(std::string, sky_BLACK);

    PanelPrefs();

    // Once, when the menu starts.
    void OnStart();
    // The user changed something.
    void changeCurrentSettings();

private:
    void readWidgets() const;
    void apply() const;
    void showWhatFitsTheDevice() const;

    bool isStartInit = true;
};
