/*
 * Declares the rules of the FG 42 game: the steps of takedown and assembly, which parts a hand may
 * take, how slide, selector and trigger work together in firing, and what each part needs before
 * it goes on. Most rules are conditions over the state of other parts, handed to the parts or the
 * base controller here and asked later during play. The buffer ties much of it together: while it
 * is on, the slide is shut in, and the recoil spring needs it to drive the slide.
 */
#include "weapons/fg42/game.h"

COMPONENT(fg42GameCtrl);

void fg42GameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeAction();
    describeOrder();
}

// by() names the state that completes a step, wants() what has to hold besides. The order of the
// steps is the order in which a tutorial asks for them, and describeTouch() refers to "slide open"
// by its text, so both places must be renamed together.
void fg42GameCtrl::describeSteps() {
    const Condition isSlideIn = is(objSlide, {fg42Slide::inside, fg42Slide::onSear});
    comesApart({objMag, objMuzzle, objBayonet, objStock, objBuffer, objRecoil, objHandle, objBolt, objStriker,
                objStrikerLock, objStrikerPusher});
    assembled.push_back(isSlideIn);
    stripped.push_back(off(objSlide));

    detachingSteps.step("magazine out").by(off(objMag)).wants({isUnfired, isChamberEmpty});
    detachingSteps.step("slide open")
        .by(is(objSlide, fg42Slide::onSear))
        .wants({Condition([this] { return objSlide->isOpenNotch(); }, "the slide must wait open")});
    detachingSteps.step("muzzle brake and bayonet off")
        .by({off(objMuzzle), off(objBayonet)})
        .wants({any(BulletFiredObj), isSlideIn});
    detachingSteps.step("stock and buffer off").by(off(objBuffer)).wants({off(objStock), !off(objSlide)});
    detachingSteps.step("slide out").by(off(objSlide)).wants({off(objRecoil), off(objHandle)});
    detachingSteps.step("bolt and striker out")
        .by(off(objStriker))
        .wants({off(objBolt), off(objStrikerLock), off(objStrikerPusher)});

    attachingSteps.step("bolt and striker in")
        .by(in(objStrikerLock))
        .wants({in(objStriker), in(objBolt), in(objStrikerPusher), isChamberEmpty});
    attachingSteps.step("slide in").by({in(objRecoil), in(objHandle)}).wants({!off(objSlide)});
    attachingSteps.step("buffer and stock on").by(in(objStock)).wants({in(objBuffer)});
    attachingSteps.step("muzzle brake and bayonet on").by({in(objMuzzle), in(objBayonet)}).wants({isSlideIn});
    attachingSteps.step("magazine in").by(in(objMag));
}

void fg42GameCtrl::describeTouch() {
    const Condition isFireback = objSlide->drivenBack();
    const Condition isSlideIn = !off(objSlide);
    bar(objStockBtn, !in(objStock));
    bar(objBuffer, !off(objBuffer) && !off(objStock));
    // Once the handle is out, the slide is barred until the buffer is off too. Parts that are
    // already off escape such bars through the leading !off(), so they can still be picked up.
    bar(objSlide, isSlideIn && (isFireback || (off(objHandle) && !off(objBuffer))));
    bar(objHandle, !off(objHandle) && isFireback);
    // A tutorial wants it to stay open, which it does in automatic fire.
    const Condition isToOpen =
        isGuided && Condition([this] { return isNext("slide open"); }, "it is to be opened");
    for (DetailController* part : std::initializer_list<DetailController*>{objSlide, objHandle})
        bar(part, isToOpen && !is(objSelector, FireMode::automatic));
    // These four bars give the order of stripping: slide, striker lock, striker pusher, bolt,
    // striker. The goesOn() rules in describeOrder() are its mirror image and have to change with
    // it.
    bar(objStriker, !off(objStriker) && (!off(objBolt) || isSlideIn));
    bar(objStrikerLock, !off(objStrikerLock) && isSlideIn);
    bar(objStrikerPusher, !off(objStrikerPusher) && (!off(objStrikerLock) || isSlideIn));
    bar(objBolt, !off(objBolt) && !off(objStrikerPusher));
    for (DetailController* part :
         std::initializer_list<DetailController*>{objBipodL, objBipodR, objSightsFront, objSightsRear})
        bar(part, !isFiringGame);
    bar(objSightsRear, !off(objOptics));
    // The mode can't be turned in the middle of a pull.
    bar(objSelector, held(objTrigger));
}

void fg42GameCtrl::describeAction() {
    const Condition isSpent(
        [this] {
            return BulletEmmiterObj->isSourceEmpty() && BulletEmmiterObj->state == BulletEmmiter::emmited;
        },
        "all cartridges are spent");
    // Asks for inForceMode() and not fireMode(), which answers safe on safe; a slide resting on
    // its rear notch thus stays there when the selector is put on safe.
    objSlide->waitsOpenWhen = isSpent || [this] { return objSelector->inForceMode() == FireMode::automatic; };
    objSlide->isShutIn = !off(objBuffer);
    objSlide->isSafe = is(objSelector, FireMode::safe);
    objSlide->canLeave = off(objHandle) && off(objRecoil) && off(objBuffer);
    // Either part alone gives no drive: the spring needs the buffer to bear on.
    objSlide->sprungWhen = in(objRecoil) && in(objBuffer);
    // One condition serves both: without its bolt the slide neither fires nor feeds.
    objSlide->firesWhen = BulletEmmiterObj->feedsWhen = in(objBolt);
    objTrigger->isSearHeld = isSpent && [this] { return objSlide->isOpenNotch(); };
    objHandle->canPass = off(objBuffer);
    // A telescope folds the sight under it.
    objSightsRear->way()
        .go(FoldingSight::up, FoldingSight::folded)
        .notHeld()
        .anyPush()
        .when(!off(objOptics))
        .sound(objSightsRear->soundToggle);
}

void fg42GameCtrl::describeOrder() {
    // Without the buffer the spring comes out as far as it is pressed.
    constexpr float kRelaxed = 0.35f;
    constexpr float kSpeed = 3;
    // With the buffer off only the second spring can act: from 0.2 it pushes the part on to 0.35,
    // while at 0.4 it leaves it where the hand put it.
    objRecoil->way()
        .also(RailPart::inside)
        .spring(Spring::toStart(kSpeed).when(!off(objBuffer)))
        .spring(Spring::toEnd(kSpeed).when([this] { return objRecoil->travelled() < kRelaxed; }));
    objStock->goesOn().when(in(objBuffer));
    objStockBtn->isCaught = Condition([this] { return objStock->isHome(); }, "the stock must be home");
    const Condition isSlideHalfOut = is(objSlide, fg42Slide::takingOut);
    // A recoil spring between in and off refuses the buffer, and so does a slide on its way out,
    // which the buffer would shut in halfway.
    objBuffer->goesOn().when((in(objRecoil) || off(objRecoil)) && !isSlideHalfOut);
    objRecoil->liesUnder(objBuffer);
    objRecoil->goesOn().when(!off(objSlide) && !isSlideHalfOut);
    // The slide goes in empty or with a finished bolt. A bolt without its striker lock is refused,
    // since the lock can't be fitted once the slide is in.
    objSlide->goesOn().when(off(objBolt) || in(objStrikerLock));
    objBolt->goesOn().when(in(objStriker));
    objStriker->goesOn().when(off(objSlide) && off(objBolt));
    objStrikerPusher->goesOn().when(off(objSlide) && in(objBolt));
    objStrikerLock->goesOn().when(off(objSlide) && in(objBolt) && in(objStrikerPusher));
}
