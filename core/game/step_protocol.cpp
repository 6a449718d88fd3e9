// How a game judges the steps that parts report, counts penalties, and ends.
#include <algorithm>
#include <utility>

#include "catalogue/prefs_controller.h"
#include "core/game/game_controller.h"
#include "core/game/gui_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "engine/scene/audio_source.h"

namespace {

constexpr float kPenalty = 0.5f;

}  // namespace

bool GameController::isNext(const std::string& step) const {
    if (!isDetachingGame() && !isAttachingGame()) return false;
    return stepsOf(isDetachingGame()).numberOf(step) == progress_step + 1;
}

bool GameController::isTooEarlyFor(const DetailController& part) const {
    const Steps& steps = stepsOf(isDetachingGame());
    const int next = progress_step + 1;
    if (!steps.isDoneBy(next, part) || (*steps.leftBy(next, part))()) return false;
    std::vector<Condition> missing = wantedInNextStep();
    std::erase_if(missing, [&](const Condition& wanted) { return wanted.looksAt() == &part || wanted(); });
    return !missing.empty() && std::ranges::none_of(missing, [&](const Condition& wanted) {
        return wanted.looksAt() && steps.isDoneBy(next, *wanted.looksAt());
    });
}

void GameController::hasReached(const DetailController& part, int stateBefore) {
    if (gameState == waiting_start) return;  // no hand has done that
    // A step may end the first half of a game; what is done by the same move is no part of the second one.
    const bool isDetaching = isDetachingGame();
    const std::vector<int> completed = stepsOf(isDetaching).completedBy(part, stateBefore);
    // No step could be right after that shot, or without the last cartridge, whoever goes on.
    const bool wasLast = &part == BulletEmmiterObj && BulletEmmiterObj->state == BulletEmmiter::emmited &&
                         (BulletEmmiterObj->source()
                              ? BulletEmmiterObj->isSourceEmpty()
                              : std::ranges::all_of(BulletEmmiterObj->magazine, &CartridgeSource::isEmpty));
    const auto isWrong = [&](const Condition& condition) {
        return condition.looksAt() == &part && !condition();
    };
    const auto spoils = [&](int step) {
        return std::ranges::any_of(stepsOf(isDetaching).wantedIn(step), isWrong);
    };
    bool isSpoilt = wasLast && std::ranges::any_of(wantedInNextStep(), isWrong);
    for (int step = progress_step + 1; &part == BulletFiredObj && step <= stepsOf(isDetaching).count();
         ++step)
        isSpoilt |= spoils(step);
    isSpoilt &= isTutorial() && gameState == playing;
    if (isSpoilt) return GameOver();
    // It was left half-way in, and goes home as another part makes way: that is nobody's mistake. Where it
    // isn't its turn it will have to come out again.
    const bool isHome = part.way().comesOff() && part.standing() == part.home();
    if (gameMode == tutorial_attach && isHome && part.way().hasComeByItself() && !completed.empty())
        return countIfDone();
    for (const int step : completed) {
        if (isDetaching) {
            moveDetachingProgress(step);
        } else {
            moveAttachingProgress(step);
        }
    }
}

void GameController::moveDetachingProgress(int step) {
    if (!isDetachingGame()) return;
    recordStep(detachStepSequence, step, [&] { return checkDetachingProgress(step); });
}

void GameController::moveAttachingProgress(int step) {
    if (!isAttachingGame()) return;
    recordStep(attachStepSequence, step, [&] { return checkAttachingProgress(step); });
}

void GameController::recordStep(std::vector<int>& sequence, int step, const std::function<bool()>& isRight) {
    // Parts go on moving after the end; what they do then is no part of the game.
    if (gameState == win || gameState == game_over) return;
    isToBeJudged = true;
    const size_t index = static_cast<size_t>(step);
    if (sequence[index] != 0) return;
    if (sequence[index - 1] == 0 || !isRight()) {
        if (isTutorial() || PrefsController::penaltyIsGameOver) {
            GameOver();
            return;
        }
        GamePenalty();
    }
    ++progress_step;
    setTutors();
    sequence[index] = progress_step;
}

void GameController::countIfDone() {
    const int step = progress_step + 1;
    if (gameState != playing || step > stepsOf(isDetachingGame()).count()) return;
    if (isDetachingGame() && checkDetachingProgress(step)) moveDetachingProgress(step);
    if (isAttachingGame() && checkAttachingProgress(step)) moveAttachingProgress(step);
}

void GameController::judgeWin() {
    // The hand may only be passing through, and what it takes off is seen where it was.
    if (isTutorial() && mtCtrl->holdAnything()) return;
    // Nor is it the end while the last parts are not home.
    if (isTutorial() && tutor_animation && tutor_animation->isLeadingHome()) return;
    if (gameState != playing) return;  // what has come off since is judged when the game goes on
    const bool isDetaching = isDetachingGame();
    const bool isNew = std::exchange(isToBeJudged, false);
    const bool isLastDone = progress_step >= stepsOf(isDetaching).count();
    if (!(isDetaching || isAttachingGame()) || !(isNew || isLastDone)) return;
    if (field_strip_state == (isDetaching ? all_detached : all_attached)) WinGame();
}

void GameController::GamePenalty() {
    penalty += kPenalty;
    object->get<AudioSource>()->playOneShot(soundError);
}

void GameController::GameOver() {
    gameState = game_over;
    if (gameMode == detaching_attaching2) gameMode = detaching_attaching1;
    object->get<AudioSource>()->playOneShot(soundError);
    guiCtrl->ShowEndGameMenu();
}

void GameController::WinGame() {
    if (gameMode == detaching_attaching1) {
        gameMode = detaching_attaching2;
        progress_step = 0;
    } else {
        gameState = win;
        if (tutor_animation) tutor_animation->hideHint();
        guiCtrl->ShowEndGameMenu();
    }
    object->get<AudioSource>()->playOneShot(soundWin);
}

void GameController::setTutors() {
    if (!tutor_animation) return;
    if (gameMode == tutorial_detach) tutor_animation->setDetachingStepAnimation(progress_step);
    if (gameMode == tutorial_attach) tutor_animation->setAttachingStepAnimation(progress_step);
}
