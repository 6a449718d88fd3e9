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
#include <optional>
#include <string>
#include <vector>

#include "core/parts/handling.h"
#include "core/parts/leg.h"

class Legs {
public:
    explicit Legs(DetailController& itsPart) : part(itsPart) {}

    Leg& leg(int number);
    // The transitions out of a leg are tried in the order in which they were written, each from the leg that
    // the one before has led to.
    Transition& go(int from, int to);
    // At the end of that leg a hand draws it off, or it also slides off by itself; and a hand puts it back on
    // over the zone there. More may be said of that way on.
    Transition& drawnOff(int leg, const Clip* out, const Clip* in);
    Transition& slidesOff(int leg, const Clip* out, const Clip* in);
    // More about a leg or a transition that is there already: so a class adds its own to the table of its
    // base.
    Leg& also(int number);
    Transition& also(int from, int to);
    // More about the only way on which a loose part goes on.
    Transition& alsoOn();

    bool isEmpty() const { return legs.empty(); }
    const Leg& current() const { return imagined ? *imagined->leg : *standsOn; }
    int first() const { return legs.front().number; }
    int last() const { return legs.back().number; }
    // It was on that leg before this one.
    bool hasComeFrom(int number) const { return cameFrom == number; }
    const Leg* at(int number) const;
    const Leg* at(std::string_view name) const;
    // On some of its legs, in these states, the part stops a trigger.
    void markSafe(const std::function<bool(int state)>& isIt);
    // There are legs on which it does.
    bool canBeSafe() const;
    // Whether it leads off the weapon.
    bool comesOff() const;
    // The direction in which it leaves that along a path; else none.
    Vec3 wayOut() const;
    // The part moves by itself in the hand, as a button does, and stays on the weapon.
    bool movesWhenHeld() const;
    // The first one that counts as that state.
    const Leg* inState(int state) const;
    const std::deque<Leg>& all() const { return legs; }
    const std::deque<Transition>& transitions() const { return links; }
    // Whether the hand that holds the loose part may take it that way: back where it took it off only after
    // it has carried it well away.
    bool mayGoOn(const Transition& transition) const {
        return hand.mayGoOnAgain() || transition.to != cameFrom;
    }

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
    // had gone that way. A form of the part may do without that leg: it stays where it is.
    void take(int number);

    // The pose in which a part comes to a leg: its own, or that of the fraction at which it enters.
    Vec3 entryPose(const Leg& leg, float fraction) const;
    // Where the part is at that fraction of a leg: in the world, and its local angles.
    struct Spot {
        Vec3 position;
        Vec3 angles;
    };
    Spot spot(const Leg& leg, float fraction) const;
    // How much keeps the part from going on to that leg, or that far along it, whatever a hand does with it:
    // what its ways ask, as far as that is missing, and what stands in its way. The part itself is asked as
    // if it had come there.
    int hindrancesTo(int leg, float fraction) const;

    // It sets out for that leg by itself, as soon as what that asks is so, and for no hand.
    bool goesAlone(int leg) const;

    // A hand leads it, or has let it go nearly at an end of its path: it goes on there as if still led.
    bool isLed() const { return part.touchedDown || glides; }
    // ... and that hand doesn't only rest on it, where it is as good as home.
    bool isDrawn() const;

