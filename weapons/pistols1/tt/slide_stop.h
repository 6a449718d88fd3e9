// The slide stop: its axle holds the barrel's link in the frame, its lever holds the slide open. A spring
// clip on the other side of the frame keeps it in.
#pragma once

#include "core/parts/part_of.h"
#include "core/parts/stateful_part.h"

class ttGameCtrl;

// The lever turns about the y axis, which points into the frame: the greater its angle, the higher it stands.
class ttSlideStop : public PartOf<ttGameCtrl, StatefulPart> {
public:
    enum State {
        pushed_by_mag,  // the follower of an empty magazine lifts it
        not_pushed_by_mag,
        predetached,  // its axle stands out, and it can be turned down
        detached
    };

    FIELD(Object*, attachBounds);  // of the axle: from its seat outwards
    FIELD(Object*, detachBounds);
    FIELD(Collider*, ConnectZone);   // the barrel's link has to be there for the axle to enter
    FIELD(Object*, SlideStopPoint);  // the slide's notch
    FIELD(Object*, slideStopZone);   // its way over the lever's tooth, along which the lever can rise
    FIELD(Vec3, toAttachAngle);      // at which the axle can be pushed in
    FIELD(Vec3, toDetachAngle);      // turned down, at which it can be taken away
    FIELD(Vec3, offStopAngle);       // the lever against the underside of the slide
    FIELD(Vec3, onStopAngle);        // in the slide's notch
    FIELD(const Clip*, soundPreDisconnect);
    FIELD(const Clip*, soundAttach);
    FIELD(const Clip*, soundDisconnect);
    FIELD(const Clip*, soundConnect);

    void onAllDetach() override { beginOn(detached); }
    void onAllAttach() override { beginOn(not_pushed_by_mag); }
    void onUpdate() override;

    bool isSeated() const { return state == pushed_by_mag || state == not_pushed_by_mag; }
    // See anew whether the magazine lifts the lever.
    void setUpStoper();
    // Whether the lever is low enough for the slide to pass.
    bool isStoperReleased() const;

protected:
    void describe(Legs& legs) override;

private:
    void limitRise();

    Vec3 highest{0};  // how far the lever can rise now
};

class ttSlideStopSpring : public PartOf<ttGameCtrl, StatefulPart> {
public:
    enum State { opened, closed };

    ttSlideStopSpring() { needs({"moveBoundsObj"}); }

    FIELD(const Clip*, soundOpen);
    FIELD(const Clip*, soundClose);

    void onAllDetach() override { beginOn(opened, 1); }
    void onAllAttach() override { beginOn(closed); }

protected:
    void describe(Legs& legs) override;
};
