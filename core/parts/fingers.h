// What fingers do with parts, as those see it.
#pragma once

#include <optional>

class DetailController;

class Fingers {
public:
    virtual ~Fingers() = default;

    // What the two finger slots hold; the mouse uses the first.
    DetailController* touchedDetail_1 = nullptr;
    DetailController* touchedDetail_2 = nullptr;
    bool holdAnything() const { return touchedDetail_1 || touchedDetail_2; }
    bool hold(const DetailController& part) const {
        return touchedDetail_1 == &part || touchedDetail_2 == &part;
    }
    // The mouse has left that part, which stays pressed for the sake of another one.
    virtual bool keeps(const DetailController& part) const = 0;

    // From now on that finger, 1 or 2, has the part: another part has handed it on, perhaps. The other finger
    // may have had it, and lost hold of it; it stays away now, for two would pull it to two places.
    virtual void give(int finger, DetailController& part) = 0;

    // The finger that has the part has come down a moment ago, and not gone on: it may be a mere tap. Or it
    // has left again, and was one.
    virtual bool isTapping(const DetailController& part) const = 0;
    // Something is shown that is to be done with the part, or by it.
    virtual bool isAskedFor(const DetailController& part) const = 0;
    // The finger taps on it, or the mouse has left it pressed, and no other part has been moved yet; and it
    // is not asked for.
    virtual bool isMereTap(const DetailController& part) const = 0;
    // A tutorial has no use for that part now: a tap on it, or a press of a finger that stays where it is,
    // does nothing, as it would only be a wrong step.
    virtual bool isTapInVain(const DetailController& part) const = 0;
    // A tutorial had no use for that part when a finger took it.
    virtual bool isUnasked(const DetailController& part) const = 0;
    // The leg to which ghosts lead that part next, if they do.
    virtual std::optional<int> askedOf(const DetailController& part) const = 0;
};
