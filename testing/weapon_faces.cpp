// Where two faces of different materials share a plane, and both are seen, the picture flickers as the camera
// moves: chance decides for each pixel which of them is in front.
#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <iterator>
#include <map>
#include <ranges>
#include <set>
#include <tuple>

#include "core/parts/legs.h"
#include "engine/base/text.h"
#include "engine/scene/model_view.h"
#include "testing/weapon_test.h"

namespace {

// In millimetres.
constexpr float kOnePlane = 0.03f;
// Smaller triangles are dropped when gathered, and smaller patches when found.
constexpr float kSmallFace = 0.5f;  // square
// So much has to be seen of two pieces, all patches together, before the test fails.
constexpr float kSmallPatch = 3;    // square
constexpr float kRoomToLook = 40;
// More than kOnePlane, so that a look starts in front of both faces and neither of them hides the
// patch.
constexpr float kAboveFace = 0.1f;

// A triangle of what is drawn.
struct DrawnFace {
    std::array<Vec3, 3> corners;  // in the world, in millimetres
    Vec3 normal;
    float distance;  // of its plane
    const Object* object;
    const Material* material;
    const Object* part;  // what lies on the table by itself once it is off, and takes this along

    Vec3 low = glm::min(corners[0], glm::min(corners[1], corners[2]));
    Vec3 high = glm::max(corners[0], glm::max(corners[1], corners[2]));

