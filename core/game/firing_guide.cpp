#include "core/game/firing_guide.h"

#include <algorithm>
#include <utility>

#include "core/game/clip_progress.h"
#include "core/game/game_controller.h"
#include "core/game/moves.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/feeding/grenade.h"
#include "core/mechanisms/feeding/hand_filled.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "engine/scene/scene.h"

COMPONENT(FiringGuide);

namespace {

constexpr float kShotTakes = 0.5f;  // seconds after the finger has left the trigger

// To its other place on the weapon. Not back home, when the hand has drawn it the other way.
std::optional<ClipMove> asideFor(const Effort& vain, DetailController& part) {
    const std::optional<ClipMove> aside = moveAside(part);
    const bool isOnlyBack = aside && aside->leg == part.home() && vain.pushesAgainst(*aside);
    return isOnlyBack ? std::nullopt : aside;
}

// Off the weapon, or to its other place there: what folds and comes off as well goes the way that the hand
// tells. Nothing for one that was pushed on to where it is.
std::optional<ClipMove> moveMeant(const Effort& vain, DetailController& part) {
    const std::optional<ClipMove> off = moveOff(part), aside = asideFor(vain, part);
    if (aside && vain.pushesTo(*aside) && !(off && vain.pushesTo(*off))) return aside;
    if (vain.pushesHome(part)) return std::nullopt;
    return off ? off : aside;
}

}  // namespace

void FiringGuide::check(const Complaint& report) {
    if (!trigger->isTrigger()) report("'" + trigger->object->name + "' is no trigger");
}

void FiringGuide::sceneStart() {
    game = object->scene().findOne<GameController>();
    grenade = object->scene().findOne<Grenade>();
    onStartGame();
}

void FiringGuide::onStartGame() {
    if (!game) return;  // the first one may begin before this does
    plan.emplace(*game);
    effort.reset();
    isToLook = false;
    idle = 0;
    if (!shown.moves.empty()) show({});
}

void FiringGuide::frameUpdate() {
    if (!game->isFiringGame() || !game->tutor_animation || game->gameState > GameController::playing) return;
    plan->supply.watch();
    const int shotsBefore = std::exchange(shots, countShots());
    const int cartridgesBefore = std::exchange(cartridges, plan->supply.count());
    sinceShot += kFrameTime;
    if (shots != shotsBefore) {
        sinceShot = 0;
        if (effort) effort->hasServed = true;
        plan->hasFired();
        show({});
    }
    if (!shown.moves.empty()) {
        const bool isDone = game->tutor_animation->isHintDone();
        if (isDone) plan->noteDone(shown);
        // Done by the way, as a slide cocks the hammer: what is next shows once that hand has finished.
        const bool isByTheWay = isDone && effort && effort->led.moves.empty();
        if (isByTheWay) show({});
        isToLook |= (isDone && !isByTheWay) || cartridges > cartridgesBefore;
    }
    // A folded stock may lie over what was free to take on the other side.
    if (std::exchange(wasTurnedOver, game->isTurnedOver()) != game->isTurnedOver())
        isToLook |= !shown.moves.empty();
    if (game->mtCtrl->isReachingForCartridges()) {
        effort.reset();
        const auto filled = plan->supply.isSpent() ? std::nullopt : plan->supply.toCarton();
        plan->leadTo(filled ? FiringPlan::Wish{FiringPlan::aMove, *filled}
                            : FiringPlan::Wish{FiringPlan::aShot});
        isToLook = true;
    } else if (isToLook && !hasLooked) {
        show(plan->next());  // what was wanted has been searched for in another frame: so that isn't felt
        isToLook = false;
        hasLooked = true;
    } else {
        hasLooked = false;
        watchHand();
    }
}

void FiringGuide::watchHand() {
    constexpr float kHesitates = 1.5f;
    const MultiTouchController& hands = *game->mtCtrl;
    // A trigger may be kept pulled only for the other hand to draw at something.
    const bool isForOther = hands.touchedDetail_1 == trigger && hands.touchedDetail_2;
    if (DetailController* held = isForOther ? hands.touchedDetail_2 : hands.touchedDetail_1) {
        const bool hasOtherLeft = held == trigger && effort && &effort->part != trigger && idle == 0;
        if (!effort || (&effort->part != held && !hasOtherLeft) || idle > 0) takeHold(*held);
        if (!hasOtherLeft) effort->follow();
        effort->hasServed |= hands.touchedDetail_2 && !isForOther;
        idle = 0;
        return;
    }
    const float before = std::exchange(idle, idle + kFrameTime);
    if (effort && idle * game->TimeScale >= kShotTakes) judge(*std::exchange(effort, std::nullopt));
    const bool hesitates = before <= kHesitates && idle > kHesitates;
    if (hesitates && shown.moves.empty() && plan->supply.isSpent() && plan->isTogether()) {
        plan->leadTo({FiringPlan::aShot});
        isToLook = true;
    }
}

