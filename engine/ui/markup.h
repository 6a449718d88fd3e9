// The simple markup of texts: <b>, <i>, <color=orange>, <color=#rrggbb> and <size=24>, each closed by </b>
// and so on. What is no whole pair of tags stands in the text as it was written.
#pragma once

#include <string>
#include <string_view>
#include <vector>

// Part of the plain text, from byte `begin` to before byte `end`, between a pair of tags.
struct Marked {
    std::string tag;    // "b", "i", "color", "size"
    std::string value;  // what followed the "="
    size_t begin = 0;
    size_t end = 0;
};

struct MarkedText {
    std::string plain;
    std::vector<Marked> marks;  // outer pairs before inner ones
};

MarkedText readMarkup(std::string_view text);
