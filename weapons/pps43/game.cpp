#include "weapons/pps43/game.h"

COMPONENT(pps43GameCtrl);

void pps43GameCtrl::describe() {
    describeSteps({"pps43_disMag", "pps43_disCheck", "pps43_disReceiver", "pps43_disBolt", "pps43_disRecoil"},
                  {"pps43_assRecoil", "pps43_assBolt", "pps43_assReceiver", "pps43_assMag"});
    describeAction(lowerReleaseObj);
    // As that opens the sear lets the bolt go, which is to take no cartridge along.
    BulletEmmiterObj->feedsWhen = in(boltObj->hingedHalf);
    const Condition isFireback = boltObj->drivenBack();
    bar(boltObj, isFireback || held(safetyObj));
    bar(safetyObj, isFireback || held(boltObj) || held(triggerObj));
}
