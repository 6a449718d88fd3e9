#include "core/game/firing_guide.h"

#include <algorithm>
#include <utility>

#include "core/firing/grenade.h"
#include "core/game/clip_progress.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/feeding/refill_sign.h"
#include "core/mechanisms/feeding/stripper_clip.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "engine/scene/scene.h"

COMPONENT(FiringGuide);

namespace {

constexpr float kShotTakes = 0.5f;  // seconds after the finger has left the trigger
constexpr float kHesitates = 1.5f;
constexpr float kFeltWay = 0.3f;  // of its way
constexpr float kPull = 0.1f;     // units by which a finger tries to move a part, and doesn't only touch it

// It keeps the weapon from firing.
bool isOnSafe(const DetailController& part) {
    return !part.way().isEmpty() && part.way().current().isSafe;
}

// The nearest place at which it doesn't.
int offSafe(const DetailController& part) {
    const Legs& legs = part.way();
    const auto next = std::ranges::find_if(legs.transitions(), [&](const Transition& way) {
        return way.from == legs.current().number && !legs.at(way.to)->isSafe;
    });
    return next == legs.transitions().end() ? legs.first() : next->to;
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

bool isLoose(const DetailController& part) {
    return !part.way().isEmpty() && part.way().current().isLoose;
}

// A cylinder turns where it sits: no way tells how far.
bool hasTurnedInPlace(const DetailController& part, Quat before) {
    constexpr float kFelt = 15;  // degrees
    const bool isOnWay = part.way().isEmpty() || part.way().current().turns != Leg::none;
    return !isOnWay && angleBetween(part.object->localRotation(), before) > kFelt;
}

// A hand has brought it to where it would go on.
bool isRefusedHere(const DetailController& part) {
    const Legs& legs = part.way();
    return std::ranges::any_of(legs.transitions(), [&](const Transition& way) {
        const bool leadsOn = way.from == legs.current().number && way.place == Transition::zone;
        return leadsOn && !legs.isAllowed(way) && legs.isOverWayIn(way);
    });
}

// The leg on which it lies off the weapon, if it comes off.
std::optional<int> looseLeg(const Legs& legs) {
    const auto& ways = legs.transitions();
    const auto off =
        std::ranges::find_if(ways, [&](const Transition& way) { return legs.at(way.to)->isLoose; });
    return off == ways.end() ? std::nullopt : std::optional(off->to);
}

// The other place at which a hand can leave it, if there is one.
std::optional<int> otherRest(const Legs& legs) {
    const auto other = std::ranges::find_if(legs.all(), [&](const Leg& leg) {
        if (leg.number == legs.current().number || leg.isLoose) return false;
        const std::vector<Legs::Place> way = legs.wayTo(legs.place(), leg.number, -1);
        return !way.empty() && legs.wayToRest(way.back()).back().leg == &leg;
    });
    return other == legs.all().end() ? std::nullopt : std::optional(other->number);
}

// It lies loose, or serves elsewhere on the weapon.
bool isAway(const DetailController& part) {
    const Legs& legs = part.way();
    const auto home = legs.route(legs.current().number, legs.first());
    return isLoose(part) ||
           std::ranges::any_of(home, [&](const Transition* way) { return legs.at(way->to)->isLoose; });
}

// Whether that carton fills it.
bool isFilledOn(const DetailController& part, const Object* carton) {
    return std::ranges::any_of(part.fields(), [&](const Field& field) {
        Object* const* thing =
            std::get_if<Object**>(&field.place) ? *std::get_if<Object**>(&field.place) : nullptr;
        return thing && *thing == carton;
    });
}

// More cartridges go into that magazine.
bool hasRoom(const DetailController& part) {
    const auto* source = dynamic_cast<const CartridgeSource*>(&part);
    return source && source->room() > 0;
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

// A hand that pushes it there, where it is home, wants no more than that.
bool isPushedHome(const DetailController& part, Vec3 push) {
    constexpr float kStraight = 0.5f;  // cosine
    const Leg& leg = part.way().current();
    const Vec3 outwards = part.way().spot(leg, 1).position - part.way().spot(leg, 0).position;
    return glm::dot(outwards, push) < -kStraight * glm::length(outwards) * glm::length(push);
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

TutorClip alone(const ClipMove& move) {
    return {"next", {move}, {}};
}

// The first thing that it asks for and isn't so yet.
TutorClip firstOf(const TutorClip& clip) {
    const std::vector<TutorClip> all = clip.actions();
    const auto first = std::ranges::find_if_not(
        all, [](const TutorClip& one) { return std::ranges::all_of(one.moves, ClipProgress::isThereNow); });
    return first == all.end() ? TutorClip() : *first;
}

TutorClip firstToEnd(const TutorClip& clip) {
    return firstOf(ClipProgress::leftToEnd(clip));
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
        if (isNeeded || setsFire(*move->part)) left.push_back(*move);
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
    const auto inPlace = std::ranges::find_if(sources, &CartridgeSource::isInPlace);
    if (inPlace != sources.end()) lastIn = *inPlace;
    const int shots = countShots();
    const bool spent = isSpent();
    if (!shown.moves.empty()) {
        shownFor += kFrameTime;
        // It takes the clip up in its next frame.
        const bool isDone = shownFor > 2 * kFrameTime && game->tutor_animation->isHintDone();
        if (isDone) isDead = false;
        if (isDone && reassembly) reassembly->hasDone(shown);
        const bool isFilled = wanted && wanted->onto && !hasRoom(*wanted->part);
        if (isDone || isFilled || (wasSpent && !spent)) goOn();
    }
    if (shots != shotsBefore) {
        hide();
        followed.clear();
    }
    shotsBefore = shots;
    wasSpent = spent;
    if (game->mtCtrl->isReachingForCartridges()) leadToCarton();
    // One search in a frame: that is not felt.
    if (std::exchange(isToGoOn, false)) return goOn();
    watchHand();
}

void FiringGuide::takeHold(DetailController& part) {
    press = {.part = &part,
             .seen = game->mtCtrl->pressedOn(),
             .hint = shown,
             .leg = legOf(part),
             .travelled = part.travelled(),
             .turn = part.object->localRotation(),
             .shots = shotsBefore};
    press.isLed = std::ranges::any_of(shown.moves, [&part](const ClipMove& move) {
        const auto* magazine = dynamic_cast<const BoxMagazine*>(move.part);
        return move.part == &part || ReleaseButton::isHoldOn(part, *move.part) ||
               (magazine && magazine->magLockObj == &part);
    });
    const bool isSafe =
        std::ranges::any_of(game->details, [](const DetailController* each) { return isOnSafe(*each); });
    if (&part == trigger && isSafe) part.soundCtrl->PlaySound(soundBlocked);
}

void FiringGuide::watchHand() {
    DetailController* held = game->mtCtrl->touchedDetail_1;
    if (held) {
        if (press.part != held || press.sinceLetGo > 0) takeHold(*held);
        press.moved = std::max(press.moved, std::abs(held->travelled() - press.travelled));
        press.dragged = std::max(press.dragged, held->draggedBy());
        press.push = held->drag();
        if (legOf(*held) != press.leg) press.moved = 1;
        press.isOverSeat = isLoose(*held) && (held->way().isOverSeat() || isRefusedHere(*held));
        spentFor = 0;
        return;
    }
    spentFor = wasSpent ? spentFor + kFrameTime : 0;
    const bool hesitates = spentFor > kHesitates && spentFor <= kHesitates + kFrameTime;
    if (press.part) {
        press.sinceLetGo += kFrameTime * game->TimeScale;
        if (press.sinceLetGo < kShotTakes) return;
        const bool isWrong = isInVain() && !press.isLed;
        if (press.isLed) followed.push_back(press.hint);
        if (isWrong) {
            wanted = wantedBy(press);
            isDead = press.part == trigger && isReady();
        }
        press.part = nullptr;
        if (!isWrong && shown.moves.empty() && !hesitates) return;
    } else if (!hesitates || !shown.moves.empty()) {
        return;
    }
    isFilling |= wasSpent && !wanted;
    isToGoOn = true;
}

bool FiringGuide::isInVain() const {
    // A trigger that lies off the weapon with what carries it is pulled as any other.
    const bool isPulled = press.seen == trigger && press.dragged <= kPull;
    const bool hasGoneOn = press.part != trigger && legOf(*press.part) != press.leg;
    if (isLoose(*press.part)) return (press.isOverSeat && !hasGoneOn) || isPulled;
    if (shotsBefore != press.shots || hasGoneOn) return false;
    if (press.part->passesPushOn()) return isClipInTheWay(*press.part);
    const bool hasMoved = press.moved > kFeltWay || hasTurnedInPlace(*press.part, press.turn);
    return press.part == trigger || !hasMoved;
}

DetailController& FiringGuide::meantBy(const Press& vain) const {
    DetailController* barred = nullptr;
    for (Object* one = vain.seen ? vain.seen->object : nullptr; one; one = one->parent()) {
        auto* part = one->get<DetailController>();
        if (part == vain.part) return barred ? *barred : *part;
        if (!barred && part && game->hindrancesFor(*part) > 0) barred = part;
    }
    return *vain.part;
}

std::optional<ClipMove> FiringGuide::wantedBy(const Press& vain) const {
    DetailController& part = vain.seen == trigger   ? *trigger
                             : vain.dragged > kPull ? meantBy(vain)
                                                    : *vain.part;
    const auto isOwn = [&](const Condition& needed) { return needed.looksAt() == vain.part; };
    if (&part == trigger && isLoose(*vain.part) && std::ranges::none_of(game->wantedToFire(), isOwn))
        return ClipMove{.part = vain.part, .leg = vain.part->way().first()};
    if (grenade && &part == grenade->launcherTrigger) {
        if (grenade->isTriggersOwn())
            return ClipMove{.part = grenade->object->get<DetailController>(), .leg = Grenade::latched};
        if (const auto over = grenade->isLatched() && !isReady() ? switchToGrenade() : std::nullopt)
            return over;
    }
    if (&part == trigger || part.way().isEmpty()) return std::nullopt;
    const auto isIn = [&](const TutorClip& clip) {
        return std::ranges::count(clip.moves, &part, &ClipMove::part) > 0;
    };
    const bool isLedAnyway = isIn(wayToFire()) || isIn(firstToEnd(game->tutor_animation->clipToClose()));
    if (!isLoose(part) && (isLedAnyway || isPushedHome(part, vain.push))) return std::nullopt;
    std::optional<int> leg = isLoose(part) ? part.way().first() : looseLeg(part.way());
    // Nobody drags a stock for a shot.
    if (!leg && !part.isNeededToFire()) leg = otherRest(part.way());
    if (!leg) return std::nullopt;
    const ClipMove move{.part = &part, .leg = *leg};
    const bool isFree = game->hindrancesFor(part) + part.way().hindrancesTo(*leg, -1) == 0;
    if (isFree) return isLoose(part) || wasSpent ? std::nullopt : std::optional(move);
    const bool isHelped = !(firstFor(alone(move), Detour::movesAnything) == alone(move));
    return vain.dragged > kPull && isHelped ? std::optional(move) : std::nullopt;
}

std::optional<ClipMove> FiringGuide::switchToGrenade() const {
    const Condition& isOver = grenade->isTriggersOwn;
    for (DetailController* part : game->details) {
        if (isOver.looksAt() != part) continue;
        for (const Transition& way : part->way().transitions()) {
            const Legs::Imagining there(part->way(), {part->way().at(way.to), 0});
            if (isOver()) return ClipMove{.part = part, .leg = way.to};
        }
    }
    return std::nullopt;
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

bool FiringGuide::hasRound() const {
    const BulletEmmiter* cartridge = game->BulletEmmiterObj;
    return cartridge && cartridge->state != BulletEmmiter::emmited && !cartridge->isFired;
}

bool FiringGuide::isSpent() const {
    if (hasRound() || !std::ranges::all_of(handFilled, &HandFilled::isSpent)) return false;
    return sources.empty() ? !handFilled.empty() : std::ranges::all_of(sources, &CartridgeSource::isEmpty);
}

TutorClip FiringGuide::nextThing() {
    if (wanted && wanted->onto) {
        if (hasRoom(*wanted->part)) return firstFor(alone(*wanted), Detour::movesAnything);
        wanted.reset();
    }
    if (wanted) return isDone(*wanted) ? TutorClip() : firstFor(alone(*wanted), Detour::movesAnything);
    // What lies off the weapon and is empty is not put on before it has been filled.
    const auto next = isFilling && isSpent() ? nextToFill() : std::nullopt;
    if (next && next->onto && isLoose(*next->part)) return firstFor(alone(*next));
    if (const TutorClip clip = wayOfClip(); !clip.moves.empty() && !isTried(clip)) return clip;
    if (const TutorClip missing = wayTogether(); !missing.moves.empty()) return missing;
    if (const TutorClip fill = isFilling && !isReady() ? wayToFill() : TutorClip(); !fill.moves.empty())
        return firstFor(fill);
    if (const auto fed = isReady() ? std::nullopt : nextToFeed()) return firstFor(alone(*fed));
    const TutorClip close = firstToEnd(game->tutor_animation->clipToClose());
    return firstFor(close.moves.empty() ? firstOf(wayToFire()) : close);
}

bool FiringGuide::isTried(const TutorClip& clip) const {
    return std::ranges::count(followed, clip) >= Detour::kTries;
}

TutorClip FiringGuide::wayOfClip() const {
    for (DetailController* part : game->details) {
        const auto* clip = dynamic_cast<const StripperClip*>(part);
        if (!clip || !clip->isIn()) continue;
        const std::vector<Condition> needed = game->wantedToFire();
        const bool isToFill = std::ranges::all_of(needed, [](const Condition& holds) { return holds(); });
        const std::optional<ClipMove> push = isToFill ? clip->nextToFill() : std::nullopt;
        const ClipMove out{.part = part, .leg = StripperClip::loose};
        return firstFor(alone(push.value_or(out)), Detour::movesAnything);
    }
    return {};
}

TutorClip FiringGuide::firstFor(const TutorClip& action, Detour::Freedom freedom) const {
    if (action.moves.empty()) return action;
    Detour detour(*game, freedom);
    for (const TutorClip& done : followed)
        detour.noteInVain(done.moves.front());
    const std::vector<ClipMove> first = detour.before(action.moves.front());
    return first.empty() ? action : TutorClip{"first", first, {}};
}

TutorClip FiringGuide::wayTogether() {
    const std::vector<Condition> needed = game->wantedToFire();
    const bool wasWhole = isWhole;
    isWhole = std::ranges::all_of(needed, [](const Condition& holds) { return holds(); });
    if (isWhole != wasWhole) followed.clear();
    if (isWhole) {
        reassembly.reset();
        return {};
    }
    const auto isInVain = [&](const TutorClip& clip) {
        return clip.moves.empty() || isTried(clip) || Detour(*game).hindrancesTo(clip.moves.front()) > 0;
    };
    const auto inOrder = [&] { return firstFor(reassembly->next(), Detour::movesAnything); };
    const TutorClip next = reassembly ? inOrder() : nearestHome(needed);
    if (reassembly && !isTried(next)) return next;
    if (!reassembly && !isInVain(next)) return unloadedFirst(next);
    // What it holds may be all that stands in the way.
    for (DetailController* part : game->details) {
        const TutorClip off = isOnSafe(*part) ? alone({.part = part, .leg = offSafe(*part)}) : TutorClip();
        if (!isInVain(off)) return off;
    }
    // Round and round: somebody may have put on in between what is in the way now.
    if (reassembly) followed.clear();
    reassembly.emplace(*game);
    return inOrder();
}

TutorClip FiringGuide::unloadedFirst(const TutorClip& next) const {
    const ClipMove& first = next.moves.front();
    if (!first.part->way().at(first.leg)->isLoose) return next;
    for (DetailController* part : game->details) {
        const auto* magazine = dynamic_cast<const BoxMagazine*>(part);
        if (!magazine || !magazine->isInPlace() || magazine->isEmpty()) continue;
        const std::optional<int> off = looseLeg(part->way());
        const ClipMove takeOff{.part = part, .leg = off.value_or(0)};
        if (off && Detour(*game).hindrancesTo(takeOff) == 0) return alone(takeOff);
    }
    return next;
}

TutorClip FiringGuide::nearestHome(const std::vector<Condition>& needed) const {
    const auto isMissing = [&](const ClipMove& move) {
        return isLoose(*move.part) && std::ranges::any_of(needed, [&](const Condition& condition) {
                   return condition.looksAt() == move.part && !condition();
               });
    };
    // What lies loose goes on in the order in which the weapon is put together.
    for (const TutorClip& step : game->tutor_animation->attachingClips()) {
        const auto move = std::ranges::find_if(step.moves, isMissing);
        if (move != step.moves.end()) return firstFor(alone(*move), Detour::movesAnything);
    }
    return {"together", Detour(*game).toEndStep(), {}};
}

TutorClip FiringGuide::wayToFire() const {
    TutorClip clip = game->tutor_animation->clipToFire();
    // A lever that is off already need not stand just there.
    std::erase_if(clip.moves,
                  [](const ClipMove& move) { return setsFire(*move.part) && !isOnSafe(*move.part); });
    for (DetailController* part : game->details) {
        if (!isOnSafe(*part) || std::ranges::count(clip.moves, part, &ClipMove::part) > 0) continue;
        clip.moves.insert(clip.moves.begin(), {.part = part, .leg = offSafe(*part)});
    }
    if (isReady()) {
        const std::vector<ClipMove> all = clip.moves;
        leaveOutDrawing(clip.moves);
        if (clip.moves.empty() && isDead && isChambered()) clip.moves = all;
        return clip;
    }
    // A loaded magazine is in: then what holds the slide open lets it go. Where that lies on the other side
    // the slide is drawn on, as long as that helps.
    for (DetailController* part : game->details) {
        auto* stop = dynamic_cast<SlideStop*>(part);
        const bool isFree = stop && stop->object->layer() == Layer::touchable && stop->letsSlideGo();
        if (!isFree || !stop->cartridge->source()) continue;
        const auto isDrawing = [&](const TutorClip& hint) {
            return !clip.moves.empty() && hint.moves.back().part == clip.moves.back().part;
        };
        const bool isDrawnInVain = std::ranges::count_if(followed, isDrawing) >= Detour::kTries;
        if (!game->mtCtrl->isInReach(*stop) && !isDrawnInVain) continue;
        std::erase_if(clip.moves, [](const ClipMove& move) { return !setsFire(*move.part); });
        clip.moves.push_back({.part = part, .leg = stop->way().first()});
        return clip;
    }
    // With a round before it already the bolt only has to be closed.
    TutorClip closing = clip;
    leaveOutDrawing(closing.moves);
    if (hasRound() && !closing.moves.empty()) return closing;
    leaveOutDone(clip.moves);
    return clip;
}

std::optional<ClipMove> FiringGuide::nextToFeed() const {
    const TutorClip closing = game->tutor_animation->clipToClose();
    std::optional<ClipMove> off, on, home;
    for (DetailController* part : game->details) {
        const auto* source = dynamic_cast<const CartridgeSource*>(part);
        if (!source || !part->object->isActive() || part->way().isEmpty()) continue;
        if (source->isInPlace() && !source->isEmpty()) return std::nullopt;
        const std::optional<int> loose = looseLeg(part->way());
        if (!loose || std::ranges::count(closing.moves, part, &ClipMove::part) > 0) continue;
        const ClipMove putIn{.part = part, .leg = part->way().first()};
        if (isAway(*part)) {
            // Of several the one that has been in before.
            if (!source->isEmpty() && (!on || source == lastIn)) on = putIn;
        } else if (source->isEmpty()) {
            off = ClipMove{.part = part, .leg = *loose};
        } else {
            home = putIn;  // it hangs half out
        }
    }
    if (home) return home;
    return on && off ? off : on;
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
    const auto away = [](const ClipMove& move) {
        const Legs& legs = move.part->way();
        return glm::distance(legs.spot(*legs.at(move.leg), 0).position, move.part->object->position());
    };
    std::optional<ClipMove> nearest;
    for (const HandFilled* filled : handFilled) {
        const std::optional<ClipMove> next = filled->nextToFill();
        const bool isFree = next && (isOpened || ClipProgress::canGoNow(*next));
        if (isFree && (!nearest || away(*next) < away(*nearest))) nearest = next;
    }
    if (nearest || !isSpent()) return nearest;
    return toCarton([](const DetailController&) { return true; });
}

std::optional<ClipMove> FiringGuide::toCarton(
    const std::function<bool(const DetailController&)>& isMeant) const {
    for (DetailController* part : game->details) {
        if (!sign || !part->object->isActive() || !isFilledOn(*part, sign->carton) || !isMeant(*part))
            continue;
        if (const auto off = looseLeg(part->way()))
            return ClipMove{.part = part, .leg = *off, .onto = sign->carton};
    }
    return std::nullopt;
}

void FiringGuide::leadToCarton() {
    hide();
    press.part = nullptr;
    isFilling = isSpent();
    if (!isFilling) wanted = toCarton(hasRoom);
    isToGoOn = true;
}

void FiringGuide::show(const TutorClip& clip) {
    if (clip.moves == shown.moves && !game->tutor_animation->isHintDone()) return;
    shown = clip;
    shownFor = 0;
    game->tutor_animation->showHint(clip);
}

void FiringGuide::goOn() {
    const TutorClip next = nextThing();
    next.moves.empty() ? hide() : show(next);
}

void FiringGuide::hide() {
    if (!shown.moves.empty()) game->tutor_animation->hideHint();
    shown = {};
    wanted.reset();
    reassembly.reset();
    isFilling = isDead = false;
}

int FiringGuide::countShots() const {
    return (game->BulletFiredObj ? game->BulletFiredObj->FireCount : 0) + (grenade ? grenade->FireCount : 0);
}
