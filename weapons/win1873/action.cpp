#include "weapons/win1873/action.h"

#include "core/parts/workbench.h"

#include <algorithm>

COMPONENT(win1873Lever);
COMPONENT(win1873Jam);
COMPONENT(win1873LeverLock);
COMPONENT(win1873Geared);
COMPONENT(win1873Pivot);
COMPONENT(win1873Carrier);
COMPONENT(win1873DustCover);
COMPONENT(win1873Gate);

// ---- Lever ----

void win1873Lever::describe(Legs& legs) {
    constexpr float kSpeed = 180;
    constexpr float kNearlyShut = 0.03f;  // as it stands when it is let go
    const Question isNearlyClosed = [this] { return getPercent() < 0.5f; };
    const Question closes = [this] { return closesWhen(); };
    for (const Phase each : {closed, open}) {
        legs.leg(each)
            .countsAs(closed)
            .named(each == closed ? "attached" : "open")
            .standing(AttachedBounds)
            .turning(fromAngle, toAngle)
            .frontStop(jammedAt, later(jamsWhen))
            .rearStop(lockedAt, later(lockedWhen))
            .frontStop(keptOutAt, later(lockedWhen))
            .spring(Spring::turnTo(fromAngle, kSpeed).when(isNearlyClosed && closes))
            .spring(Spring::turnTo(restAngle, kSpeed / 2).when(isNearlyClosed))
            .spring(Spring::turnTo(toAngle, kSpeed / 2));
    }
    legs.leg(leaving).named("leaving").along(AttachedBounds).pose(toAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(closed, open).atEnd().orFree().sound(soundOpen);
    legs.go(open, closed).held().atStart().sound(soundClose);
    legs.go(open, closed).notHeld().below(kNearlyShut).sound(soundClose);
    // A hand that draws it straight down closes it a little, or hasn't opened it all the way.
    for (const Phase each : {closed, open})
        legs.go(each, leaving).held().beyond(0.85f).orOnwards().when(later(comesOffWhen)).placed(0.1f);
    legs.go(leaving, open).held().atStart();
    legs.slidesOff(leaving, soundOut, soundIn);
}

void win1873Lever::afterOnUpdate() {
    constexpr float kGives = 0.015f;
    openedTo = jamsWhen() ? std::max(openedTo, getPercent()) : getPercent();
    jammedAt = openedTo - kGives;
    DetailDetachable::afterOnUpdate();
}

float win1873Lever::getPercent() const {
    return AttachedPhase == closed ? getFromToAnglePercentRotation(1) : 0;
}

void win1873Jam::describe(Legs& legs) {
    const Condition isJammed([this] { return lever->isJammed(); }, "it is jammed");
    legs.leg(none).named("none").pose(fromAngle);
    legs.leg(stuck).named("stuck").pose(fromAngle);
    legs.go(none, stuck).anyPush().when(isJammed).sound(soundJam);
    legs.go(stuck, none).anyPush().when(!isJammed);
}

// ---- What goes with it ----

void win1873Geared::describe(Legs& legs) {
    WorkingPin::describe(legs);
    // Put on otherwise, a link would throw the bolt to and fro.
    legs.also(loose, 0).then([this] { turn(); });
}

void win1873Geared::afterOnUpdate() {
    WorkingPin::afterOnUpdate();
    if (AttachedPhase == 0) turn();
}

void win1873Carrier::describe(Legs& legs) {
    constexpr float kNearlyIn = 0.1f;  // let go there it would look as if it were in
    legs.leg(inside).named("attached").along(LiftBounds).pose(fromAngle).driven([this] { return raised; });
    legs.leg(leaving).named("leaving").along(AttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(inside, leaving).held().atStart();
    legs.go(leaving, inside).atStart();
    legs.go(leaving, inside).notHeld().below(kNearlyIn).orFree();
    legs.drawnOff(leaving, soundOut, soundIn);
}

void win1873Carrier::afterOnUpdate() {
    constexpr float kLifts = 0.71f;   // from there on the opening lever lifts it,
    constexpr float kRaised = 0.93f;  // a little before its end all the way;
    constexpr float kLowers = 0.3f;   // and from here on the closing one lowers it,
    constexpr float kDown = 0.05f;    // until it is down here
    const float opened = lever();
    raised = std::max(raised, (opened - kLifts) / (kRaised - kLifts));
    raised = std::clamp(raised, 0.0f, clamp01((opened - kDown) / (kLowers - kDown)));
    DetailDetachable::afterOnUpdate();
}

void win1873DustCover::describe(Legs& legs) {
    legs.leg(0).named("shut").along(moveBoundsObj).pose(fromAngle).clicking(soundClose, soundOpen);
}

void win1873DustCover::afterOnUpdate() {
    DetailFixed::afterOnUpdate();
    if (isPushed()) pushedToEnd(pusher);
}

// ---- Loading gate ----

void win1873Gate::describe(Legs& legs) {
    constexpr float kSpring = 2;
    const Condition isFull([this] { return tube->isFull() && liftedShell->state != ShellLifter::empty; },
                           "it is full");
    legs.leg(idle).named("idle").standing(MouthBounds).pose(toAngle);
    legs.leg(inPort)
        .named("inPort")
        .along(PortBounds)
        .pose(toAngle)
        .frontStop(fullAt, isFull)
        .spring(Spring::toStart(kSpring).when(!isFull && [this] { return isPutIn; }))
        .spring(Spring::toEnd(kSpring));
    legs.go(inPort, idle).atStart().letGo().then([this] { land(); });
    legs.go(inPort, idle).atEnd().then([this] { leave(); });
}

void win1873Gate::onGameStart() {
    TubePort::onGameStart();
    if (game->isFiringGame()) liftedShell->giveBack();
}

void win1873Gate::land() {
    if (liftedShell->state != ShellLifter::empty) tube->put();
    liftedShell->giveBack();
    soundCtrl->PlaySound(soundBulletIn);
}

void win1873Gate::afterOnUpdate() {
    if (state == idle && opensFully() && liftedShell->state == ShellLifter::resting) {
        way().take(inPort);
        setInCurrentBoundsPercentPosition(0.05f);
        liftedShell->take();
    }
    TubePort::afterOnUpdate();
    if (state != inPort || liftedShell->state != ShellLifter::resting) return;
    const float in = 1 - getInCurrentBoundsPercentPosition();
    liftedShell->setInCurrentBoundsPercentPosition(1 - in);
    tube->pressFromMouth(in);
}
