// Where things stand that hang on links: a chain along a line, a part on its path.
#pragma once

#include <span>
#include <vector>

#include "engine/base/maths.h"

// A chain's links have one length, and each hangs on the one before it.
struct LaidLink {
    Vec3 place;  // its joint with the link before it
    Vec3 way;    // from there to its joint with the next one, of length 1
};

// The first link begins so far along the line. Beyond the line's last point the chain goes straight on. Where
// the line turns back it should do so in a bend that is wider than a link: the chain jumps over a sharper
// one.
std::vector<LaidLink> layChain(std::span<const Vec3> line, float begin, float linkLength, int count);

// A link leads from that joint to a point that goes straight from `start` to `end`: so far on its way it
// stands, as a share of that. Of the two places that the link allows it is the one nearer to the end; where
// the link is too short, the one that comes nearest.
float shareOnLink(Vec3 joint, float linkLength, Vec3 start, Vec3 end);