    // While the way ahead is foretold, the part's own conditions are asked as if it were further on.
    bool isImaginedOn(const Object* path) const {
        return imagined && current().path && current().path() == path;
    }
    bool isImaginedTurning(Vec3 from, Vec3 to) const {
        return imagined && current().turns != Leg::none && *current().from == from && *current().to == to;
    }
    // The way ahead is being foretold: what only a hand can do is still to come.
    bool isForetold() const { return imagined.has_value(); }
    // The part's state where it is foretold to be, if its legs tell that.
    std::optional<int> imaginedState() const;
    // How far the part has come on its leg.
    float progress() const;
    // How far it is on its leg after this pass when it is led to that place.
    float nextTowards(float fraction, float unitsPerSecond) const;
    // On the leg before it had come to rest, in no hand: that it has gone on is no hand's doing.
    bool hasComeByItself() const { return stoodBefore; }
    // It can go no further: there its path ends, or something stands in its way.
    bool isAtRearStop() const;
    // The hand that has just put it on may want no more than that.
    Condition isPuttingOn() const {
        return {[this] { return hand.isPuttingOn(); }, "it has just been put in"};
    }
    // It has left its place, and no hand has put it back on its way there.
    Condition isBeingTakenOff() const {
        return {[this] { return now != first() && !current().isLoose && !hand.isPutOn(); },
                "it is on its way off"};
    }
    // A hand had put it on, and it was on its way home: from now on it waits there for a hand.
    void staysHere() { hand.leaveThere(); }
    // The way the part is pushed to take that transition, in the world; zero when none is wanted.
    Vec3 pushFor(const Transition& transition) const;
    // Whether everything that is no matter of the finger allows it, and what does not.
    bool isAllowed(const Transition& transition) const;
    std::string refusal(const Transition& transition) const;
    // The transitions that lead from one leg to another, the fewest; empty when there is no way.
    std::vector<const Transition*> route(int from, int to) const;
    // A place on the way: so far along that leg. In place of a fraction it may be at rest: in its pose.
    static constexpr float kAtRest = -1;
    struct Place {
        const Leg* leg;
        float fraction;
    };
    Place place() const { return {&current(), progress()}; }
    // Where the part is, or where it will be while its way ahead is foretold.
    Vec3 position() const;
    DetailController& mover() const { return part; }
    // While one of these lives, the way is asked as if the part were there. Who asks more takes a `Foretold`.
    class Imagining {
    public:
        Imagining(const Legs& itsLegs, Place place);
        ~Imagining();
        Imagining(const Imagining&) = delete;
        Imagining& operator=(const Imagining&) = delete;

    private:
        Legs& legs;
        Object* path;
        std::optional<Place> before;
    };
    // What lies ahead of a part that a hand takes from there to that leg: each leg on the way where the part
    // comes onto it, and where it leaves it. The hand pushes on to `fraction` of the last leg, or without one
    // (-1) as far as makes sense. Where it leaves a leg on the way it goes surely past that place, or just
    // there.
    std::vector<Place> wayTo(Place from, int leg, float fraction, bool isSure = true) const;
    // How far a hand pushes a part on that has come onto a leg there.
    float pushedOn(Place entry) const;
    // What lies ahead of a part that is let go there, until it comes to rest. A hand may have drawn it there
    // that takes it off.
    std::vector<Place> wayToRest(Place from, bool isDrawn = false) const;

    // The zone over which a loose part is taken, and whether it is there.
    const Collider* zoneOf(const Transition& transition) const;
    bool isOverWayIn(const Transition& transition) const {
        return isOverWayIn(transition, hand.isTakenAway());
    }
    // It is seen right over a place where it sits on the weapon: brought there and let go, it goes on.
    bool isOverSeat() const;

    // Whether the part can go the way that a finger drags it over the table.
    bool canFollow(Vec3 drag) const;
    // ... sliding along its path, and hardly aside of that.
    bool slidesStraight(Vec3 drag) const;
    // Whether that way a finger draws it off the weapon, or opens it, though something may still hold it.
    bool isWayOff(Vec3 drag, const Vec3* pressedAt = nullptr) const;
    // ... or takes it on to another of its legs, where a finger presses on it: a stock is drawn out, and also
    // pushed in, and of a receiver that hangs in its middle the front goes down as the rear comes up.
    bool isWayOn(Vec3 drag, Vec3 pressedAt) const;

    // Tell what does not fit together in the scene.
    void findMistakes(const Component::Complaint& complain) const;

private:
    class Intent;
    // A hand has let it go nearly at an end of its path or turn: it goes on there by itself, and on that way
    // if one leads on.
    struct Glide {
        bool isToStart;
        const Transition* transition = nullptr;
        bool isLeaving = false;        // the weapon: it goes on after that way, too
        std::optional<int> rest = {};  // ... or until it is on that leg
    };

