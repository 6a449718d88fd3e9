#include "core/game/firing_guide.h"

#include <algorithm>

#include "core/firing/grenade.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/feeding/refill_sign.h"
#include "core/mechanisms/feeding/stripper_clip.h"
#include "core/mechanisms/fire_control/safety_lever.h"
#include "engine/scene/scene.h"

COMPONENT(FiringGuide);

namespace {

constexpr float kShotTakes = 0.5f;  // seconds after the finger has left the trigger
constexpr float kHesitates = 1.5f;
constexpr float kLongEnough = 12;
constexpr float kFeltWay = 0.3f;  // of its way

// It keeps the weapon from firing.
bool isOnSafe(const DetailController& part) {
    if (const auto* selector = dynamic_cast<const FireMode*>(&part))
        return selector->fireMode() == FireMode::safe;
    return dynamic_cast<const SafetyLever*>(&part) && part.standing() == SafetyLever::on;
}

bool isLever(const DetailController& part) {
    return dynamic_cast<const FireMode*>(&part) || dynamic_cast<const SafetyLever*>(&part);
}

// A clip that has given all that goes in keeps the bolt open.
bool isClipInTheWay(const DetailController& part) {
    const auto* clip = dynamic_cast<const StripperClip*>(&part);
    return clip && clip->isIn() && (clip->isEmpty() || clip->cartridge->room() <= 0);
}

// The leg on which it lies off the weapon, where it can go now.
std::optional<int> legOff(const DetailController& part) {
    const Legs& legs = part.way();
    const auto off = std::ranges::find_if(legs.transitions(),
                                          [&](const Transition& way) { return legs.at(way.to)->isLoose; });
    if (off == legs.transitions().end()) return std::nullopt;
    const auto route = legs.route(legs.current().number, off->to);
    const bool isFree = legs.current().isLoose || (!route.empty() && legs.isAllowed(*route.front()));
    return isFree ? std::optional(off->to) : std::nullopt;
}

// Whether that carton fills it.
bool isFilledOn(const DetailController& part, const Object* carton) {
    return std::ranges::any_of(part.fields(), [&](const Field& field) {
        Object* const* thing =
            std::get_if<Object**>(&field.place) ? *std::get_if<Object**>(&field.place) : nullptr;
        return thing && *thing == carton;
    });
}

}  // namespace

void FiringGuide::sceneStart() {
    game = object->scene().findOne<GameController>();
    sign = object->scene().findOne<RefillSign>();
    grenade = object->scene().findOne<Grenade>();
}

void FiringGuide::frameUpdate() {
    if (!game->isFiringGame() || !game->tutor_animation) return;
    const bool isGoingOn =
        game->gameState == GameController::waiting_start || game->gameState == GameController::playing;
    if (!isGoingOn) return;
    const int shots = countShots();
    const bool isEmpty = sign && sign->isAllEmpty();
    if (isShowing) {
        shownFor += kFrameTime;
        // It takes the clip up in its next frame.
        const bool isDone = shownFor > 2 * kFrameTime && game->tutor_animation->isHintDone();
        if (isDone) showNext();
        if (shots != shotsBefore || isEmpty != wasEmpty || shownFor > kLongEnough) hide();
    }
    shotsBefore = shots;
    wasEmpty = isEmpty;
    watchHand();
}

void FiringGuide::takeHold(DetailController& part) {
    press = {&part, part.standing(), part.travelled(), 0, shotsBefore, 0};
    const bool isSafe =
        std::ranges::any_of(game->details, [](const DetailController* each) { return isOnSafe(*each); });
    if (&part == trigger && isSafe) part.soundCtrl->PlaySound(soundBlocked);
}

