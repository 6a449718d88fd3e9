/*
 * Holds a sequence of steps as lists of conditions on parts, and answers questions about it from
 * the state those parts are in now. Steps are known by name while the sequence is put together and
 * by their place, from 1, afterwards, so inserting or leaving out one shifts the numbers behind
 * it. What a step asks is gathered anew by wantedIn, on which holds, refusal and keptIn build.
 * completedBy goes the other way, from a changed part to step numbers.
 */
#include "core/game/steps.h"

#include <algorithm>

#include "core/parts/foretold.h"
#include "core/parts/loose_parts.h"

namespace {

// A later word about a part takes the place of an earlier one.
void add(std::vector<Condition>& all, const std::vector<Condition>& more) {
    for (const Condition& condition : more) {
        // Void conditions are skipped before the erase, so they displace nothing. Nor do those
        // without a part: two of them stay side by side.
        if (condition.isVoid()) continue;
        std::erase_if(all, [&](const Condition& earlier) {
            return earlier.looksAt() && earlier.looksAt() == condition.looksAt();
        });
        all.push_back(condition);
    }
}

const Condition* lastAbout(const DetailController& part, const std::vector<Condition>& all) {
    const auto its =
        std::find_if(all.rbegin(), all.rend(), [&](const Condition& one) { return one.looksAt() == &part; });
    return its == all.rend() ? nullptr : &*its;
}

// Whether it would hold with its part at home.
bool holdsAtHome(const Condition& condition) {
    const Legs& legs = condition.looksAt()->way();
    if (legs.isEmpty()) return false;
    return Foretold::ask(condition, *condition.looksAt(), Legs::Place{legs.at(legs.first()), 0});
}

}  // namespace

Step& Step::by(std::vector<Condition> conditions) {
    done = std::move(conditions);
    return *this;
}

Step& Step::wants(std::vector<Condition> conditions) {
    wanted = std::move(conditions);
    return *this;
}

Step& Step::triedBy(Condition condition) {
    tries.push_back(std::move(condition));
    return *this;
}

Step& Step::clip(std::string itsClip) {
    clipName = std::move(itsClip);
    return *this;
}

// An unknown name gives end(), which each caller takes in its own way: before() appends, also()
// hands out noStep, leaveOut() does nothing. findMistakes reports the name.
std::deque<Step>::iterator Steps::named(const std::string& name) {
    const auto found =
        std::find_if(steps.begin(), steps.end(), [&](const Step& step) { return step.name == name; });
    if (found == steps.end()) unknown.push_back(name);
    return found;
}

Step& Steps::step(std::string name) {
    Step& added = steps.emplace_back();
    added.name = std::move(name);
    return added;
}

Step& Steps::before(const std::string& next, std::string name) {
    // Inserting inside a deque invalidates references to its elements, so a Step& from an earlier
    // call must not be used after this.
    Step& added = *steps.emplace(named(next));
    added.name = std::move(name);
    return added;
}

Step& Steps::also(const std::string& name) {
    const auto found = named(name);
    return found == steps.end() ? noStep : *found;
}

void Steps::leaveOut(const std::string& name) {
    const auto found = named(name);
    if (found != steps.end()) steps.erase(found);
}

std::string Steps::clipOf(int number) const {
    const std::string& itsOwn = steps[static_cast<size_t>(number - 1)].clipName;
    return itsOwn.empty() ? ending + std::to_string(number) : itsOwn;
}

int Steps::numberOf(const std::string& name) const {
    const auto found = std::ranges::find(steps, name, &Step::name);
    return found == steps.end() ? 0 : static_cast<int>(found - steps.begin()) + 1;
}

// The step's own done is included and replaces what it wants of the same part. Conditions without
// a part count for their own step only: wantedIn(2) drops those of step 1 on its second pass and
// keeps those of step 2. The number must not exceed count().
std::vector<Condition> Steps::wantedIn(int number) const {
    std::vector<Condition> all;
    add(all, beginning);
    for (int i = 0; i < number; ++i) {
        std::erase_if(all, [](const Condition& condition) { return !condition.looksAt(); });
        add(all, steps[static_cast<size_t>(i)].wanted);
        add(all, steps[static_cast<size_t>(i)].done);
    }
    return all;
}

