/*
 * Picks the words that go with the ghosts. read() fetches the text of a step and cuts it into
 * sentences, mark() or markNone() chooses which stands out, and shown() joins them again with the
 * others greyed. A new text clears the mark, so marking has to come after reading. toldOf() is
 * apart from that: it names a single move by a key made from the legs it leads between.
 */
#include "core/game/tutor_text.h"

#include <algorithm>

#include "catalogue/game_start.h"
#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "core/game/clip_progress.h"
#include "core/parts/legs.h"
#include "engine/scene/object.h"

static constexpr std::string_view kSentenceEnd = ". ";

// Towards home, but not all the way: what its leg is called by is told of parts that come from there.
static bool leadsPartlyBack(const ClipMove& move) {
    const Legs& legs = move.part->way();
    if (legs.current().number == move.leg) return move.fraction > 0 && ClipProgress::leadsForward(move);
    const std::vector<const Transition*> home = legs.route(legs.current().number, legs.first());
    const bool isOnWay = std::ranges::count(home, move.leg, &Transition::to) > 0;
    // Fraction 0 on the first leg is all the way home, so that alone doesn't count as partly.
    return isOnWay && (move.leg != legs.first() || move.fraction > 0);
}

void TutorText::read(int step, bool isDetaching, bool isTurnedOver) {
    // The side is compared too, so turning the weapon over fetches the text again. Step -1 at the
    // beginning lets the first reading through.
    if (told == Told{step, isDetaching, isTurnedOver}) return;
    told = {step, isDetaching, isTurnedOver};
    const auto kind = isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach;
    sentences = sentencesOf(
        i18nController::GetWeaponTutors(PrefsController::currentWeapon, kind, step, isTurnedOver));
    marked.reset();
}

std::string TutorText::shown() const {
    std::string text;
    // With three sentences and mark 1 the first and third are grey. Mark 3 fits no index and greys
    // all; no mark greys none.
    for (size_t i = 0; i < sentences.size(); ++i)
        text += !marked || i == *marked ? sentences[i] : "<color=#a09a90>" + sentences[i] + "</color>";
    return text;
}

// The separator stays with the sentence before it, so that joining gives the text back: "Pull it.
// Turn it." becomes "Pull it. " and "Turn it.". A text without one, even an empty one, is a single
// sentence.
std::vector<std::string> TutorText::sentencesOf(const std::string& text) {
    std::vector<std::string> all;
    for (size_t from = 0, end = 0; end != std::string::npos; from = end) {
        end = text.find(kSentenceEnd, from);
        if (end != std::string::npos) end += kSentenceEnd.size();
        all.push_back(text.substr(from, end - from));
    }
    return all;
}

std::string TutorText::toldToTurn() {
    return i18nController::GetTutorDetour(PrefsController::currentWeapon, "", "turnedOver");
}

std::string TutorText::toldOf(const ClipMove& move) {
    const Legs& legs = move.part->way();
    const Leg& target = *legs.at(move.leg);
    const bool slidesThere = target.number == legs.first() && target.turns == Leg::none;
    const bool isInNotch = legs.current().name == "notch";  // a bolt is turned out of that
    const bool isTurned = legs.current().turns != Leg::none && target.turns != Leg::none;
    // The first case that fits wins, so the order matters: a part that comes from a loose leg is
    // "fitted", whatever its target is.
    const std::string how = legs.current().isLoose     ? "fitted"
                            : target.isLoose           ? "removed"
                            : move.part->isPressed()   ? "pressed"
                            : move.turnedOn != Vec3(0) ? "turned"
                            : isInNotch                ? "turned"
                            : leadsPartlyBack(move)    ? (isTurned ? "turned" : "otherwise")
                            : !slidesThere             ? target.name
                            : move.fraction > 0        ? "drawn"
                                                       : "home";
    // A part that comes off is looked up by the leg it leaves, any other by the leg it goes to.
    const DetailController* namesake =
        move.part->namesakeOn(target.isLoose ? legs.current().number : move.leg);
    const DetailController& part = namesake ? *namesake : *move.part;
    return i18nController::GetTutorDetour(PrefsController::currentWeapon, part.object->name, how);
}
