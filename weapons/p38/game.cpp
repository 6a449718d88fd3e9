/*
 * Adds to the common hammer pistol what its locking block, slide lever and ejector demand.
 * describe() sets up the base pistol first, since the later calls extend steps and legs that
 * already exist. Most rules work in both directions: block and barrel, or magazine and slide, each
 * limit the other.
 */
#include "weapons/p38/game.h"

COMPONENT(P38GameCtrl);

void P38GameCtrl::describe() {
    HammerPistol::describe(barrelObj, barrelObj);
    keepOnLever(slideLockObj, safetyObj);
    describeSteps();
    describeTakeDown();

    bar(safetyObj, !Condition([this] { return slideObj->getOpenPercent() < barrelObj->lockedTravel; },
                              "the slide must be closed"));
}

void P38GameCtrl::describeSteps() {
    detachingSteps.also("magazine out")
        .clip("p38Dis_mag")
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.also("chamber cleared").clip("p38Dis_check");
    detachingSteps.also("slide off").clip("p38Dis_slide");
    detachingSteps.also("barrel and spring out").clip("p38Dis_barrel");

    // Barrel and locking block must both be in for this step to count, and it starts only with an
    // empty chamber.
    attachingSteps.also("barrel and spring in")
        .clip("p38Ass_barrel")
        .by({in(barrelObj), in(lockingBlockObj)})
        .wants({isUnfired, isChamberEmpty});
    attachingSteps.also("slide on").clip("p38Ass_slide").triedBy(in(slideLockObj));
    attachingSteps.also("magazine in").clip("p38Ass_mag");
}

void P38GameCtrl::describeTakeDown() {
    static constexpr float kHome = 0;
    // Of the rails: there it stands in the slide's way, from behind and from before.
    static constexpr float kEjector = 0.2f, kEjectorFront = 0.22f;
    const Condition isBarrelFree = is(lockingBlockObj, LockLever::open);
    // Until the block is opened, the barrel is stopped at home inside the slide and can't go on to
    // leave it.
    barrelObj->way().also(SlideInsert::inside).rearStop(kHome, !isBarrelFree);
    barrelObj->goesOn().when(isBarrelFree);
    const Condition isBarrelOut([this] { return barrelObj->travelled() > 0; },
                                "the barrel is on its way out");
    // With the barrel in, the block can't be moved while the slide is on, nor once the barrel has
    // begun to slide out.
    bar(lockingBlockObj, !off(barrelObj) && (!off(slideObj) || isBarrelOut));

    // A magazine holds the ejector up.
    slideObj->way()
        .also(RailSlide::onRails)
        .rearStop(kEjector, in(magObj))
        .frontStop(kEjectorFront, in(magObj) || isBarrelFree);
    const Condition isBehindEjector([this] { return slideObj->getRailPercent() < kEjector; },
                                    "the slide must be off the ejector");
    // The raised ejector needs room: with the slide at 0.1 on the rails the magazine may latch, at
    // 0.21 it may not.
    magObj->way().also(BoxMagazine::unlatched, BoxMagazine::latched).when(off(slideObj) || isBehindEjector);
}
