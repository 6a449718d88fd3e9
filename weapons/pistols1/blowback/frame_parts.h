// What else moves on the frame: the recoil spring, the trigger guard that is opened to strip the pistol, and
// the slide stop.
#pragma once

#include "core/parts/part_of.h"
#include "core/parts/stateful_part.h"

class BlowbackGame;
class BlowbackSpring;

// The spring's free end: the slide presses it back. The spring starts and moves it.
class BlowbackSpringEnd : public PartOf<BlowbackGame, DetailController> {
public:
    FIELD(Object*, squeezedBounds);  // from its free length back
    FIELD(Object*, stretchBounds);   // from its free length forward

    bool isMovedByGame() const override { return false; }
    void onStart() override;
    void onSpringTouchReleased();
    void onSpringTouched(const BlowbackSpring& spring);
};

// Its x axis points to the muzzle.
class BlowbackSpring : public PartOf<BlowbackGame, StatefulPart> {
public:
    enum State {
        detached,
        preattached,  // on the barrel, not seated
        attached
    };
    BlowbackSpring() { needsColliders(2); }

    FIELD(Object*, detachedBounds);
    FIELD(Object*, preattachedBounds);  // from the muzzle back
    FIELD(Object*, attachedBounds);     // the last bit, to its seat
    FIELD(const Clip*, soundConnect);
    FIELD(const Clip*, soundDisconnect);
    FIELD(const Clip*, soundRemove);
    FIELD(const Clip*, soundPreattach);
    FIELD(BlowbackSpringEnd*, springEndObj);

    void onStart() override;
    void onAllDetach() override { beginOn(detached); }
    void onAllAttach() override { beginOn(attached, 1); }
    void onUpdate() override;

    // The slide goes on over it and seats it fully.
    void AttachByZatvor();

protected:
    void describe(Legs& legs) override;
    virtual bool canGoOn() const;
};

// The larger its angle, the further it is open.
class BlowbackGuard : public PartOf<BlowbackGame, StatefulPart> {
public:
    enum State { open, close };

    FIELD(Vec3, openAngle);
    FIELD(Vec3, stateChangeAngle);  // beyond it, it is open
    FIELD(const Clip*, SoundOpen);
    FIELD(const Clip*, SoundClose);
    FIELD(Object*, zatvorToSkobaPusherPoint);  // of the slide: holds the guard partly open
    FIELD(Object*, pushedBySlidePoint);        // of the guard: what the slide's point presses on

    void onAllDetach() override;
    void onAllAttach() override { beginOn(close); }
    void onUpdate() override;

protected:
    // How far it can close now.
    Vec3 closeAngle{0};

private:
    float getToZatvorPushPointAngle();
};

class BlowbackSlideStop : public PartOf<BlowbackGame, DetailController> {
public:
    enum State { on, off };  // rises to catch the slide, or not

    FIELD(Object*, zaderjkaPoint);   // its tooth
    FIELD(Collider*, zaderjkaZone);  // of the slide: the notch
    FIELD(const Clip*, soundOn);

    int state = off;

    void onStart() override;
    void onAllDetach() override;
    void onAllAttach() override { state = off; }
    void onUpdate() override;

    bool isZaderjkaReleased() const;
    // See anew whether it has to catch the slide.
    void setUpZaderjka();

private:
    bool isInNotch() const;

    Vec3 onStopAngle{0};   // raised
    Vec3 offStopAngle{0};  // against the underside of the slide
    bool isSoundOn = false;
};
