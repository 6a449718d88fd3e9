/*
 * Leads the user through a tutorial: it plays the clip of the next step, tells its text, and puts
 * moves in front when something else has to be done before. show() takes the number of steps done
 * and either leads home what is left of the last clip or goes to begin(), which plays the next
 * one. frameUpdate() then runs the player, notes what hands have done, and lets helpOn() look for
 * trouble now and then. The clip in showing and the moves led first, kept by the player, decide
 * together what tell() says.
 */
#include "core/game/tutorial_animation_controller.h"

#include <algorithm>
#include <utility>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "core/game/detour.h"
#include "core/game/game_controller.h"
#include "core/game/gui_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/loose_parts.h"
#include "core/parts/root_detail.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"
#include "engine/scene/sight.h"

COMPONENT(TutorialAnimationController);

namespace {

const std::string kToFire = "to fire: ";

// What is held already needs no second finger.
const ClipMove* firstToDo(const std::vector<const ClipMove*>& moves) {
    // It is passed over only while a hand is on the part and the part is where the move wants it.
    // Once let go, it is to be done again.
    const auto isHeld = [](const ClipMove* move) {
        return move->isHeld && move->part->touchedDown && ClipProgress::isThereNow(*move);
    };
    const auto found = std::ranges::find_if_not(moves, isHeld);
    return found == moves.end() ? nullptr : *found;
}

bool leadsToSame(const ClipMove& one, const ClipMove& other) {
    constexpr float kDrawnBack = 0.9f;  // a clip may stop a little before the end
    if (one.part != other.part || one.leg != other.leg) return false;
    const Legs& legs = one.part->way();
    const auto endOf = [&](const ClipMove& move) {
        const std::vector<Legs::Place> places = legs.wayTo(legs.place(), move.leg, move.fraction);
        return places.empty() ? Legs::kAtRest : places.back().fraction;
    };
    // Ends of 0.93 and 1 are the same, as both lie beyond 0.9; 0.5 and 1 are not. A move with no
    // way left to go counts as ending at rest.
    return endOf(one) == endOf(other) || std::min(endOf(one), endOf(other)) > kDrawnBack;
}

// It has a second place on the weapon, and is no longer on its way to that one: it would have to come off.
bool sitsElsewhere(const Legs& legs, int leg) {
    const std::vector<const Transition*> route = legs.route(legs.current().number, leg);
    // A part that is loose already doesn't count, though its route may pass through loose legs.
    return !legs.current().isLoose &&
           std::ranges::any_of(route, [&](const Transition* way) { return legs.at(way->to)->isLoose; });
}

}  // namespace

TutorialAnimationController::TutorialAnimationController() = default;
TutorialAnimationController::~TutorialAnimationController() = default;

void TutorialAnimationController::check(const Complaint& report) {
    const auto look = [&](const std::string& text) {
        std::string mistake;
        TutorClip::parse(object->scene(), text, mistake);
        if (!mistake.empty()) report(mistake);
    };
    std::ranges::for_each(clips, look);
    // The same prefix is put before it in clipToFire(), so what is checked is what will be parsed
    // there.
    if (!toFire.empty()) look(kToFire + toFire);
    game = object->scene().findOne<GameController>();
    if (!game) return;
    game->describeOnce();
    for (const bool isDetaching : {true, false}) {
        const Steps& steps = game->stepsOf(isDetaching);
        for (int step = 1; step <= steps.count(); ++step) {
            const std::string wanted = steps.clipOf(step);
            if (clipNamed(wanted).moves.empty())
                report("no clip shows step " + std::to_string(step) + ": none is called '" + wanted + "'");
        }
    }
}

void TutorialAnimationController::onStart() {
    game = object->scene().findOne<GameController>();
    // begin() and helpOn() use the detour without asking whether it is there, so this has to run
    // before them.
    detour = std::make_unique<Detour>(*game);
}

void TutorialAnimationController::play(const TutorClip& clip) {
    showing = clip;
    // Cleared with each clip; who plays one to lead home has to set it again afterwards.
    leadsHome = false;
    player.play(showing, ghostMaterial);
}

void TutorialAnimationController::show(int step) {
    // Taken before asked is overwritten. When the count stays or falls, nothing is led home and
    // the step begins at once.
    const bool hasCountedMore = step > asked;
    // The next one may be done before what is left of the last one.
    if (!isLeadingHome()) ledHomeAfter = asked;
    asked = step;
    const std::vector<ClipMove> left = hasCountedMore ? leftToLeadHome() : std::vector<ClipMove>();
    if (left.empty()) return begin();
    // The copy keeps all else that belongs to the clip; just its moves are cut down to those left.
    TutorClip home = showing;
    home.moves = left;
    play(home);
    leadsHome = true;
}

