#include "core/game/detour.h"

#include <cmath>
#include <deque>
#include <optional>
#include <utility>

#include "core/game/clip_progress.h"
#include "core/game/game_controller.h"
#include "core/game/moves.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/mechanisms/action/open_bolt.h"
#include "core/mechanisms/feeding/cartridge_port.h"
#include "core/mechanisms/fire_control/trigger.h"
#include "core/mechanisms/takedown/falling_insert.h"
#include "core/parts/foretold.h"
#include "core/parts/hand.h"
#include "core/parts/loose_parts.h"

namespace {

// What a hand can do with one part, and what comes of it.
struct Deed {
    ClipMove move;
    std::vector<std::pair<DetailController*, Legs::Place>> ends = {};  // where it leaves which parts
    bool isHeld = false;                                               // there; else it has been let go
    const DetailController* cartridge = nullptr;                       // goes over to that state by it
    int cartridgeThen = 0;
    bool breaksOrder = false;  // the step wants that to stay as it is, in the end
    int missing = 0;           // what then still stands in the way of what is wanted

    std::deque<Foretold> asIfDone() const {
        std::deque<Foretold> there;
        for (const auto& [part, place] : ends)
            there.emplace_back(*part, place, isHeld);
        if (cartridge) there.emplace_back(*cartridge, cartridgeThen);
        return there;
    }
    // What that says as if it had been done.
    template <class Question>
    auto askAfter(const Question& question) const {
        const std::deque<Foretold> there = asIfDone();
        return question();
    }
};

// No hand leads a hammer forward from its sear.
bool isSeared(const DetailController& part, const Leg& end) {
    return part.fallsFromSear() && part.isHeldBySear() && part.foundIn() > end.state;
}

// Where it stands once its sear has caught it: a striker drawn back, a hammer on its last notch.
Legs::Place cockedPlaceOf(const DetailController& part) {
    const auto standsLower = [](const Leg& one, const Leg& other) {
        return std::pair(!one.isLoose, one.state) < std::pair(!other.isLoose, other.state);
    };
    return {&*std::ranges::max_element(part.way().all(), standsLower), 1};
}

// A slide that is let go now would be caught open once more.
bool wouldBeCaughtAgain(const GameController& game) {
    return std::ranges::any_of(game.details, [](const DetailController* part) {
        return part->slideRest() && part->slideRest()->catchesAgain();
    });
}

// Where the parts are, as far as that matters to others.
using Stand = std::vector<std::tuple<const Leg*, long, bool>>;
Stand standOf(const GameController& game) {
    constexpr float kShares = 10;
    Stand all;
    for (const DetailController* part : game.details) {
        if (!part->way().isEmpty())
            all.emplace_back(&part->way().current(), std::lround(part->way().progress() * kShares),
                             part->isHeldBySear());
    }
    if (game.BulletEmmiterObj) all.emplace_back(nullptr, game.BulletEmmiterObj->foundIn(), false);
    return all;
}

}  // namespace

// Looks for the shortest chain of moves after which one can be made, and its step be right. Each is made as
// if for real, and the next is looked for from there: so none undoes what another has brought about.
class Detour::Search {
public:
    explicit Search(const Detour& its) : detour(its), game(its.game) {}

    TutorClip before(const ClipMove& goal) {
        asked = goal.part ? game.keptInNextStep() : game.wantedInNextStep();
        if (const auto first = freeing(goal)) return *first;
        const TutorClip again = broughtAboutAgain(wanted.front());
        if (again.moves.empty()) return again;
        // What that begins with may itself have to be freed.
        const auto first = Search(detour).freeing(again.moves.front());
        return !first || first->moves.empty() ? again : *first;
    }

private:
    static constexpr int kMostLooks = 150;  // for each try: a frame has no time for more
    static constexpr int kTries = 2;        // a hand may have let go too early

