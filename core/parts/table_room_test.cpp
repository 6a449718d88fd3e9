/*
 * Checks which sound of a fall TableRoom picks when a part and the lining drawn on it show
 * different materials, so that surface has to decide before mass does.
 */
#include "core/parts/table_room.h"

#include <gtest/gtest.h>

#include "engine/audio/sound.h"
#include "engine/scene/collider.h"
#include "engine/scene/model_view.h"
#include "engine/scene/scene.h"

namespace {

// A plate of that material.
ModelPiece plate(const char* material, float size) {
    // A right triangle with two sides of that size: its surface is 2 for size 2, and 0.5 for size
    // 1.
    return {{{{{0, 0, 0}}, {{size, 0, 0}}, {{0, 0, size}}}, {0, 1, 2}}, findMaterial(material)};
}

}  // namespace

TEST(TableRoom, APartFallsLikeWhatMostOfItIsMadeOf) {
    const Clip wood{"wood", {}}, plastic{"plastic", {}}, light{"light", {}}, medium{"medium", {}},
        heavy{"heavy", {}};
    Scene scene;
    Object* table = scene.create("tableArea");
    table->add<Collider>()->makeBox(Vec3(0), Vec3(1));
    auto* room = table->add<TableRoom>();
    room->soundWoodenFall = &wood;
    room->soundPlasticFall = &plastic;
    room->soundLightFall = &light;
    room->soundMediumFall = &medium;
    room->soundHeavyFall = &heavy;
    room->lightUpTo = 0.1f;
    room->mediumUpTo = 1;

    Object* part = scene.create("part");
    auto* view = part->add<ModelView>();
    auto* lining = scene.create("lining", part)->add<ModelView>();  // drawn on it
    // Wood at 2 and plastic at 0.01 show that mass has no say there. Steel at 0.1 lies exactly on
    // `lightUpTo`, which still counts as light.
    const struct {
        const char *material, *lined;
        float mass;
        const Clip* heard;
    } cases[] = {{"walnutChequered", "steel", 2, &wood}, {"bakelite", "walnut", 0.01f, &plastic},
                 {"sandPlastic", "pin", 2, &plastic},    {"steel", "polymer", 0.1f, &light},
                 {"anodised", "rubber", 0.2f, &medium},  {"blued", "shellac", 2, &heavy}};
    for (const auto& [material, lined, mass, heard] : cases) {
        // The first material shows 2, the other one 0.5 here and 0.5 on the lining, so the first
        // wins by 2 to 1.
        const Model outside{"outside", {plate(material, 2), plate(lined, 1)}};
        const Model inside{"inside", {plate(lined, 1)}};
        view->model = &outside;
        lining->model = &inside;
        EXPECT_EQ(room->soundOfFall(*part, mass), heard) << material;
    }
}
