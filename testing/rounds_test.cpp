// How the weapon test counts rounds that are parts of their own, as those in a cylinder are.
#include "testing/rounds.h"

#include "core/firing/bullet_shell.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "testing/block.h"

namespace {

class Rounds : public BlockTest {};

}  // namespace

// Takes one round through attached, detached and spent, so that each condition of isSeatedRound()
// decides once.
TEST_F(Rounds, CountWhileTheySitInTheWeaponAndAreLive) {
    start(R"(
  round:
    class: [WorkingPin, BulletShell, ModelView, AudioSource]
    at: [0, 10]
    mass: 0.1
    points: {seat: [0, 0], out: {at: [0, 40], zone: 40}}
    AttachedBounds: seat > out
    speed: 1
    soundIn: pinIn
    soundOut: pinOut
    bulletMesh: {material: brass, box: [-6..6, 0..30, 12]}
    shellMesh: {material: brass, box: [-6..6, 0..20, 12]}
    audioFallDownShell: caseFall
    audioFallDownBullet: cartridgeFall
    colliders: [{box: [12, 30, 12], at: [0, 15]}]
)");
    part<WorkingPin>("round").unsetTouchingLayer(false);
    EXPECT_EQ(countRounds(*text->scene), 1);
    // Still live, but off the weapon: it no longer counts.
    play("round to detached");
    EXPECT_EQ(countRounds(*text->scene), 0);
    play("round to attached");
    // Attached again but spent, it has to move from the rounds to the cases. The scene text names
    // no pool, so mostCases() counts the shells themselves, here one.
    part<BulletShell>("round").Init(true);
    EXPECT_EQ(countRounds(*text->scene), 0);
    EXPECT_EQ(countCases(*text->scene), 1);
    EXPECT_EQ(mostCases(*text->scene), 1);
}
