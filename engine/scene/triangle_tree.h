// The triangles of a model in boxes within boxes, so that a ray need not try them all.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/four.h"
#include "engine/scene/model_view.h"

class TriangleTree {
public:
    explicit TriangleTree(const Model& model);

    struct Hit {
        const ModelPiece* piece = nullptr;
        float distance = 1e30f;
    };
    // The nearest triangle on the ray, if it is nearer than that.
    Hit meets(const Ray& ray, float farthest) const;

    const Box& bounds() const { return whole; }
    // Around them as they stand in the world. What is long and lies aslant fills but little of its own box.
    Box boundsIn(const Mat4& toWorld) const;

private:
    struct Triangle {
        Vec3 corners[3];
        const ModelPiece* piece;
        Vec3 middle;
        Box box;
    };
    // Up to four of them.
    struct Leaf {
        Vec3x4 corners[3];
        const ModelPiece* pieces[4] = {};
    };
    // Up to four boxes, and what is in each: another node, or a leaf.
    struct Node {
        Vec3x4 low{Vec3(1e30f)}, high{Vec3(-1e30f)};
        uint32_t inside[4] = {};
    };
    static constexpr uint32_t kLeaf = 1u << 31;

    using Range = std::vector<Triangle>::iterator;
    static Range halve(Range begin, Range end);
    uint32_t addNode(Range begin, Range end);
    uint32_t addLeaf(Range begin, Range end);
    void look(uint32_t index, const Vec3x4& origin, const Vec3x4& direction, const Vec3x4& perUnit,
              Hit& nearest) const;
    void tryAll(const Leaf& leaf, const Vec3x4& origin, const Vec3x4& direction, Hit& nearest) const;

    // The corners that reach farthest in directions all around.
    void findOutermost();
    struct Farthest {
        Vec3 corner{0};
        float reach = -1e30f;
    };
    void search(uint32_t index, Vec3 way, Farthest& found) const;

    Box whole;
    std::vector<Node> nodes;
    std::vector<Leaf> leaves;
    std::vector<Vec3> outermost;
};
