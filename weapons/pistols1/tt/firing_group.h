// What fires the pistol. Hammer, sear and disconnector sit in a housing that is taken out as one; the trigger
// slides in the frame, the firing pin in the slide.
#pragma once

#include "core/mechanisms/fire_control/firing_pin.h"
#include "core/parts/part_of.h"
#include "core/parts/stateful_part.h"
#include "engine/base/curve.h"

class ttGameCtrl;

// Its z axis points out of the frame.
class ttHousing : public PartOf<ttGameCtrl, StatefulPart> {
public:
    enum State {
        detached,
        preattached,  // on its way into the frame
        attached
    };

    FIELD(Object*, AttachedBounds);     // its play in the frame
    FIELD(Object*, PreAttachedBounds);  // from the seat to where it leaves the frame
    FIELD(Object*, DetachedBounds);
    FIELD(const Clip*, soundAttach);
    FIELD(const Clip*, soundConnect);
    FIELD(const Clip*, soundDisconnect);

    void onAllDetach() override { beginOn(detached); }
    void onAllAttach() override { beginOn(attached); }

protected:
    void describe(Legs& legs) override;
};

// It turns about the y axis; its angle falls as it is cocked. The half cock is the pistol's only safety: it
// locks trigger and slide.
class ttHammer : public PartOf<ttGameCtrl, StatefulPart> {
public:
    enum State {
        fire_back,      // down on the firing pin
        fire,           // falls
        safety_locked,  // held at half cock
        safety,         // on its way between half and full cock
        cocked
    };

    FIELD(Vec3, fireBackAngle);
    FIELD(Vec3, SafetyLockedAngle);
    FIELD(Vec3, SafetyAngle);  // from here on it is caught at half cock
    FIELD(Vec3, CockedAngle);
    FIELD(Vec3, maxAngle);                  // as far back as it goes
    FIELD(Object*, objSlidePusherPoint);    // of the slide
    FIELD(Object*, objPushedBySlidePoint);  // of the hammer, where the slide pushes it back
    FIELD(const Clip*, soundOnCock);
    FIELD(const Clip*, soundOnSafety);
    FIELD(const Clip*, soundFire);

    void onAllDetach() override { lock(); }
    void onAllAttach() override { lock(); }
    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;

    // The slide passes over it.
    void rotateBySlide();
    // Its travel from the firing pin to the furthest back.
    float getPercent() const { return getFromToAnglePercentRotation(1, fireBackAngle, maxAngle); }

protected:
    void describe(Legs& legs) override;
    void changeLeg(const Leg& next) override;

private:
    void lock();
    void strike();
    // A falling hammer that is caught: where it stands decides.
    void ReturnFromFire();

    Vec3 rest{0};  // where its spring, or the slide, brings it now
};

// Its turn is told by curves: of the hammer that it rests on, or of the trigger that draws it off.
class ttSear : public PartOf<ttGameCtrl, DetailController> {
public:
    enum State { onHammer, onTrigger };

    FIELD(Curve, curveOnHammer1);  // by the hammer's travel, when that is down or falls,
    FIELD(Curve, curveOnHammer2);  // about half cock,
    FIELD(Curve, curveOnHammer3);  // and cocked
    FIELD(Curve, curveOnTrigger);  // by the trigger's travel

    int state = onHammer;

    void onAllDetach() override { state = onHammer; }
    void onAllAttach() override { state = onHammer; }
    void onUpdate() override;

    // Whether it holds the hammer, at half or at full cock.
    bool isCocked();

private:
    // Turned further, it lets go of the hammer.
    static constexpr float kLetsGo = 0.55f;
};

class ttTrigger : public PartOf<ttGameCtrl, StatefulPart> {
public:
    enum State {
        blocked,  // the first stage, which a hammer at half cock allows
        pushed    // the second stage, which draws the sear off
    };

    FIELD(Object*, BlockedBounds);  // the two stages of its travel, to the rear
    FIELD(Object*, PushedBounds);
    FIELD(Object*, triggerSpringBone);               // a leaf behind the magazine,
    FIELD(Object*, TriggerSpringBoneLookFromPoint);  // which leans on that point of the trigger

    void onAllDetach() override { beginOn(blocked); }
    void onAllAttach() override { beginOn(blocked); }
    void onUpdate() override;

    void OnHousingAttach() { beginOn(blocked, 1); }
    // Its travel through both stages.
    float getPercent() const {
        return getInCurrentBoundsPercentPosition(BlockedBounds, PushedBounds->child(0));
    }

protected:
    void describe(Legs& legs) override;
};

// Pressed down by a slide that is not closed, it parts trigger and sear: one pull gives one shot.
class ttDisconnector : public PartOf<ttGameCtrl, DetailController> {
public:
    ttDisconnector() { needs({"moveBoundsObj"}); }

    FIELD(DetailController*, disconnectorPushPoint);  // how far the slide presses, on a path of its own
    FIELD(Object*, disconnectorPushPointAssist);      // of the slide: what presses

    bool isDisconnected = false;

    void onAllDetach() override { isDisconnected = false; }
    void onAllAttach() override { isDisconnected = false; }
    void onUpdate() override;
};

class ttFirePin : public PartOf<ttGameCtrl, FiringPin> {
public:
    FIELD(Object*, FiringPinPusherPoint);  // of the hammer, which rests on the pin when it is down

    void onUpdate() override;

protected:
    void onShot() override;
};
