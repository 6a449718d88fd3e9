/*
 * Gives the FG 42 its own slide, selector, stock and bayonet on top of the common mechanisms. Each
 * update the slide places its sear point on the notch that the controller's rule asks for, and the
 * selector holds a new mode back until the slide is let go or forward, so the notch doesn't change
 * under a resting slide. The stock and the bayonet are described as phases with the moves allowed
 * between them.
 */
#include "weapons/fg42/parts.h"

#include "engine/scene/scene.h"

COMPONENT(fg42Slide);
COMPONENT(fg42Selector);
COMPONENT(fg42Stock);
COMPONENT(fg42Bayonet);

// The stops are set for both phases, as a slide on safe may open to a different point from its
// front notch than from fully forward. later() is needed because the controller assigns these
// rules itself.
void fg42Slide::describe(Legs& legs) {
    RearBolt::describe(legs);
    legs.also(inside).rearStop(safeStop, later(isSafe)).rearStop(closedStop, later(isShutIn));
    legs.also(onSear).rearStop(cockedSafeStop, later(isSafe)).rearStop(closedStop, later(isShutIn));
}

bool fg42Slide::isCocked() const {
    // Slack for a slide that rests a hair ahead of the notch: with the notch at 0.109 it counts as
    // cocked from just over 0.099.
    constexpr float kClear = 0.01f;
    return isInside() && getOpenPercent() > travelOf(FrontNotch) - kClear;
}

void fg42Slide::afterOnUpdate() {
    // A slide resting at 0.109 keeps its point when the rule changes to the rear notch at 0.826,
    // because 0.109 is not behind it. Once it leaves onSear the point moves.
    const Object* notch = waitsOpenWhen() ? RearNotch : FrontNotch;
    // Behind both of them it has yet to come to rest.
    if (AttachedPhase != onSear || getOpenPercent() > travelOf(notch))
        OnSearPoint->setPosition(notch->position());
    // The point is placed first, so the base update already works with the right notch.
    RearBolt::afterOnUpdate();
    // What shuts the receiver pushes it on from where its handle comes out.
    if (isInside() && isShutIn() && getOpenPercent() > closedStop)
        setInCurrentBoundsPercentPosition(closedStop, AttachedBounds);
}

// After a bulk attach or detach the selector's mode counts at once, without waiting for the slide.
void fg42Selector::afterOnAllAttach() {
    FireSelector::afterOnAllAttach();
    inForce = state;
}

void fg42Selector::afterOnAllDetach() {
    FireSelector::afterOnAllDetach();
    inForce = state;
}

void fg42Selector::afterOnUpdate() {
    FireSelector::afterOnUpdate();
    // Only single changes at the moment of release. From automatic the new mode waits until the
    // slide has run ahead of its front notch, so the next catch is the first it affects.
    const bool isLetGo = inForce == single && trigger->letsGo();
    if (state != safe && (isLetGo || !slide->isCocked())) inForce = state;
}

void fg42Stock::describe(Legs& legs) {
    LatchedPart::describe(legs);
    legs.also(latched).along(PressedBounds).spring(Spring::toStart(1)).clicking(soundRear, soundFront);
    // Pressing the button only permits this move; the stock still has to be drawn.
    legs.also(latched, unlatched).when(is(button, ReleaseButton::pressed));
    // The hand that draws at it presses its button.
    legs.go(latched, latched).held().atStart().push(-X).when(!held(button)).passTo(button);
}

void fg42Bayonet::describe(Legs& legs) {
    legs.leg(stowed).named("attached").along(StowedBounds).pose(fromAngle);
    // Counting as stowed makes in() true for either way of mounting.
    legs.leg(fixed).countsAs(stowed).named("fixed").along(FixedBounds).pose(fixedAngle);
    for (const Phase way : {stowed, fixed})
        legs.also(way).slidingHome(1).clicking(soundSeat, nullptr, soundUnseat);
    legs.leg(loose).loose(DetachedBounds).pose(carriedAngle);
    for (const Phase way : {stowed, fixed}) {
        const bool isFixed = way == fixed;
        // Coming off, it keeps the angle it had on the rifle and may go back the same way without
        // being grasped anew.
        legs.go(way, loose).held().atEnd().sound(soundOut).then([this, isFixed] { turn(isFixed); });
        legs.go(loose, way)
            .held()
            .overZone()
            .when({[this, isFixed] { return isTurned == isFixed; }, "it must be turned the other way round"})
            .placed(0.95f)
            .sound(soundIn);
    }
}

// Both fields change together: one decides which mount accepts the bayonet, the other how it lies
// in the hand.
void fg42Bayonet::turn(bool isToBeFixed) {
    isTurned = isToBeFixed;
    carriedAngle = isToBeFixed ? fixedAngle : toAngle;
}

void fg42Bayonet::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    DetailDetachable::onTouchDown(touch_position, pivot_point, touchIndex);
    if (!isOff()) return;
    // The values index the colliders of the object, so their order must match the scene.
    enum Grasp { rear, point, middle };
    const auto distanceTo = [&](Grasp place) {
        const Vec3 away = object->get<Collider>(place)->bounds().centre() - pivot_point;
        return glm::length(Vec2(away.x, away.z));
    };
    const float least = std::min(distanceTo(rear), distanceTo(point));
    // A grasp nearest the middle leaves the way as it was. With 0.20 to the rear, 0.05 to the
    // point and 0.10 to the middle, 0.05 wins and it is turned for fixing.
    if (least < distanceTo(middle)) turn(distanceTo(point) == least);
}
