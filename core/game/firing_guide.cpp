#include "core/game/firing_guide.h"

#include <algorithm>
#include <iterator>

#include "core/firing/grenade.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/refill_sign.h"
#include "core/mechanisms/feeding/stripper_clip.h"
#include "engine/scene/scene.h"

COMPONENT(FiringGuide);

namespace {

constexpr float kShotTakes = 0.5f;  // seconds after the finger has left the trigger
constexpr float kHesitates = 1.5f;
constexpr float kLongEnough = 12;
constexpr float kFeltWay = 0.3f;  // of its way

// Weapons have many kinds of safeties. All call that place so.
bool isSafe(const DetailController& part, const Leg& leg) {
    return leg.name == "safe" || leg.name == "safety" || (part.object->name == "safety" && leg.name == "on");
}

// It keeps the weapon from firing.
bool isOnSafe(const DetailController& part) {
    return !part.way().isEmpty() && isSafe(part, part.way().current());
}

bool isLever(const DetailController& part) {
    return dynamic_cast<const FireMode*>(&part) || part.object->name == "safety";
}

// The leg on which it is: a catch may be up or down in the same state.
int legOf(const DetailController& part) {
    return part.way().isEmpty() ? part.standing() : part.way().current().number;
}

// A clip that has given all that goes in keeps the bolt open.
bool isClipInTheWay(const DetailController& part) {
    const auto* clip = dynamic_cast<const StripperClip*>(&part);
    return clip && clip->isIn() && (clip->isEmpty() || clip->cartridge->room() <= 0);
}

// The leg on which it lies off the weapon, if it comes off.
std::optional<int> looseLeg(const Legs& legs) {
    const auto& ways = legs.transitions();
    const auto off =
        std::ranges::find_if(ways, [&](const Transition& way) { return legs.at(way.to)->isLoose; });
    return off == ways.end() ? std::nullopt : std::optional(off->to);
}

bool canGoNow(const ClipMove& move) {
    const Legs& legs = move.part->way();
    if (legs.current().number == move.leg) return true;
    const auto route = legs.route(legs.current().number, move.leg);
    return !route.empty() && legs.isAllowed(*route.front());
}

// Whether that carton fills it.
bool isFilledOn(const DetailController& part, const Object* carton) {
    return std::ranges::any_of(part.fields(), [&](const Field& field) {
        Object* const* thing =
            std::get_if<Object**>(&field.place) ? *std::get_if<Object**>(&field.place) : nullptr;
        return thing && *thing == carton;
    });
}

// A spring takes it away from there again.
bool isCatch(const ClipMove& move) {
    const Legs& legs = move.part->way();
    const std::vector<Legs::Place> onwards = legs.wayToRest({legs.at(move.leg), 1});
    return !onwards.empty() && onwards.back().leg->number != move.leg;
}

bool isDone(const ClipMove& move) {
    constexpr float kNearly = 0.1f;  // where an empty magazine or a catch may hold it
    const Legs& legs = move.part->way();
    return legs.current().number == move.leg && legs.progress() > move.fraction - kNearly;
}

// What is to be done yet of a clip that opens the weapon. A catch is pressed only for what comes after it.
TutorClip leftOf(TutorClip clip) {
    std::vector<ClipMove> left;
    for (auto move = clip.moves.rbegin(); move != clip.moves.rend(); ++move) {
        const bool isFreeing = move != clip.moves.rbegin() && isCatch(*move);
        const bool isNeeded = isFreeing ? !left.empty() && left.front() == *(move - 1) : !isDone(*move);
        if (isNeeded) left.insert(left.begin(), *move);
    }
    clip.moves = left;
    return clip;
}

// An open bolt only has to go forward; what holds a slide open lets it go as that is drawn on a little.
void leaveOutDone(std::vector<ClipMove>& moves) {
    for (auto move = moves.begin(); move != moves.end();) {
        const bool isDrawn = move->fraction > 0.5f && isDone(*move);
        const bool isLast = std::find_if(move + 1, moves.end(), [&](const ClipMove& later) {
                                return later.part == move->part;
                            }) == moves.end();
        move->isPressed |= isDrawn && isLast;
        move = isDrawn && !isLast ? moves.erase(move) : move + 1;
    }
}

// A weapon that is loaded and cocked need not be drawn again: what is left to do with it.
void leaveOutDrawing(std::vector<ClipMove>& moves) {
    std::vector<ClipMove> left;
    for (auto move = moves.begin(); move != moves.end(); ++move) {
        const bool isLast = std::find_if(move + 1, moves.end(), [&](const ClipMove& later) {
                                return later.part == move->part;
                            }) == moves.end();
        const bool isNeeded = isLast && move->fraction < 0.5f && !ClipProgress::isThereNow(*move);
        if (isNeeded || isLever(*move->part)) left.push_back(*move);
    }
    moves = left;
}

}  // namespace

