/*
 * Drives the striker forward to where the bolt or a sear stops it, and gives a blow when it
 * arrives. At each update `findNotch` works out the stop and whether the sear holds, the base
 * class moves the striker, and `strike` looks at where it has come to. `canFire` links them:
 * cocking sets it, and the first fall uses it up. `StrikerSear` follows the trigger and the
 * striker.
 */
#include "core/mechanisms/fire_control/striker.h"

#include "core/parts/hand.h"

COMPONENT(Striker);
COMPONENT(StrikerSear);

namespace {

// Slack for comparing shares of the way, so that rounding doesn't keep the striker short of a
// notch or stop.
constexpr float kReached = 1e-4f;

}  // namespace

void Striker::workLeg(Legs& legs) {
    constexpr float kHomeSpeed = 1;
    // The fast spring works only while `sprungWhen` holds; otherwise the striker slides home
    // slowly. Under the sear and without a spring it has neither and stays where it is.
    legs.leg(inside)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .frontStop(stop, {})
        .spring(Spring::toStart(strikeSpeed).slowed().when([this] { return sprungWhen(); }))
        .spring(Spring::toStart(kHomeSpeed).when([this] { return hasSpring() || !isUnderSear(); }));
}

void Striker::describe(Legs& legs) {
    workLeg(legs);
    if (!DetachedBounds) return;
    legs.also(inside).slippingOff([this] { return !hasSpring(); });
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.drawnOff(inside, soundOut, soundIn);
}

void Striker::onAllDetach() {
    // Without `DetachedBounds` the striker has no leg outside the bolt, so it begins in it even in
    // a stripped weapon.
    if (DetachedBounds) return DetailDetachable::onAllDetach();
    onAllAttach();
}

void Striker::afterOnAllAttach() {
    uncock();
    // A striker that begins cocked must be able to fire as well, or its first fall would go
    // unnoticed.
    isCocked = canFire = beginsCocked;
}

bool Striker::isHeldBySear() const {
    // As if it were elsewhere, only one that lies drawn back there is cocked.
    if (!way().isForetold()) return isCocked;
    return way().current().number == inside && way().progress() > 0;
}

float Striker::getAttachedPercent() const {
    return AttachedPhase == inside ? getInCurrentBoundsPercentPosition(AttachedBounds) : 1;
}

void Striker::afterOnUpdate() {
    if (AttachedPhase == inside) {
        // The stop must be known before the striker is pushed back to it and moved.
        findNotch();
        // What stops it also pushes it back.
        if (getAttachedPercent() < stop) setInCurrentBoundsPercentPosition(stop, AttachedBounds);
    }
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase == inside) strike();
}

bool Striker::isDrawnPastSear() const {
    return AttachedPhase == inside &&
           curveOnBolt.at(openness()) + kReached >= shareOfPath(AttachedBounds, CockedPos->position());
}

// The bolt's stop comes first, then the sear may raise it to a notch, and last the safety adds its
// share, up to the end of the way. With the bolt at 0.2, a notch at 0.5 and a safety that draws
// back 0.1, the cocked striker rests at 0.6.
void Striker::findNotch() {
    stop = curveOnBolt.at(openness());
    if (!isUnderSear()) return uncock();
    const float notch = shareOfPath(AttachedBounds, CockedPos->position());
    const float halfNotch = HalfCockedPos ? shareOfPath(AttachedBounds, HalfCockedPos->position()) : notch;
    const float reached = std::max(getAttachedPercent(), stop) + kReached;
    // While a hand holds it, only a striker as far back as the full notch can fire; one eased
    // further forward loses its blow.
    if (touchedDown) canFire = reached >= notch;  // a hand eases it forward
    if (releasedWhen() || isPushedPastSear()) {
        isCocked = isHalfCocked = false;
        canFire &= hasSpring();
    } else if (!isCocked && reached >= notch) {
        isCocked = canFire = true;
        isHalfCocked = false;
        soundCtrl->PlaySound(soundCock);
    } else if (!isCocked && !isHalfCocked && !canFire && reached >= halfNotch) {
        isHalfCocked = true;
        soundCtrl->PlaySound(soundCock);
    }
    if (isCocked || isHalfCocked) stop = std::max(stop, isCocked ? notch : halfNotch);
    stop = std::min(stop + drawnBack(), 1.0f);
}

bool Striker::isPushedPastSear() const {
    return givesToPushWhen() && isCocked && touchedDown && draggedBy() > kHandGoesOn &&
           pushAlong(-alongPath(AttachedBounds)) > 0;
}

void Striker::strike() {
    // It counts as fallen only when it is free, out of the hand and at its stop. Clearing
    // `canFire` then keeps it from striking again at the next update.
    if (!canFire || isCocked || touchedDown || getAttachedPercent() > stop + kReached) return;
    canFire = false;
    const bool reachesCartridge = strikesWhen();
    soundCtrl->PlaySound(reachesCartridge ? soundFire : soundMissFire);
    if (reachesCartridge) cartridge->takeBlow();
}

void StrikerSear::follow() {
    // A trigger that is still pulled has slipped off it when it catches the striker anew.
    const float pressed = striker->isUnderSear() ? curveOnStriker.at(striker->getAttachedPercent()) : 0;
    // Whichever presses the sear further moves it: a pull of 0.6 wins over a striker that presses
    // 0.3. A cocked striker puts it back to its start, whatever the trigger does.
    const float drawn = striker->isCocked ? 0 : std::max(trigger->triggeredPercent, pressed);
    if (moveBoundsObj) return setInCurrentBoundsPercentPosition(drawn);
    object->setLocalEuler(glm::mix(fromAngle, toAngle, drawn));
}
