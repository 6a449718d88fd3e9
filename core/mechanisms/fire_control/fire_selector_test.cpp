// A lever that goes on from place to place at a touch.
#include "core/mechanisms/fire_control/fire_selector.h"

#include "testing/block.h"

namespace {

constexpr const char* kThreePlaces = R"(
  selector:
    class: FireSelector
    at: [0, 20]
    fromAngle: [0, 10, 0]
    toAngle: [0, 70, 0]
    singleAngle: [0, 10, 0]
    safeAngle: [0, 40, 0]
    autoAngle: [0, 70, 0]
    angle: autoAngle
    atStart: automatic
    soundToggle: safetyOn
    shape: {material: steel, box: [-20..20, 10..30, 30]}
)";

class Selectors : public BlockTest {
protected:
    void tap(DetailController& touched) {
        finger->grab(touched);  // which lets go of it at once
        finger->letGoOfAll();
        finger->wait(60);
    }
};

}  // namespace

TEST_F(Selectors, AClickTakesALeverOnAndADragDoesNotCountAsOne) {
    start(kThreePlaces);
    auto& selector = part<FireSelector>("selector");
    for (const char* next : {"safe", "single", "safe", "automatic"}) {
        tap(selector);
        EXPECT_EQ(place("selector"), next);
    }
    EXPECT_NEAR(selector.object->localEuler().y, 70, 0.1f) << "it has turned there";
    ASSERT_TRUE(finger->grab(selector));
    finger->drag({0.05f, 0, 0});
    finger->drag({-0.05f, 0, 0});
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(place("selector"), "automatic") << "who has tried to turn it has not clicked";
    const Vec3 beyondSafe(0, 25, 0);
    selector.stopAt(beyondSafe, !never);
    for (const char* next : {"safe", "automatic", "safe"}) {
        tap(selector);
        EXPECT_EQ(place("selector"), next) << "something stops it beyond: it turns round";
    }
    selector.stopAt(selector.safeAngle, !never);
    tap(selector);
    EXPECT_EQ(place("selector"), "safe") << "something stops it there";
}

TEST_F(Selectors, ATappedSelectorTurnsRoundAtItsLastPlace) {
    start(kThreePlaces + std::string("    goesAtTouch: yes\n"));
    auto& selector = part<FireSelector>("selector");
    EXPECT_EQ(place("selector"), "automatic");
    for (const char* next : {"safe", "single", "safe", "automatic", "safe"}) {
        tap(selector);
        EXPECT_EQ(place("selector"), next);
    }
    EXPECT_NEAR(selector.object->localEuler().y, 40, 0.1f);
}

TEST_F(Selectors, AFingerTurnsALeverBackFromItsStop) {
    start(kThreePlaces);
    auto& selector = part<FireSelector>("selector");
    const Vec3 beside(0, 65, 0);
    selector.stopAt(beside, !never);
    const Vec3 arm = selector.object->parent()->rotation() * Vec3(0.17f, 0, 0);
    const Vec3 aside = glm::cross(selector.object->parent()->up(), arm) * 0.3f;
    ASSERT_TRUE(finger->grabAt(selector, selector.object->position() + arm));
    finger->drag(-aside);
    EXPECT_NEAR(selector.object->localEuler().y, beside.y, 0.1f);
    finger->drag(aside);
    EXPECT_GT(selector.object->localEuler().y, beside.y + 2);
}

TEST_F(Selectors, AFingerThatGoesOnTakesItAsFarAsItGoesItself) {
    struct {
        float sweep;
        const char* place;
    } const cases[] = {{12.5f, "automatic"}, {35, "safe"}, {55, "single"}};
    for (const auto& [sweep, wanted] : cases) {
        start(kThreePlaces);
        auto& selector = part<FireSelector>("selector");
        const Vec3 axis = selector.object->parent()->up();
        const Vec3 arm = selector.object->parent()->rotation() * Vec3(0.17f, 0, 0);
        ASSERT_TRUE(finger->grabAt(selector, selector.object->position() + arm));
        constexpr float kStep = 2.5f;
        for (float turned = 0; turned < sweep; turned += kStep)
            finger->drag(aroundAxis(axis, -turned - kStep) * arm - aroundAxis(axis, -turned) * arm);
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_EQ(place("selector"), wanted) << sweep;
    }
}
