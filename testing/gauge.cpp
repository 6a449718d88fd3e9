/*
 * Measures once per step how far cartridges, bolts, hammers and sears are from touching as they
 * should, and keeps the result as text for each kind of fault. The measuring step walks the
 * scene's objects: cartridges not yet fired are checked on their way and against the bolt, fired
 * ones against what strikes them, and cocked parts against what may hold them. Deviations go
 * through note, which keeps the largest; gaps of a blow go through noteGap, which keeps the
 * smallest. Places are in the scene's units, and multiplying by the scene's scale gives the
 * millimetres of the limits below.
 */
#include "testing/gauge.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <vector>

#include "core/mechanisms/action/open_bolt.h"
#include "core/mechanisms/cylinder/cylinder.h"
#include "core/mechanisms/cylinder/round.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/fire_control/carried_striker.h"
#include "core/mechanisms/fire_control/hammer.h"
#include "core/mechanisms/fire_control/striker.h"
#include "engine/base/text.h"

namespace {

// Millimetres and degrees.
constexpr float kOffFace = 0.8f;
// In millimetres, sideways from the bore. gapBehind has a vector of the same name, which hides
// this one there.
constexpr float kAside = 0.5f;
constexpr float kCrooked = 1;
constexpr float kCut = 1;       // into another cartridge
constexpr float kCutSteel = 2;  // lips and ramps give way a little
constexpr float kShort = 0.8f;
constexpr float kLoose = 1;  // between a sear and what it holds
constexpr int kRays = 8;
constexpr int kStepsOfBlow = 3;  // until all that is struck has moved
constexpr float kRim = 4;        // the extractor reaches in up to there

// A live cartridge is solid of revolution: how thick it is at some places along it, in the scene's units.
struct Girth {
    float along;
    float radius;
};
// Takes the widest vertex at each place along the axis, then thins these out. The list is kept for
// each model by its address, so the scale of the call that filled it goes on counting for that
// model.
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
        // The first ring taken lies at least 4 mm along, and each further one at least 3 mm beyond
        // the last taken: rings at 2, 4, 6 and 8 mm leave 4 and 8. The map is sorted by place,
        // which this relies on.
        const float before = girths.empty() ? kRim / scale : girths.back().along + 3 / scale;
        if (along >= before && radius > 1 / scale) girths.push_back({along, radius});
    }
    return girths;
}

}  // namespace

// Looking up the kind of fault makes an entry of amount 0 even when the amount is allowed; faults
// passes over such entries.
void Gauge::note(const std::string& what, float amount, float allowed, const std::string& where) {
    Worst& before = worst[what];
    if (amount <= allowed || amount <= before.amount) return;
    before = {amount, where + " at step " + std::to_string(steps)};
}

// One step of contact is enough: gaps of 5, 0.4 and 2 mm leave 0.4, which is under kShort and so
// not reported.
void Gauge::noteGap(const std::string& what, float gap) {
    const auto [least, isNew] = gaps.try_emplace(what, gap);
    if (!isNew) least->second = std::min(least->second, gap);
}

