#include "core/mechanisms/cartridge_set.h"

#include <algorithm>

#include "engine/scene/scene.h"

COMPONENT(CartridgeSet);

namespace {

constexpr float kRise = 20;  // for each second

}  // namespace

void CartridgeSet::created() {
    DetailController::created();
    for (const Object* bullet : bullets)
        places.push_back({bullet->localPosition(), bullet->localRotation()});
    if (FollowerObj) followerPlace = {FollowerObj->localPosition(), FollowerObj->localRotation()};
    ReloadAll();
}

// In two columns the cartridges lie right and left in turn. One that rises stays on its side: it comes by the
// height of a neighbour, but not by its place across. Parts turn about their y axis, so that runs across.
CartridgeSet::Place CartridgeSet::place(float depth, float column) const {
    const size_t last = places.size() - 1;
    const size_t above = std::min(static_cast<size_t>(std::max(depth, 0.0f)), last - 1);
    const float fraction = depth - static_cast<float>(above);
    const Place& one = places[above];
    const Place& next = places[above + 1];
    Place found{glm::mix(one.position, next.position, fraction), glm::slerp(one.turn, next.turn, fraction)};
    found.position.y = glm::mix(places[0].position.y, places[1].position.y, column);
    return found;
}

void CartridgeSet::layOut() {
    const int used = capacity() - ammo_size;
    for (int i = 0; i < static_cast<int>(bullets.size()); ++i) {
        Object& bullet = *bullets[static_cast<size_t>(i)];
        bullet.setActive(i >= used && i < capacity());
        if (!bullet.activeSelf()) continue;
        const Place now = place(static_cast<float>(i - used) + p, static_cast<float>(i % columns));
        bullet.setLocalPosition(now.position);
        bullet.setLocalRotation(now.turn);
    }
    if (!FollowerObj) return;
    const Place top = place(0, 0.5f);
    const Place under = place(static_cast<float>(ammo_size) + p, 0.5f);
    const Quat turn = under.turn * glm::inverse(top.turn);
    FollowerObj->setLocalPosition(under.position + turn * (followerPlace.position - top.position));
    FollowerObj->setLocalRotation(turn * followerPlace.turn);
}

void CartridgeSet::Reload(int ammoSize) {
    ammo_size = std::clamp(ammoSize, 0, capacity());
    layOut();
}

bool CartridgeSet::ReloadAll() {
    if (isFull()) return false;
    Reload(capacity());
    return true;
}

void CartridgeSet::AddOne() {
    if (isFull()) return;
    p = 0;
    Reload(ammo_size + 1);
}

void CartridgeSet::RemoveOne() {
    if (ammo_size == 0) return;
    p = 1;
    Reload(ammo_size - 1);
}

void CartridgeSet::press(float depth) {
    if (p == depth) return;
    p = std::abs(p - depth) < 0.01f ? depth : glm::mix(p, depth, kFrameTime * kRise);
    layOut();
}
