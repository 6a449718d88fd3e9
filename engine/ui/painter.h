// What a widget draws with: adds sheets to the picture of the screen, at the widget's place.
#pragma once

#include <vector>

#include "engine/render/renderer.h"
#include "engine/ui/drawing.h"
#include "engine/ui/style.h"

// Where a widget lies on the screen.
struct Place {
    Vec2 centre{0};  // pixels
    Vec2 extent{0};  // units
    Vec2 scale{1};   // pixels to a unit, along its own axes
    float degrees = 0;

    Vec2 toScreen(Vec2 units) const;
    Vec2 fromScreen(Vec2 pixels) const;
    bool contains(Vec2 pixels) const;
};

class Painter {
public:
    Place place;
    LookState state;
    Vec4 ink{1};
    float opacity = 1;
    Vec4 clip{0};  // left, bottom, width, height in pixels; what is outside is not seen

    // Whether any of that area can be seen; units as below.
    bool shows(Vec2 centre, Vec2 size) const;
    // Add an image: its centre in units from the widget's centre, its size in units.
    void add(const SharedImage& image, Vec2 centre, Vec2 size, Vec4 tint = Vec4(1));
    // Add a box of the style, drawn for its size.
    void addBox(const Look& look, Vec2 centre, Vec2 size);

    std::vector<Sheet> sheets;
    std::vector<SharedImage> images;  // of the sheets
};
