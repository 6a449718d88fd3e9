/*
 * Connects the text widget with the typesetter: its fields become an order in pixels, and the set
 * lines are painted piece by piece in units. The last order is kept beside its result, and
 * comparing orders is what detects a change of text, font, scale, language or ink. Measuring and
 * painting share that one result.
 */
#include "engine/ui/text.h"

#include <cmath>
#include <map>

#include "engine/ui/painter.h"

COMPONENT(Text);

namespace {

std::string& language() {
    static std::string code = "en";
    return code;
}

}  // namespace

// No text needs to be told: the code is part of each order, so the next typeset sees a difference
// and sets the lines anew.
void setTextLanguage(const std::string& code) {
    language() = code;
}

void Text::check(const Complaint& report) {
    Rect::check(report);
    if (!findFont(font)) report("the style has no font '" + font + "'");
    if (!colour.empty() && !findColour(colour)) report("there is no colour '" + colour + "'");
    if (!anchorNamed(align)) report("a text can't be aligned '" + align + "'");
}

// An unknown font falls back to the default Font and an unknown alignment to the middle. Adding a
// half turns an anchor's x of -0.5, 0 or 0.5 into 0, 0.5 or 1.
TextOrder Text::orderFor(Vec2 room, Vec4 ink) const {
    const Font* known = findFont(font);
    return {.text = text,
            .language = language(),
            .font = known ? *known : Font(),
            .pixelsPerUnit = pixelsPerUnit(),
            .room = room * pixelsPerUnit(),
            .align = anchorNamed(align).value_or(Vec2(0)).x + 0.5f,
            .ink = ink,
            .hasShadow = shadow};
}

float Text::snugWidth(float widest) const {
    constexpr float kNear = 2;
    // It takes many trials, and a tutorial says the same again.
    struct Found {
        TextOrder in;
        float width = 0;
    };
    static std::map<std::string, Found> known;
    const TextOrder wanted = orderFor({widest, 0}, Vec4(1));
    Found& found = known[text];
    if (found.in == wanted) return found.width;
    const auto heightIn = [this](float width) { return TypesetText(orderFor({width, 0}, Vec4(1))).height(); };
    const float height = heightIn(widest);
    float tooNarrow = 0;
    // Halves the gap between a width that takes more height and one that doesn't: from 200, if 100
    // is too narrow, 150 is next. widest holds a width that keeps the height throughout, so it can
    // be returned at any gap.
    while (widest - tooNarrow > kNear) {
        const float middle = (widest + tooNarrow) / 2;
        (heightIn(middle) > height ? tooNarrow : widest) = middle;
    }
    found = {wanted, widest};
    return widest;
}

TypesetText& Text::typeset(Vec2 extent, Vec4 ink) const {
    TextOrder wanted = orderFor({extent.x, grows ? 0 : extent.y}, ink);
    if (!done || wanted != order) {
        done = std::make_unique<TypesetText>(wanted);
        order = std::move(wanted);
    }
    return *done;
}

Vec2 Text::extentIn(Vec2 around) const {
    Vec2 extent = Rect::extentIn(around);
    // Measures with the ink of the last order, for another ink would count as a change and set the
    // lines again.
    if (grows) extent.y = typeset(extent, order.ink).height() / pixelsPerUnit();
    return extent;
}

void Text::paint(Painter& painter) {
    Rect::paint(painter);
    if (text.empty()) return;
    const Vec2 extent = painter.place.extent;
    const Vec4 ink = colour.empty() ? painter.ink : findColour(colour).value_or(painter.ink);
    TypesetText& lines = typeset(extent, ink);
    const float scale = pixelsPerUnit();
    const float free = extent.y - lines.height() / scale;
    // Y runs upwards from the centre here: 40 units of lines in 100 leave 60 free, and aligned to
    // the middle they start at 50 - 30 = 20.
    const float top = extent.y / 2 - free * (0.5f - anchorNamed(align).value_or(Vec2(0)).y);
    for (int i = 0; i < lines.pieceCount(); ++i) {
        // Pieces count from the top left with y downwards; the next line turns that into a centre
        // with y upwards.
        const Vec4 area = lines.pieceArea(i) / scale;
        const Vec2 centre(area.x + area.z / 2 - extent.x / 2, top - area.y - area.w / 2);
        if (painter.shows(centre, Vec2(area.z, area.w)))
            painter.add(lines.piece(i), centre, Vec2(area.z, area.w));
    }
}
