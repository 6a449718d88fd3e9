/*
 * Puts parts and moves into words by looking at where a part is now and where the move takes it.
 * The sentence for a move has to be made before the move is carried out, since the same target
 * reads differently from another place.
 */
#include "core/game/in_words.h"

#include <cctype>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "core/parts/legs.h"
#include "engine/scene/object.h"

std::string nameOf(const DetailController& part, const std::string& language) {
    const Object* named = part.object;
    // A name with a dot belongs to something inside a part, so the nearest ancestor without one
    // gives the name; the topmost object is taken as it is.
    while (named->parent() && named->name.find('.') != std::string::npos)
        named = named->parent();
    return i18nController::GetPartName(PrefsController::nameOf(PrefsController::currentWeapon), named->name,
                                       language);
}

std::string inEnglish(const DetailController& part) {
    std::string name = nameOf(part, "en");
    name[0] = static_cast<char>(std::tolower(static_cast<unsigned char>(name[0])));
    return "the " + name;
}

// "onSear" is "on sear".
static std::string inEnglish(const Leg& leg) {
    std::string words;
    for (const char letter : leg.name) {
        if (std::isupper(static_cast<unsigned char>(letter))) words += ' ';
        words += static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    }
    return words;
}

// The first case that fits wins, so the order matters: a trigger is pulled whatever its leg, and a
// loose part is put in place before its target is looked at.
std::string inEnglish(const ClipMove& move) {
    const std::string part = inEnglish(*move.part);
    const Legs& legs = move.part->way();
    const Leg& target = *legs.at(move.leg);
    const bool slidesAtHome = target.number == legs.first() && target.turns == Leg::none;
    const std::string then = move.isHeld  ? " and hold it there"
                             : move.stays ? " until it is caught there"
                                          : " and let it go";
    if (move.part->isTrigger()) return "pull " + part;
    if (move.onto) return "lay " + part + " on the cartridges";
    if (legs.current().isLoose) return "put " + part + " in its place";
    if (target.isLoose) return "take " + part + " off";
    if (move.isPressed)
        return move.fraction > 0 ? "draw " + part + " right back" + then : "press " + part + " down";
    if (move.turnedOn != Vec3(0)) return "turn " + part + " on";
    // A part with several legs that goes to its first one isn't pressed, but falls through to the
    // cases below.
    if (legs.isPressedIn() && (legs.all().size() == 1 || target.number != legs.first()))
        return "press " + part + (move.isHeld ? then : "");
    // On the first leg the fraction gives the direction: 0.8 is drawn back, 0.2 is pushed home.
    if (slidesAtHome)
        return move.fraction > 0.5f ? "draw " + part + " back" + then : "push " + part + " home";
    if (target.number == legs.current().number && target.turns == Leg::none && move.fraction > 0.5f)
        return "push " + part + " all the way in";
    if (target.name == "attached") return "push " + part + " home";
    return "move " + part + " to '" + inEnglish(target) + "'" + (move.isHeld ? then : "");
}
