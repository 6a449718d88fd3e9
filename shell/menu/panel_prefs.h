// The settings panel of the main menu: shows the settings, stores what the user changes, and applies it.
#pragma once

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

    PanelPrefs();

    // Once, when the menu starts.
    void OnStart();
    // The user changed something.
    void changeCurrentSettings();

private:
    void readWidgets() const;
    void showWhatFitsTheDevice() const;

    bool isStartInit = true;
};
