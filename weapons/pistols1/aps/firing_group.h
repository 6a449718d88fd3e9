// What fires the pistol, shot by shot or in bursts: the trigger pulls its bar, the bar turns the
// disconnector, and that lifts the sear. After each shot the bar's rear end drops clear of the disconnector.
// In bursts the retarder, a weight that the slide has flung down, brings it up again.
#pragma once

#include "weapons/pistols1/blowback/firing_group.h"

class APSGameController;

class APS_kurok : public BlowbackHammer {
public:
    FIELD(Object*, objTolkatel);  // the strut of its spring, and where that points
    FIELD(Object*, objTolkatelLookToPoint);

protected:
    void moveSpring() override;
};

// The larger its angle, the higher it is lifted.
class APS_sheptalo : public BlowbackSear {
public:
    FIELD(Object*, RazobshitelPusherPoint);  // of the disconnector
    FIELD(Object*, KurokZacepPoint);         // from here the hammer is looked for, along the forward axis
    FIELD(Object*, KurokColliderObj);        // the hammer

protected:
    void follow() override;
};

class APS_spusk : public PartOf<APSGameController, BlowbackTrigger> {
public:
    enum State { attached, detached };  // the open guard lets it hang

    FIELD(Object*, AttachedPosition);
    FIELD(Object*, DetachedPredohrPosition);  // how it hangs under a cocked hammer,
    FIELD(Object*, DetachedBoevoyPosition);   // ... and under one that is down
    FIELD(Object*, tiagaBounds);              // the way of the bar's rear end: up, down
    FIELD(Object*, zamedlitelPushPoint);      // of the retarder: lifts it

    int state = attached;

    void onUpdate() override;
    void disconnect() override;
    // The guard holds it in its place, or lets it hang.
    void holdBy(bool isGuardClosed);

protected:
    void moveBar() override;
};

// It points at a pin that the bar's rear end moves on a path of its own.
class APS_razobshitel : public DetailController {
public:
    FIELD(DetailController*, SlideObj);
    FIELD(Object*, EndPointObj);  // of the bar

    bool isOn = false;  // the slide has been back since the trigger was let go

    void onUpdate() override;
};

class APS_zamedlitel : public PartOf<APSGameController, DetailController> {
public:
    FIELD(DetailController*, objRychag);  // the lever over which the slide strikes it
    FIELD(Object*, SinglePosition);       // how far up it comes: too low for the bar,
    FIELD(Object*, AutoPosition);         // ... or high enough to lift it
    FIELD(Object*, DownFullBound);
    FIELD(Object*, DownHalfBound);
    FIELD(float, downSpeed);  // units for each second
    FIELD(float, upSpeed);

    void onAllDetach() override { rest(*AutoPosition); }
    void onAllAttach() override { rest(*SinglePosition); }
    void onUpdate() override;

    void strikeDown(bool full_strike);

private:
    void rest(const Object& place);
    const Object& highest() const;

    const Object* goDown = nullptr;  // flung down, as far as there
    const Object* high = nullptr;
};

class APS_udarnik : public BlowbackPin {
public:
    FIELD(Object*, BlockedPosition);  // with the safety on

    void onUpdate() override;
};

class APS_perevodchik : public BlowbackSafety {
public:
    enum State { single, multi, hold };

    APS_perevodchik()
        : BlowbackSafety({{"single", &singleAngle}, {"multi", &toAngle}, {"hold", &fromAngle}}) {}
};
