// The base of every part that moves: it takes the finger, keeps the finger's motion, and offers the moves and
// turns from which the parts' own rules are made.
#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <vector>

#include "core/parts/purpose.h"
#include "core/parts/rule.h"
#include "core/parts/sound_ctrl.h"
#include "engine/scene/collider.h"
#include "engine/scene/component.h"
#include "engine/scene/rigid_body.h"

class Camera;
class Leg;
class Legs;
class Workbench;

// Bounds are either a path, from an object to its first child, or an area: an object without a child, whose
// collider holds the part in its box. A percent of travel or of turn is a fraction from 0 to 1.
class DetailController : public Component, public Purpose {
public:
    // The axes of a part's parent, in which pushes are told.
    static constexpr Vec3 X{1, 0, 0}, Y{0, 1, 0}, Z{0, 0, 1};
    // For fields with angles that a part may do without.
    static constexpr Vec3 kNoAngle{-1};

    // Where the part moves now. Rules change it as the part goes on.
    FIELD(Object*, moveBoundsObj, nullptr);
    // The rest or closed pose, and the working or open one: local angles.
    FIELD(Vec3, fromAngle, 0.0f);
    FIELD(Vec3, toAngle, 0.0f);
    FIELD(const Clip*, soundFallDown, nullptr);  // without it what falls is heard by its mass
    // How high over the table the first and the second finger carry a loose part.
    FIELD(float, onTouchYDelta1, 0.3f, kFrom0);
    FIELD(float, onTouchYDelta2, 0.65f, kFrom0);
    // The weapon lies on the part as long as that sits on it: so high the frame's pivot has to be for it, the
    // right way up, and turned over. The loader works it out from the drawing.
    FIELD(float, holdsUp, 0.0f, kFrom0);
    FIELD(float, holdsUpTurned, 0.0f, kFrom0);

    Workbench* game = nullptr;
    bool touchedDown = false;         // a finger holds the part
    bool touchedDownByOther = false;  // ... and another part handed it over
    int touchFingerIndex = 0;         // 1 or 2 while held
    // The part's motion in this pass: the finger's while held, else the last spring step. It stands until
    // something sets it.
    Vec3 moveDelta{0};
    std::unique_ptr<SoundCtrl> soundCtrl;

    DetailController();
    ~DetailController() override;

    // Something has been moved. If that now lies over this one, which lies loose, it glides from there.
    virtual void giveWay() {}
    // What glides over the table is at once where it was going, and lies loose there.
    virtual void arrive() {}
    // It still falls or glides, and may come to lie elsewhere.
    virtual bool isLanding() const { return false; }

