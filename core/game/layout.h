// Where a scene has its parts, and on what.
#pragma once

#include <vector>

#include "engine/base/maths.h"

class Object;
class Scene;

// However a game has ended, the next one begins from here: so every carrier is in its place again before the
// parts on it are brought to theirs.
class Layout {
public:
    void remember(const Scene& scene);
    void restore() const;

private:
    struct Lying {
        Object* part;
        Object* carrier;
        Vec3 place;
        Vec3 angles;
    };
    std::vector<Lying> parts;
};
