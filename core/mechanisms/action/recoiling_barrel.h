// A barrel that a shot drives back a little way, to its stop; there it hands the shot on to the action.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/takedown/winding_part.h"

// The weapon's cartridge names it as what a shot drives: `drivenObj: barrel`. What lets it go is told in the
// weapon's tables:
//   barrelObj->way().also(RecoilingBarrel::seated, RecoilingBarrel::leaving).when(off(capObj));
class RecoilingBarrel : public DetailDetachable, public ShotDriven {
public:
    enum Phase { seated, leaving };  // on the first of its paths off the frame; the others follow

    FIELD(Object*, AttachedBounds);      // from its seat back to its stop
    FIELD(float, recoilSpeed, kAbove0);  // units for each second
    FIELD(float, springSpeed, kAbove0);
    FIELD(Breech*, action);
    // An action that rides on it keeps it back while it is open, or draws it back as it opens: how far, by
    // how far that is open.
    FIELD(Curve, curveOnAction, Curve(), kShare);
    // Another one it pushes: where that stands closed, riding on the barrel.
    FIELD(Object*, actionPusher, nullptr);
    // Where a hand on another part draws it, as a share of its recoil.
    FIELD(float, takeDownMark, 0.0f, kShare);

    // The paths by which it leaves the frame, from its seat on; none for one that stays.
    FIELD(std::vector<Object*>, OffBounds, std::vector<Object*>());
    FIELD(std::vector<float>, homeSpeeds, std::vector<float>());  // as those of a `WindingPart`
    FIELD(Vec3, tippedAngle, kNoAngle);                           // to this it tips on the last one
    // So far on the last one, as a share, drives it a shot that nothing stops.
    static constexpr float overrunsTo = 0.1f;
    FIELD(const Clip*, soundFront, nullptr);
    FIELD(const Clip*, soundBack, nullptr);
    FIELD(const Clip*, soundIn, nullptr);
    FIELD(const Clip*, soundOut, nullptr);

    bool isFireback = false;  // driven back by a shot
    Condition drivenBack() const {
        return {[this] { return isFireback; }, "a shot drives it"};
    }

    // What else must hold for it to push an action that doesn't ride on it: the weapon is closed.
    RULE(Question, reachesAction);
    // What else must hold for its spring to drive it home: that is in.
    RULE(Question, sprungWhen);
    // A hand on another part draws it to its mark.
    RULE(Question, drawnToMarkWhen, never);
    // Nothing holds it in its seat: from there a shot drives it on, off the frame.
    RULE(Question, overrunsWhen, never);

    // For the weapon's tables: that bolt rides on it, and can open only at its rear stop. A hand on the bolt
    // draws it there first, and leads it home after the bolt has closed.
    void locks(Slide& bolt);

    int lastPath() const { return seated + static_cast<int>(OffBounds.size()); }

    void Fire() override { isFireback = AttachedPhase == seated; }
    void onAllDetach() override;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { isFireback = isOverrunning = false; }
    void afterOnAllDetach() override { isFireback = isOverrunning = false; }
    void afterOnUpdate() override;

private:
    bool isAtRear() const;
    bool isDrawnByBolt() const { return lockedBolt && lockedBolt->touchedDown; }
    float nextPlace() const;
    float keptBack() const;
    void recoil();
    void overrun();

    Slide* lockedBolt = nullptr;
    bool isOverrunning = false;
};

// It stands up between barrel and bolt and locks them together; as the barrel goes back it drops.
class LockingBlock : public WindingPart {
public:
    FIELD(RecoilingBarrel*, barrel);
    FIELD(Vec3, droppedAngle);

protected:
    void afterOnStart() override { raisedAngle = fromAngle; }
    void afterOnUpdate() override;

private:
    Vec3 raisedAngle{0};
};
