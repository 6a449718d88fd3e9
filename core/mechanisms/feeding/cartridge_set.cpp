/*
 * Lays out a stack of drawn cartridges by how many are left and how far the stack is pressed down.
 * created() records the drawn poses once; from then on layOut() derives what is shown from
 * `ammo_size`, `p` and `onLips`, and the methods that change these end in it. AddOne() and
 * RemoveOne() change the count and set `p` to match, and press(), called again and again, lets the
 * stack glide to its new places.
 */
#include "core/mechanisms/feeding/cartridge_set.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/scene.h"

COMPONENT(CartridgeSet);

namespace {

constexpr float kRise = 20;  // for each second

}  // namespace

void CartridgeSet::created() {
    DetailController::created();
    for (const Object* bullet : bullets)
        places.push_back({bullet->localPosition(), bullet->localRotation()});
    // Two places come before its own, so cartridge 0 of the second row finds its drawn pose at
    // index 2.
    if (!secondRow.empty() && places.size() > 1) secondPlaces = {places[0], places[1]};
    for (const Object* bullet : secondRow)
        secondPlaces.push_back({bullet->localPosition(), bullet->localRotation()});
    for (const Object* wheel : wheels)
        wheelsAtFirst.push_back(wheel->localRotation());
    if (const size_t count = places.size(); columns == 2 && count > 2)
        middle = (places[count - 1].position.y + places[count - 2].position.y) / 2;
    if (FollowerObj) followerPlace = {FollowerObj->localPosition(), FollowerObj->localRotation()};
    ReloadAll();
}

void CartridgeSet::check(const Complaint& report) {
    DetailController::check(report);
    // At least two places must be drawn, or `row.size() - 2` in between() wraps round.
    if (firstRowCapacity() < 1) report("it needs a cartridge, and one more for each column");
}

CartridgeSet::Place CartridgeSet::between(const std::vector<Place>& row, float depth) {
    // Depth 2.25 lies a quarter of the way from place 2 to place 3. Past the end the last pair is
    // kept and the pose runs on along its line: depth 7 in six places gives places 4 and 5 with a
    // fraction of 3.
    const size_t above = std::min(static_cast<size_t>(std::max(depth, 0.0f)), row.size() - 2);
    const float fraction = depth - static_cast<float>(above);
    const Place& one = row[above];
    const Place& next = row[above + 1];
    return {glm::mix(one.position, next.position, fraction), glm::slerp(one.turn, next.turn, fraction)};
}

// A cartridge that rises stays on its side: it comes by the height of a neighbour, but not by its place
// across. Parts turn about their y axis, so that runs across.
CartridgeSet::Place CartridgeSet::place(float depth, float side) const {
    Place found = between(places, std::max(depth, 0.0f));
    if (depth < 0) {
        found.position -= rise() * depth;
        depth = 0;
    }
    if (columns == 2) {
        const size_t above = std::min(static_cast<size_t>(std::max(depth, 0.0f)), places.size() - 2);
        // Side 0 gives the middle. The top `inFile` places keep their drawn position, whichever
        // side the cartridge belongs to.
        const auto across = [&](size_t number) {
            const bool isInFile = number < static_cast<size_t>(inFile);
            return isInFile ? places[number].position.y : middle + std::abs(offset(number)) * side;
        };
        found.position.y = glm::mix(across(above), across(above + 1), depth - static_cast<float>(above));
    }
    return found;
}

CartridgeSet::Place CartridgeSet::placeInSecondRow(int cartridge) const {
    // With rows of 3 and 2 and two taken, this is 5 - 3 - 3 + 2 = 1: cartridge 0 heads for index 0
    // + 2 - 1 = 1, and comes from its own index 2 while `p` sinks from 1.
    const int followed = std::max(0, capacity() - ammo_size - firstRowCapacity() + 2);
    const float pressed = followed > 0 ? p : 0;
    return between(secondPlaces, static_cast<float>(cartridge + 2 - followed) + pressed);
}

float CartridgeSet::sideOf(int cartridge) const {
    // From below, where the two columns always stand apart.
    const size_t last = places.size() - 1;
    const float sideOfLast = offset(last) < 0 ? -1.0f : 1.0f;
    return (static_cast<int>(last) - cartridge) % 2 == 0 ? sideOfLast : -sideOfLast;
}

