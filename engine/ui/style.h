// The one look of all widgets: colours, fonts and boxes by name, from data/ui/style.yaml.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/maths.h"
#include "engine/ui/drawing.h"

// A colour by its name in the style, as "#rrggbb" or "#rrggbbaa", or by its common English name.
std::optional<Vec4> findColour(std::string_view name);

struct Font {
    std::string family;
    float size = 18;  // units
    int weight = 400;

    bool operator==(const Font&) const = default;
};

// The font of that name, or null.
const Font* findFont(std::string_view name);

// How a box is drawn. No colour (alpha 0) leaves a part out.
struct Look {
    Vec4 fill{0};
    Vec4 border{0};
    float corner = 0;  // radius, units
    Vec4 ink{0};       // for the texts and pictures in the box; none: as around the box
};

struct LookState {
    bool isHovered = false;
    bool isOn = false;
    bool isHeld = false;
};

// The box of that name in that state, or nothing when there is no such box.
std::optional<Look> findLook(std::string_view name, LookState state);

// The box drawn so many pixels wide and high, with so many pixels to a unit.
SharedImage drawBox(const Look& look, int width, int height, float pixelsPerUnit);
