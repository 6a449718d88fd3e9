#include "core/game/detour.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <tuple>

#include "core/game/clip_progress.h"
#include "core/game/game_controller.h"
#include "core/game/moves.h"
#include "core/game/step_again.h"
#include "core/mechanisms/action/open_bolt.h"
#include "core/mechanisms/fire_control/fire_selector.h"
#include "core/mechanisms/fire_control/trigger.h"
#include "core/parts/loose_parts.h"
#include "engine/scene/scene.h"

// Looks for the fewest moves that lead to one, from how the weapon stands: something that a hand can do now
// and that helps it, or else helps what would.
class Detour::Search {
public:
    Search(const Detour& its, Freedom freedom, const std::vector<End>& triedEnds)
        : detour(its),
          kept(freedom == movesAnything ? std::vector<Condition>() : its.game.keptInNextStep()),
          tried(triedEnds) {}

    TutorClip before(const ClipMove& goal) {
        constexpr size_t kMostAsked = 24;  // a frame has no time for more
        std::vector<Candidate> asked = {{.move = goal}};
        for (size_t i = 0; i < std::min(asked.size(), kMostAsked); ++i) {
            const Candidate wanted = asked[i];
            const std::vector<Candidate> candidates = helping(wanted, i > 0);
            const auto free = std::ranges::find_if(candidates, &Candidate::isFree);
            if (free != candidates.end()) {
                const auto alone = free->isHeld ? detour.asFarAsItGoes(wanted.move) : std::nullopt;
                const auto freed = alone ? alone : detour.lettingGo(free->move);
                return {goal.part ? "it has to make way" : "the step asks that, too",
                        freed ? std::vector{*freed} : free->leadingTo(wanted.move),
                        {}};
            }
            for (const Candidate& candidate : candidates) {
                const bool isAsked = std::ranges::any_of(asked, [&](const Candidate& one) {
                    return one.move == candidate.move && one.endsGame == candidate.endsGame;
                });
                if (!isAsked) asked.push_back(candidate);
            }
        }
        return {};
    }

private:
    // All that a hand can do now, or could if nothing kept it from that.
    void findCandidates() {
        for (DetailController* part : detour.game.details) {
            if (part->way().isEmpty() || !part->object->isActive() || !detour.game.isForFingers(*part))
                continue;
            if (const Leg& leg = part->way().current(); !leg.isLoose && leg.number != part->way().first())
                halfWay.push_back(part);
            for (Candidate& candidate : detour.candidatesOf(*part)) {
                if (std::ranges::count(tried, endOf(candidate.move)) >= kTries) continue;
                const bool skipsAhead = candidate.askAfter([&] { return detour.skipsAhead(*part); });
                if (!skipsAhead) all.push_back(candidate);
            }
        }
        if (const auto draw = detour.drawOfBolt()) all.push_back(*draw);
        for (Candidate& candidate : all) {
            candidate.endsGame = wouldEndGame(candidate);
            const bool isForHand = !candidate.move.part->way().goesAlone(candidate.move.leg);
            // What has caught it open may stand in its way, too.
            const ClipMove first = detour.lettingGo(candidate.move).value_or(candidate.move);
            candidate.isFree = isForHand && !candidate.endsGame && detour.hindrancesTo(first) == 0;
        }
    }

    // It would fire a shot where none is wanted, or do a step too early.
    bool wouldEndGame(const Candidate& candidate) const {
        if (!candidate.move.part->isTrigger()) return isTooEarly(candidate);
        return detour.isLoaded() || isTooEarly(candidate);
    }

    bool isTooEarly(const Candidate& candidate) const {
        return candidate.askAfter([this] { return wrongSteps(); }) > wrongSteps();
    }

    int wrongSteps() const {
        std::deque<Foretold> then;
        for (DetailController* part : halfWay) {  // what keeps it there may be gone
            const Legs& legs = part->way();
            const Legs::Place rest =
                legs.goesHome() ? Legs::Place{legs.at(legs.first()), 0} : legs.wayToRest(legs.place()).back();
            if (rest.leg != &legs.current()) then.emplace_back(*part, rest, false);
        }
        return detour.wrongSteps();
    }

