// A lever with places to rest: fire selectors and safeties.
#pragma once

#include <deque>

#include "core/parts/detail_fixed.h"

// The finger turns it from one rest to the next; half way it goes over. Each drag takes it one rest further.
class Selector : public DetailFixed {
public:
    FIELD(DetailController*, PinObj, nullptr);  // clicks into a dimple at each rest
    FIELD(const Clip*, soundToggle);

protected:
    struct Rest {
        int state;
        const char* name;
        const Vec3& angle;
    };
    // For `describe`: its rests, in the order of their angles.
    void restAt(Legs& legs, const std::vector<Rest>& rests);
    // How far down and up it turns now; another part may stand in its way.
    virtual Vec3 leastAngle() const { return fromAngle; }
    virtual Vec3 mostAngle() const { return toAngle; }

    void afterOnUpdate() override;

private:
    void movePin();

    std::deque<Vec3> halfWay;  // between the rests
    std::vector<const Vec3*> restAngles;
    Vec3 least{0};
    Vec3 most{0};
};
