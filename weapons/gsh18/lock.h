// The barrel and the bolt of the GSh-18. The barrel turns to unlock; the bolt is a block behind it, which
// sits in the slide and comes out of it only past a barrel that is drawn forward.
#pragma once

#include "core/mechanisms/action/rail_slide.h"

// Locked at `toAngle`, it is turned to `fromAngle` and then drawn out. Pushed in, it swings home by itself.
class gsh18Bolt : public DetailDetachable {
public:
    enum Phase { seated, comingOut };

    FIELD(Object*, AttachedBounds);  // from its seat out of the slide
    FIELD(Vec3, blockedAngle);       // so far it turns while the barrel is home, or loaded
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundOnPos);
    FIELD(const Clip*, soundOutPos);

    // The barrel lets it turn.
    RULE(Condition, isFree, toBeSaid);

    bool isLocked() const;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { object->setLocalEuler(toAngle); }
    void afterOnUpdate() override;

private:
    Vec3 limit{0};
};

// Without a bolt it slips forward from its seat, and goes home once the bolt is locked behind it.
class gsh18Barrel : public SlideInsert {
public:
    enum Phase { inside, ahead };

    FIELD(gsh18Bolt*, bolt);
    FIELD(Object*, OutBounds);  // from its seat forward, where it makes room for the bolt
    FIELD(const Clip*, soundOnPos);
    FIELD(const Clip*, soundOutPos);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    bool waitsForBolt = false;
};
