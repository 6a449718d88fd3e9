#include "core/parts/handling.h"

#include <algorithm>

#include "core/parts/hand.h"

void Handling::goOver(bool isHeld, bool wasLoose, bool isLoose) {
    // One that a hand has put on, and past its place, is still being put on.
    const bool isCarriedPast = isInPuttingHand && isLoose;
    isInPuttingHand = isHeld && !isLoose && (isInPuttingHand || wasLoose);
    wasPutOn = !isLoose && (wasPutOn || wasLoose);
    wasPutInSeat &= wasPutOn;
    isInTakingHand = isHeld && !isCarriedPast;
    wasClear = wasFarOff = wasQuiteElsewhere = false;
}

void Handling::notice(const Look& look) {
    wasPutOn &= !look.isHome;
    wasPutInSeat &= wasPutOn && !look.isHeld;
    isInPuttingHand &= look.isHeld;
    isInTakingHand &= look.isHeld;
    wasClear |= look.isLoose && !look.isOverWayIn;
    wasFarOff |= look.isLoose && look.fromExit > kFarOff;
    wasQuiteElsewhere |= look.isLoose && look.fromExit > kQuiteElsewhere;
    if (look.isHeld && look.isLoose && look.fromHome >= 0) return noticeWay(look);
    wasElsewhere = isNearer = isApproaching = false;
    wayHome = farthest = 0;
}

void Handling::noticeWay(const Look& look) {
    if (wayHome == 0) wayHome = look.fromHome;
    // The grasp itself may move it towards its place.
    farthest = look.isMeantToMove ? std::max(farthest, look.fromHome) : look.fromHome;
    // One that lay right there already can't be led any nearer.
    const bool isRightThere = look.fromHome < kHandTrembles;
    isApproaching = look.isMeantToMove && (isRightThere || look.fromHome < farthest - kHandTrembles);
    const float share = look.fromHome < kBesideSeat ? kAimsThereFromBeside : kAimsThere;
    isNearer = !isInTakingHand && look.fromHome < share * wayHome;
    wasElsewhere |= look.fromSeat >= reachOfSeat();
}

float Handling::reachOfSeat() const {
    return isNearer ? kBesideSeat : kOverSeat;
}
