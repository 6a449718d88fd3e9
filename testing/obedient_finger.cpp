/*
 * Plays the game by doing what the tutorial shows, round after round, until a given condition
 * holds. Each round waits, asks the condition, reads the ghosts' moves, has the finger carry them
 * out and lets go. What was done is gathered as a story, which is returned only when the goal
 * isn't reached; an empty string means success.
 */
#include "testing/obedient_finger.h"

#include "core/game/tutorial_animation_controller.h"
#include "core/parts/legs.h"

static std::string followUntil(const std::function<bool()>& isCounted, GameController& game, Finger& finger,
                               int mostThings) {
    constexpr int kReading = 45;
    constexpr int kGoesIn = 30;
    constexpr int kMostRefusals = 3;  // it has had time enough to show another way
    constexpr int kMostTimes = 6;
    int refusals = 0, times = 0;
    std::vector<ClipMove> before;
    std::string story;
    for (int i = 0; i < mostThings && refusals < kMostRefusals; ++i) {
        finger.wait(kReading);
        if (isCounted()) return {};
        if (game.gameState == GameController::game_over)
            return story + "; that ends the game" + game.refusalOf(game.progress_step + 1);
        std::vector<ClipMove> shown;
        for (const ClipMove* move : game.tutor_animation->shown())
            shown.push_back(*move);
        // Counts how often the same moves have been shown in a row. They are tried six times, and
        // the seventh showing ends the attempt.
        times = shown == before ? times + 1 : 1;
        if (times > kMostTimes) break;
        before = shown;
        const std::string why = ", for " + game.tutor_animation->whyShown();
        for (const ClipMove& move : shown) {
            // Pressed on, a part that is locked has its button pressed first.
            if (move.part->object->layer() == Layer::untouchable) {
                for (DetailController* hold : game.details)
                    if (move.part->isTakenBy(*hold) && finger.grab(*hold)) finger.wait(kGoesIn);
            }
            const std::string trouble = finger.bring(move);
            // Any move may reach the goal, and the rest of the list is then left undone. The
            // finger still lets go before the next round asks again.
            if (isCounted()) break;
            story += "\n    " + move.part->object->name + " to " + move.part->way().at(move.leg)->name + why;
            if (trouble.empty()) continue;
            story += ": " + trouble;
            // Refusals add up over all rounds; a move that succeeds in between doesn't set them
            // back.
            ++refusals;
            // Perhaps that goes only on the other side.
            if (game.rootDetail->isFlipped) game.FlipRootDetail();
        }
        finger.letGoOfAll();
    }
    return story + "\n    and so on";
}

// Being won counts as well, even if progress_step hasn't gone beyond the step by then.
std::string followGhosts(GameController& game, Finger& finger, int step) {
    constexpr int kMostThings = 15;
    const auto isCounted = [&] { return game.progress_step > step || game.gameState == GameController::win; };
    return followUntil(isCounted, game, finger, kMostThings);
}

std::string followGhostsToTheEnd(GameController& game, Finger& finger) {
    constexpr int kMostThings = 60;
    return followUntil([&] { return game.gameState == GameController::win; }, game, finger, kMostThings);
}