    // What the engine and the game controller call. Overrides call the base first, as a rule.
    void onContactStay(const Contact& contact) override;
    virtual void OnCollision(const Contact&) {}
    void physicsUpdate() override;
    virtual void onStart();      // once
    virtual void onAllDetach();  // a game starts with the weapon taken apart
    virtual void onAllAttach() {}
    // A game starts, and all parts are in their places: cartridges are loaded. What the scene has left
    // inactive is there only in games with shots.
    virtual void onGameStart();
    virtual void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex);
    // However far the finger has gone on, the part follows it by short steps: the rest of a quick movement is
    // made up for in the next frames.
    virtual void onTouch(Vec3 touch_position);
    // What has been clicked, and moves by itself while it is held, as a button does, goes all the way first.
    bool hasFollowedTo(Vec3 touch_position) const;
    // It works itself free in the hand: where that goes meanwhile, the part follows afterwards.
    void keepHandWaiting() { isWorkingFree = true; }
    virtual void onTouchUp();
    virtual void onUpdate() {}  // every pass, several in a frame

    Vec3 getPivot() const { return object->position(); }
    // Whether fingers reach the part.
    void unsetTouchingLayer(bool isUnTouching);
    // Hand the finger that holds this part over to another one. One that has left already holds nothing.
    void ToggleTouchToOther(DetailController* otherObj);
    // Whoever takes hold of this one has that part in hand: a handle, or a catch. Null for all others.
    virtual DetailController* handsOnTo() const { return nullptr; }
    // Whoever takes hold of that one has this part in hand: it is its button, or a handle.
    virtual bool isTakenBy(const DetailController& hold) const { return hold.handsOnTo() == this; }
    // ... or this one comes free by it at least, as a magazine does by its catch.
    virtual bool isFreedBy(const DetailController& hold) const { return isTakenBy(hold); }
    // A finger that has taken hold of it is still down, though the part may have got rid of that,
    bool isInHand() const;
    // The finger on it takes hold again once the part has gone on.
    void takeAgain(Vec3 touch_position);
    // Most of it hangs out of the weapon. Loose it lies well clear of that, or it would look as if it still
    // hung there.
    virtual bool hangsBeside() const { return false; }
    // How far the finger that holds it has been from where it took hold.
    float draggedBy() const { return dragged; }
    // That finger has meant to move. One that only rests on the part, or clicks on it, trembles: whoever asks
    // what a hand means asks this first.
    bool isMeantToMove() const;
    // ... and has not only nudged it.
    bool isCarried() const;
    // Where that finger came down, and where it is; and whether it has meant to move since it was there.
    Vec3 handCameAt() const { return touchStart; }
    Vec3 handAt() const { return touchWanted; }
    bool isMeantToMoveFrom(Vec3 place) const;
    // No hand has led it anywhere yet.
    void forgetDrag() { dragged = slipped = 0; }
    // Where on it a finger holds it, or last did.
    Vec3 heldAt() const;
    // Where the part would be if it had only gone that finger's way, and had not turned in the hand.
    Vec3 placeAsDrawn() const { return takenFrom + drag(); }
    // How far that finger has led it, and how far it has come by that: since it was taken, or has worked
    // itself free in the hand.
    Vec3 led() const { return touch_current - ledFrom; }
    Vec3 followed() const { return heldAt() - followsFrom; }
    void leadAnew();
    // How fast it flies off if the hand lets go of it now, in units for each second.
    Vec3 thrown() const;
    // The finger that holds it has gone there; the part doesn't follow yet.
    void noticeFinger(Vec3 touch_position);
    // The way of that finger from where it took hold to where it is.
    Vec3 drag() const { return touchWanted - touchStart; }
    // It came down on this part, and has not gone on since.
    bool isClick() const;
    // The part moves otherwise from now on: the finger holds it where it is.
    void holdAnew();

    // --- Moving within bounds. Without bounds given, the current ones hold. ---
    void keepInBounds() { keepInBounds(moveBoundsObj); }
    void keepInBounds(const Object* bounds);
    void keepInBounds(const Object* p1, const Object* p2);
    // From the start of a path to its end.
    static Vec3 alongPath(const Object* path);
    // How far along it a place lies, as a share of its length, on the path or beside it; not clamped.
    static float shareOfPath(const Object* path, Vec3 place);
    // The distance from the start over the length of the path; not clamped.
    float getInCurrentBoundsPercentPosition() const {
        return getInCurrentBoundsPercentPosition(moveBoundsObj);
    }
    float getInCurrentBoundsPercentPosition(const Object* bounds) const;
    float getInCurrentBoundsPercentPosition(const Object* p1, const Object* p2) const;
    void setInCurrentBoundsPercentPosition(float percent) {
        setInCurrentBoundsPercentPosition(percent, moveBoundsObj);
    }
    void setInCurrentBoundsPercentPosition(float percent, const Object* bounds);
    void setInCurrentBoundsPercentPosition(float percent, const Object* p1, const Object* p2);

    // Follow the finger's motion, turning towards the pose: on a path as it looks along that, wherever it
    // leads.
    void deltaMove(Vec3 pose);
    // Carry a loose part under the finger, over the table.
    void freeMove(Vec3 pose);
    // Where the finger that holds the part would have it, were it loose.
    Vec3 placeInHand() const { return placeUnder(touch_current); }
    // ... or would have had it where it let go, though the part hadn't come so far.
    Vec3 placeMeant() const;
    // One step of a spring: the way of this pass.
    void springMove(Vec3 springForce, Vec3 pose);
    // Another part pushes this one along its path: it gives way to a point of that part. False when the point
    // does not reach it.
    bool pushedToEnd(const Object* pusher);
    bool pushedToStart(const Object* pusher);

    // How a way of the part looks to the finger that holds it: its direction over the table, of length 1.
    // What rises leads away from the user.
    static Vec3 seenWay(Vec3 direction);
    // How long that way looks, as a share of its length: a finger that moves a part goes no further than the
    // part seems to.
    static float seenShare(Vec3 direction);
    // How far the part is pushed in that direction in this pass: by the finger, as it looks, or by a spring.
    float pushAlong(Vec3 direction) const;
    // How well the hand has kept to that direction in the last moments: 1 straight on, 0 across it. A hand
    // trembles, and a mouse goes by steps.
    float headsFor(Vec3 direction) const { return glm::dot(normalised(heading), seenWay(direction)); }
    // The hand leads it that way on purpose: one that only leads it on, or holds it, trembles.
    bool isLedTo(Vec3 direction) const;
    // The hand that holds it goes across that path, as both are seen.
    bool isLedAcross(const Object* path) const;
    // The same along the parent's axes.
    Vec3 getLocalMoveDirection() const;
    // How far the test point lies from the anchor along the parent's axes.
    Vec3 getLocalRelativePosition(Vec3 testPoint, Vec3 anchorPoint) const;
    // Whether the part stands at that point.
    bool standsAt(const Object* point) const;

    // Whether the point is seen over that zone as it would be anywhere on a straight way from its place to
    // a seat.
    bool isSeenOverWay(const Collider* zone, Vec3 seat, Vec3 checkPoint) const;
    // How far the part looks from a point, in widths of the screen.
    float getToPointScreenPDistance(Vec3 checkPoint) const;

    // --- Turning. Axes are 0, 1, 2 for x, y, z; angles are local. ---
    // A reading beyond an end is reflected once, not clamped.
    float getFromToAnglePercentRotation(int axesNum) const {
        return getFromToAnglePercentRotation(axesNum, fromAngle, toAngle);
    }
    float getFromToAnglePercentRotation(int axesNum, Vec3 fromAngle1, Vec3 toAngle1) const;
    // Along the shortest arc, the percent clamped.
    void setFromToAnglePercentRotation(float percent) {
        setFromToAnglePercentRotation(fromAngle, toAngle, percent);
    }
    void setFromToAnglePercentRotation(Vec3 fromAngle1, Vec3 toAngle1, float percent);
    // The axis about which most of a turn by those angles goes.
    static int axisOf(Vec3 turn);
    // On one axis, not clamped. The other two are those of `fromAngle1`.
    void setFromToAnglePercentRotation(int axesNum, float percent) {
        setFromToAnglePercentRotation(axesNum, fromAngle, toAngle, percent);
    }
    void setFromToAnglePercentRotation(int axesNum, Vec3 fromAngle1, Vec3 toAngle1, float percent);

    // From the pivot to where the finger that holds it pulls on it now.
    Vec3 heldLever() const;
    // How far the finger went round the part in this pass, about the parent's up axis.
    float getTouchRotateDelta() const;
    // Turn with the finger about the parent's up axis, between two limits on y. One that slips on the part
    // need only keep to its way by that share, and still takes it all along.
    void Rotate(Vec3 upTo, Vec3 downTo, float keptTo = 1);
    // A lever that turns about any axis: it goes from pose to pose while the finger goes the way that its
    // point on the lever goes between them.
    void RotateByDeltaMove(int axis_id, Vec3 fromAngle1, Vec3 toAngle1);
    // The way that the lever's point goes between these poses: where a finger holds it, or is about to.
    Vec3 leverWay(Vec3 fromAngle1, Vec3 toAngle1, const Vec3* heldAt = nullptr) const;
    // ... for a hand that pushes it there, where so much of that turn is done: a lever that goes half round
    // about the up axis follows it along its arc, and also straight over its axis.
    Vec3 leverWayFor(Vec3 push, int axis_id, Vec3 fromAngle1, Vec3 toAngle1, float done) const;
    // Turn towards the angles by at most so many degrees.
    void SpringRotate(float rotateSpeed, Vec3 to_angle);
    // Point the forward axis at something.
    void LookToPointRotate(Vec3 lookToPointPosition);
    // Turn about the parent's up axis until a point that rides on the part lies in the direction of another
    // one.
    void turnPointTowards(const Object* ownPoint, Vec3 target);

    // Whether the game starts it and moves it in every pass. What follows another part, or is moved by one,
    // isn't; nor is a plain `DetailController`, unless a finger can take hold of it.
    virtual bool isMovedByGame() const;
    // Another part before or after which this one has to be moved in every pass, wherever the scene draws the
    // two: because one of them needs to know where the other is now.
    virtual const DetailController* movesBefore() const { return nullptr; }
    virtual const DetailController* movesAfter() const { return nullptr; }
    // Whether it pushes on the part after which it moves: so it comes before all others that move after
    // that.
    virtual bool movesItOn() const { return false; }

    // The part's way; without legs when it can't be written as a table.
    Legs& way() { return describedWay(); }
    const Legs& way() const { return describedWay(); }

    // What it rides on while it is on that leg.
    virtual const Object* carrierOn(const Leg& leg) const;

    // --- What others ask of it; see Condition. ---
    // How far it has gone, from 0 to 1: on its path, or from `fromAngle` to `toAngle`.
    virtual float travelled() const;
    // Where that stands in a field which rules read themselves, if they do.
    virtual float* toldTravel() { return nullptr; }
    // The number of the state that it is in. Each class names its own.
    virtual int standing() const { return stateless; }
    static constexpr int stateless = std::numeric_limits<int>::min();
    // The state in which conditions find it: while its way ahead is foretold, that of the leg there.
    int foundIn() const;
    // The state in which it is fully in its place.
    int home() const;
    // What rules mean by off(part): it is off the weapon or, where it never comes off, open. See also
    // `isLoose`.
    bool isOff() const { return isOffIn(foundIn()); }
    // ... in that state.
    virtual bool isOffIn(int state) const;
    virtual std::string stateName(int state) const;
    void created() override;
    void check(const Complaint& report) override;

    // What a weapon's game says of it in fields, beyond its table.
    const std::vector<const RuleField*>& rules() const { return ruled; }

