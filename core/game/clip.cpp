/*
 * Reads a tutorial step from text, tells moves as text again and cuts a clip into single actions.
 * parse splits at the first colon into name and moves, and the moves at semicolons; readManner
 * takes what follows the leg. A bad move ends the reading, and the clip comes back as far as it
 * got, with the reason in `mistake`.
 */
#include "core/game/clip.h"

#include <sstream>

#include "core/parts/legs.h"
#include "engine/scene/scene.h"

namespace {

std::string trimmed(const std::string& text) {
    const size_t first = text.find_first_not_of(' ');
    if (first == std::string::npos) return {};
    return text.substr(first, text.find_last_not_of(' ') - first + 1);
}

// "50%".
bool isPercentage(const std::string& word) {
    // The first character that is no digit has to be the last one. "%" alone is too short, so
    // std::stof gets at least one digit; "12.5%" is refused.
    return word.size() > 1 && word.find_first_not_of("0123456789") == word.size() - 1 && word.back() == '%';
}

// How far it goes, and whether it is let go there. Gives back the first word that tells nothing, if one does.
std::string readManner(std::istream& words, ClipMove& move) {
    for (std::string word; words >> word;) {
        if (word == "held") {
            move.isHeld = true;
        } else if (word == "stays") {
            move.stays = true;
        } else if (isPercentage(word)) {
            move.fraction = std::stof(word) / 100;
        } else {
            return word;
        }
    }
    return {};
}

}  // namespace

TutorClip TutorClip::parse(const Scene& scene, const std::string& text, std::string& mistake) {
    const size_t colon = text.find(':');
    TutorClip clip;
    // Without a colon the whole text is the name, and the clip ends with the mistake that it has
    // no moves.
    clip.name = trimmed(text.substr(0, colon));
    std::istringstream moves(colon == std::string::npos ? "" : text.substr(colon + 1));
    for (std::string line; std::getline(moves, line, ';');) {
        ClipMove move;
        std::istringstream words(line);
        std::string name, to, leg;
        words >> name;
        if (name == "with") {
            const auto find = [&](const std::string& called) {
                Object* object = scene.find(trimmed(called));
                // Reading goes on after this mistake, with null in the list for what wasn't found.
                if (!object) mistake = "nothing here is called '" + trimmed(called) + "'";
                return object;
            };
            for (std::string shown; std::getline(words, shown, ',');) {
                const std::string ledBy = " led by ";
                const size_t at = shown.find(ledBy);
                const bool isLed = at != std::string::npos;
                clip.shownToo.push_back(
                    {find(shown.substr(0, at)), isLed ? find(shown.substr(at + ledBy.size())) : nullptr});
            }
            continue;
        }
        words >> to >> leg;
        const Object* object = scene.find(name);
        move.part = object ? object->get<DetailController>() : nullptr;
        if (!move.part || to != "to") {
            mistake = "'" + trimmed(line) + "' is no move: \"part to leg\"";
            return clip;
        }
        const Leg* target = move.part->way().at(leg);
        if (!target) {
            mistake = "'" + name + "' has no leg called '" + leg + "'";
            return clip;
        }
        move.leg = target->number;
        if (const std::string word = readManner(words, move); !word.empty()) {
            mistake = "'" + trimmed(line) + "': a move doesn't end with '" + word + "'";
            return clip;
        }
        if (!clip.moves.empty()) {
            const ClipMove& before = clip.moves.back();
            // In "slide to open held; slide to closed" both moves are thing 0, as the hand keeps
            // the slide. Had it let go, or taken another part, the second would be thing 1.
            move.thing = before.thing + (before.isHeld && before.part == move.part ? 0 : 1);
        }
        clip.moves.push_back(move);
    }
    if (clip.moves.empty() && mistake.empty()) mistake = "'" + text + "' has no moves";
    return clip;
}

// Tells part and leg only: percentages, "held" and "stays" are left out.
std::string TutorClip::told(const std::vector<const ClipMove*>& moves) {
    std::string all;
    for (const ClipMove* move : moves)
        all += (all.empty() ? "" : "; ") + move->part->object->name + " to " +
               move->part->way().at(move->leg)->name;
    return all;
}

std::vector<TutorClip> TutorClip::actions() const {
    std::vector<TutorClip> all;
    bool isNew = true;
    for (const ClipMove& move : moves) {
        if (isNew) all.push_back({name, {}, shownToo});
        all.back().moves.push_back(move);
        // A held move leaves its action open for the next one: a held, b, c become a with b, and
        // then c.
        isNew = !move.isHeld;
    }
    return all;
}