    // What a chain to that begins with: nothing, where no hand is needed first. None if no chain is known.
    std::optional<TutorClip> freeing(const ClipMove& goal) {
        wanted = {{.move = goal}};
        if (missing(wanted.front()) == 0 || isFreedByItsHand(wanted.front())) return TutorClip();
        const auto finds = [this] {
            return findsChain(false) || (!detour.inVain.empty() && findsChain(true));
        };
        isBeginning = knowsBeginning = false;
        if (finds() || ((isBeginning = knowsBeginning) && finds()))
            return chain.empty() ? TutorClip() : shown(goal);  // it comes about by itself
        return std::nullopt;
    }

    // Where no chain is known to lead, as for cartridges in a tube, the clip is shown that has done it
    // before.
    TutorClip broughtAboutAgain(const Deed& goal) const {
        const Steps& steps = game.stepsOf(game.isDetachingGame());
        for (const Condition* condition : unmetFor(goal)) {
            const DetailController* part = condition->looksAt();
            if (!part || part == game.BulletFiredObj) continue;
            for (int step = game.progress_step; step > 0; --step) {
                // What stands as that step has left it gains nothing by it.
                const Condition* left = steps.leftBy(step, *part);
                if (!left || (*left)()) continue;
                const TutorClip clip = game.tutor_animation->clipAfter(step - 1, game.isDetachingGame());
                // With what leads that part there; of the rest a button that has come out again isn't missed.
                auto next = std::ranges::find(clip.moves, part, &ClipMove::part);
                if (next == clip.moves.end())
                    next = std::ranges::find_if_not(clip.moves, &ClipProgress::isThereNow);
                if (next == clip.moves.end()) next = clip.moves.begin();
                while (next != clip.moves.begin() && !ClipProgress::isThereNow(*(next - 1)))
                    --next;
                const std::string why = "step " + std::to_string(step) + " has to be done again";
                return next->isHeld && next + 1 != clip.moves.end() ? heldFor(*(next + 1), *next, why)
                                                                    : TutorClip{why, {*next}, {}};
            }
        }
        return {};
    }

    TutorClip shown(const ClipMove& goal) const {
        const Deed& first = chain.front();
        const ClipMove next = chain.size() > 1 ? chain[1].move : goal;
        std::string why = goal.part ? "it has to make way" : "the step asks that, too";
        if (isBeginning) why += ", and what then helps isn't known";
        if (!first.isHeld || !next.part || next.part->way().goesAlone(next.leg))
            return {why, {first.move}, {}};
        return heldFor(next, first.move, why);
    }

    // One hand is enough up to where the other one is needed.
    TutorClip heldFor(const ClipMove& next, ClipMove hold, const std::string& why) const {
        if (const auto alone = asFarAsItGoes(next)) return {why, {*alone}, {}};
        hold.isHeld = true;
        return {why, {hold, next}, {}};
    }

    // Where that part can go on its way, and stays, before another hand has to hold something for it.
    std::optional<ClipMove> asFarAsItGoes(const ClipMove& next) const {
        if (next.part->way().current().isLoose) return std::nullopt;
        const Legs& legs = next.part->way();
        std::vector<const Transition*> all = legs.route(legs.current().number, next.leg);
        while (all.size() > 1) {
            all.pop_back();
            for (const float fraction : {1.0f, -1.0f}) {
                const ClipMove part{.part = next.part, .leg = all.back()->to, .fraction = fraction};
                const std::vector<Legs::Place> places = legs.wayTo(legs.place(), part.leg, fraction);
                const bool stays = legs.wayToRest(places.back()).back().leg->number == part.leg;
                if (stays && detour.hindrancesTo(part) == 0) return part;
            }
        }
        // On the leg on which it stands there may be some way left.
        const std::vector<Legs::Place> ahead = legs.wayTo(legs.place(), next.leg, -1);
        if (ahead.size() < 2) return std::nullopt;
        const Legs::Place here = ahead[0], exit = ahead[1];
        const bool isOnWay = exit.leg == here.leg && std::abs(exit.fraction - here.fraction) > kHandNudges;
        const Legs::Place rest = legs.wayToRest(exit).back();
        if (!isOnWay || rest.leg != exit.leg || std::abs(rest.fraction - exit.fraction) > kHandNudges)
            return std::nullopt;
        const ClipMove part{.part = next.part, .leg = here.leg->number, .fraction = exit.fraction};
        return detour.hindrancesTo(part) == 0 ? std::optional(part) : std::nullopt;
    }

