#include "core/mechanisms/furniture/bipod.h"

#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(Bipod);
COMPONENT(BipodLeg);
COMPONENT(FoldingLeg);

void Bipod::describe(Legs& legs) {
    if (middleAngle == kNoAngle) {
        restAt(legs, {{folded, "folded", &fromAngle}, {spread, "spread", &toAngle}});
    } else {
        restAt(legs, {{folded, "folded", &fromAngle},
                      {spread, "spread", &middleAngle},
                      {foldedForward, "foldedForward", &toAngle}});
    }
}

bool BipodLeg::isInHand() const {
    const auto* mount = head->object->parent()->get<DetailDetachable>();
    return head->touchedDown || (mount && mount->touchedDown);
}

Vec3 BipodLeg::wantedAngle() const {
    if (head->state != Bipod::spread || isInHand()) return fromAngle;
    const bool isOnTable = isLeft != game->rootDetail->isFlipped;
    return isOnTable ? tableAngle : toAngle;
}

void BipodLeg::afterOnAllAttach() {
    object->setLocalEuler(wantedAngle());
}

void BipodLeg::afterOnUpdate() {
    constexpr float kSpeed = 180;
    if (touchedDown) ToggleTouchToOther(head);
    SpringRotate(kSpeed * kFrameTime, wantedAngle());
}

void FoldingLeg::describe(Legs& legs) {
    foldedNow = fromAngle;
    spreadNow = spreadAngle();
    std::vector<Rest> places = {{folded, "folded", &foldedNow}, {spread, "spread", &spreadNow}};
    if (middleAngle != kNoAngle) places.push_back({foldedForward, "foldedForward", &toAngle});
    restAt(legs, places);
    if (!mount()) return;

    const Condition isLetGo([this] { return !isOnWeapon(); }, "its mount must be off the weapon");
    for (const Rest& rest : places) {
        if (rest.state == hanging()) continue;
        legs.go(rest.state, hanging()).anyPush().when(isLetGo).letGo().sound(soundToggle);
    }
}

void FoldingLeg::afterOnStart() {
    foot = glm::inverse(object->rotation()) * (solidBounds(*object).centre() - object->position());
}

void FoldingLeg::afterOnAllAttach() {
    chooseRests();
    beginOn(!isOnWeapon() ? hanging() : isFoldedAtStart ? folded : spread);
}

// It hangs on the side on which the weapon lies.
bool FoldingLeg::reachesTable() const {
    const Vec3 outwards = fromEuler(spreadAngle()) * foot - fromEuler(tableAngle) * foot;
    return (object->parent()->rotation() * outwards).y < 0;
}

void FoldingLeg::chooseRests() {
    spreadNow = reachesTable() || !isOnWeapon() ? tableAngle : spreadAngle();
}

// A hand only turns it about its pin: it stands out as far as it did, or near the table not at all.
std::pair<Vec3, Vec3> FoldingLeg::ends() const {
    Vec3 end = object->localEuler();
    Vec3 otherEnd = end;
    end[axis] = foldedNow[axis];
    otherEnd[axis] = toAngle[axis];
    return {end, otherEnd};
}

void FoldingLeg::afterOnUpdate() {
    if (touchedDown && handsOnTo()) ToggleTouchToOther(handsOnTo());
    chooseRests();
    Selector::afterOnUpdate();
}
