// A tutorial leads on in whatever order its parts are moved: who does something else first is shown the way
// back to the step.
#include <algorithm>

#include "core/game/tutorial_animation_controller.h"
#include "core/parts/legs.h"
#include "testing/aside.h"
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"

namespace {

// What a clip asks of one part.
struct Errand {
    const DetailController* part;
    std::vector<ClipMove> moves;
};

// Add the errands of a clip, one for each of its parts but that one.
void addErrands(const TutorClip& clip, const DetailController* without, std::vector<Errand>& all) {
    std::vector<Errand> errands;
    for (const ClipMove& move : clip.moves) {
        if (move.part == without) continue;
        auto known = std::ranges::find(errands, move.part, &Errand::part);
        if (known == errands.end()) known = errands.insert(known, {move.part, {}});
        known->moves.push_back(move);
    }
    all.insert(all.end(), errands.begin(), errands.end());
}

}  // namespace

// In each step, what another part of it or of the next one has to do is done first.
TEST_P(WeaponTest, GhostsLeadOutOfEveryOrder) {
    for (const bool isDetaching : {true, false}) {
        start(isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach);
        const auto clips = game->tutor_animation->clipsFor(isDetaching);
        for (size_t step = 0; step < clips.size(); ++step) {
            std::vector<Errand> errands;
            const DetailController* first = clips[step].moves.front().part;
            addErrands(clips[step], first, errands);
            if (step + 1 < clips.size()) addErrands(clips[step + 1], first, errands);
            for (const Errand& errand : errands) {
                // What is refused leaves all as it was.
                const ClipMove& begin = errand.moves.front();
                if (begin.part->way().hindrancesTo(begin.leg, begin.fraction) > 0) continue;
                const std::string trouble = tryAside([&] {
                    for (const ClipMove& move : errand.moves)
                        finger->bring(move);
                    finger->letGoOfAll();
                    finger->wait();
                    // That may itself be a wrong step, which nobody leads back from.
                    const bool isOver = game->gameState == GameController::game_over;
                    return isOver ? std::string() : followGhosts(*game, *finger, static_cast<int>(step));
                });
                EXPECT_EQ(trouble, "") << clips[step].name << ", after " << errand.part->object->name;
            }
            ASSERT_EQ(finger->play(clips[step]), "");
        }
    }
}
