/*
 * Ties the stock and the butt that slides through it together, and lays out the two legs by which
 * the handguard comes off.
 */
#include "weapons/mp5/furniture.h"

COMPONENT(mp5Butt);
COMPONENT(mp5Stock);
COMPONENT(mp5HandGuard);

void mp5Butt::afterOnUpdate() {
    // Who pulls at it when nothing holds the stock takes that off.
    const bool isStockFree = stock->AttachedPhase != DrawnStock::seated || !stock->isPinned();
    if (touchedDown && isStockFree) ToggleTouchToOther(stock);
    SlidingStock::afterOnUpdate();
}

void mp5Stock::afterOnUpdate() {
    // The end of the stock's way is moved before the base class uses it. At 0.5 it lies midway
    // between the two marks.
    const float pulledOut = clamp01(butt->getInCurrentBoundsPercentPosition());
    AttachedBounds->child(0)->setPosition(
        glm::mix(exitPushedIn->position(), exitPulledOut->position(), pulledOut));
    DrawnStock::afterOnUpdate();
}

void mp5HandGuard::describe(Legs& legs) {
    legs.leg(inRim).named("attached").along(AttachedBounds).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(comingOff).named("comingOff").along(PreAttachedBounds).tilting(1, fromAngle, toAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    // The handguard enters this leg at 0.1 and goes back only at its start, so it doesn't return
    // at once.
    legs.go(inRim, comingOff).held().push(-Z).placed(0.1f).sound(soundOut1);
    legs.go(comingOff, inRim).held().atStart().placed(1).letGo().sound(soundIn2);
    legs.drawnOff(comingOff, soundOut2, soundIn1);
}
