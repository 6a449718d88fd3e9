/*
 * Turns the recorded looks into words about which things sway an answer. causesOf() asks causeOf()
 * about each thing; that one sorts the thing's places by the answers seen there, and namesOf()
 * writes them out.
 */
#include "testing/survey.h"

#include <algorithm>

std::string Survey::causesOf(size_t question, const std::string& besides) const {
    const auto isYes = [question](const auto& one) { return one.answers[question]; };
    const bool isEverYes = std::ranges::any_of(
        looks, [&](const Look& look) { return isYes(look) || std::ranges::any_of(look.changes, isYes); });
    if (!isEverYes) return "never";
    std::string all;
    for (size_t thing = 0; thing < things.size(); ++thing) {
        if (things[thing].name == besides) continue;
        // The looks from aside are asked only when the others show no cause.
        std::string cause = causeOf(question, thing, false);
        if (cause.empty()) cause = causeOf(question, thing, true);
        // The separators around both make it match whole causes only: "not with bolt a" isn't
        // taken as said because "not with bolt ab" is.
        const bool isSaid = ("; " + all + ";").find("; " + cause + ";") != std::string::npos;
        if (!cause.empty() && !isSaid) all += (all.empty() ? "" : "; ") + cause;
    }
    return all;
}

std::string Survey::causeOf(size_t question, size_t thing, bool countsAside) const {
    // Mostly it has none: that is found out first, for there are many looks.
    const auto isSwayed = [&](const Look& look) {
        return (!look.isAside || countsAside) &&
               std::ranges::any_of(look.changes, [&](const Look::Change& change) {
                   return change.thing == thing && change.answers[question] != look.answers[question];
               });
    };
    if (std::ranges::none_of(looks, isSwayed)) return "";
    const size_t count = things[thing].places.size();
    // By place: whether a yes was ever seen there, and whether a no was. A place can have both.
    std::vector<bool> yes(count), no(count);
    for (const Look& look : looks) {
        if (look.isAside && !countsAside) continue;
        const auto note = [&](size_t place, bool answer) { (answer ? yes : no)[place] = true; };
        note(look.places[thing], look.answers[question]);
        // When another thing was moved, this one still stood in its place of the look, so that
        // answer counts for that place.
        for (const Look::Change& change : look.changes)
            note(change.thing == thing ? change.place : look.places[thing], change.answers[question]);
    }
    // Barred places never saw a yes, sure ones never a no. A place that was never tried would be
    // in both, so the looks have to cover all of them.
    std::vector<bool> barred = yes;
    std::vector<bool> sure = no;
    barred.flip();
    sure.flip();
    const std::string& name = things[thing].name;
    const auto some = [](const std::vector<bool>& which) { return std::ranges::count(which, true); };
    if (some(barred) > 0) {
        // The shorter way to say it; of two as short ones what the weapon doesn't show at first.
        const bool isNoAtFirst = barred[looks.front().places[thing]];
        // With two places, one yes and one barred, it says "only with" if the weapon starts in the
        // barred one (0 < 1), else "not with" (1 < 1 fails). Either way it names the place not
        // shown at first.
        const bool isOnly = some(yes) - isNoAtFirst < some(barred);
        return isOnly ? "only with " + name + " " + namesOf(thing, yes)
                      : "not with " + name + " " + namesOf(thing, barred);
    }
    return some(sure) > 0 ? "always with " + name + " " + namesOf(thing, sure) : "at times " + name;
}

std::string Survey::namesOf(size_t thing, const std::vector<bool>& which) const {
    const std::vector<std::string>& places = things[thing].places;
    const auto legOf = [](const std::string& place) { return place.substr(0, place.find(" 0%")); };
    std::string all;
    for (size_t i = 0; i < places.size(); ++i) {
        if (!which[i]) continue;
        const std::string leg = legOf(places[i]);
        // Only a " 0%" end is shortened by legOf, and its " 100%" end has to come right after it.
        // With both marked, "closed 0%" and "closed 100%" become "closed", and the second is
        // skipped.
        const bool isWhole = leg != places[i] && which[i + 1];
        all += (all.empty() ? "" : ", ") + (isWhole ? leg : places[i]);
        i += isWhole;
    }
    return all;
}