bool CartridgeSet::isTopOnLeft() const {
    constexpr float kApart = 0.2f;  // of the distance between the columns
    const size_t last = places.size() - 1;
    const bool closesUp = std::abs(offset(0)) < kApart * std::abs(offset(last));
    return columns == 2 && inFile == 0 && !closesUp && sideOf(capacity() - ammo_size) != sideOf(0);
}

Quat CartridgeSet::wheelAngle() const {
    const float taken = static_cast<float>(capacity() - ammo_size) - p;
    const auto size = static_cast<float>(pocket);
    // With 4.5 taken no pocket is full and `onWay` is 0.5; with 5 taken `pockets` is 1 and `onWay`
    // is 0 again, so the wheel turns on without a jump.
    const float pockets = std::floor(taken / size);
    // On to the next pocket with the last cartridge of one.
    const float onWay = std::max(0.0f, taken - pockets * size - (size - 1));
    return fromEuler(wheelTurn * taken + pocketTurn * (pockets + onWay));
}

void CartridgeSet::layOut() {
    const int used = capacity() - ammo_size;
    const auto lay = [](Object* part, const Place& now) {
        part->setLocalPosition(now.position);
        part->setLocalRotation(now.turn);
    };
    for (int i = 0; i < static_cast<int>(bullets.size()); ++i) {
        Object* bullet = bullets[static_cast<size_t>(i)];
        bullet->setActive(i >= used && i < firstRowCapacity());
        if (!bullet->activeSelf()) continue;
        Place now = place(static_cast<float>(i - used) + p, sideOf(i));
        if (i == used && lips) now.position = glm::mix(now.position, lips->localPosition(), onLips);
        lay(bullet, now);
    }
    for (int i = 0; i < static_cast<int>(secondRow.size()); ++i) {
        Object* bullet = secondRow[static_cast<size_t>(i)];
        bullet->setActive(i >= used - firstRowCapacity() && i < secondRowCapacity());
        if (bullet->activeSelf()) lay(bullet, placeInSecondRow(i));
    }
    for (size_t i = 0; i < wheels.size(); ++i)
        wheels[i]->setLocalRotation(wheelsAtFirst[i] * wheelAngle());
    if (!FollowerObj) return;
    const Place top = place(0, 0);
    // The follower goes where one more cartridge would lie behind the last. With none left and `p`
    // at 0 that is the top place, so it stands as drawn.
    const Place under = secondRow.empty() ? place(static_cast<float>(ammo_size) + p, 0)
                                          : placeInSecondRow(secondRowCapacity());
    const Quat turn = under.turn * glm::inverse(top.turn);
    lay(FollowerObj,
        {under.position + turn * (followerPlace.position - top.position), turn * followerPlace.turn});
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
    onLips = lips ? 1 : 0;  // it comes from there
    Reload(ammo_size + 1);
}

void CartridgeSet::RemoveOne() {
    if (ammo_size == 0) return;
    // By the count a cartridge at depth 2 is now at 1, and this adds the 1 back, so it stays where
    // it was until press() lets it rise.
    p = 1;
    onLips = 0;
    Reload(ammo_size - 1);
}

Vec3 CartridgeSet::rise() const {
    const auto placeOf = [this](size_t number) {
        return places.empty() ? bullets[number]->localPosition() : places[number].position;
    };
    const Vec3 forwards = (places.empty() ? bullets[0]->localRotation() : places[0].turn) * kForward;
    // Halved over two places, because in two columns neighbours lie on opposite sides. It needs
    // three cartridges.
    const Vec3 way = (placeOf(0) - placeOf(2)) / 2.0f;
    return way - forwards * glm::dot(way, forwards);
}

void CartridgeSet::press(float depth, bool isWayToLipsFree) {
    const float down = lips && isWayToLipsFree ? 1 : 0;
    if (p == depth && onLips == down) return;
    // Covers a share of what is left in each call, and takes the wanted value once within 0.01, so
    // that the test for equality above can end the laying out.
    const auto approach = [](float now, float wanted) {
        return std::abs(now - wanted) < 0.01f ? wanted : glm::mix(now, wanted, kFrameTime * kRise);
    };
    p = approach(p, depth);
    onLips = approach(onLips, down);
    layOut();
}
