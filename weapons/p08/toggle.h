// The action of the Luger: a toggle of two links that locks the bolt while it lies straight, and the plate
// that covers its sear.
#pragma once

#include "core/mechanisms/action/recoiling_barrel.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"

// Its rear link hinges in the barrel's extension, its front one pushes and draws the bolt. Closed at
// `fromAngle`, broken right up at `toAngle`. Off the weapon it lies flat on one knob and the last colliders
// of hinge and bolt.
class p08Toggle : public DetailDetachable, public Breech {
public:
    enum Phase { hinged, comingOut };

    FIELD(Object*, AttachedBounds);                 // from its hinge out of the extension
    FIELD(Object*, joint);                          // between the links
    PART(DetailController*, linkObj, "frontLink");  // the front one; the bolt hangs at its end
    FIELD(DetailController*, boltObj);
    FIELD(Object*, boltBounds);  // where that goes in the extension, from closed to open
    // Levers and catches that go along while the barrel is on the frame.
    FIELD(std::vector<DetailController*>, takenAlong);
    FIELD(RecoilingBarrel*, barrel);
    // So far the ramps of the frame lift it, by how far the barrel has gone back.
    FIELD(Curve, curveOnBarrel, kShare);
    FIELD(FeedingEmmiter*, cartridge);
    FIELD(float, heldOpenAt, kShare);                    // there it catches over an empty magazine,
    PART(DetailController*, catchObj, "holdOpenCatch");  // on this: down at `fromAngle`, up at `toAngle`
    FIELD(Vec3, proppedAngle);            // a cocked striker keeps it so far open in a barrel that is off
    FIELD(float, openingSpeed, kAbove0);  // degrees for each second
    FIELD(float, closingSpeed, kAbove0);
    PART(FireShaker*, fireShakerObj, "weapon");
    FIELD(const Clip*, soundForward);
    FIELD(const Clip*, soundBack);
    FIELD(const Clip*, soundOnStop);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    bool isHeldOpen = false;
    // Off the weapon link and bolt are turned to their `toAngle`, which gives room behind the bolt.
    bool isFolded = true;

    // The pin of its hinge is in.
    RULE(Condition, isPinned, toBeSaid);
    // The barrel is on the frame, whose spring closes the toggle.
    RULE(Question, sprungWhen, toBeSaid);
    RULE(Question, proppedWhen, toBeSaid);
    RULE(Question, fallsShutWhen, toBeSaid);

    void Fire() override { isFireback = true; }
    bool isInside() const override { return AttachedPhase == hinged; }
    bool isWorking() const override { return isInside() && isPinned() && sprungWhen(); }
    float getOpenPercent() const override;
    bool isDriven() const override { return isFireback; }
    DetailController& part() override { return *this; }
    bool isCaughtOpen() const override { return isHeldOpen; }

    void created() override;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override {
        isFireback = isHeldOpen = false;
        poseLinks();
    }
    void afterOnAllDetach() override {
        isFireback = isHeldOpen = false;
        isFolded = true;
    }
    void afterOnUpdate() override;

private:
    void endRecoil();
    void catchOpen();
    void poseLinks();

    bool isFireback = false;
    float linkLength = 0;
    Quat boltTurn = kNoRotation;  // in the extension
};

// Slid forward it lifts itself out of the frame. A shot that drives the barrel forward knocks it off.
class p08Cover : public DetailDetachable {
public:
    enum Phase { seated, lifting };

    FIELD(Object*, AttachedBounds);
    FIELD(Object*, LiftBounds);
    FIELD(Vec3, tippedAngle);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    RULE(Question, knockedOffWhen, never);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
