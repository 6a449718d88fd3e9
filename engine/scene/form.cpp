/*
 * Makes convex forms for Bullet and finds, without asking Bullet, where a ray first enters one.
 * Box, sphere, capsule and hull each centre a Bullet shape on its own origin and keep beside it
 * where that origin lies in the object and how it is turned. Box and hull also get face planes,
 * four to a group, which meetFaces cuts the ray with; sphere and capsule keep a radius and half
 * length for meetRod. An empty list of faces is what tells the two kinds apart, and both expect
 * the ray in the shape's space.
 */
#include "engine/scene/form.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include <LinearMath/btConvexHullComputer.h>
#include <btBulletCollisionCommon.h>

#include "engine/scene/bullet.h"

namespace {

// Bullet rounds shapes off by this much; its own default is as thick as a small part.
constexpr float kMargin = 0.003f;

// The ways outwards of the faces of the hull around these points.
std::vector<Vec3> facesAround(const std::vector<Vec3>& points) {
    btConvexHullComputer hull;
    // Needs at least one point, and Vec3 has to begin with its three floats: they are read from
    // memory at that stride.
    hull.compute(&points.front().x, sizeof(Vec3), static_cast<int>(points.size()), 0, 0);
    std::vector<Vec3> outwards;
    for (int i = 0; i < hull.faces.size(); ++i) {
        const auto* const first = &hull.edges[hull.faces[i]];
        Vec3 area(0);
        const Vec3 corner = fromBullet(hull.vertices[first->getSourceVertex()]);
        // A fan of triangles from the first corner, each cross product twice a triangle's area. A
        // unit square gives 1 + 1 + 0, as its last edge ends at the corner itself.
        for (const auto* edge = first->getNextEdgeOfFace(); edge != first; edge = edge->getNextEdgeOfFace())
            area += glm::cross(fromBullet(hull.vertices[edge->getSourceVertex()]) - corner,
                               fromBullet(hull.vertices[edge->getTargetVertex()]) - corner);
        // A face without area has no direction, and normalizing it would divide by zero.
        if (area != Vec3(0)) outwards.push_back(glm::normalize(area));
    }
    return outwards;
}

}  // namespace

Form::Form(std::unique_ptr<btCollisionShape> itsShape, Vec3 itsMiddle, Quat itsTurn)
    : shape(std::move(itsShape)), middle(itsMiddle), turn(itsTurn) {}

// Stands here because the header only declares btCollisionShape, and deleting the shape needs the
// whole type.
Form::~Form() = default;

std::shared_ptr<const Form> Form::box(Vec3 centre, Vec3 size, Quat turned) {
    auto bullet = std::make_unique<btBoxShape>(toBullet(size * 0.5f));
    bullet->setMargin(kMargin);
    const auto form = std::make_shared<Form>(std::move(bullet), centre, turned);
    form->setFaces({kRight, kUp, kForward, -kRight, -kUp, -kForward});
    return form;
}

std::shared_ptr<const Form> Form::sphere(Vec3 centre, float radius) {
    auto bullet = std::make_unique<btSphereShape>(radius);
    bullet->setMargin(kMargin);
    const auto form = std::make_shared<Form>(std::move(bullet), centre, kNoRotation);
    // With no faces set, rays go to meetRod, where a half length of 0 leaves a single ball.
    form->radius = radius;
    return form;
}

std::shared_ptr<const Form> Form::capsule(Vec3 from, Vec3 to, float radius) {
    const Vec3 way = to - from;
    // Bullet's capsule stands upright; lookAlong lays its forward axis along the way.
    const Quat standing = lookAlong(way) * aroundAxis(kRight, 90);
    // Bullet wants the length between the centres of the ends: from z 0 to z 4 with radius 1 it is
    // 4, though the capsule is 6 long.
    auto bullet = std::make_unique<btCapsuleShape>(radius, glm::length(way));
    const auto form = std::make_shared<Form>(std::move(bullet), (from + to) * 0.5f, standing);
    form->radius = radius;
    form->halfLength = glm::length(way) / 2;
    return form;
}

