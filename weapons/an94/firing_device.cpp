/*
 * Moves the whole device through a chain of strokes after a shot, and reckons the bolt carrier's
 * opening from where the device stands in its recoil, not from a clock. Fire() begins a stroke by
 * setting its stop and the carrier's trip; springs take the device to that stop, and
 * afterOnUpdate() then has goOn() choose the next stroke. Meanwhile letsHammerGo() tells the sear
 * whether another shot may fall in the present one.
 */
#include "weapons/an94/firing_device.h"

#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"
#include "weapons/an94/feed.h"
#include "weapons/an94/fire_control.h"

COMPONENT(an94Slide);
COMPONENT(an94FiringDevice);

// ---- Bolt carrier ----

void an94Slide::describe(Legs& legs) {
    Slide::describe(legs);
    const Condition isFree = off(buffer) && off(hammer);
    // The drive ends at hammerStop, not at the full travel: with hammerStop 0.8 and
    // getFiringPercent() 0.5 the carrier is sent to 0.4. To go beyond hammerStop it needs buffer
    // and hammer off.
    legs.also(inside)
        .fallingHome()
        .driven([this] { return firingDevice->getFiringPercent() * hammerStop; },
                [this] { return firingDevice->isOnFire(); })
        .rearStop(safeStop, is(safety, SlidingSwitch::on))
        .rearStop(blockedStop, {[this] { return nextCartridge->isInWay(); }, "a cartridge is in its way"})
        .rearStop(liftedStop, is(hammer, an94Hammer::comingOut))
        .rearStop(hammerStop, !isFree);
    legs.leg(comingOut).named("comingOut").along(PreAttachedBounds).tilting(1, fromAngle, liftedAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // Not only at the very end: a hand that lifts it never goes quite straight up.
    legs.go(inside, comingOut).held().beyond(0.85f).push(X + Z).when(isFree).placed(0.05f);
    legs.go(comingOut, inside).held().atStart().placed(1);
    legs.slidesOff(comingOut, soundOut, soundIn).when(isFree && in(bolt));
}

// ---- Firing device ----

void an94FiringDevice::describe(Legs& legs) {
    static constexpr float kPlay = 0.15f;
    legs.leg(home)
        .named("attached")
        .along(AttachedBounds0)
        .pose(fromAngle)
        .rearStop(mark, {[this] { return isGoingBack(); }, "a shot drives it"})
        .rearStop(kPlay, held(this))
        .spring(Spring::toEnd(recoilSpeed).slowed().when([this] { return isGoingBack(); }))
        .spring(Spring::toStart(returnSpeed).slowed());
    // A shot can find the device here too, as isConnected() allows it; the faster spring then
    // brings it home, and the stroke goes on from there.
    legs.leg(forwards)
        .named("forwards")
        .along(AttachedBounds1)
        .pose(fromAngle)
        .spring(Spring::toStart(recoilSpeed).slowed().when([this] { return isOnFire(); }))
        .spring(Spring::toStart(1));
    legs.leg(lifted).named("lifted").along(AttachedBounds2).tilting(1, fromAngle, toAngle);
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    const Condition isUncovered = off(cover) && is(coverLock, LockLever::open);
    legs.go(home, forwards).held().atStart().push(-X).when(isUncovered).sound(soundOut1);
    legs.go(forwards, home).atStart().push(X).sound(soundIn2);
    legs.go(forwards, lifted).held().atEnd();
    legs.go(lifted, forwards).held().atStart();
    legs.slidesOff(lifted, soundOut2, soundIn1).when(isUncovered);
}

float an94FiringDevice::getRecoil() const {
    return AttachedPhase == home ? getInCurrentBoundsPercentPosition(AttachedBounds0) : 0;
}

float an94FiringDevice::getFiringPercent() const {
    // The closed place may lie behind the open one: while the carrier shuts on the way back,
    // closed 0.5 and open 0.2 give 0.5 at a recoil of 0.35. Equal places, as in an empty trip,
    // mean shut and would otherwise divide by zero.
    return trip.closed == trip.open ? 0 : clamp01((getRecoil() - trip.closed) / (trip.open - trip.closed));
}

bool an94FiringDevice::letsHammerGo() const {
    switch (stroke) {
        case resting:
            return true;
        case waiting:
            // Only the first shot of a pull earns a quick second one; with the trigger held, later
            // shots wait for the returning stroke.
            return mayFireTwice;
        case returning:
            return getRecoil() <= closesWithin;
        default:
            return false;
    }
}

void an94FiringDevice::rest() {
    stroke = resting;
    trip = {};
    isFirstShot = true;
}

void an94FiringDevice::begin(Stroke next, float until, CarrierTrip itsTrip) {
    stroke = next;
    mark = until;
    trip = itsTrip;
}

void an94FiringDevice::Fire() {
    if (in(cover)() && is(coverLock, LockLever::open)()) cover->way().take(HingedPart::lifted);
    if (!isConnected() || !boltCarrier->isOnFirePosition()) return;
    onTouchUp();  // no hand holds them against a shot
    boltCarrier->onTouchUp();
    const float here = getRecoil();
    if (stroke == waiting) return begin(backwards, 1, {here, 1});
    shotAt = here;
    // Copied before the flag is cleared, or no shot would count as the first.
    mayFireTwice = isFirstShot;
    isFirstShot = false;
    const CarrierTrip opens{here, here + opensWithin};
    // With the next cartridge in its way the carrier does not get far, and the device turns round with it.
    const float reach = boltCarrier->blockedStop / boltCarrier->hammerStop;
    // With blockedStop 0.4, hammerStop 0.8, opensWithin 0.2 and a shot at 0, reach is 0.5 and the
    // device turns at 0.1. There getFiringPercent() is 0.5, which puts the carrier just at
    // blockedStop.
    if (nextCartridge->isInWay()) return begin(backwards, here + opensWithin * reach, opens);
    begin(opening, opens.open, opens);
}

void an94FiringDevice::goOn() {
    const float closed = shotAt + closesWithin;
    switch (stroke) {
        case opening:
            return begin(closing, closed, {closed, shotAt + opensWithin});
        case closing:
            return begin(waiting, closed, {});
        // A second shot leaves this stroke through Fire(), not here. Without one, the empty trip
        // keeps the carrier shut for the rest of the way.
        case waiting:
            // In slow motion it is fired some time before its bullet has left.
            if (!hammer->isReleased() && !cartridge->isFired) begin(backwards, 1, {});
            return;
        case backwards:
            stroke = returning;
            soundCtrl->PlaySound(soundBack);
            return fireShakerObj->Kick();
        default:
            return;
    }
}

void an94FiringDevice::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (!sear->isPulled()) isFirstShot = true;
    if (!isConnected()) return rest();
    if (AttachedPhase != home) return;  // the shot takes it there first
    if (isGoingBack() && way().isAtRearStop()) goOn();
    if (stroke != returning || !standsAt(AttachedBounds0)) return;
    // rest() is not used here, as it would make the next shot a first one while the trigger is
    // still held.
    stroke = resting;
    trip = {};
    soundCtrl->PlaySound(soundForward);
}
