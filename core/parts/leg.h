// The words in which a part's way is written: springs, legs, and what takes the part from one to the next.
#pragma once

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
    Spring& when(Question mayItAct);

private:
    friend class Legs;
    Spring(float speedAlong, const Vec3* turnedTo) : speed(speedAlong), angles(turnedTo) {}

    float speed;
    const Vec3* angles;
    bool isSlowed = false;
    float relaxed = 1;
    Question mayAct;
};

// One stretch of the way. Its number is the part's phase or state while it is there.
class Leg {
public:
    // A part may be on several legs in one state: this one counts as that state.
    Leg& countsAs(int state);
    Leg& named(const char* legName);

    // It slides from the start of the path to its end and back. Stops on a path that it had before are gone.
    Leg& along(Object*& path);
    Leg& along(std::function<Object*()> path);
    // It lies or is carried about in an area, off the weapon. The leg is then called "detached".
    Leg& loose(Object*& area);
    // It stays at that point, and may turn there.
    Leg& standing(Object*& point);
    // It turns on the spot with the finger, about its parent's up axis.
    Leg& turning(const Vec3& from, const Vec3& to);
    // It turns about any axis, 0, 1 or 2, as a lever whose end goes with the finger as that looks.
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
    // The pose follows the travel the shorter way, about whatever axis that takes.
    Leg& tipping(const Vec3& atStart, const Vec3& atEnd);
    // All these angles are fields of the part, read whenever they are needed: what is gone by then won't do.
    Leg& turning(const Vec3&&, const Vec3&) = delete;
    Leg& turning(const Vec3&, const Vec3&&) = delete;
    Leg& lever(int, const Vec3&&, const Vec3&) = delete;
    Leg& lever(int, const Vec3&, const Vec3&&) = delete;
    Leg& pose(const Vec3&&) = delete;
    Leg& tilting(int, const Vec3&&, const Vec3&) = delete;
    Leg& tilting(int, const Vec3&, const Vec3&&) = delete;
    Leg& tipping(const Vec3&&, const Vec3&) = delete;
    Leg& tipping(const Vec3&, const Vec3&&) = delete;

    // While no finger holds it.
    Leg& spring(Spring spring);
    // While no finger holds it, it slides back to the start so fast, in units for each second; 0 where it
    // stays, less where it is pushed off.
    Leg& slidingHome(float speed);
    // A part that is being put on, and is let go on a path where no spring drives it, glides home as far as
    // its way is free. From here it also turns home by itself, and in the hand, too: once that has pushed it
    // all the way in, it need not find the turn. On its first leg it glides on to the start.
    Leg& fallingHome(bool doesIt = true);
    // Let go clearly on its way out of there it comes off, though it slides home from nearer by. Else it
    // comes out of its place by a deliberate pull only.
    Leg& slippingOff(Question when = {});
    // While no finger holds it, another part drives it: it stands at that fraction of its path. When the
    // condition does not hold, its springs act.
    Leg& driven(std::function<float()> fraction, Question isItDriven = {});
    // While a finger holds it, whatever the finger does: pins and screws work themselves out.
    Leg& whileHeld(Spring spring);
    // Let go, it is pushed back along its path by that part, if there is one. That is done by code, and only
    // foretold by this.
    Leg& pushedBack(std::function<const DetailController*()> by);
    // What is heard when it arrives at an end of its travel, once for each arrival; and as it leaves the
    // start.
    Leg& clicking(const Clip* atStart, const Clip* atEnd, const Clip* fromStart = nullptr);

    int number = 0;
    int state = 0;
    std::string name;
    bool isLoose = false;
    bool isSafe = false;       // a lever here stops the trigger; that says so
    bool isFixedPath = false;  // known as soon as the scene is loaded
    bool fallsHome = false;
    Question slipsOff = [] { return false; };
    std::function<Object*()> path;
    Object** pivot = nullptr;

