// The display over a weapon scene: the bar during the game, the pause, and the result at its end.
#pragma once

#include "engine/scene/audio_source.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

class GameController;

class GUIController : public Component {
public:
    GUIController();

    // During the game.
    FIELD(Object*, inGameTransparentMenu);
    FIELD(Text*, textTimer);
    FIELD(Object*, objTutorHelp);  // holds the next one
    FIELD(Text*, txtTutorHelp);
    FIELD(Object*, objAssembledIndicator);  // a picture of such a weapon
    FIELD(Object*, objDisassembledIndicator);
    FIELD(Object*, btnTransparent, nullptr);
    FIELD(Object*, btnTimeScale, nullptr);
    FIELD(PictureView*, imgTransparentLevel);
    FIELD(PictureView*, imgTimeScaleLevel);
    FIELD(std::vector<const Picture*>, spriteLevel);  // of the levels 0, 1 and 2

    // While it pauses and when it has ended.
    FIELD(Object*, inGameBlackMenu);
    FIELD(Object*, objPause);
    FIELD(Object*, btnResume);
    FIELD(Object*,
          objJustEnded);  // over all of it for a moment, so that a hurried hand doesn't close it unseen
    FIELD(Text*, txtGameOver);
    FIELD(Text*, txtTutorSuccess);

    FIELD(Toggle*, tglPenaltyIsGameOver);
    FIELD(ToggleGroup*, grpHandheld);  // the choice between the next three
    FIELD(Toggle*, tglUseAccel);
    FIELD(Toggle*, tglOneFingerCameraMove);
    FIELD(Toggle*, tglTwoFingersCameraMove);

    // The result of a game against the clock, and what earns the medals.
    FIELD(Object*, ResultPanel);
    FIELD(Text*, textTimerBig);
    FIELD(Text*, textPenaltyBig);
    FIELD(Text*, textResultBig);
    FIELD(Text*, textPointsBig);
    FIELD(Text*, txtNewRecord);
    FIELD(PictureView*, imgMedal);
    FIELD(const Picture*, medalGoldBig);
    FIELD(const Picture*, medalSilverBig);
    FIELD(const Picture*, medalBronzeBig);
    FIELD(const Picture*, medalNomedalBig);
    FIELD(Text*, txtForGoldTime);
    FIELD(Text*, txtForGoldPts);
    FIELD(Text*, txtForSilverTime);
    FIELD(Text*, txtForSilverPts);
    FIELD(Text*, txtForBronzeTime);
    FIELD(Text*, txtForBronzePts);

    void check(const Complaint& report) override;
    void sceneStart() override;
    void frameUpdate() override;
    void onFocusChanged(bool hasFocus) override;

    // The game tells what has changed.
    void onStartGame();
    void UpdateTimer(float seconds);
    void UpdateAssemblyIndicator();
    void setTutorString(const std::string& text);
    void showTransparentLevel(int level);
    void showTimeScaleLevel(int level);
    void ShowInGameMenu();
    void ShowPauseMenu();
    // After a win against the clock this also stores the result, and reports a new record.
    void ShowEndGameMenu();

    // Buttons and toggles.
    void actionToggleTimeScaleLevel();
    void actionToggleTransparentLevel();
    void actionFlip();
    void actionPause();
    void actionReplay();
    void actionResume();
    void actionGoToMainMenu();
    void actionQuickPrefChange();
    void PlayClickSound(bool isActive);

private:
    bool isCarriedUnderHelp() const;
    void showBlackMenu();
    void takeResult();
    // A hand that still clicks on the weapon hasn't seen that it is over.
    void waitForHand();

    GameController* game = nullptr;
    AudioSource* audioSource = nullptr;
    float sinceEnd = 0;     // seconds since the game has ended,
    float sincePress = 0;   // ... and since a hand has last pressed
    float widestHelp = 0;   // the panel for the tutorial's text, as the scene has it
    bool isInited = false;  // before that, a toggle that changes was not touched by the user
};
