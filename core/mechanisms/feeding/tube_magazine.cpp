#include "core/mechanisms/feeding/tube_magazine.h"

#include <algorithm>
#include <limits>

#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(TubeMagazine);
COMPONENT(TubePort);
COMPONENT(ShellLifter);
COMPONENT(ShellCarrier);

namespace {

constexpr int kAcross = 1;
constexpr float kSpring = 2;  // units for each second

}  // namespace

// ---- Tube ----

void TubeMagazine::describe(Legs& legs) {
    legs.leg(empty).named("empty");
    legs.leg(loaded).named("loaded");
}

void TubeMagazine::onUpdate() {
    press(pressed);
    pressed = 0;
}

void TubeMagazine::put() {
    const int before = standing();
    AddOne();
    soundCtrl->PlaySound(soundIn);
    reached(before);
}

void TubeMagazine::take() {
    const int before = standing();
    RemoveOne();
    pressed = 1;  // the one that leaves still lies in front of them
    soundCtrl->PlaySound(soundOut);
    reached(before);
}

// ---- Port ----

void TubePort::describe(Legs& legs) {
    const Condition isFull([this] { return tube->isFull(); }, "it is full");
    const Condition isLoaded([this] { return !tube->isEmpty(); }, "there are cartridges in it");
    const Condition isOpen([this] { return opensWhen(); }, "its port must be open");
    const Condition passes([this] { return passesWhen(); }, "something keeps it from the tube");
    legs.leg(idle).named("idle").standing(MouthBounds).pose(toAngle);
    const Question goesIn = [this] { return isPutIn && !tube->isFull() && passesWhen(); };
    legs.leg(inPort)
        .named("inPort")
        .along(PortBounds)
        .tilting(kAcross, toAngle, fromAngle)
        .spring(Spring::toStart(kSpring).when(goesIn))
        .spring(Spring::toEnd(kSpring));
    legs.leg(inMouth)
        .named("inMouth")
        .along(MouthBounds)
        .pose(toAngle)
        .frontStop(fullAt, isFull)
        .spring(Spring::toStart(kSpring).when(goesIn))
        .spring(Spring::toEnd(kSpring));

    legs.go(inPort, inMouth).atStart().orOnwards().when(passes);
    legs.go(inMouth, inPort).atEnd().orOnwards();
    legs.go(inMouth, idle).atStart().letGo().then([this] { tube->put(); });
    // One shell moves into its new place before it leaves the old one: else the weapon is empty for a moment.
    const auto comeOut = [this] { tube->take(); };
    if (givesBack)
        legs.go(idle, inMouth).held().push(X).when(isLoaded && isOpen && passes).placed(0.05f).then(comeOut);
    legs.go(inPort, idle).atEnd().then([this] { leave(); });
}

void TubePort::leave() {
    const Object* out = PortBounds->child(0);
    if (touchedDown) return putIntoHand(out);
    drop(out, normalised(out->position() - PortBounds->position()));
}

void TubePort::AddOne() {
    isPutIn = true;
    changeLeg(*way().at(inPort));
    setInCurrentBoundsPercentPosition(0.95f);
    object->setLocalEuler(fromAngle);
    soundCtrl->PlaySound(soundBulletIn);
}

bool TubePort::allowTouch() const {
    return state != idle || (opensWhen() && givesBack && !tube->isEmpty());
}

void TubePort::onGameStart() {
    CartridgePort::onGameStart();
    const bool isFiring = game->isFiringGame();
    tube->Reload(isFiring ? tube->capacity() : game->startsLoaded() ? 1 : 0);
    if (!isFiring) return;
    if (isChamberedToFire) cartridge->OnZatvor();
    bulletPoolObj->RespawnFixedBullets(true);
}

void TubePort::afterOnUpdate() {
    CartridgePort::afterOnUpdate();
    isPutIn &= state != idle;
    if (state == idle && spillsWhen() && !tube->isEmpty()) {
        way().take(inMouth);
        tube->take();
    }
    showCartridge(state != idle);
    if (state == inMouth) tube->pressFromMouth(1 - getInCurrentBoundsPercentPosition());
}

// ---- Lifter ----

void ShellLifter::describe(Legs& legs) {
    const Condition comes([this] { return isReady && takesWhen() && seatedWhen() && !tube->isEmpty(); },
                          "the action must be worked, with shells in the tube");
    legs.leg(empty).named("empty").along(AttachedBounds).pose(fromAngle);
    legs.leg(arriving)
        .named("arriving")
        .along(AttachedBounds)
        .tilting(kAcross, fromAngle, toAngle)
        .spring(Spring::toEnd(speed).slowed())
        .whileHeld(Spring::toEnd(speed).slowed());
    legs.leg(resting).named("resting").along(AttachedBounds).pose(toAngle);
    legs.go(empty, arriving).anyPush().when(comes).placed(0).then([this] {
        isReady = false;
        tube->take();
        layOutCartridges();
    });
    legs.go(arriving, resting).atEnd().sound(soundRest);
    if (!PortBounds) return;

    constexpr float kInPort = 0.97f;  // a short press is enough: what has begun to drop goes on
    const int passing = resting + 1;
    const Condition isOpen([this] { return opensWhen(); }, "its port must be open");
    legs.leg(passing)
        .countsAs(arriving)
        .named("passing")
        .along(PortBounds)
        .tilting(kAcross, toAngle, droppedAngle)
        .spring(Spring::toStart(kSpring).when([this] { return dropsWhen() || way().progress() < kInPort; }));
    legs.go(resting, passing).held().when(isOpen).placed(0.05f);
    legs.go(passing, resting).atStart().notHeld().sound(soundRest);
    legs.go(passing, empty).held().atEnd().placed(0).then([this] { putIntoHand(PortBounds->child(0)); });
}

bool ShellLifter::takesOne() const {
    return state == empty && opensWhen() && seatedWhen() && cartridge->state == BulletEmmiter::emmited;
}

void ShellLifter::AddOne() {
    changeLeg(*way().at(resting + 1));
    setInCurrentBoundsPercentPosition(1);
    soundCtrl->PlaySound(soundBulletIn);
}

void ShellLifter::take() {
    way().take(empty);
    showCartridge(false);  // the bolt shows it from now on
    layOutCartridges();    // it may have come past the tube
}

void ShellLifter::giveBack() {
    const int before = standing();
    beginOn(resting, 1);
    reached(before);
}

void ShellLifter::afterOnUpdate() {
    isReady |= readyWhen();
    CartridgePort::afterOnUpdate();
    if (state != empty && !seatedWhen()) {
        drop(object, Vec3(0));
        way().take(empty);
    }
    showCartridge(state != empty);
    if (way().current().number != arriving) return;
    // The others follow the one that leaves, also in slow motion.
    const float out = glm::distance(object->position(), AttachedBounds->position());
    tube->pressFromMouth(std::max(0.0f, 1 - out / tube->spacing()));
}

// ---- Carrier ----

void ShellCarrier::follow() {
    constexpr float kFeeds = 0.9f;
    constexpr float kHasFed = 0.35f;
    constexpr float kSpeed = 90;  // degrees for each second
    const float open = slide->isInside() ? slide->getOpenPercent() : 0;
    isFeeding = open > (isFeeding ? kHasFed : kFeeds);
    if (isFeeding) return setFromToAnglePercentRotation(curveOnSlide.at(open));
    const float up = tubePort->holdsOne() ? 1 : curveOnSlide.at(0);
    SpringRotate(kSpeed * kFrameTime, glm::mix(fromAngle, toAngle, up));
}
