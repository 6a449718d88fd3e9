// The guided stripping and assembling of the silenced Stechkin.
#include "weapons/pistols1/blowback/tutorial.h"

class APBTutorialAnimationController : public BlowbackTutorial {
public:
    FIELD(Object*, TrubkaObj);   // tube,
    FIELD(Object*, PrikladObj);  // stock,
    FIELD(Object*, GlushakObj);  // silencer

    void onStart() override;
};

COMPONENT(APBTutorialAnimationController);

void APBTutorialAnimationController::onStart() {
    // Each part named in a step below is also in this list.
    details = {ZatvorObj,      VozvratObj, MagazinObj, SkobaObj,
               PerevodchikObj, TrubkaObj,  PrikladObj, GlushakObj};
    // The clip names and their order repeat the detaching steps of APBGameController::describe(),
    // so a step added, moved or renamed there has to be changed here as well.
    detachingSteps = {{"apb_dis_mag", {MagazinObj}},
                      {"apb_dis_check", {ZatvorObj, PerevodchikObj}},
                      {"apb_dis_silencer", {GlushakObj}},
                      {"apb_dis_stock", {PrikladObj}},
                      {"apb_dis_zatvor", {SkobaObj, ZatvorObj, PerevodchikObj}},
                      {"apb_dis_vozvrat", {VozvratObj}},
                      {"apb_dis_tube", {TrubkaObj}}};
    // These follow the attaching steps of the game in the same way, from the tube to the magazine.
    attachingSteps = {{"apb_ass_tube", {TrubkaObj}},
                      {"apb_ass_vozvrat", {VozvratObj}},
                      {"apb_ass_zatvor", {SkobaObj, ZatvorObj}},
                      {"apb_ass_predohr", {PerevodchikObj}, {ZatvorObj}},
                      {"apb_ass_stock", {PrikladObj}},
                      {"apb_ass_silencer", {GlushakObj}},
                      {"apb_ass_mag", {MagazinObj}}};
    // The lists are filled before this call, so that the base start finds them complete.
    TutorialAnimationController::onStart();
}
