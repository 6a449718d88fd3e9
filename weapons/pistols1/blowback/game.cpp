#include "weapons/pistols1/blowback/game.h"

void BlowbackGame::StartGame(GameMode mode) {
    GameController::StartGame(mode);
    objMagazin->loadForGame(*BulletEmmiterObj);
}

void BlowbackGame::unsetTouchingLayers() {
    objVozvrat->unsetTouchingLayer(objZatvor->state != BlowbackSlide::detached &&
                                   objVozvrat->state != BlowbackSpring::detached);
    safety().unsetTouchingLayer(!objZatvor->onFirePosition);
    objZatvor->unsetTouchingLayer(objZatvor->isFireBack);
}

bool BlowbackGame::CheckAllAttached() {
    const bool isSlideOn =
        objZatvor->state == BlowbackSlide::attached || objZatvor->state == BlowbackSlide::attached_zaderzka;
    return isSlideOn && objSkoba->state == BlowbackGuard::close &&
           objMagazin->state == BlowbackMagazine::attached && objVozvrat->state == BlowbackSpring::attached &&
           safety().isOn();
}

bool BlowbackGame::CheckAllDetached() {
    return objZatvor->state == BlowbackSlide::detached && objMagazin->state == BlowbackMagazine::detached &&
           objVozvrat->state == BlowbackSpring::detached && !safety().isOn();
}
