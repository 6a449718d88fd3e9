#include "core/game/tutor_text.h"

#include "catalogue/game_start.h"
#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "core/parts/legs.h"
#include "engine/scene/object.h"

static constexpr std::string_view kSentenceEnd = ". ";

void TutorText::read(int step, bool isDetaching, bool isTurnedOver) {
    if (told == Told{step, isDetaching, isTurnedOver}) return;
    told = {step, isDetaching, isTurnedOver};
    const auto kind = isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach;
    sentences = sentencesOf(
        i18nController::GetWeaponTutors(PrefsController::currentWeapon, kind, step, isTurnedOver));
    marked.reset();
}

std::string TutorText::shown() const {
    std::string text;
    for (size_t i = 0; i < sentences.size(); ++i)
        text += !marked || i == *marked ? sentences[i] : "<color=#a09a90>" + sentences[i] + "</color>";
    return text;
}

std::string TutorText::standingOut() const {
    std::string text;
    for (size_t i = 0; i < sentences.size(); ++i)
        text += !marked || i == *marked ? sentences[i] : "";
    return text;
}

bool TutorText::goesOnFromAnother() const {
    return marked && i18nController::GoesOnFromAnother(standingOut());
}

std::string TutorText::alone() const {
    std::string sentence = standingOut();
    if (marked && sentence.ends_with(kSentenceEnd)) sentence.resize(sentence.size() - kSentenceEnd.size());
    return sentence;
}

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
    const std::string how = legs.current().isLoose     ? "fitted"
                            : target.isLoose           ? "removed"
                            : move.part->isPressed()   ? "pressed"
                            : move.turnedOn != Vec3(0) ? "turned"
                            : isInNotch                ? "turned"
                            : !slidesThere             ? target.name
                            : move.fraction > 0        ? "drawn"
                                                       : "home";
    return i18nController::GetTutorDetour(PrefsController::currentWeapon, move.part->object->name, how);
}