void TutorialAnimationController::begin() {
    looksInNeed = 0;
    isToTurn = leadsHome = false;
    tried.reset();
    followed.reset();
    detour->forget();
    // The last one stays until the game is won.
    if (const TutorClip next = clipAfter(game->progress_step, game->isDetachingGame()); !next.moves.empty())
        play(next);
    stepText.read(stepToTell(), game->isDetachingGame(), game->isTurnedOver());
    stepText.mark(std::nullopt);
    tell();
}

int TutorialAnimationController::stepToTell() const {
    // When all steps are done, the text of the last one stays: of 5 steps the number told is at
    // most 4, the steps before the fifth.
    const int last = game->stepsOf(game->isDetachingGame()).count() - 1;
    return isLeadingHome() ? ledHomeAfter : std::min(game->progress_step, last);
}

std::vector<ClipMove> TutorialAnimationController::leftToLeadHome() const {
    constexpr float kNear = 0.02f;
    const std::vector<const ClipMove*> left = player.left();
    std::vector<ClipMove> all;
    for (auto move = left.begin(); move != left.end(); ++move) {
        const DetailController& part = *(*move)->part;
        // If a part moves several times in the clip, just its last move counts, since that says
        // where it ends.
        if (std::find_if(move + 1, left.end(), [&](const ClipMove* later) { return later->part == &part; }) !=
            left.end())
            continue;
        const Legs& legs = part.way();
        const std::vector<Legs::Place> toHome = legs.wayTo(legs.place(), (*move)->leg, (*move)->fraction);
        if (toHome.empty() || sitsElsewhere(legs, (*move)->leg)) continue;
        // How far a lid or tray is lifted keeps nobody.
        if (legs.current().number == (*move)->leg && (*move)->leg != legs.first()) continue;
        const Legs::Place home = toHome.back();
        const auto isHome = [&](const Legs::Place& place) {
            // On the same leg a difference below 0.02 is none, and a part at rest there counts as
            // home whatever the fraction.
            return place.leg == home.leg &&
                   (place.fraction == Legs::kAtRest || std::abs(place.fraction - home.fraction) < kNear);
        };
        // Drawn back it stays where its stop catches it.
        const bool staysThere =
            ((*move)->stays && !part.isCaughtOpen()) || isHome(legs.wayToRest(home).back());
        // A move is left when its end is a place where the part stays, and the part wouldn't come
        // to rest there from where it is now.
        if (staysThere && !isHome(legs.wayToRest(legs.place()).back())) all.push_back(**move);
    }
    return all;
}

bool TutorialAnimationController::hasGoneOn() const {
    if (!game->isDetachingGame()) return false;  // where all has to be home in the end
    const TutorClip next = clipAfter(game->progress_step, game->isDetachingGame());
    return std::ranges::any_of(next.moves, [this](const ClipMove& move) {
        // A part that the clip shown moves as well proves nothing: the hand may still be finishing
        // that.
        return move.part->touchedDown && std::ranges::count(showing.moves, move.part, &ClipMove::part) == 0;
    });
}

void TutorialAnimationController::tell() {
    // The sentence to stand out comes from the move led first if the step asks for that itself,
    // else from the first thing to do in the clip. Only a move that the step doesn't ask for
    // replaces the whole text.
    const std::vector<ClipMove>& first = player.ledFirst();
    // What the step asks for itself has its own sentence, also when that has to be done before another thing.
    std::vector<const ClipMove*> its = player.left();  // where it asks for that twice, the one to come
    // These come after the moves left, so the search finds the one still to come before one that
    // is done.
    for (const ClipMove& move : showing.moves)
        its.push_back(&move);
    const auto own = std::ranges::find_if(
        its, [&](const ClipMove* move) { return !first.empty() && leadsToSame(*move, first.front()); });
    const ClipMove* now = own != its.end() ? *own : firstToDo(player.nextInClip());
    const bool isAllDone = !now && player.left().empty();
    if (isAllDone && game->progress_step == game->stepsOf(game->isDetachingGame()).count()) {
        stepText.markNone();
    } else if (now || isAllDone) {  // between two things to do the hand is still at work
        // A text of one sentence gets no mark, and so all of it stands out.
        stepText.mark(now && stepText.hasSentences() ? std::optional(now->thing) : std::nullopt);
    }
    const bool isTold = first.empty() || own != its.end();
    const std::string told = isToTurn ? TutorText::toldToTurn()
                             : isTold ? stepText.shown()
                                      : TutorText::toldOf(first.front());
    // It is asked in every frame of a tutorial, so the string is set only when it differs.
    if (told != game->guiCtrl->txtTutorHelp->text) game->guiCtrl->setTutorString(told);
}