void FiringGuide::takeHold(DetailController& part) {
    DetailController* const seen = game->mtCtrl->pressedOn();
    if (effort && idle > 0 && isClear(*effort, part)) judge(*std::exchange(effort, std::nullopt));
    // A catch may have handed the finger on to what it has freed; or a hand takes the same part once more.
    const bool goesOn = effort && (idle == 0 || &effort->part == &part);
    const TutorClip ledBefore = goesOn ? effort->led : TutorClip();
    effort.emplace(part, seen, *trigger);
    // A hand follows them also where it comes down on what they lead, and another part takes the press.
    const bool isLed = std::ranges::any_of(shown.moves, [&](const ClipMove& move) {
        return move.part == &part || move.part == seen || move.part->isFreedBy(part);
    });
    effort->led = isLed ? shown : ledBefore;
    isHasty = &part == trigger && shots > 0 && sinceShot * game->TimeScale < kShotTakes;
    if (&part == trigger && plan->isOnSafe()) part.soundCtrl->PlaySound(soundBlocked);
}

bool FiringGuide::isClear(const Effort& before, const DetailController& takenNow) const {
    constexpr float kHammerFalls = 0.1f;  // seconds
    if (before.hasComeOff()) return true;
    // Who pulls the trigger once more knows that nothing came of it, unless a bolt is still on its way.
    const FeedingEmmiter* cartridge = game->BulletEmmiterObj;
    return &before.part == trigger && &takenNow == trigger && !before.hasServed &&
           idle * game->TimeScale > kHammerFalls && !(cartridge && cartridge->isBoltMoving());
}

void FiringGuide::judge(const Effort& done) {
    // What sits on a loose part, and holds there, takes that along.
    bool isInVain = done.isInVain() || (done.isMovedAbout() && &done.meant() != &done.part) ||
                    (done.hasSprungBack() && !plan->works(done.part));
    const bool isHeldBack = done.isHeldBack() && !plan->works(done.part);
    const DetailController* const now = (isInVain || isHeldBack) && done.isPull() ? &done.meant() : nullptr;
    const bool isAgain = std::exchange(pulledInVain, now) == now && now;
    // Who works a bolt draws it too far once.
    isInVain |= isHeldBack && (isAgain || !done.part.isWorked());
    if (done.isMovedAbout() && !isAgain) return;
    isToLook = true;
    if (done.followsGhosts()) return plan->noteTried(done.led);
    if (!isInVain) return plan->noteOwnWay(done.part, done.isPutOn());
    if (auto wish = wishOf(done, isAgain)) {
        wish->tried = &done.meant();
        plan->leadTo(*wish);
    }
}

std::optional<FiringPlan::Wish> FiringGuide::wishOf(const Effort& vain, bool isAgain) const {
    DetailController& part = vain.meant();
    const auto toMove = [](const ClipMove& move) { return FiringPlan::Wish{FiringPlan::aMove, move}; };
    if (grenade && &part == grenade->launcherTrigger) {
        if (const auto launch = toLaunch()) return toMove(*launch);
    }
    if (const auto unlocked = toUnlock(vain)) return toMove(*unlocked);
    if (const auto closed = toClose(vain)) return toMove(*closed);
    if (&part == trigger) {
        // It lies off the weapon with what carries it: that may be an accessory.
        const auto isOwn = [&](const Condition& needed) { return needed.looksAt() == &vain.part; };
        const bool isAccessory = isLoose(vain.part) && std::ranges::none_of(game->wantedToFire(), isOwn);
        if (isAccessory) return toMove(moveHome(vain.part));
        if (&vain.part != trigger || !plan->supply.isReady()) return FiringPlan::Wish{FiringPlan::aShot};
        if (isHasty || trigger->isTakenAmiss()) return std::nullopt;
        return FiringPlan::Wish{FiringPlan::anotherRound};
    }
    if (isLoose(part)) {
        const ClipMove home = moveHome(part);
        const Detour ways(*game);
        // No more cartridges go in: nothing comes off for them.
        const bool isTooMuch = part.object->get<HandFilled>() && ways.hindrancesTo(home) > 0 &&
                               ways.before(home, Detour::movesAnything).moves.empty();
        return isTooMuch ? std::nullopt : std::optional(toMove(home));
    }
    const bool isByCatch = part.isFreedBy(vain.pressedOn());
    const bool isForShot = plan->works(part) || (!isByCatch && plan->works(vain.pressedOn()));
    std::optional<ClipMove> move = isForShot ? std::nullopt : moveMeant(vain, part);
    // Who has taken the magazine out wants no shot.
    const bool isToStrip = !plan->supply.hasRound() && plan->supply.nextToFeed();
    if (!move && (isAgain || isToStrip)) move = wantedOff(vain);
    if (!move && (isForShot || (vain.pushesHome(part) && plan->isTogether())))
        return FiringPlan::Wish{FiringPlan::aShot};
    if (!move) return std::nullopt;
    const bool isFree = Detour(*game).hindrancesTo(*move) == 0;
    // Who has the catch in hand that lets it go need not be told; only a magazine is wanted off in any case.
    const bool isKnown = isFree ? isByCatch && !Supply::isFood(part) : !vain.isPull();
    return isKnown || plan->wayTo(*move).moves.empty() ? std::nullopt : std::optional(toMove(*move));
}