    enum Turning { none, byFinger, byPush };
    Turning turns = none;
    // The finger's turn leads to a smaller angle.
    bool turnsDown() const { return turns == byFinger && from->y > to->y; }
    const Vec3* from = nullptr;  // the ends of the turn, or of the tilt
    const Vec3* to = nullptr;
    int axis = 1;
    bool tilts = false;
    bool isShorterWay = false;   // of the tilt
    const Vec3* held = nullptr;  // the pose
    const Curve* cam = nullptr;
    std::vector<Spring> freeSprings;
    std::vector<Spring> heldSprings;
    std::function<float()> driver;
    Question isDriven;
    std::function<const DetailController*()> pusher;
    struct Stop {
        const float* fraction;
        bool isRear;
        Condition when;
    };
    std::vector<Stop> stops;
    Object* carrier = nullptr;
    const Clip* startClick = nullptr;
    const Clip* endClick = nullptr;
    const Clip* leavingClick = nullptr;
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
    // path further in. Or it is seen over the zone of that object. Brought and let go there, it needs no
    // push.
    Transition& overZone();
    Transition& overZone(Object*& zone);
    // A part that has just come off there goes on again only after it has been moved away: let go there, it
    // lies there, and can be picked up again.
    Transition& onceMovedAway();

    // A push along an axis of the parent: X, -Z. Several are wanted together.
    Transition& push(Vec3 axis);
    Transition& anyPush();
    Transition& held();
    Transition& notHeld();
    // A part that no finger holds needs no push.
    Transition& orFree();
    // A push the way that the next leg leads on from there counts as well,
    Transition& orOnwards();
    // or it alone.
    Transition& onwards();
    // It only frees the part. A hand that draws that straight out, past this little push or turn, need not
    // find it: the part works itself free.
    Transition& orDrawnOut();
    // A click takes it that way, too: wherever it is on its leg, if all conditions and this one hold.
    Transition& orClicked(Question mayItBe = {});
    // A hand that has drawn the part out some way and then leads it aside wants it off: it goes on by itself.
    Transition& orLedAside();
    // A mere tap is not enough, but where ghosts ask for it.
    Transition& pressedOn();
    // It frees the part to which the finger then goes over: the hand has to draw at that, too, but where
    // ghosts ask for it.
    Transition& drawnAt();
    // Only at the moment the finger lets go.
    Transition& onRelease();
    Transition& when(Condition condition);

    // What happens then: first the place, pose and sound, then the new state, then the rest.
    Transition& placed(float fraction);  // on the next path, in its pose
    Transition& posed();                 // in the next pose at once
    Transition& sound(const Clip* clip);
    Transition& letGo();
    // The finger goes over to that part.
    Transition& passTo(DetailController* other);
    Transition& then(std::function<void()> action);

    // It leads on from an end of the path or of the turn: from its start, or else from the other one.
    bool leadsFromStart() const { return place == start || place == lessThan; }
    bool leadsFromAnEnd() const { return leadsFromStart() || place == end || place == moreThan; }

    enum Place { anywhere, start, end, lessThan, moreThan, beyondPoint, beyondPose, beforePose, zone };
    int from = 0;
    int to = 0;
    Place place = anywhere;
    float fraction = 0;
    Object** point = nullptr;
    const Vec3* limit = nullptr;
    bool isOnceMovedAway = false;
    std::vector<Vec3> pushes;
    bool needsPush = true;
    enum Hold { either, onlyHeld, onlyFree };
    Hold hold = either;
    bool freeNeedsNoPush = false;
    bool goesOnwards = false;
    bool goesOnlyOnwards = false;
    bool freesWhenDrawn = false;
    bool goesWhenLedAside = false;
    bool needsMoreThanTap = false;
    bool needsDrawing = false;
    bool isOnRelease = false;
    bool goesAtClick = false;
    Question mayBeClicked;
    std::vector<Condition> conditions;

    float placedAt = -1;
    bool takesPose = false;
    const Clip* clip = nullptr;
    bool letsGo = false;
    DetailController* takesOver = nullptr;
    std::vector<std::function<void()>> actions;
};
