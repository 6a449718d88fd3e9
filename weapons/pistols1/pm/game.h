// The game of the Makarov pistol: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/game/game_controller.h"
#include "core/parts/root_detail.h"
#include "weapons/pistols1/pm/firing_group.h"
#include "weapons/pistols1/pm/frame_parts.h"
#include "weapons/pistols1/pm/magazine.h"
#include "weapons/pistols1/pm/slide.h"

class PMGameController : public GameController {
public:
    FIELD(Material*, solidPMmaterial);
    FIELD(Material*, transparentPMmaterial);
    FIELD(Material*, transparentPMmaterial2);
    FIELD(RootDetail*, PM_rama);
    FIELD(PM_vozvrat*, objVozvrat);        // recoil spring
    FIELD(PM_zatvor*, objZatvor);          // slide
    FIELD(PM_predohr*, objPredohr);        // safety lever
    FIELD(DetailController*, objRukoyat);  // grip
    FIELD(PM_skoba*, objSkoba);            // trigger guard
    FIELD(PM_zaderjka*, objZaderjka);      // slide stop
    FIELD(PM_magazin*, objMagazin);        // magazine
    FIELD(PM_BulletEmmiter*, BulletEmmiterObj);
    FIELD(PM_vybrasyvatel*, objVybrasyvatel);  // extractor
    FIELD(PM_zashelka*, objZashelka);          // magazine catch
    FIELD(PM_spusk*, objSpusk);                // trigger
    FIELD(PM_kurok*, objKurok);                // hammer
    FIELD(PM_sheptalo*, objSheptalo);          // sear
    FIELD(PM_udarnik*, objUdarnik);            // firing pin
    FIELD(BulletFired*, objBullet);

    void sceneStart() override;
    void StartGame(GameMode mode) override;

protected:
    void unsetTouchingLayers() override;
    bool CheckAllAttached() override;
    bool CheckAllDetached() override;
};
