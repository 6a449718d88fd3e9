// How a chain lies along a line: its links have one length, and each hangs on the one before it.
#pragma once

#include <span>
#include <vector>

#include "engine/base/maths.h"

struct LaidLink {
    Vec3 place;  // its joint with the link before it
    Vec3 way;    // from there to its joint with the next one, of length 1
};

// The first link begins so far along the line. Beyond the line's last point the chain goes straight on. Where
// the line turns back it should do so in a bend that is wider than a link: the chain jumps over a sharper
// one.
std::vector<LaidLink> layChain(std::span<const Vec3> line, float begin, float linkLength, int count);
