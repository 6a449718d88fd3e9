/*
 * Moves the slide of the M1918A2 and what hangs on it. The slide is the master: bolt, lock and
 * link follow its place through curves, the charging handle and the slide push each other while
 * the hammer pin joins them, and the gas regulator and the buffer set the pace. Each part
 * describes its paths first and then corrects its place after each update, so the base class's
 * update has to run at the right point of each method. The hammer pin is the key to taking it
 * apart, as it lets go of both the handle and the bolt.
 */
#include "weapons/bar1918a2/action.h"

#include <cmath>

#include "core/parts/workbench.h"
#include "engine/scene/scene.h"
#include "weapons/bar1918a2/fire_control.h"

COMPONENT(barGasTube);
COMPONENT(barGasRegulator);
COMPONENT(barBuffer);
COMPONENT(barCharger);
COMPONENT(barPinHammer);
COMPONENT(barSlide);
COMPONENT(barBolt);

// ---- What sets its pace ----

float barGasTube::getDrawnPercent() const {
    // The path after the first is the straight one. On it the progress counts, later paths give 1
    // and earlier ones 0.
    const int straight = firstPath() + 1;
    return AttachedPhase == straight ? way().progress() : AttachedPhase > straight ? 1 : 0;
}

void barGasRegulator::describe(Legs& legs) {
    constexpr float kToggleSpeed = 360;
    // The order must match the enum State, because the index becomes the leg and the state picks
    // the stroke and pace. Going on from the last, (2 + 1) % 3 leads back to small.
    const std::pair<const char*, const Vec3&> openings[] = {
        {"small", fromAngle}, {"medium", MidAngle}, {"large", toAngle}};
    constexpr int kCount = std::size(openings);
    for (int i = 0; i < kCount; ++i) {
        const auto& [name, angle] = openings[i];
        legs.leg(i).named(name).pose(angle).spring(Spring::turnTo(angle, kToggleSpeed));
        legs.go(i, (i + 1) % kCount).held().letGo().sound(soundToggle);
    }
}

// stroke() and slowPace() index without a check of their own, so lists with fewer than three
// entries are reported here.
void barGasRegulator::check(const Complaint& report) {
    DetailFixed::check(report);
    if (strokes.size() <= large || slowPaces.size() <= large) report("it has three openings");
}

void barBuffer::describe(Legs& legs) {
    legs.leg(0)
        .along(moveBoundsObj)
        .pose(fromAngle)
        .spring(Spring::toEnd(throwSpeed).slowed().when([this] { return isActuatorOnFire; }))
        .spring(Spring::toStart(returnSpeed).slowed())
        .clicking(soundActuatorHit, nullptr);
}

void barBuffer::afterOnAllAttach() {
    DetailFixed::afterOnAllAttach();
    isActuatorOnFire = false;
}

// The flag is dropped at the rear stop, which hands the weight from the throwing spring to the
// returning one. isHome() turns true after the whole trip.
void barBuffer::afterOnUpdate() {
    DetailFixed::afterOnUpdate();
    if (way().isAtRearStop()) isActuatorOnFire = false;
}

// ---- Slide ----

void barSlide::describe(Legs& legs) {
    const Spring homeward = Spring::toStart(2).when([this] { return drawnHome(); });
    // The base has to lay its paths first, since also() below adds springs to paths that exist.
    OpenBolt::describe(legs);
    for (const int travel : {inside, onSear})
        legs.also(travel).spring(homeward);
    legs.leg(leaving).named("leaving").along(AttachedBounds1).pose(fromAngle).spring(homeward);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(inside, leaving).held().atStart().when(later(canLeave));
    legs.go(leaving, inside).atStart().orFree();
    legs.drawnOff(leaving, soundOut, soundIn);
}

bool barSlide::isLed() const {
    return OpenBolt::isLed() || charger->isDrawing();
}

void barSlide::endRecoil() {
    OpenBolt::endRecoil();
    buffer->FireActuator();
}

void barSlide::afterOnUpdate() {
    // Taken before the base moves the slide, so that the step of this frame can be cut down.
    const float before = getOpenPercent();
    // In slow motion the weight behind it can be seen to pace it; at full speed that would be too coarse.
    const bool isPaced = fireControl->isSlow() && game->timeScaleLevel == 0;
    OpenBolt::afterOnUpdate();
    if (!isInside() || touchedDown) return;
    if (isPaced && !standsAt(AttachedBounds) && !way().isAtRearStop()) {
        // Keeps a share of the step: from 0.50 to 0.60 with a pace of 0.4 it ends at 0.54. At home
        // and at the rear stop it is left alone.
        const float now = glm::mix(before, getOpenPercent(), gasRegulator->slowPace());
        setInCurrentBoundsPercentPosition(now, AttachedBounds);
    }
    if (charger->isDrawing()) pushedToEnd(charger->charger2slidePusher);
}