    // Those of other parts after which less stands in the way of that one, the best first.
    std::vector<Candidate> helping(const Candidate& its, bool isForAnother) {
        const ClipMove& wanted = its.move;
        // To put on again what has come off anything may be opened; and of what is too early some is undone.
        const bool mayOpenAll = (isForAnother && liesLoose(*wanted.part)) || its.endsGame;
        const std::vector<Condition> asked = !wanted.part ? detour.game.wantedInNextStep()
                                             : mayOpenAll ? std::vector<Condition>()
                                                          : kept;
        const auto missing = [&] {
            int count = detour.hindrancesTo(wanted) + (its.endsGame && wouldEndGame(its));
            for (const Condition& condition : asked)
                count += condition.looksAt() == wanted.part ? 0 : condition.missing();
            return count;
        };
        const int now = missing();
        if (now == 0) return {};
        if (all.empty()) findCandidates();
        std::vector<Candidate> candidates;
        for (const Candidate& candidate : all) {
            if (candidate.move.part == wanted.part) continue;
            if (!isForAnother && isPressedAlong(candidate, wanted)) continue;
            const int then = candidate.askAfter(missing);
            // While that is held no other part can help, too.
            const auto isEnough = [&] { return detour.hindrancesTo(wanted) % Condition::kNoWay == 0; };
            if (then >= now || (candidate.isHeld && !candidate.askAfter(isEnough))) continue;
            candidates.push_back(candidate);
            candidates.back().missing = then;
        }
        if (candidates.empty() && isForAnother) candidates = buttonsOf(*wanted.part);
        sort(candidates);
        // That part is nearly there: it goes the rest by itself, or with the hand that does the next thing.
        const bool isStepRight = detour.hindrancesTo(wanted) == now;
        return !candidates.empty() && candidates.front().isNear && isStepRight ? std::vector<Candidate>()
                                                                               : candidates;
    }

    // The hand that pulls at a magazine presses its catch, too.
    static bool isPressedAlong(const Candidate& hold, const ClipMove& wanted) {
        return hold.isHeld && wanted.part && wanted.part->isFreedBy(*hold.move.part) &&
               !wanted.part->isTakenBy(*hold.move.part);
    }

    // They free what is caught, whatever that says itself.
    std::vector<Candidate> buttonsOf(const DetailController& part) const {
        std::vector<Candidate> candidates;
        for (const Candidate& candidate : all) {
            if (candidate.move.part->frees(candidate.move.leg) != &part) continue;
            candidates.push_back(candidate);
            candidates.back().isHeld = false;
        }
        return candidates;
    }

    void sort(std::vector<Candidate>& candidates) const {
        countShutOut(candidates);
        // What lies off the weapon goes on before anything is shut over it.
        const auto isOn = [](const Candidate& candidate) { return !liesLoose(*candidate.move.part); };
        std::ranges::stable_sort(candidates, [&](const Candidate& one, const Candidate& other) {
            return std::tuple(one.missing, one.isHeld, isOn(one), one.shutsOut, one.legs) <
                   std::tuple(other.missing, other.isHeld, isOn(other), other.shutsOut, other.legs);
        });
    }

    // How many other parts that lie off the weapon, or stand open, couldn't be moved home any more after each
    // of them.
    void countShutOut(std::vector<Candidate>& candidates) const {
        const auto easiest = [&] {  // how much keeps each of these from its easiest way
            std::map<const DetailController*, int> least;
            for (const Candidate& candidate : candidates) {
                if (candidate.move.part->standing() == candidate.move.part->home()) continue;
                const int missing = detour.hindrancesTo(candidate.move);
                const auto known = least.try_emplace(candidate.move.part, missing).first;
                known->second = std::min(known->second, missing);
            }
            return least;
        };
        const std::map<const DetailController*, int> before = easiest();
        if (before.size() < 2) return;
        for (Candidate& candidate : candidates) {
            if (!before.contains(candidate.move.part)) continue;
            const std::map<const DetailController*, int> after = candidate.askAfter(easiest);
            candidate.shutsOut = static_cast<int>(std::ranges::count_if(before, [&](const auto& one) {
                return one.first != candidate.move.part && after.at(one.first) > one.second;
            }));
        }
    }

    const Detour& detour;
    const std::vector<Condition> kept;
    const std::vector<End>& tried;
    std::vector<Candidate> all;
    std::vector<DetailController*> halfWay;  // on the weapon, but not at home
};

static constexpr const char* kCaughtOpen = "the slide is caught open";

TutorClip Detour::before(const ClipMove& wanted, Freedom freedom) const {
    if (const auto brought = wanted.part ? wanted.part->broughtIntoReachBy() : std::nullopt)
        return {"that brings the part into reach", {*brought}, {}};
    if (const auto freed = lettingGo(wanted)) return {kCaughtOpen, {*freed}, {}};
    if (const TutorClip loading = loadingAgain(); !loading.moves.empty()) return loading;
    const TutorClip first = Search(*this, freedom, inVain).before(wanted);
    return first.moves.empty() && !inVain.empty() ? Search(*this, freedom, {}).before(wanted) : first;
}