std::vector<Condition> Steps::keptIn(int number,
                                     const std::function<bool(const DetailController&)>& isForHands) const {
    std::vector<Condition> all = wantedIn(number);
    const Step& step = steps[static_cast<size_t>(number - 1)];
    std::erase_if(all, [&](const Condition& condition) {
        const DetailController* part = condition.looksAt();
        if (!part) return true;
        const auto isAboutIt = [&](const Condition& its) { return its.looksAt() == part; };
        const bool isToBeDone = std::ranges::any_of(step.done, isAboutIt);
        // What is true already stays in, and so does what is untrue but not mentioned by this
        // step, as an earlier one or the beginning asked for it.
        if (condition() || (!isToBeDone && std::ranges::none_of(step.wanted, isAboutIt))) return false;
        // Left out is what the step brings about itself, and what goes along with another part. What lies
        // loose, or has to be home, stays in: a hand has to see to that first.
        return !liesLoose(*part) && !holdsAtHome(condition) && (isToBeDone || !isForHands(*part));
    });
    // A loose one has to be on before the step can bring it to its state.
    for (Condition& condition : all) {
        const auto isAboutIt = [&](const Condition& its) { return its.looksAt() == condition.looksAt(); };
        // Each condition here has a part, since those without were erased above. That is why they
        // are added only after this loop, which dereferences looksAt().
        if (!condition() && liesLoose(*condition.looksAt()) && std::ranges::any_of(step.done, isAboutIt))
            condition = !off(condition.looksAt());
    }
    // Any of several parts will do, such as pins that fit the same hole.
    std::ranges::copy_if(step.wanted, std::back_inserter(all), [](const Condition& condition) {
        return !condition.looksAt() && condition.canComeTrue();
    });
    return all;
}

bool Steps::holds(int number) const {
    const std::vector<Condition> wanted = wantedIn(number);
    return std::all_of(wanted.begin(), wanted.end(), [](const Condition& holds) { return holds(); });
}

std::string Steps::refusal(int number) const {
    return refusalOf(wantedIn(number));
}

// One move may complete several steps, listed in rising order. All of done must hold and one of it
// must come true by this part: where two parts have to move, the first move completes nothing. A
// try counts by itself, whether or not the step is done.
std::vector<int> Steps::completedBy(const DetailController& part, int stateBefore) const {
    std::vector<int> completed;
    const auto isByThis = [&](const Condition& condition) { return condition.comesTrue(part, stateBefore); };
    for (int i = 0; i < count(); ++i) {
        const Step& step = steps[static_cast<size_t>(i)];
        if ((isDone(i + 1) && std::ranges::any_of(step.done, isByThis)) ||
            std::ranges::any_of(step.tries, isByThis))
            completed.push_back(i + 1);
    }
    return completed;
}

// True for an empty done, which is why completedBy also asks for a condition that comes true.
bool Steps::isDone(int number) const {
    return std::ranges::all_of(steps[static_cast<size_t>(number - 1)].done,
                               [](const Condition& holds) { return holds(); });
}

bool Steps::isDoneBy(int number, const DetailController& part) const {
    return number <= count() &&
           std::ranges::count(steps[static_cast<size_t>(number - 1)].done, &part, &Condition::looksAt) > 0;
}

// What the step does outranks what it wants of the same part. The pointer leads into the step's
// own lists, so it must not be kept while steps are added or left out.
const Condition* Steps::leftBy(int number, const DetailController& part) const {
    if (number > count()) return nullptr;
    const Step& step = steps[static_cast<size_t>(number - 1)];
    const Condition* its = lastAbout(part, step.done);
    return its ? its : lastAbout(part, step.wanted);
}

// From step 3 it asks 3, 2 and 1, then the beginning; null means that none of them mentions the
// part.
const Condition* Steps::leftAfter(int number, const DetailController& part) const {
    for (; number > 0; --number) {
        if (const Condition* its = leftBy(number, part)) return its;
    }
    return lastAbout(part, beginning);
}

void Steps::findMistakes(const std::function<void(const std::string&)>& complain) const {
    for (const std::string& name : unknown)
        complain("there is no step called '" + name + "'");
    for (const Step& step : steps) {
        // An empty done is reported too, even where the step has tries, since any_of over nothing
        // is false.
        const bool isDoable = std::any_of(step.done.begin(), step.done.end(),
                                          [](const Condition& condition) { return condition.canComeTrue(); });
        if (!isDoable) complain("nothing completes the step '" + step.name + "'");
        for (const auto* conditions : {&step.done, &step.wanted, &step.tries}) {
            for (const Condition& condition : *conditions) {
                if (const std::string mistake = condition.mistake(); !mistake.empty()) complain(mistake);
            }
        }
    }
}