std::optional<ClipMove> FiringGuide::wantedOff(const Effort& vain) const {
    DetailController& part = vain.meant();
    const std::optional<ClipMove> off = moveOff(part);
    const std::vector<ClipMove> toFire = game->tutor_animation->clipToFire().moves;
    if (part.isWorked() || part.fallsFromSear() || std::ranges::count(toFire, &part, &ClipMove::part) > 0) {
        // Who works a bolt once too often has no wish to strip: only who pushes it the way off.
        const ClipMove closed{.part = &part, .leg = off ? part.way().first() : 0, .fraction = 0};
        const bool isWayOff =
            off && ((vain.isHeldBack() && (vain.hasStayed() || !plan->works(part))) ||
                    (ClipProgress::isAboutThere(closed) && (vain.pushesTo(*off) || part.slideRest())));
        return isWayOff ? off : std::nullopt;
    }
    if (off) return off;
    if (const std::optional<ClipMove> aside = asideFor(vain, part)) return aside;
    const bool isForOthers = std::ranges::any_of(
        game->tutor_animation->detachingClips(),
        [&](const TutorClip& clip) { return std::ranges::count(clip.moves, &part, &ClipMove::part) > 0; });
    const bool carriesOthers = std::ranges::any_of(game->details, [&](const DetailController* other) {
        return other != &part && other->way().comesOff() && other->object->isPartOf(*part.object);
    });
    // What stays itself may have been drawn for others to come off.
    if (carriesOthers || isForOthers) {
        const std::optional<ClipMove> next = plan->nextOff();
        // The frame stays: who draws at that draws the other way what sits on it, or at what never comes off.
        const bool isMeant =
            &part != game->rootDetail || (next && !next->part->isWorked() && vain.leaves(*next->part));
        return isMeant ? next : std::nullopt;
    }
    // What goes nowhere by itself, or no further, comes off with what carries it.
    for (const Object* one = part.object->parent(); one && part.way().isEmpty(); one = one->parent()) {
        auto* carrier = one->get<DetailController>();
        if (carrier && carrier->way().comesOff())
            return plan->works(*carrier) ? std::nullopt : moveOff(*carrier);
    }
    return std::nullopt;
}

std::optional<ClipMove> FiringGuide::toUnlock(const Effort& vain) const {
    DetailController& part = vain.meant();
    const bool isOnWay = !part.way().isEmpty() && !isLoose(part);
    if (&part == trigger || !vain.isPull() || !isOnWay || vain.pushesHome(part)) return std::nullopt;
    for (const TutorClip& clip : {game->tutor_animation->clipToFire(), game->tutor_animation->clipToOpen()}) {
        const auto locked = std::find_if(clip.moves.rbegin(), clip.moves.rend(), [&](const ClipMove& move) {
            return move.part == &part && Detour(*game).hindrancesTo(move) > 0;
        });
        const auto before = std::find_if(locked, clip.moves.rend(), [&](const ClipMove& move) {
            return move.part != &part && !ClipProgress::isThereNow(move);
        });
        if (before != clip.moves.rend()) return *before;
        if (locked != clip.moves.rend()) return *locked;
    }
    return std::nullopt;
}

std::optional<ClipMove> FiringGuide::toClose(const Effort& vain) const {
    const DetailController& part = vain.meant();
    const bool isFed = game->BulletEmmiterObj && game->BulletEmmiterObj->source();
    if (isFed || !part.isCaughtOpen() || !vain.pushesHome(part)) return std::nullopt;
    return ClipMove{.part = &vain.meant(), .leg = part.way().first(), .fraction = 0};
}

std::optional<ClipMove> FiringGuide::toLaunch() const {
    const Condition& isMeant = grenade->isTriggersOwn;
    if (isMeant()) return ClipMove{.part = grenade->object->get<DetailController>(), .leg = Grenade::latched};
    if (!grenade->isLatched() || plan->supply.isReady()) return std::nullopt;
    for (DetailController* part : game->details) {
        if (isMeant.looksAt() != part) continue;
        for (const Transition& transition : part->way().transitions()) {
            const Foretold there(*part, {part->way().at(transition.to), 0});
            if (isMeant()) return ClipMove{.part = part, .leg = transition.to};
        }
    }
    return std::nullopt;
}

void FiringGuide::show(const TutorClip& clip) {
    if (clip.moves.empty() && !shown.moves.empty()) game->tutor_animation->hideHint();
    const bool isSame = clip.moves == shown.moves && !game->tutor_animation->isHintDone();
    shown = clip;
    if (!clip.moves.empty() && !isSame) game->tutor_animation->showHint(clip);
}

int FiringGuide::countShots() const {
    return (game->BulletFiredObj ? game->BulletFiredObj->FireCount : 0) + (grenade ? grenade->FireCount : 0);
}