TutorClip Detour::towards(const ClipMove& goal) const {
    if (hindrancesTo(goal) == 0) return {"it can go there now", {goal}, {}};
    return Search(*this, movesAnything, inVain).before(goal);
}

TutorClip Detour::toEndStep() const {
    return before(ClipMove());
}

TutorClip Detour::beforeLast(const ClipMove& last) const {
    const Legs& legs = last.part->way();
    const std::vector<Legs::Place> places = legs.wayTo(legs.place(), last.leg, last.fraction);
    if (places.empty()) return {};
    const TutorClip then =
        Foretold::ask([this] { return toEndStep(); }, *last.part, legs.wayToRest(places.back()).back());
    const bool isFree =
        !then.moves.empty() && then.moves.front().part != last.part && hindrancesTo(then.moves.front()) == 0;
    return isFree ? then : TutorClip();
}

std::optional<ClipMove> Detour::asFarAsItGoes(const ClipMove& wanted) const {
    if (!wanted.part || wanted.part->way().current().isLoose) return std::nullopt;
    const Legs& legs = wanted.part->way();
    std::vector<const Transition*> all = legs.route(legs.current().number, wanted.leg);
    while (all.size() > 1) {
        all.pop_back();
        for (const float fraction : {1.0f, -1.0f}) {
            const ClipMove next{.part = wanted.part, .leg = all.back()->to, .fraction = fraction};
            const std::vector<Legs::Place> places = legs.wayTo(legs.place(), next.leg, fraction);
            const bool stays = legs.wayToRest(places.back()).back().leg->number == next.leg;
            if (stays && hindrancesTo(next) == 0) return next;
        }
    }
    return std::nullopt;
}

std::optional<ClipMove> Detour::lettingGo(const ClipMove& home) const {
    const bool isDrawn = home.fraction > 0.5f;  // and only then let go, which frees it from most stops
    if (!home.part || !home.part->isCaughtOpen() || (!isDrawn && !ClipProgress::leadsForward(home)))
        return std::nullopt;
    for (DetailController* part : game.details) {
        const SlideRest* stop = part->slideRest();
        if (!stop) continue;
        const bool isToBePushed = stop->letsSlideGo() && (!isDrawn || stop->staysUp());
        if (isToBePushed && part->object->layer() == Layer::touchable)
            return ClipMove{.part = part, .leg = part->way().first()};
        // Drawn on the slide would only be caught again.
        const bool isLifted = !isDrawn && stop->isRaised() && stop->isLiftedByOthers();
        for (DetailController* lever : isLifted ? game.details : std::vector<DetailController*>()) {
            if (!setsFire(*lever)) continue;
            for (const Candidate& candidate : candidatesOf(*lever)) {
                const auto staysLifted = [&] { return stop->isLiftedByOthers(); };
                if (!candidate.isHeld && !candidate.askAfter(staysLifted)) return candidate.move;
            }
        }
    }
    const ClipMove drawn{.part = home.part, .leg = home.leg, .fraction = 1};
    const bool isToBeDrawn = !isDrawn && std::ranges::count(inVain, endOf(drawn)) < kTries;
    if (!isToBeDrawn) return std::nullopt;
    const std::optional<ClipMove> clearing = takingEmptyOut();
    return clearing ? clearing : drawn;
}

TutorClip Detour::loadingAgain() const {
    constexpr float kDrawn = 0.95f;  // a counterweight stops some before the end
    const FeedingEmmiter* cartridge = game.BulletEmmiterObj;
    const auto isMissed = [&](const Condition& wanted) { return wanted.looksAt() == cartridge && !wanted(); };
    if (!cartridge || cartridge->state != BulletEmmiter::emmited ||
        std::ranges::none_of(game.wantedInNextStep(), isMissed))
        return {};
    DetailController& slide = cartridge->slide->part();
    ClipMove next{.part = &slide, .leg = slide.way().first(), .fraction = kDrawn};
    if (!cartridge->source()) {
        const auto magazine = std::ranges::find_if(game.details, [](const DetailController* part) {
            return part->supply() && !part->supply()->isEmpty();
        });
        if (magazine == game.details.end()) return {};
        next = {.part = *magazine, .leg = (*magazine)->way().first()};
    } else if (cartridge->isSourceEmpty()) {
        return {};
    } else if (const auto freed = lettingGo({.part = &slide, .leg = next.leg, .fraction = 0})) {
        return {kCaughtOpen, {*freed}, {}};
    }
    const TutorClip first = Search(*this, keepsOrder, inVain).before(next);
    return first.moves.empty() ? TutorClip{"a cartridge has to be in the chamber", {next}, {}} : first;
}

