// Only "Restart" takes the picture away from where the user has put it.
#include "core/game/tutorial_animation_controller.h"
#include "core/input/camera_controller.h"
#include "core/parts/root_detail.h"
#include "testing/weapon_suite.h"
#include "testing/weapon_test.h"

TEST_P(WeaponTest, ThePictureStaysWhereTheUserHasPutIt) {
    start(GameStartMode::detaching);
    const Object& rig = *game->cameraCtrl->object;
    const Vec3 begun = rig.position();
    for (int i = 0; i < 10; ++i) {
        game->cameraCtrl->MoveSpeed({6, 4, 0});
        finger->wait();
    }
    finger->wait(60);
    const Vec3 panned = rig.position();
    ASSERT_GT(glm::distance(panned, begun), 0.1f);
    for (const TutorClip& clip : game->tutor_animation->detachingClips()) {
        ASSERT_EQ(finger->play(clip), "");
        finger->letGoOfAll();
        finger->wait(60);
        if (!game->rootDetail->isFlipped) {
            ASSERT_LT(glm::distance(rig.position(), panned), 0.01f) << "after " << clip.name;
        }
    }
}
