// What pistols with a fixed barrel have in common: the spring lies round the barrel, and the trigger guard is
// the latch that lets the slide off. Each of them adds its own safety, trigger linkage and sear.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/extractor.h"
#include "weapons/pistols1/blowback/feed.h"
#include "weapons/pistols1/blowback/firing_group.h"
#include "weapons/pistols1/blowback/frame_parts.h"
#include "weapons/pistols1/blowback/slide.h"

class BlowbackGame : public GameController {
public:
    FIELD(BlowbackSpring*, objVozvrat);      // recoil spring
    FIELD(BlowbackSlide*, objZatvor);        // slide
    FIELD(BlowbackGuard*, objSkoba);         // trigger guard
    FIELD(BlowbackSlideStop*, objZaderjka);  // slide stop
    FIELD(BlowbackMagazine*, objMagazin);    // magazine
    FIELD(BlowbackCatch*, objZashelka);      // its catch
    FIELD(BlowbackEmmiter*, BulletEmmiterObj);
    FIELD(Extractor*, objVybrasyvatel);  // extractor
    FIELD(BlowbackTrigger*, objSpusk);   // trigger
    FIELD(BlowbackHammer*, objKurok);    // hammer
    FIELD(BlowbackSear*, objSheptalo);   // sear
    FIELD(BlowbackPin*, objUdarnik);     // firing pin
    FIELD(BulletFired*, objBullet);

    virtual BlowbackSafety& safety() const = 0;

protected:
    // The steps and rules that they share. The clips of the tutorial are named after the pistol.
    void describeCommon(const std::string& pistol);
};
