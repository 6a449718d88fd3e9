#include "core/mechanisms/striker.h"

COMPONENT(Striker);
COMPONENT(StrikerSear);

namespace {

constexpr float kTouching = 1e-4f;

}  // namespace

void Striker::workLeg(Legs& legs) {
    constexpr float kHomeSpeed = 1;
    legs.leg(inside)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .frontStop(stop, {})
        .spring(Spring::toStart(strikeSpeed).slowed().when([this] { return sprungWhen(); }))
        .spring(Spring::toStart(kHomeSpeed));
}

void Striker::describe(Legs& legs) {
    workLeg(legs);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.go(inside, loose).held().atEnd().sound(soundOut);
    legs.go(loose, inside).held().overZone().placed(0.95f).sound(soundIn);
}

float Striker::getAttachedPercent() const {
    return AttachedPhase == inside ? getInCurrentBoundsPercentPosition(AttachedBounds) : 1;
}

void Striker::afterOnUpdate() {
    if (AttachedPhase == inside) {
        findNotch();
        // What stops it also pushes it back.
        if (getAttachedPercent() < stop) setInCurrentBoundsPercentPosition(stop, AttachedBounds);
    }
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase == inside) strike();
}

void Striker::findNotch() {
    stop = curveOnBolt.at(openness());
    if (!isUnderSear()) {
        isCocked = canFire = false;
        return;
    }
    const Vec3 start = AttachedBounds->position();
    const Vec3 way = AttachedBounds->child(0)->position() - start;
    const float notch = glm::dot(CockedPos->position() - start, way) / glm::dot(way, way);
    if (releasedWhen()) {
        isCocked = false;
    } else if (!isCocked && std::max(getAttachedPercent(), stop) >= notch - kTouching) {
        isCocked = canFire = true;
        soundCtrl->PlaySound(soundCock);
    }
    if (isCocked) stop = std::max(stop, notch);
}

void Striker::strike() {
    if (!canFire || isCocked || getAttachedPercent() > stop + kTouching) return;
    canFire = false;
    const bool reachesCartridge = strikesWhen();
    soundCtrl->PlaySound(reachesCartridge ? soundFire : soundMissFire);
    if (reachesCartridge && cartridge->state == BulletEmmiter::zatvor && !cartridge->isFired)
        cartridge->Fire();
}

void StrikerSear::follow() {
    const float pressed = striker->isCocked ? 0 : curveOnStriker.at(striker->getAttachedPercent());
    setFromToAnglePercentRotation(1, std::max(trigger->triggeredPercent, pressed));
}
