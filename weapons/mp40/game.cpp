/*
 * Describes how the receiver and the bolt of the MP 40 travel, and ties them to the lock, the
 * trigger, the spring and the magazine. Each part's way is a set of legs with the conditions for
 * going from one to the next. The controller then sets the rules that the parts ask for while they
 * move, and adds the steps and the bars on touching. The parts depend on each other in a ring: the
 * bolt leaves only a receiver that is off, the spring is reached only past a bolt that stands out,
 * and the spring pushes the receiver off.
 */
#include "weapons/mp40/game.h"

COMPONENT(mp40GameCtrl);
COMPONENT(mp40ReceiverLock);
COMPONENT(mp40Receiver);
COMPONENT(mp40Bolt);

void mp40Receiver::describe(Legs& legs) {
    legs.leg(closed).named("closed").standing(AttachedBounds).pose(fromAngle);
    // Drawn along the frame it turns by itself first, the way that lets it go there.
    constexpr float kTurn = 135;
    // The push must run more along the frame than across it, in the direction given by `way`. With
    // a push of x = -0.3 and z = 0.1, `way` -1 gives 0.3 > 0.1 and is true, while 1 gives -0.3 >
    // 0.1 and is false. No push gives 0 > 0, so neither direction applies.
    const auto isDrawn = [this](float way) {
        return [this, way] {
            const Vec3 push = getLocalMoveDirection();
            return push.x * way > std::abs(push.z);
        };
    };
    // The two springs turn it opposite ways and can't act together, since the push along x has one
    // sign at a time.
    legs.leg(turning)
        .named("turning")
        .standing(AttachedBounds)
        .lever(0, fromAngle, toAngle)
        .whileHeld(Spring::turnTo(toAngle, kTurn).when(isDrawn(-1)))
        .whileHeld(Spring::turnTo(fromAngle, kTurn).when(isDrawn(1)))
        .fallingHome();
    // `pushedWhen` is asked through `this` each time and not copied here, so it works although the
    // controller sets it from outside.
    legs.leg(sliding)
        .named("sliding")
        .along(AttachedBounds)
        .pose(toAngle)
        .spring(Spring::toEnd(3).when([this] { return pushedWhen(); }));
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    // It starts at 0.3 of the turn and falls shut only below 0.05. The gap keeps a receiver that
    // was just set free from closing again at once.
    legs.go(closed, turning).notHeld().orFree().placed(0.3f).sound(soundUnlock);
    legs.go(turning, closed).notHeld().orFree().below(0.05f).placed(0).sound(soundLock);
    legs.go(turning, sliding).held().atEnd().push(-X).posed();
    legs.go(sliding, turning).held().atStart();
    // No hand is asked for here, unlike at the change from turning to sliding, so the spring can
    // push a released receiver right off the frame.
    legs.go(sliding, loose).atEnd().sound(soundOut);
    legs.go(loose, sliding).overZone().placed(0.95f).sound(soundIn);
}

void mp40Bolt::describe(Legs& legs) {
    // The base class lays down its own legs first; `takingOut` is numbered after its last phase,
    // so the legs added here join them without a clash.
    OpenBolt::describe(legs);
    // Put in with its spring it slides home, and doesn't wait half out for the frame.
    const Question isPutIn = [this] { return sprungWhen() && way().hasComeFrom(loose); };
    // Only a bolt that came from outside is drawn home. One let go on its way out has come from
    // another leg and stays where it is, so that its spring can be taken.
    legs.leg(takingOut)
        .named("takingOut")
        .along(TakeOutBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(2).when(isPutIn));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(inside, takingOut).anyPush().when(off(receiver));
    legs.go(inNotch, takingOut).held().push(-X).when(off(receiver));
    // This is the reverse of the condition for leaving, so a bolt can't swing between the two
    // legs. Once the receiver is back on the frame, the bolt returns to its ordinary travel.
    legs.go(takingOut, inside).anyPush().orFree().when(!off(receiver));
    legs.drawnOff(takingOut, soundOut, soundIn).when(off(receiver));
}

