// What fires the rifle: the cartridge, hammer, firing pin, trigger, selector, and the two sears that hold the
// hammer between the shots.
#pragma once

#include "core/mechanisms/feeding_emmiter.h"
#include "core/mechanisms/hammer.h"
#include "core/mechanisms/selector.h"
#include "core/mechanisms/trigger.h"
#include "core/parts/part_of.h"

class AKGameController;

class akBulletEmmiter : public PartOf<AKGameController, FeedingEmmiter> {
protected:
    bool canFeed() const override;
};

// Its lever also closes the slot in which the carrier's handle runs.
class akSelector : public PartOf<AKGameController, Selector> {
public:
    enum State { safe, automatic, single };

    FIELD(Vec3, safeAngle);
    FIELD(Vec3, autoAngle);
    FIELD(Vec3, singleAngle);

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOn(safe); }
    void afterOnAllDetach() override { beginOn(automatic); }
    Vec3 mostAngle() const override;
};

class akTrigger : public PartOf<AKGameController, Trigger> {
public:
    FIELD(Vec3, safetyAngle);    // as far as it goes with the selector on safe
    FIELD(Vec3, onDecockAngle);  // from here on it frees the hammer, and there it rests while that is down

    bool isHammerReleased() const { return object->localEuler().y < onDecockAngle.y; }

protected:
    Vec3 restAngle() const override;
    Vec3 limitAngle() const override;
};

class akHammer : public PartOf<AKGameController, NotchedHammer> {
public:
    enum Cocked { free, onTrigger, onBackSear, onAutoSear };

    FIELD(Vec3, FrontSearCockedAngle);  // held by the trigger,
    FIELD(Vec3, BackSearCockedAngle);   // by the single-fire sear,
    FIELD(Vec3, AutoCockedAngle);       // and by the automatic one
    FIELD(const Clip*, soundOnFrontCock);
    FIELD(const Clip*, soundOnBackCock);
    FIELD(const Clip*, soundOnAutoCock);

protected:
    void afterOnStart() override;
    void afterOnAllAttach() override { beginOnNotch(free); }
    void afterOnAllDetach() override { beginOnNotch(onAutoSear); }
    void afterOnUpdate() override;
    bool canFire() const override;
};

// On single fire it follows a pulled trigger, and holds the hammer until that is let go.
class akBackSear : public PartOf<AKGameController, DetailFixed> {
public:
    bool isHolding() const;

protected:
    void afterOnUpdate() override;
};

// Holds the hammer until the carrier has closed.
class akAutoSear : public PartOf<AKGameController, DetailFixed> {
public:
    bool isHolding() const;

protected:
    void afterOnUpdate() override;
};

// Lies loose in the bolt; the hammer pushes it forward.
class akStriker : public PartOf<AKGameController, DetailFixed> {
public:
    akStriker() { needs({"moveBoundsObj"}); }  // from its rest to the primer

protected:
    void afterOnUpdate() override;
};
