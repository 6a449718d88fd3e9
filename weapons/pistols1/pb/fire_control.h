// What fires the pistol: the cartridge, the hammer, the trigger, which cocks the hammer or only lets it go,
// and the safety.
#pragma once

#include "core/mechanisms/feeding_emmiter.h"
#include "core/mechanisms/hammer.h"
#include "core/mechanisms/selector.h"
#include "core/mechanisms/trigger.h"
#include "core/parts/part_of.h"

class PBGameCtrl;

class pbBulletEmmiter : public PartOf<PBGameCtrl, FeedingEmmiter> {
public:
    FIELD(float, filteredVolume, 0.3f);  // of a shot through the mesh alone

    void Fire() override;
    // How much of a shot's own volume is heard: the mesh dampens it as far as it is in.
    float getLoudPercent() const;
};

class pbHammer : public PartOf<PBGameCtrl, NotchedHammer> {
public:
    enum Cocked { free, onTrigger, onSear };

    FIELD(Vec3, CockedAngle);  // held by the sear
    FIELD(Vec3, SafetyAngle);  // as far as a finger draws it with the safety on
    FIELD(DetailController*, searObj);
    FIELD(DetailController*, springObj);
    FIELD(const Clip*, soundCock);
    FIELD(const Clip*, soundDecock);  // let down by the safety

    bool isDown() const { return object->localEuler().y < fromAngle.y + 1; }

protected:
    void afterOnStart() override;
    void afterOnAllAttach() override { beginOnNotch(free); }
    void afterOnAllDetach() override { beginOnNotch(onSear); }
    void afterOnUpdate() override;
    Vec3 limitAngle() const override;
    bool canFire() const override;
    const Clip* missSound() const override;

private:
    Vec3 drawnAngle{0};  // so far the trigger has drawn it
};

class pbTrigger : public PartOf<PBGameCtrl, Trigger> {
public:
    FIELD(Vec3, onCockedAngle);  // its rest while the hammer is cocked
    FIELD(Vec3, safetyAngle);    // as far as it goes with the safety on
    FIELD(DetailController*, rodObj);
    FIELD(Object*, rodLookTo);
    FIELD(const Clip*, soundConnect);         // it can let the hammer go again,
    FIELD(const Clip*, soundOnDoubleAction);  // ... and draw it

    // How far it has drawn the hammer: 1 where it lets it go.
    float getDrawPercent() const;
    bool isReleasing() const { return !isDisconnected && getDrawPercent() == 1; }

protected:
    Vec3 restAngle() const override;
    Vec3 limitAngle() const override;
    void afterOnUpdate() override;

private:
    bool isDisconnected = false;  // by the slide, until it is let go
    bool isSpent = false;         // it has let the hammer go, and has not been at rest since
};

class pbSafety : public PartOf<PBGameCtrl, Selector> {
public:
    enum State { on, off };

    FIELD(Vec3, offAngle);
    FIELD(Vec3, onAngle);

protected:
    void describe(Legs& legs) override;
};