    Transition& backOn(int leg, const Clip* in);
    Transition& onlyWay(const std::function<bool(const Transition&)>& isIt, const std::string& told);
    // By whatever leads the part now. True when it works itself free in the hand.
    bool step();
    // The hand that leads it may have changed its mind, and lead it back.
    void noticeTurn();
    void act(const Spring& spring);
    void goWithFinger(const Leg& leg);
    // The finger leads it along its path.
    void follow(const Leg& leg);
    void tilt(const Leg& leg);
    const Spring* acting(const std::vector<Spring>& springs) const;
    bool isWayTo(int leg, float fraction, Vec3 drag, const Vec3* pressedAt = nullptr) const;
    // Where a part that is being put on goes on home by itself; null when it doesn't.
    const Transition* wayHome() const;
    // Whether a part that is being put on goes home by itself now, or is nearly there.
    bool isGoingHome(const Transition* home, bool isMovedByOthers) const;
    // Towards an end of its path or turn, by itself.
    void glide(bool isToStart);
    bool isReached(const Transition& transition) const;
    // A hand has let it go where it looks seated: right at the start of its path, or nearer to that than it
    // came out. There it is home, whatever the hand meant before.
    bool isLeftAtSeat() const;
    // The way that leg leads on from where the part is.
    Vec3 wayInto(const Leg& leg) const;
    bool holds(const Transition& transition) const;
    // It leads the part that way, and doesn't mean to.
    bool isSlip(const Transition& transition, const Intent& meant) const;
    void perform(const Transition& transition);
    // Put the part where that way leaves it, in its pose, with its sound. It is still on the old leg.
    void place(const Transition& transition);
    void click();
    void keepFromStops(float progressBefore);
    // How much stands in its way from there to that fraction of the leg.
    int stopsBetween(Place from, float to) const;
    // How much has to change for a hand to keep the part there, and not go over to another one that way.
    int missingToKeep(const Transition& passing) const;
    Vec3 poseOf(const Leg& leg) const;
    float restOn(Place place) const;
    float pulledTo(Place place) const;
    bool goesOnFree(const Transition& transition, float from, float rest) const;
    float exitOf(const Transition& transition, float fraction) const;
    // Somewhat further on, where that can be: a hand doesn't stop right there.
    float surelyPast(const Transition& transition, float exit) const;
    float entryOf(const Transition& transition, const Spot& exit) const;

    bool isOverWayIn(const Transition& transition, bool isJustItsEntry) const;
    bool isOverWayIn(const Transition& transition, bool isJustItsEntry, Vec3 place) const;

    std::optional<Place> imagined;

    DetailController& part;
    std::deque<Leg> legs;
    std::deque<Transition> links;
    int now = 0;
    const Leg* standsOn = nullptr;  // the one of that number
    int cameFrom = 0;               // the leg before that
    bool clicksAtStart = true;      // when it arrives there: it has been away since
    bool clicksAtEnd = true;
    Handling hand;
    Vec3 cameOffAt{0};
    float takenFrom = 0;       // how far it was when a hand took hold of it, or came to this leg with it
    float turnedAt = 0;        // ... or where that hand last turned back with it
    float ledTo = 0;           // ... and how far it has led it since,
    Vec3 handLedTo{0};         // ... and was itself then
    bool isAtRest = false;     // it has come to rest on this leg, and no hand has had it since,
    bool stoodBefore = false;  // ... and so it had on the one before
    bool hasJustCome = false;  // to this leg in the hand that holds it, and has not moved on yet
    float hasComeAt = 0;       // ... from there
    Vec3 leftOver{0};          // of the finger's motion in this pass, where its path ended
    std::optional<Glide> glides;
    // What was said of legs and ways that aren't there.
    std::vector<std::string> mistakes;
    Leg noLeg;
    Transition noWay;
};