    // Those in one plane come one after the other, for they look the same way.
    Vec3 turn = glm::round(normal * 20.0f);
    // Rounded normals first, then the distance: (0, 0, 1) becomes (0, 0, 20). Shifting the
    // distance gives the bounds of a search for faces near this plane.
    auto order(float farther = 0) const { return std::tuple(turn.x, turn.y, turn.z, distance + farther); }
    // Within about 2.6 degrees, and facing the same way: faces turned back to back don't count.
    bool looksLike(const DrawnFace& other) const { return glm::dot(normal, other.normal) > 0.999f; }
};

// By the names of their materials, in order.
using Faces = std::map<std::string, std::vector<DrawnFace>>;

// Walks down the tree and files each opaque triangle under its material's name. An object that is
// off is left out with all its children.
void gatherFaces(const Object& object, const Object* part, float scale, Faces& faces) {
    if (!object.activeSelf()) return;
    const auto* moving = object.get<DetailController>();
    // From here down the faces belong to this object, until a child that comes off by itself takes
    // over.
    if (moving && moving->way().comesOff()) part = &object;
    const auto* view = object.get<ModelView>();
    if (view && view->enabled && view->model) {
        const Mat4 toWorld = glm::scale(Mat4(1), Vec3(scale)) * object.toWorld();
        for (const ModelPiece& piece : view->model->pieces) {
            if (piece.material->isTransparent()) continue;
            std::vector<DrawnFace>& those = faces[piece.material->name];
            const auto at = [&](size_t index) {
                return Vec3(toWorld * Vec4(piece.mesh.vertices[piece.mesh.indices[index]].position, 1));
            };
            for (size_t i = 0; i + 2 < piece.mesh.indices.size(); i += 3) {
                const std::array corners{at(i), at(i + 1), at(i + 2)};
                const Vec3 across = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
                const float area = glm::length(across) / 2;
                // This also keeps the division below away from zero, as triangles without area
                // have no normal.
                if (area < kSmallFace) continue;
                const Vec3 normal = across / (2 * area);
                those.push_back(
                    {corners, normal, glm::dot(normal, corners[0]), &object, piece.material, part});
            }
        }
    }
    for (const Object* child : object.allChildren())
        gatherFaces(*child, part, scale, faces);
}

// Where both lie, if they lie in one plane there.
struct SharedPatch {
    // Points into the lists of faces, which must not be changed or sorted while patches are in
    // use.
    const DrawnFace* one = nullptr;
    const DrawnFace* other = nullptr;
    float area = 0;
    Vec3 middle{0};
};
// Cuts one triangle by the three edges of the other. What is left is the shared patch, and its
// area is 0 if nothing is.
SharedPatch sharedBy(const DrawnFace& one, const DrawnFace& other) {
    // The boxes are compared first because it is cheap and rules out pairs that are far apart.
    if (glm::any(glm::lessThan(one.high + kOnePlane, other.low)) ||
        glm::any(glm::lessThan(other.high + kOnePlane, one.low)) || !one.looksLike(other))
        return {};
    std::vector<Vec3> left(one.corners.begin(), one.corners.end());
    for (size_t i = 0; i < 3; ++i) {
        const Vec3 from = other.corners[i];
        // Points into the triangle, because the normal comes from the same order of corners.
        const Vec3 inwards = glm::cross(other.normal, other.corners[(i + 1) % 3] - from);
        std::vector<Vec3> kept;
        for (size_t k = 0; k < left.size(); ++k) {
            const Vec3 a = left[k];
            const Vec3 b = left[(k + 1) % left.size()];
            const float insideA = glm::dot(a - from, inwards);
            const float insideB = glm::dot(b - from, inwards);
            if (insideA >= 0) kept.push_back(a);
            // The edge crosses the cutting line, so a new corner is put there: with 3 inside at
            // one end and -1 at the other it lies at 3 / 4 of the way. The signs differ, so the
            // divisor is never zero.
            if ((insideA >= 0) != (insideB >= 0))
                kept.push_back(glm::mix(a, b, insideA / (insideA - insideB)));
        }
        left = std::move(kept);
    }
    SharedPatch patch{&one, &other};
    Vec3 across(0);
    for (size_t i = 0; i < left.size(); ++i) {
        // The faces may be slightly tilted or lie in parallel planes, so each corner left has to
        // be close to the other's plane.
        if (std::abs(glm::dot(left[i] - other.corners[0], other.normal)) > kOnePlane) return {};
        // A fan of triangles from the first corner: a square of 2 by 2 gives 4 + 4, and half of
        // that is its area, 4.
        across += glm::cross(left[i] - left[0], left[(i + 1) % left.size()] - left[0]);
        patch.middle += left[i] / static_cast<float>(left.size());
    }
    patch.area = glm::length(across) / 2;
    return patch;
}

// Whether a ray from that point meets the triangle, from whichever side. u and v say where in the
// triangle it meets the plane, and the last term has to be positive for the hit to lie ahead. The
// way needn't have length 1, since only the sign of that term matters.
bool hides(const DrawnFace& face, Vec3 from, Vec3 way) {
    const Vec3 first = face.corners[1] - face.corners[0];
    const Vec3 second = face.corners[2] - face.corners[0];
    const Vec3 across = glm::cross(way, second);
    const float facing = glm::dot(first, across);
    // The ray runs along the plane, or the triangle has no area; dividing by this would fail.
    if (facing == 0) return false;
    const Vec3 there = from - face.corners[0];
    const Vec3 along = glm::cross(there, first);
    const float u = glm::dot(there, across) / facing;
    const float v = glm::dot(way, along) / facing;
    return u >= 0 && v >= 0 && u + v <= 1 && glm::dot(second, along) / facing > 0;
}

// The faces of each part.
using FacesOnParts = std::map<const Object*, std::vector<const DrawnFace*>>;

// From straight above or aslant, when all parts but these two are off.
bool isSeenOn(const FacesOnParts& faces, const SharedPatch& patch) {
    constexpr int kWays = 8;
    const DrawnFace& face = *patch.one;
    const Vec3 from = patch.middle + face.normal * kAboveFace;
    std::vector<const DrawnFace*> near;
    // A set, so that two faces on the same part don't have it searched twice.
    for (const Object* part : std::set{patch.one->part, patch.other->part}) {
        for (const DrawnFace* each : faces.at(part)) {
            // What lies beyond kRoomToLook counts as leaving room enough to look in.
            if (glm::all(glm::lessThan(each->low, from + kRoomToLook)) &&
                glm::all(glm::greaterThan(each->high, from - kRoomToLook)))
                near.push_back(each);
        }
    }
    const Vec3 aside = glm::normalize(face.corners[1] - face.corners[0]);
    for (int i = 0; i <= kWays; ++i) {
        const float turn = glm::radians(360.0f / kWays) * static_cast<float>(i);
        const Vec3 lean = std::cos(turn) * aside + std::sin(turn) * glm::cross(face.normal, aside);
        // Eight ways lean about 39 degrees from the normal, 45 degrees apart around it; the last
        // goes straight up. One that is free is enough.
        const Vec3 way = i == kWays ? face.normal : face.normal + 0.8f * lean;
        if (std::ranges::none_of(near, [&](const DrawnFace* each) { return hides(*each, from, way); }))
            return true;
    }
    return false;
}

// By the names of both pieces, the largest first.
using Patches = std::map<std::string, std::vector<SharedPatch>>;

// Both lists have to be sorted by order(). As the lower bound only rises from one face to the
// next, the start in the other list only moves forward, and not all pairs are compared. A face at
// distance 10 meets those between 9.97 and 10.03.
void findPatches(const std::vector<DrawnFace>& some, const std::vector<DrawnFace>& others, Patches& found) {
    auto first = others.begin();  // that may lie in the plane
    for (const DrawnFace& one : some) {
        while (first != others.end() && first->order() < one.order(-kOnePlane))
            ++first;
        for (auto other = first; other != others.end() && other->order() < one.order(kOnePlane); ++other) {
            const SharedPatch patch = sharedBy(one, *other);
            if (patch.area < kSmallFace) continue;
            const auto nameOf = [](const DrawnFace& face) {
                return face.object->name + "'s " + face.material->name;
            };
            // Many triangles of the same two pieces gather under one name, so that they are judged
            // together.
            found[nameOf(one) + " and " + nameOf(*other)].push_back(patch);
        }
    }
}

}  // namespace

