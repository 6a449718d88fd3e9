#include "core/game/game_controller.h"

#include <algorithm>

#include "catalogue/game_start.h"
#include "catalogue/prefs_controller.h"
#include "core/firing/fire_shaker.h"
#include "core/game/gui_controller.h"
#include "core/game/room_in_picture.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/camera_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/detail_detachable.h"
#include "core/parts/loose_parts.h"
#include "core/parts/root_detail.h"
#include "engine/platform/input.h"
#include "engine/scene/scene.h"
#include "engine/scene/scenes.h"
#include "engine/ui/widgets.h"
#include "start/ads_controller.h"
#include "start/init.h"

namespace {

// So many frames after a hand has let go.
constexpr int kLooksRound = 20;
constexpr int kAllLiesStill = 90;  // also what was pushed over the table

GameController::GameMode modeFor(GameStartMode start) {
    switch (start) {
        case GameStartMode::attaching:
            return GameController::attaching;
        case GameStartMode::detaching:
            return GameController::detaching;
        case GameStartMode::detaching_attaching:
            return GameController::detaching_attaching1;
        case GameStartMode::firing:
            return GameController::firing;
        case GameStartMode::tutorial_attach:
            return GameController::tutorial_attach;
        case GameStartMode::tutorial_detach:
            return GameController::tutorial_detach;
    }
    return GameController::firing;
}

}  // namespace

void GameController::describeOnce() {
    if (isDescribed) return;
    isDescribed = true;
    collectDetails();
    isUnfired = is(BulletFiredObj, BulletFired::unfired);
    isChamberEmpty = is(BulletEmmiterObj, BulletEmmiter::emmited);
    describe();
    // What a form of a weapon doesn't have.
    for (auto* conditions : {&assembled, &stripped})
        std::erase_if(*conditions, [](const Condition& condition) { return condition.isVoid(); });
    detach_towin_step = detachingSteps.count();
    attach_towin_step = attachingSteps.count();
}

void GameController::collectDetails() {
    for (const auto& sibling : object->scene().objects()) {
        auto* part = sibling->get<DetailController>();
        if (!part || !part->isMovedByGame()) continue;
        details.push_back(part);
        if (typeid(*part) == typeid(RootDetail)) rootDetail = static_cast<RootDetail*>(part);
    }
    for (const DetailController* part : std::vector(details))
        putInOrder(part);
}

void GameController::putInOrder(const DetailController* part) {
    const auto placeOf = [this](const DetailController* one) { return std::ranges::find(details, one); };
    const auto next = placeOf(part->movesBefore());
    if (const auto here = placeOf(part); next < here) std::rotate(next, here, here + 1);

    if (placeOf(part->movesAfter()) == details.end()) return;
    putInOrder(part->movesAfter());
    const auto last = placeOf(part->movesAfter());
    const auto here = placeOf(part);
    if (last > here) {
        std::rotate(here, here + 1, last + 1);
    } else if (part->movesItOn()) {
        std::rotate(last + 1, here, here + 1);
    }
}

void GameController::check(const Complaint& report) {
    describeOnce();
    detachingSteps.findMistakes(report);
    attachingSteps.findMistakes(report);
}

void GameController::comesApart(std::initializer_list<const DetailController*> parts) {
    for (const DetailController* part : parts) {
        assembled.push_back(in(part));
        stripped.push_back(off(part));
    }
}

void GameController::bar(DetailController* part, Condition when) {
    if (!part) return;
    auto rule = std::ranges::find(barred, part, &Barred::part);
    if (rule == barred.end()) rule = barred.insert(rule, {part, {}});
    rule->when.push_back(std::move(when));
}

void GameController::sceneStart() {
    describeOnce();
    Scene& scene = object->scene();
    mtCtrl = scene.findOne<MultiTouchController>();
    tutor_animation = scene.findOne<TutorialAnimationController>();
    guiCtrl = scene.findOne<GUIController>();
    cameraCtrl = scene.findOne<CameraController>();
    if (!Init::isInited) Init::Initiate();
    mtCtrl->onStart();
    if (tutor_animation) tutor_animation->onStart();
    // By index: a part may add another one, which then starts as well.
    for (size_t i = 0; i < details.size(); ++i)
        details[i]->onStart();
    layout.remember(scene);
    const GameMode mode = modeFor(MainMenuState::gameStartMode);
    for (DetailController* part : details) {
        if (mode == tutorial_attach && isForFingers(*part) && part->way().comesOff())
            bar(part,
                {[this, part] { return isToStay(*part); }, "the tutorial leaves it there in this step"});
    }
    StartGame(mode);
}

