// What a hand tries with a part, from its press until it is clear whether anything has come of that.
#pragma once

#include "core/game/clip.h"
#include "engine/base/maths.h"

class Effort {
public:
    // A hand has taken hold of that part; it may have pressed on another one.
    Effort(DetailController& itsPart, DetailController* pressedOn, DetailController& itsTrigger);
    // In every frame while it holds that.
    void follow();

    // Nothing has come of it.
    bool isInVain() const;
    // The part lies loose as before, and was not brought to its place: that is no try.
    bool isMovedAbout() const;
    // It has come onto the weapon,
    bool isPutOn() const;
    // ... or off it.
    bool hasComeOff() const;
    // The hand has drawn it to where it would go on, and clearly further, though something holds it there.
    bool isHeldBack() const;
    // All the while it was where it is now.
    bool hasStayed() const;
    // It has given way a little, as a barrel that recoils, and is back.
    bool hasSprungBack() const;
    // The hand has pulled, and not only touched.
    bool isPull() const;
    // On which part it came down: a catch, perhaps, or what rides on the one that it has taken.
    const DetailController& pressedOn() const { return seen ? *seen : part; }
    // The part at which it has pulled: what carries one that is barred is taken in place of that.
    DetailController& meant() const;
    // It has pushed that part on to where that is already.
    bool pushesHome(const DetailController& one) const { return pushedOut(one) < -kStraight; }
    // It has pushed the part the way on which that move begins.
    bool pushesTo(const ClipMove& move) const;
    // ... or the other way.
    bool pushesAgainst(const ClipMove& move) const;
    // It has drawn away from that part, the way that one goes off what carries it.
    bool leaves(const DetailController& one) const;
    // Ghosts led the part, and the hand hasn't pulled it the other way.
    bool followsGhosts() const;

    DetailController& part;
    TutorClip led;           // what ghosts showed when it began, if they led that part: else nothing
    bool hasServed = false;  // meanwhile it has fired, or another part was in hand as well

private:
    // How straight it has pushed the way on which that move begins: 1 right so, -1 the other way.
    float pushedFor(const ClipMove& move) const;
    // How straight it has pushed that part off its seat: 1 right off, -1 right back.
    float pushedOut(const DetailController& one) const;
    static constexpr float kStraight = 0.5f;
    // What it has done with the part stays so.
    bool hasGoneOn() const;
    // It came down on the trigger, and meant that.
    bool isPullAtTrigger() const;
    // It stands away from home, and is back where the hand has moved it from.
    bool hasFallenBack() const;
    // A lever has left its rest, and something holds it right there.
    bool isStoppedAtOnce() const;
    // The hand had lifted it off its sear, and that holds it again in the same place.
    bool isCaughtAgain() const;

    DetailController* const seen;
    DetailController& trigger;
    const int leg;
    const float travelled;
    const Vec3 place;   // as it stood on what carries it,
    const Quat turn;    // ... and was turned
    float moved = 0;    // the most it has been away from there
    float dragged = 0;  // ... and the finger, in units
    Vec3 push{0};       // ... and where to
    bool isOverSeat = false;
    // Where the finger was as something held the part back, and which way it would have gone on; else none.
    Vec3 heldBackAt{0}, heldBackFrom{0};
};
