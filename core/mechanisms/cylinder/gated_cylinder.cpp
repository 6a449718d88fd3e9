#include "core/mechanisms/cylinder/gated_cylinder.h"

#include "core/game/game_controller.h"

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
    roundsMove = isExtracted = [this](int chamber) { return chamber == atGate(); };
    takesRound = [this](int chamber) {
        return chamber == atGate() && game->gameMode == GameController::firing && !isRodIn();
    };
    ejectorRod->way().also(PushRod::out).rearStop(rodStop, [this] {
        return AttachedPhase != loose && atGate() < 0;
    });
    gate->stopAt(gateAngle, [this] { return isBlocked(); });
    const auto renew = [this] { renewRounds(); };
    gate->way().also(LockLever::locked, LockLever::open).then(renew);
    gate->way().also(LockLever::open, LockLever::locked).then(renew);
}

int GatedCylinder::atGate() const {
    return gate->state == LockLever::open ? chamberAt(gatePlace) : -1;
}

bool GatedCylinder::isRodIn() const {
    return ejectorRod->travelled() > rodStop + 0.01f;
}

bool GatedCylinder::isPinOut() const {
    return pin->AttachedPhase == loose || (pin->AttachedPhase != pin->home() && pin->travelled() >= pinFree);
}
