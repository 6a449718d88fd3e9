#include "core/parts/condition.h"

#include <algorithm>

#include "core/parts/legs.h"

Condition::Condition(const DetailController* itsPart, Fit isFitting, Words itsWords, bool holdsIfMissing)
    : fits(std::move(isFitting)), part(itsPart), isPartMissing(!itsPart), words(std::move(itsWords)) {
    test = [itsPart, holdsIfMissing, isRight = fits] {
        return itsPart ? isRight(itsPart->standing()) : holdsIfMissing;
    };
}

std::string Condition::told() const {
    const std::string said = words ? words(isNegated) : "";
    if (part) return part->object->name + (isNegated ? " must not be " : " must be ") + said;
    if (said.empty()) return "something else does not allow it";
    return isNegated && !isCompound ? "not: " + said : said;
}

std::string Condition::mistake() const {
    const bool asksInVain = part && part->standing() == DetailController::stateless;
    return asksInVain ? "it is asked for the state of '" + part->object->name + "', which tells none" : "";
}

bool Condition::comesTrue(const DetailController& changed, int before) const {
    if (part == &changed) return fits(part->standing()) && !fits(before);
    return std::any_of(alternatives.begin(), alternatives.end(),
                       [&](const Condition& one) { return one.comesTrue(changed, before); });
}

Condition Condition::operator!() const {
    Condition opposite = *this;
    opposite.alternatives.clear();
    opposite.isNegated = !isNegated;
    opposite.test = [isRight = test] { return !isRight(); };
    opposite.fits = [isRight = fits](int state) { return !isRight(state); };
    return opposite;
}

// Of two that must both hold, what is told is the one that doesn't.
static std::string bothTold(const Condition& one, const Condition& other) {
    if (one() != other()) return one() ? other.told() : one.told();
    return one.told() + " and " + other.told();
}

Condition Condition::operator&&(const Condition& other) const {
    Condition both([one = *this, other] { return one() && other(); });
    both.isCompound = true;
    both.words = [one = *this, other](bool isNot) {
        return isNot ? (!one).told() + " or " + (!other).told() : bothTold(one, other);
    };
    return both;
}

Condition Condition::operator||(const Condition& other) const {
    Condition either([one = *this, other] { return one() || other(); });
    either.isCompound = true;
    either.words = [one = *this, other](bool isNot) {
        return isNot ? bothTold(!one, !other) : one.told() + " or " + other.told();
    };
    either.alternatives = {*this, other};
    return either;
}

Condition off(const DetailController* part) {
    return Condition(
        part, [part](int state) { return part->isOff(state); }, [](bool) { return "off"; }, true);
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
                     part ? "a finger must hold " + part->object->name : "");
}

Condition later(const Condition& field) {
    Condition asked([&field] { return field(); });
    asked.isCompound = true;
    asked.words = [&field](bool isNot) { return isNot ? (!field).told() : field.told(); };
    return asked;
}
