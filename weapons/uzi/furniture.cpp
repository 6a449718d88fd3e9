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
    places.set(
        {{safe, "safe", &fromAngle}, {single, "single", &fromAngle}, {automatic, "automatic", &fromAngle}},
        axis);
    for (const Rest& rest : places.all()) {
        const float place = static_cast<float>(&rest - places.all().data()) / 2;
        legs.leg(rest.state).named(rest.name).along(moveBoundsObj).pose(fromAngle).driven([place] {
            return place;
        });
    }
    const auto go = [&](size_t from, size_t to) -> Transition& {
        return legs.go(places.all()[from].state, places.all()[to].state)
            .held()
            .orClicked([this, from, to] { return places.leads(from, to); })
            .letGo()
            .sound(soundToggle)
            .then([this, from, to] { places.hasGone(from, to); });
    };
    go(0, 1).beyond(0.25f);
    go(1, 0).below(0.25f);
    go(1, 2).beyond(0.75f);
    go(2, 1).below(0.75f);
}

void uziSelector::onTouch(Vec3 touch_position) {
    takeAgain(touch_position);
    FireSelector::onTouch(touch_position);
}
