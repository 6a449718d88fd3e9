// The way of a part, written once as a table: the legs it moves on, and what takes it from one leg to the
// next.
//
// The table moves the part; the loader checks the scene against it; the test finger reads from it how to
// drag; and the tutorial's ghosts are animated along it. A part fills it in `describe`:
//
//   legs.leg(attached).along(attachedBounds).pose(fromAngle).spring(Spring::toStart(4));
//   legs.leg(detached).loose(detachedBounds).pose(toAngle);
//   legs.go(attached, detached).atEnd().when(off(coverObj)).sound(soundOut);
//   legs.go(detached, attached).overZone().when(off(coverObj)).sound(soundIn);
//
// Angles and bounds are read from the part's own fields whenever they are needed, so they may change on the
// way.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "core/parts/condition.h"
#include "core/parts/detail_controller.h"
#include "engine/base/curve.h"

// What moves a part that no finger moves: towards an end of its path, or to a pose.
class Spring {
public:
    static Spring toStart(float unitsPerSecond) { return Spring(-unitsPerSecond, nullptr); }
    static Spring toEnd(float unitsPerSecond) { return Spring(unitsPerSecond, nullptr); }
    static Spring turnTo(const Vec3& angles, float degreesPerSecond) {
        return Spring(degreesPerSecond, &angles);
    }
    static Spring turnTo(const Vec3&&, float) = delete;

    // Follows the game's slow motion.
    Spring& slowed();
    // Relaxes on the way: at the end it pulls with that share of its strength.
    Spring& relaxingTo(float share);
    // Acts only then; the first spring of a leg that may act does.
    Spring& when(Condition condition);

private:
    friend class Legs;
    Spring(float speedAlong, const Vec3* turnedTo) : speed(speedAlong), angles(turnedTo) {}

    float speed;
    const Vec3* angles;
    bool isSlowed = false;
    float relaxed = 1;
    Condition mayAct;
};

// One stretch of the way. Its number is the part's phase or state while it is there.
class Leg {
public:
    // A part may be on several legs in one state: this one counts as that state.
    Leg& countsAs(int state);
    Leg& named(const char* legName);

    // It slides from the start of the path to its end and back.
    Leg& along(Object*& path);
    Leg& along(std::function<Object*()> path);
    // It lies or is carried about in an area, off the weapon. The leg is then called "detached".
    Leg& loose(Object*& area);
    // It stays at that point, and may turn there.
    Leg& standing(Object*& point);
    // It turns on the spot with the finger, about its parent's up axis.
    Leg& turning(const Vec3& from, const Vec3& to);
    // ... or as if the finger pulled a point in front of it.
    Leg& pointing(const Vec3& from, const Vec3& to);
    // ... or about any axis, 0, 1 or 2, as a lever whose end goes with the finger as that looks.
    Leg& lever(int axis, const Vec3& from, const Vec3& to);
    // The turn takes it along a path, as a cam does: so far by so much of the turn.
    Leg& cams(Object*& path, const Curve& curve);

    // Another part stands in its way, at that fraction of the path or turn, while that holds: it can't go
    // further towards the end, or back towards the start. What has passed it already is not held up.
    Leg& rearStop(const float& fraction, Condition when);
    Leg& frontStop(const float& fraction, Condition when);
    // It rides on that object there. Without a word it rides on what the part belongs to.
    Leg& on(Object* carrier);

    // The pose it turns to. Without one it keeps the pose it has.
    Leg& pose(const Vec3& angles);
    // The pose follows the travel: the first at the start of the path, the second at its end.
    Leg& tilting(int axis, const Vec3& atStart, const Vec3& atEnd);
    // All these angles are fields of the part, read whenever they are needed: what is gone by then won't do.
    Leg& turning(const Vec3&&, const Vec3&) = delete;
    Leg& turning(const Vec3&, const Vec3&&) = delete;
    Leg& pointing(const Vec3&&, const Vec3&) = delete;
    Leg& pointing(const Vec3&, const Vec3&&) = delete;
    Leg& lever(int, const Vec3&&, const Vec3&) = delete;
    Leg& lever(int, const Vec3&, const Vec3&&) = delete;
    Leg& pose(const Vec3&&) = delete;
    Leg& tilting(int, const Vec3&&, const Vec3&) = delete;
    Leg& tilting(int, const Vec3&, const Vec3&&) = delete;

