/*
 * Swings a stock between two legs, each with a spring to its own end; as the leg changes at half
 * way, a stock let go at 0.4 is drawn on to folded, one at 0.6 to unfolded.
 */
#include "core/mechanisms/folding_stock.h"

#include "engine/scene/scene.h"

COMPONENT(FoldingStock);

void FoldingStock::describe(Legs& legs) {
    constexpr float kSpeed = 360;
    const auto swings = [&](State number, const char* name, const Vec3& rest) {
        legs.leg(number)
            .named(name)
            .turning(fromAngle, toAngle)
            .spring(Spring::turnTo(rest, kSpeed))
            .clicking(soundClose, soundOpen);
    };
    swings(unfolded, "unfolded", toAngle);
    swings(folded, "folded", fromAngle);
    legs.go(unfolded, folded).below(0.5f).anyPush();
    legs.go(folded, unfolded).beyond(0.5f).anyPush();
}

void FoldingStock::afterOnUpdate() {
    DetailFixed::afterOnUpdate();
    if (!releaseObj) return;
    const float pressed = releaseObj->getInCurrentBoundsPercentPosition();
    // Moves by at most 5 * kFrameTime in an update, so a full press takes several.
    releaseObj->setInCurrentBoundsPercentPosition(
        moveTowards(pressed, touchedDown ? 1.0f : 0.0f, 5 * kFrameTime));
}
