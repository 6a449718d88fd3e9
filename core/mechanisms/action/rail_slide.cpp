/*
 * Takes a slide from its travel in the frame out onto the rails and off, and lets springs or a
 * hand on another part move it there. An insert such as a barrel reads the slide's opening on each
 * update and places itself by it while both are on the weapon. A lever can fill in the question
 * that the rail springs of the slide ask, and so draws it home or keeps it out. Before a spring
 * pushes the slide out again, it must have stood at home for a number of updates.
 */
#include "core/mechanisms/action/rail_slide.h"

#include "core/parts/workbench.h"

#include "engine/scene/scene.h"

COMPONENT(RailSlide);
COMPONENT(SlideInsert);
COMPONENT(TakeDownLever);

// ---- Slide ----

void RailSlide::describe(Legs& legs) {
    constexpr float kSpeed = 1;
    constexpr float kCreep = 0.3f;
    constexpr float kNearlyHome = 0.15f;
    Slide::describe(legs);
    const auto isDrawnHome = [this] { return drawnHomeWhen(); };
    const auto isDrawnToMark = [this] { return !isFireback && drawnToMarkWhen(); };
    const auto onWayToMark = [this] { return way().nextTowards(takeDownMark, kSpeed); };
    legs.also(inside).driven(onWayToMark, isDrawnToMark);
    // With `relaxedAt` at 0.08 the spring creeps the slide out from 0 to 0.08 and leaves it there.
    // The next condition needs the opposite of `isPushedOut`, so the two creeping springs never
    // pull against each other.
    const auto isPushedOff = [this] { return isPushedOut() && getRailPercent() < relaxedAt; };
    // Left a little short of home it would look as if it were in.
    const auto isNearlyHome = [this] { return !isPushedOut() && getRailPercent() < kNearlyHome; };
    legs.leg(onRails)
        .named("onRails")
        .along(RailBounds)
        .pose(fromAngle)
        .whileHeld(Spring::toStart(kSpeed).when(isDrawnHome))
        .spring(Spring::toStart(kSpeed).when(isDrawnHome))
        .spring(Spring::toEnd(kCreep).when(isPushedOff))
        .spring(Spring::toStart(kCreep).when(isNearlyHome));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    const Condition isSprung([this] { return (hasArrived() || way().isForetold()) && isPushedOut(); },
                             "a spring must push it");
    legs.go(inside, onRails).atStart().when(held(this) || isSprung);
    legs.go(onRails, inside).atStart();
    legs.drawnOff(onRails, soundOut, soundIn).placed(0.97f);
}

void RailSlide::afterOnUpdate() {
    const bool staysHome = AttachedPhase == inside && hasArrived();
    // The memory of a shot ends when the slide stays home after arriving, is touched or comes off.
    // With `relaxesAfterShot` that also ends the push of the spring.
    comesFromShot = comesFromShot && !staysHome && !touchedDown && !isOff();
    Slide::afterOnUpdate();
    // Counts updates at home without a break; a single one away from there starts it again from 0.
    updatesAtHome = AttachedPhase == inside && standsAt(AttachedBounds) ? updatesAtHome + 1 : 0;
}

// It is seen there for a frame, and chambers its cartridge, before a spring pushes it out again.
bool RailSlide::hasArrived() const {
    // With a multiplier of 4 the fifth update in a row at home is the first that counts as
    // arrived.
    return updatesAtHome > game->UpdateMultiplier;
}

void RailSlide::endRecoil() {
    Slide::endRecoil();
    comesFromShot = true;
}

bool RailSlide::isPushedOut() const {
    return sprungWhen() && relaxedAt > 0 && (comesFromShot || !relaxesAfterShot);
}

float RailSlide::getRailPercent() const {
    return foundIn() == onRails ? getInCurrentBoundsPercentPosition(RailBounds) : isOff() ? 1 : 0;
}

bool RailSlide::isAtMark() const {
    constexpr float kNear = 0.02f;
    return AttachedPhase == inside && std::abs(getOpenPercent() - takeDownMark) < kNear;
}

