// Which parts of a weapon give way only while others stand so: asked of its rules, and told as a table for
// people.
#pragma once

#include <string>
#include <vector>

#include "core/parts/clip_move.h"

class DetailController;
class Scene;

// What it takes to fire, then the rules of each part, then where it has to stand in which step; README.md
// shows such lines. Loaded with that trigger's weapon it is looked at after each of these moves, too: they
// open it to be filled, and close it. The game ends by this.
std::string interlocksOf(Scene& scene, DetailController& trigger, const std::vector<ClipMove>& filling);
// Fields in which the weapon says when something is so, and which nothing has asked in all that; empty when
// there are none.
std::string unobeyedRules(Scene& scene);

// What differs, in plain words; empty when nothing does.
std::string differences(const std::string& before, const std::string& now);