    // While no finger holds it.
    Leg& spring(Spring spring);
    // While no finger holds it, another part drives it: it stands at that fraction of its path. When the
    // condition does not hold, its springs act.
    Leg& driven(std::function<float()> fraction, Condition condition = {});
    // While a finger holds it, whatever the finger does: pins and screws work themselves out.
    Leg& whileHeld(Spring spring);
    // What is heard when it arrives at an end of its travel, once for each arrival.
    Leg& clicking(const Clip* atStart, const Clip* atEnd);

    int number = 0;
    int state = 0;
    std::string name;
    bool isLoose = false;
    bool isFixedPath = false;  // known as soon as the scene is loaded
    std::function<Object*()> path;
    Object** pivot = nullptr;

    enum Turning { none, byFinger, byDirection, byPush };
    Turning turns = none;
    // The finger's turn leads to a smaller angle.
    bool turnsDown() const { return turns == byFinger && from->y > to->y; }
    const Vec3* from = nullptr;  // the ends of the turn, or of the tilt
    const Vec3* to = nullptr;
    int axis = 1;
    bool tilts = false;
    const Vec3* held = nullptr;  // the pose
    const Curve* cam = nullptr;
    std::vector<Spring> freeSprings;
    std::vector<Spring> heldSprings;
    std::function<float()> driver;
    Condition isDriven;
    struct Stop {
        const float* fraction;
        bool isRear;
        Condition when;
    };
    std::vector<Stop> stops;
    Object* carrier = nullptr;
    const Clip* startClick = nullptr;
    const Clip* endClick = nullptr;
};

// What takes a part from one leg to another. All that is said of it must hold.
class Transition {
public:
    // Where the part is. Each of these also wants a push further that way, unless another push is named.
    Transition& atStart();
    Transition& atEnd();
    Transition& below(float fraction);  // of the travel or of the turn
    Transition& beyond(float fraction);
    Transition& past(Object*& point);          // it lies beyond that point, on the way to the path's end
    Transition& turnedTo(const Vec3& angles);  // at or beyond that pose of its turn
    Transition& turnedShortOf(const Vec3& angles);
    Transition& turnedTo(const Vec3&&) = delete;
    Transition& turnedShortOf(const Vec3&&) = delete;
    // A loose part is seen over its way in: over the zone at an end of the next path, or as far beside that
    // path further in. Or it is seen over the zone of that object.
    Transition& overZone();
    Transition& overZone(Object*& zone);
    // A part that has just come off there goes on again only after it has been moved away, or let go.
    Transition& onceAway();

    // A push along an axis of the parent: X, -Z. Several are wanted together.
    Transition& push(Vec3 axis);
    Transition& anyPush();
    Transition& held();
    Transition& notHeld();
    // A part that no finger holds needs no push.
    Transition& orFree();
    // A push the way that the next leg leads on from there counts as well.
    Transition& orOnwards();
    // Only at the moment the finger lets go.
    Transition& onRelease();
    // Let go there, it needs no push.
    Transition& orPutDown();
    Transition& when(Condition condition);

    // What happens then: first the place, pose and sound, then the new state, then the rest.
    Transition& placed(float fraction);  // on the next path, in its pose
    Transition& posed();                 // in the next pose at once
    Transition& sound(const Clip* clip);
    Transition& letGo();
    // The finger goes over to that part.
    Transition& passTo(DetailController* other);
    Transition& then(std::function<void()> action);

    enum Place { anywhere, start, end, lessThan, moreThan, beyondPoint, beyondPose, beforePose, zone };
    int from = 0;
    int to = 0;
    Place place = anywhere;
    float fraction = 0;
    Object** point = nullptr;
    const Vec3* limit = nullptr;
    bool isOnceAway = false;
    std::vector<Vec3> pushes;
    bool needsPush = true;
    enum Hold { either, onlyHeld, onlyFree };
    Hold hold = either;
    bool freeNeedsNoPush = false;
    bool goesOnwards = false;
    bool isOnRelease = false;
    bool takesPutDown = false;
    std::vector<Condition> conditions;

