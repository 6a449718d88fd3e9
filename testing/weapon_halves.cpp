// Free firing: wherever somebody has left a weapon half together, the ghosts lead to a shot.
#include <algorithm>
#include <functional>

#include "core/game/tutorial_animation_controller.h"
#include "core/parts/legs.h"
#include "testing/aside.h"
#include "testing/weapon_test.h"

// It has been taken apart and put together again up to some step, or without one part. Each weapon is tried
// from a few of all these states; with ARMOURER_ROUNDS=1000 from all of them.
TEST_P(WeaponTest, GhostsLeadToAShotFromHalfTogether) {
    start(GameStartMode::firing);
    const std::vector<TutorClip> apart = game->tutor_animation->detachingClips();
    const std::vector<TutorClip> together = game->tutor_animation->attachingClips();
    std::vector<const DetailController*> parts;  // that come off
    for (const TutorClip& clip : together) {
        for (const ClipMove& move : clip.moves) {
            const bool isNew = std::ranges::count(parts, move.part) == 0;
            if (isNew && move.part->way().comesOff()) parts.push_back(move.part);
        }
    }
    const size_t all = apart.size() + parts.size() + together.size() - 1;
    const size_t every = std::max<size_t>(all / static_cast<size_t>(wantedRounds(3)), 1);
    size_t state = std::hash<std::string>()(hints().weapon);  // of weapons that are alike others are tried
    const auto tryFrom = [&](const std::string& where, const std::function<void()>& prepare) {
        if (++state % every != 0) return;
        const std::string trouble = tryAside([&]() -> std::string {
            prepare();
            finger->letGoOfAll();
            finger->wait(30);
            const std::string begin = whereParts();
            const std::string wrong = fireAsShown();
            return wrong.empty() ? wrong : begin + "\n" + wrong + whereParts();
        });
        EXPECT_EQ(trouble, "") << where;
    };
    const auto nothing = [] {};
    for (const TutorClip& clip : apart) {
        finger->play(clip);  // as far as it goes while it is loaded
        tryFrom("after " + clip.name, nothing);
    }
    for (const DetailController* missing : parts) {
        tryFrom("without " + missing->object->name, [&] {
            for (const TutorClip& clip : together) {
                for (const ClipMove& move : clip.moves) {
                    if (move.part != missing) finger->bring(move);
                }
                finger->letGoOfAll();
            }
        });
    }
    for (size_t i = 0; i + 1 < together.size(); ++i) {
        finger->play(together[i]);
        tryFrom("after " + together[i].name, nothing);
    }
}
