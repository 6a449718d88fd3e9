// What hands have lately done with a part: one took it off, brings it to its place, or has put it on. Its
// table asks this where the movement alone doesn't tell what a hand means by it.
#pragma once

#include "core/parts/hand.h"

class Handling {
public:
    // How a part is seen in a pass.
    struct Look {
        bool isHeld = false;
        bool isLoose = false;
        bool isHome = false;         // fully in its place
        bool isOverWayIn = false;    // this and the rest only counts off the weapon
        float fromExit = 0;          // so far beside the place where it came off
        float fromHome = 0;          // ... beside its place on the assembled weapon; below 0 when it has none
        float fromSeat = 0;          // ... beside the nearest place where it may sit
        bool isMeantToMove = false;  // by the finger that holds it
    };
    void notice(const Look& look);
    // It goes over to another leg.
    void goOver(bool isHeld, bool wasLoose, bool isLoose);
    // A game begins: nobody has put it where it is.
    void forget() { *this = Handling(); }
    // Where it is now it is to stay: what a hand has put on goes home no further by itself.
    void leaveThere() { wasPutOn = isInPuttingHand = wasPutInSeat = false; }
    // A hand has let it go right over its seat: it goes all the way home.
    void putInSeat() { wasPutInSeat = wasPutOn; }

    // On the weapon: a hand has put it on, and it has not been fully in its place since;
    bool isPutOn() const { return wasPutOn; }
    // and that hand still holds it,
    bool isPuttingOn() const { return isInPuttingHand; }
    // or has let it go over its seat.
    bool isPutInSeat() const { return wasPutInSeat; }
    // Off it: the hand that holds it took it off.
    bool isTakenAway() const { return isInTakingHand; }
    // It has been seen clear of all its ways in since it came off.
    bool hasBeenClear() const { return wasClear; }
    // The hand that took it off only trembles, or moves it aside, until it has carried it well away.
    bool mayGoOnAgain() const { return !isInTakingHand || wasFarOff; }
    // Let go here it goes to its seat, so near is that: a hand has brought it from elsewhere.
    bool isBroughtTo(float fromSeat) const { return wasElsewhere && fromSeat < reachOfSeat(); }
    // The hand that took it off has carried it quite elsewhere, and back.
    bool isBroughtBack(float fromSeat) const {
        return isInTakingHand && wasQuiteElsewhere && fromSeat < kBesideSeat;
    }
    // The hand that holds it leads it nearer to its place than it has been.
    bool isLedHome() const { return isApproaching; }
    // It has clearly brought it there, and is not the one that took it off.
    bool isBrought() const { return isNearer; }
    // So near to its seat a part is over it.
    float reachOfSeat() const;

private:
    void noticeWay(const Look& look);

    bool wasPutOn = false;
    bool wasPutInSeat = false;
    bool isInPuttingHand = false;
    bool isInTakingHand = false;
    bool wasClear = true;
    bool wasFarOff = false;
    bool wasQuiteElsewhere = false;
    bool wasElsewhere = false;  // in this hand
    bool isApproaching = false;
    bool isNearer = false;
    float farthest = 0;  // from its place, in this hand
    float wayHome = 0;   // from where this hand took the loose part; 0 for none
};
