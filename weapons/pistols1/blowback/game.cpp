/*
 * Lays down what the pistols of this family share: when they count as assembled or stripped, the
 * steps of the tutorial both ways, and which parts are barred when. It asks the derived pistol for
 * its safety, so it has to be called once that can answer.
 */
#include "weapons/pistols1/blowback/game.h"

void BlowbackGame::describeCommon(const std::string& pistol) {
    // The number of the safe rest differs with the count of rests, so it is asked of the lever.
    const Condition isSafe = is(&safety(), safety().safe);
    const Condition isGuardShut = is(objSkoba, BlowbackGuard::close);
    comesApart({objMagazin, objVozvrat});
    // Added at the end, so that conditions already there stay.
    assembled.insert(
        assembled.end(),
        {is(objZatvor, {BlowbackSlide::attached, BlowbackSlide::attached_zaderzka}), isGuardShut, isSafe});
    stripped.insert(stripped.end(), {off(objZatvor), !isSafe});

    detachingSteps.step("magazine out")
        .clip(pistol + "_disMagazin")
        .by(off(objMagazin))
        .wants({is(objBullet, BulletFired::unfired), is(BulletEmmiterObj, BulletEmmiter::zatvor),
                in(objZatvor)});
    detachingSteps.step("chamber cleared")
        .clip(pistol + "_disControl")
        .by(is(BulletEmmiterObj, BulletEmmiter::emmited))
        .wants({any(&safety())});
    detachingSteps.step("slide off").clip(pistol + "_disZatvor").by(off(objZatvor)).wants({any(objBullet)});
    detachingSteps.step("spring off").clip(pistol + "_disSpring").by(off(objVozvrat));

    attachingSteps.step("spring on")
        .clip(pistol + "_assSpring")
        .by(in(objVozvrat))
        .wants({is(BulletEmmiterObj, BulletEmmiter::emmited), any(&safety())});
    attachingSteps.step("slide on").clip(pistol + "_assZatvor").by({in(objZatvor), isGuardShut});
    attachingSteps.step("safety on").clip(pistol + "_assSafety").by(isSafe);
    attachingSteps.step("magazine in").clip(pistol + "_assMagazin").by(in(objMagazin));

    bar(objVozvrat, !off(objZatvor) && !off(objVozvrat));
    // These two flags are read in lambdas, at the time of the check and not now.
    bar(&safety(), [this] { return !objZatvor->onFirePosition; });
    bar(objZatvor, [this] { return objZatvor->isFireBack; });
}
