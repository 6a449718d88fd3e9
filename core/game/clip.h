// A tutorial step as a list of moves: which part goes to which leg, how far, and whether it is then let go.
// The tutorial's ghosts play it, and the finger that tests the weapon does the same.
#pragma once

#include <string>
#include <vector>

#include "core/parts/clip_move.h"

class Object;
class Scene;

// What else is seen along with the parts that move.
struct ShownToo {
    Object* object = nullptr;
    const Object* ledBy = nullptr;  // goes along with that one, on which it doesn't ride
};

struct TutorClip {
    std::string name;
    std::vector<ClipMove> moves;
    std::vector<ShownToo> shownToo;
    bool operator==(const TutorClip& other) const { return moves == other.moves; }

    // How many things a user is told to do, each by a sentence of its own: moves of one part that a hand
    // doesn't let go in between are one.
    size_t things() const { return moves.empty() ? 0 : moves.back().thing + 1; }

    // What is done one after the other. What is held belongs to the next move.
    std::vector<TutorClip> actions() const;

    // "cover to lifted; slide to closed": what it shows, as scenes write it.
    static std::string told(const std::vector<const ClipMove*>& moves);

    // From text: "pm_dis3: slide to detached; guard to closed". A leg may be followed by a percentage, and by
    // "held" or "stays": "slide to attached 50%". "with bolt, camPin" shows more, and "with bolt led by
    // piston" shows it going along with that. What is wrong is told in `mistake`.
    static TutorClip parse(const Scene& scene, const std::string& text, std::string& mistake);
};
