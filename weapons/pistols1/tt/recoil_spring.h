// The recoil spring on its guide rod. Both come out of the slide together, rearwards and down.
#pragma once

#include "core/parts/detail_detachable.h"
#include "core/parts/detail_fixed.h"
#include "core/parts/part_of.h"

class ttGameCtrl;

class ttRecoilGuide : public PartOf<ttGameCtrl, DetailDetachable> {
public:
    enum Phase {
        detached = loose,
        attached_on_slide,
        preattach,   // out of its seat, still under the barrel
        predetached  // on its way out of the slide
    };
    ttRecoilGuide() { needsColliders(2); }

    FIELD(Object*, AttachedOnSlideBounds);  // its play in the seat
    FIELD(Object*, PreAttachedBounds);      // from the seat to where it is clear of the barrel
    FIELD(Object*, PreDetachedBounds);      // ... to where it leaves the slide
    FIELD(Object*, DetachedBounds);
    FIELD(Object*, AttachedOnFramePoint);  // where the frame holds it while the slide moves
    FIELD(Vec3, outAngle);                 // tilted, clear of the barrel
    FIELD(const Clip*, soundConnect);
    FIELD(const Clip*, soundDisconnect);
    FIELD(const Clip*, soundIn);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

// The spring's free end. The bushing holds it back; without the bushing a finger can squeeze it.
class ttRecoilSpring : public PartOf<ttGameCtrl, DetailFixed> {
public:
    ttRecoilSpring() { needs({"moveBoundsObj"}); }

    FIELD(Object*, SpringEndAttachedFixedPos);  // of the slide: where the bushing holds it
    FIELD(Object*, SpringEndNoGoPoint);         // of the guide: squeezed further, it slips out of the fingers

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