    // Finds the shortest chain after which the goal can be done, if one is known; with what was in vain only
    // where nothing else leads there.
    bool findsChain(bool alsoInVain) {
        constexpr size_t kLongest = 6;
        triesAgain = alsoInVain;
        looks = 0;
        const std::vector<Deed> goal = wanted;
        for (size_t most = 1; most <= kLongest && looks < kMostLooks; ++most) {
            if (leadsOn(most)) return true;
            wanted = goal;
        }
        return false;
    }

    // Does what helps the last of those wanted, then that, and so on, until the first one can be done.
    bool leadsOn(size_t most) {
        const Deed its = wanted.back();
        if (missing(its) == 0) return wanted.size() == 1 || does(its, most);
        if (wanted.size() > most || ++looks > kMostLooks) return false;
        if (wanted.size() == 1 && !chain.empty() && isFreedByItsHand(its)) return true;
        const std::vector<Deed> helpers = helping(its);
        if (helpers.empty() && wanted.size() > 1) return pressesButtonOf(*its.move.part);
        if (helpers.empty() && !chain.empty()) {
            knowsBeginning = true;
            return isBeginning;
        }
        for (const Deed& helper : helpers) {
            const auto isSame = [&](const Deed& one) {
                return std::tie(one.move.part, one.move.leg, one.move.fraction) ==
                       std::tie(helper.move.part, helper.move.leg, helper.move.fraction);
            };
            if (std::ranges::any_of(wanted, isSame)) continue;
            wanted.push_back(helper);
            if (leadsOn(most)) return true;
            wanted.pop_back();
        }
        return false;
    }

    // Nothing else is known to free that part: this press is taken for the whole chain.
    bool pressesButtonOf(const DetailController& part) {
        for (const Deed& deed : possible()) {
            if (deed.move.part->frees(deed.move.leg) != &part || missing(deed) > 0) continue;
            chain.push_back(deed);
            chain.back().isHeld = false;
            return true;
        }
        return false;
    }

    // The last of those wanted can be done now: it is, and the search goes on from there.
    bool does(const Deed& its, size_t most) {
        const std::vector<Deed> before = chain;
        wanted.pop_back();
        if (!its.move.part->way().goesAlone(its.move.leg)) {
            chain.push_back(its);
        } else if (!chain.empty()) {
            chain.back().isHeld = false;  // a press sets that free, and it goes
        }
        if (leadsOnAfter(its, most)) return true;
        chain = before;
        wanted.push_back(its);
        return false;
    }

    bool leadsOnAfter(const Deed& its, size_t most) {
        // While these live all is asked as if that had been done: the search goes on inside them.
        const std::deque<Foretold> there = its.asIfDone();
        if (its.isHeld) {  // for the next one
            const Deed next = wanted.back();
            if (missing(next) > 0) return false;
            if (wanted.size() == 1) return true;
            const Legs& legs = its.move.part->way();
            const Foretold letGo(*its.move.part, legs.wayToRest(legs.place()).back(), false);
            return does(next, most - 1);
        }
        if (const Stand now = standOf(game); std::ranges::count(been, now) == 0) {
            been.push_back(now);
            const bool leadsThere = leadsOn(most - 1);
            been.pop_back();
            return leadsThere;
        }
        return false;
    }

    // How much stands in the way of that now; of the goal also what the step asks besides.
    int missing(const Deed& its) const {
        int count = inTheWayOf(its);
        for (const Condition* condition : unmetFor(its))
            count += condition->missing();
        return count;
    }
    int inTheWayOf(const Deed& its) const {
        // A stop lets a slide go, unless something keeps that up; see lettingGo().
        const DetailController* part = its.move.part;
        if (part && part->isCaughtOpen() && its.move.leg == part->way().first() && its.move.fraction == 0)
            return wouldBeCaughtAgain(game);
        return detour.hindrancesTo(its.move) + (its.move.part && wouldEndGame(its));
    }
    std::vector<const Condition*> unmetFor(const Deed& its) const {
        std::vector<const Condition*> all;
        if (wanted.front().move != its.move) return all;
        for (const Condition& condition : asked)
            if ((!its.move.part || condition.looksAt() != its.move.part) && !condition())
                all.push_back(&condition);
        return all;
    }

