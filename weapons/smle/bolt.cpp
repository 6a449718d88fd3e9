/*
 * Works the Lee-Enfield's bolt head, and lets the cocking piece act on bolt and trigger. The head
 * turns up only to let the bolt out, and is unscrewed only when the bolt is off the rifle.
 */
#include "weapons/smle/bolt.h"

#include <cmath>

COMPONENT(smleBoltHead);
COMPONENT(smleBoltHammer);
COMPONENT(smleBolt);
COMPONENT(smleTrigger);

bool smleBoltHead::isAtWayOut() const {
    constexpr float kNear = 0.05f;  // of the way out
    if (bolt->isOff()) return false;
    return std::abs(bolt->shareOfPath(bolt->AttachedBounds2, bolt->way().position())) < kNear;
}

// A closed bolt locked by the half-cocked piece is freed by drawing that piece fully back, so this
// move is offered; otherwise there is none.
std::optional<ClipMove> smleBolt::broughtIntoReachBy() const {
    if (way().current().number != closed || !cockingPiece->isHalfCocked) return std::nullopt;
    return ClipMove{.part = cockingPiece, .leg = Striker::inside, .fraction = 1};
}

Vec3 smleTrigger::restAngle() const {
    constexpr float kDrawn = 0.25f;
    // Half cocked, the piece is also hardly drawn, so restAngle has to rule that notch out
    // separately.
    const bool isForward = cockingPiece->AttachedPhase == Striker::inside && !cockingPiece->isCocked &&
                           cockingPiece->getAttachedPercent() < kDrawn;
    return isForward && !cockingPiece->isHalfCocked ? firedAngle : toAngle;
}

void smleBoltHead::describe(Legs& legs) {
    constexpr int kAlongBore = 0;
    constexpr float kTurning = 180;     // degrees,
    constexpr float kScrewing = 0.1f;   // and units for each second
    constexpr float kMeant = 0.25f;     // of a turn so short that a finger hardly moves
    constexpr float kDrawnOff = 0.05f;  // units: a hand that only holds it trembles
    const Condition isFree([this] { return isAtWayOut(); }, "the bolt must be drawn right back");
    legs.leg(onRail)
        .named("attached")
        .standing(AttachedBounds)
        .lever(kAlongBore, fromAngle, toAngle)
        .spring(Spring::turnTo(fromAngle, kTurning));
    legs.leg(turnedUp)
        .named("turnedUp")
        .standing(AttachedBounds)
        .lever(kAlongBore, fromAngle, toAngle)
        .spring(Spring::turnTo(toAngle, kTurning));
    legs.leg(unscrewing)
        .named("unscrewing")
        .along(AttachedBounds)
        .tilting(kAlongBore, toAngle, DetachedAngle)
        .whileHeld(Spring::toEnd(kScrewing))
        .spring(Spring::toStart(kScrewing));
    legs.leg(loose).loose(DetachedBounds).pose(DetachedAngle);

    // A quarter of the turn is enough: the hand is let go and the spring finishes it. Back down,
    // the switch comes below 0.75.
    legs.go(onRail, turnedUp).held().beyond(kMeant).letGo().sound(soundOpen);
    legs.go(turnedUp, onRail).held().below(1 - kMeant).when(isFree).letGo().sound(soundClose);
    legs.go(turnedUp, unscrewing).held().anyPush().when(off(bolt)).placed(0.05f);
    legs.go(unscrewing, turnedUp).notHeld().atStart().sound(soundClose);
    // Unscrewed, it waits for the hand to draw it off, or to let it go.
    legs.go(unscrewing, loose)
        .held()
        .atEnd()
        .when(
            {[this] { return !touchedDown || glm::length(drag()) > kDrawnOff; }, "the hand must draw it off"})
        .sound(soundOut);
    // Put on at 0.95 and let go, it is screwed in by its spring, and at the start it passes to
    // turnedUp.
    legs.go(loose, unscrewing).held().overZone().when(off(bolt)).placed(0.95f).letGo().sound(soundIn);
}
