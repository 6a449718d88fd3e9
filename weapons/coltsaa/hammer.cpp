#include "weapons/coltsaa/hammer.h"

#include "weapons/coltsaa/game.h"

COMPONENT(coltsaaHammer);
COMPONENT(coltsaaTrigger);

void coltsaaHammer::describe(Legs& legs) {
    constexpr float kPulled = 0.75f;
    const Question isHeld = [this] { return weapon().triggerObj->triggeredPercent < kPulled; };
    // The hand must have brought the next chamber.
    const Question isThere = [this] {
        const GatedCylinder& cylinder = *weapon().cylObj;
        return cylinder.AttachedPhase != Cylinder::inside || cylinder.isAtChamber();
    };
    notches = {{"safety", &SafeAngle, isHeld, soundOnSafe},
               {"halfCock", &HalfCockAngle, isHeld, soundOnHalfCock},
               {"cocked", &CockedAngle, isHeld && isThere, soundCock}};
    NotchedHammer::describe(legs);
    // Cocked, it can only fall.
    for (const int lower : {down, safety, halfCock})
        legs.also(cocked, lower).when(is(weapon().triggerObj, Trigger::pulled));
}

float coltsaaHammer::aboveNotch() const {
    if (CockedState != safety && CockedState != halfCock) return kNone;
    return object->localEuler().y - notches[static_cast<size_t>(CockedState - 1)].angle->y;
}

bool coltsaaHammer::isBlockingTrigger() const {
    constexpr float kResting = 2;  // degrees
    return aboveNotch() < kResting;
}

void coltsaaHammer::afterOnUpdate() {
    constexpr float kDrawn = 4;  // degrees
    constexpr float kTouching = 0.5f;
    NotchedHammer::afterOnUpdate();
    const float above = aboveNotch();
    if (above == kNone) return;
    if (above > kDrawn) hasWayToNotch = true;
    if (above > kTouching) return;
    if (hasWayToNotch && !touchedDown) soundCtrl->PlaySound(soundMisFire);
    hasWayToNotch = false;
}

Vec3 coltsaaHammer::limitAngle() const {
    constexpr float kPlay = 1;  // degrees
    const GatedCylinder& cylinder = *weapon().cylObj;
    const bool isStuck =
        cylinder.AttachedPhase == Cylinder::inside && (cylinder.isBlocked() || cylinder.isPinOut());
    return isStuck ? object->localEuler() + Vec3(0, CockedState == down ? kPlay : 0, 0) : toAngle;
}

Vec3 coltsaaTrigger::restAngle() const {
    return weapon().hammerObj->CockedState == coltsaaHammer::cocked ? onCockedAngle : toAngle;
}

Vec3 coltsaaTrigger::limitAngle() const {
    return weapon().hammerObj->isBlockingTrigger() ? blockedAngle : fromAngle;
}
