// What is seen of the table: the picture, less what widgets cover of it.
#pragma once

#include <vector>

#include "engine/base/maths.h"

class Camera;
class Workbench;

class TableView {
public:
    explicit TableView(const Workbench& game);

    // Around all that is seen of the table's surface.
    Box bounds() const;
    // Whether what fills that box is seen whole, and can be taken everywhere.
    bool shows(const Box& thing) const;
    // Whether a widget lies over the middle of that.
    bool covers(const Box& thing) const;
    // Whether it would be shown if it lay in the middle: what is larger than the picture may reach out of it.
    bool hasRoomFor(const Box& thing) const;

private:
    bool isUnderWidget(const Box& seen) const;

    const Camera& eye;
    std::vector<Box> covered;  // pixels
};
