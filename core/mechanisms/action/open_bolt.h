// A bolt that waits at the rear, held by its sear, and fires as it closes; and the trigger that lets it go.
#pragma once

#include "core/firing/bullet_emmiter.h"
#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/fire_control/trigger.h"
#include "core/mechanisms/followers/followers.h"
#include "core/mechanisms/levers/selector.h"
#include "engine/base/curve.h"

class OpenBolt;

// Pulled past `releaseAt` it lets the bolt go. On single shots it does so only once: as soon as no bolt rests
// on the sear it is disconnected, until the finger has let it back below `reconnectBelow`.
class OpenBoltTrigger : public Trigger {
public:
    PART(OpenBolt*, bolt, "boltCarrier");
    FIELD(Vec3, safetyAngle, 0.0f);         // as far as it goes while it is stopped
    FIELD(float, releaseAt, 0.7f, kShare);  // as shares of the whole pull
    FIELD(float, reconnectBelow, 0.5f, kShare);
    // So far a bolt that passes over the sear takes it along; less than `releaseAt`.
    FIELD(float, pushedByBolt, 0.0f, kShare);
    FIELD(const Clip*, soundDisconnect, nullptr);  // as it is disconnected from the sear,
    FIELD(const Clip*, soundConnect, nullptr);     // and connected again

    // While that holds the sear stays up whatever the trigger does.
    RULE(Question, isSearHeld, never);

    // How far it draws the sear down.
    float pullOnSear() const { return isDisconnected ? 0 : triggeredPercent; }
    bool letsGo() const { return !isDisconnected && triggeredPercent > releaseAt && !isSearHeld(); }

protected:
    Vec3 restAngle() const override;
    Vec3 limitAngle() const override;
    void afterOnUpdate() override;

private:
    bool isDisconnected = false;
};

// Holds the bolt at `fromAngle`, and is drawn down to `toAngle`. A disconnected trigger has let go of it, so
// that it springs up behind the bolt that it has freed.
class OpenBoltSear : public Follower {
public:
    PART(OpenBoltTrigger*, trigger, "trigger");
    FIELD(Curve, curveOnTrigger, Curve({{0, 0}, {0.5f, 0.3f}, {0.75f, 1}, {1, 1}}), kShare);
    FIELD(Curve, curveOnBolt, kShare);  // how far the bolt over it presses it down, by how far that is open

protected:
    void follow() override;
};

class OpenBolt : public Slide {
public:
    enum Phase { inside, onSear, inNotch };  // a weapon's own ones follow

    FIELD(Object*, OnSearPoint);
    FIELD(OpenBoltTrigger*, trigger);
    FIELD(BulletEmmiter*, cartridge);
    FIELD(const Clip*, soundSear, nullptr);    // as it passes over its sear,
    FIELD(const Clip*, soundOnSear, nullptr);  // and comes to rest on it
    FIELD(float, armedAt, 0.5f, kShare);       // let go beyond that share of its travel it fires as it closes
    FIELD(bool, firesLedHome, false);          // ... and also when a hand leads it home
    // A notch behind the sear, if it has one: its handle is turned up into it, and that holds it.
    FIELD(Object*, NotchPoint, nullptr);
    FIELD(Vec3, notchAngle, 0.0f);
    FIELD(const Clip*, soundNotch, nullptr);

    // A handle beside it that draws it back, and the place on that where the closed bolt stands.
    FIELD(DetailController*, drawingHandle, nullptr);
    FIELD(Object*, drawingPoint, nullptr);

    // Whether the sear lets it go whatever the trigger does: because the receiver is open.
    RULE(Question, isFree, never);
    // What else must hold for it to fire when it closes. Where that fails `misfire` happens in place of the
    // shot.
    RULE(Question, firesWhen, toBeSaid);

    // How near it stands to its sear, where it presses that down: 1 over it, 0 away from it or caught.
    float getPressOnSear() const;
    bool isInside() const override { return foundIn() == inside || foundIn() == onSear; }
    bool waitsOpen() const override { return true; }
    bool isHeldBySear() const override { return foundIn() == onSear; }

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override;
    void afterOnAllDetach() override;
    void afterOnUpdate() override;
    virtual void misfire() {}
    // Whether a hand leads it, by itself or by something that draws it along. Led home it doesn't fire, as a
    // rule.
    virtual bool isLed() const { return touchedDown || isDrawn(); }
    // How far open it is when it stands at that point.
    float travelOf(const Object* point) const;

private:
    void describeNotch(Legs& legs);
    bool isDrawn() const;
    bool isReleased() const { return trigger->letsGo() || isFree(); }
    void fireWhenClosed();
    void settle();

    float searTravel = 0;  // where the sear holds it
    bool isBehindSear = false;
    bool canFire = false;  // it has been drawn back, and not been led home by a hand
};

// It leaves the receiver at its rear. A shot throws it out when nothing stops it there.
class RearBolt : public OpenBolt {
public:
    enum Phase { takingOut = inNotch + 1 };

    FIELD(Object*, TakeOutBounds);  // from the rear end of its travel out of the receiver
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    // What must hold for it to leave the weapon, or to go back in.
    RULE(Condition, canLeave);

protected:
    void describe(Legs& legs) override;
    void endRecoil() override;
};
