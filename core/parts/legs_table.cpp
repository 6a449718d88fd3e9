// The table itself: how it is written, asked and checked.
#include "core/parts/legs.h"

#include <algorithm>

#include "core/parts/detail_detachable.h"

// The number serves three times at first: as number, as state and, in digits, as name. A caller
// changes what differs through the reference it gets back. Afterwards at() looks for the number or
// the name and inState() for the state, so these may part company.
Leg& Legs::leg(int number) {
    Leg& added = legs.emplace_back();
    added.number = added.state = number;
    added.name = std::to_string(number);
    // The leg written first is the one the part begins on, so the order of writing matters. Later
    // legs leave now and standsOn alone. findMistakes() also takes the front leg for the place on
    // the weapon.
    if (legs.size() == 1) {
        now = number;
        standsOn = &added;
    }
    return added;
}

// Nothing is checked here, so a way may be written before the legs it joins. findMistakes() later
// complains of one whose leg never came.
Transition& Legs::go(int from, int to) {
    Transition& added = links.emplace_back();
    added.from = from;
    added.to = to;
    return added;
}

// Two ways are written, off and back on, and the way back is returned. Whatever is chained to this
// call is therefore said of the way back; for the way off use also(leg, DetailDetachable::loose).
Transition& Legs::drawnOff(int leg, const Clip* out, const Clip* in) {
    go(leg, DetailDetachable::loose).held().atEnd().sound(out);
    return backOn(leg, in);
}

// Differs from drawnOff() only in that the way off isn't marked held(); the way back still is.
Transition& Legs::slidesOff(int leg, const Clip* out, const Clip* in) {
    go(leg, DetailDetachable::loose).atEnd().sound(out);
    return backOn(leg, in);
}

// It begins at the loose number, so a leg with that number has to be in the table too, or
// findMistakes() complains of this way.
Transition& Legs::backOn(int leg, const Clip* in) {
    return go(DetailDetachable::loose, leg).held().overZone().placed(0.95f).sound(in);
}

// Never fails: for a number that isn't there it notes the mistake and hands out noLeg, so that a
// chain of calls can go on. What is written to that one reaches no leg of the table.
Leg& Legs::also(int number) {
    for (Leg& leg : legs) {
        if (leg.number == number) return leg;
    }
    mistakes.push_back("more is said of leg " + std::to_string(number) + ", which it does not have");
    return noLeg;
}

// Exactly one way has to join the two. If go() was called twice for the same pair, neither is
// chosen and a mistake is noted.
Transition& Legs::also(int from, int to) {
    return onlyWay(
        [=](const Transition& transition) { return transition.from == from && transition.to == to; },
        "from leg " + std::to_string(from) + " to " + std::to_string(to));
}

// Counts ways by the leg they start from, wherever they lead. isLoose must be set on that leg
// before this is called, or the way isn't found.
Transition& Legs::alsoOn() {
    return onlyWay(
        [this](const Transition& transition) {
            // go() accepts numbers without a leg, so this may be null; such a way doesn't count.
            const Leg* leg = at(transition.from);
            return leg && leg->isLoose;
        },
        "onto the weapon");
}

// None and several are both mistakes, since with several it would be unclear which is meant: for
// two the message ends in "but it has 2". The caller then gets noWay and can go on writing to it
// without touching a real way.
Transition& Legs::onlyWay(const std::function<bool(const Transition&)>& isIt, const std::string& told) {
    const auto count = std::count_if(links.begin(), links.end(), isIt);
    if (count == 1) return *std::find_if(links.begin(), links.end(), isIt);
    mistakes.push_back("more is said of its way " + told + ", but it has " +
                       (count ? std::to_string(count) : "none"));
    return noWay;
}

const Leg* Legs::at(int number) const {
    const auto found =
        std::find_if(legs.begin(), legs.end(), [&](const Leg& leg) { return leg.number == number; });
    return found == legs.end() ? nullptr : &*found;
}

const Leg* Legs::at(std::string_view name) const {
    const auto found =
        std::find_if(legs.begin(), legs.end(), [&](const Leg& leg) { return leg.name == name; });
    return found == legs.end() ? nullptr : &*found;
}

// Several legs may share a state; the one written first is found.
const Leg* Legs::inState(int state) const {
    const auto found =
        std::find_if(legs.begin(), legs.end(), [&](const Leg& leg) { return leg.state == state; });
    return found == legs.end() ? nullptr : &*found;
}

// A state tells something only if another leg on the weapon lacks it. With legs 0 and 1 on it and
// isIt true for 1 alone, leg 1 is marked; if it is true for both, nothing is. Loose legs neither
// count nor get marked.
void Legs::markSafe(const std::function<bool(int state)>& isIt) {
    // Where it does so on the whole weapon, it isn't for that.
    const auto leavesFree = [&](const Leg& leg) { return !leg.isLoose && !isIt(leg.state); };
    if (std::ranges::none_of(legs, leavesFree)) return;
    // Marks are only added, so several calls with different tests add up.
    for (Leg& leg : legs)
        leg.isSafe |= !leg.isLoose && isIt(leg.state);
}

