#include "core/mechanisms/action/gas_piston.h"

#include <algorithm>

#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"

COMPONENT(GasPiston);
COMPONENT(GasRod);
COMPONENT(GasPlug);

// ---- Piston ----

void GasPiston::describe(Legs& legs) {
    constexpr float kStrokeSpeed = 3;  // units for each second, in each pass: slow enough to be seen
    constexpr float kReturnSpeed = 2;
    constexpr float kNearlyIn = 0.2f;  // the rest of the way it slides home by itself
    const Condition isFree =
        plug ? off(plug) : Condition([this] { return isUncovered(); }, "it is closed in");
    const auto isWithin = [this](float share) {
        return [this, share] { return getInCurrentBoundsPercentPosition() < share; };
    };
    legs.leg(inside)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toEnd(kStrokeSpeed).slowed().when([this] { return isOnFire; }))
        .spring(Spring::toStart(kReturnSpeed).slowed());
    if (!PreAttachedBounds) return;

    legs.leg(comingOut)
        .named("comingOut")
        .along(PreAttachedBounds)
        .pose(fromAngle)
        .spring(flight())
        .spring(Spring::toEnd(0.5f).when(isFree && isWithin(springsOut)))
        .spring(Spring::toStart(1).when((springsOut > 0 ? !isFree : Condition()) && isWithin(kNearlyIn)));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // The hand that has just put it in trembles.
    Transition& wayOut = legs.go(inside, comingOut).held().when(isFree && !legs.isPuttingOn());
    Transition& wayIn = legs.go(comingOut, inside).atStart().orFree();
    if (leavesBehind) {
        wayOut.atEnd().orDrawnOut().placed(0);
        wayIn.placed(1);
    } else {
        wayOut.atStart();
    }
    if (springsOut > 0) legs.go(inside, comingOut).notHeld().atStart().anyPush().when(isFree).placed(0.02f);
    legs.slidesOff(comingOut, soundOut, soundIn).when(isFree);
}

void GasPiston::onAllDetach() {
    if (PreAttachedBounds) return DetailDetachable::onAllDetach();
    onAllAttach();
}

void GasPiston::Fire() {
    if (plug) plug->onShot();
    if (getsGas()) takeGas();
    // What no gas drives back has no rear stop to run against: the weapon twitches at once.
    if (!isOnFire) slide->fireShakerObj->Kick();
}

void GasPiston::takeGas() {
    constexpr float kFarOut = 0.5f;
    if (AttachedPhase == inside && !isLinked() && isUncovered()) way().take(comingOut);
    if (AttachedPhase == inside) isOnFire = !plug || plug->AttachedPhase == GasPlug::open;
    if (AttachedPhase == comingOut && (!isLinked() || getInCurrentBoundsPercentPosition() > kFarOut))
        blowOff();
}

void GasPiston::afterOnUpdate() {
    if (slide->touchedDown && (isOnFire || isAboutToFire()))
        slide->onTouchUp();  // no hand holds it against a shot
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase == inside && isLinked() && slide->isInside()) slide->pushedToEnd(slidePusher);
}

void GasPiston::onCheckState() {
    DetailDetachable::onCheckState();
    if (!isOnFire || !way().isAtRearStop()) return;
    // Further open it is out of reach, unless the piston itself has taken it there.
    constexpr float kClosed = 0.1f;
    isOnFire = false;
    const bool isInReach = slide->getOpenPercent() < kClosed || slide->standsAt(slidePusher);
    if (isLinked() && slide->isInside() && isInReach) slide->Fire();
}

bool GasPiston::isAboutToFire() const {
    const auto* cartridge = object->scene().findOne<FeedingEmmiter>();
    const bool isInWay =
        AttachedPhase == inside && isLinked() && (!plug || plug->AttachedPhase == GasPlug::open);
    return cartridge && cartridge->isShotUnderWay() && isInWay && getsGas();
}

bool GasPiston::isLinked() const {
    return std::ranges::all_of(rod, [](const DetailDetachable* each) { return each->AttachedPhase == 0; });
}

// ---- Rod ----

void GasRod::describe(Legs& legs) {
    constexpr float kAtRest = 0.1f;
    const bool leavesFromRest = same(PreAttachedBounds->position(), AttachedBounds->position());
    legs.leg(seated).named("attached").along(AttachedBounds).pose(fromAngle).spring(Spring::toStart(2));
    legs.leg(comingOut).named("comingOut").along(PreAttachedBounds).pose(toAngle).slidingHome(homeSpeed);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    const Condition isPistonAtRest(
        [this] {
            return piston->isOff() ||
                   (piston->AttachedPhase == 0 && piston->getInCurrentBoundsPercentPosition() < kAtRest);
        },
        "the piston must be home");
    Transition& out = legs.go(seated, comingOut).held().when(isPistonAtRest).sound(soundOut1);
    Transition& in = legs.go(comingOut, seated).atStart().when(isPistonAtRest).letGo().sound(soundIn2);
    homeSpeed > 0 ? in.orFree() : in.held();
    if (leavesFromRest) {
        out.atStart();
        in.placed(0).letsGo = false;  // a hand that presses it back trembles first
    } else {
        out.beyond(0.6f).push(Z).orDrawnOut();
        in.placed(0.9f);
    }
    legs.drawnOff(comingOut, soundOut2, soundIn1);
}

void GasRod::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase == seated && piston->AttachedPhase == 0) pushedToEnd(rodPusher);
}

// ---- Plug ----

void GasPlug::describe(Legs& legs) {
    constexpr float kSpeed = 0.1f;
    constexpr float kTapped = 0.5f;     // drawn out further it is no longer turned
    constexpr float kLongTouch = 1.6f;  // so many seconds' passes draw one out that a tap turns
    const bool hasTwoSettings = shutAngle != kNoAngle;
    const float speed = hasTwoSettings ? glm::length(alongPath(AttachedBounds)) / kLongTouch : kSpeed;
    const auto seat = [&](Phase is, const char* name, const Vec3& angles) {
        legs.leg(is)
            .named(name)
            .along(AttachedBounds)
            .tilting(0, angles, toAngle)
            .whileHeld(Spring::toEnd(speed))
            .spring(Spring::toStart(speed));
        legs.go(is, comingOut).held().atEnd().sound(soundOut1);
    };
    seat(open, "attached", fromAngle);
    if (hasTwoSettings) seat(shut, "shut", shutAngle);
    legs.leg(comingOut)
        .named("comingOut")
        .along(PreAttachedBounds)
        .pose(toAngle)
        .spring(flight())
        .slidingHome(homeSpeed);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    if (hasTwoSettings) {
        legs.go(open, shut).onRelease().below(kTapped).sound(soundChange);
        legs.go(shut, open).onRelease().below(kTapped).sound(soundChange);
    }
    Transition& home = legs.go(comingOut, open).atStart().placed(1).letGo().sound(soundIn2);
    homeSpeed > 0 ? home.orFree() : home.held();
    legs.slidesOff(comingOut, soundOut2, soundIn1).when(!is(piston, GasPiston::comingOut));
}

void GasPlug::onShot() {
    if (AttachedPhase == comingOut) blowOff();
}