    // It would fire a shot where none is wanted, or do a step too early.
    bool wouldEndGame(const Deed& its) const {
        if (its.move.part->isTrigger() && isLoaded()) return true;
        const int now = wrongSteps();
        return its.askAfter([this] { return wrongSteps(); }) > now;
    }
    bool isLoaded() const {
        const auto strikesNothing = [](const DetailController* part) {
            return part->isHeldBySear() && part->fallsFromSear() && !part->wouldStrike();
        };
        return std::ranges::any_of(game.details, &DetailController::isLive) &&
               std::ranges::none_of(game.details, strikesNothing);
    }
    // So many are done too early: the next one, or later ones.
    int wrongSteps() const {
        const Steps& steps = game.stepsOf(game.isDetachingGame());
        const int next = game.progress_step + 1;
        const std::vector<Condition> kept =
            next <= steps.count() && steps.isDone(next) ? game.keptInNextStep() : std::vector<Condition>();
        int wrong = !std::ranges::all_of(kept, [](const Condition& holds) { return holds(); });
        for (int step = next + 1; step <= steps.count(); ++step)
            wrong += steps.isDone(step);
        return wrong;
    }

    // What other parts may do that helps that one, the best first.
    std::vector<Deed> helping(const Deed& its) const {
        const int inTheWay = inTheWayOf(its);
        const std::vector<const Condition*> unmet = unmetFor(its);
        const auto helps = [&] {
            return std::ranges::any_of(unmet, [](const Condition* condition) { return (*condition)(); }) ||
                   inTheWayOf(its) < inTheWay;
        };
        std::vector<const Condition*> met;
        for (const Condition& condition : asked) {
            const DetailController* part = condition.looksAt();
            if (condition() && !(part && game.tutor_animation->isInClip(*part))) met.push_back(&condition);
        }
        const auto breaksOrder = [&] {
            return !std::ranges::all_of(met, [](const Condition* condition) { return (*condition)(); });
        };
        std::vector<Deed> all;
        for (Deed& deed : possible()) {
            const bool isInVain =
                !triesAgain && std::ranges::count(detour.inVain, endOf(deed.move)) >= kTries;
            if (deed.move.part == its.move.part || isInVain || !deed.askAfter(helps)) continue;
            deed.breaksOrder = deed.askAfter(breaksOrder);
            deed.missing = deed.askAfter([&] { return missing(its); });
            // While that is held no other part can help, too.
            if (deed.isHeld && deed.missing > 0) continue;
            all.push_back(std::move(deed));
        }
        // What lies off the weapon goes on before anything is shut over it, and nothing is left half-way off.
        const auto isHalfWay = [](const Deed& deed) {
            const Legs& legs = deed.move.part->way();
            const Leg* end = deed.ends.empty() ? nullptr : deed.ends.front().second.leg;
            return end && legs.comesOff() && !end->isLoose && end->number != legs.first();
        };
        const auto rank = [&](const Deed& deed) {
            return std::tuple(deed.breaksOrder, deed.missing, deed.isHeld, isHalfWay(deed),
                              !liesLoose(*deed.move.part));
        };
        std::ranges::stable_sort(all, {}, rank);
        return all;
    }
    // The hand that pulls at a magazine presses its catch, too.
    bool isFreedByItsHand(const Deed& its) const {
        const DetailController* part = its.move.part;
        const std::vector<Deed> all = part ? possible() : std::vector<Deed>();
        const bool isAllButThat = missing(its) == 1 && inTheWayOf(its) == 1;
        return std::ranges::any_of(all, [&](const Deed& hold) {
            if (isAllButThat && hold.move.part->frees(hold.move.leg) == part) return true;
            return hold.isHeld && part->isFreedBy(*hold.move.part) && !part->isTakenBy(*hold.move.part) &&
                   hold.askAfter([&] { return missing(its); }) == 0;
        });
    }

