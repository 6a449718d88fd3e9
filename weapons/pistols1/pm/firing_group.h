// What fires the pistol: hammer, sear, trigger with its bar, firing pin; and the safety that locks them.
// Hammer and trigger turn about the y axis; the hammer's angle falls as it is cocked.
#pragma once

#include "core/parts/part_of.h"
#include "core/parts/stateful_part.h"
#include "engine/base/curve.h"

class PMGameController;

class PM_kurok : public PartOf<PMGameController, DetailController> {
public:
    enum State {
        blocked,        // on the safety
        otboy,          // rebounds from the pin
        fire,           // falls
        predohr_vzvod,  // rests, with the safety off
        boevoy_vzvod    // fully cocked
    };

    FIELD(Object*, objKurokSpring);          // turns along with it
    FIELD(float, springTurn, 15);            // ... by so many degrees
    FIELD(Object*, objZatvorPusherPoint);    // of the slide
    FIELD(Object*, objPushedByZatvorPoint);  // of the hammer, where the slide pushes it back
    FIELD(Vec3, otboyAngle);                 // meets the pin
    FIELD(Vec3, predohrAngle);               // at rest
    FIELD(Vec3, startMoveTiagaAngle);        // from here on it draws the trigger back
    FIELD(Vec3, boevoyAngle);                // cocked
    FIELD(Vec3, maxAngle);                   // as far back as it goes
    FIELD(const Clip*, soundVzvod);

    int state = blocked;
    float SamovzvodAnglePercent = 0;  // how far it draws the trigger back

    void onAllDetach() override;
    void onAllAttach() override;
    void onUpdate() override;

    void Block();
    void PredohrVzvod();
    void rotateByZatvor();
    void rotateBySpusk(float percent);
    // Its travel from the pin to the furthest back.
    float getPercent() const { return getFromToAnglePercentRotation(1, otboyAngle, maxAngle); }

private:
    void set(State newState, Vec3 from, Vec3 to);
    void Otboy();
    void Fire();
    void BoevoyVzvod();
    void CheckState();
    bool isHeldBySlide() const;
    bool isReleased() const;
};

class PM_sheptalo : public PartOf<PMGameController, DetailController> {
public:
    enum State {
        on_predohr,     // moved by the safety
        on_kurok,       // rests on the hammer
        on_razobshitel  // lifted by the trigger's lever
    };

    FIELD(Object*, KurokOnVzvodZone);    // of the hammer: the notch of full cock
    FIELD(Object*, PredohrZacepPoint);   // of the sear: caught by the safety
    FIELD(Object*, PredohrPusherPoint);  // of the safety
    FIELD(Object*, SheptaloZacepPoint);  // of the sear: met by the lever
    FIELD(Object*, RychagColliderObj);   // the lever
    FIELD(Curve, curveOnHammer0);        // how it lies on the hammer, by the hammer's travel
    FIELD(Curve, curveOnHammer2);        // ... on the cocked hammer
    FIELD(Vec3, otboyAngle);             // ... on the rebounding one

    int state = on_predohr;

    void onAllDetach() override;
    void onAllAttach() override { state = on_predohr; }
    void onUpdate() override;

    // Whether it holds the hammer at full cock.
    bool isOnVzvod() const;

private:
    Vec3 getKurokContactAngle() const;
    void liftByLever();
};

class PM_spusk : public PartOf<PMGameController, DetailController> {
public:
    FIELD(Vec3, releasedAngle);
    FIELD(Vec3, blockedAngle);                   // how far it can be pulled with the safety on
    FIELD(Vec3, poluvzvodAngle);                 // its rest under a cocked hammer
    FIELD(Vec3, maxAngle);                       // fully pulled
    FIELD(Vec3, maxAngleBlockedByRychagVzvoda);  // ... with the slide out of battery
    FIELD(Object*, objTiaga);                    // the trigger bar, and where it points
    FIELD(Object*, objTiagaLookToPoint);
    FIELD(Object*, objRychag);                       // the cocking lever at its end
    FIELD(Object*, objRychagLookToPointOtboy);       // ... where it points after a shot
    FIELD(Object*, objRychagLookToPointOnKurok);     // ... at rest on the hammer
    FIELD(Object*, objRychagLookToPointOnSheptalo);  // ... lifting the sear
    FIELD(Object*, objTiagaSpring);
    FIELD(float, springTurn, 17);

    float SamovzvodAnglePercent = 0;  // its travel from released to fully pulled
    float FireAnglePercent = 0;       // ... from its rest under a cocked hammer
    bool canMoveKurok = true;         // the lever can cock the hammer
    bool razobsitelIsOn = false;      // disconnected until it is let go

    void onAllDetach() override;
    void onAllAttach() override { object->setLocalEuler(releasedAngle); }
    void onUpdate() override;

    // From here on the lever lifts the sear.
    static constexpr float kLiftsSear = 0.76f;

private:
    void limitPull();
    void moveBar();
};

class PM_udarnik : public PartOf<PMGameController, DetailController> {
public:
    PM_udarnik() { needs({"moveBoundsObj"}); }

    FIELD(const Clip*, soundFire);

    void onUpdate() override;
    // The hammer strikes it.
    void Fire();

private:
    bool onFire = false;  // running forward
};

class PM_predohr : public PartOf<PMGameController, StatefulPart> {
public:
    enum State { single, hold };  // off, on

    FIELD(Vec3, singleAngle);
    FIELD(Vec3, holdAngle);
    FIELD(const Clip*, SoundOnPosition);
    FIELD(const Clip*, soundOnHold);  // over a cocked hammer

    void onAllDetach() override { beginOn(single); }
    void onAllAttach() override { beginOn(hold); }

protected:
    void describe(Legs& legs) override;
};
