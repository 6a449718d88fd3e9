// The base of each weapon's game: it owns the parts, the mode and the clock, judges the steps, and moves
// everything on in every frame. A weapon writes down its tables: its parts, its steps, what may be touched.
// How it judges steps stands in `step_protocol.cpp`, what it asks of hands in `asked_of_hands.cpp`.
#pragma once

#include <functional>
#include <vector>

#include "core/firing/bullet_fired.h"
#include "core/game/layout.h"
#include "core/game/steps.h"
#include "core/input/exercise.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/parts/root_detail.h"
#include "engine/audio/sound.h"
#include "engine/render/material.h"

class GUIController;
class MultiTouchController;
class TutorialAnimationController;

class GameController : public Exercise {
public:
    enum FieldStripState { all_attached, all_detached, medium };

    static constexpr float TimeScale1 = 0.35f;  // how fast parts move in slow motion
    static constexpr float TimeScale2 = 0.1f;
    FIELD(const Clip*, soundError);
    FIELD(const Clip*, soundWin);
    // How parts look in the words of `PartLooks`: solid, clear and faint.
    FIELD(Material*, solidMaterial, nullptr);
    FIELD(Material*, transparentMaterial, nullptr);
    FIELD(Material*, transparentMaterial2, nullptr);
    // What it fires, and the one cartridge that stands for all on their way to the port.
    PART(BulletFired*, BulletFiredObj, "bullet", nullptr);
    PART(FeedingEmmiter*, BulletEmmiterObj, "cartridge", nullptr);

    FieldStripState field_strip_state = medium;
    // When each step was done, counted from 1; 0 while it is not. Step 0 counts as done.
    std::vector<int> detachStepSequence;
    std::vector<int> attachStepSequence;
    float timer = 0;    // seconds of play
    float penalty = 0;  // seconds
    int attach_towin_step = 0;
    int detach_towin_step = 0;

    MultiTouchController* mtCtrl = nullptr;
    TutorialAnimationController* tutor_animation = nullptr;  // may be missing
    GUIController* guiCtrl = nullptr;

    void check(const Complaint& report) override;
    void sceneStart() override;
    void frameUpdate() override;
    void physicsUpdate() override;

    void StartGame(GameMode mode);
    void FlipRootDetail();
    void bar(DetailController* part, Condition when) override;
    void describeOnce() override;
    const Steps& stepsOf(bool isDetaching) const { return isDetaching ? detachingSteps : attachingSteps; }

    // A tutorial leads.
    const Condition isGuided{[this] { return isTutorial(); }, "it must be a tutorial"};

    Fingers* fingers() const override;
    std::vector<Box> coveredPicture() const override;
    void turnPictureOver(float middle) override;
    std::optional<int> legWantedOf(const DetailController& part) const override;
    bool uses(const DetailController& part) const override;
    bool isOfNoUse(const DetailController& part) const override;
    bool isToBeHeld(DetailController& part, DetailController* moved) const override;

    // What stands in the way of that step of this game now.
    std::string refusalOf(int step) const { return stepsOf(isDetachingGame()).refusal(step); }

    // What keeps fingers off that part now.
    std::string refusalOf(const DetailController& part) const;
    int hindrancesFor(const DetailController& part) const override;
    // Fingers take that part, or would if nothing barred it.
    bool isForFingers(const DetailController& part) const;
    // What has to stay as it is until the next step of this game is done.
    std::vector<Condition> keptInNextStep() const;
    // All that has to hold when the next step of this game is done; after the last one, when it is won.
    std::vector<Condition> wantedInNextStep() const;

    // Whether the step of that name is the next to be done.
    bool isNext(const std::string& step) const;
    // That part would do the next step, or its share, and other parts have to be moved before: it would be a
    // wrong one.
    bool isTooEarlyFor(const DetailController& part) const;

    // The steps that it has completed by this are judged.
    void hasReached(const DetailController& part, int stateBefore) override;
    // Nothing is left to do for the next step: it counts, though no part has come to its state just now.
    void countIfDone();
    void moveDetachingProgress(int step);
    void moveAttachingProgress(int step);
    void ToggleTransparent();

    void Pause();
    void Resume();
    void Replay();
    void MainMenu();
    void ToggleTimeScale();
    float getRoundTimer() const;
    float getPenalty() const { return penalty; }

protected:
    // Write down the weapon's tables: all that follows here. A form of a weapon calls its parent's first, and
    // changes what is different. Siblings and their tables are there already.
    virtual void describe() {}

    // No shot has been fired in this game,
    Condition isUnfired;
    // and no cartridge is in the chamber, or on its way there.
    Condition isChamberEmpty;

    // What holds of the assembled weapon, and of the one that is taken apart. The steps begin from there.
    std::vector<Condition> assembled;
    std::vector<Condition> stripped;
    // These parts come off: they are all in on the assembled weapon, and all off when it is taken apart.
    void comesApart(std::initializer_list<const DetailController*> parts);
    Steps detachingSteps{"_dis", assembled};
    Steps attachingSteps{"_ass", stripped};

    // Which parts may be touched now; asked in every physics step.
    void unsetTouchingLayers();
    virtual bool CheckAllAttached();
    bool CheckAllDetached();
    bool checkDetachingProgress(int step) { return detachingSteps.holds(step); }
    bool checkAttachingProgress(int step) { return attachingSteps.holds(step); }

    void GamePenalty();
    void GameOver();
    void WinGame();
    void setTutors();

private:
    struct Barred {
        DetailController* part;
        std::vector<Condition> when;
    };
    // In the tutorial: it sits on a part that lies loose, where an earlier step has put it, and this one has
    // no use for it. A careless finger would take it off again.
    bool isToStay(const DetailController& part) const;
    // The steps so far have left it elsewhere, and the next one has nothing to do with it.
    bool isPutOnTooEarly(const DetailController& part) const;
    std::vector<Barred> barred;
    Layout layout;
    bool isDescribed = false;
    bool isToBeJudged = false;  // a step has been reported since, or all has come off, or on

    void collectDetails();
    void putInOrder(const DetailController* part);
    bool isTimed() const;
    // Loose parts that are not seen come out once a hand has let go.
    void uncoverParts();
    int sinceHeld = 0;  // so many frames has no hand held anything
    void calcFieldStripState();
    // All is done. A step has just told, or what was left after the last one has come to rest.
    void judgeWin();
    // Takes a report.
    void recordStep(std::vector<int>& sequence, int step, const std::function<bool()>& isRight);
};
