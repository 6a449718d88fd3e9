// A tutorial leads on in whatever order its parts are moved: who does something else first is shown the way
// back to the step.
#include <algorithm>

#include "core/game/gui_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/legs.h"
#include "engine/ui/text.h"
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

// After a step something is undone that an earlier one has done. Whoever then follows nothing but the ghosts
// gets to the end. ARMOURER_ROUNDS=1000 tries all that can be undone.
TEST_P(WeaponTest, GhostsLeadOnWhateverHasBeenUndone) {
    struct Undoing {
        size_t step;
        ClipMove back;                 // without a part ..
        int loaded = 0;                // .. it is loaded so many times,
        const Undone* hint = nullptr;  // or that is done
    };
    PrefsController::currentWeapon = weaponCalled(hints().weapon);  // whose texts are told
    for (const bool isDetaching : {true, false}) {
        start(isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach);
        const auto clips = game->tutor_animation->clipsFor(isDetaching);
        std::vector<Undoing> all;
        std::vector<ClipMove> atFirst;
        for (size_t step = 0; step + 1 < clips.size(); ++step) {
            for (const ClipMove& move : clips[step].moves) {
                const bool isNew = std::ranges::count(atFirst, move.part, &ClipMove::part) == 0;
                if (isNew) atFirst.push_back({.part = move.part, .leg = move.part->way().current().number});
            }
            for (const int loaded : {1, 2}) {
                if (isDetaching) all.push_back({step, {}, loaded});
            }
            for (const ClipMove& back : atFirst)
                all.push_back({step, back});
        }
        const size_t wanted = std::min(all.size(), static_cast<size_t>(wantedRounds(2)));
        std::vector<Undoing> some;
        for (size_t i = 0; i < wanted; ++i)
            some.push_back(all[i * all.size() / wanted]);
        for (const Undone& hint : hints().undone) {
            if (isDetaching != hint.isAttaching)
                some.push_back({static_cast<size_t>(hint.steps - 1), {}, 0, &hint});
        }
        for (size_t step = 0; step + 1 < clips.size(); ++step) {
            ASSERT_EQ(finger->play(clips[step]), "");
            for (const auto& [after, back, loaded, hint] : some) {
                if (after != step || (back.part && back.part->way().current().number == back.leg)) continue;
                const std::string trouble = tryAside([&]() -> std::string {
                    finger->looksFromNearer = true;
                    if (back.part) {
                        finger->bring(back);
                    } else if (hint) {
                        const std::string refusal = finger->play(hint->moves);
                        if (refusal.empty() == hint->isRefused)
                            return hint->isRefused ? "it isn't refused" : refusal;
                    } else {
                        for (const ClipMove& move : clips.front().moves)
                            finger->bring(*std::ranges::find(atFirst, move.part, &ClipMove::part));
                        for (int i = 0; i < loaded; ++i)
                            finger->play(hints().load);
                        finger->play(clips.front());
                    }
                    finger->letGoOfAll();
                    finger->wait(60);
                    if (game->gameState == GameController::game_over) return "";
                    const std::string& told = game->guiCtrl->txtTutorHelp->text;
                    if (hint && told.find(hint->told) == std::string::npos) return "it says: " + told;
                    const std::string now = whereParts();
                    const std::string wrong = followGhostsToTheEnd(*game, *finger);
                    return wrong.empty() ? "" : now + wrong;
                });
                EXPECT_EQ(trouble, "") << "UNDONE "
                                       << (back.part ? back.part->object->name
                                           : hint    ? hint->moves
                                                     : "LOADED " + std::to_string(loaded))
                                       << " after " << clips[step].name;
            }
        }
    }
}