    // ---- What hands can do ----

public:
    // What frees a slide that is to move and is caught open: its stop, or the slide itself, drawn on.
    std::optional<ClipMove> lettingGo(const ClipMove& home) const {
        const bool isDrawn = home.fraction > 0.5f;  // and only then let go, which frees it from most stops
        if (!home.part || !home.part->isCaughtOpen() || wouldBeCaughtAgain(game) ||
            (!isDrawn && !ClipProgress::leadsForward(home)))
            return std::nullopt;
        for (DetailController* part : game.details) {
            const SlideRest* stop = part->slideRest();
            if (!stop) continue;
            const bool isToBePushed = stop->letsSlideGo() && (!isDrawn || stop->staysUp());
            if (isToBePushed && part->object->layer() == Layer::touchable)
                return ClipMove{.part = part, .leg = part->way().first()};
        }
        return isDrawn ? std::nullopt
                       : std::optional(ClipMove{.part = home.part, .leg = home.leg, .fraction = 1});
    }

private:
    std::vector<Deed> possible() const {
        std::vector<Deed> all;
        for (DetailController* part : game.details) {
            // Cartridges go through a port, but no hand leads them there.
            const bool isPort = dynamic_cast<const CartridgePort*>(part);
            if (!part->way().isEmpty() && part->object->isActive() && game.isForFingers(*part) && !isPort)
                addMovesOf(*part, all);
        }
        addDrawOfBolt(all);
        return all;
    }

    void addMovesOf(DetailController& part, std::vector<Deed>& all) const {
        constexpr float kSame = 1e-3f;
        const Legs& legs = part.way();
        const Legs::Place here = legs.place();
        const size_t first = all.size();
        const auto isSame = [](Legs::Place one, Legs::Place other) {
            return one.leg == other.leg && std::abs(one.fraction - other.fraction) < kSame;
        };
        // Held there it doesn't stay, but comes off.
        const auto worksOut = [&](const Leg& leg) {
            return !leg.heldSprings.empty() &&
                   std::ranges::any_of(legs.transitions(), [&](const Transition& next) {
                       return next.from == leg.number && legs.at(next.to)->isLoose && legs.isAllowed(next);
                   });
        };
        for (ClipMove& move : movesOf(part)) {
            move.isExact = part.isAsGoodAsOn(move.leg);
            const std::vector<Legs::Place> places = legs.wayTo(here, move.leg, move.fraction);
            if (places.empty()) continue;
            const Legs::Place held = places.back(), rest = legs.wayToRest(held).back();
            if (isSeared(part, *rest.leg)) continue;
            const auto add = [&](Legs::Place end, bool isHeld) {
                const Deed deed{move, {{&part, end}}, isHeld};
                const auto known = std::find_if(
                    all.begin() + static_cast<std::ptrdiff_t>(first), all.end(), [&](const Deed& other) {
                        return other.isHeld == isHeld && isSame(other.ends.front().second, end);
                    });
                if (known == all.end()) {
                    all.push_back(deed);
                } else if (end.leg->number == move.leg && end.leg->number != known->move.leg) {
                    *known = deed;  // it doesn't only lead near that, and slips in
                }
            };
            if (!isSame(rest, here)) add(rest, false);
            // A button has one leg, and is pressed to the end of that. What else has one, as a barrel that
            // recoils, moves with the part that it holds.
            const bool isPressed =
                legs.movesWhenHeld() && legs.all().size() == 1 && held.fraction > here.fraction;
            if ((held.leg != here.leg || isPressed) && !isSame(held, rest) && !worksOut(*held.leg))
                add(held, true);
        }
        if (!part.isTrigger() || liesApart(part)) return;
        // A pull lets fall what a sear holds.
        Deed pull{{.part = &part, .leg = Trigger::pulled}};
        for (DetailController* other : game.details) {
            if (other->isHeldBySear() && other->fallsFromSear())
                pull.ends.push_back({other, {other->way().at(other->way().first()), 0}});
        }
        if (!pull.ends.empty()) all.push_back(std::move(pull));
    }

