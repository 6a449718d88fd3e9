// What fires the pistol: hammer, sear, trigger, firing pin; and the lever that makes it safe.
// Hammer and trigger turn about the y axis; the hammer's angle falls as it is cocked.
#pragma once

#include "core/mechanisms/fire_control/firing_pin.h"
#include "core/parts/part_of.h"
#include "core/parts/stateful_part.h"

class BlowbackGame;

class BlowbackHammer : public PartOf<BlowbackGame, DetailController> {
public:
    enum State {
        blocked,        // on the safety
        otboy,          // rebounds from the pin
        fire,           // falls
        predohr_vzvod,  // rests, with the safety off
        boevoy_vzvod    // fully cocked
    };

    FIELD(Object*, objZatvorPusherPoint);    // of the slide
    FIELD(Object*, objPushedByZatvorPoint);  // of the hammer, where the slide pushes it back
    FIELD(Vec3, otboyAngle);                 // meets the pin
    FIELD(Vec3, predohrAngle);               // at rest
    FIELD(Vec3, startMoveTiagaAngle);        // from here on it draws the trigger back
    FIELD(Vec3, boevoyAngle);                // cocked
    FIELD(Vec3, maxAngle);                   // as far back as it goes
    FIELD(float, fallSpeed, 2500);           // degrees for each second, in slow motion too
    FIELD(float, springSpeed, 2500);         // ... when it does not fall
    FIELD(const Clip*, soundVzvod);

    int state = blocked;
    int standing() const override { return state; }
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

protected:
    // What drives it goes along.
    virtual void moveSpring() = 0;

private:
    void set(State newState, Vec3 from, Vec3 to);
    void Otboy();
    void Fire();
    void BoevoyVzvod();
    void CheckState();
    bool isHeldBySlide() const;
    bool isReleased() const;
};

class BlowbackSear : public PartOf<BlowbackGame, DetailController> {
public:
    enum State {
        on_predohr,     // moved by the safety
        on_kurok,       // rests on the hammer
        on_razobshitel  // lifted by the trigger's linkage
    };

    FIELD(Collider*, KurokOnVzvodZone);  // of the hammer: the notch of full cock
    FIELD(Object*, PredohrZacepPoint);   // of the sear: caught by the safety
    FIELD(Object*, PredohrPusherPoint);  // of the safety

    int state = on_predohr;

    void onAllDetach() override;
    void onAllAttach() override { state = on_predohr; }
    void onUpdate() override;

    // Whether it holds the hammer at full cock.
    bool isOnVzvod() const;

protected:
    // The safety leaves it alone: it lies on the hammer, or the trigger lifts it.
    virtual void follow() = 0;
    // Where another part lies in the way of the sear, seen from there.
    static std::optional<Vec3> findAlong(const Ray& ray, const Object& other);

    static constexpr float kRayLength = 1;
};

class BlowbackTrigger : public PartOf<BlowbackGame, DetailController> {
public:
    FIELD(Vec3, releasedAngle);
    FIELD(Vec3, blockedAngle);    // how far it can be pulled with the safety on
    FIELD(Vec3, poluvzvodAngle);  // its rest under a cocked hammer
    FIELD(Vec3, maxAngle);        // fully pulled
    FIELD(Object*, objTiaga);     // the trigger bar, and where it points
    FIELD(Object*, objTiagaLookToPoint);

    float SamovzvodAnglePercent = 0;  // its travel from released to fully pulled
    float FireAnglePercent = 0;       // ... from its rest under a cocked hammer
    bool canMoveKurok = true;         // it can cock the hammer

    void onAllDetach() override;
    void onAllAttach() override { object->setLocalEuler(releasedAngle); }
    void onUpdate() override;

    // The slide has left its closed position.
    virtual void disconnect() = 0;

protected:
    virtual void limitPull();
    virtual void moveBar();
};

class BlowbackPin : public PartOf<BlowbackGame, FiringPin> {
protected:
    void onShot() override;
};

// The lever on the slide. It snaps to the nearest of its rests, of which the last one is safe.
class BlowbackSafety : public PartOf<BlowbackGame, StatefulPart> {
public:
    FIELD(Vec3, singleAngle);
    FIELD(const Clip*, SoundOnPosition);
    FIELD(const Clip*, soundOnHold);  // over a cocked hammer

    void onAllDetach() override { beginOn(0); }
    void onAllAttach() override { beginOn(safe); }

    bool isOn() const { return state == safe; }
    // Whether it stands between single shots and safe.
    bool isTurnedToSafe() const;

protected:
    struct Rest {
        const char* name;
        const Vec3* angles;
    };
    // In the order of its states.
    explicit BlowbackSafety(std::vector<Rest> itsRests)
        : rests(std::move(itsRests)), safe(static_cast<int>(rests.size()) - 1) {}
    void describe(Legs& legs) override;

private:
    float distanceTo(const Rest& rest) const;
    bool isNearest(const Rest& rest) const;
    void onSafe();

    const std::vector<Rest> rests;

public:
    const int safe;  // the last of its states
};