void GameController::StartGame(GameMode mode) {
    gameMode = mode == detaching_attaching2 ? detaching_attaching1 : mode;
    guiCtrl->onStartGame();
    timer = 0;
    penalty = 0;
    progress_step = 0;
    isToBeJudged = false;
    detachStepSequence.assign(static_cast<size_t>(detach_towin_step) + 1, 0);
    attachStepSequence.assign(static_cast<size_t>(attach_towin_step) + 1, 0);
    detachStepSequence[0] = attachStepSequence[0] = -1;
    guiCtrl->ShowInGameMenu();
    setTutors();
    gameState = waiting_start;
    if (rootDetail) rootDetail->lieAsAtFirst();
    layout.restore();
    if (auto* shaker = object->scene().findOne<FireShaker>()) shaker->sceneStart();  // the last shot is over
    for (DetailController* part : details) {
        if (startsStripped()) {
            part->onAllDetach();
        } else {
            part->onAllAttach();
        }
    }
    for (DetailController* part : details)
        part->onGameStart();
    cameraCtrl->begin(roomInPicture(*this));
    sinceHeld = 0;
}

void GameController::uncoverParts() {
    sinceHeld = mtCtrl->holdAnything() ? 0 : sinceHeld + 1;
    if (sinceHeld != kLooksRound && sinceHeld != kAllLiesStill) return;
    for (DetailController* part : details) {
        if (liesLoose(*part) && (liesUnderWeapon(*part) || liesHidden(*part))) part->giveWay();
    }
}

bool GameController::isTimed() const {
    return gameMode <= detaching_attaching2;
}

void GameController::frameUpdate() {
    if (input().escape.down) {
        if (gameState == waiting_start || gameState == playing) {
            Pause();
        } else if (gameState == paused) {
            Resume();
        }
    }
    if (gameState == playing && isTimed()) timer += kFrameTime;
    mtCtrl->onUpdate();
    for (int pass = 0; pass < UpdateMultiplier; ++pass) {
        // By index: a part may add another one, which then moves in the same pass.
        for (size_t i = 0; i < details.size(); ++i)
            details[i]->onUpdate();
    }
    uncoverParts();
}

void GameController::physicsUpdate() {
    if (gameState == playing && isTimed()) guiCtrl->UpdateTimer(getRoundTimer());
    const FieldStripState before = field_strip_state;
    calcFieldStripState();
    isToBeJudged |= field_strip_state != before;
    judgeWin();
    unsetTouchingLayers();
}

void GameController::unsetTouchingLayers() {
    for (const Barred& rule : barred)
        rule.part->unsetTouchingLayer(
            std::ranges::any_of(rule.when, [](const Condition& when) { return when(); }));
}

std::string GameController::refusalOf(const DetailController& part) const {
    std::string all;
    for (const Barred& rule : barred) {
        if (rule.part != &part) continue;
        for (const Condition& when : rule.when)
            if (when()) all += "; " + (!when).told();
    }
    return all;
}

bool GameController::isForFingers(const DetailController& part) const {
    // A part with rules of its own is touchable when these say so.
    return part.object->layer() == Layer::touchable ||
           std::ranges::find(barred, &part, &Barred::part) != barred.end();
}

int GameController::hindrancesFor(const DetailController& part) const {
    int count = 0;
    for (const Barred& rule : barred) {
        if (rule.part != &part) continue;
        for (const Condition& when : rule.when)
            count += (!when).missing(&part);
    }
    return count;
}

std::vector<Condition> GameController::keptInNextStep() const {
    const Steps& steps = stepsOf(isDetachingGame());
    if (progress_step >= steps.count()) return {};
    // The steps so far have left it so.
    const auto isForHands = [this](const DetailController& part) {
        return tutor_animation && tutor_animation->isForHands(part);
    };
    std::vector<Condition> kept = steps.keptIn(progress_step + 1, isForHands);
    std::erase_if(kept, [&](const Condition& condition) {
        // What its clip moves may have to go to and fro before.
        return condition.looksAt() && tutor_animation && tutor_animation->isInClip(*condition.looksAt());
    });
    return kept;
}

