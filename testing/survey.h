// Who has a say in an answer. The same questions are asked again and again, each time with one thing standing
// elsewhere; what that changes is told in words.
#pragma once

#include <string>
#include <vector>

class Survey {
public:
    using Answers = std::vector<bool>;
    struct Thing {
        std::string name;
        std::vector<std::string> places;  // "closed 0%" and "closed 100%" are the ends of one
    };

    explicit Survey(std::vector<Thing> all) : things(std::move(all)) {}

    // As everything stands now, each thing in one of its places; then with one of them elsewhere.
    // A look from aside, where not everything stands as it does in use, tells only of what no other has
    // shown.
    void lookAt(std::vector<size_t> places, Answers answers, bool isAside = false) {
        looks.push_back({places, answers, {}, isAside});
    }
    void lookAgain(size_t thing, size_t place, Answers answers) {
        looks.back().changes.push_back({thing, place, answers});
    }

    // What decides on that answer: "only with bolt drawn; not with clip seated". Things of that name are
    // passed over. "never" when it was never yes; empty when nothing has a say.
    std::string causesOf(size_t question, const std::string& besides = "") const;
    // Those of the thing's places, by name.
    std::string namesOf(size_t thing, const std::vector<bool>& which) const;

private:
    struct Look {
        std::vector<size_t> places;
        Answers answers;
        struct Change {
            size_t thing, place;
            Answers answers;
        };
        std::vector<Change> changes;
        bool isAside;
    };
    std::string causeOf(size_t question, size_t thing, bool countsAside) const;

    std::vector<Thing> things;
    std::vector<Look> looks;
};
