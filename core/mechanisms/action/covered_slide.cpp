#include "core/mechanisms/action/covered_slide.h"

COMPONENT(CoveredSlide);

void CoveredSlide::describe(Legs& legs) {
    LiftedSlide::describe(legs);
    if (coverStop < 1) legs.also(inside).rearStop(coverStop, in(cover));
}

void CoveredSlide::endRecoil() {
    LiftedSlide::endRecoil();
    cover->onShot();
    if (recoilSpring && !in(cover)()) recoilSpring->blowOff();
}
