// The slide: it carries the barrel, cocks the hammer, feeds, chambers and extracts. Without the slide stop it
// comes off forwards.
#pragma once

#include "core/firing/fire_shaker.h"
#include "core/parts/part_of.h"
#include "core/parts/stateful_part.h"

class ttGameCtrl;

// Its bounds form one chain from where it leaves the rails in front back to the rearmost position. Its x
// axis points to the muzzle, its z axis to the sights.
class ttSlide : public PartOf<ttGameCtrl, StatefulPart> {
public:
    enum State {
        detached,
        predetached,              // on the front of the rails, held by nothing
        attached_with_barrel,     // closed, or going back together with the barrel
        attached_without_barrel,  // further back: the barrel has stopped
        attached_stoper           // behind the slide stop's notch
    };

    FIELD(Object*, detachedBounds);
    FIELD(Object*, preDetachedBounds);            // from where it leaves the rails to the closed position
    FIELD(Object*, attachedBlockedBounds);        // closed: the play it has with a locked hammer
    FIELD(Object*, attachedWithBarrelBounds);     // to where the barrel stops
    FIELD(Object*, attachedWithoutBarrelBounds);  // to the slide stop's notch
    FIELD(Object*, attachedStoperBounds);         // to the rearmost position
    FIELD(Object*, BulletPusherPos);              // the breech face
    FIELD(Object*, BulletExtractPos);             // of the frame: a cartridge drawn behind it is thrown out
    FIELD(Object*, BulletExtractPos2);            // of the barrel: the same while the slide is off
    FIELD(const Clip*, soundBack);
    FIELD(const Clip*, soundRelease);
    FIELD(const Clip*, soundConnect);
    FIELD(const Clip*, soundDisconnect);
    FIELD(FireShaker*, shakerObj);

    bool stayOnZaderjka = false;  // rests on the slide stop
    bool isFireBack = false;      // driven back by a shot

    void onAllDetach() override;
    void onAllAttach() override;
    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;
    void onUpdate() override;

    bool isOnRails() const { return state >= attached_with_barrel; }
    bool isOnFirePosition() { return way().current().number == closed; }
    // A shot drives a slide back that is not behind the barrel.
    void Fire();
    // The slide stop's axle goes in: it draws the slide and the barrel into place.
    void OnSlideStopPreConnect();

protected:
    void describe(Legs& legs) override;
    void beforeCheck() override;

private:
    static constexpr int closed = attached_stoper + 1;  // a leg of its own that counts as with the barrel

    void moveCartridge();
};