std::optional<ClipMove> Detour::takingEmptyOut() const {
    const FeedingEmmiter* cartridge = game.BulletEmmiterObj;
    if (!cartridge || !cartridge->isSourceEmpty()) return std::nullopt;
    for (DetailController* part : game.details) {
        if (part->way().isEmpty() || !part->object->isActive() || !game.isForFingers(*part)) continue;
        for (const Candidate& candidate : candidatesOf(*part)) {
            const auto isFree = [&] {
                return !cartridge->isSourceEmpty() && hindrancesTo(candidate.move) == 0;
            };
            if (!candidate.isHeld && candidate.askAfter(isFree))
                return part->supply() ? moveOff(*part) : candidate.move;
        }
    }
    return std::nullopt;
}

Detour::End Detour::endOf(const ClipMove& move) {
    const Legs& legs = move.part->way();
    const std::vector<Legs::Place> places = legs.wayTo(legs.place(), move.leg, move.fraction);
    return {move.part, places.empty() ? nullptr : legs.wayToRest(places.back()).back().leg,
            move.fraction > 0.5f};
}

std::deque<Foretold> Detour::Candidate::foretold() const {
    std::deque<Foretold> there;
    for (const auto& [part, place] : ends)
        there.emplace_back(*part, place, isHeld);
    if (thrownOut) there.emplace_back(*thrownOut, BulletEmmiter::emmited);
    return there;
}

std::vector<ClipMove> Detour::Candidate::leadingTo(const ClipMove& next) const {
    if (isHeld && next.part && !next.part->way().goesAlone(next.leg)) {
        ClipMove hold = move;
        hold.isHeld = true;
        return {hold, next};
    }
    if (ends.empty()) return {move};
    // Called by where it comes to rest.
    const Legs& its = move.part->way();
    const auto& [moved, rest] = ends.front();
    const int end = rest.leg->number;
    const bool goesOn =
        !isHeld && moved == move.part && end != move.leg && !its.wayTo(its.place(), end, -1).empty();
    return {goesOn ? ClipMove{.part = move.part, .leg = end} : move};
}

// No hand leads a hammer forward from its sear.
static bool isSeared(const DetailController& part, const Leg& end) {
    return part.fallsFromSear() && part.standing() > end.state;
}

bool Detour::skipsAhead(const DetailController& part) const {
    const Steps& steps = game.stepsOf(game.isDetachingGame());
    const int next = game.progress_step + 1;
    const bool isAgain = stepsBehind(game) != game.progress_step;
    return isAgain && steps.isDoneBy(next, part) && (*steps.leftBy(next, part))();
}

int Detour::wrongSteps() const {
    const Steps& steps = game.stepsOf(game.isDetachingGame());
    const int next = game.progress_step + 1;
    const std::vector<Condition> kept =
        next <= steps.count() && steps.isDone(next) ? game.keptInNextStep() : std::vector<Condition>();
    int wrong = !std::ranges::all_of(kept, [](const Condition& holds) { return holds(); });
    for (int step = next + 1; step <= steps.count(); ++step)
        wrong += steps.isDone(step);
    return wrong;
}

int Detour::hindrancesTo(const ClipMove& move) const {
    const int now = hindrancesHere(move);
    if (now == 0) return 0;
    const int turned =
        Foretold::ask([&] { return hindrancesHere(move); }, *game.rootDetail, !game.isTurnedOver());
    return std::min(now, turned);
}

int Detour::hindrancesHere(const ClipMove& move) const {
    if (!move.part) return 0;
    const auto isCatch = [&](const DetailController* part) {
        return part->handsOnTo() == move.part && game.hindrancesFor(*part) == 0;
    };
    const bool isHeldByCatch = std::ranges::any_of(game.details, isCatch);
    const auto barred = [&] {
        return Foretold::ask([&] { return game.hindrancesFor(*move.part); }, *move.part,
                             move.part->way().place());
    };
    const bool needsNoHand = isHeldByCatch || move.part->way().goesAlone(move.leg);
    return (needsNoHand ? 0 : barred()) + move.part->way().hindrancesTo(move.leg, move.fraction) +
           move.part->stopsOnWayTo(move.leg) + isSeared(*move.part, *move.part->way().at(move.leg));
}

bool Detour::wouldHinder(const ClipMove& first, const ClipMove& other) const {
    const Legs& legs = first.part->way();
    const std::vector<Legs::Place> places = legs.wayTo(legs.place(), first.leg, first.fraction);
    if (places.empty()) return false;
    const auto ofOther = [&] { return hindrancesTo(other); };
    return Foretold::ask(ofOther, *first.part, legs.wayToRest(places.back()).back()) > ofOther();
}

