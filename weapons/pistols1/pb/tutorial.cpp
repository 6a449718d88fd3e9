// The guided stripping and assembling of the PB pistol.
#include "core/game/tutorial_animation_controller.h"

// Says which ghosts belong to each step of the guided stripping and assembling. The fields hold
// the ghost objects, and onStart() gathers them into details and into the two step lists, then
// hands over to the base class, which has to find them filled.
class PBTutorCtrl : public TutorialAnimationController {
public:
    FIELD(Object*, mag);  // ghosts
    FIELD(Object*, slide);
    FIELD(Object*, silencer);
    FIELD(Object*, silencerCover);
    FIELD(Object*, grip);
    FIELD(Object*, gripBtn);
    FIELD(Object*, slideLever);
    FIELD(Object*, triggerGuard);
    FIELD(Object*, gasTube);
    FIELD(Object*, hubF);  // the rings before and behind the mesh
    FIELD(Object*, hubB);
    FIELD(Object*, gasFilter);
    FIELD(Object*, recoil);

    void onStart() override;
};

COMPONENT(PBTutorCtrl);

void PBTutorCtrl::onStart() {
    details = {mag,          slide,   silencer, silencerCover, grip,      gripBtn, slideLever,
               triggerGuard, gasTube, hubF,     hubB,          gasFilter, recoil};
    // Each step has a name and its ghosts, and the last one a second list besides. The slide
    // stands in two steps, the second and the sixth.
    detachingSteps = {{"pb_dis1", {mag}},
                      {"pb_dis2", {slide}},
                      {"pb_dis3", {silencer, silencerCover}},
                      {"pb_dis4", {grip, gripBtn, slideLever}},
                      {"pb_dis5", {triggerGuard, gasTube, hubF, hubB, gasFilter}},
                      {"pb_dis6", {slide, triggerGuard}},
                      {"pb_dis7", {silencerCover, recoil}, {silencer, grip}}};
    // Nearly the stripping list backwards, but one step shorter: the slide stands here once, and
    // the grip goes on without gripBtn.
    attachingSteps = {{"pb_ass1", {silencerCover, recoil}, {silencer, grip}},
                      {"pb_ass2", {slide}},
                      {"pb_ass3", {triggerGuard, gasTube, hubF, hubB, gasFilter}},
                      {"pb_ass4", {grip, slideLever}},
                      {"pb_ass5", {silencer, silencerCover}},
                      {"pb_ass6", {mag}}};
    TutorialAnimationController::onStart();
}
