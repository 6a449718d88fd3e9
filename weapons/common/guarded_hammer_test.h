// A hammer that the automatic sear guards on single fire, too. In the <key>_test.cpp of such a weapon:
//   INSTANTIATE_TEST_SUITE_P(mp5, GuardedHammer, testing::Values(&mp5Hints));
#pragma once

#include <algorithm>

#include "core/game/tutorial_animation_controller.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "testing/weapon_test.h"

class GuardedHammer : public WeaponTest {};

TEST_P(GuardedHammer, StaysUpBehindABoltThatHasntClosed) {
    for (const std::string mode : {"single", "automatic"}) {
        SCOPED_TRACE(mode);
        start(GameStartMode::firing);
        const TutorClip& toFire = game->tutor_animation->clipToFire();
        ASSERT_EQ(finger->play(toFire), "");
        ASSERT_EQ(finger->play("selector to " + mode), "");
        // What loads it is drawn back once more, and then held nearly closed: only the sear still keeps the
        // hammer up.
        ClipMove drawing = std::ranges::max(toFire.moves, {}, &ClipMove::fraction);
        drawing.isHeld = true;
        ASSERT_EQ(finger->bring(drawing), "");
        drawing.fraction = 0.2f;
        ASSERT_EQ(finger->bring(drawing), "");
        const Slide& bolt = *scene->findOne<AutomaticSear>()->carrier;
        ASSERT_GT(bolt.getOpenPercent(), 0.1f);
        EXPECT_EQ(pullTrigger(20), 0);
        ASSERT_GT(bolt.getOpenPercent(), 0.1f) << "it has slipped from the finger";

        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_GT(pullTrigger(20), 0);
    }
}
