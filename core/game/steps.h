// The steps of taking a weapon apart, or of putting it together: what does each, what must hold for it to be
// right, and which clip of the tutorial shows it.
//
//   detachingSteps.step("magazine out").by(off(magazineObj)).wants({isUnfired});
//   detachingSteps.step("chamber cleared").by(isChamberEmpty);
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "core/parts/condition.h"

class Step {
public:
    // What completes it: the part that comes to that state. Of several the last one does.
    Step& by(Condition condition) { return by(std::vector{std::move(condition)}); }
    Step& by(std::vector<Condition> conditions);
    // What else must hold for it to be right. All that is not said is to be as the step before has left it;
    // what only code can tell is asked in this step alone.
    Step& wants(std::vector<Condition> conditions);
    // What is taken for an attempt at it, and judged as that at once: a shot that must not be fired.
    Step& triedBy(Condition condition);
    // The clip that shows it, when that isn't called by the step's number; its moves are in the scene.
    Step& clip(std::string clipName);

private:
    friend class Steps;
    std::string name;
    std::string clipName;
    std::vector<Condition> done;
    std::vector<Condition> wanted;
    std::vector<Condition> tries;
};

class Steps {
public:
    // The clips that show them are called by that ending and their number: "m4a1_dis1". The weapon is like
    // that before the first one.
    Steps(std::string clipEnding, const std::vector<Condition>& itsBeginning)
        : ending(std::move(clipEnding)), beginning(itsBeginning) {}

    // Add the next step.
    Step& step(std::string name);
    // Add a step before another one: a form of a weapon may have more steps than its parent,
    Step& before(const std::string& next, std::string name);
    // other ones,
    Step& also(const std::string& name);
    // or fewer.
    void leaveOut(const std::string& name);

    int count() const { return static_cast<int>(steps.size()); }
    // Steps count from 1.
    bool holds(int step) const;
    // What does not hold.
    std::string refusal(int step) const;
    // All that has to hold when it is done.
    std::vector<Condition> wantedIn(int step) const;
    // What the steps before it have left so, and has to be so still when it is done. What no hand moves in
    // this game goes along with other parts.
    std::vector<Condition> keptIn(int step,
                                  const std::function<bool(const DetailController&)>& isForHands) const;
    // The steps that a part has just completed, or tried, by leaving that state.
    std::vector<int> completedBy(const DetailController& part, int stateBefore) const;
    // Whether all that completes it is so.
    bool isDone(int step) const;
    // Whether that part completes that step, if there is one of that number,
    bool isDoneBy(int step, const DetailController& part) const;
    // and in which state the step leaves it. Null when it doesn't say.
    const Condition* leftBy(int step, const DetailController& part) const;
    // ... or the last one before it that does, or the weapon before the first one.
    const Condition* leftAfter(int step, const DetailController& part) const;
    // What the clip that shows it is called, or ends on.
    std::string clipOf(int step) const;
    // The step of that name; 0 when there is none.
    int numberOf(const std::string& name) const;

    // Tell what can't be right, whatever the user does.
    void findMistakes(const std::function<void(const std::string&)>& complain) const;

private:
    std::deque<Step>::iterator named(const std::string& name);

    std::string ending;
    const std::vector<Condition>& beginning;
    std::deque<Step> steps;
    std::vector<std::string> unknown;  // names that were asked for in vain
    Step noStep;
};