// Every sixth frame it looks for what keeps the next move from being done. A need has to be found
// in four looks running, 18 frames from the first to the fourth, before anything is led first.
// While a hand holds something the count starts again, and what is led first is dropped once it
// has been done.
void TutorialAnimationController::helpOn() {
    constexpr int kBetween = 6;  // frames: there is time, and much to be asked
    constexpr int kSurely = 4;   // looks: a spring may yet take it away
    const bool isPlaying = game->gameState <= GameController::playing;
    // The counter stands last, so it runs down only while a clip is shown and the game is played.
    if (!isShowing() || !isPlaying || --framesToLook > 0) return;
    framesToLook = kBetween;
    if (game->mtCtrl->holdAnything()) {
        // Whoever moves something knows what he wants, or follows the ghost already.
        looksInNeed = 0;
        isToTurn = false;
        if (std::ranges::all_of(player.ledFirst(), &ClipProgress::isThereNow)) player.leadFirst({});
        return;
    }
    const ClipMove* wanted = firstToDo(player.nextInClip());
    const bool isAllDone = player.left().empty();
    // Shown again the clip would have nothing to show.
    const bool isAllThere = isAllDone && std::ranges::all_of(showing.moves, &ClipProgress::isThereNow);
    TutorClip first = wanted ? detour->before(*wanted) : isAllThere ? detour->toEndStep() : TutorClip();
    if (first.moves.empty() && player.left().size() == 1 && showing.moves.size() > 1) {
        // Another part may have done its share too early, and has to do it again after this one.
        const TutorClip again = detour->beforeLast(*player.left().front());
        const auto isDone = [&](const ClipMove& move) {
            return move.part == again.moves.front().part && ClipProgress::isThereNow(move);
        };
        // isDone reads the first move of again, so the test for an empty clip has to come before
        // it.
        if (!again.moves.empty() && std::ranges::any_of(showing.moves, isDone)) first = again;
    }
    // All done counts as need too, since the step should have been counted by then.
    looksInNeed = !first.moves.empty() || isAllDone ? looksInNeed + 1 : 0;
    const bool isInNeed = looksInNeed >= kSurely;
    // Until the need is sure, what was led first before stays as it is.
    if (!isInNeed && !first.moves.empty()) return;
    const ClipMove* next = first.moves.empty() ? wanted : &first.moves.front();
    isToTurn = next && detour->needsOtherSide(*next);
    // It has been done, and is wanted again.
    if (const auto done = isInNeed ? std::exchange(followed, std::nullopt) : std::nullopt;
        done && !first.moves.empty() && leadsToSame(first.moves.back(), *done))
        return detour->noteInVain(first.moves.front());
    // Asked before first is moved from, as its content can't be relied on afterwards.
    const bool isNoneFirst = first.moves.empty();
    player.leadFirst(std::move(first));
    // Past this point all moves are done, no detour was found, and yet the step goes on: the clip
    // starts anew and the game is asked to count once more.
    if (!isInNeed || !isNoneFirst) return;
    looksInNeed = 0;
    showAnew();
    game->countIfDone();
}

std::string TutorialAnimationController::whyShown() const {
    // Turning comes first, since tell() gives it the same precedence over the text. Both numbers
    // below are of steps done, hence the 1 added.
    if (isToTurn) return "the weapon has to be turned over";
    if (!player.ledFirst().empty()) return player.whyFirst();
    if (isLeadingHome()) return "it is left of step " + std::to_string(ledHomeAfter + 1);
    return "step " + std::to_string(game->progress_step + 1) + " is next";
}

void TutorialAnimationController::showAnew() {
    const bool wasLeadingHome = leadsHome;
    // play() assigns its argument to showing, so it gets a copy and not showing itself. It also
    // clears leadsHome, which is put back after it.
    play(TutorClip(showing));
    leadsHome = wasLeadingHome;
}

