// What fires the rifle: the cartridge, hammer, trigger, selector, and the two sears that hold the hammer
// between the shots.
#pragma once

#include "core/mechanisms/feeding_emmiter.h"
#include "core/mechanisms/hammer.h"
#include "core/mechanisms/selector.h"
#include "core/mechanisms/trigger.h"
#include "core/parts/part_of.h"

class m4a1GameController;

class m4a1BulletEmmiter : public PartOf<m4a1GameController, FeedingEmmiter> {
public:
    void Fire() override;
    void Emmit() override;

protected:
    bool canFeed() const override;
};

class m4a1Selector : public PartOf<m4a1GameController, Selector> {
public:
    enum State { safe, single, automatic };

    FIELD(Vec3, safeAngle);
    FIELD(Vec3, singleAngle);
    FIELD(Vec3, autoAngle);
    FIELD(Vec3, blockedByHammerAngle);  // it can't be put on safe while the hammer is down

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOn(automatic); }
    Vec3 leastAngle() const override;
};

class m4a1Trigger : public PartOf<m4a1GameController, Trigger> {
public:
    FIELD(Vec3, onSafetyAngle);  // as far as it goes with the selector on safe
    FIELD(Vec3, onDecockAngle);  // from here on it frees the hammer, and there it rests while that is down

    bool isHammerReleased() const { return object->localEuler().y < onDecockAngle.y; }

protected:
    Vec3 restAngle() const override;
    Vec3 limitAngle() const override;
};

class m4a1Hammer : public PartOf<m4a1GameController, NotchedHammer> {
public:
    enum Cocked { free, onTrigger, onSear, onAutoSear };

    FIELD(Vec3, CockedFrontAngle);  // held by the trigger,
    FIELD(Vec3, CockedBackAngle);   // by the disconnector,
    FIELD(Vec3, AutoCockedAngle);   // and by the automatic sear
    FIELD(const Clip*, soundCockFront);
    FIELD(const Clip*, soundCockBack);
    FIELD(const Clip*, soundAutoCock);

    bool isOnFiringPin() const;

protected:
    void afterOnStart() override;
    void afterOnAllAttach() override { beginOnNotch(free); }
    void afterOnAllDetach() override { beginOnNotch(onTrigger); }
    void afterOnUpdate() override;
    bool canFire() const override;
};

// The disconnector: follows a pulled trigger, and holds the hammer until that is let go.
class m4a1Sear : public PartOf<m4a1GameController, DetailFixed> {
public:
    bool isHolding() const;

protected:
    void afterOnUpdate() override;
};

// Holds the hammer in automatic fire until the carrier has closed.
class m4a1AutoSear : public PartOf<m4a1GameController, DetailFixed> {
public:
    bool isHolding() const;

protected:
    void afterOnUpdate() override;
};
