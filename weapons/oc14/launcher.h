// The grenade launcher of the OTs-14. Its one trigger works the rifle, or, when the selector beside it says
// so, the launcher's own hammer.
#pragma once

#include "core/mechanisms/action/lifted_carrier.h"
#include "core/mechanisms/feeding/grenade.h"
#include "core/mechanisms/fire_control/fire_selector.h"
#include "core/mechanisms/fire_control/trigger.h"

class oc14GP25Selector : public Selector {
public:
    enum State { rifle, launcher };

protected:
    void describe(Legs& legs) override {
        restAt(legs, {{rifle, "rifle", &fromAngle}, {launcher, "launcher", &toAngle}});
    }
};

class oc14TriggerGP25 : public DetailFixed {
public:
    enum State { released, pulled };

    FIELD(Object*, RifleBounds);     // how far it is pulled for the rifle,
    FIELD(Object*, LauncherBounds);  // and for the launcher
    FIELD(float, safeStop, kShare);  // how far of the first way it goes with the rifle on safe
    FIELD(FireSelector*, selector);
    FIELD(oc14GP25Selector*, launcherSelector);

    bool isTrigger() const override { return true; }
    bool worksRifle() const { return launcherSelector->state == oc14GP25Selector::rifle; }
    // How far it pulls the rifle's rod.
    float getRodPercent() const { return worksRifle() ? getPull(RifleBounds) : 0; }
    float getPull(const Object* bounds) const { return getInCurrentBoundsPercentPosition(bounds); }
    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    Squeeze squeeze;
};

// The pull of the trigger cocks it and lets it fall. Then it waits until the trigger has been let go.
class oc14GP25Hammer : public DetailFixed {
public:
    enum State { led, falling, rebounding, waiting };

    FIELD(Vec3, startAngle);  // at rest; struck at `fromAngle`, cocked at `toAngle`
    FIELD(oc14TriggerGP25*, launcherTrigger);
    FIELD(Grenade*, grenade);
    FIELD(const Clip*, soundFire);
    FIELD(const Clip*, soundConnect);

    void check(const Complaint& report) override;

protected:
    void afterOnUpdate() override;
    void afterOnAllAttach() override;

private:
    bool turnTo(const Vec3& angles, float degreesPerSecond);
};

// The shock of a launch throws the receiver's cover open when nothing holds that shut.
class oc14GP25VOG : public Grenade {
public:
    FIELD(ReceiverCover*, cover);
    PART(LockLever*, stock, "buttPlate");

    // A weapon that is to be taken apart is loaded.
    void onAllAttach() override;
    void onGameStart() override;

protected:
    void onLaunched() override;
};
