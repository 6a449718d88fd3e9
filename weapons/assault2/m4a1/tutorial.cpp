/*
 * Guides the player through stripping and assembling by pairing each animation with the ghosts it
 * shows. The lists are filled first and the base class then starts with them.
 */
#include "weapons/assault2/m4a1/tutorial.h"

COMPONENT(m4a1TutorAnimationCtrl);

void m4a1TutorAnimationCtrl::onStart() {
    details = {MagazinObj, LowerObj,   BackPinObj,    SpringObj, HandlerObj,
               SlideObj,   StrikerObj, StrikerPinObj, BoltObj,   BoltPinObj};
    detachingSteps = {{"m4a1_dis1", {MagazinObj}},
                      {"m4a1_dis2", {HandlerObj, SlideObj}},
                      {"m4a1_dis3", {BackPinObj, LowerObj}},
                      {"m4a1_dis4", {LowerObj, SpringObj}},
                      {"m4a1_dis5", {HandlerObj, SlideObj, BoltObj, BoltPinObj, StrikerObj}},
                      {"m4a1_dis6", {SlideObj, BoltObj, BoltPinObj, StrikerObj, StrikerPinObj}}};
    // Runs the stripping backwards but has one step fewer: m4a1_dis2, which moves only the handle
    // and the carrier, has no counterpart.
    attachingSteps = {{"m4a1_ass1", {SlideObj, BoltObj, BoltPinObj, StrikerObj, StrikerPinObj}},
                      {"m4a1_ass2", {HandlerObj, SlideObj, BoltObj, BoltPinObj, StrikerObj}},
                      {"m4a1_ass3", {LowerObj, SpringObj}},
                      {"m4a1_ass4", {BackPinObj, LowerObj}},
                      {"m4a1_ass5", {MagazinObj}}};
    TutorialAnimationController::onStart();
}
