// What a tutorial tells: the text of a step, of which the sentence about what the ghosts lead stands out, or
// what has to be done before that.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/game/clip.h"

class TutorText {
public:
    // The text of the step that comes after so many, for the side on which the weapon lies. Nothing is read
    // again that is told already.
    void read(int step, bool isDetaching, bool isTurnedOver);
    // Only the sentence about that thing to do stands out; all do without one.
    void mark(std::optional<size_t> thing) { marked = thing; }
    // All has been done: no sentence stands out.
    void markNone() { marked = sentences.size(); }
    bool hasSentences() const { return sentences.size() > 1; }
    // As it is shown.
    std::string shown() const;

    // The sentences of a step's text: one for each thing to do in its clip, or a single one for all that is
    // done with one part.
    static std::vector<std::string> sentencesOf(const std::string& text);
    // What has to be done first.
    static std::string toldOf(const ClipMove& move);
    static std::string toldToTurn();

private:
    struct Told {
        int step = -1;
        bool isDetaching = false, isTurnedOver = false;
        bool operator==(const Told&) const = default;
    };

    Told told;
    std::vector<std::string> sentences;
    std::optional<size_t> marked;
};