// ---- Charging handle and hammer pin ----

void barCharger::describe(Legs& legs) {
    WindingPart::describe(legs);
    for (const int path : {firstPath(), lastPath()})
        legs.also(path).spring(Spring::toStart(1).when(held(pinHammer)));
    legs.also(firstPath()).clicking(soundForward, soundBack).pushedBack([this] {
        return isTakenAlong() ? slide : nullptr;
    });
    legs.also(lastPath(), firstPath()).orFree();
    // The handle can pass on to its last path, out of the weapon, only once the pin is off.
    legs.also(firstPath(), lastPath()).when(off(pinHammer));
}

bool barCharger::isDrawing() const {
    return way().isDrawn() && AttachedPhase == seated && in(pinHammer)();
}

void barCharger::afterOnUpdate() {
    WindingPart::afterOnUpdate();
    // A handle under the finger isn't pushed, so the hand wins over the closing slide.
    if (AttachedPhase == seated && !touchedDown && isTakenAlong()) pushedToStart(slide2chargerPusher);
}

bool barCharger::isTakenAlong() const {
    return slide->isInside() && in(pinHammer)();
}

void barPinHammer::describe(Legs& legs) {
    static constexpr float kSeat = 0;
    // The hand that holds it finds the hole, with the charging handle, if that is in.
    const Condition meetsHole(
        [this] { return isAtHole() || (way().isForetold() && holdsSlide() && !charger->isOff()); },
        "it must stand at its hole in the receiver");
    WorkingPin::describe(legs);
    // Away from the hole the stop lies at 0, so the pin can't be drawn at all.
    legs.also(seated).rearStop(kSeat, !meetsHole);
    legs.also(loose, seated).when(meetsHole);
}

bool barPinHammer::isAtHole() const {
    constexpr float kPlay = 0.04f;
    // With the hole at 0.30 the slide may stand between 0.26 and 0.34. The handle must be forward
    // too.
    return slide->isInside() && std::abs(slide->getOpenPercent() - removeHammerPinPos) < kPlay &&
           charger->isForward();
}

bool barPinHammer::holdsSlide() const {
    return slide->isInside() && in(hammer)() && (touchedDown || isOnItsWay());
}

void barPinHammer::afterOnUpdate() {
    constexpr float kSpeed = 2;  // of the slide's travel, for each second
    // Brings the slide to the hole at a limited speed, from 0.80 to 0.30 in a quarter of a second,
    // unless a finger holds the slide. It happens before the pin's own update, which then finds
    // the slide in its new place.
    if (holdsSlide() && !slide->touchedDown) {
        const float place = moveTowards(slide->getOpenPercent(), removeHammerPinPos, kSpeed * kFrameTime);
        slide->setInCurrentBoundsPercentPosition(place, slide->AttachedBounds);
    }
    WorkingPin::afterOnUpdate();
}

// ---- Bolt ----

bool barBolt::isLinked() const {
    // A pin drawn halfway still links them, as only a pin that is off breaks the joint.
    return slide->isInside() && !pinHammer->isOff();
}

void barBolt::describe(Legs& legs) {
    WindingPart::describe(legs);
    legs.also(seated).driven([this] { return isLinked() ? curveOnSlide.at(slide->getOpenPercent()) : 0; },
                             !off(slide));
}

void barBolt::afterOnUpdate() {
    constexpr float kHangSpeed = 360;
    WindingPart::afterOnUpdate();
    // Linked, the lock follows the slide; seated but unlinked, it follows the bolt's own travel;
    // out of the weapon it takes the curve's value at 1. Read after the base update, so that the
    // travel is this frame's.
    const float back = isLinked() ? slide->getOpenPercent() : AttachedPhase == seated ? travelled() : 1;
    leverObj->setFromToAnglePercentRotation(1, curveLeverOnSlide.at(back));
    if (isLinked()) {
        linkObj->LookToPointRotate(linkLookTo->position());
    } else {
        // With nothing to aim at, the link swings to its end angle at a steady speed and doesn't
        // jump there.
        linkObj->SpringRotate(kHangSpeed * kFrameTime, linkObj->toAngle);
    }
}
