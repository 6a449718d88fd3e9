#include "weapons/ppk42/game.h"

COMPONENT(ppk42GameCtrl);

void ppk42GameCtrl::describe() {
    describeSteps();
    describeBolt();
    bar(lowerLockObj, !in(lowerObj) || (held(boltObj) && !off(boltObj)));
    // With the gun open, the trigger doesn't reach the sear.
    triggerObj->connectedWhen = BulletEmmiterObj->feedsWhen = in(lowerObj);
    foldedAt = stockObj->fromAngle.y;
}

void ppk42GameCtrl::describeSteps() {
    comesApart({magObj, ramrodObj, boltObj, boltTubeObj});
    assembled.push_back(in(lowerObj));
    stripped.push_back(!in(lowerObj));

    detachingSteps.step("magazine out").by(off(magObj));
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("cleaning rod out").by(off(ramrodObj));
    detachingSteps.step("lower half open").by(!in(lowerObj));
    detachingSteps.step("bolt and its tube out").by(off(boltTubeObj)).wants({off(boltObj)});

    attachingSteps.step("bolt in its tube").by(in(boltObj)).wants({in(boltTubeObj), isChamberEmpty});
    attachingSteps.step("lower half closed").by(in(lowerObj));
    attachingSteps.step("cleaning rod in").by(in(ramrodObj));
    attachingSteps.step("magazine in").by(in(magObj));
}

void ppk42GameCtrl::describeBolt() {
    static constexpr float kHome = 0;
    constexpr float kTurned = 0.6f;  // so much of its thread the bolt turns the tube
    const Condition isOpen = !in(lowerObj);
    boltObj->canLeave = isOpen && in(boltTubeObj) && isChamberEmpty;
    boltObj->sprungWhen = in(boltTubeObj);
    boltObj->way().also(LiftedSlide::inside).rearStop(kHome, isOpen && isChamberEmpty);
    bar(boltObj, boltObj->drivenBack());
    lowerObj->stopsWhen = !in(boltObj) && !off(boltObj);

    strikerObj->isUnderSear = in(boltObj) && in(boltTubeObj);
    strikerObj->strikesWhen = [this] { return boltObj->isOnFirePosition(); };

    // A hand on the tube has the bolt as long as that sits in it.
    Legs& tube = boltTubeObj->way();
    tube.also(ScrewedPart::screwed)
        .driven([this] { return kTurned * boltObj->getOpenPercent(); }, in(boltObj));
    tube.also(ScrewedPart::screwed, ScrewedPart::unscrewed).when(off(boltObj));
    tube.go(ScrewedPart::screwed, ScrewedPart::screwed).held().anyPush().when(!off(boltObj)).passTo(boltObj);
    // Drawn far enough it slides out by itself.
    const auto isFarOut = [this] {
        constexpr float kFar = 0.4f;
        return boltTubeObj->travelled() > kFar;
    };
    tube.also(ScrewedPart::unscrewed).spring(Spring::toEnd(1).when(isFarOut));
    bar(boltTubeObj, !off(boltTubeObj) && !off(boltObj) && !isOpen);
    boltTubeObj->goesOn().when(off(boltObj));
}

// The folded stock lies under the lower half, and gives way as that opens.
void ppk42GameCtrl::frameUpdate() {
    constexpr float kGivesWay = 66;
    const float open = in(lowerObj)() ? 0 : lowerObj->travelled();
    stockObj->fromAngle.y = foldedAt - kGivesWay * open;
    GameController::frameUpdate();
}
