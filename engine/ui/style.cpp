/*
 * Loads one table of colours, fonts and boxes from YAML at the first lookup, answers lookups by
 * name from it, and draws boxes. Colours are read before boxes, which refer to them by name. An
 * unknown name gives an empty result to the caller, whereas a mistake in the table itself throws.
 * A box's look is put together at each request from its basic values and the changes for its
 * present state.
 */
#include "engine/ui/style.h"

#include <pango/pango.h>
#include <yaml-cpp/yaml.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <map>
#include <stdexcept>

#include "engine/base/files.h"

namespace {

// An unset member means "leave as it was", which differs from a colour with alpha 0: that one
// takes the part away.
struct LookChange {
    std::optional<Vec4> fill, border, ink;
    std::optional<float> corner;

    void applyTo(Look& look) const {
        look.fill = fill.value_or(look.fill);
        look.border = border.value_or(look.border);
        look.ink = ink.value_or(look.ink);
        look.corner = corner.value_or(look.corner);
    }
};

// How a box always is, then what changes while hovered, on or held. A later change wins.
using LookChanges = std::array<LookChange, 4>;

struct Style {
    std::map<std::string, Vec4, std::less<>> colours;
    std::map<std::string, Font, std::less<>> fonts;
    std::map<std::string, LookChanges, std::less<>> looks;
};

// Names from the style go first, so it can redefine a common name such as "red".
std::optional<Vec4> readColour(const Style& style, std::string_view name) {
    if (const auto found = style.colours.find(name); found != style.colours.end()) return found->second;
    if (name.starts_with('#')) {
        uint32_t value = 0;
        const auto [end, error] = std::from_chars(name.data() + 1, name.data() + name.size(), value, 16);
        if (error != std::errc() || end != name.data() + name.size()) return std::nullopt;
        // Six digits get full opacity appended: ff8000 becomes ff8000ff. The length check that
        // follows turns away other counts of digits, such as three.
        if (name.size() == 7) value = value << 8 | 255;
        if (name.size() != 7 && name.size() != 9) return std::nullopt;
        return Vec4(value >> 24, value >> 16 & 255, value >> 8 & 255, value & 255) / 255.0f;
    }
    // Pango needs a terminated string, which a string_view doesn't promise. It gives 16 bits a
    // channel and no alpha, so 65535 stands in as opaque.
    PangoColor known;
    if (!pango_color_parse(&known, std::string(name).c_str())) return std::nullopt;
    return Vec4(known.red, known.green, known.blue, 65535) / 65535.0f;
}

Vec4 needColour(const Style& style, const YAML::Node& node) {
    const auto colour = readColour(style, node.as<std::string>());
    // The mark carries the place in the YAML text; readStyle puts the file's name before it.
    if (!colour) throw YAML::Exception(node.Mark(), "unknown colour " + node.as<std::string>());
    return *colour;
}

LookChange readChange(const Style& style, const YAML::Node& node) {
    LookChange change;
    if (!node) return change;
    if (node["fill"]) change.fill = needColour(style, node["fill"]);
    if (node["border"]) change.border = needColour(style, node["border"]);
    if (node["ink"]) change.ink = needColour(style, node["ink"]);
    if (node["corner"]) change.corner = node["corner"].as<float>();
    return change;
}

Style readStyle() {
    const std::string file = programFile("data/ui/style.yaml");
    try {
        const YAML::Node root = YAML::LoadFile(file);
        Style style;
        for (const auto& entry : root["colours"]) {
            // The right side is worked out before the name is entered, so a colour may refer to
            // one listed above it, but not to itself or to one further down.
            style.colours[entry.first.as<std::string>()] = needColour(style, entry.second);
        }
        const auto family = root["family"].as<std::string>();
        for (const auto& entry : root["fonts"]) {
            style.fonts[entry.first.as<std::string>()] = {family, entry.second["size"].as<float>(),
                                                          entry.second["weight"].as<int>()};
        }
        for (const auto& entry : root["boxes"]) {
            LookChanges& changes = style.looks[entry.first.as<std::string>()];
            const YAML::Node& box = entry.second;
            // The order has to match that of applies in findLook. A state the box doesn't mention
            // yields a change with nothing set.
            changes = {readChange(style, box), readChange(style, box["hover"]), readChange(style, box["on"]),
                       readChange(style, box["pressed"])};
        }
        return style;
    } catch (const YAML::Exception& mistake) {
        throw std::runtime_error(file + ": " + mistake.what());
    }
}

const Style& style() {
    // Read once, at the first call, and not changed afterwards; that is why findFont may hand out
    // a pointer into it. If reading throws, the next call tries again.
    static const Style only = readStyle();
    return only;
}

}  // namespace

std::optional<Vec4> findColour(std::string_view name) {
    return readColour(style(), name);
}

const Font* findFont(std::string_view name) {
    const auto found = style().fonts.find(name);
    return found == style().fonts.end() ? nullptr : &found->second;
}

std::optional<Look> findLook(std::string_view name, LookState state) {
    const auto found = style().looks.find(name);
    if (found == style().looks.end()) return std::nullopt;
    Look look;
    // Later states win part by part: if "on" sets fill and border and "pressed" only fill, a held
    // box that is on has the pressed fill and the border of "on".
    const bool applies[] = {true, state.isHovered, state.isOn, state.isHeld};
    for (size_t i = 0; i < found->second.size(); ++i) {
        if (applies[i]) found->second[i].applyTo(look);
    }
    return look;
}

SharedImage drawBox(const Look& look, int width, int height, float pixelsPerUnit) {
    // The key names everything the drawing below depends on. The ink is left out because no pixel
    // here uses it.
    const DrawingKey key{
        "box",
        {static_cast<float>(width), static_cast<float>(height), pixelsPerUnit, look.corner, look.fill.r,
         look.fill.g, look.fill.b, look.fill.a, look.border.r, look.border.g, look.border.b, look.border.a}};
    return drawShared(key, width, height, [&](cairo_t* pen) {
        // Lays the outline so many pixels inside the edge. The radius is at most half the shorter
        // side and shrinks with the inset, so inner and outer curves share their centres: corner 8
        // at 2 pixels a unit in a box of 100 by 20 gives 10 at inset 0 and 9 at inset 1.
        const auto trace = [&](double inset) {
            const double right = width - inset;
            const double bottom = height - inset;
            const double radius =
                std::min<double>(look.corner * pixelsPerUnit, std::min(width, height) / 2.0) - inset;
            if (radius <= 0) {
                cairo_rectangle(pen, inset, inset, right - inset, bottom - inset);
                return;
            }
            cairo_new_sub_path(pen);
            cairo_arc(pen, right - radius, inset + radius, radius, -M_PI / 2, 0);
            cairo_arc(pen, right - radius, bottom - radius, radius, 0, M_PI / 2);
            cairo_arc(pen, inset + radius, bottom - radius, radius, M_PI / 2, M_PI);
            cairo_arc(pen, inset + radius, inset + radius, radius, M_PI, M_PI * 1.5);
            cairo_close_path(pen);
        };
        trace(0);
        setColour(pen, look.fill);
        cairo_fill(pen);
        if (look.border.a <= 0) return;
        // Whole pixels, all inside the box, keep the line sharp.
        const double line = std::max(1.0f, std::round(pixelsPerUnit));
        // A stroke spreads to both sides of its path, so half its breadth inwards puts its outer
        // side on the box's edge. The fill has used up the first path, hence the new one.
        trace(line / 2);
        setColour(pen, look.border);
        cairo_set_line_width(pen, line);
        cairo_stroke(pen);
    });
}
