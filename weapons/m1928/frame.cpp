/*
 * Draws the frame off in two stages, latched and freed, with the sear as a stop between them. The
 * trigger can lead it: a finger that has pulled it and draws on is handed over to the frame, and
 * the trigger stays back until the frame is let go.
 */
#include "weapons/m1928/frame.h"

#include "core/parts/hand.h"
#include "engine/scene/scene.h"

COMPONENT(m1928Frame);
COMPONENT(m1928FrameTrigger);
COMPONENT(m1928FrameSafety);
COMPONENT(m1928FrameSelector);

void m1928Frame::describe(Legs& legs) {
    static constexpr float kSear = 0.5f;
    constexpr float kPulled = 0.6f;
    // Pulled to 0.6 the trigger clears the sear. The frame passes half way when passesSear holds
    // as well.
    const Condition isSearDown([this] { return trigger->triggeredPercent >= kPulled; },
                               "the trigger must be pulled");
    legs.leg(latched).named("attached").along(AttachedBounds).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(freed)
        .named("freed")
        .along(AttachedBounds)
        .pose(fromAngle)
        .rearStop(kSear, !(isSearDown && later(passesSear)));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // The catch frees the frame beyond 0.1 and takes it back below 0.08. At 0.09 it keeps the
    // phase it has, so it doesn't flicker between the two.
    legs.go(latched, freed).held().beyond(0.1f).sound(soundOut);
    legs.go(freed, latched).held().below(0.08f).placed(0).letGo().sound(soundLock);
    legs.drawnOff(freed, soundOut, soundIn);
}

Vec3 m1928FrameTrigger::restAngle() const {
    constexpr float kPulled = 0.95f;
    return drawsFrame ? glm::mix(toAngle, fromAngle, kPulled) : OpenBoltTrigger::restAngle();
}

void m1928FrameTrigger::afterOnUpdate() {
    OpenBoltTrigger::afterOnUpdate();
    if (!frame->touchedDown) drawsFrame = false;
    const Vec3 off = normalised(alongPath(frame->AttachedBounds));
    const float drawn = glm::dot(drag(), off);
    // Follows the finger until the trigger is pulled, so just the movement after that counts:
    // pulled at 0.3 and now at 0.5, it has drawn 0.2.
    if (state != pulled) pulledAt = drawn;
    // A hand that only trembles keeps the trigger.
    if (!touchedDown || frame->touchedDown || frame->AttachedPhase != m1928Frame::freed ||
        drawn - pulledAt < kHandTells)
        return;
    ToggleTouchToOther(frame);
    drawsFrame = true;
}