void FiringGuide::sceneStart() {
    Scene& scene = object->scene();
    game = scene.findOne<GameController>();
    sign = scene.findOne<RefillSign>();
    grenade = scene.findOne<Grenade>();
    for (const auto& other : scene.objects()) {
        if (const auto* filled = other->get<HandFilled>()) handFilled.push_back(filled);
        if (const auto* source = other->get<CartridgeSource>()) sources.push_back(source);
    }
}

void FiringGuide::frameUpdate() {
    if (!game->isFiringGame() || !game->tutor_animation) return;
    const bool isGoingOn =
        game->gameState == GameController::waiting_start || game->gameState == GameController::playing;
    if (!isGoingOn) return;
    const int shots = countShots();
    const bool spent = isSpent();
    if (!shown.moves.empty()) {
        shownFor += kFrameTime;
        // It takes the clip up in its next frame.
        const bool isDone = shownFor > 2 * kFrameTime && game->tutor_animation->isHintDone();
        if (isDone || (wasSpent && !spent)) goOn();
        if (shots != shotsBefore || shownFor > kLongEnough) hide();
    }
    shotsBefore = shots;
    wasSpent = spent;
    watchHand();
}

void FiringGuide::takeHold(DetailController& part) {
    press = {&part, legOf(part), part.travelled(), 0, shotsBefore, 0};
    const bool isSafe =
        std::ranges::any_of(game->details, [](const DetailController* each) { return isOnSafe(*each); });
    if (&part == trigger && isSafe) part.soundCtrl->PlaySound(soundBlocked);
}

void FiringGuide::watchHand() {
    DetailController* held = game->mtCtrl->touchedDetail_1;
    if (held) {
        if (press.part != held || press.sinceLetGo > 0) takeHold(*held);
        press.moved = std::max(press.moved, std::abs(held->travelled() - press.travelled));
        if (legOf(*held) != press.leg) press.moved = 1;
        shownFor = std::min(shownFor, 3 * kFrameTime);
        spentFor = 0;
        return;
    }
    spentFor = wasSpent ? spentFor + kFrameTime : 0;
    const bool hesitates = spentFor > kHesitates && spentFor <= kHesitates + kFrameTime;
    if (press.part) {
        press.sinceLetGo += kFrameTime * game->TimeScale;
        if (press.sinceLetGo < kShotTakes) return;
        const bool isWrong = isInVain();
        DetailController& part = *press.part;
        press.part = nullptr;
        if (!shown.moves.empty() && (isFilling || isReady() != wasReady)) return goOn();
        if (isWrong && !wasSpent) return begin(wayFor(part));
        if (!isWrong && !hesitates) return;
    } else if (!hesitates || !shown.moves.empty()) {
        return;
    }
    isFilling = true;
    goOn();
}

bool FiringGuide::isInVain() const {
    const bool hasGoneOn = press.part != trigger && legOf(*press.part) != press.leg;
    if (shotsBefore != press.shots || hasGoneOn) return false;
    if (press.part->passesPushOn()) return isClipInTheWay(*press.part);
    const bool isLoose = !press.part->way().isEmpty() && press.part->way().current().isLoose;
    return press.part == trigger || (!isLoose && press.moved < kFeltWay);
}

bool FiringGuide::isChambered() const {
    const BulletEmmiter* cartridge = game->BulletEmmiterObj;
    return cartridge && cartridge->state == BulletEmmiter::zatvor && !cartridge->isFired;
}

bool FiringGuide::isReady() const {
    constexpr float kOnSear = 0.5f;
    const FeedingEmmiter* cartridge = game->BulletEmmiterObj;
    const bool isCocked = cartridge && cartridge->slide->waitsOpen() && cartridge->source() &&
                          !cartridge->isSourceEmpty() && cartridge->slide->getOpenPercent() > kOnSear;
    return isCocked || isChambered();
}

bool FiringGuide::isSpent() const {
    const BulletEmmiter* cartridge = game->BulletEmmiterObj;
    const bool isFed = cartridge && cartridge->state != BulletEmmiter::emmited && !cartridge->isFired;
    if (isFed || !std::ranges::all_of(handFilled, &HandFilled::isSpent)) return false;
    return sources.empty() ? !handFilled.empty() : std::ranges::all_of(sources, &CartridgeSource::isEmpty);
}