protected:
    std::vector<const RuleField*> ruled;  // each RULE adds itself

    friend class Legs;
    friend class Foretold;
    // Write down the part's legs and transitions.
    virtual void describe(Legs&) {}
    // Go over to another leg: take its place and pose (Legs::place), then its state (Legs::enter).
    virtual void changeLeg(const Leg&) {}

    // Tell the game that the part has gone over to another state; steps may be done by it. Legs do so by
    // themselves.
    void reached(int stateBefore);
    // The finger has gone that way while the part could not follow yet: it makes up for that now.
    void catchUp(Vec3 direction) { touch_next -= direction; }

    RigidBody* body() const { return object->get<RigidBody>(); }
    // On the table on which the weapon lies.
    const Clip* soundOfFall(float mass) const;
    const Camera& camera() const;

private:
    // Written down when it is asked for first.
    Legs& describedWay() const;
    // How far the finger is from there, as it looks: in pixels of a picture that is 720 high.
    float handFrom(Vec3 place) const;
    // From the pivot to there, across the axis about which the finger turns the part.
    Vec3 leverTo(Vec3 point) const;
    // From the pivot to there, as the part itself sees it.
    Vec3 armTo(Vec3 point) const;
    void Move(Vec3 toMove, Vec3 pose);
    // Where a loose part is that a finger there carries.
    Vec3 placeUnder(Vec3 finger) const;
    // The finger's motion in this pass, along a path between these points.
    Vec3 fingersWay(const Object* p1, const Object* p2) const;
    bool pushed(const Object* pusher, Vec3 direction);

    static constexpr float kMoveSpeed = 200;  // limits of every step, for each second
    static constexpr float kTurnSpeed = 360;
    static constexpr float kAngularDrag = 15;

    AudioSource* audioSource = nullptr;
    Object* touchPivotObj = nullptr;  // the point by which the finger holds the part
    Vec3 startDetachedPos{0};
    Vec3 StartDetachedLocalRot{0};
    Vec3 touch_current{0};  // the finger's last two points on the table
    Vec3 touch_next{0};
    Vec3 touchToLever{0};  // from the finger's point on the table to the end of the lever on which it pulls
    Vec3 smallLever{0};    // the lever on which it pulls, as the part sees it; 0 for one of some length
    Vec3 armToMiddle{0};   // ... when the finger took hold: the bounds of a turning part change
    Vec3 heading{0};       // the finger's motion, evened out
    bool isLedByFinger = false;  // in its motion of this pass
    bool isWorkingFree = false;  // ... of the last frame, by itself
    bool waits = false;          // ... for that to end, before it follows the finger
    float dragged = 0;
    float slipped = 0;          // the same as it looks; see `handFrom`
    bool isNewPress = false;    // no finger that was down already
    bool isTakenAgain = false;  // by the finger that has just clicked it over
    Vec3 touchStart{0};
    Vec3 takenFrom{0};  // there the part was then
    Vec3 ledFrom{0};
    Vec3 followsFrom{0};
    Vec3 touchWanted{0};  // where the finger is, though the part may not have followed it yet
    bool isOnlyToFire = false;
    float touchHeight = 0;
    float prevSoundForce = 0;
    mutable const Camera* eye = nullptr;
    const std::unique_ptr<Legs> table;
    mutable bool isDescribed = false;
    mutable std::optional<int> foretoldState;  // of a part without a table
};
