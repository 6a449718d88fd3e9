#include "weapons/m82/bolt.h"

#include "engine/scene/scene.h"

COMPONENT(m82Bolt);

void m82Bolt::follow() {
    const float whole = glm::distance(moveBoundsObj->position(), moveBoundsObj->child(0)->position());
    // Without a barrel before it, it stands free: that is further away than any travel.
    const float away = glm::distance(carrier->object->position(), lockedAt->position());
    const float turned = clamp01(away / whole);
    setInCurrentBoundsPercentPosition(turned);
    object->setLocalEuler(glm::mix(fromAngle, toAngle, turned));
}
