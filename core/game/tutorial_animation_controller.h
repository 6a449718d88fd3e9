// The base of each weapon's tutorial: shows step by step what is to be done, with a text, and with ghosts of
// the parts that go the way the parts themselves have to go.
#pragma once

#include "core/game/clip_player.h"
#include "engine/scene/component.h"

class GameController;

class TutorialAnimationController : public Component {
public:
    // What the ghosts do in each clip; see TutorClip::parse.
    FIELD(std::vector<std::string>, clips);

    void check(const Complaint& report) override;
    void frameUpdate() override;

    virtual void onStart();
    // Show what to do when so many steps have been done.
    virtual void setDetachingStepAnimation(int step);
    virtual void setAttachingStepAnimation(int step);

    // The clips of all steps, in their order.
    std::vector<TutorClip> detachingClips() const { return clipsOf(detachingSteps); }
    std::vector<TutorClip> attachingClips() const { return clipsOf(attachingSteps); }

protected:
    struct Step {
        const char* clip;
        std::vector<Object*> ghosts;         // the ones that are shown
        std::vector<Object*> carriers = {};  // ... and what only carries them, unseen
    };
    // A weapon fills these before it calls `onStart`.
    std::vector<Object*> details;  // all ghosts
    std::vector<Step> detachingSteps;
    std::vector<Step> attachingSteps;

    void SetRendersActivity(bool isDisable);
    void StopAnimation();

private:
    void show(const std::vector<Step>& steps, int step, bool isDetaching);
    TutorClip clipNamed(const std::string& name) const;
    std::vector<TutorClip> clipsOf(const std::vector<Step>& steps) const;

    GameController* game = nullptr;
    ClipPlayer player;
};
