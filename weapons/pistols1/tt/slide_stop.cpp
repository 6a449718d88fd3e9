/*
 * Moves the slide stop and its clip, and decides when the lever holds the slide open. The axle
 * goes in only where the barrel's link lies in its zone, and entering draws slide and barrel into
 * place; it comes out only with the clip open. While seated, the lever turns between its low angle
 * and highest, which limitRise() takes from the slide's place before each base update.
 * setUpStoper() picks the seated leg from the magazine, and the slide asks isStoperReleased()
 * before it passes.
 */
#include "weapons/pistols1/tt/slide_stop.h"

#include "weapons/pistols1/tt/game.h"

COMPONENT(ttSlideStop);
COMPONENT(ttSlideStopSpring);

// ---- Slide stop ----

void ttSlideStop::describe(Legs& legs) {
    highest = offStopAngle;
    const auto canComeOut = [this] { return !standsAt(attachBounds->child(0)); };
    const auto canGoIn = [this] { return !standsAt(attachBounds); };
    const auto isClipOpen = is(weapon().slideStopSpringObj, ttSlideStopSpring::opened);
    const auto isClipClosed = [isClipOpen] { return !isClipOpen(); };
    const auto seated = [&](int number, const char* name) -> Leg& {
        return legs.leg(number)
            .named(name)
            .along(attachBounds)
            .turning(toAngle, highest)
            .spring(Spring::toStart(0.1f).when(canGoIn));
    };
    // The lever sinks only when the slide is off the stop and the clip is closed, so taking the
    // magazine out does not drop an open slide.
    seated(not_pushed_by_mag, "not_pushed_by_mag")
        .spring(Spring::turnTo(toAngle, 720).when([this, isClipClosed] {
            return !weapon().slideObj->stayOnZaderjka && isClipClosed();
        }));
    seated(pushed_by_mag, "pushed_by_mag").spring(Spring::turnTo(highest, 720));
    legs.leg(predetached)
        .named("predetached")
        .along(attachBounds)
        .turning(toDetachAngle, toAttachAngle)
        .whileHeld(Spring::toEnd(0.1f).when(canComeOut))
        .spring(Spring::toEnd(0.1f).when(canComeOut));
    legs.leg(detached).loose(detachBounds).pose(toDetachAngle);

    legs.go(predetached, not_pushed_by_mag).atEnd().push(Z).sound(soundAttach).letGo();
    legs.go(predetached, detached).atStart().push(X).push(-Z).sound(soundDisconnect);
    legs.go(detached, predetached)
        .overZone()
        .onceAway()
        .push(Z)
        .push(-X)
        .when([this] {
            const ttBarrel& barrel = *weapon().barrelObj;
            return weapon().slideObj->state != ttSlide::detached &&
                   barrel.AttachedPhase != ttBarrel::detached &&
                   ConnectZone->bounds().contains(barrel.BarrelLinkObj->object->position());
        })
        .sound(soundConnect)
        .then([this] { weapon().slideObj->OnSlideStopPreConnect(); });
    for (const int from : {pushed_by_mag, not_pushed_by_mag}) {
        legs.go(from, predetached).atStart().push(-Z).when(isClipOpen).sound(soundPreDisconnect);
    }
}

void ttSlideStop::onUpdate() {
    limitRise();
    StatefulPart::onUpdate();
}

void ttSlideStop::limitRise() {
    const Vec3 start = slideStopZone->position();
    const Vec3 way = slideStopZone->child(0)->position() - start;
    // The share is the notch's progress along the zone: with a way of (4, 0, 0) and a point 1 past
    // the start, it is 4 / 16 = 0.25. The zone and its child must lie apart, or this divides by
    // zero.
    const float share = glm::dot(SlideStopPoint->position() - start, way) / glm::dot(way, way);
    highest = blend(offStopAngle, onStopAngle, share);
    if (isSeated() && object->localEuler().y > highest.y) object->setLocalEuler(highest);
}

void ttSlideStop::setUpStoper() {
    if (!isSeated()) return;
    const ttMagazine& magazine = *weapon().magazineObj;
    // A full magazine put in while the slide rests on a lifted lever keeps it lifted, so changing
    // magazines does not close the slide.
    const bool isHeldUp = state == pushed_by_mag && weapon().slideObj->stayOnZaderjka;
    const bool isLifted = magazine.state == ttMagazine::attached && (magazine.ammo_size == 0 || isHeldUp);
    way().take(isLifted ? pushed_by_mag : not_pushed_by_mag);
}

bool ttSlideStop::isStoperReleased() const {
    // Rounding forgives a small remainder: with a low angle of 10, a lever at 10.4 lets the slide
    // pass and one at 10.6 does not.
    return roundEven(object->localEuler().y) <= offStopAngle.y;
}

// ---- The clip that keeps it in ----

void ttSlideStopSpring::describe(Legs& legs) {
    const auto isStopIn = [this] { return weapon().slideStopObj->isSeated(); };
    // Past the middle the clip leaves the finger and its spring finishes the move. With the stop
    // out, the springs are off too, so the clip just follows the hand without a sound.
    const auto snap = [this, isStopIn](const Clip* clip) {
        return [this, isStopIn, clip] {
            if (!isStopIn()) return;
            onTouchUp();
            soundCtrl->PlaySound(clip);
        };
    };
    legs.leg(closed)
        .named("closed")
        .along(moveBoundsObj)
        .pose(toAngle)
        .spring(Spring::toStart(1).when(isStopIn));
    legs.leg(opened)
        .named("opened")
        .along(moveBoundsObj)
        .pose(toAngle)
        .spring(Spring::toEnd(1).when(isStopIn));
    legs.go(closed, opened).held().beyond(0.5f).anyPush().then(snap(soundOpen));
    legs.go(opened, closed).held().below(0.5f).anyPush().then(snap(soundClose));
}