std::shared_ptr<const Form> Form::hull(const std::vector<Vec3>& points) {
    Box around;
    for (const Vec3 point : points)
        around.add(point);
    auto bullet = std::make_unique<btConvexHullShape>();
    // The `false` puts off working out the bounding box, which is then done once for all points.
    for (const Vec3 point : points)
        bullet->addPoint(toBullet(point - around.centre()), false);
    bullet->setMargin(kMargin);  // before its box is worked out, which holds the margin
    bullet->recalcLocalAabb();
    const auto form = std::make_shared<Form>(std::move(bullet), around.centre(), kNoRotation);
    // The points may be uncentred here, since moving them doesn't turn a face.
    form->setFaces(facesAround(points));
    return form;
}

void Form::setFaces(const std::vector<Vec3>& outwards) {
    const auto& convex = static_cast<const btConvexShape&>(*shape);
    for (size_t i = 0; i < outwards.size(); i += 4) {
        Faces& four = faces.emplace_back();
        for (size_t place = 0; place < 4; ++place) {
            // The last direction fills up a short group: a box's six give one full group and one
            // of faces 4, 5, 5, 5. A plane met twice changes nothing.
            const Vec3 way = outwards[std::min(i + place, outwards.size() - 1)];
            const btVector3 farthest = convex.localGetSupportingVertex(toBullet(way));
            four.outwards.set(static_cast<int>(place), way);
            four.away[static_cast<int>(place)] = toBullet(way).dot(farthest);
        }
    }
}

std::optional<float> Form::meetFaces(const Ray& ray) const {
    Four enters = four(-1e30f);
    Four leaves = four(1e30f);
    const Four none{};
    for (const Faces& each : faces) {
        const Four outwards = dot(each.outwards, ray.direction);
        const Four inside = each.away - dot(each.outwards, ray.origin);
        const Four distance = inside / outwards;
        // Parallel to a face and outside it, the ray can never get in. Parallel but inside, the
        // division by zero above is picked up by neither line below.
        const FourAnswers isPassing = (outwards == none) & (inside < none);
        if (bitsOf(isPassing)) return std::nullopt;
        enters = outwards < none ? most(enters, distance) : enters;
        leaves = outwards > none ? least(leaves, distance) : leaves;
    }
    const float entry = std::max({enters[0], enters[1], enters[2], enters[3]});
    const float exit = std::min({leaves[0], leaves[1], leaves[2], leaves[3]});
    // The last plane entered must come before the first one left. For a box from -1 to 1, a ray
    // from x = -3 along x enters at 2 and leaves at 4; from the middle the entry is -1, so none.
    return entry >= 0 && entry <= exit ? std::optional(entry) : std::nullopt;
}

std::optional<float> Form::meetRod(const Ray& ray) const {
    const auto& [from, way] = ray;
    // Its side, as if it had no ends; then the end above or below which that is met.
    const float across = way.x * way.x + way.z * way.z;
    const float half = from.x * way.x + from.z * way.z;
    const float beside = from.x * from.x + from.z * from.z - radius * radius;
    const float side = half * half - across * beside;
    // A ray that misses the endless cylinder misses the ends too, which are no wider.
    if (side < 0) return std::nullopt;
    const float distance = across > 0 ? (-half - std::sqrt(side)) / across : 0;
    // An upright ray has no side to meet, so a huge height picks the end that it comes from: going
    // down, the upper one.
    const float height = across > 0 ? from.y + way.y * distance : -way.y * std::numeric_limits<float>::max();
    if (std::abs(height) <= halfLength) return distance >= 0 ? std::optional(distance) : std::nullopt;
    const Vec3 toEnd = from - kUp * std::copysign(halfLength, height);
    const float nearer = glm::dot(toEnd, way);
    const float round = nearer * nearer - glm::dot(toEnd, toEnd) + radius * radius;
    // Holds for a direction of length 1 only. From 10 up, straight down on half length 2 and
    // radius 1: 8 - 1 = 7.
    const float entry = -nearer - std::sqrt(std::max(round, 0.0f));
    return round >= 0 && entry >= 0 ? std::optional(entry) : std::nullopt;
}
