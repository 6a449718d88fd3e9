/*
 * Checks the material swap by moving a unit box through the zone around another one and stepping
 * the scene after each move. The fixture starts with the part clear of the zone, and each test
 * then sets touchedDown or the condition before it carries the part in.
 */
#include "core/game/detail_intersect_ctrl.h"

#include <gtest/gtest.h>

#include "core/parts/detail_controller.h"
#include "engine/scene/scene.h"
#include "testing/bare_workbench.h"

namespace {

// A leg of the scene with its zone, and a part that is carried.
struct LegAndPart {
    LegAndPart() {
        leg->add<Collider>()->makeBox(Vec3(0), Vec3(1));
        hint = scene.create("zone", leg)->add<DetailIntersectCtrl>();
        // These are set before carry() runs the first step, as sceneStart() reads shown and
        // matSolid.
        hint->shown = leg;
        hint->matSolid = &solid;
        hint->matTransparent = &clear;
        part->object->add<Collider>()->makeBox(Vec3(0), Vec3(1));
        part->object->setLayer(Layer::touchable);
        carry(3);
    }
    void carry(float away, float height = 0) {
        part->object->setPosition({away, height, 0});
        scene.step();
    }

    Scene scene;
    Workbench* game = scene.create("GameController")->add<BareWorkbench>();
    Material solid, clear, xray;
    Object* leg = scene.create("leg");
    ModelView* view = leg->add<ModelView>();
    DetailIntersectCtrl* hint = nullptr;
    DetailController* part = scene.create("part")->add<DetailController>();
};

}  // namespace

TEST(DetailIntersectCtrl, IsTransparentWhileAHeldPartIsInside) {
    LegAndPart on;
    on.carry(0);
    EXPECT_EQ(on.view->material, &on.solid) << "nobody holds it";
    on.carry(3);
    on.part->touchedDown = true;
    on.carry(0.5f);
    EXPECT_EQ(on.view->material, &on.clear);
    on.view->material = &on.xray;  // the game shows the x-ray look, as it does in every step
    // The part stays inside, so no new entry helps: lateUpdate() has to save the x-ray look and
    // put the transparent one back.
    on.carry(0);
    EXPECT_EQ(on.view->material, &on.clear);
    on.carry(3);
    EXPECT_EQ(on.view->material, &on.xray);
    // At 1.2 the part's underside is at 0.7, above the leg's top at 0.5 but within the zone, which
    // reaches 1.0.
    on.carry(0, 1.2f);
    EXPECT_EQ(on.view->material, &on.clear) << "parts are carried clear of it";
    on.part->touchedDown = false;
    // It hasn't moved, so the look changes through lateUpdate(), not through an exit.
    on.scene.step();
    EXPECT_EQ(on.view->material, &on.xray) << "put down on it";
}

TEST(DetailIntersectCtrl, StaysSolidWhereItsConditionDoesNotHold) {
    LegAndPart on;
    on.hint->when = never;
    on.part->touchedDown = true;
    on.carry(0);
    EXPECT_EQ(on.view->material, &on.solid);
}
