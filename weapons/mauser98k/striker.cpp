#include "weapons/mauser98k/striker.h"

COMPONENT(mauser98kStriker);
COMPONENT(mauser98kSafety);
COMPONENT(mauser98kSleeve);

namespace {

constexpr int kAlongBore = 0;

}  // namespace

// ---- Striker ----

void mauser98kStriker::describe(Legs& legs) {
    constexpr float kScrewing = 0.05f;  // units for each second
    const Condition isBoltOut = off(bolt);
    workLeg(legs);
    legs.leg(unscrewing)
        .named("unscrewing")
        .along(UnscrewBounds)
        .tilting(kAlongBore, fromAngle, UnScrewAngle)
        .whileHeld(Spring::toEnd(kScrewing))
        .spring(Spring::toStart(kScrewing));
    legs.leg(slidingOut).named("slidingOut").along(RemoveBounds).pose(UnScrewAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(inside, unscrewing).held().anyPush().when(isBoltOut).placed(0.05f).sound(soundScrew);
    legs.go(unscrewing, inside).notHeld().atStart().placed(1);
    legs.go(unscrewing, slidingOut).held().atEnd().placed(0.05f);
    legs.go(slidingOut, unscrewing).held().atStart().placed(0.95f).letGo().sound(soundScrew);
    legs.drawnOff(slidingOut, soundOut, soundIn).when(isBoltOut);
}

// ---- Safety ----

void mauser98kSafety::describe(Legs& legs) {
    constexpr float kTurning = 180;  // degrees for each second
    constexpr float kHalfWay = 0.5f;
    const Condition isSleeveOff = off(sleeve);
    const Condition isCocked([this] { return striker->isCocked; }, "the striker must be cocked");
    const Condition isBoltClosed(
        [this] { return bolt->AttachedPhase == TurnBolt::closed && bolt->getLift() < 0.1f; },
        "the bolt must be closed");
    const auto turn = [&](Phase at, const char* name, const Vec3& from, const Vec3& to) -> Leg& {
        return legs.leg(at).named(name).standing(AttachedBounds).lever(kAlongBore, from, to);
    };
    upright = (fromAngle + toAngle) / 2.0f;
    turn(fire, "attached", fromAngle, upright)
        .rearStop(kBlocked, !isCocked)
        .spring(Spring::turnTo(fromAngle, kTurning));
    turn(middle, "middle", upright, toAngle)
        .rearStop(kUpright, !isBoltClosed)
        .spring(Spring::turnTo(upright, kTurning));
    turn(safe, "safe", upright, toAngle).spring(Spring::turnTo(toAngle, kTurning));
    legs.leg(comingOff).named("comingOff").along(AttachedBounds).pose(upright);
    legs.leg(loose).loose(DetachedBounds).pose(upright);

    legs.go(fire, middle).held().beyond(kHalfWay).when(isCocked).letGo().sound(soundToggle);
    legs.go(middle, comingOff).held().anyPush().when(isSleeveOff).placed(0.1f);
    legs.go(middle, fire).held().atStart().letGo().sound(soundToggle);
    legs.go(middle, safe).held().beyond(kHalfWay).when(isBoltClosed).letGo().sound(soundToggle);
    legs.go(safe, middle).held().below(kHalfWay).letGo().sound(soundToggle);
    legs.go(comingOff, middle).atStart().letGo().sound(soundIn);
    legs.go(comingOff, loose).held().atEnd().sound(soundOut);
    legs.go(loose, comingOff).held().overZone().placed(0.95f);
}

float mauser98kSafety::getDrawing() const {
    constexpr float kTurnedOver = 0.8f;
    switch (AttachedPhase) {
        case fire:
            return way().progress();
        case middle:
        case safe:
            return glm::mix(1.0f, kTurnedOver, way().progress());
        default:
            return 0;
    }
}

// ---- Sleeve ----

void mauser98kSleeve::describe(Legs& legs) {
    const Condition isPieceOn([this] { return in(cockingPiece)() && !cockingPiece->touchedDown; },
                              "the cocking piece is on");
    legs.leg(seated).named("attached").along(AttachedBounds).pose(fromAngle).driven([this] {
        return striker->AttachedPhase == Striker::inside ? striker->getAttachedPercent() : 1;
    });
    legs.leg(pushedIn).named("pushedIn").along(RemoveBounds).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    legs.go(seated, pushedIn).anyPush().when(off(striker) && !isPieceOn).placed(0);
    legs.go(pushedIn, seated).anyPush().when(isPieceOn);
    legs.go(pushedIn, loose).held().atEnd().when(off(cockingPiece)).sound(soundOut);
    legs.go(loose, pushedIn)
        .held()
        .overZone()
        .when(is(safety, mauser98kSafety::middle))
        .placed(0.95f)
        .sound(soundIn);
}

DetailController* mauser98kSleeve::handsOnTo() const {
    return striker->isOff() ? static_cast<DetailController*>(cockingPiece) : striker;
}

void mauser98kSleeve::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (!touchedDown || AttachedPhase != seated || !bolt->isOff()) return;
    // The striker must be held back.
    if (safety->AttachedPhase == mauser98kSafety::fire) safety->way().take(mauser98kSafety::middle);
    ToggleTouchToOther(handsOnTo());
}
