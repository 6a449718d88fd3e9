// Levers with places to rest, and switches: fire selectors, safeties, the locks of other parts, and all else
// that goes over from one rest to the next.
#pragma once

#include <deque>
#include <utility>

#include "core/parts/detail_fixed.h"

// Between which angles a lever can be turned now.
class TurnLimits {
public:
    Vec3 least{0};
    Vec3 most{0};

    // While that holds it can't be turned past that angle; one that is past it already can't come back.
    void stopAt(const Vec3& angle, Condition when) { stops.push_back({&angle, std::move(when)}); }
    void stopAt(const Vec3&&, Condition) = delete;

    // Its ends, where nothing stops it, and about which axis it turns.
    void setEnds(const Vec3& end, const Vec3& otherEnd, int axis);
    // In every pass, after that, for a lever that stands at `now`. Turned right against a stop it can go back
    // to its `rest`.
    void heedStops(int axis, const Vec3& now, const Vec3& rest);
    bool allows(const Vec3& angle, int axis) const;
    std::string told() const;  // the stops, in the words of a refusal
    // How much of them is in the way from one angle to another.
    int missing(const Vec3& from, const Vec3& to, int axis) const;

private:
    struct Stop {
        const Vec3* angle;
        Condition when;
    };
    std::vector<Stop> stops;
};

// The places at which a lever rests, in the order of their angles, up or down. Clicks take it on to the last
// one, or to where it is stopped, and there it turns round.
class Rests {
public:
    struct Rest {
        int state;
        const char* name;
        const Vec3* angle;
    };

    // About which axis the lever turns.
    void set(std::vector<Rest> its, int axis);
    const std::vector<Rest>& all() const { return places; }
    // How much of these limits keeps a lever from going over from one state to another.
    int hindrances(const TurnLimits& limits, int from, int to) const;
    // For `describe`: the ways between them. Half way it goes over, out of the finger's hold, and at a click
    // where these limits allow it. Going back may sound different.
    void connect(Legs& legs, const TurnLimits& limits, const Clip* on, const Clip* back);
    // Whether the next click takes it from that rest to the one beside it.
    bool leads(size_t from, size_t to) const;
    void hasGone(size_t from, size_t to) { goesBack = to < from; }
    // A game begins: clicks go on from the first one to the last.
    void forget() { goesBack = false; }
    // How far a lever is from the nearest one: 1 half way between two.
    float awayFrom(float angle) const;

private:
    std::vector<Rest> places;
    std::deque<Vec3> halfWay;
    int axis = 1;
    bool goesBack = false;
};

// The finger turns it from one rest to the next, or slides it along its path, if it has one; half way it goes
// over. A click takes it on as well: at its last rest it turns round. A button may go on at every touch.
class Selector : public DetailFixed {
public:
    FIELD(DetailController*, PinObj, nullptr);  // clicks into a dimple at each rest
    FIELD(const Clip*, soundToggle);
    FIELD(const Clip*, soundBack, nullptr);  // to the rest before, where that is another sound
    FIELD(int, axis, 1, Range{0, 2});        // about which it turns: 0, 1 or 2 for its own x, y or z
    FIELD(bool, goesAtTouch, false);

    // While that holds it can't be turned past that angle; one that is past it already can't come back.
    void stopAt(const Vec3& angle, Condition when) { limits.stopAt(angle, std::move(when)); }
    void stopAt(const Vec3&&, Condition) = delete;

    void onGameStart() override;
    void check(const Complaint& report) override;
    std::string heldUp() const override { return limits.told(); }
    int stopsOnWayTo(int leg) const override { return rests.hindrances(limits, way().current().number, leg); }
    bool isTurnedLever() const override { return true; }

protected:
    using Rest = Rests::Rest;
    // For `describe`: its rests, in the order of their angles, up or down.
    void restAt(Legs& legs, const std::vector<Rest>& places);
    // From one place a finger may go on to another in the same direction.
    bool hasPlacesBetween() const { return rests.all().size() > 2; }
    // A path takes it from one rest to the other, and no turn.
    virtual bool slides() const { return moveBoundsObj; }
    // Between which angles a hand turns it, where nothing stops it.
    virtual std::pair<Vec3, Vec3> ends() const { return {fromAngle, toAngle}; }

    void afterOnUpdate() override;

private:
    // For `describe`, of one that slides, or goes on at a touch.
    void snapThrough(Legs& legs);

    TurnLimits limits;
    Rests rests;
};

// A lever that keeps another part in its place: locked at `fromAngle`, open at `toAngle`. It has to be
// turned: a click is enough only of a small one, and where ghosts turn it.
class LockLever : public Selector {
public:
    enum State { locked, open };

    FIELD(bool, goesAtClick, false);

protected:
    void describe(Legs& legs) override {
        restAt(legs, {{locked, "locked", &fromAngle}, {open, "open", &toAngle}});
        if (goesAtClick) return;
        legs.also(locked, open).orClicked(never);
        legs.also(open, locked).orClicked(never);
    }
    void afterOnAllAttach() override { beginOn(locked); }
    void afterOnAllDetach() override { beginOn(open, 1); }
};

// A safety of its own, beside the fire selector or without one: off at `fromAngle`, on at `toAngle`. Every
// game begins with it off; the weapon says what it stops.
class SafetyLever : public Selector {
public:
    enum State { off, on };

protected:
    void describe(Legs& legs) override { restAt(legs, {{off, "off", &fromAngle}, {on, "on", &toAngle}}); }
};

// A slide with two rests, at the ends of its path. Half way it goes over, and lets go of the finger; a button
// does so at every touch.
class SlidingSwitch : public DetailFixed {
public:
    enum State { off, on };

    SlidingSwitch() { needs({"moveBoundsObj"}); }

    FIELD(bool, goesAtTouch, false);
    FIELD(bool, isOnWhenStripped, false);  // how a game begins with the weapon taken apart
    FIELD(const Clip*, soundToggle);

protected:
    void describe(Legs& legs) override;
    void afterOnAllDetach() override;
};
