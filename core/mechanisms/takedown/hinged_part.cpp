#include "core/mechanisms/takedown/hinged_part.h"

COMPONENT(HingedPart);
COMPONENT(GasTube);
COMPONENT(HungHousing);

void HingedPart::onAllDetach() {
    if (comesOff()) {
        DetailDetachable::onAllDetach();
    } else {
        beginOn(lifted);
    }
}

void HingedPart::describe(Legs& legs) {
    constexpr float kLifted = 0.3f;  // a hand that draws it back has seldom lifted it all the way
    legs.leg(closed)
        .named("attached")
        .standing(AttachedBounds)
        .turning(blockedAngle, toAngle)
        .pose(toAngle)
        .spring(Spring::turnTo(toAngle, 3600));
    legs.leg(lifted).named("lifted").standing(AttachedBounds).turning(fromAngle, toAngle).fallingHome();
    legs.go(closed, lifted).held().below(0.1f).placed(0.8f).sound(soundOut1);
    legs.go(lifted, closed).beyond(0.9f).orFree().placed(1).letGo().sound(soundIn2);
    if (!comesOff()) return;

    constexpr float kDrawnOff = 0.25f;
    const auto isMeantOff = [this, &legs] {
        return legs.hasComeFrom(lifted) && homeSpeed > 0 && travelled() > kDrawnOff;
    };
    legs.leg(comingOff)
        .named("comingOff")
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(flight())
        .spring(Spring::toEnd(1).when(isMeantOff))
        .slidingHome(homeSpeed)
        .fallingHome();
    legs.leg(loose).loose(DetachedBounds).pose(detachedAngle);
    legs.go(lifted, comingOff).held().below(kLifted).orDrawnOut();
    legs.go(comingOff, lifted).below(0.05f).orFree().onwards();
    legs.slidesOff(comingOff, soundOut2, soundIn1);
}

void HungHousing::describe(Legs& legs) {
    HingedPart::describe(legs);
    const Condition isHung([this] { return isPinned(); }, "its pin is in");
    legs.also(lifted).spring(Spring::turnTo(fromAngle, 180));
    legs.also(closed, lifted).when(later(isLetGo));
    legs.also(lifted, closed).when(later(isLetGo));
    legs.also(lifted, comingOff).when(!isHung);
    legs.go(comingOff, lifted).anyPush().when(isHung).placed(0);
}

bool HungHousing::isAtItsPin() const {
    constexpr float kNear = 0.3f;
    return AttachedPhase == closed || AttachedPhase == lifted ||
           (AttachedPhase == comingOff && way().progress() < kNear);
}

void GasTube::describe(Legs& legs) {
    HingedPart::describe(legs);
    Condition isFree = off(boltCarrier);
    if (lever) isFree = isFree && is(lever, LockLever::open);
    legs.also(lifted).spring(Spring::turnTo(fromAngle, 180));
    legs.also(closed, lifted).when(isFree);
    legs.also(loose, comingOff).when(isFree);
}
