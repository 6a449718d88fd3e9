// The guided stripping and assembling of the Makarov pistol.
#include "weapons/pistols1/blowback/tutorial.h"

class PMTutorAnimCtrl : public BlowbackTutorial {
public:
    void onStart() override;
};

COMPONENT(PMTutorAnimCtrl);

// Lists the ghost parts and, in order, the clips of both jobs, each with the ghosts that belong to
// it. Stripping begins with the magazine and ends with the spring; assembly begins with the spring
// and ends with the magazine.
void PMTutorAnimCtrl::onStart() {
    details = {ZatvorObj, VozvratObj, MagazinObj, SkobaObj, PerevodchikObj};
    detachingSteps = {{"pm_disMagazin", {MagazinObj}},
                      {"pm_disControl", {ZatvorObj, PerevodchikObj}},
                      {"pm_disSkoba", {SkobaObj}},
                      {"pm_disZatvor", {SkobaObj, ZatvorObj, PerevodchikObj}},
                      {"pm_disSpring", {VozvratObj}}};
    attachingSteps = {{"pm_assSpring", {VozvratObj}},
                      {"pm_assZatvor", {SkobaObj, ZatvorObj}},
                      {"pm_assSafety", {PerevodchikObj}, {ZatvorObj}},
                      {"pm_assMagazin", {MagazinObj}}};
    // Comes last, so the base starts with the lists filled.
    TutorialAnimationController::onStart();
}
