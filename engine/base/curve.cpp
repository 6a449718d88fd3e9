/*
 * Reads a curve from its points: at() finds the two around x and joins them with a cubic, whose
 * slope at each end also heeds the neighbour beyond it.
 */
#include "engine/base/curve.h"

#include <algorithm>
#include <cmath>

namespace {

float slope(Vec2 a, Vec2 b) {
    return (b.y - a.y) / (b.x - a.x);
}

// The tangent at a middle point: flat at a turning point, else the harmonic mean, which never overshoots.
float tangent(Vec2 before, Vec2 here, Vec2 after) {
    const float in = slope(before, here);
    const float out = slope(here, after);
    // Slopes of 1 and 3 give 1.5. Flat or opposite ones give 0 and never reach the division.
    return in * out <= 0 ? 0 : 2 * in * out / (in + out);
}

}  // namespace

float Curve::at(float x) const {
    if (points.empty()) return 0;
    // The negated test also catches NaN. Past both checks there is a point on either side of x, so
    // i - 1 and i are valid.
    if (!(x > points.front().x)) return points.front().y;
    if (x >= points.back().x) return points.back().y;
    const auto next =
        std::upper_bound(points.begin(), points.end(), x, [](float v, Vec2 p) { return v < p.x; });
    const size_t i = static_cast<size_t>(next - points.begin());
    const Vec2 a = points[i - 1];
    const Vec2 b = points[i];
    const float in = i >= 2 ? tangent(points[i - 2], a, b) : slope(a, b);
    const float out = i + 1 < points.size() ? tangent(a, b, points[i + 1]) : slope(a, b);
    const float width = b.x - a.x;
    const float t = (x - a.x) / width;
    const float t2 = t * t;
    const float t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.y + (t3 - 2 * t2 + t) * width * in + (3 * t2 - 2 * t3) * b.y +
           (t3 - t2) * width * out;
}
