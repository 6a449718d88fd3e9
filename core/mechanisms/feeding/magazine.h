// A magazine that is pushed in until it latches, its catch, and the box on which it is filled again.
#pragma once

#include "core/firing/bullet_emmiter.h"
#include "core/mechanisms/feeding/cartridge_set.h"
#include "core/mechanisms/feeding/cartridge_source.h"
#include "core/mechanisms/takedown/latched_part.h"

// A button, which goes along its path from its rest to where it is pressed in, or a lever without a path,
// which turns from `fromAngle` to `toAngle`. It frees the magazine for the finger that goes on to draw that
// out, and kicks when that passes.
class MagazineCatch : public DetailFixed {
public:
    FIELD(const Clip*, soundClick, nullptr);  // as the magazine passes
    FIELD(bool, freesAtTouch, false);         // ... or as soon as it is pressed

    void PushOnce();
    bool isPressedIn() const;

    bool isSqueezed = false;  // by the hand that pulls the magazine, or by that on its way

protected:
    void describe(Legs& legs) override;
};

// It may be pulled out with or without the catch.
// Where it lies about, its top cartridge is seen over its walls: so a loaded one is told from an empty one.
// One with a `rockedAngle` hooks in at its front: below the well it hangs at that angle, and it is swung back
// until it latches.
class BoxMagazine : public LatchedPart, public CartridgeSource {
public:
    static constexpr int hanging = unlatched + 1;

    FIELD(Vec3, rockedAngle, 0.0f);
    FIELD(Vec3, freeingPush, (Vec3{-1, 0, -1}));  // that swings it out, along the axes of what carries it
    PART(CartridgeSet*, MagazineBulletsObj, "cartridges");
    PART(MagazineCatch*, magLockObj, "magazineCatch", nullptr);
    FIELD(bool, needsCatch,
          false);  // it moves only once the catch is pressed right in; whoever pulls it does that
    FIELD(bool, showsTop, false);           // that is seen where it lies already: in the mouth of a pan
    FIELD(int, loadedToStrip, 1, kFrom0);   // cartridges in it in games without shots; in others it is full
    PART(Object*, reloadObject, "carton");  // fills a magazine that is dropped on it
    FIELD(const Clip*, soundReload);

    bool isReloadOnDetach = false;

    // One that rocks falls out wherever it is let go on its way off.
    void fallOutWhenLetGo();

    bool isFreedBy(const DetailController& hold) const override {
        return &hold == magLockObj || LatchedPart::isFreedBy(hold);
    }

    const CartridgeSource* supply() const override { return this; }
    bool isInPlace() const override { return foundIn() == latched; }
    int count() const override { return MagazineBulletsObj->ammo_size; }
    void take() override { MagazineBulletsObj->RemoveOne(); }
    void giveBack() override { MagazineBulletsObj->AddOne(); }
    int room() const override { return MagazineBulletsObj->room(); }
    bool isTopOnLeft() const override { return MagazineBulletsObj->isTopOnLeft(); }
    CartridgeSet* stack() override { return isOff() ? nullptr : MagazineBulletsObj; }

    void measure() override;
    void onGameStart() override;
    void OnCollision(const Contact& contact) override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    void describeRocking(Legs& legs);

    bool fallsOut = false;
    float standsOut = 0;  // its stack, where it lies about, in cartridges
};
