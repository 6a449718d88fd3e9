#include "core/firing/bullet_shell.h"

#include <algorithm>
#include <array>

#include "core/parts/detail_controller.h"
#include "engine/scene/collider.h"
#include "engine/scene/scene.h"

COMPONENT(BulletShell);

namespace {

constexpr float kFullDrag = 15;
constexpr float kDragRecovery = 3;  // for each second
constexpr float kRollOff = 0.6f;    // units a second
constexpr int kPatience = 30;       // contacts in which it doesn't follow

// The ways off that part, over its four sides, the shortest first.
std::array<Vec3, 4> waysOff(const Box& part, Vec3 from) {
    struct Side {
        float distance;
        Vec3 way;
    };
    std::array<Side, 4> sides = {{{part.max.z - from.z, {0, 0, 1}},
                                  {from.z - part.min.z, {0, 0, -1}},
                                  {part.max.x - from.x, {1, 0, 0}},
                                  {from.x - part.min.x, {-1, 0, 0}}}};
    std::ranges::sort(sides, {}, &Side::distance);
    return {sides[0].way, sides[1].way, sides[2].way, sides[3].way};
}

}  // namespace

void BulletShell::Init(bool isFired) {
    prevSoundForce = 0;
    heldUp = 0;
    isBulletFired = isFired;
    fallSound = isFired ? audioFallDownShell : audioFallDownBullet;
    object->get<ModelView>()->model = isFired ? shellMesh : bulletMesh;
}

void BulletShell::onContactEnter(const Contact& contact) {
    const float speed = glm::length(contact.relativeVelocity);
    const bool isNew = std::abs(speed - prevSoundForce) > startSoundForce / 5;
    // Those that only brush the weapon on their way would drown the ones that land.
    const bool isOnWeapon = contact.other->get<DetailController>() != nullptr;
    // Two that meet are heard once, and so is one that falls on a heap of others.
    auto* shell = contact.other->get<BulletShell>();
    const float now = object->scene().time();
    const bool hasRung = rungAt == now || (shell && shell->rungAt == now);
    if (speed > startSoundForce && isNew && !isOnWeapon && !hasRung && contact.other != object) {
        rungAt = now;
        if (shell) shell->rungAt = now;
        object->get<AudioSource>()->playOneShot(fallSound, clamp01(speed / (startSoundForce * 2)));
    }
    prevSoundForce = speed;
    // It has spun freely in the air; on the table it would roll out of the picture.
    if (auto* body = object->get<RigidBody>(); body && !isOnWeapon) body->angularDrag = kFullDrag;
}

void BulletShell::onContactStay(const Contact& contact) {
    // On a flat receiver cases would stay, and pile up.
    if (!contact.other->get<DetailController>()) return;
    Box part;
    for (int i = 0; const auto* collider = contact.other->get<Collider>(i); ++i)
        part.add(collider->bounds());
    auto* body = object->get<RigidBody>();
    if (!body || object->position().y < part.centre().y) return;
    // In a corner of the weapon it tries each side, and at last it stays.
    const auto side = static_cast<size_t>(heldUp / kPatience);
    const std::array<Vec3, 4> ways = waysOff(part, object->position());
    if (side >= ways.size()) return;
    const Vec3 way = ways[side];
    const float speed = glm::dot(body->velocity(), way);
    if (speed < kRollOff / 2) ++heldUp;
    if (speed < kRollOff) body->setVelocity(body->velocity() + way * (kRollOff - speed));
}

void BulletShell::physicsUpdate() {
    auto* body = object->get<RigidBody>();
    if (body && body->angularDrag < kFullDrag) {
        body->angularDrag = moveTowards(body->angularDrag, kFullDrag, kDragRecovery * kFrameTime);
    }
}
