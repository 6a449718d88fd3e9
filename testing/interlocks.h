// Which parts of a weapon give way only while others stand so: asked of its rules, and told as a table for
// people.
#pragma once

#include <string>

class Scene;

// A line for each rule on which something else than its own part has a say, in the order of the alphabet:
//   bolt closed onwards: not with cockingPiece presafety, safety
// The game ends by this.
std::string interlocksOf(Scene& scene);

// What differs, in plain words; empty when nothing does.
std::string differences(const std::string& before, const std::string& now);
