#include "weapons/pp2000/parts.h"

#include "core/parts/hand.h"
#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"

COMPONENT(pp2000Magazine);
COMPONENT(pp2000Selector);
COMPONENT(pp2000Receiver);
COMPONENT(pp2000StockMount);
COMPONENT(pp2000Stock);

void pp2000Magazine::describe(Legs& legs) {
    BoxMagazine::describe(legs);
    legs.also(loose).pose(carriedAngle);
    legs.leg(asStock).named("asStock").along(StockBounds).pose(angleStock);
    legs.leg(leavingSocket).named("leavingSocket").along(StockBounds).pose(angleStock);

    legs.also(loose, unlatched)
        .when({[this] { return !isForSocket && !other->isInWell(); }, "the well must be free"});
    legs.go(asStock, leavingSocket).beyond(0.02f).placed(0.25f).sound(soundClipOut1);
    legs.go(leavingSocket, asStock).below(0.2f).placed(0).letGo().sound(soundClipIn2);
    legs.go(leavingSocket, loose).atEnd().sound(soundClipOut2);
    legs.go(loose, leavingSocket)
        .overZone()
        .when({[this] { return isForSocket && !other->isInSocket(); }, "the socket must be free"})
        .placed(0.9f)
        .sound(soundClipIn1);
}

void pp2000Magazine::onAllAttach() {
    if (isInAtStart) {
        BoxMagazine::onAllAttach();
    } else {
        onAllDetach();
    }
}

void pp2000Magazine::afterOnUpdate() {
    if (isOff()) {
        const Vec3 mouth = AttachedBounds->child(0)->position();
        const float behind = getLocalRelativePosition(object->position(), mouth).x;
        isForSocket = behind > (isForSocket ? turnsForWellAt : turnsForSocketAt);
        carriedAngle = isForSocket ? angleStock : toAngle;
    }
    BoxMagazine::afterOnUpdate();
}

void pp2000Receiver::describe(Legs& legs) {
    legs.leg(seated).named("attached").along(AttachedBounds).pose(fromAngle);
    legs.leg(released).named("released").along(AttachedBounds).pose(fromAngle);
    legs.leg(slidingOff).named("slidingOff").along(RemovalBounds).tilting(1, fromAngle, toAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(seated, released)
        .held()
        .when({[this] { return !touchedDown || draggedBy() > kHandTrembles || way().isForetold(); },
               "its lever must be pushed"})
        .placed(0.1f)
        .sound(soundOut1);
    legs.go(released, seated).held().atStart().placed(0).letGo().sound(soundIn2);
    legs.go(released, slidingOff).held().atEnd().push(-X);
    legs.go(slidingOff, released).held().atStart().placed(1);
    legs.drawnOff(slidingOff, soundOut2, soundIn1);
}

void pp2000Stock::describe(Legs& legs) {
    constexpr float kSpeed = 0.3f;
    SideFoldingStock::describe(legs);
    legs.also(folded).along(SlideBounds).whileHeld(Spring::toEnd(kSpeed)).spring(Spring::toStart(kSpeed));
    legs.also(folded, swinging).atEnd().placed(tableStop);
    legs.also(swinging).frontStop(tableStop, !game->isTurnedOver);
}

void pp2000Stock::onUpdate() {
    if (touchedDown && !mount->isLatched()) ToggleTouchToOther(mount);
    SideFoldingStock::onUpdate();
}