bool RailSlide::isNearMark() const {
    constexpr float kBehind = 0.2f;
    // The test is one-sided: with a mark of 0.3 any opening below 0.5 will do. On the rails the
    // extra 0.02 lets a slide that rests at `relaxedAt` count as near.
    return AttachedPhase == inside ? getOpenPercent() < takeDownMark + kBehind
                                   : getRailPercent() < relaxedAt + 0.02f;
}

// ---- Barrel and recoil spring ----

void SlideInsert::describe(Legs& legs) {
    RailPart::describe(legs);
    legs.also(inside).tilting(1, fromAngle, toAngle);
    // Both passages need the slide off the frame, since until then `afterOnUpdate` sets the
    // insert's place by the slide.
    legs.also(inside, loose).when(off(slide));
    legs.also(loose, inside).when(off(slide));
}

void SlideInsert::afterOnStart() {
    game->bar(this, !off(this) && !off(slide));
}

void SlideInsert::afterOnUpdate() {
    if (isOff() || slide->isOff()) return RailPart::afterOnUpdate();
    const float travel = slide->isInside() ? slide->getOpenPercent() : 0;
    setInCurrentBoundsPercentPosition(leftBy(travel), PlayBounds);
    // `lockedTravel` has to be above 0 because the next line divides by it. With 0.1, a slide open
    // by 0.05 shows the barrel half dropped.
    const bool drops = droppedAngle != kNoAngle && lockedTravel > 0;
    object->setLocalEuler(drops ? glm::mix(fromAngle, droppedAngle, clamp01(travel / lockedTravel))
                                : fromAngle);
}

float SlideInsert::leftBy(float travel) const {
    // With `lockedTravel` at 0.1, an opening of 0.1 gives 0, 0.55 gives 0.45 / 0.9 = 0.5, and 1
    // gives 1. The locked share must stay below 1, or the divisor is 0.
    return std::max(0.0f, travel - lockedTravel) / (1 - lockedTravel);
}

Vec3 SlideInsert::leftBehindOn(int leg, float fraction) const {
    if (isOff() || slide->isOff()) return Vec3(0);
    const float now = getInCurrentBoundsPercentPosition(PlayBounds);
    // The shift from where it lies now to where it would lie: from 0.5 to 0.2 of the play is -0.3
    // of that path. On other legs than `inside` the slide has it at its seat, at 0.
    return alongPath(PlayBounds) * (leftBy(leg == RailSlide::inside ? fraction : 0) - now);
}

// ---- Lever ----

void TakeDownLever::keeps(DetailDetachable& part, RuleOf<Question>& drawnHomeWhen) {
    // The conditions capture `part` by reference, so it has to live as long as they are asked.
    constexpr int kHome = 0;
    constexpr int kWayOut = 1;
    const std::string inTheWay = part.object->name + " is in its way";
    const Condition isClosed = is(this, locked);
    const Condition isHome = !is(&part, kWayOut);
    const Condition isNearHome = isHome || Condition(
                                               [this, &part] {
                                                   constexpr float kTouching = 0.01f;
                                                   return part.way().progress() < reach + kTouching;
                                               },
                                               inTheWay);
    // A part that has changed to leg 1 but still stands at its start does not block the lever.
    const Condition isOut([isHome, &part] { return !isHome() && part.way().progress() > 0; }, inTheWay);
    const Condition isTurned([this] { return way().isLed(); }, "a hand must turn " + object->name);
    // The part can start out only while no hand turns the lever, and is drawn home only while one
    // does, so the two cannot work against each other.
    part.way().also(kHome, kWayOut).when(is(this, open) && !isTurned);
    part.way().also(kWayOut).frontStop(reach, isClosed);
    drawnHomeWhen = is(this, open) && isTurned && !isHome && isNearHome;
    stopAt(blockedAngle, isOut);
    // With `reach` at 0.15 the lever closes on a part that is home or less than 0.16 out; at 0.3
    // it stays open.
    way().also(open, locked).when(isNearHome);
}
