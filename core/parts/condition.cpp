#include "core/parts/condition.h"

#include <algorithm>
#include <limits>

#include "core/parts/legs.h"

struct Condition::Asked {
    std::function<bool()> test = {};
    Fit fits = {};
    const DetailController* part = nullptr;
    bool isNegated = false;
    Words words = {};
    std::vector<Condition> members = {};                 // all of them have to hold,
    bool isOneEnough = false;                            // or one
    const Condition* field = nullptr;                    // it says what that one does
    mutable std::shared_ptr<const Asked> opposite = {};  // once that has been asked for
};

Condition::Condition(Asked all) : Condition(std::make_shared<const Asked>(std::move(all))) {}

Condition::Condition(std::shared_ptr<const Asked> its) : asked(std::move(its)) {}

Condition::Condition(std::function<bool()> test, std::string words)
    : Condition(Asked{.test = std::move(test), .words = [words](bool) { return words; }}) {}

Condition::Condition(const DetailController* part, Fit fits, Words words, bool holdsIfMissing)
    : Condition(Asked{
          .test = [part, fits, holdsIfMissing] { return part ? fits(part->foundIn()) : holdsIfMissing; },
          .fits = fits,
          .part = part,
          .words = std::move(words)}) {}

bool Condition::operator()() const {
    if (!asked) return true;
    if (asked->test) return asked->test();
    const auto holds = [](const Condition& one) { return one(); };
    return asked->isOneEnough ? std::ranges::any_of(asked->members, holds)
                              : std::ranges::all_of(asked->members, holds);
}

const DetailController* Condition::looksAt() const {
    if (asked && asked->field) return asked->field->looksAt();
    return asked ? asked->part : nullptr;
}

bool Condition::isVoid() const {
    return asked && asked->fits && !asked->part;
}

bool Condition::canComeTrue() const {
    return asked && (asked->part || asked->isOneEnough);
}

std::string Condition::told() const {
    if (!asked) return "";
    const std::vector<Condition>& members = asked->members;
    if (asked->field) return asked->isNegated ? (!*asked->field).told() : asked->field->told();
    if (!members.empty()) {
        // Of several that must all hold, what is told is what doesn't.
        const bool areAllAlike =
            asked->isOneEnough ||
            std::ranges::all_of(members, [&](const Condition& one) { return one() == members.front()(); });
        std::string all;
        for (const Condition& one : members) {
            if (areAllAlike || !one())
                all += (all.empty() ? "" : asked->isOneEnough ? " or " : " and ") + one.told();
        }
        return all;
    }
    const std::string said = asked->words(asked->isNegated);
    if (!asked->part) return asked->isNegated ? "not while " + said : said;
    return asked->part->object->name + (asked->isNegated ? " must not be " : " must be ") + said;
}

int Condition::missing(const DetailController* given) const {
    if (asked && asked->field)
        return asked->isNegated ? (!*asked->field).missing(given) : asked->field->missing(given);
    if ((*this)()) return 0;
    if (asked->members.empty()) return asked->part && asked->part == given ? kNoWay : 1;
    int least = std::numeric_limits<int>::max(), sum = 0;
    for (const Condition& one : asked->members) {
        const int its = one.missing(given);
        least = std::min(least, its);
        sum += its;
    }
    return asked->isOneEnough ? least : sum;
}

std::optional<bool> Condition::allows(const DetailController& one, int state) const {
    if (!asked) return std::nullopt;
    if (asked->part == &one) return asked->fits(state);
    std::optional<bool> all;
    for (const Condition& member : asked->members) {
        if (const auto its = member.allows(one, state); its && (!all || *its == asked->isOneEnough))
            all = its;
    }
    return all;
}

std::string Condition::mistake() const {
    const bool asksInVain = looksAt() && looksAt()->standing() == DetailController::stateless;
    return asksInVain ? "it is asked for the state of '" + looksAt()->object->name + "', which tells none"
                      : "";
}

bool Condition::comesTrue(const DetailController& changed, int before) const {
    if (looksAt() == &changed) return asked->fits(changed.standing()) && !asked->fits(before);
    return asked && asked->isOneEnough && std::ranges::any_of(asked->members, [&](const Condition& one) {
               return one.comesTrue(changed, before);
           });
}

Condition Condition::operator!() const {
    if (!asked) return never;
    if (asked->opposite) return Condition(asked->opposite);
    Asked opposite = *asked;
    opposite.isNegated = !asked->isNegated;
    opposite.isOneEnough = !asked->members.empty() && !asked->isOneEnough;
    for (Condition& one : opposite.members)
        one = !one;
    if (asked->test) opposite.test = [isRight = asked->test] { return !isRight(); };
    if (asked->fits) opposite.fits = [isRight = asked->fits](int state) { return !isRight(state); };
    asked->opposite = std::make_shared<const Asked>(std::move(opposite));
    return Condition(asked->opposite);
}

Condition Condition::operator&&(const Condition& other) const {
    return Condition(Asked{.members = {*this, other}});
}

Condition Condition::operator||(const Condition& other) const {
    return Condition(Asked{.members = {*this, other}, .isOneEnough = true});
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
    return Condition(Condition::Asked{.test = [] { return true; },
                                      .fits = [](int) { return true; },
                                      .part = part,
                                      .words = [](bool) { return "any"; }});
}

Condition held(const DetailController* part) {
    return Condition([part] { return part && part->touchedDown; },
                     "a finger must hold " + (part ? part->object->name : "what is missing"));
}

Condition later(const Condition& field) {
    return Condition(Condition::Asked{.test = [&field] { return field(); }, .field = &field});
}

std::string refusalOf(const std::vector<Condition>& conditions) {
    std::string all;
    for (const Condition& holds : conditions) {
        if (!holds()) all += "; " + holds.told();
    }
    return all;
}
