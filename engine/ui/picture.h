// Pictures by name: medals, icons and everything else drawn in data/ui/pictures/*.svg.
//
// A picture that draws with "currentColor" takes the colour of its surroundings, like the letters beside it;
// class="accent" gives a part of it the style's accent.
#pragma once

#include <string>
#include <string_view>

#include "engine/ui/drawing.h"

struct Picture {
    std::string name;
    Vec2 size{0};  // its own measures: only their ratio counts

    // The picture so many pixels wide and high, with a dark edge of `shadow` pixels.
    SharedImage draw(int width, int height, Vec4 ink, float shadow = 0) const;
};

// The picture of that name, or null when there is none.
const Picture* findPicture(std::string_view name);
