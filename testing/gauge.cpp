#include "testing/gauge.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <vector>

#include "core/mechanisms/cylinder/cylinder.h"
#include "core/mechanisms/cylinder/round.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/fire_control/carried_striker.h"
#include "core/mechanisms/fire_control/hammer.h"
#include "engine/base/text.h"

namespace {

// Millimetres and degrees.
constexpr float kOffFace = 0.8f;
constexpr float kAside = 0.5f;
constexpr float kCrooked = 1;
constexpr float kCut = 1;       // into another cartridge
constexpr float kCutSteel = 2;  // lips and ramps give way a little
constexpr float kShort = 0.8f;
constexpr int kRays = 8;
constexpr int kStepsOfBlow = 3;  // until all that is struck has moved
constexpr float kRim = 4;        // the extractor reaches in up to there

// A live cartridge is solid of revolution: how thick it is at some places along it, in the scene's units.
struct Girth {
    float along;
    float radius;
};
const std::vector<Girth>& girthsOf(const Model& cartridge, float scale) {
    static std::map<const Model*, std::vector<Girth>> all;
    std::vector<Girth>& girths = all[&cartridge];
    if (!girths.empty()) return girths;
    std::map<float, float> found;
    for (const ModelPiece& piece : cartridge.pieces) {
        for (const Vertex& vertex : piece.mesh.vertices) {
            const Vec3& place = vertex.position;
            found[place.z] = std::max(found[place.z], std::hypot(place.x, place.y));
        }
    }
    for (const auto& [along, radius] : found) {
        const float before = girths.empty() ? kRim / scale : girths.back().along + 3 / scale;
        if (along >= before && radius > 1 / scale) girths.push_back({along, radius});
    }
    return girths;
}

bool isPartOf(const Object* thing, const Object& whole) {
    while (thing && thing != &whole)
        thing = thing->parent();
    return thing;
}

}  // namespace

void Gauge::note(const std::string& what, float amount, float allowed, const std::string& where) {
    Worst& before = worst[what];
    if (amount <= allowed || amount <= before.amount) return;
    before = {amount, where + " at step " + std::to_string(steps)};
}

void Gauge::noteGap(const std::string& what, float gap) {
    const auto [least, isNew] = gaps.try_emplace(what, gap);
    if (!isNew) least->second = std::min(least->second, gap);
}

std::map<std::string, std::string> Gauge::faults() const {
    const auto inMillimetres = [](float amount) { return toText(std::round(amount * 10) / 10); };
    std::map<std::string, std::string> found;
    for (const auto& [what, it] : worst) {
        if (it.amount > 0) found[what] = inMillimetres(it.amount) + it.where;
    }
    for (const auto& [what, gap] : gaps) {
        if (gap > kShort) found[what] = inMillimetres(gap);
    }
    return found;
}

void Gauge::measure() {
    ++steps;
    for (const auto& object : scene.objects()) {
        const auto* cartridge = object->get<FeedingEmmiter>();
        const auto* round = object->get<Round>();
        if (!object->isActive() || !(cartridge || round)) continue;
        const bool isFired = cartridge ? cartridge->isFired : round->isFired();
        if (cartridge && cartridge->state == BulletEmmiter::magazin) measureWay(*cartridge);
        if (!isFired) {
            struckFor[object.get()] = 0;
        } else if (const int since = ++struckFor[object.get()]; since <= kStepsOfBlow) {
            if (cartridge && since == 1) measureChambered(*cartridge);
            measureBlow(*object);
        }
    }
}

void Gauge::measureChambered(const FeedingEmmiter& cartridge) {
    const Object& round = *cartridge.object;
    const Object& path = *cartridge.BulletFiredObj->moveBoundsObj;
    const Vec3 bore = normalised(path.child(0)->position() - path.position());
    const Vec3 aside = glm::cross(round.position() - path.position(), bore);
    note("the cartridge lies beside the bore", glm::length(aside) * scene.scale, kAside);
    note("the cartridge lies askew in the bore", angleBetween(round.forward(), bore), kCrooked);

    const float radius = girthsOf(*cartridge.Bullet->bulletMesh, scene.scale).front().radius * 0.6f;
    std::vector<float> behind;
    for (int i = 0; i < kRays; ++i) {
        const Vec3 out =
            round.rotation() * aroundAxis(kForward, 360.0f * static_cast<float>(i) / kRays) * kUp;
        behind.push_back(gapBehind(round, round.position() + out * radius, -round.forward()));
    }
    std::ranges::sort(behind);  // an extractor or ejector reaches in on some sides
    note("the cartridge is off the bolt's face", std::abs(behind[kRays / 2]), kOffFace);
}

void Gauge::measureWay(const FeedingEmmiter& cartridge) {
    const Object& round = *cartridge.object;
    for (const Girth& girth : girthsOf(*cartridge.Bullet->bulletMesh, scene.scale)) {
        for (int i = 0; i < kRays; ++i) {
            const Vec3 out =
                round.rotation() * aroundAxis(kForward, 360.0f * static_cast<float>(i) / kRays) * kUp;
            const auto seen = sight.along({round.position() + round.forward() * girth.along, out});
            if (seen.empty() || seen.front().object == &round) continue;
            const float depth = (girth.radius - seen.front().distance) * scene.scale;
            const bool isCartridge =
                seen.front().object->get<ModelView>()->model == cartridge.Bullet->bulletMesh;
            note(isCartridge ? "the cartridge cuts into another one" : "the cartridge cuts into steel", depth,
                 isCartridge ? kCut : kCutSteel, isCartridge ? "" : " into " + seen.front().object->name);
        }
    }
}

void Gauge::measureBlow(const Object& cartridge) {
    const Vec3 backwards = -cartridge.forward();
    noteGap("the primer is not struck", gapBehind(cartridge, cartridge.position(), backwards));
    for (const auto& object : scene.objects()) {
        if (!object->isActive()) continue;
        if (const auto* pin = object->get<StruckPin>()) measureHammer(*object, *pin->hammer, backwards);
        if (const auto* pin = object->get<CarriedStriker>()) measureHammer(*object, *pin->hammer, backwards);
    }
}

void Gauge::measureHammer(const Object& pin, const NotchedHammer& hammer, Vec3 backwards) {
    const Box box = sight.boundsOf(pin);
    const Vec3 end = box.centre() + backwards * std::abs(glm::dot(box.size(), backwards)) / 2.0f;
    noteGap("the hammer does not reach the " + pin.name, gapBehind(pin, end, backwards, hammer.object));
}

float Gauge::gapBehind(const Object& thing, Vec3 end, Vec3 backwards, const Object* wanted) const {
    constexpr float kInside = 5;  // millimetres: so far it may reach in
    constexpr float kFar = 30;
    constexpr float kOnwards = 0.02f;
    constexpr Vec3 kAside{0.07f, 0.11f,
                          0.13f};  // on the very axis of a round thing a ray slips between its sides
    auto* view = thing.get<ModelView>();
    view->enabled = false;
    float gap = kFar;
    for (float at = -kInside; at < kFar; at += kOnwards) {
        const auto seen = sight.along({end + (backwards * at + kAside) / scene.scale, backwards});
        if (seen.empty()) break;
        at += seen.front().distance * scene.scale;
        if (wanted && !isPartOf(seen.front().object, *wanted)) continue;
        gap = std::min(at, kFar);
        break;
    }
    view->enabled = true;
    return gap;
}