    // A hand that draws the bolt back leaves it on its sear, or cocks what no finger reaches; and it throws
    // out what is in the chamber.
    void addDrawOfBolt(std::vector<Deed>& all) const {
        const FeedingEmmiter* cartridge = game.BulletEmmiterObj;
        if (!cartridge) return;
        Breech& bolt = *cartridge->slide;
        DetailController& slide = bolt.part();
        const Legs::Place atRear{slide.way().isEmpty() ? nullptr : slide.way().at(slide.way().first()), 1};
        for (const DetailController* part : game.details) {
            // A stop catches it there.
            const SlideRest* stop = part->slideRest();
            const auto isLifted = [&] { return stop->isLiftedByOthers(); };
            if (stop && atRear.leg && stop->awaited() == &slide && Foretold::ask(isLifted, slide, atRear))
                all.push_back(
                    {{.part = &slide, .leg = atRear.leg->number, .fraction = 1}, {{&slide, atRear}}});
        }
        const std::vector<ClipMove> toFire = game.tutor_animation->clipToFire().moves;
        const auto drawn =
            std::ranges::find_if(toFire, [](const ClipMove& move) { return move.fraction > 0.5f; });
        if (drawn == toFire.end() || !ClipProgress::canGoNow(*drawn) || bolt.part().isOff()) return;
        Deed draw{*drawn};
        if (bolt.waitsOpen() && !bolt.part().isHeldBySear())
            draw.ends.push_back({&bolt.part(), {bolt.part().way().at(OpenBolt::onSear), 0}});
        for (DetailController* part : game.details) {
            if (!part->fallsFromSear() || part->isHeldBySear() || game.isForFingers(*part)) continue;
            draw.ends.push_back({part, cockedPlaceOf(*part)});
        }
        // With nothing that feeds the next one the chamber stays clear.
        const bool staysClear = bolt.waitsOpen() || !cartridge->source() || cartridge->isSourceEmpty();
        if (staysClear && cartridge->foundIn() != BulletEmmiter::emmited) {
            draw.cartridge = cartridge;
            draw.cartridgeThen = BulletEmmiter::emmited;
        }
        if (!draw.ends.empty() || draw.cartridge) all.push_back(std::move(draw));
    }

    const Detour& detour;
    const GameController& game;
    std::vector<Condition> asked;  // by the step, besides
    std::vector<Deed> wanted;      // each for the one before it; the first is the goal
    std::vector<Deed> chain;       // done so far
    std::vector<Stand> been;
    int looks = 0;
    bool triesAgain = false;      // what was in vain
    bool knowsBeginning = false;  // some chain ended where nothing more is known to help
    bool isBeginning = false;     // ... and such a one will do, as none leads all the way
};

// What brings a cartridge into the chamber again, where the next step wants one there and the magazine still
// holds one: that is pushed home, and the slide let go or drawn.
static std::optional<ClipMove> loadingAgain(const GameController& game) {
    constexpr float kDrawn = 0.95f;  // a counterweight stops some before the end
    const FeedingEmmiter* cartridge = game.BulletEmmiterObj;
    const auto isMissed = [&](const Condition& wanted) { return wanted.looksAt() == cartridge && !wanted(); };
    if (!cartridge || cartridge->state != BulletEmmiter::emmited ||
        std::ranges::none_of(game.wantedInNextStep(), isMissed))
        return std::nullopt;
    DetailController& slide = cartridge->slide->part();
    if (cartridge->source()) {
        const ClipMove home{.part = &slide, .leg = slide.way().first(), .fraction = 0};
        return cartridge->isSourceEmpty() ? std::nullopt
               : slide.isCaughtOpen()
                   ? std::optional(home)
                   : std::optional(ClipMove{.part = &slide, .leg = home.leg, .fraction = kDrawn});
    }
    const auto magazine = std::ranges::find_if(game.details, [](const DetailController* part) {
        return part->supply() && !part->supply()->isEmpty();
    });
    if (magazine == game.details.end()) return std::nullopt;
    return ClipMove{.part = *magazine, .leg = (*magazine)->way().first()};
}