bool Legs::canBeSafe() const {
    return std::ranges::any_of(legs, &Leg::isSafe);
}

bool Legs::comesOff() const {
    return std::ranges::any_of(legs, [](const Leg& leg) { return leg.isLoose; });
}

bool Legs::movesWhenHeld() const {
    return !isEmpty() && !comesOff() &&
           std::ranges::any_of(legs, [](const Leg& leg) { return !leg.heldSprings.empty(); });
}

// Searches breadth first, so the route with the fewest ways is found. With ways 0 to 1, 1 to 2 and
// 0 to 2, route(0, 2) holds just the last. The result is empty both when from equals to and when
// no route exists. Its pointers lead into links.
std::vector<const Transition*> Legs::route(int from, int to) const {
    std::vector<std::vector<const Transition*>> open = {{}};
    std::vector<int> seen = {from};
    // open grows while it is walked, which is why it goes by index: an iterator or a kept
    // reference could be left dangling by push_back.
    for (size_t i = 0; i < open.size(); ++i) {
        const int here = open[i].empty() ? from : open[i].back()->to;
        if (here == to) return open[i];
        for (const Transition& transition : links) {
            if (transition.from != here || std::find(seen.begin(), seen.end(), transition.to) != seen.end())
                continue;
            // Marked when queued, not when reached: each leg is queued once at most, and ways that
            // lead in a circle come to an end.
            seen.push_back(transition.to);
            open.push_back(open[i]);
            open.back().push_back(&transition);
        }
    }
    return {};
}

// To be called once the table is fully written. It passes on what also() and alsoOn() noted on the
// way, then checks what only the whole table can show.
void Legs::findMistakes(const Component::Complaint& complain) const {
    for (const std::string& mistake : mistakes)
        complain(mistake);
    for (const Leg& leg : legs) {
        // isFixedPath is asked first, so that path() isn't called here for a leg without a fixed
        // one.
        const bool isPath = leg.isFixedPath && leg.path();
        if (isPath && !leg.path()->child(0)) complain("the path of '" + leg.name + "' has no end");
        for (const Leg::Stop& stop : leg.stops) {
            if (const std::string mistake = stop.when.mistake(); !mistake.empty()) complain(mistake);
        }
    }
    // front() needs a leg to be there, and comesOff() is true only if there is one, so it has to
    // be asked first.
    if (comesOff() && !legs.front().isLoose && !legs.front().path && !legs.front().pivot)
        complain("nothing says where it is on '" + legs.front().name + "'");
    for (const Transition& transition : links) {
        const Leg* here = at(transition.from);
        const Leg* next = at(transition.to);
        // If both legs are missing, the message names the one it starts from. The rest of the
        // round needs both, hence the continue.
        if (!here || !next) {
            complain("it goes from leg " + std::to_string(transition.from) + " to " +
                     std::to_string(transition.to) + ", but has no leg " +
                     std::to_string(here ? transition.to : transition.from));
            continue;
        }
        for (const Condition& condition : transition.conditions) {
            if (const std::string mistake = condition.mistake(); !mistake.empty()) complain(mistake);
        }
        const std::string name = "from '" + here->name + "' to '" + next->name + "'";
        if (transition.place == Transition::zone && !zoneOf(transition))
            complain("there is no zone over which it goes " + name);
        const bool isFixed = here->isFixedPath && next->isFixedPath && here->path() && next->path();
        if (!isFixed || transition.placedAt >= 0 || !here->path()->child(0) || !next->path()->child(0))
            continue;
        if (transition.place != Transition::start && transition.place != Transition::end) continue;
        // The object of a path is its start and its first child the end, so this is the point
        // where the part leaves the old path.
        const Object* exit = transition.place == Transition::start ? here->path() : here->path()->child(0);
        const Vec3 meeting = exit->position();
        // The next path may be entered at either of its ends.
        if (!same(meeting, next->path()->position()) && !same(meeting, next->path()->child(0)->position())) {
            complain("the paths do not meet where it goes " + name);
        }
        for (Vec3 axis : transition.pushes) {
            // A push straight against the way out, and not into the next path either, would lock the part for
            // ever.
            const Vec3 push = part.object->parent()->rotation() * axis;
            const Vec3 out =
                meeting -
                (transition.place == Transition::start ? here->path()->child(0) : here->path())->position();
            // Adds the ways from the meeting point to both ends of the next path. One of them is
            // about zero, so the other is left: with ends at 3 and 5 and the meeting at 3, it is 3
            // + 5 - 6 = 2, towards 5.
            const Vec3 in = next->path()->position() + next->path()->child(0)->position() - meeting * 2.0f;
            // The margin of 0.1 lets a push across the way pass, whose product is about zero. One
            // that helps on either path passes too.
            if (glm::dot(push, normalised(out)) < -0.1f && glm::dot(push, normalised(in)) < -0.1f) {
                complain("it is never pushed the way it has to go " + name);
            }
        }
    }
}
