#include "core/parts/handling.h"

namespace {

constexpr float kOverSeat = 0.1f;
constexpr float kBesideSeat = 0.25f;  // so near a hand that aims at it lets the part go
constexpr float kFarOff = 0.3f;

}  // namespace

void Handling::goOver(bool isHeld, bool wasLoose, bool isLoose) {
    // One that a hand has put on, and past its place, is still being put on.
    const bool isCarriedPast = isInPuttingHand && isLoose;
    isInPuttingHand = isHeld && !isLoose && (isInPuttingHand || wasLoose);
    wasPutOn = !isLoose && (wasPutOn || wasLoose);
    isInTakingHand = isHeld && !isCarriedPast;
    wasClear = wasFarOff = false;
}

void Handling::notice(const Look& look) {
    wasPutOn &= !look.isHome;
    isInPuttingHand &= look.isHeld;
    isInTakingHand &= look.isHeld;
    wasClear |= look.isLoose && !look.isOverWayIn;
    wasFarOff |= look.isLoose && look.fromExit > kFarOff;
    if (look.isHeld && look.isLoose && look.fromHome >= 0) return noticeWay(look);
    wasElsewhere = isNearer = false;
    wayHome = 0;
}

void Handling::noticeWay(const Look& look) {
    if (wayHome == 0) wayHome = look.fromHome;
    const float share = look.fromHome < kBesideSeat ? 0.9f : 0.6f;
    isNearer = !isInTakingHand && look.fromHome < share * wayHome;
    wasElsewhere |= look.fromSeat >= reachOfSeat();
}

float Handling::reachOfSeat() const {
    return isNearer ? kBesideSeat : kOverSeat;
}
