// A part whose way off the weapon bends: it is drawn along one path after the other.
#pragma once

#include "core/parts/detail_detachable.h"

// One with a `lockedAngle` sits turned to that in its seat, and a finger that holds it turns it free first.
// What else must hold is told in the weapon's tables:
//   recoilObj->way().also(DetailDetachable::loose, recoilObj->lastPath()).when(off(gripObj));
class WindingPart : public DetailDetachable {
public:
    enum Phase { seated };  // the paths follow; without a lock the first one is its seat

    FIELD(std::vector<Object*>, AttachedBounds);  // each from where the one before has led to
    FIELD(Object*, DetachedBounds);
    FIELD(Vec3, lockedAngle, kNone);
    // One that has to be tilted turns to this on one of its paths: the second, if no other is named.
    FIELD(Vec3, drawnAngle, kNone);
    FIELD(int, tiltingPath, 1);
    // How fast it slides back by itself on each path, in units for each second; 0 where it stays, less where
    // it is pushed out.
    FIELD(std::vector<float>, homeSpeeds, std::vector<float>());
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundLock, nullptr);
    FIELD(const Clip*, soundUnlock, nullptr);

    int firstPath() const { return lockedAngle == kNone ? seated : seated + 1; }
    int lastPath() const { return firstPath() + static_cast<int>(AttachedBounds.size()) - 1; }

protected:
    void describe(Legs& legs) override;

private:
    static constexpr Vec3 kNone{-1};

    Vec3 tiltFrom{0};  // `fromAngle`, told so that the shorter way leads to `drawnAngle`
};
