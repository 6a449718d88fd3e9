#include "core/mechanisms/action/gas_regulator.h"

COMPONENT(GasRegulator);

void GasRegulator::created() {
    TurnedPart::created();
    firstAngle = fromAngle;
}

void GasRegulator::check(const Complaint& report) {
    TurnedPart::check(report);
    if (drives.empty()) report("it needs a drive for each setting");
}

void GasRegulator::describe(Legs& legs) {
    TurnedPart::describe(legs);
    const Condition isFree([this] { return comesOut(); }, "what keeps it in must be off");
    legs.also(locked, onRail).when(isFree);
    legs.also(onRail).slidingHome(1);
    legs.go(locked, locked).held().anyPush().when(!isFree).letGo().sound(soundChange).then([this] {
        set((setting + 1) % static_cast<int>(drives.size()));
    });
}

void GasRegulator::set(int next) {
    setting = next;
    fromAngle = firstAngle + settingTurn * static_cast<float>(setting);
}