std::map<std::string, std::string> Gauge::faults() const {
    // To one decimal: 1.26 becomes 13 tenths, thus 1.3.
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
    measureSears();
    for (const auto& object : scene.objects()) {
        const auto* cartridge = object->get<FeedingEmmiter>();
        const auto* round = object->get<Round>();
        if (!object->isActive() || !(cartridge || round)) continue;
        const bool isFired = cartridge ? cartridge->isFired : round->isFired();
        if (cartridge && cartridge->state == BulletEmmiter::magazin) measureWay(*cartridge);
        if (cartridge && cartridge->state != BulletEmmiter::emmited) measureOnBolt(*cartridge);
        if (!isFired) {
            // Starting again from 0 lets the same object be measured anew when it is next fired.
            // After that the count runs 1, 2, 3 through the blow, and from 4 on nothing more is
            // measured.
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
    // With a bore of length 1 the cross product is as long as the distance from the bore's line,
    // however far along it the cartridge lies. An offset of 0.3 aside and 5 along gives 0.3.
    const Vec3 aside = glm::cross(round.position() - path.position(), bore);
    note("the cartridge lies beside the bore", glm::length(aside) * scene.scale, kAside);
    note("the cartridge lies askew in the bore", angleBetween(round.forward(), bore), kCrooked);

    // The rays start at 60% of the first girth's radius, so that they meet the face around the
    // primer and not its middle. The list of girths must not be empty here.
    const float radius = girthsOf(*cartridge.Bullet->bulletMesh, scene.scale).front().radius * 0.6f;
    std::vector<float> behind;
    for (int i = 0; i < kRays; ++i) {
        const Vec3 out =
            round.rotation() * aroundAxis(kForward, 360.0f * static_cast<float>(i) / kRays) * kUp;
        behind.push_back(gapBehind(round, round.position() + out * radius, -round.forward()));
    }
    std::ranges::sort(behind);  // an extractor or ejector reaches in on some sides
    // The fifth smallest of eight: if three rays miss and read 30 while five read 0.1, this is
    // still 0.1. The gap is negative where the face reaches in, hence the absolute value.
    note("the cartridge is off the bolt's face", std::abs(behind[kRays / 2]), kOffFace);
}

void Gauge::measureOnBolt(const FeedingEmmiter& cartridge) {
    const Object& path = *cartridge.zatvorBounds;
    const Vec3 bore = normalised(path.position() - path.child(0)->position());
    const Vec3 face = cartridge.ZatvorBulletPos->position() - cartridge.object->position();
    // Positive when the face lies beyond the cartridge's origin in the direction from the path's
    // child to the path. note ignores what is below its limit, so the same number with its sign
    // turned serves for the opposite fault.
    const float inside = glm::dot(face, bore) * scene.scale;
    note("the cartridge is inside the bolt", inside, kOffFace);
    if (cartridge.state == BulletEmmiter::zatvor)
        note("the cartridge doesn't follow the bolt", -inside, kOffFace);
}

namespace {

bool mayHold(const Object& part) {
    std::string name = part.name;
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    // This comes first, since the name of a sear's spring holds "sear" too.
    if (name.find("spring") != std::string::npos) return false;
    const auto isIn = [&](const char* word) { return name.find(word) != std::string::npos; };
    return isIn("sear") || isIn("trigger") || isIn("connector") || isIn("ratchet");
}

// Points all over what is drawn of a thing.
std::vector<Vec3> pointsOn(const Object& thing) {
    std::vector<Vec3> points;
    const auto* view = thing.get<ModelView>();
    if (!view || !view->model || !thing.isActive()) return points;
    const Mat4 toWorld = thing.toWorld();
    for (const ModelPiece& piece : view->model->pieces) {
        const auto& [vertices, indices] = piece.mesh;
        for (size_t i = 0; i + 2 < indices.size(); i += 3) {
            Vec3 middle(0);
            for (size_t corner = i; corner < i + 3; ++corner) {
                const Vec3 place = Vec3(toWorld * Vec4(vertices[indices[corner]].position, 1));
                points.push_back(place);
                middle += place / 3.0f;
            }
            // The middles give points on large flat triangles, whose corners may all lie far from
            // where the sear touches.
            points.push_back(middle);
        }
    }
    return points;
}

}  // namespace

void Gauge::measureSears() {
    constexpr float kOnNotch = 0.02f;  // a slide may hold it further back
    for (const auto& object : scene.objects()) {
        if (!object->isActive()) continue;
        Way way;
        if (const auto* hammer = object->get<NotchedHammer>();
            hammer && hammer->CockedState > 0 && hammer->way().progress() < kOnNotch) {
            // 359 degrees is one degree the other way. The rotations around it carry that turn
            // from the hammer's own axes into the world's, and the way of a point is then how far
            // this one degree moves it.
            const Quat falls = object->rotation() * fromEuler({0, 359, 0}) * glm::inverse(object->rotation());
            way = [falls, at = object->position()](Vec3 point) { return at + falls * (point - at) - point; };
        } else if (const auto* striker = object->get<Striker>();
                   striker && striker->isCocked && striker->standsAt(striker->CockedPos)) {
            const Object& path = *striker->AttachedBounds;
            way = [forwards = path.position() - path.child(0)->position()](Vec3) { return forwards; };
        } else if (const auto* bolt = object->get<OpenBolt>();
                   bolt && bolt->AttachedPhase == OpenBolt::onSear && bolt->standsAt(bolt->OnSearPoint)) {
            const Object& path = *bolt->AttachedBounds;
            way = [forwards = path.position() - path.child(0)->position()](Vec3) { return forwards; };
        }
        Stillness& rest = still[object.get()];
        // Must be worked out before rest is overwritten with the present pose.
        const bool isStill = same(rest.position, object->position()) && same(rest.turn, object->rotation());
        rest = {object->position(), object->rotation(), way && isStill ? rest.steps + 1 : 0};
        // Equal, not at least: each standstill is measured once, in its fourth still step. Moving
        // or no longer being cocked sets the count back to 0.
        if (constexpr int kAtRest = 4; rest.steps == kAtRest) measureHeld(*object, way);
    }
}

void Gauge::measureHeld(const Object& cocked, const Way& way) {
    constexpr float kInside = 1.5f;  // millimetres: so far one may reach into the other
    const float inside = kInside / scene.scale;
    float gap = 30;
    std::string nearest;
    const auto look = [&](const std::vector<Vec3>& points, const Object& at, float sign, const Object& sear) {
        for (const Vec3 point : points) {
            const Vec3 ahead = normalised(way(point)) * sign;
            // The ray starts 1.5 mm before the point, so that a surface the parts overlap by is
            // met as well. Met after 2 mm or after 1 mm, the gap is 0.5 mm either way.
            const auto met = distanceTo(at, {point - ahead * inside, ahead});
            if (!met || std::abs(*met - inside) * scene.scale > gap) continue;
            gap = std::abs(*met - inside) * scene.scale;
            nearest = " from " + sear.name;
        }
    };
    const std::vector<Vec3> points = pointsOn(cocked);
    for (const auto& part : scene.objects()) {
        if (!part->isActive() || !mayHold(*part) || part->isPartOf(cocked) || cocked.isPartOf(*part))
            continue;
        look(points, *part, 1, *part);
        // The other way round, against the motion: a sear's edge may touch a face of the cocked
        // part where that has no point of its own.
        look(pointsOn(*part), cocked, -1, *part);
    }
    // If no ray met anything the gap is still 30, and no name follows.
    note("the cocked " + cocked.name + " is held by nothing", gap, kLoose, nearest);
}

void Gauge::measureWay(const FeedingEmmiter& cartridge) {
    const Object& round = *cartridge.object;
    for (const Girth& girth : girthsOf(*cartridge.Bullet->bulletMesh, scene.scale)) {
        for (int i = 0; i < kRays; ++i) {
            const Vec3 out =
                round.rotation() * aroundAxis(kForward, 360.0f * static_cast<float>(i) / kRays) * kUp;
            const auto seen = sight.along({round.position() + round.forward() * girth.along, out});
            // When the cartridge's own skin is met first, nothing reaches into it in this
            // direction.
            if (seen.empty() || seen.front().object == &round) continue;
            // With a radius of 5 mm and something met at 3.5 mm the depth is 1.5: too much for
            // another cartridge, but allowed for steel.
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
    // From the middle of the box half its length backwards, which is the pin's rear end; the
    // absolute value makes the sign of the direction not matter.
    Vec3 end = box.centre() + backwards * std::abs(glm::dot(box.size(), backwards)) / 2.0f;
    // It flies on from where the hammer has struck it.
    if (const auto* struck = pin.get<StruckPin>())
        end += backwards * glm::distance(pin.position(), struck->moveBoundsObj->position());
    noteGap("the hammer does not reach the " + pin.name, gapBehind(pin, end, backwards, hammer.object));
}

float Gauge::gapBehind(const Object& thing, Vec3 end, Vec3 backwards, const Object* wanted) const {
    constexpr float kInside = 5;  // millimetres: so far it may reach in
    constexpr float kFar = 30;
    constexpr float kOnwards = 0.02f;
    constexpr Vec3 kAside{0.07f, 0.11f,
                          0.13f};  // on the very axis of a round thing a ray slips between its sides
    auto* view = thing.get<ModelView>();
    // The thing's own surface would otherwise be met first. Every way out of the loop must reach
    // the line that turns the view on again.
    view->enabled = false;
    float gap = kFar;
    for (float at = -kInside; at < kFar; at += kOnwards) {
        const auto seen = sight.along({end + (backwards * at + kAside) / scene.scale, backwards});
        if (seen.empty()) break;
        // Moves on to the surface that was met. If that one doesn't count, the loop's own 0.02 mm
        // step takes the next ray past it; if it does, a hit 8 mm from the start at -5 gives a gap
        // of 3.
        at += seen.front().distance * scene.scale;
        const Object& met = *seen.front().object;
        if ((wanted && !met.isPartOf(*wanted)) || met.get<BulletFired>())
            continue;  // the bullet is on its way
        gap = std::min(at, kFar);
        break;
    }
    view->enabled = true;
    // From about -5, where something reaches in, to 30, which also stands for nothing found.
    return gap;
}
