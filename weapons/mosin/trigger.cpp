/*
 * Places the trigger at rest by what presses on its sear, and lets a finger that pulls it
 * rearwards carry the bolt out.
 */
#include "weapons/mosin/trigger.h"

#include <algorithm>

#include "core/parts/hand.h"

COMPONENT(MosinTrigger);

Vec3 MosinTrigger::restAngle() const {
    // A cocking piece that has fallen lies over the sear, and keeps it down.
    constexpr float kUnderPiece = 0.65f;
    const bool isSearDown = bolt->AttachedPhase == TurnBolt::closed &&
                            cockingPiece->AttachedPhase == Striker::inside && !cockingPiece->isCocked;
    // Never more than the trigger's own travel: pulled by 0.3 it rests at 0.3, by 0.9 at 0.65.
    const float byPiece = isSearDown ? std::min(triggeredPercent, kUnderPiece) : 0;
    const float byBolt = bolt->AttachedPhase == TurnBolt::comingOut
                             ? curveOnBolt.at(bolt->getInCurrentBoundsPercentPosition(bolt->AttachedBounds2))
                             : 0;
    // The larger of the two wins. At 0 the trigger lies at toAngle.
    return glm::mix(toAngle, fromAngle, std::max(byPiece, byBolt));
}

void MosinTrigger::afterOnUpdate() {
    Trigger::afterOnUpdate();
    drawBolt();
}

void MosinTrigger::drawBolt() {
    constexpr float kFullyPulled = 0.99f;
    constexpr float kInReach = 0.5f;  // of the way out
    // A bolt that a finger already holds is left to that finger.
    if (!touchedDown || triggeredPercent < kFullyPulled || bolt->touchedDown || draggedBy() < kHandDraws)
        return;
    const Object* path = bolt->AttachedBounds2;
    const bool isAtStop = bolt->AttachedPhase == TurnBolt::drawn && bolt->way().isAtRearStop();
    const bool isPassing = state == pulled && bolt->AttachedPhase == TurnBolt::comingOut &&
                           bolt->getInCurrentBoundsPercentPosition(path) < kInReach;
    if (!isAtStop && !isPassing) return;
    // A pull that does not point along the way out changes nothing.
    if (pushAlong(alongPath(path)) <= 0) return;
    // From the stop the bolt must enter its way out before the finger passes over to it.
    if (isAtStop) bolt->way().take(TurnBolt::comingOut);
    ToggleTouchToOther(bolt);
}
