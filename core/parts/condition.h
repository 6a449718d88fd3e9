// What must hold, in one small vocabulary: transitions, steps, touch rules and x-ray looks all ask it, and a
// refusal can be explained by it ("boltCarrier must be off").
//
//   legs.go(loose, onRail).overZone().when(off(slideObj)).when(in(boltLockObj));
//   step("on safe").wants({is(selectorObj, safe), !in(lowerObj), any(pinFrontObj)});
#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class DetailController;

class Condition {
public:
    // Always holds.
    Condition() = default;
    // Something that only code can tell. Where a refusal is explained, these words say it.
    Condition(std::function<bool()> test, std::string words);

    bool operator()() const;
    // Whether anything is asked at all.
    bool isAsked() const { return asked != nullptr; }
    std::string told() const;
    // How much of what it asks is missing: the least that has to change before it holds. The state of that
    // part is given: `kNoWay` or more when only that could help.
    int missing(const DetailController* given = nullptr) const;
    static constexpr int kNoWay = 1000;

    // The part whose state it looks at; null when it looks at something else, or at several things.
    const DetailController* looksAt() const;
    // What is wrong with it, whatever the user does; empty when nothing is.
    std::string mistake() const;
    // What it says of that part in that state, whatever else it asks; nothing when it isn't about the part.
    std::optional<bool> allows(const DetailController& one, int state) const;
    // It is about a part that this weapon doesn't have.
    bool isVoid() const;
    // Whether a part's change of state can make it true,
    bool canComeTrue() const;
    // and whether that part's change from one state to another has.
    bool comesTrue(const DetailController& changed, int before) const;

    Condition operator!() const;
    Condition operator&&(const Condition& other) const;
    Condition operator||(const Condition& other) const;

private:
    friend Condition off(const DetailController*);
    friend Condition in(const DetailController*);
    friend Condition is(const DetailController*, std::vector<int>);
    friend Condition any(const DetailController*);
    friend Condition later(const Condition&);
    struct Asked;
    using Fit = std::function<bool(int state)>;
    using Words = std::function<std::string(bool isNegated)>;
    explicit Condition(Asked all);
    explicit Condition(std::shared_ptr<const Asked> its);
    // The part is in a state that fits. Of a part that is missing it holds or not as the last word says.
    Condition(const DetailController* part, Fit fits, Words words, bool holdsIfMissing = false);

    // What it asks, which never changes: copies share it, as steps are asked about in every frame. Null when
    // that is nothing.
    std::shared_ptr<const Asked> asked;
};

// Whether something is so, where nobody is told why: what makes a spring act, or a hammer strike. Without a
// test it always is.
class Question {
public:
    Question() = default;
    template <class Test>
    requires std::predicate<const Test&> &&(!std::same_as<std::decay_t<Test>, Question>)Question(Test itsTest)
        : test(std::move(itsTest)) {}

    bool operator()() const { return !test || test(); }
    Question operator!() const {
        return [one = *this] { return !one(); };
    }
    // Whether anything is asked at all.
    bool isAsked() const { return static_cast<bool>(test); }

private:
    std::function<bool()> test;
};
inline Question operator&&(const Question& one, const Question& other) {
    return [=] { return one() && other(); };
}
inline Question operator||(const Question& one, const Question& other) {
    return [=] { return one() || other(); };
}

inline const Condition never([] { return false; }, "that is never so");

// The part lies off the weapon.
Condition off(const DetailController* part);
// It is fully in its place, as on the assembled weapon.
Condition in(const DetailController* part);
// It is in that state, or in one of those.
Condition is(const DetailController* part, std::vector<int> states);
inline Condition is(const DetailController* part, int state) {
    return is(part, std::vector{state});
}
// It may be in any state: lifts what an earlier step has asked of it.
Condition any(const DetailController* part);
// A finger holds it.
Condition held(const DetailController* part);
// What of these doesn't hold: "; slide must be off; stop must be up".
std::string refusalOf(const std::vector<Condition>& conditions);
// What that field says whenever it is asked: a weapon fills it in after the part's table is written.
Condition later(const Condition& field);
