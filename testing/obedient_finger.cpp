#include "testing/obedient_finger.h"

#include "core/game/tutorial_animation_controller.h"
#include "core/parts/legs.h"

std::string followGhosts(GameController& game, Finger& finger, int step) {
    constexpr int kMostThings = 15;
    constexpr int kReading = 45;
    constexpr int kMostRefusals = 3;  // it has had time enough to show another way
    const auto isCounted = [&] { return game.progress_step > step || game.gameState == GameController::win; };
    int refusals = 0;
    std::string story;
    for (int i = 0; i < kMostThings && refusals < kMostRefusals; ++i) {
        finger.wait(kReading);
        if (isCounted()) return {};
        if (game.gameState == GameController::game_over)
            return story + "; that ends the game" + game.refusalOf(step + 1);
        std::vector<ClipMove> shown;
        for (const ClipMove* move : game.tutor_animation->shown())
            shown.push_back(*move);
        for (const ClipMove& move : shown) {
            const std::string trouble = finger.bring(move);
            if (isCounted()) break;
            story += "\n    " + move.part->object->name + " to " + move.part->way().at(move.leg)->name;
            if (trouble.empty()) continue;
            story += ": " + trouble;
            ++refusals;
        }
        finger.letGoOfAll();
    }
    return story + "\n    and so on";
}
