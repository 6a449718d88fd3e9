#include "core/mechanisms/followers/coil.h"

#include <gmock/gmock.h>

#include "testing/block.h"

namespace {

class CoilTest : public BlockTest {};

TEST_F(CoilTest, NeedsASpringThatIsDrawnForward) {
    const SceneText scene("objects:\n  spring: {class: Coil, end: spring}\n");
    EXPECT_THAT(scene.report.toText(), testing::HasSubstr("spring: it needs a 'shape'"));
}

// In a curved magazine its middle lies aside; it reaches from end to end however far it is stretched.
TEST_F(CoilTest, BendsTheMoreTheLongerItIs) {
    start(R"(
  follower: {at: [-60, 60]}
  spring:
    class: Coil
    at: [0, 60]
    facing: [-1, 0]
    end: follower
    bend: 0.02
    shape: {material: steel, spring: [30, 2, 8, 14], x: -20..0, at: [0, 60]}
)");
    const Object& spring = *text->scene->find("spring");
    for (const float stretch : {2.0f, 5.0f}) {
        Object& end = *text->scene->find("follower");
        const Vec3 forward = spring.rotation() * kForward;
        const float drawn = glm::distance(end.position(), spring.position()) / spring.localScale().z;
        end.setPosition(spring.position() + forward * drawn * stretch);
        text->scene->step();
        Box ends;
        Box middle;
        for (const ModelPiece& piece : spring.get<ModelView>()->model->pieces) {
            for (const Vertex& point : piece.mesh.vertices) {
                ends.add(point.position);
                if (std::abs(point.position.z / drawn - 0.5f) < 0.1f) middle.add(point.position);
            }
        }
        EXPECT_NEAR(ends.min.z, 0, drawn * 0.05f) << stretch;
        EXPECT_NEAR(ends.max.z, drawn, drawn * 0.05f) << stretch;
        EXPECT_NEAR(middle.centre().x / drawn / (0.02f * stretch * stretch), 1, 0.15f) << stretch;
    }
}

}  // namespace
