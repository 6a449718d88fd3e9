#include "core/parts/detail_fixed.h"

void DetailFixed::onStart() {
    DetailController::onStart();
    afterOnStart();
}

void DetailFixed::onUpdate() {
    afterOnUpdate();
    onCheckState();
}
