#include "core/mechanisms/cylinder/gated_cylinder.h"

#include <algorithm>

#include "core/parts/workbench.h"

COMPONENT(GatedCylinder);

void GatedCylinder::describe(Legs& legs) {
    Cylinder::describe(legs);
    const Condition isFree([this] { return isPinOut() && !isRodIn(); }, "its pin must be out");
    const Condition isOpen = is(gate, LockLever::open);
    legs.also(inside, comingOff).when(isOpen).when(isFree);
    legs.also(loose, comingOff).when(isOpen).when(isFree);
}

void GatedCylinder::afterOnStart() {
    Cylinder::afterOnStart();
    roundsMove = [this](int chamber) { return chamber == atGate(); };
    isExtracted = [this](int chamber) { return chamber == atGate() && isRodIn(); };
    takesRound = [this](int chamber) { return chamber == atGate() && game->isFiringGame() && !isRodIn(); };
    roundsSlideHome = !is(this, inside);
    gate->way()
        .also(LockLever::open, LockLever::locked)
        .when({[this] { return !isBlocked(); }, "a round or the rod is in its way"});
    gate->way().also(LockLever::locked, LockLever::open).then([this] {
        if (!isOff()) renewRounds();
    });
    // Who loads uses it all the time: it need not be turned.
    gate->way().also(LockLever::locked, LockLever::open).orClicked();
    gate->way().also(LockLever::open, LockLever::locked).orClicked();
}

void GatedCylinder::onTouchUp() {
    const bool isClicked = touchedDown && isClick();
    Cylinder::onTouchUp();
    if (isClicked && AttachedPhase == inside && gate->state == LockLever::open) sendOn();
}

int GatedCylinder::atGate() const {
    return gate->state == LockLever::open ? chamberAt(gatePlace) : -1;
}

std::optional<ClipMove> GatedCylinder::turnedFor(const Round& wanted) const {
    const bool isToTurn = AttachedPhase == inside && gate->state == LockLever::open && !isBlocked() &&
                          wanted.isInCylinder() && wanted.AttachedPhase != atGate();
    return isToTurn ? std::optional(turnedOn()) : std::nullopt;
}

ClipMove GatedCylinder::turnedOn() const {
    const float next = 360 / static_cast<float>(count());
    return {.part = object->get<DetailController>(), .leg = inside, .turnedOn = {next, 0, 0}};
}

float GatedCylinder::hand() const {
    return std::max(Cylinder::hand(), gate->state == LockLever::open ? gateTurn : 0);
}

bool GatedCylinder::isStopped() const {
    return Cylinder::isStopped() && (gateTurn == 0 || gate->state != LockLever::open);
}

bool GatedCylinder::isPinOut() const {
    return pin->isOff() || (pin->AttachedPhase != pin->home() && pin->travelled() >= pinFree);
}
