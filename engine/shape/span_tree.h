// Finds the things that lie in a part of space.
#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/maths.h"

// A box along the axes.
struct Span {
    // Low must not exceed high on any axis, or meets gives wrong answers; around puts two corners
    // in order.
    Vec3d low, high;

    static Span around(Vec3d a, Vec3d b) { return {glm::min(a, b), glm::max(a, b)}; }
    Span with(Vec3d point) const { return {glm::min(low, point), glm::max(high, point)}; }
    Span with(const Span& other) const { return {glm::min(low, other.low), glm::max(high, other.high)}; }
    // Boxes that merely touch count as meeting, so flat ones without thickness are found too.
    bool meets(const Span& other) const {
        return low.x <= other.high.x && high.x >= other.low.x && low.y <= other.high.y &&
               high.y >= other.low.y && low.z <= other.high.z && high.z >= other.low.z;
    }
};

// Finds the things in a part of space, by halving them again and again.
class SpanTree {
public:
    struct Item {
        Span span;
        int name;
    };

    SpanTree() = default;
    explicit SpanTree(std::vector<Item> all) : items(std::move(all)) {
        if (!items.empty()) split(0, items.size());
    }

    template <typename Use>
    void forEach(const Span& span, const Use& use) const {
        // Needs no stack: a node is followed directly by its first half, so stepping on by one
        // goes down or across, and next jumps over everything beneath.
        for (size_t node = 0; node < nodes.size();) {
            const Node& now = nodes[node];
            if (!now.span.meets(span)) {
                node = now.next;
                continue;
            }
            for (size_t i = now.first; i < now.last; ++i) {
                if (items[i].span.meets(span)) use(items[i].name);
            }
            ++node;
        }
    }

private:
    struct Node {
        Span span;
        size_t first, last;  // its items; none where the halves below have them
        size_t next;         // the node to go on with when nothing in here is wanted
    };

    void split(size_t first, size_t last) {
        Span span = items[first].span;
        for (size_t i = first + 1; i < last; ++i)
            span = span.with(items[i].span);
        const size_t node = nodes.size();
        // Added before its halves, so that it stands in front of them. Afterwards it is reached by
        // index, as the recursion can move the vector's contents.
        nodes.push_back({span, first, last, 0});
        if (last - first > 8) {
            nodes[node].last = first;
            const Vec3d size = span.high - span.low;
            const int axis = size.x > size.y && size.x > size.z ? 0 : size.y > size.z ? 1 : 2;
            // Twice the middle, which saves halving: in a span from 0 to 10 this is 10, and an
            // item from 2 to 4 adds up to 6 and goes left.
            const double half = span.low[axis] + span.high[axis];
            const auto start = items.begin();
            size_t middle = static_cast<size_t>(
                std::partition(
                    start + static_cast<long>(first), start + static_cast<long>(last),
                    [&](const Item& item) { return item.span.low[axis] + item.span.high[axis] < half; }) -
                start);
            // Items with the same middle all land on one side. Splitting them by count makes sure
            // the recursion ends.
            if (middle == first || middle == last) middle = (first + last) / 2;
            split(first, middle);
            split(middle, last);
        }
        // With both halves in place, this is the first node after them.
        nodes[node].next = nodes.size();
    }

    std::vector<Item> items;
    std::vector<Node> nodes;
};