    float placedAt = -1;
    bool takesPose = false;
    const Clip* clip = nullptr;
    bool letsGo = false;
    DetailController* takesOver = nullptr;
    std::vector<std::function<void()>> actions;
};

class Legs {
public:
    explicit Legs(DetailController& itsPart) : part(itsPart) {}

    Leg& leg(int number);
    // The transitions out of a leg are tried in the order in which they were written, each from the leg that
    // the one before has led to.
    Transition& go(int from, int to);
    // More about a leg or a transition that is there already: so a class adds its own to the table of its
    // base.
    Leg& also(int number);
    Transition& also(int from, int to);

    bool isEmpty() const { return legs.empty(); }
    const Leg& current() const { return *at(now); }
    int first() const { return legs.front().number; }
    int last() const { return legs.back().number; }
    const Leg* at(int number) const;
    const Leg* at(std::string_view name) const;
    // The first one that counts as that state.
    const Leg* inState(int state) const;
    const std::deque<Transition>& transitions() const { return ways; }
    // Whether a part that came off has been moved away, or let go, since.
    bool hasLeft() const { return hasBeenAway; }

    // One pass: move the part on its leg, then see whether it goes on to another one.
    void move();
    void check();
    // The finger has let go.
    void checkRelease();

    // The part is on that leg from now on; its path becomes the part's current bounds.
    void enter(int number);
    // A game begins with the part there, in silence. A loose part stays where it lies.
    void begin(int number, float fraction);
    // Something else than the table takes the part to that leg. Where a way leads there it ends up as if it
    // had gone that way.
    void take(int number);

    // The pose in which a part comes to a leg: its own, or that of the fraction at which it enters.
    Vec3 entryPose(const Leg& leg, float fraction) const;
    // Where the part is at that fraction of a leg: in the world, and its local angles.
    struct Spot {
        Vec3 position;
        Vec3 angles;
    };
    Spot spot(const Leg& leg, float fraction) const;
    // How far the part has come on its leg.
    float progress() const;
    // It can go no further: there its path ends, or something stands in its way.
    bool isAtRearStop() const;
    // The way the part is pushed to take that transition, in the world; zero when none is wanted.
    Vec3 pushFor(const Transition& transition) const;
    // Whether everything that is no matter of the finger allows it, and what does not.
    bool isAllowed(const Transition& transition) const;
    std::string refusal(const Transition& transition) const;
    // The transitions that lead from one leg to another, the fewest; empty when there is no way.
    std::vector<const Transition*> route(int from, int to) const;
    // The zone over which a loose part is taken, and whether it is there.
    const Collider* zoneOf(const Transition& transition) const;
    bool isOverWayIn(const Transition& transition) const;

    // Tell what does not fit together in the scene.
    void findMistakes(const Component::Complaint& complain) const;

private:
    void act(const Spring& spring);
    const Spring* acting(const std::vector<Spring>& springs) const;
    bool isReached(const Transition& transition) const;
    bool isPushed(const Transition& transition) const;
    // The way that leg leads on from where the part is.
    Vec3 wayInto(const Leg& leg) const;
    bool holds(const Transition& transition) const;
    void perform(const Transition& transition);
    // Put the part where that way leaves it, in its pose, with its sound. It is still on the old leg.
    void place(const Transition& transition);
    void click();
    void keepFromStops(float progressBefore);
    void noticeLeaving();
    Vec3 poseOf(const Leg& leg) const;

    DetailController& part;
    std::deque<Leg> legs;
    std::deque<Transition> ways;
    int now = 0;
    int cameFrom = 0;         // the leg before that
    bool hasBeenAway = true;  // since it came off: let go of, or taken out of the zones over which it goes on
    bool hasLeftZones = true;   // ... taken out of them
    bool isInSameHand = false;  // that took it off, and may now carry it across the weapon
    // What was said of legs and ways that aren't there.
    std::vector<std::string> mistakes;
    Leg noLeg;
    Transition noWay;
};
