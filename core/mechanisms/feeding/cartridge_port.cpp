#include "core/mechanisms/feeding/cartridge_port.h"

#include <algorithm>

#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(LooseCartridge);

// ---- Port ----

void CartridgePort::afterOnStart() {
    bulletPoolObj->sceneStart();
    std::vector<DetailController*>& parts = game->details;
    for (const BulletShell* shell : bulletPoolObj->shells()) {
        auto* loose = shell->object->get<LooseCartridge>();
        if (std::ranges::find(parts, loose) == parts.end()) parts.push_back(loose);
    }
}

void CartridgePort::showCartridge(bool isShown) {
    auto* view = object->get<ModelView>();
    view->enabled = isShown;
    view->model = cartridge->Bullet->bulletMesh;
}

BulletShell& CartridgePort::takeLoose(const Object* place) {
    BulletShell& shell = bulletPoolObj->take();
    shell.object->setPosition(place->position());
    shell.object->setRotation(object->rotation());
    soundCtrl->PlaySound(soundBulletOut);
    return shell;
}

void CartridgePort::putIntoHand(const Object* place) {
    auto* taken = takeLoose(place).object->get<LooseCartridge>();
    ToggleTouchToOther(taken);
    taken->comeOutOf(*this);
}

void CartridgePort::drop(const Object* place, Vec3 push) {
    const Object& dropped = *takeLoose(place).object;
    auto& body = *dropped.get<RigidBody>();
    body.setVelocity(Vec3(0));
    body.setAngularVelocity(Vec3(0));
    body.addImpulse(push);
    // It comes to lie where it is seen.
    if (auto* loose = dropped.get<DetailDetachable>()) loose->flyOut();
}

void CartridgePort::layOutCartridges() const {
    if (game->isFiringGame()) bulletPoolObj->RespawnFixedBullets(false);
}

// ---- Loose cartridge ----

void LooseCartridge::describe(Legs& legs) {
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    for (size_t i = 0; i < port.size(); ++i) {
        CartridgePort* const itsPort = port[i];
        const int inside = loaded + static_cast<int>(i);
        legs.leg(inside)
            .named(i == 0 ? "loaded" : ("loaded" + std::to_string(i + 1)).c_str())
            .along([itsPort] { return itsPort->wayIn(); });
        legs.go(loose, inside)
            .held()
            .overZone()
            .when({[this, itsPort] {
                       // Nobody is led to fill what is open below.
                       return itsPort->takesOne() || (!way().isForetold() && itsPort->letsOneFall());
                   },
                   "the port must take one"})
            .when({[this] { return !object->get<BulletShell>()->isBulletFired; }, "it must not be spent"})
            .then([this, itsPort] { goInto(*itsPort); });
        // Nothing but its ghost goes there: from the port on, that has it.
        if (!itsPort->wayOn()) continue;
        const int onwards = wayThrough(*itsPort);
        legs.leg(onwards).named("pushedOn").along([itsPort] { return itsPort->wayOn(); });
        legs.go(inside, onwards).held().atStart();
    }
}

void LooseCartridge::onStart() {
    DetachedParentObj = object->parent();
    parentObj = game->rootDetail->object;
    DetailDetachable::onStart();
    unsetTouchingLayer(false);
}

void LooseCartridge::goInto(CartridgePort& itsPort) {
    // One that a hand has let go there goes the rest by itself.
    if (touchedDown && itsPort.isPushedOn()) {
        ToggleTouchToOther(&itsPort);
    } else {
        onTouchUp();
    }
    vanish();
    itsPort.AddOne();
}

int LooseCartridge::wayInto(const CartridgePort& itsPort) const {
    return loaded + static_cast<int>(std::ranges::find(port, &itsPort) - port.begin());
}

int LooseCartridge::wayThrough(const CartridgePort& itsPort) const {
    return wayInto(itsPort) + static_cast<int>(port.size());
}

void LooseCartridge::comeOutOf(const CartridgePort& itsPort) {
    // As if it had come by its own way: a hand that carries it past there doesn't put it in again.
    way().enter(wayInto(itsPort));
    way().enter(loose);
}

void LooseCartridge::vanish() {
    DetailDetachable::onAllDetach();
    object->setActive(false);
}