bool Detour::needsOtherSide(const ClipMove& move) const {
    return hindrancesTo(move) < hindrancesHere(move);
}

// So far apart, as a share of the leg, two places are the same.
static constexpr float kSame = 1e-3f;

std::vector<Detour::Candidate> Detour::candidatesOf(DetailController& part) const {
    constexpr float kNear = 0.1f;
    const Legs& legs = part.way();
    const Legs::Place here = legs.place();
    std::vector<Candidate> candidates;
    const auto isSame = [](Legs::Place one, Legs::Place other, float apart = kSame) {
        return one.leg == other.leg && std::abs(one.fraction - other.fraction) < apart;
    };
    for (ClipMove& move : movesOf(part)) {
        move.isExact = part.isAsGoodAsOn(move.leg);
        const std::vector<Legs::Place> places = legs.wayTo(here, move.leg, move.fraction);
        if (places.empty()) continue;
        const Legs::Place held = places.back(), rest = legs.wayToRest(held).back();
        if (isSeared(part, *rest.leg)) continue;
        const auto add = [&](Legs::Place end, bool isHeld) {
            const bool isKnown = std::ranges::any_of(candidates, [&](const Candidate& other) {
                return other.isHeld == isHeld && isSame(other.ends.front().second, end);
            });
            const bool isNear = !isHeld && isSame(end, here, kNear);
            if (!isKnown) candidates.push_back({move, {{&part, end}}, isHeld, places.size(), isNear});
        };
        if (!isSame(rest, here)) add(rest, false);
        // A button has one leg, and is pressed to the end of that. What else has one, as a barrel that
        // recoils, moves with the part that it holds.
        const bool isPressed =
            legs.movesWhenHeld() && legs.all().size() == 1 && held.fraction > here.fraction;
        if ((held.leg != here.leg || isPressed) && !isSame(held, rest)) add(held, true);
    }
    if (auto pull = pullOf(part)) candidates.push_back(std::move(*pull));
    return candidates;
}

std::optional<Detour::Candidate> Detour::pullOf(DetailController& trigger) const {
    if (!trigger.isTrigger() || liesApart(trigger)) return std::nullopt;
    Candidate pull{{.part = &trigger, .leg = Trigger::pulled}, {}, false, 1, false};
    for (DetailController* part : game.details) {
        if (!part->isHeldBySear() || !part->fallsFromSear()) continue;
        pull.ends.push_back({part, {part->way().at(part->way().first()), 0}});
    }
    return !pull.ends.empty() ? std::optional(pull) : std::nullopt;
}

std::optional<Detour::Candidate> Detour::drawOfBolt() const {
    Breech* bolt = game.BulletEmmiterObj ? game.BulletEmmiterObj->slide : nullptr;
    if (!bolt || !bolt->isInside()) return std::nullopt;
    const std::vector<ClipMove> toFire = game.tutor_animation->clipToFire().moves;
    const auto drawn =
        std::ranges::find_if(toFire, [](const ClipMove& move) { return move.fraction > 0.5f; });
    if (drawn == toFire.end() || !ClipProgress::canGoNow(*drawn)) return std::nullopt;
    Candidate draw{*drawn, {}, false, 1, false};
    if (bolt->waitsOpen() && !bolt->part().isHeldBySear())
        draw.ends.push_back({&bolt->part(), {bolt->part().way().at(OpenBolt::onSear), 0}});
    for (DetailController* part : game.details) {
        if (!part->fallsFromSear() || part->isHeldBySear() || game.isForFingers(*part)) continue;
        draw.ends.push_back({part, {&*std::ranges::max_element(part->way().all(), {}, &Leg::state), 0}});
    }
    // With nothing that feeds the next one the chamber stays clear.
    const FeedingEmmiter& cartridge = *game.BulletEmmiterObj;
    const bool staysClear = bolt->waitsOpen() || !cartridge.source() || cartridge.isSourceEmpty();
    if (cartridge.state != BulletEmmiter::emmited && staysClear) draw.thrownOut = &cartridge;
    return !draw.ends.empty() || draw.thrownOut ? std::optional(draw) : std::nullopt;
}

bool Detour::isLoaded() const {
    const auto strikesNothing = [](const DetailController* part) {
        return part->isHeldBySear() && part->fallsFromSear() && !part->wouldStrike();
    };
    return std::ranges::any_of(game.details, &DetailController::isLive) &&
           std::ranges::none_of(game.details, strikesNothing);
}
