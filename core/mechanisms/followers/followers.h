// Small parts that nobody handles: springs, links and levers that only go where another part takes them. The
// scene says which; no code is needed.
#pragma once

#include "core/parts/detail_controller.h"

class Follower : public DetailController {
public:
    bool isMovedByGame() const override { return object->layer() == Layer::touchable; }
    void lateUpdate() override { follow(); }

protected:
    virtual void follow() = 0;
};

// Its forward axis points at something.
class PointsAt : public Follower {
public:
    FIELD(Object*, target);

protected:
    void follow() override { LookToPointRotate(target->position()); }
};

// The link on which a barrel hangs: it points to its pin while that is in, and lies along the barrel without.
class PinnedLink : public Follower {
public:
    PART(DetailController*, pin, "slideStop");
    FIELD(Object*, target);       // the place of the pin
    FIELD(Object*, targetAlone);  // lies ahead of it on the barrel

protected:
    void follow() override { LookToPointRotate((pin->isOff() ? targetAlone : target)->position()); }
};

// Goes on its path as far as something takes it along.
class RidesAlong : public Follower {
public:
    RidesAlong() { needs({"moveBoundsObj"}); }

    FIELD(Object*, target);

protected:
    void follow() override;
};

// A spring's free end: stands at the end of its path unless that point, which rides on another part, presses
// it back. On its way it turns from `fromAngle` to `toAngle`, as a bolt's head does.
class PressedBack : public Follower {
public:
    PressedBack() { needs({"moveBoundsObj"}); }

    FIELD(Object*, pusher);

protected:
    void follow() override;
};

// A button, plunger or latch that a hand presses as it takes hold of a part in its place: it goes to the end
// of its path, or turns to `toAngle`, and comes back when that is let go.
class PressedAlong : public Follower {
public:
    FIELD(DetailController*, part);
    FIELD(bool, onlyAtHome, false);      // not in another state of that one, such as unfolded
    FIELD(float, speed, 8.0f, kAbove0);  // of its way, for each second

protected:
    void follow() override;

private:
    float pressed = 0;
};

// Turns from `fromAngle` to `toAngle`, or goes along its path if it has one, as another part does its own
// way.
class MovesWith : public Follower {
public:
    FIELD(std::vector<DetailController*>, leader);         // of several the one that takes it farthest
    FIELD(Curve, curve, Curve({{0, 0}, {1, 1}}), kShare);  // how far, by how far the other one has gone

protected:
    void follow() override;
};
