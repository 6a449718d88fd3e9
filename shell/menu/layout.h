// Ways to place widgets that the window and the device decide: below each other, in cells of one size, and
// elsewhere in an upright window.
#pragma once

#include "engine/ui/rect.h"

// Puts the widgets in it below each other, leaves no gap for those that are not there, and is as high as all
// of them.
class Column : public Rect {
public:
    FIELD(float, gap, 0, kFrom0);

    Vec2 extentIn(Vec2 around) const override;
    void frameUpdate() override;
};

// Never gets smaller than that, however little there is around it.
class Room : public Rect {
public:
    FIELD(Vec2, least);

    Vec2 extentIn(Vec2 around) const override;
};

// Fills itself with the widgets in it, row by row, and leaves no gap for those that are not there.
class Grid : public Rect {
public:
    FIELD(int, columns, Range{1});
    FIELD(int, uprightColumns, Range{1});  // in an upright window
    FIELD(float, gap, 8, kFrom0);
    FIELD(float, margin, 0, kFrom0);  // around them all

    void check(const Complaint& report) override;
    void frameUpdate() override;
};

// The widgets of this scene need no more units than that in an upright window, and are larger there.
class UprightCanvas : public Component {
public:
    FIELD(Vec2, least);

    ~UprightCanvas() override;
    void created() override;
};

// On a widget: where it is in an upright window.
class UprightPlace : public Component {
public:
    FIELD(std::string, uprightAnchor, "");  // none: the same
    FIELD(Vec2, uprightAt);
    FIELD(Vec2, uprightSize);

    void created() override;
    void frameUpdate() override;

private:
    struct Place {
        std::string anchor;
        Vec2 at{0};
        Vec2 size{0};
    };
    Place usual;
};
