#include "weapons/PPSh41/game.h"

COMPONENT(PPSh41GameCtrl);

COMPONENT(PPSh41Selector);

void PPSh41Selector::describe(Legs& legs) {
    constexpr float kSpeed = 1;
    const Question isNearerToAutomatic = [this] { return getInCurrentBoundsPercentPosition() > 0.5f; };
    legs.leg(single)
        .named("single")
        .along(SingleBounds)
        .tilting(1, SingleAngle, MediumAngle)
        .spring(Spring::toStart(kSpeed));
    legs.leg(medium)
        .named("medium")
        .along(MediumBounds)
        .pose(MediumAngle)
        .spring(Spring::toEnd(kSpeed).when(isNearerToAutomatic))
        .spring(Spring::toStart(kSpeed));
    legs.leg(automatic)
        .named("automatic")
        .along(MultiBounds)
        .tilting(1, MultiAngle, MediumAngle)
        .spring(Spring::toStart(kSpeed));

    // A push to the rear draws it out of its notch, and a click takes it over to the other one.
    const auto goesOver = [this](float beyondMiddle) {
        return [this, beyondMiddle] {
            if (!touchedDown) setInCurrentBoundsPercentPosition(beyondMiddle);
        };
    };
    legs.go(automatic, medium).held().atEnd().push(X).orOnwards().orClicked().then(goesOver(0.4f));
    legs.go(medium, automatic).atEnd().letGo().sound(soundToggle);
    legs.go(medium, single).atStart().letGo().sound(soundToggle);
    legs.go(single, medium).held().atEnd().push(-X).orOnwards().orClicked().then(goesOver(0.6f));
}

void PPSh41GameCtrl::describe() {
    describeSteps({"ppshDis_mag", "ppshDis_check", "ppshDis_upper", "ppshDis_bolt", "ppshDis_recoil"},
                  {"ppshAss_recoil", "ppshAss_bolt", "ppshAss_upper", "ppshAss_mag"});
    describeAction(upperLockObj);
    upperObj->way()
        .also(HingedReceiver::closed, HingedReceiver::open)
        .when(!is(BulletEmmiterObj, BulletEmmiter::zatvor));
    BulletEmmiterObj->chambersWhen = in(upperObj);

    // The sear stays under it: also with the receiver open only a hand or the trigger lets it forward.
    boltObj->isFree = !in(upperObj) && held(boltObj);

    // It is pushed in at the sear, where the receiver has a notch for it.
    const Condition isAtNotch([this] { return boltObj->getOpenPercent() < boltObj->rearBlockedAt; },
                              "the bolt must stand at one of its notches");
    safetyObj->way().also(SlidingSwitch::off, SlidingSwitch::on).when(isAtNotch);
    bar(safetyObj, !is(boltObj, {LiftedBolt::inside, LiftedBolt::onSear}) || !in(upperObj) ||
                       (is(boltObj, LiftedBolt::inside) && is(safetyObj, SlidingSwitch::off)));
    bar(boltObj, boltObj->drivenBack());
}