// The rear end of the ordinary travel is turned into a share of the way out, and the bolt must be
// past it. If that end lay at 0.4, a bolt at 0.4 would not count and one at 0.41 would.
bool mp40Bolt::standsOutAtRear() const {
    return isOff() || (AttachedPhase == takingOut &&
                       way().progress() > shareOfPath(TakeOutBounds, AttachedBounds->child(0)->position()));
}

void mp40GameCtrl::describe() {
    describeSteps();
    describeTouch();

    const Condition isUnlocked = is(receiverLockObj, LockLever::open);
    // Both are needed at once: with the lock open, the receiver stays closed until the trigger is
    // pulled.
    receiverObj->way()
        .also(mp40Receiver::closed, mp40Receiver::turning)
        .when(isUnlocked && is(triggerObj, Trigger::pulled));
    magazineObj->goesOn().when(in(receiverObj)).then([this] {
        if (receiverLockObj->state == LockLever::open) receiverLockObj->close();
    });
    receiverObj->pushedWhen = in(recoilObj) && !off(boltObj);
    const Condition isInReach([this] { return boltObj->standsOutAtRear(); },
                              "the bolt must stand out at the rear");
    bar(recoilObj, in(recoilObj) && !isInReach);
    recoilObj->goesOn().when(isInReach);
    // `in` and `!off` are not the same: a receiver that is turned or partly drawn is neither in
    // nor off. There the bolt is already free and still works, but it neither fires nor feeds.
    boltObj->isFree = !in(receiverObj);
    boltObj->worksWhen = !off(receiverObj);
    boltObj->sprungWhen = in(recoilObj);
    boltObj->firesWhen = BulletEmmiterObj->feedsWhen = in(receiverObj);
}

void mp40GameCtrl::describeSteps() {
    const Condition isBoltIn = !off(boltObj);
    const Condition isLocked = is(receiverLockObj, LockLever::locked);
    comesApart({magazineObj, receiverObj, recoilObj});
    // The bolt has several places inside the weapon, so it counts as there whenever it isn't off.
    // The lock is never taken off and is judged by its state.
    assembled.insert(assembled.end(), {isLocked, isBoltIn});
    stripped.insert(stripped.end(), {!isLocked, off(boltObj)});

    detachingSteps.step("magazine out").clip("mp40_disMag").by(off(magazineObj));
    detachingSteps.step("bolt cocked")
        .clip("mp40_disCheck")
        .by(is(boltObj, mp40Bolt::onSear))
        .wants({isChamberEmpty});
    // The bolt must still be in the receiver when that comes off, while either state of the lock
    // is accepted.
    detachingSteps.step("receiver off")
        .clip("mp40_disReceiver")
        .by(off(receiverObj))
        .wants({isBoltIn, any(receiverLockObj)});
    detachingSteps.step("bolt out").clip("mp40_disBolt").by(off(boltObj));
    detachingSteps.step("spring out").clip("mp40_disRecoil").by(off(recoilObj));

    attachingSteps.step("spring in")
        .clip("mp40_assRecoil")
        .by(in(recoilObj))
        .wants({isChamberEmpty, any(receiverLockObj)});
    attachingSteps.step("bolt in").clip("mp40_assBolt").by(isBoltIn);
    attachingSteps.step("receiver locked").clip("mp40_assReceiver").by(isLocked).wants({in(receiverObj)});
    attachingSteps.step("magazine in").clip("mp40_assMag").by(in(magazineObj));
}

void mp40GameCtrl::describeTouch() {
    const Condition isFireback = boltObj->drivenBack();
    const Condition isLocked = is(receiverLockObj, LockLever::locked);
    // A closed receiver can't be grasped; it starts to turn by the lock and the trigger, and can
    // be taken in hand after that.
    bar(receiverObj, in(receiverObj));
    // A locked lever is held by the magazine. An open one can't be shut while the receiver is away
    // from its seat.
    bar(receiverLockObj, (isLocked && !off(magazineObj)) || (!isLocked && !in(receiverObj)));
    bar(boltObj, isFireback || !(in(receiverObj) || off(receiverObj)));
}
