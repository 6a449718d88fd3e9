// The triggers of weapons whose sear holds a striker.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/fire_control/striker.h"
#include "core/mechanisms/fire_control/trigger.h"

// Pulled, it lets the striker go: in automatic fire each time the bolt has closed; else once, and a bolt that
// has drawn the striker back past the sear cuts it off until it is let go. It also tells what its sear holds:
// that may be a step.
class SearTrigger : public Trigger {
public:
    enum Sear { free, holding };

    FIELD(Striker*, striker);
    PART(Breech*, slide, "boltCarrier");
    FIELD(Vec3, safetyAngle, kNoAngle);           // as far as it goes on safe, if that stops it
    FIELD(float, releasePull, 0.9f, kShare);      // so far pulled, it lets the striker go,
    static constexpr float connectsBelow = 0.2f;  // and once it was cut off it has to come forward so far
    FIELD(const Clip*, soundConnect);

    // What else must hold for it to reach the sear: the weapon is closed.
    RULE(Question, connectedWhen);

    // Pulled since the bolt has cut it off, it is to be let go first.
    bool isToBeLetGo() const { return isDisconnected; }
    // Under an open bolt a pull lets nothing go.
    int stopsOnWayTo(int leg) const override;

    int standing() const override;
    std::string stateName(int itsState) const override { return itsState == holding ? "holding" : "free"; }

protected:
    Vec3 limitAngle() const override;
    void afterOnStart() override;
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

    bool isAutomatic() const { return selector && selector->fireMode() == FireMode::automatic; }
    // The bolt keeps it from the sear.
    virtual bool isCutOff() const { return striker->isDrawnPastSear(); }

    bool isDisconnected = false;  // by the bolt, until it is let go

private:
    bool isReleasing() const;

    Sear sear = free;
};

// That of a pistol: its pull also draws the striker a little further back. It comes forward only while the
// sear holds that, so before the slide is drawn back it lies at the rear.
class StrikerTrigger : public SearTrigger {
public:
    FIELD(float, draws, 0.0f, kShare);  // so far it draws the striker back, as a share of that one's way
    // The blade in its face: out at `fromAngle`, pressed at `toAngle`.
    FIELD(DetailController*, triggerBladeObj, nullptr);
    // As far as it goes without the blade, if that stops it. Its second collider is the place beside that.
    FIELD(Vec3, blockedAngle, kNoAngle);

    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;
    void check(const Complaint& report) override;

protected:
    Vec3 restAngle() const override { return striker->isCocked ? toAngle : fromAngle; }
    Vec3 limitAngle() const override;
    void afterOnStart() override;
    void afterOnAllAttach() override;
    void afterOnUpdate() override;
    // Only a slide that is back does that, not one on its way off the frame.
    bool isCutOff() const override { return slide->isInside() && !slide->isOnFirePosition(); }

private:
    bool isBladePressed = true;  // by the last finger that took it; ghosts show a whole pull
};
