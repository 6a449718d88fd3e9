#include "core/mechanisms/action/lifted_carrier.h"

#include "engine/scene/scene.h"

COMPONENT(LiftedCarrier);
COMPONENT(RecoilRod);
COMPONENT(ReceiverCover);

// A hand that draws it out lifts it no higher than it must: from there on drawing is enough. So much of the
// turn is left then.
constexpr float kLiftedFar = 0.6f;

// ---- Bolt carrier ----

void LiftedCarrier::describe(Legs& legs) {
    Slide::describe(legs);
    legs.also(inside).fallingHome();
    const Condition isSafe = is(selector, FireSelector::safe);
    if (hammer) legs.also(inside).rearStop(hammerStop, isSafe && is(hammer, SearedHammer::free));
    legs.also(inside).rearStop(safeStop, isSafe);
    legs.leg(lifted)
        .named("lifted")
        .standing(PreAttachedBounds)
        .turning(liftedAngle, fromAngle)
        .fallingHome();
    legs.leg(comingOut)
        .named("comingOut")
        .along(PreAttachedBounds)
        .pose(liftedAngle)
        .spring(Spring::toEnd(2).when(legs.isBeingTakenOff()))
        .slidingHome(slideInSpeed)
        .fallingHome();
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    const Condition isUncovered = off(cover) && off(recoilSpring);
    // Not at the very end: a hand that lifts it never goes quite straight up.
    legs.go(inside, lifted).held().beyond(0.95f).push(Z).when(isUncovered).placed(0.7f);
    legs.go(lifted, inside).held().beyond(0.95f).placed(1).sound(soundIn2);
    legs.go(lifted, comingOut).held().below(0.05f);
    legs.go(lifted, comingOut).held().below(kLiftedFar).onwards();
    legs.go(lifted, comingOut).onRelease().when(legs.isBeingTakenOff());  // nothing holds it up there
    legs.go(comingOut, lifted).held().below(0.1f).onwards();
    legs.slidesOff(comingOut, soundOut, soundIn1)
        .when(bolt ? isUncovered && (in(bolt) || off(bolt)) : isUncovered);
    // Lowered into the receiver, its handle pushes down the lever of a selector that is on safe.
    legs.also(comingOut, lifted).then([this] {
        if (selector->fireMode() != FireMode::safe) return;
        Legs& lever = selector->way();
        lever.take(lever.at(FireSelector::automatic) ? FireSelector::automatic : FireSelector::single);
    });
}

bool LiftedCarrier::isSprung() const {
    return isWorking() && (recoilSpring->pushesCarrier() || isPushedShut());
}

bool LiftedCarrier::isDrawnBack() const {
    return !isOff() && getOpenPercent() > safeStop + 0.01f;
}

void LiftedCarrier::endRecoil() {
    Slide::endRecoil();
    if (!recoilSpring->isOff() || !standsAt(AttachedBounds->child(0))) return;
    cover->knock();
    if (isThrownUp && way().isAllowed(*way().route(inside, lifted).front())) overrun(lifted, 0.5f);
}

// ---- Recoil spring ----

float RecoilRod::getPress() const {
    if (cover->isOff()) return 0;
    const bool isPushed = cover->AttachedPhase == HingedPart::closed && cover->touchedDown;
    return isPushed ? pressedByHand : pressedByCover.at(cover->travelled());
}

void RecoilRod::describe(Legs& legs) {
    legs.leg(seated)
        .named("attached")
        .along(AttachedBounds)
        .pose(toAngle)
        .driven([this] { return getPress(); }, [this] { return getPress() > 0; })
        .spring(Spring::toStart(1));
    legs.leg(lifted)
        .named("lifted")
        .standing(PreAttachedBounds)
        .turning(fromAngle, toAngle)
        .spring(Spring::turnTo(toAngle, 180))
        .fallingHome();
    legs.leg(comingOut)
        .named("comingOut")
        .along(PreAttachedBounds)
        .pose(fromAngle)
        .slidingHome(homeSpeed)
        .fallingHome();
    legs.leg(loose).loose(DetachedBounds).pose(detachedAngle);

    legs.go(seated, lifted).held().beyond(0.6f).push(Z).orDrawnOut().placed(0.7f);
    // The hand that lifts it goes a little to and fro: that doesn't put it back.
    legs.go(lifted, seated)
        .beyond(0.95f)
        .orFree()
        .when(
            {[this] { return !touchedDown || way().hasComeFrom(comingOut); }, "a hand must be putting it in"})
        .placed(1)
        .letGo()
        .sound(soundIn2);
    legs.go(lifted, comingOut).held().below(0.05f).sound(soundOut1);
    legs.go(lifted, comingOut).held().below(kLiftedFar).onwards().sound(soundOut1);
    legs.go(comingOut, lifted).below(0.1f).orFree().onwards();
    legs.slidesOff(comingOut, soundOut2, soundIn1)
        .when(off(cover) && in(boltCarrier))
        .when(
            {[this] { return pushesOnWayIn || !boltCarrier->isDrawnBack(); }, "the carrier must be forward"});
}

// ---- Cover ----

void ReceiverCover::describe(Legs& legs) {
    HingedPart::describe(legs);
    const Condition isHeldDown = in(recoilSpring);
    const auto isNearlyShut = [this] { return getFromToAnglePercentRotation(1) > fallsShutFrom; };
    legs.also(lifted)
        .spring(Spring::turnTo(toAngle, 180).when(isHeldDown && isNearlyShut))
        .spring(Spring::turnTo(fromAngle, 180));
    legs.also(lifted, closed).when(isHeldDown);
    if (!comesOff()) return;
    legs.also(loose, comingOff)
        .when((in(boltCarrier) || off(boltCarrier)) && (in(recoilSpring) || off(recoilSpring)));
}
