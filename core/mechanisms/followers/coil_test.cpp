#include "core/mechanisms/followers/coil.h"

#include <gmock/gmock.h>

#include "testing/scene_text.h"

TEST(Coil, NeedsASpringThatIsDrawnForward) {
    const SceneText text("objects:\n  spring: {class: Coil, end: spring}\n");
    EXPECT_THAT(text.report.toText(), testing::HasSubstr("spring: it needs a 'shape'"));
}
