// The base of parts that can leave the weapon. They fall as bodies only while they are off it.
#pragma once

#include "core/parts/landing.h"
#include "core/parts/legs.h"

// A part describes its legs with phase 0 for "on", -1 for "off" and 1 and up for what lies between; the hooks
// below then do what the table says. A part that really is different fills them itself.
class DetailDetachable : public DetailController {
public:
    static constexpr int loose = -1;

    // What the part rides on while it is on the weapon, and while a finger carries it.
    FIELD(Object*, parentObj, nullptr);
    // It never comes off, though others of its class do.
    FIELD(bool, staysOn, false);
    // The room in which it lies, and is carried about, while it is off the weapon: the table's, where nothing
    // else is said. One that stays on has none.
    FIELD(Object*, DetachedBounds, nullptr);
    // What it belongs to while it lies about; the weapon's frame when it is not given.
    FIELD(Object*, DetachedParentObj, nullptr);

    // So fast a shot throws it off that finds it out of its seat, in units for each second: slow enough to
    // stay on the table. 0 where none ever does.
    FIELD(float, blowOffSpeed, 0.0f, kFrom0);

    int AttachedPhase = 0;

    void giveWay() override { landing.fall(); }

    // It has been thrown out of the weapon.
    void flyOut() { landing.flyOut(*this); }

    void arrive() override { landing.arrive(*this); }
    bool isLanding() const override { return object->isActive() && !landing.isOver(); }

    // Around it where it is going to lie, while it glides over the table; else empty.
    Box glidesTo() const { return landing.glidesTo(); }

    // More about the way on which it goes on, once it is loose: so a weapon writes in which order it is put
    // together.
    //   boltObj->goesOn().when(off(slideObj));
    // One with several ways says to which leg.
    Transition& goesOn() { return way().alsoOn(); }
    Transition& goesOn(int leg) { return way().also(loose, leg); }
    // While that one is on the weapon no finger takes this part off, and it can't be put on.
    void liesUnder(const DetailController* cover);

    int standing() const override { return AttachedPhase; }
    bool isOffIn(int phase) const override { return phase == loose; }
    const Object* carrierOn(const Leg& leg) const override { return leg.carrier ? leg.carrier : parentObj; }

    // A shot throws it off, from where it is or from the start of that leg.
    void blowOff() { isBlownOff = blowOffSpeed > 0; }
    void blowOff(int leg);
    bool isFlying() const { return isBlownOff; }

    void created() override;
    void onContactStay(const Contact& contact) override;
    void physicsUpdate() override;
    void onStart() override;
    void onAllDetach() override;
    void onAllAttach() override;
    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;
    void onTouchUp() override;
    void onUpdate() override;

protected:
    virtual void afterOnStart() {}
    virtual void afterOnAllDetach() {}
    virtual void afterOnAllAttach() {}
    virtual void onAttachPhase(int /*nextPhase*/) {}  // the part is still in the old phase
    virtual void onDetach() {}
    virtual void onCheckState();   // every pass: where the part goes over to another phase
    virtual void afterOnUpdate();  // every pass, before it: the part's motion

    // For its table: what drives it then on the leg that leads off the weapon, and on from there. It goes
    // before the other springs.
    Spring flight() const;

    // Begin a game on the weapon, in that phase, at that fraction of its leg.
    void beginOn(int phase, float fraction = 0);
    // It has been filled again there, and goes to lie beside it.
    void leaveCarton();
    // It lies, or sits, where it is now, whatever a hand has last done with it.
    void forgetHand();
    // The ways into a phase from 0 up, and off the weapon.
    void AttachPhase(int nextPhase);
    void Detach();

    void changeLeg(const Leg& next) override;

private:
    void Attach();
    void RagDollSwitch(bool TurnOn, bool isKinematic);
    void layDown();
    void endFlight();
    // As a hand carries it off the weapon.
    Quat poseInHand() const;

    Quat startDetachedTurn = kNoRotation;
    float mass = 0.2f;
    float maxAngularDrag = 15;
    bool isBlownOff = false;
    int sinceHeld = 0;  // steps
    Landing landing;
};