void TutorialAnimationController::frameUpdate() {
    if (game->gameState > GameController::playing) return;  // there is a menu before it
    if (!game->isTutorial()) return player.step();
    player.step();
    const std::vector<ClipMove>& first = player.ledFirst();
    // What is held for another part has been done when that has.
    const auto isTouched = [](const ClipMove& move) { return move.part->touchedDown; };
    // The last of the moves is the one remembered, for helpOn() compares it with the last of those
    // it would lead next.
    if (std::ranges::any_of(first, isTouched) && tried != first.back()) {
        tried = first.back();
        triedFrom = tried->part->way().current().number;
    }
    // Leaving the leg it was taken on is enough, even if the part never comes to the goal. From
    // then on followed tells helpOn() that the move has been made.
    if (tried && (ClipProgress::isThereNow(*tried) || tried->part->way().current().number != triedFrom))
        followed = std::exchange(tried, std::nullopt);
    if (isLeadingHome() && (leftToLeadHome().empty() || hasGoneOn())) {
        begin();
        // The player steps again for the new clip, before helpOn() and tell() ask it what is left.
        player.step();
    }
    helpOn();
    if (!isShowing()) return;
    // What is left of the last step is told as that was.
    stepText.read(stepToTell(), game->isDetachingGame(), game->isTurnedOver());
    tell();
}

TutorClip TutorialAnimationController::clipAfter(int step, bool isDetaching) const {
    const Steps& steps = game->stepsOf(isDetaching);
    // The argument is the number of steps done: of 5 steps, 4 gives the clip of the fifth and 5 an
    // empty one.
    return step < steps.count() ? clipNamed(steps.clipOf(step + 1)) : TutorClip();
}

bool TutorialAnimationController::isInClip(const DetailController& part) const {
    const auto isIn = [&](const TutorClip& clip) {
        return std::ranges::count(clip.moves, &part, &ClipMove::part) > 0 ||
               std::ranges::count(clip.shownToo, part.object, &ShownToo::object) > 0;
    };
    return isIn(showing) ||
           (isLeadingHome() && isIn(clipAfter(game->progress_step, game->isDetachingGame())));
}

bool TutorialAnimationController::uses(const DetailController& part) const {
    return std::ranges::count(player.ledFirst(), &part, &ClipMove::part) > 0 ||
           std::ranges::count(showing.moves, &part, &ClipMove::part) > 0;
}

std::optional<int> TutorialAnimationController::legWantedOf(const DetailController& part) const {
    const ClipMove* wanted = firstToDo(player.next());
    return isShowing() && wanted && wanted->part == &part ? std::optional(wanted->leg) : std::nullopt;
}

bool TutorialAnimationController::isToBeHeld(const DetailController& part) const {
    const bool isStep = game->isDetachingGame() || game->isAttachingGame();
    if (!isStep) return false;
    std::vector<ClipMove> moves = player.ledFirst();
    // This is the clip of the step that is next, not showing, which may still be leading home what
    // the last one left.
    const TutorClip clip = clipAfter(game->progress_step, game->isDetachingGame());
    moves.insert(moves.end(), clip.moves.begin(), clip.moves.end());
    return std::ranges::any_of(moves, [&](const ClipMove& move) {
        return move.isHeld && move.part == &part && ClipProgress::isThereNow(move);
    });
}

TutorClip TutorialAnimationController::clipNamed(const std::string& name) const {
    // The clips are parsed at the first question and kept, so later changes to the texts have no
    // effect. Mistakes are dropped here; check() reports them.
    if (parsed.empty()) {
        std::string mistake;
        for (const std::string& text : clips)
            parsed.push_back(TutorClip::parse(object->scene(), text, mistake));
    }
    const auto found =
        std::ranges::find_if(parsed, [&](const TutorClip& clip) { return clip.name.ends_with(name); });
    return found == parsed.end() ? TutorClip() : *found;
}

TutorClip TutorialAnimationController::clipToFire() const {
    std::string mistake;
    return toFire.empty() ? TutorClip() : TutorClip::parse(object->scene(), kToFire + toFire, mistake);
}

bool TutorialAnimationController::isForHands(const DetailController& part) const {
    // It depends on the direction of the game: a part may be moved by hand in taking apart and not
    // in putting together.
    return std::ranges::any_of(clipsFor(game->isDetachingGame()), [&](const TutorClip& clip) {
        return std::ranges::count(clip.moves, &part, &ClipMove::part) > 0;
    });
}

std::vector<TutorClip> TutorialAnimationController::clipsFor(bool isDetaching) const {
    const Steps& steps = game->stepsOf(isDetaching);
    std::vector<TutorClip> all;
    for (int step = 1; step <= steps.count(); ++step)
        all.push_back(clipNamed(steps.clipOf(step)));
    return all;
}
