/*
 * Builds closed triangle bodies, moves them and measures them. Points go in first, because the two
 * adding methods take nothing but indices into them; addFlat works out one normal and hands over
 * to addBent, which makes the face and its triangles. Triangles name both points and faces by
 * index, so append has to shift those indices, while transform can leave them and change the data
 * behind them. Volume and bounds walk the triangles, so a point that no triangle uses has no
 * influence on them.
 */
#include "engine/shape/solid.h"

#include <cmath>

#include "engine/shape/triangulate.h"

namespace {

// The normal for light as it runs from corner to corner: exact in three of them.
void bend(Face& face, const Vec3d points[3], const Vec3d shades[3]) {
    // Origin and shade are set before the early return below, so a face without usable width keeps
    // a bend of zero and looks the same all over.
    face.origin = points[0];
    face.shade = shades[0];
    const Vec3d u = points[1] - points[0];
    const Vec3d v = points[2] - points[0];
    const double uu = glm::dot(u, u), uv = glm::dot(u, v), vv = glm::dot(v, v);
    const double size = uu * vv - uv * uv;
    if (size < 1e-18) return;
    // With u = (2, 0, 0) and v = (0, 4, 0), size is 64 and alongU is (0.5, 0, 0): its product with
    // u is 1 and with v is 0.
    const Vec3d alongU = (u * vv - v * uv) / size;  // 1 at the end of u, 0 along v
    const Vec3d alongV = (v * uu - u * uv) / size;
    face.bend =
        glm::outerProduct(shades[1] - shades[0], alongU) + glm::outerProduct(shades[2] - shades[0], alongV);
}

Vec3d ringNormal(const std::vector<Vec3d>& points, const std::vector<int>& ring) {
    // Crossing a fan gives twice the area as a vector. Parts of the fan that fold back subtract
    // themselves, so a polygon with a dent still gets the right direction.
    Vec3d twice(0);
    const Vec3d first = points[static_cast<size_t>(ring[0])];
    for (size_t i = 1; i + 1 < ring.size(); ++i) {
        twice += glm::cross(points[static_cast<size_t>(ring[i])] - first,
                            points[static_cast<size_t>(ring[i + 1])] - first);
    }
    const double length = glm::length(twice);
    return length > 0 ? twice / length : Vec3d(0, 0, 1);
}

}  // namespace

void Solid::addFlat(const std::vector<int>& corners) {
    const Vec3d normal = ringNormal(points, corners);
    addBent(corners, std::vector<Vec3d>(corners.size(), normal));
}

void Solid::addBent(const std::vector<int>& corners, const std::vector<Vec3d>& shades) {
    Face face;
    face.normal = ringNormal(points, corners);
    // Take the three corners that span the most.
    std::array<size_t, 3> widest = {0, 1, 2};
    if (corners.size() == 4) {
        double most = -1;
        for (const std::array<size_t, 3>& three :
             {std::array<size_t, 3>{0, 1, 2}, {1, 2, 3}, {2, 3, 0}, {3, 0, 1}}) {
            const Vec3d a = points[static_cast<size_t>(corners[three[0]])];
            const double size = glm::length(glm::cross(points[static_cast<size_t>(corners[three[1]])] - a,
                                                       points[static_cast<size_t>(corners[three[2]])] - a));
            // The margin keeps rounding from deciding between equal triangles: in a parallelogram
            // all four are the same size and the first one stays.
            if (size <= most * 1.0001) continue;
            most = size;
            widest = three;
        }
    }
    Vec3d at[3], shade[3];
    for (size_t i = 0; i < 3; ++i) {
        at[i] = points[static_cast<size_t>(corners[widest[i]])];
        shade[i] = shades[widest[i]];
    }
    bend(face, at, shade);
    const int name = static_cast<int>(faces.size());
    faces.push_back(face);
    for (size_t i = 1; i + 1 < corners.size(); ++i)
        triangles.push_back({{corners[0], corners[i], corners[i + 1]}, name});
}

void Solid::append(const Solid& other) {
    // Both counts are taken before anything is inserted. With 8 points here, corner 3 of the other
    // body becomes corner 11.
    const int firstPoint = static_cast<int>(points.size());
    const int firstFace = static_cast<int>(faces.size());
    points.insert(points.end(), other.points.begin(), other.points.end());
    faces.insert(faces.end(), other.faces.begin(), other.faces.end());
    for (Triangle triangle : other.triangles) {
        for (int& corner : triangle.corners)
            corner += firstPoint;
        triangle.face += firstFace;
        triangles.push_back(triangle);
    }
}

void Solid::transform(const glm::dmat4& placed) {
    const glm::dmat3 turn(placed);
    const glm::dmat3 back = glm::inverse(turn);
    // Normals need the inverse transposed; under uneven scaling the plain matrix would tip them
    // off their planes. The matrix must therefore be invertible.
    const glm::dmat3 turnNormals = glm::transpose(back);
    for (Vec3d& point : points)
        point = Vec3d(placed * glm::dvec4(point, 1));
    for (Face& face : faces) {
        face.origin = Vec3d(placed * glm::dvec4(face.origin, 1));
        face.normal = glm::normalize(turnNormals * face.normal);
        // Not brought to length 1, unlike the face normal: shade and bend must stay in proportion,
        // or shadeAt would no longer blend evenly between the corners.
        face.shade = turnNormals * face.shade;
        // Read from the right: an offset in the new place goes back to the old one, is bent there,
        // and the result is turned like a normal.
        face.bend = turnNormals * face.bend * back;
    }
    if (glm::determinant(turn) > 0) return;
    for (Triangle& triangle : triangles)
        std::swap(triangle.corners[1], triangle.corners[2]);
}

double Solid::volume() const {
    // Sums signed tetrahedra from the zero point to each triangle. In a closed body the parts
    // outside cancel, so it doesn't matter where the body lies.
    double six = 0;
    for (const Triangle& triangle : triangles) {
        const auto& [a, b, c] = triangle.corners;
        six += glm::dot(points[static_cast<size_t>(a)],
                        glm::cross(points[static_cast<size_t>(b)], points[static_cast<size_t>(c)]));
    }
    return six / 6;
}

void Solid::findBounds(Vec3d& low, Vec3d& high) const {
    // A body without triangles leaves these as they are, with low above high.
    low = Vec3d(1e30);
    high = Vec3d(-1e30);
    for (const Triangle& triangle : triangles) {
        for (int corner : triangle.corners) {
            low = glm::min(low, points[static_cast<size_t>(corner)]);
            high = glm::max(high, points[static_cast<size_t>(corner)]);
        }
    }
}
