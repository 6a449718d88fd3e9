// What a hand means that leads a part, or has just let it go. Hands tremble, cut corners, stop short and go
// too far: the part's table asks this where the part's motion alone doesn't tell which way it is to take.
#pragma once

#include "core/parts/legs.h"

class Legs::Intent {
public:
    explicit Intent(const Legs& itsTable) : table(itsTable), part(itsTable.part) {}

    // --- While it leads the part ---
    // It pushes the way that this transition asks.
    bool isPushed(const Transition& transition) const;
    // It pushes towards the end of the path where that way begins.
    bool isPushedTo(const Transition& transition) const;
    // A hand that pushes a part aside from an end of its path takes it a little way back, too: it never goes
    // quite straight. One that draws it back along the path goes a little aside.
    bool isPushedAsideAt(const Transition& transition, float end) const;
    // It draws the other part off, which this one holds: by this one, or another hand draws at that itself.
    bool draws(const DetailController& other) const;
    // It draws the part straight out, leads it aside, or round a corner: the way by which that works itself
    // free. Null when there is none.
    const Transition* wayFree() const;
    // Of the free ways in that lie under the loose part this one is seen nearest to it.
    bool isNearestWayIn(const Transition& transition) const;
    // It draws the part past the little push or turn that would free it.
    bool isDrawnPast(const Transition& transition) const;
    // Where it would have the part, were that loose.
    bool isStillOverWayIn() const;

    // --- When it has let go ---
    // So near to an end of that path the part goes there by itself, as a share of the path.
    static float nearlyThere(const Object& path);
    // Nearly at an end: the part goes on there.
    std::optional<Glide> goesOn() const;
    // It has clicked on what ghosts turn over to another rest.
    std::optional<Glide> whereAsked() const;
    // The part turns over to that rest by itself, if nothing is in the way. What is drawn, or taken off,
    // wants a hand.
    std::optional<Glide> overTo(int rest) const;
    // The way on which a part that is let go there leaves the weapon; null when it doesn't.
    const Transition* wayOut(Place from) const;
    // The way that leads on from there towards that along a path, if it is free.
    const Transition* nextOutwards(const Leg& leg) const;
    // It has put the loose part down where that way leads on,
    bool isPutDownFor(const Transition& transition) const;
    // and right over its seat.
    bool isPutInSeat(const Transition& transition) const {
        return table.hand.isBroughtTo(besideSeatOf(transition));
    }

    // How far beside the nearest place where it sits the loose part is seen.
    float besideNearestSeat() const;
    // How the part is seen now.
    Handling::Look look() const;

private:
    // Nothing holds the part, or the hand frees it by drawing it past, or aside.
    bool needsNoPush(const Transition& transition) const;
    // It leads on into the next leg; and how far it pushes that way in this pass.
    bool headsInto(const Transition& transition) const;
    float pushInto(const Transition& transition) const;
    // That way names its pushes: it wants them all.
    bool isPushedAlongAxes(const Transition& transition) const;
    // No hand is on the part that turns, or one only holds it, and thereby it turns to where that way begins.
    bool turnsByItself(const Transition& transition) const;
    // It turns the part to the end where that way begins, or leads it on from there.
    bool isTurnedTo(const Transition& transition) const;
    // A part that has just come off, and is moved aside, does not want to go on again.
    bool isJustOff(const Transition& transition) const;
    // It took the part off there, and more often carries it past than back in.
    bool isCarriedPast(const Transition& transition) const;
    // It pushes the way that this leg leads, or the next one where the part is put on.
    bool isPushedAlong(const Transition& transition) const;
    // The part is seen right before its way in, not beside that.
    bool isLinedUp(const Transition& transition) const;
    bool isLedAsideFrom(const Transition& transition) const;
    // It has gone so far, though aslant, that it would have the part off the weapon if it had kept to the
    // ways there, of which that is the next.
    bool isDrawnAslant(const Transition& next) const;
    // How long the ways look to the hand that the part has still to go until it is off the weapon.
    float leftOutwards() const;
    // The way on from that leg towards the table, if it is free and no push aside.
    const Transition* outwards(const Leg& leg) const;
    // Where the part leaves the weapon, if it ever does.
    std::optional<Vec3> exitFromWeapon() const;
    // It leads the part into the next leg, and has left this one a little before its end.
    bool isLedRoundCornerOf(const Transition& transition) const;
    // It has drawn the part towards that way off, and then pushed it back.
    bool isLedBackFrom(const Transition& out) const;
    // On a leg between its place and the table a part is clearly on its way off before it is nearly there.
    bool isClearlyOnItsWay(Place from) const;
    // It has turned the part nearly to the next leg.
    const Transition* wayTurned() const;
    // It has turned a lever most of the way to where that clicks over to its next rest.
    std::optional<Glide> overToRest() const;
    // It has drawn the part nearly past a catch, which then holds it.
    const Transition* wayToCatch() const;
    // It has drawn the part nearly to an end of its path, where that stays.
    std::optional<Glide> nearlyDrawnTo() const;
    // How far beside the place to which that way leads the part is seen: home, or where else it sits.
    float besideSeatOf(const Transition& transition) const;
    // ... if it were there.
    float besideSeatOf(const Transition& transition, Vec3 place) const;
    // How far beside the ways that it goes on the weapon it is seen, from there until it is home;
    float besideWayHome(const Transition& transition) const;
    // and beside that place on them, as the hand has aimed.
    float besidePlaceOn(const Leg& leg, float fraction) const;

    const Legs& table;
    const DetailController& part;
};
