#include "core/parts/condition.h"

#include <algorithm>
#include <limits>

#include "core/parts/legs.h"

Condition::Condition(const DetailController* itsPart, Fit isFitting, Words itsWords, bool holdsIfMissing)
    : fits(std::move(isFitting)), part(itsPart), isPartMissing(!itsPart), words(std::move(itsWords)) {
    test = [itsPart, holdsIfMissing, isRight = fits] {
        return itsPart ? isRight(itsPart->foundIn()) : holdsIfMissing;
    };
}

bool Condition::operator()() const {
    const auto holds = [](const Condition& one) { return one(); };
    if (members.empty()) return !test || test();
    return isOneEnough ? std::ranges::any_of(members, holds) : std::ranges::all_of(members, holds);
}

std::string Condition::told() const {
    if (field) return isNegated ? (!*field).told() : field->told();
    if (!members.empty()) {
        // Of several that must all hold, what is told is what doesn't.
        const bool areAllAlike = isOneEnough || std::ranges::all_of(members, [&](const Condition& one) {
                                     return one() == members.front()();
                                 });
        std::string all;
        for (const Condition& one : members) {
            if (areAllAlike || !one())
                all += (all.empty() ? "" : isOneEnough ? " or " : " and ") + one.told();
        }
        return all;
    }
    const std::string said = words ? words(isNegated) : "";
    if (part) return part->object->name + (isNegated ? " must not be " : " must be ") + said;
    return isNegated ? "not: " + said : said;
}

int Condition::missing(const DetailController* given) const {
    if (field) return isNegated ? (!*field).missing(given) : field->missing(given);
    if ((*this)()) return 0;
    if (members.empty()) return part && part == given ? kNoWay : 1;
    int least = std::numeric_limits<int>::max(), sum = 0;
    for (const Condition& one : members) {
        const int its = one.missing(given);
        least = std::min(least, its);
        sum += its;
    }
    return isOneEnough ? least : sum;
}

Condition Condition::without(const std::function<bool(const DetailController&)>& isOfKind) const {
    if (part && isOfKind(*part)) return Condition();
    if (members.empty()) return *this;
    Condition rest = *this;
    for (Condition& one : rest.members)
        one = one.without(isOfKind);
    const size_t askedBefore = members.size();
    std::erase_if(rest.members, [](const Condition& one) { return !one.isAsked(); });
    const bool holds = rest.members.empty() || (isOneEnough && rest.members.size() < askedBefore);
    return holds ? Condition() : rest;
}

std::optional<bool> Condition::allows(const DetailController& one, int state) const {
    if (part == &one) return fits(state);
    std::optional<bool> all;
    for (const Condition& member : members) {
        if (const auto its = member.allows(one, state); its && (!all || *its == isOneEnough)) all = its;
    }
    return all;
}

std::string Condition::mistake() const {
    const bool asksInVain = part && part->standing() == DetailController::stateless;
    return asksInVain ? "it is asked for the state of '" + part->object->name + "', which tells none" : "";
}

bool Condition::comesTrue(const DetailController& changed, int before) const {
    if (part == &changed) return fits(part->standing()) && !fits(before);
    return isOneEnough &&
           std::ranges::any_of(members, [&](const Condition& one) { return one.comesTrue(changed, before); });
}

Condition Condition::operator!() const {
    if (!isAsked()) return never;
    Condition opposite = *this;
    opposite.isNegated = !isNegated;
    opposite.isOneEnough = !members.empty() && !isOneEnough;
    for (Condition& one : opposite.members)
        one = !one;
    if (test) opposite.test = [isRight = test] { return !isRight(); };
    if (fits) opposite.fits = [isRight = fits](int state) { return !isRight(state); };
    return opposite;
}

Condition Condition::operator&&(const Condition& other) const {
    Condition both;
    both.members = {*this, other};
    return both;
}

Condition Condition::operator||(const Condition& other) const {
    Condition either;
    either.members = {*this, other};
    either.isOneEnough = true;
    return either;
}

Condition off(const DetailController* part) {
    return Condition(
        part, [part](int state) { return part->isOffIn(state); }, [](bool) { return "off"; }, true);
}

Condition in(const DetailController* part) {
    return Condition(
        part, [part](int state) { return state == part->home(); }, [](bool) { return "in"; });
}

Condition is(const DetailController* part, std::vector<int> states) {
    const auto fits = [states](int state) {
        return std::find(states.begin(), states.end(), state) != states.end();
    };
    const auto names = [part, states](bool) {
        std::string all;
        for (const int state : states)
            all += (all.empty() ? "'" : " or '") + part->stateName(state) + "'";
        return all;
    };
    return Condition(part, fits, names);
}

Condition any(const DetailController* part) {
    return Condition(
        part, [](int) { return true; }, [](bool) { return "any"; }, true);
}

Condition held(const DetailController* part) {
    return Condition([part] { return part && part->touchedDown; },
                     "a finger must hold " + (part ? part->object->name : "what is missing"));
}

Condition later(const Condition& field) {
    Condition asked;
    asked.test = [&field] { return field(); };
    asked.field = &field;
    return asked;
}
