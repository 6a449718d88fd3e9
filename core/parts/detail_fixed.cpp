#include "core/parts/detail_fixed.h"

void DetailFixed::onStart() {
    DetailController::onStart();
    afterOnStart();
}

void DetailFixed::afterOnAllAttach() {
    if (!way().isEmpty()) beginOn(way().first());
}

void DetailFixed::onTouchUp() {
    const bool wasHeld = touchedDown;
    DetailController::onTouchUp();
    if (wasHeld) way().checkRelease();
}

void DetailFixed::onUpdate() {
    afterOnUpdate();
    onCheckState();
}

void DetailFixed::afterOnUpdate() {
    if (!way().isEmpty()) way().move();
}

void DetailFixed::onCheckState() {
    way().check();
}

void DetailFixed::beginOn(int leg, float fraction) {
    way().begin(leg, fraction);
    state = way().current().state;
}

void DetailFixed::changeLeg(const Leg& next) {
    way().enter(next.number);
    state = next.state;
}
