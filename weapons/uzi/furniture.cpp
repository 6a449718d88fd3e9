#include "weapons/uzi/furniture.h"

COMPONENT(uziStock);
COMPONENT(uziStockButt);
COMPONENT(uziSelector);

void uziStock::describe(Legs& legs) {
    constexpr float kSpeed = 360;
    // Hanging down further than half way it stays where it is left.
    const Question isNearlyOpen = [this] { return object->localEuler().y < halfAngle.y; };
    legs.leg(folded).named("folded").turning(fromAngle, toAngle).spring(Spring::turnTo(toAngle, kSpeed));
    legs.leg(between)
        .named("between")
        .turning(fromAngle, toAngle)
        .spring(Spring::turnTo(halfAngle, kSpeed).when(isNearlyOpen));
    legs.leg(unfolded)
        .named("unfolded")
        .turning(fromAngle, toAngle)
        .spring(Spring::turnTo(fromAngle, kSpeed));

    legs.go(folded, between).held().below(0.97f).sound(soundOut1);
    legs.go(between, folded).beyond(0.98f).placed(1).letGo().sound(soundIn2);
    legs.go(between, unfolded).below(0.1f).orFree().sound(soundOut2);
    legs.go(unfolded, between).held().beyond(0.12f).sound(soundIn1);
}

void uziSelector::describe(Legs& legs) {
    static constexpr struct {
        State state;
        const char* name;
        float place;
    } kRests[] = {{safe, "safe", 0}, {single, "single", 0.5f}, {automatic, "automatic", 1}};
    for (const auto& rest : kRests) {
        legs.leg(rest.state).named(rest.name).along(moveBoundsObj).pose(fromAngle).driven([rest] {
            return rest.place;
        });
    }
    legs.go(safe, single).held().beyond(0.25f).letGo().sound(soundToggle);
    legs.go(single, safe).held().below(0.25f).letGo().sound(soundToggle);
    legs.go(single, automatic).held().beyond(0.75f).letGo().sound(soundToggle);
    legs.go(automatic, single).held().below(0.75f).letGo().sound(soundToggle);
}