// A trigger drops nothing under a slide that is caught open, and that doesn't come off forwards from there.
static std::optional<ClipMove> closingFor(const GameController& game, const ClipMove& wanted) {
    DetailController* slide = game.BulletEmmiterObj ? &game.BulletEmmiterObj->slide->part() : nullptr;
    if (!slide || !slide->isCaughtOpen() || !game.BulletEmmiterObj->slide->isSprung() ||
        wouldBeCaughtAgain(game))
        return std::nullopt;
    const TutorClip clip = game.tutor_animation->clipAfter(game.progress_step, game.isDetachingGame());
    const auto needsItShut = [&](const ClipMove& move) {
        return move.part->isTrigger() || (move.part == slide && ClipProgress::leadsForward(move));
    };
    // An earlier step may have left it open on purpose.
    const auto isLeftOpen = [&](const TutorClip& done) {
        return std::ranges::any_of(done.moves,
                                   [&](const ClipMove& move) { return move.part == slide && move.stays; });
    };
    const bool isLater =
        wanted.part != slide && std::ranges::any_of(clip.moves, needsItShut) &&
        std::ranges::none_of(game.tutor_animation->clipsFor(game.isDetachingGame()), isLeftOpen);
    return isLater ? std::optional(ClipMove{.part = slide, .leg = slide->way().first(), .fraction = 1})
                   : std::nullopt;
}

TutorClip Detour::before(const ClipMove& wanted) const {
    if (const auto brought = wanted.part ? wanted.part->broughtIntoReachBy() : std::nullopt)
        return {"that brings the part into reach", {*brought}, {}};
    const auto loading = loadingAgain(game);
    const auto closing = loading ? std::nullopt : closingFor(game, wanted);
    if (closing)
        return {"the slide is caught open", {Search(*this).lettingGo(*closing).value_or(*closing)}, {}};
    const ClipMove goal = loading ? *loading : wanted;
    if (const auto freed = Search(*this).lettingGo(goal)) return {"the slide is caught open", {*freed}, {}};
    const TutorClip first = Search(*this).before(goal);
    if (first.moves.empty())
        return loading ? TutorClip{"a cartridge has to be in the chamber", {*loading}, {}} : first;
    const auto freed = Search(*this).lettingGo(first.moves.front());
    return freed ? TutorClip{first.name, {*freed}, {}} : first;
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

Detour::End Detour::endOf(const ClipMove& move) {
    const Legs& legs = move.part->way();
    const std::vector<Legs::Place> places = legs.wayTo(legs.place(), move.leg, move.fraction);
    const Leg* end = places.empty() ? nullptr : legs.wayToRest(places.back()).back().leg;
    return {move.part, end, move.fraction > 0.5f && end == &legs.current()};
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
    const Legs& way = move.part->way();
    const auto isCatch = [&](const DetailController* part) {
        return part->handsOnTo() == move.part && game.hindrancesFor(*part) == 0 &&
               !dynamic_cast<const FallingInsert*>(part);  // which lies inside
    };
    // A hand on its catch has it, too, and takes it out of where nobody could grasp it.
    const bool isHeldByCatch = std::ranges::any_of(game.details, isCatch);
    int barred = Foretold::ask([&] { return game.hindrancesFor(*move.part); }, *move.part, way.place(),
                               isHeldByCatch || move.part->touchedDown);
    if (isHeldByCatch) barred %= Condition::kNoWay;
    return (way.goesAlone(move.leg) ? 0 : barred) + way.hindrancesTo(move.leg, move.fraction) +
           move.part->stopsOnWayTo(move.leg) + isSeared(*move.part, *way.at(move.leg));
}

bool Detour::needsOtherSide(const ClipMove& move) const {
    return hindrancesTo(move) < hindrancesHere(move);
}