std::vector<Condition> GameController::wantedInNextStep() const {
    const bool isDetaching = isDetachingGame();
    const Steps& steps = stepsOf(isDetaching);
    if (progress_step >= steps.count()) return isDetaching ? stripped : assembled;
    return steps.wantedIn(progress_step + 1);
}

bool GameController::isToStay(const DetailController& part) const {
    if (part.handsOnTo()) return false;         // the finger may be meant for that
    if (part.way().isForetold()) return false;  // once it is asked for it may go
    if (part.standing() != part.home() || !tutor_animation || tutor_animation->uses(part)) return false;
    for (const Object* carrier = part.object->parent(); carrier; carrier = carrier->parent()) {
        const auto* host = carrier->get<DetailController>();
        if (!host || host->way().isEmpty()) continue;
        // Nor does it come off in place of what carries it, when the step takes hold of that.
        const bool isStepsOwn =
            part.way().comesOff() && host->way().comesOff() && tutor_animation->uses(*host);
        if (!host->way().current().isLoose && !isStepsOwn) continue;
        return !isPutOnTooEarly(part);
    }
    return false;
}

bool GameController::isPutOnTooEarly(const DetailController& part) const {
    const Steps& steps = stepsOf(isDetachingGame());
    const Condition* left = steps.leftAfter(progress_step, part);
    return left && !(*left)() && !steps.leftBy(progress_step + 1, part) && !tutor_animation->isInClip(part);
}

bool GameController::CheckAllAttached() {
    return !assembled.empty() &&
           std::all_of(assembled.begin(), assembled.end(), [](const Condition& holds) { return holds(); });
}

bool GameController::CheckAllDetached() {
    return !stripped.empty() &&
           std::all_of(stripped.begin(), stripped.end(), [](const Condition& holds) { return holds(); });
}

void GameController::calcFieldStripState() {
    field_strip_state = CheckAllAttached() ? all_attached : CheckAllDetached() ? all_detached : medium;
    guiCtrl->UpdateAssemblyIndicator();
}

float GameController::getRoundTimer() const {
    return roundEven(timer, 3);
}

void GameController::Pause() {
    gameState = paused;
    guiCtrl->ShowPauseMenu();
}

void GameController::Resume() {
    gameState = playing;
    guiCtrl->ShowInGameMenu();
}

void GameController::Replay() {
    cameraCtrl->ResetPosition();
    StartGame(gameMode);
    guiCtrl->ShowInGameMenu();
}

void GameController::MainMenu() {
    if (isFiringGame()) AdsController::ShowInterstitial();
    openScene("mainMenu");
}

Fingers* GameController::fingers() const {
    return mtCtrl;
}

std::vector<Box> GameController::coveredPicture() const {
    const bool isMenu = gameState != waiting_start && gameState != playing;  // that covers all, for a while
    return isMenu ? std::vector<Box>() : Widgets::coveringOf(object->scene());
}

void GameController::turnPictureOver(float middle) {
    cameraCtrl->turnOver(middle, roomOf(*rootDetail->object));
}

void GameController::FlipRootDetail() {
    rootDetail->Flip();
    sinceHeld = 0;  // what lay beside it may lie elsewhere
}

void GameController::ToggleTransparent() {
    transparentLevel = (transparentLevel + 1) % 3;
    guiCtrl->showTransparentLevel(transparentLevel);
}

void GameController::ToggleTimeScale() {
    constexpr float kPitches[] = {1, 0.75f, 0.5f};
    const float before = kPitches[timeScaleLevel];
    timeScaleLevel = (timeScaleLevel + 1) % 3;
    guiCtrl->showTimeScaleLevel(timeScaleLevel);
    const float factors[] = {1, TimeScale1, TimeScale2};
    TimeScale = factors[timeScaleLevel];
    for (const auto& thing : object->scene().objects()) {
        auto* source = thing->get<AudioSource>();
        const bool isOfWeapon = thing->get<DetailController>() || thing->get<BulletShell>();
        if (source && isOfWeapon) source->pitch *= kPitches[timeScaleLevel] / before;
    }
}
