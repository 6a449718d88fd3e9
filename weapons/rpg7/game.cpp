#include "weapons/rpg7/game.h"

#include <algorithm>

COMPONENT(rpg7GameCtrl);

void rpg7GameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeFiring();
}

void rpg7GameCtrl::describeSteps() {
    comesApart({pinObj, gripObj, strikerCoverObj, gripPlateObj});
    // Each screw fits each hole.
    std::vector<Condition> areIn, areOut;
    for (const WorkingPin* screw : screws) {
        areIn.push_back(!off(screw));
        areOut.push_back(off(screw));
    }
    assembled.insert(assembled.end(), areIn.begin(), areIn.end());
    stripped.insert(stripped.end(), areOut.begin(), areOut.end());

    detachingSteps.step("grip off").by(off(gripObj)).wants({off(pinObj)});
    detachingSteps.step("striker out").by(off(strikerCoverObj));
    detachingSteps.step("plate off").by(off(gripPlateObj)).wants(areOut);

    attachingSteps.step("plate screwed on").by(areIn).wants({in(gripPlateObj)});
    attachingSteps.step("striker in").by(in(strikerCoverObj));
    attachingSteps.step("grip pinned").by(in(pinObj)).wants({in(gripObj)});
}

void rpg7GameCtrl::describeTouch() {
    bar(gripObj, !off(gripObj) && !off(pinObj));
    pinObj->goesOn().when(in(gripObj));
    for (WorkingPin* screw : screws) {
        bar(screw, !off(screw) && !off(gripObj));
        bar(gripPlateObj, !off(gripPlateObj) && !off(screw));
        for (int hole = 0; hole < static_cast<int>(screws.size()); ++hole)
            screw->goesOn(hole).when(in(gripPlateObj));
    }
    bar(strikerCoverObj, in(strikerCoverObj) && !off(gripObj));
    for (DetailController* part : std::vector<DetailController*>{triggerObj, safetyObj, hammerObj})
        bar(part, !in(gripObj));

    const Condition isFlying([this] { return pg7vlObj->isFlying(); }, "it flies");
    bar(pg7keyObj, isFlying);
    bar(pg7capObj, !off(pg7capObj) && (!off(pg7keyObj) || isFlying));
    bar(pg7tailObj, !off(pg7tailObj) && (!off(pg7vlObj) || isFlying));
    pg7vlObj->goesOn().when(in(pg7tailObj));
}

void rpg7GameCtrl::describeFiring() {
    triggerObj->safeWhen = is(safetyObj, SlidingSwitch::on);
    hammerObj->strikesWhen = [this] { return in(strikerCoverObj)() && coverSticksOut() < 0.01f; };
    // The tube keeps the hammer down. As the grip swings off, its sear catches it.
    hammerObj->heldUp = [this] {
        const float byGrip = gripObj->isOff() ? 1 : in(gripObj)() ? 0 : hammerOnGrip.at(gripObj->travelled());
        const float held = std::max(byGrip, hammerOnCover.at(coverSticksOut()));
        return glm::mix(hammerObj->fromAngle.y, hammerObj->toAngle.y, held);
    };
}

float rpg7GameCtrl::coverSticksOut() const {
    const Object* out = strikerCoverObj->PreAttachedBounds->child(0);
    return strikerCoverObj->isOff()
               ? 0
               : strikerCoverObj->getInCurrentBoundsPercentPosition(strikerCoverObj->AttachedBounds, out);
}
