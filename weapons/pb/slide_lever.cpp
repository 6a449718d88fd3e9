/*
 * The lever goes from seated through halfOut to loose, and the safety decides where the end of the
 * first leg leads. While it is seated, its tip is kept turned to a point on the slide.
 */
#include "weapons/pb/slide_lever.h"

#include "engine/scene/scene.h"
#include "weapons/pb/game.h"

COMPONENT(pbSlidePusher);

void pbSlidePusher::describe(Legs& legs) {
    constexpr float kSpeed = 0.25f;
    const auto isSafetyOff = is(weapon().safetyObj, DecockingSafety::off);
    legs.leg(seated)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(kSpeed))
        .spring(Spring::toStart(kSpeed));
    legs.leg(halfOut)
        .named("halfOut")
        .along(PreAttachedBounds)
        .pose(toAngle)
        .spring(Spring::toStart(2 * kSpeed));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // This move and the next start from the same end and split on the safety: off, the lever goes
    // on to halfOut; on, it stays seated and moves the slide.
    legs.go(seated, halfOut).held().atEnd().when(isSafetyOff).placed(0.05f).sound(soundOut1);
    // On safe it takes the slide along, as far as that goes.
    legs.go(seated, seated).held().atEnd().anyPush().when(!isSafetyOff).then([this] {
        TippingSlide& slide = *weapon().slideObj;
        // The position is a share of AttachedBounds, which fits only a slide that is inside.
        if (slide.isInside())
            slide.setInCurrentBoundsPercentPosition(slide.way().nextTowards(slide.safetyStop, 1),
                                                    slide.AttachedBounds);
    });
    legs.go(halfOut, seated).atStart().letGo().sound(soundIn2);
    legs.drawnOff(halfOut, soundOut2, soundIn1)
        .when(isSafetyOff)
        .when(off(weapon().gripObj))
        .when({[this] { return weapon().slideObj->isWorking(); }, "the slide must be on"});
}

void pbSlidePusher::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    // Once the lever is half out or loose, its angle is left to the pose of its leg.
    if (AttachedPhase == seated && weapon().slideObj->isWorking())
        turnPointTowards(tipPoint, LookToPoint->position());
}
