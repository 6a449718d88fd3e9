#include "weapons/webley4/barrel.h"

#include "engine/scene/scene.h"
#include "weapons/webley4/game.h"

COMPONENT(webleyBarrel);
COMPONENT(webleyBarrelLock);
COMPONENT(webleyExtractorLever);
COMPONENT(webleyCylCamLever);
COMPONENT(webleyCyl);

// ---- Barrel ----

void webleyBarrel::describe(Legs& legs) {
    HingedReceiver::describe(legs);
    const Condition isUnlocked = is(weapon().barrelLockObj, webleyBarrelLock::pushed);
    legs.also(closed, open).when(isUnlocked);
    legs.go(closed, open).notHeld().anyPush().when(isUnlocked).placed(0.03f).sound(soundOpen);
    stopsWhen = {[this] {
                     const webleyCyl& cylinder = *weapon().cylObj;
                     return cylinder.AttachedPhase == Cylinder::comingOff ||
                            (cylinder.AttachedPhase == Cylinder::inside && !cylinder.areRoundsSeated());
                 },
                 "the cylinder, or a round in it, stands out"};
    swingsOpen = !held(weapon().barrelLockObj);
}

void webleyBarrel::onAttachPhase(int nextPhase) {
    if (nextPhase == open) return weapon().cylObj->renewRounds();
    weapon().cylObj->close();
    weapon().barrelLockObj->giveWay();
}

void webleyBarrel::afterOnUpdate() {
    HingedReceiver::afterOnUpdate();
    // Rounds that slide home stop it for a moment: then it comes to where the hand has gone meanwhile.
    if (touchedDown && isStopped() && weapon().cylObj->roundsSlideHome()) keepHandWaiting();
}

// ---- Lock ----

void webleyBarrelLock::describe(Legs& legs) {
    constexpr float kReturn = 180;
    constexpr float kReleased = 0.9f;
    constexpr float kPush = 720;
    for (const State each : {latched, pushed}) {
        legs.leg(each)
            .named(each == latched ? "latched" : "pushed")
            .turning(rest, toAngle)
            .whileHeld(Spring::turnTo(toAngle, kPush))
            .spring(Spring::turnTo(rest, kReturn));
    }
    legs.go(latched, pushed).held().atEnd();
    legs.go(pushed, latched).below(kReleased).orFree();
}

void webleyBarrelLock::afterOnAllAttach() {
    rest = fromAngle;
    beginOn(latched);
}

void webleyBarrelLock::afterOnUpdate() {
    rest = glm::mix(fromAngle, toAngle, curveOnBarrel.at(weapon().barrelObj->travelled()));
    DetailFixed::afterOnUpdate();
}

// ---- Extractor ----

void webleyExtractorLever::begin(bool connected) {
    isConnected = connected;
    setInCurrentBoundsPercentPosition(0);
}

void webleyExtractorLever::afterOnUpdate() {
    constexpr float kTrips = 0.9f;  // of the barrel's way
    constexpr float kCatches = 0.13f;
    constexpr float kSnapsBack = 6;  // times its way, in a second
    const float open = weapon().barrelObj->travelled();
    const bool isOnWeapon = !off(weapon().cylObj)();
    if (isConnected && isOnWeapon && open > kTrips) {
        isConnected = false;
        soundCtrl->PlaySound(soundDisConnect);
        // A barrel that is flung open has taken it all the way up, too.
        return setInCurrentBoundsPercentPosition(curveConnected.at(kTrips));
    }
    isConnected |= open < kCatches;
    const float now = getInCurrentBoundsPercentPosition();
    const float lifted = isConnected && isOnWeapon ? curveConnected.at(open) : 0;
    setInCurrentBoundsPercentPosition(std::max(lifted, moveTowards(now, lifted, kSnapsBack * kFrameTime)));
}

// ---- Cylinder ----

void webleyCylCamLever::afterOnUpdate() {
    toAngle.y = glm::mix(fromAngle.y, raised, weapon().barrelObj->travelled());
    LockLever::afterOnUpdate();
    if (state == open && in(weapon().barrelObj)()) way().take(locked);  // the frame presses it down
}

void webleyCyl::describe(Legs& legs) {
    Cylinder::describe(legs);
    const Condition isFree = is(weapon().cylCamLeverObj, LockLever::open);
    const auto room = [this] { return curve_p3.at(weapon().barrelObj->travelled()); };
    const char* const wideOpen = "the barrel must be wide open";
    legs.also(comingOff).rearStop(reach, !Condition([room] { return room() >= 1; }, wideOpen));
    legs.also(inside, comingOff).when(isFree).when({[room] { return room() > 0; }, wideOpen});
    legs.also(loose, comingOff)
        .when({[this] { return weapon().barrelObj->isBeyondStop(); }, "the barrel must be open"});
}

void webleyCyl::afterOnUpdate() {
    reach = curve_p3.at(weapon().barrelObj->travelled());
    Cylinder::afterOnUpdate();
}