TutorClip FiringGuide::wayFor(DetailController& part) const {
    TutorClip fire = wayToFire();
    const std::vector<ClipMove> all = fire.moves;
    if (isReady()) leaveOutDrawing(fire.moves);
    // Its hammer may be down.
    if (fire.moves.empty() && isChambered() && &part == trigger) fire.moves = all;
    const bool isForFiring = &part == trigger || std::ranges::count(fire.moves, &part, &ClipMove::part) > 0;
    const std::optional<int> off = isForFiring ? std::nullopt : looseLeg(part.way());
    if (!off) return fire;
    const ClipMove takeOff{.part = &part, .leg = *off};
    return canGoNow(takeOff) ? TutorClip{"off", {takeOff}, {}} : fire;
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
    if (isReady()) return clip;
    // A loaded magazine is in: then what holds the slide open lets it go.
    for (DetailController* part : game->details) {
        auto* stop = dynamic_cast<SlideStop*>(part);
        if (!stop || !stop->letsSlideGo() || !stop->cartridge->source()) continue;
        std::erase_if(clip.moves, [](const ClipMove& move) { return !isLever(*move.part); });
        clip.moves.push_back({.part = part, .leg = stop->way().first()});
        return clip;
    }
    changeMagazine(clip.moves);
    for (DetailController* part : game->details) {
        if (isClipInTheWay(*part))
            clip.moves.insert(clip.moves.begin(), {.part = part, .leg = DetailDetachable::loose});
    }
    leaveOutDone(clip.moves);
    return clip;
}

void FiringGuide::changeMagazine(std::vector<ClipMove>& moves) const {
    const TutorClip closing = game->tutor_animation->clipToClose();
    std::optional<ClipMove> off, on;
    for (DetailController* part : game->details) {
        const auto* source = dynamic_cast<const CartridgeSource*>(part);
        if (!source || !part->object->isActive() || part->way().isEmpty()) continue;
        if (source->isInPlace() && !source->isEmpty()) return;
        const std::optional<int> loose = looseLeg(part->way());
        if (!loose || std::ranges::count(closing.moves, part, &ClipMove::part) > 0) continue;
        if (source->isInPlace()) off = ClipMove{.part = part, .leg = *loose};
        if (part->way().current().isLoose && !source->isEmpty())
            on = ClipMove{.part = part, .leg = part->way().first()};
    }
    if (!on) return;
    moves.insert(moves.begin(), *on);
    if (off) moves.insert(moves.begin(), *off);
}

TutorClip FiringGuide::wayToFill() const {
    const std::optional<ClipMove> next = nextToFill();
    if (!next) return {};
    const TutorClip open = leftOf(game->tutor_animation->clipToOpen());
    if (open.moves.empty()) return {"fill", {*next}, {}};
    // Who closes it with some in it wants no more.
    return isSpent() ? open : TutorClip();
}

std::optional<ClipMove> FiringGuide::nextToFill() const {
    const bool isOpened = !game->tutor_animation->toOpen.empty();
    for (const HandFilled* filled : handFilled) {
        const std::optional<ClipMove> next = filled->nextToFill();
        if (next && (isOpened || canGoNow(*next))) return next;
    }
    for (DetailController* part : game->details) {
        if (!sign || !isSpent() || !part->object->isActive() || !isFilledOn(*part, sign->carton)) continue;
        if (const auto off = looseLeg(part->way()))
            return ClipMove{.part = part, .leg = *off, .onto = sign->carton};
    }
    return std::nullopt;
}

void FiringGuide::begin(const TutorClip& clip) {
    wasReady = isReady();
    toShow = clip.actions();
    const TutorClip close = game->tutor_animation->clipToClose();
    if (!close.moves.empty()) toShow.insert(toShow.begin(), close);
    showNext();
}

void FiringGuide::show(const TutorClip& clip) {
    if (clip.moves == shown.moves && !game->tutor_animation->isHintDone()) return;
    shown = clip;
    shownFor = 0;
    game->tutor_animation->showHint(clip);
}

void FiringGuide::showNext() {
    if (toShow.empty()) return hide();
    const TutorClip next = toShow.front();
    toShow.erase(toShow.begin());
    show(next);
}

void FiringGuide::goOn() {
    const TutorClip fill = isFilling ? wayToFill() : TutorClip();
    if (!fill.moves.empty()) return show(fill);
    const bool isNew = isFilling || isReady() != wasReady;
    isFilling = false;
    if (!isNew) return showNext();
    TutorClip fire = wayToFire();
    if (isReady()) leaveOutDrawing(fire.moves);
    begin(fire);
}

void FiringGuide::hide() {
    if (!shown.moves.empty()) game->tutor_animation->hideHint();
    shown = {};
    toShow.clear();
    isFilling = false;
}

int FiringGuide::countShots() const {
    return (game->BulletFiredObj ? game->BulletFiredObj->FireCount : 0) + (grenade ? grenade->FireCount : 0);
}
