// The suite behind WEAPON_TEST: a loaded scene, a finger, and short names for what the tests look at.
#pragma once

#include <functional>
#include <map>
#include <memory>

#include <gtest/gtest.h>

#include "catalogue/game_start.h"
#include "catalogue/prefs_controller.h"
#include "core/game/game_controller.h"
#include "testing/finger.h"

class Studio;
struct WeaponHints;

// All that these clips do, one after the other.
std::vector<ClipMove> movesOf(const std::vector<TutorClip>& clips);

// The weapon of that key.
PrefsController::CurrentWeapon weaponCalled(const std::string& key);

// ARMOURER_ROUNDS, or so many.
int wantedRounds(int usual);

class WeaponTest : public testing::TestWithParam<const WeaponHints*> {
protected:
    void SetUp() override;
    void TearDown() override;

    // Load the weapon's scene and begin in that mode.
    void start(GameStartMode mode);
    // Play the clips of the tutorial one after the other; each must be accepted, and the game won by the
    // last.
    void playTutorial(bool isDetaching, GameController::GameState atEnd);
    int shots() const;   // since the game began
    int rounds() const;  // live ones in the weapon and its magazines
    void holdTrigger();
    std::vector<ClipMove> movesOfText(const std::string& text) const;
    // Pull the trigger, and let it go after so many steps of the game. Tells how many shots that gave.
    int pullTrigger(int steps);
    // One pull gives so many rounds with the selector there, at every speed of the game, and so does the
    // next. `load` makes the weapon ready with the selector at that place.
    void expectRoundsForOnePull(const std::map<std::string, int>& roundsAt,
                                const std::function<void(const std::string& place)>& load);
    // Load it, fire one shot in the slowest motion, and load again what doesn't do that by itself. Both are
    // called after each step of the game; the game is a new one each time, in which the same happens.
    void fireSlowly(const std::function<void()>& look);
    // Bring a part somewhere, as in "grenade to unlatched 50%", and hold it there with the first finger.
    void hold(const std::string& move);
    // Hold a muzzle device still until it has unscrewed, and leave it hanging there.
    void unscrew(const std::string& device);
    // Push a lever down to its `toAngle`.
    void pushDown(const std::string& lever);
    // It has just come off, and the finger holds it yet.
    void drawMagazineOut();
    std::vector<ClipMove> waysToFill() const;
    // Somebody shoots, puts on what lies on the table, and then takes any part any way, or pulls it aslant.
    // Tells what he did; the same number does the same again.
    std::string playCuriously(unsigned number);
    // Drop the magazine where it is filled again.
    void refill();
    static Studio& studio();
    // After the first failure in this process: how everything lies, as a picture; and that part from nearby,
    // or the one that the finger had last.
    void leavePicture(const DetailController* part = nullptr);
    // Which part is on which leg, for messages.
    std::string whereParts() const;
    // Nothing lies below the table or nowhere.
    void expectSoundPlaces();
    // A finger takes the part where that is seen, on one side or the other.
    void expectTakenWhereSeen(const DetailController& part, const std::string& clip);
    // Somebody clicks on these parts, and then does what the ghosts show. Empty when that leads to the next
    // step; else what went wrong, or that a click was itself a wrong step.
    std::string stuckAfterClicksOn(const std::vector<const DetailController*>& parts);
    // Somebody taps on all that he sees, but for what goes at a touch. Empty when nothing comes loose by
    // that, and it is no wrong step.
    std::string loosenedByTaps();
    // Somebody taps on that part, which lies where it has come off. Empty when it stays there.
    std::string putOnByTap(const DetailController& part);
    // Whether there is a point of the part that nothing covers.
    static bool isSeen(const DetailController& part);
    // A finger can take hold of every loose part, from one side or the other.
    void expectAllInReach();

    // How it is loaded tells its scene, once that has begun.
    const WeaponHints& hints() const { return given ? *given : *GetParam(); }

    std::unique_ptr<Scene> scene;
    GameController* game = nullptr;
    std::unique_ptr<Finger> finger;

private:
    std::shared_ptr<WeaponHints> given;
};
