// A magazine that is pushed in until it latches, its catch, and the box on which it is filled again.
#pragma once

#include "core/firing/bullet_emmiter.h"
#include "core/mechanisms/cartridge_set.h"
#include "core/parts/detail_detachable.h"
#include "core/parts/detail_fixed.h"

// A button or lever that frees the magazine. It kicks when the magazine passes.
class MagazineCatch : public DetailFixed {
public:
    MagazineCatch() { needs({"moveBoundsObj"}); }  // from its place at rest to where it is pressed in

    void PushOnce() { setInCurrentBoundsPercentPosition(1); }

protected:
    void describe(Legs& legs) override;
};

// It may be pulled out with or without the catch. A weapon adds its steps to the table:
//   legs.also(unlatched, latched).attachingStep(5);
class BoxMagazine : public DetailDetachable {
public:
    enum Phase { latched, unlatched };

    FIELD(Object*, AttachedBounds);  // from its seat to the mouth of the well
    FIELD(Object*, DetachedBounds);
    FIELD(CartridgeSet*, MagazineBulletsObj);
    FIELD(MagazineCatch*, magLockObj, nullptr);
    FIELD(Object*, reloadObject);  // fills a magazine that is dropped on it
    FIELD(const Clip*, soundClipIn1);
    FIELD(const Clip*, soundClipIn2);
    FIELD(const Clip*, soundClipOut1);
    FIELD(const Clip*, soundClipOut2);
    FIELD(const Clip*, soundReload);

    bool isReloadOnDetach = false;

    bool isLatched() const { return AttachedPhase == latched; }
    bool isEmpty() const { return MagazineBulletsObj->ammo_size == 0; }
    // Load the weapon as the mode of the game wants it: full for firing; else with one cartridge, and one
    // more in the chamber when it is to be taken apart.
    void loadForGame(BulletEmmiter& chamber);

    void OnCollision(const Contact& contact) override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