void FiringGuide::watchHand() {
    DetailController* held = game->mtCtrl->touchedDetail_1;
    if (held) {
        if (press.part != held || press.sinceLetGo > 0) takeHold(*held);
        press.moved = std::max(press.moved, std::abs(held->travelled() - press.travelled));
        if (held->standing() != press.state) press.moved = 1;
        shownFor = std::min(shownFor, 3 * kFrameTime);
        emptyFor = 0;
        return;
    }
    emptyFor = wasEmpty ? emptyFor + kFrameTime : 0;
    if (press.part) {
        press.sinceLetGo += kFrameTime * game->TimeScale;
        if (press.sinceLetGo < kShotTakes) return;
        if (isInVain() && !wasEmpty) show(wayFor(*press.part));
        press.part = nullptr;
    }
    const bool hesitates = emptyFor > kHesitates && emptyFor <= kHesitates + kFrameTime;
    if (hesitates) show(wayToRefill());
}

bool FiringGuide::isInVain() const {
    if (shotsBefore != press.shots) return false;
    if (press.part->passesPushOn()) return isClipInTheWay(*press.part);
    const bool isLoose = !press.part->way().isEmpty() && press.part->way().current().isLoose;
    return press.part == trigger || (!isLoose && press.moved < kFeltWay);
}

TutorClip FiringGuide::wayFor(const DetailController& part) const {
    const TutorClip fire = wayToFire();
    const bool isForFiring = &part == trigger || std::ranges::count(fire.moves, &part, &ClipMove::part) > 0;
    const std::optional<int> off = isForFiring ? std::nullopt : legOff(part);
    return off ? TutorClip{"off", {{.part = press.part, .leg = *off}}, {}} : fire;
}

TutorClip FiringGuide::wayToFire() const {
    TutorClip clip = game->tutor_animation->clipToFire();
    // A lever that is off already need not stand just there.
    std::erase_if(clip.moves,
                  [](const ClipMove& move) { return isLever(*move.part) && !isOnSafe(*move.part); });
    for (DetailController* part : game->details) {
        if (!isOnSafe(*part) || std::ranges::count(clip.moves, part, &ClipMove::part) > 0) continue;
        const auto& ways = part->way().transitions();
        const auto next = std::ranges::find(ways, part->way().current().number, &Transition::from);
        if (next != ways.end()) clip.moves.insert(clip.moves.begin(), {.part = part, .leg = next->to});
    }
    // The magazine has to be in.
    for (DetailController* part : game->details) {
        const auto* source = dynamic_cast<const CartridgeSource*>(part);
        if (source && !source->isInPlace() && part->object->isActive() && !part->way().isEmpty() &&
            part->way().current().isLoose)
            clip.moves.insert(clip.moves.begin(), {.part = part, .leg = part->way().first()});
    }
    for (DetailController* part : game->details) {
        if (isClipInTheWay(*part))
            clip.moves.insert(clip.moves.begin(), {.part = part, .leg = DetailDetachable::loose});
    }
    // With one in the chamber only the lever is in its way.
    const bool isLoaded = game->BulletEmmiterObj && game->BulletEmmiterObj->state == BulletEmmiter::zatvor &&
                          !game->BulletEmmiterObj->isFired;
    const auto keepsIt = [](const ClipMove& move) { return isLever(*move.part); };
    if (isLoaded && std::ranges::any_of(clip.moves, keepsIt)) std::erase_if(clip.moves, std::not_fn(keepsIt));
    return clip;
}

TutorClip FiringGuide::wayToRefill() const {
    for (DetailController* part : game->details) {
        if (!part->object->isActive() || !isFilledOn(*part, sign->carton)) continue;
        if (const auto off = legOff(*part))
            return {"refill", {{.part = part, .leg = *off, .onto = sign->carton}}, {}};
    }
    return {};
}

void FiringGuide::show(const TutorClip& clip) {
    toShow = clip.actions();
    showNext();
}

void FiringGuide::showNext() {
    if (toShow.empty()) return hide();
    game->tutor_animation->showHint(toShow.front());
    toShow.erase(toShow.begin());
    isShowing = true;
    shownFor = 0;
}

void FiringGuide::hide() {
    if (isShowing) game->tutor_animation->hideHint();
    isShowing = false;
}

int FiringGuide::countShots() const {
    return (game->BulletFiredObj ? game->BulletFiredObj->FireCount : 0) + (grenade ? grenade->FireCount : 0);
}
