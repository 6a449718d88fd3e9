// A pistol's slide that leaves the frame forwards, the barrel and recoil spring that it takes along, and the
// lever that keeps it on.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/rail_part.h"

// A weapon tells what lets it go, and what must be seated before it goes on:
//   slideObj->way().also(RailSlide::inside, RailSlide::onRails).when(off(slideStopObj));
//   slideObj->goesOn().when(in(barrelObj));
class RailSlide : public Slide {
public:
    enum Phase { inside, onRails };

    FIELD(Object*, RailBounds);  // from the closed position forward to where it leaves the frame
    // So far out, as a share of the rails, the recoil spring pushes it; with 0 it slides home instead.
    FIELD(float, relaxedAt, 0.08f, kShare);
    FIELD(bool, relaxesAfterShot, false);  // ... only as it comes forward from a shot
    // Where it stands for a pin to go out and in, as a share of its travel,
    FIELD(float, takeDownMark, 0.0f, kShare);
    FIELD(float, safetyStop, 0.0f, kShare);  // ... and how far it opens with the safety on
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    // A hand on another part draws it home from the rails,
    RULE(Question, drawnHomeWhen, never);
    // A hand on another part draws it to its mark.
    RULE(Question, drawnToMarkWhen, never);

    // How far it stands out on the rails: 0 in the frame, 1 off it.
    float getRailPercent() const;
    bool isAtMark() const;
    // So near that it can be drawn there.
    bool isNearMark() const;
    // A safety can go on: the slide is where that locks it, or not in its way.
    virtual bool takesSafety() const { return !isInside() || getOpenPercent() <= safetyStop; }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
    void endRecoil() override;

private:
    // The recoil spring pushes it out as far as it reaches.
    bool isPushedOut() const;

    bool hasArrived() const;

    int updatesAtHome = 0;
    bool comesFromShot = false;
};

// A barrel, or a recoil spring on its rod, that lies in a slide and comes out of it once that is off the
// frame. A slide that is drawn back leaves it behind.
class SlideInsert : public RailPart {
public:
    FIELD(RailSlide*, slide);
    FIELD(Object*, PlayBounds);  // in the slide, from its seat to where that leaves it at the rear stop
    FIELD(float, lockedTravel, 0.0f, kShare);  // over that share of its travel the slide takes it along
    // How a barrel lies that has dropped out of its lock; it does so over the locked travel.
    FIELD(Vec3, droppedAngle, kNoAngle);

    Vec3 leftBehindOn(int leg, float fraction) const override;

protected:
    void describe(Legs& legs) override;
    void afterOnStart() override;
    void afterOnUpdate() override;

private:
    // Where a slide that is so far open has it, as a share of its play.
    float leftBy(float travel) const;
};

// The lever that keeps a slide on its frame, or a barrel.
class TakeDownLever : public LockLever {
public:
    // Over this share of its way out, before home, it draws the part in when a hand takes hold of the lever;
    // closed too early, it keeps the part out there.
    FIELD(float, reach, 0.15f, kShare);
    FIELD(Vec3, blockedAngle);  // so far it can be closed while the part stands there

    // For the weapon's tables: it keeps that part on leg 0, from which leg 1 leads out. While the condition
    // holds that it fills in, the part has to go home.
    void keeps(DetailDetachable& part, RuleOf<Question>& drawnHomeWhen);
};
