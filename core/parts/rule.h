// A field in which a weapon's game says when something is so: a `Condition`, a `Question`, or a share of some
// way. It belongs into the class that obeys it. Whether that does so the field notices itself: one that is
// filled in, and that nothing obeys, is named by the loader if a table should ask it, and else by a test.
//   RULE(Question, strikesWhen);          it always is, unless the weapon says otherwise
//   RULE(Question, isExposed, never);
//   RULE(Condition, canTip, toBeSaid);    the loader names those of which a weapon says nothing
#pragma once

#include <functional>
#include <type_traits>
#include <vector>

#include "core/parts/condition.h"

struct ToBeSaid {};
inline constexpr ToBeSaid toBeSaid;

class RuleField {
public:
    const char* const name;

    virtual ~RuleField() = default;
    RuleField(const RuleField&) = delete;
    RuleField& operator=(const RuleField&) = delete;

    // The weapon has filled it in,
    bool isSaid() const { return hasBeenSaid; }
    // and should have.
    bool isMissing() const { return hasToBeSaid && !hasBeenSaid; }
    // It has been asked, or a table has it to ask.
    bool isObeyed() const { return hasBeenAsked; }
    // Tables ask it: so it is known at once whether one does.
    virtual bool isForTables() const = 0;
    // What it says now, for who only looks on; a share counts from half on.
    virtual bool holds() const = 0;

protected:
    RuleField(std::vector<const RuleField*>& rulesOfPart, const char* itsName, bool isNeeded)
        : name(itsName), hasToBeSaid(isNeeded) {
        rulesOfPart.push_back(this);
    }

    bool hasBeenSaid = false;
    mutable bool hasBeenAsked = false;

private:
    const bool hasToBeSaid;
};

template <class T>
class RuleOf : public RuleField {
public:
    RuleOf(std::vector<const RuleField*>& rulesOfPart, const char* itsName, T otherwise = T())
        : RuleField(rulesOfPart, itsName, false), said(std::move(otherwise)) {}
    RuleOf(std::vector<const RuleField*>& rulesOfPart, const char* itsName, ToBeSaid)
        : RuleField(rulesOfPart, itsName, true) {}

    const T& operator=(T now) {
        said = std::move(now);
        if constexpr (requires { said.isAsked(); })
            hasBeenSaid = said.isAsked();
        else
            hasBeenSaid = true;
        return said;
    }
    auto operator()() const { return get()(); }
    const T& get() const {
        hasBeenAsked = true;
        return said;
    }
    operator const T&() const { return get(); }

    bool isForTables() const override { return std::is_same_v<T, Condition>; }
    bool holds() const override { return static_cast<float>(said()) > 0.5f; }

private:
    T said;
};

#define RULE(type, name, ...)                   \
    RuleOf<type> name {                         \
        ruled, #name __VA_OPT__(, ) __VA_ARGS__ \
    }
