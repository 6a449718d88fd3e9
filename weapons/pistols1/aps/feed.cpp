#include "weapons/pistols1/aps/feed.h"

#include "engine/scene/scene.h"
#include "weapons/pistols1/aps/game.h"

COMPONENT(APS_magazin);
COMPONENT(APS_BulletEmmiter);

void APS_magazin::reloadBullets(int count) {
    BlowbackMagazine::reloadBullets(count);
    // They are counted from the top, but each one keeps to its column as the stack rises.
    for (size_t i = 0; i < bullets.size(); ++i) {
        Vec3 place = bullets[i]->localPosition();
        const bool isLeft = (static_cast<size_t>(ammo_size) + i) % 2 == 0;
        place.y = isLeft ? std::abs(place.y) : -std::abs(place.y);
        bullets[i]->setLocalPosition(place);
    }
}

void APS_BulletEmmiter::OnMagazin() {
    const Object* top = weapon().objMagazin->ammo_size % 2 ? OddMagazinBounds2 : EvenMagazinBounds2;
    magazinBounds->child(0)->setPosition(top->position());
    BlowbackEmmiter::OnMagazin();
}
