// What becomes of a weapon's rounds, counted over its whole scene: whatever it fires, and wherever they lie.
#pragma once

#include <string>

class Scene;

// Since the game began: bullets and grenades.
int countShots(const Scene& scene);
// The live ones in its magazines, in its chamber or cylinder, and on their way between.
int countRounds(const Scene& scene);
// The spent cases that are to be seen, and as many as there can be at one time.
int countCases(const Scene& scene);
int mostCases(const Scene& scene);
// The moves that put so many of the rounds that lie ready, from the seventh on, into a cylinder's chambers.
std::string fillChambers(int count);
