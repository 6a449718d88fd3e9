// The barrel on its swinging link, and the bushing that holds its muzzle in the slide.
#pragma once

#include "core/parts/detail_detachable.h"
#include "core/parts/part_of.h"

class ttGameCtrl;

// Locked to the slide it goes back with it until the link has drawn it down. Its forward axis points to the
// muzzle, the link's one from the slide stop's axle to the barrel.
class ttBarrel : public PartOf<ttGameCtrl, DetailDetachable> {
public:
    enum Phase {
        detached = loose,
        attached_move,    // on the frame, moved by the link
        attached_unmove,  // seated in a slide that is off
        predetached       // on its way out of the slide
    };

    FIELD(Object*, AttachedBounds);   // its play in the seat
    FIELD(Object*, PreAttachBounds);  // from the seat to where it leaves the slide
    FIELD(Object*, DetachBounds);
    FIELD(Object*, attachedLookToPoint);  // of the slide, at the muzzle: the barrel tilts about it
    FIELD(DetailController*, BarrelLinkObj);
    FIELD(Object*, BarrelLinkMovePoint);        // its lower end: on the slide stop's axle,
    FIELD(Object*, BarrelLinkUnmovePoint);      // hanging from the seated barrel,
    FIELD(Object*, BarrelLinkDisconnectPoint);  // folded to pass through the slide
    FIELD(Object*, BarrelLinkBarrelPoint);      // its upper end
    // Where it points: a path, along which it goes with a point of the slide.
    FIELD(DetailController*, BarrelLinkLookToPoint);
    FIELD(Object*, BarrelLinkLookToPointMover);
    FIELD(const Clip*, soundConnect);
    FIELD(const Clip*, soundDisconnect);
    FIELD(const Clip*, soundAttach);
    FIELD(const Clip*, soundPreDetach);

    // The link is joined to the frame, or no longer.
    void AttachMove();
    void AttachUnMove();

protected:
    void describe(Legs& legs) override;
    void changeLeg(const Leg& next) override;
    void afterOnAllDetach() override { hangLink(); }
    void afterOnAllAttach() override { hangLink(); }
    void afterOnUpdate() override;

private:
    void hangLink();
    void MoveBarrelByBarrelLink();
};

// It turns about its x axis, which points to the muzzle.
class ttBushing : public PartOf<ttGameCtrl, DetailDetachable> {
public:
    enum Phase {
        detached = loose,
        attached,    // locked
        predetached  // turned free, on its way off the muzzle
    };

    FIELD(Object*, AttachBounds);  // from the locked position to where it leaves the slide
    FIELD(Object*, DetachBounds);
    FIELD(Vec3, AttachedAngle);
    FIELD(Vec3, DetachedAngle);
    FIELD(const Clip*, soundConnect);
    FIELD(const Clip*, soundDisconnect);
    FIELD(const Clip*, soundReleaseSpring);
    FIELD(const Clip*, soundAttach);

protected:
    void describe(Legs& legs) override;
};
