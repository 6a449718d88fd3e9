// Balls around things: a ray passes by most of them, and that is soon told.
#pragma once

#include <bit>
#include <vector>

#include "engine/base/four.h"

class Balls {
public:
    void clear() { all.clear(); }
    void set(size_t index, Vec3 middle, float radius) {
        if (index / 4 >= all.size()) all.resize(index / 4 + 1);
        all[index / 4].middle.set(static_cast<int>(index % 4), middle);
        all[index / 4].radius[index % 4] = radius;
    }
    // Ask `isIt(index)` of those that the ray's line meets, in their order, until it is one.
    template <class Question>
    bool anyMet(const Ray& ray, const Question& isIt) const {
        const Vec3x4 origin = ray.origin;
        const Vec3x4 direction = ray.direction;
        for (size_t i = 0; i < all.size(); ++i) {
            const Vec3x4 aside = cross(all[i].middle - origin, direction);
            const FourAnswers isMet = dot(aside, aside) <= all[i].radius * all[i].radius;
            for (unsigned left = bitsOf(isMet); left; left &= left - 1) {
                if (isIt(4 * i + static_cast<size_t>(std::countr_zero(left)))) return true;
            }
        }
        return false;
    }

private:
    struct FourBalls {
        Vec3x4 middle{Vec3(1e15f)};  // far from any ray
        Four radius{};
    };
    std::vector<FourBalls> all;
};
