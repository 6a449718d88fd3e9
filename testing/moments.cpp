/*
 * Records the pose of each part on the weapon step by step, then picks the steps worth a picture
 * and the region they need. watch() fills the list of steps and keeps how far each part has got
 * from its first pose. moved() turns the difference of two steps into shares of these ways, on
 * which the region, the choice and the titles all rest. The recording has to be complete before
 * they are asked, since a way that still grows changes all earlier shares.
 */
#include "testing/moments.h"

#include <algorithm>

#include "core/firing/bullet_emmiter.h"
#include "core/firing/bullet_fired.h"
#include "core/parts/loose_parts.h"
#include "studio/studio.h"
#include "testing/rounds.h"

namespace {

constexpr float kNoticeable = 0.3f;  // millimetres and degrees: less is no movement
constexpr float kLong = 90;          // millimetres: of a barrel or a slide it is enough to see a piece
constexpr float kRoomAround = 12;

// Climbs from the object to the frame. A loose part anywhere on the way, the object itself
// included, takes it off the weapon, and so does a chain of parents that ends without meeting the
// frame.
bool isOn(const Object* frame, const Object* object) {
    for (; object && object != frame; object = object->parent()) {
        const auto* part = object->get<DetailController>();
        if (part && liesLoose(*part)) return false;
    }
    return object == frame;
}

// A box in the world, along the frame's axes.
Box seenFrom(const Object& frame, const Box& world) {
    Box box;
    for (const Vec3 corner : world.corners())
        box.add(glm::inverse(frame.rotation()) * (corner - frame.position()));
    return box;
}

}  // namespace

// Millimetres and degrees are simply added, so the sum means something only beside other ways of
// the same part. That is why moved() divides by the whole way.
float Moments::way(const Pose& from, const Pose& to) {
    return glm::distance(from.place, to.place) + angleBetween(from.turn, to.turn);
}

void Moments::watch() {
    Step& now = steps.emplace_back();
    now.shots = countShots(scene);
    for (const auto& object : scene.objects()) {
        const auto* part = object->get<DetailController>();
        if (!part || !object->isActive() || object->get<BulletFired>() || !isOn(&frame, object.get()))
            continue;
        if (const auto* cartridge = object->get<BulletEmmiter>()) {
            now.cartridge = cartridge->stateName(cartridge->state);
            // A cartridge that is gone still gives the step its state, but no pose and no box, so
            // its place after that doesn't stretch the region to be drawn.
            if (cartridge->state == BulletEmmiter::emmited) continue;
            cartridgesWay.add(seenFrom(frame, seenBounds(*object)));
        }
        // The pose is relative to the parent: a part that is merely carried along by another
        // hasn't moved.
        const Pose pose{object->localPosition() * scene.scale, object->localRotation()};
        // emplace leaves an entry that is there already, so this stays the pose in which the part
        // was first seen. The whole way is the greatest distance from it, not the path covered: 40
        // out and 40 back make 40.
        const Pose& first = firstPoses.emplace(object.get(), pose).first->second;
        wholeWays[object.get()] = std::max(wholeWays[object.get()], way(first, pose));
        now.parts.emplace(object.get(), pose);
    }
}

std::map<const Object*, float> Moments::moved(const Step& from, const Step& to) const {
    std::map<const Object*, float> shares;
    for (const auto& [object, pose] : to.parts) {
        const auto before = from.parts.find(object);
        const float whole = wholeWays.at(object);
        // A part that wasn't on the weapon in the earlier step gets no share. The cap is for parts
        // that pass their first pose: from 10 on one side to 10 on the other is 20, twice a whole
        // way of 10.
        if (before != from.parts.end() && whole > kNoticeable)
            shares[object] = std::min(way(before->second, pose) / whole, 1.0f);
    }
    return shares;
}

