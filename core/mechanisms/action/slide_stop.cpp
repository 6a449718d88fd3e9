#include "core/mechanisms/action/slide_stop.h"

COMPONENT(SlideStop);

void SlideStop::describe(Legs& legs) {
    constexpr float kLeverSpeed = 180;
    legs.leg(lowered)
        .named("lowered")
        .pose(toAngle)
        .spring(Spring::turnTo(toAngle, kLeverSpeed))
        .whileHeld(Spring::turnTo(toAngle, kLeverSpeed));
    legs.leg(raised).countsAs(seated).named("raised").pose(fromAngle).spring(
        Spring::turnTo(fromAngle, kLeverSpeed));

    legs.go(lowered, raised)
        .notHeld()
        .when({[this] { return isLifted(); }, "something must lift it"})
        .sound(soundOnSlideStop);
    legs.go(lowered, raised)
        .when({[this] {
                   return slide->isWorking() && slide->isBehindSlideStop() && !hasLetSlideGo &&
                          raisedByHandWhen();
               },
               "a hand must raise it while the slide is behind it"})
        .letGo()
        .sound(soundPush)
        .then([this] { isPushedUp = true; });
    legs.go(raised, lowered)
        .held()
        .when({[this] { return goesDownByHand; }, "a hand must be able to press it down"})
        .sound(soundPush)
        .then([this] {
            isPushedUp = false;
            hasLetSlideGo = true;
        });
    legs.go(raised, lowered)
        .notHeld()
        .sound(soundPush)
        .when({[this] {
                   return !isLifted() && (dropsUnderSlide || !isUnderSlide()) && !isPushedUp && !staysWhen();
               },
               "nothing may lift it, and no slide rest on it"});
    if (PinBounds) describePin(legs);
}

void SlideStop::describePin(Legs& legs) {
    legs.also(lowered).standing(PinBounds);
    legs.also(raised).standing(PinBounds);
    Leg& drawn = legs.leg(comingOut)
                     .named("comingOut")
                     .along(PinBounds)
                     .whileHeld(Spring::toEnd(pinSpeed))
                     .spring(Spring::toStart(pinSpeed));
    if (drawnAngle == kNoAngle) {
        drawn.pose(toAngle);
    } else {
        drawn.tilting(1, toAngle, drawnAngle);
    }
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.go(lowered, comingOut)
        .held()
        .when({[this] { return !hasLetSlideGo; }, "it must not just have let the slide go"})
        .placed(0)
        .sound(soundPushOut)
        .anyPush();  // the hand that holds it may follow it out of the frame
    legs.go(comingOut, lowered).notHeld().atStart().sound(soundIn);
    legs.drawnOff(comingOut, soundOut, soundPutIn).anyPush().placed(1).letGo();
}

void SlideStop::keeps(RailSlide& slideOnPin, const Condition& mayDraw) {
    const Condition isOnWay = is(this, comingOut);
    const Condition isAtMark([&slideOnPin] { return slideOnPin.isAtMark(); },
                             "the slide must stand at its mark");
    const Condition isNearMark([&slideOnPin] { return slideOnPin.isNearMark(); },
                               "the slide must stand near its mark");
    slideOnPin.way().also(RailSlide::inside, RailSlide::onRails).when(off(this));
    slideOnPin.way()
        .also(RailSlide::inside)
        .rearStop(slideOnPin.takeDownMark,
                  !in(this) && Condition([this] { return stopsAtMark; }, "it stops the slide at its mark"));
    slideOnPin.drawnHomeWhen = isOnWay;
    slideOnPin.drawnToMarkWhen = isOnWay || (in(this) && held(this) && mayDraw &&
                                             [this] { return !isRaised() && !hasLetSlideGo; } && isNearMark);
    // The hand that wants it out draws the slide there: what keeps it from that is in the way, too.
    const Condition isToBeDrawn([this] { return way().isForetold(); }, "a hand draws it there");
    way().also(lowered, comingOut).when(isAtMark || isToBeDrawn).when(isAtMark || (mayDraw && isNearMark));
    goesOn().when(isNearMark);
}

void SlideStop::afterOnStart() {
    const auto* seat = object->parent()->get<DetailDetachable>();
    if (seat && !holdsWhen.isSaid()) holdsWhen = in(seat);
}

void SlideStop::onAllDetach() {
    if (PinBounds) {
        DetailDetachable::onAllDetach();
    } else {
        onAllAttach();
    }
}

bool SlideStop::isLifted() const {
    const bool isByFollower =
        goesWithFollower && cartridge->isSourceEmpty() && cartridge->state != BulletEmmiter::magazin;
    return holdsWhen() &&
           (liftedWhen() || (isByFollower && (!slide->isWorking() || slide->isBehindSlideStop())));
}

bool SlideStop::isUnderSlide() const {
    return holdsWhen() && slide->isWorking() && slide->standsAt(slide->OnSlideStopPoint);
}

void SlideStop::check(const Complaint& report) {
    DetailDetachable::check(report);
    if (!slide->standsAt(slide->AttachedBounds)) return;  // it lies on the table
    const Vec3 backwards = alongPath(slide->AttachedBounds);
    const Vec3 travel = slide->OnSlideStopPoint->position() - slide->object->position();
    const Vec3 face = cartridge->ZatvorBulletPos->position() + travel;
    if (glm::dot(face - cartridge->RightMagazinBounds->position(), backwards) < 0)
        report("it holds the slide ahead of the magazine's lips, where that takes no cartridge along");
}

void SlideStop::onCheckState() {
    isPushedUp = isPushedUp && isRaised() && slide->isWorking() && !isUnderSlide();
    hasLetSlideGo = hasLetSlideGo && touchedDown;
    DetailDetachable::onCheckState();
    const bool isInItsWay = slide->isHeldOpen || slide->isBehindSlideStop();
    slide->isHeldOpen = isRaised() && slide->isWorking() && isInItsWay;
}
