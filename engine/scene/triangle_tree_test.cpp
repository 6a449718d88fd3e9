/*
 * Lays out a flat plate of 8 by 8 squares, two triangles each, and drops rays on it from a height
 * of 3, so that each has to meet it at distance 3 even where it runs exactly between two boxes.
 */
#include "engine/scene/triangle_tree.h"

#include <gtest/gtest.h>

// Its squares end where the boxes of the tree do.
TEST(TriangleTree, RaysAlongAnAxisMeetAPlateWhereItsBoxesTouch) {
    constexpr int kSquares = 8;  // each way
    ModelPiece plate;
    for (int i = 0; i < kSquares * kSquares; ++i) {
        const Vec3 corner(i % kSquares, 0, i / kSquares);
        const auto first = static_cast<uint32_t>(plate.mesh.vertices.size());
        // Each square brings four corners of its own, so its six indices count from `first`.
        for (const Vec3 side : {Vec3(0), kForward, kForward + kRight, kRight})
            plate.mesh.vertices.push_back({corner + side, kUp});
        for (const uint32_t index : {0, 1, 2, 0, 2, 3})
            plate.mesh.indices.push_back(first + index);
    }
    Model model;
    model.pieces.push_back(plate);
    const TriangleTree tree(model);
    for (int x = 0; x <= 2 * kSquares; ++x) {
        for (int z = 0; z <= 2 * kSquares; ++z) {
            // Even x and z fall on the borders of squares, odd ones halfway between.
            const Vec3 over(static_cast<float>(x) / 2, 3, static_cast<float>(z) / 2);
            EXPECT_EQ(tree.meets({over, -kUp}, 20).distance, 3) << over.x << " " << over.z;
        }
    }
}