// Gathers the weapon's faces by material, finds the patches that two materials share and reports
// each pair of pieces of which enough can be seen.
TEST_P(WeaponTest, NoTwoMaterialsFlickerInOnePlane) {
    constexpr size_t kEnough = 6;  // patches of two pieces to look at
    start(GameStartMode::firing);
    const Object& frame = *scene->find("frame");
    Faces faces;
    // What never comes off counts as part of the frame.
    gatherFaces(frame, &frame, scene->scale, faces);
    FacesOnParts onParts;
    for (auto& [material, those] : faces) {
        // Sorting moves the faces about, so it has to come before their addresses are taken below.
        std::ranges::sort(those,
                          [](const DrawnFace& a, const DrawnFace& b) { return a.order() < b.order(); });
        for (const DrawnFace& face : those)
            onParts[face.part].push_back(&face);
    }
    Patches found;
    for (auto some = faces.begin(); some != faces.end(); ++some) {
        // Starting after the first one takes each pair of materials once, and none with itself.
        for (auto others = std::next(some); others != faces.end(); ++others)
            findPatches(some->second, others->second, found);
    }
    for (auto& [both, patches] : found) {
        // The largest come first, as only kEnough of them are looked at.
        std::ranges::sort(patches, std::greater(), &SharedPatch::area);
        float area = 0;
        for (const SharedPatch& patch : patches | std::views::take(kEnough))
            area += isSeenOn(onParts, patch) ? patch.area : 0;
        // Two seen patches of 2 and 1.5 make 3.5 and are reported; hidden ones add nothing.
        if (area < kSmallPatch) continue;
        const Vec3 place = patches.front().middle - frame.position() * scene->scale;
        // The weapon may point either way along x. If the muzzle is on the lower side, a place at
        // -50 is told as 50 forward.
        const float forward = scene->find("muzzle")->position().x > frame.position().x ? 1 : -1;
        const auto inMillimetres = [](float length) { return toText(length, 1); };
        ADD_FAILURE() << both << " share a plane over " << inMillimetres(area) << " mm2, "
                      << inMillimetres(place.x * forward) << " forward, " << inMillimetres(place.z) << " up, "
                      << inMillimetres(-place.y * forward) << " left of the frame's pivot";
    }
}
