// The game of the silenced Stechkin: that of the plain one, with three parts and three steps more.
#pragma once

#include "weapons/pistols1/apb/accessories.h"
#include "weapons/pistols1/aps/game.h"
#include "weapons/pistols1/aps/slide.h"

class APBGameController : public APSGameController {
public:
    FIELD(APB_trubka*, objTrubka);    // tube around the barrel
    FIELD(APB_priklad*, objPriklad);  // stock
    FIELD(APB_glushak*, objGlushak);  // silencer

    APS_skoba& guard() const { return static_cast<APS_skoba&>(*objSkoba); }

protected:
    void describe() override;
};

// With the silencer on it does not come off the barrel, and without the tube not onto it.
class APB_zatvor : public PartOf<APBGameController, APS_zatvor> {
public:
    void onUpdate() override;

protected:
    bool canGoOn() const override { return weapon().objTrubka->state == APB_trubka::attached; }
};

class APB_vozvrat : public PartOf<APBGameController, BlowbackSpring> {
protected:
    bool canGoOn() const override {
        return BlowbackSpring::canGoOn() && weapon().objTrubka->state == APB_trubka::attached;
    }
};
