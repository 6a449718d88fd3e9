// The cam pin of a bolt carrier that lies on the table is taken wherever the carrier shows an opening. In the
// <key>_test.cpp of a rifle with such a carrier:
//   INSTANTIATE_TEST_SUITE_P(scar, CarrierWithWindows, testing::Values(&scarHints));
#pragma once

#include "core/mechanisms/takedown/rail_part.h"
#include "testing/weapon_test.h"

class CarrierWithWindows : public WeaponTest {};

TEST_P(CarrierWithWindows, TakesItsCamPinOverEachOfThem) {
    for (const float share : {0.4f, 0.64f}) {  // of the way from the pin's hole to the carrier's rear
        SCOPED_TRACE(share);
        start(GameStartMode::attaching);
        ASSERT_EQ(finger->play("bolt to attached"), "") << whereParts();
        auto& pin = *scene->find("camPin")->get<WorkingPin>();
        ASSERT_TRUE(finger->grab(pin));

        const Vec3 hole = pin.AttachedBounds[0]->position();
        const Vec3 window = hole + (scene->find("boltCarrier")->position() - hole) * share;
        const Vec3 over = finger->seenOver(pin, window);
        const float aside = std::copysign(0.5f, pin.object->position().z - over.z);
        finger->carry(pin, over + Vec3(0, 0, aside));  // around the hole
        ASSERT_EQ(pin.AttachedPhase, DetailDetachable::loose);
        finger->carry(pin, over);
        EXPECT_EQ(pin.AttachedPhase, 0) << whereParts();
    }
}