Box Moments::works() const {
    constexpr float kMoved = 0.1f;
    const auto shot = std::ranges::find_if(steps, [](const Step& step) { return step.shots > 0; });
    Box box = cartridgesWay;
    // Without a shot there is nothing to compare the first step with, and the cartridges' way is
    // returned as it is, with no room added.
    if (shot == steps.end()) return box;
    for (const auto& [object, share] : moved(steps.front(), *shot)) {
        // The boxes are taken where the parts stand when this is called, not where they stood at
        // the shot.
        const Box own = seenFrom(frame, seenBounds(*object));
        const float length = glm::length(own.size()) * scene.scale;
        if (share > kMoved && !own.isEmpty() && length < kLong) box.add(own);
    }
    box.min -= kRoomAround / scene.scale;
    box.max += kRoomAround / scene.scale;
    return box;
}

std::string Moments::describe(size_t before, size_t now) const {
    constexpr float kMuch = 0.15f;
    constexpr size_t kMost = 6;
    std::string text = std::to_string(now) + ": ";
    if (!steps[now].cartridge.empty()) text += "cartridge " + steps[now].cartridge;
    if (steps[now].shots > steps[before].shots) text += " fired";
    std::vector<std::pair<float, std::string>> movers;
    for (const auto& [object, share] : moved(steps[before], steps[now])) {
        // Shares are stored negative, so that plain ascending order puts the greatest first; equal
        // ones go by name.
        if (share > kMuch) movers.emplace_back(-share, object->name);
    }
    std::ranges::sort(movers);
    for (size_t i = 0; i < std::min(movers.size(), kMost); ++i)
        text += (i == 0 ? "; moved: " : ", ") + movers[i].second;
    return text;
}

std::map<size_t, std::string> Moments::choose(size_t count) const {
    std::vector<float> done = {0};  // up to each step
    // The first step after the start and the last one are in from the beginning, so at least two
    // steps must have been recorded.
    std::vector<size_t> chosen = {1, steps.size() - 1};
    for (size_t i = 1; i < steps.size(); ++i) {
        float happens = 0;
        for (const auto& [object, share] : moved(steps[i - 1], steps[i]))
            happens += share;
        done.push_back(done.back() + happens);
        if (steps[i].shots > steps[i - 1].shots) chosen.insert(chosen.end(), {i - 1, i});
        if (steps[i].cartridge != steps[i - 1].cartridge) chosen.push_back(i);
    }
    std::ranges::sort(chosen);
    chosen.erase(std::unique(chosen.begin(), chosen.end()), chosen.end());
    // The count is what the gaps are filled up to; when shots and changes of the cartridge alone
    // give more steps, none is dropped.
    while (chosen.size() < count) {
        size_t widest = 0;
        const auto gap = [&](size_t i) {
            return chosen[i + 1] - chosen[i] < 2 ? 0 : done[chosen[i + 1]] - done[chosen[i]];
        };
        for (size_t i = 1; i + 1 < chosen.size(); ++i) {
            if (gap(i) > gap(widest)) widest = i;
        }
        // All remaining gaps are between neighbours or have no movement in them, so fewer steps
        // than asked for are returned.
        if (gap(widest) == 0) break;
        const size_t from = chosen[widest];
        const size_t to = chosen[widest + 1];
        const float half = (done[from] + done[to]) / 2;
        // Finds the first step past half of what happens in the gap, kept strictly between its
        // ends. From step 2 to 6 with sums 1, 1.2, 1.8, 2.6 and 3, half is 2, and step 5 is taken.
        // Inserting it behind the gap's start keeps the list sorted.
        const auto middle = std::upper_bound(done.begin() + from + 1, done.begin() + to - 1, half);
        chosen.insert(chosen.begin() + widest + 1, static_cast<size_t>(middle - done.begin()));
    }
    std::map<size_t, std::string> titles;
    for (size_t i = 0; i < chosen.size(); ++i)
        titles[chosen[i]] = describe(i > 0 ? chosen[i - 1] : 0, chosen[i]);
    return titles;
}
