// The guided stripping and assembling of the Stechkin machine pistol.
#include "weapons/pistols1/blowback/tutorial.h"

class APSTutorialAnimationController : public BlowbackTutorial {
public:
    void onStart() override;
};

COMPONENT(APSTutorialAnimationController);

void APSTutorialAnimationController::onStart() {
    // Each part named in the steps below is listed here too.
    details = {ZatvorObj, VozvratObj, MagazinObj, SkobaObj, PerevodchikObj};
    // A part may come up in several steps: the slide is in the second for clearing the chamber and
    // in the third for coming off.
    detachingSteps = {{"aps_disMagazin", {MagazinObj}},
                      {"aps_disControl", {ZatvorObj, PerevodchikObj}},
                      {"aps_disZatvor", {SkobaObj, ZatvorObj, PerevodchikObj}},
                      {"aps_disSpring", {VozvratObj}}};
    attachingSteps = {{"aps_assSpring", {VozvratObj}},
                      {"aps_assZatvor", {SkobaObj, ZatvorObj}},
                      {"aps_assSafety", {PerevodchikObj}, {ZatvorObj}},
                      {"aps_assMagazin", {MagazinObj}}};
    // Comes last, so that the base start finds the parts and both step lists filled.
    TutorialAnimationController::onStart();
}
