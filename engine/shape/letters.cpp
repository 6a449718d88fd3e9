/*
 * Turns a line of text into filled loops with Pango and Cairo. The text is laid out at one large
 * font size, its curves are cut into straight pieces, and then the points are moved and scaled to
 * the size asked for. The height of a drawn H sets the scale and the vertical middle, so letters
 * that hang below the line don't shift it.
 */
#include "engine/shape/letters.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <memory>

namespace {

constexpr const char* kLetterFont = "Inter, Noto Sans Semi-Bold 75";  // drawn so large and then made smaller
constexpr double kLetterFlatness =
    0.6;  // between a curve and its straight pieces, where a capital is 73 high

struct Release {
    void operator()(cairo_t* pen) const { cairo_destroy(pen); }
    void operator()(cairo_path_t* path) const { cairo_path_destroy(path); }
    void operator()(PangoLayout* layout) const { g_object_unref(layout); }
};

// At the size of the font, with y upwards.
Area draw(const std::string& text) {
    cairo_surface_t* nowhere = cairo_recording_surface_create(CAIRO_CONTENT_ALPHA, nullptr);
    const std::unique_ptr<cairo_t, Release> pen(cairo_create(nowhere));
    // The pen holds its own reference to the surface, so this one can go at once.
    cairo_surface_destroy(nowhere);
    cairo_set_tolerance(pen.get(), kLetterFlatness);
    const std::unique_ptr<PangoLayout, Release> line(pango_cairo_create_layout(pen.get()));
    PangoFontDescription* font = pango_font_description_from_string(kLetterFont);
    pango_layout_set_font_description(line.get(), font);
    pango_font_description_free(font);
    pango_layout_set_text(line.get(), text.c_str(), static_cast<int>(text.size()));
    pango_cairo_layout_path(pen.get(), line.get());
    const std::unique_ptr<cairo_path_t, Release> path(cairo_copy_path_flat(pen.get()));
    Area loops;
    // header.length counts the header and its points together. In a flattened path a move or a
    // line has one point, at part[1].
    for (int i = 0; i < path->num_data; i += path->data[i].header.length) {
        const cairo_path_data_t* part = path->data + i;
        if (part->header.type == CAIRO_PATH_CLOSE_PATH) continue;
        if (part->header.type == CAIRO_PATH_MOVE_TO) loops.emplace_back();
        loops.back().emplace_back(part[1].point.x, -part[1].point.y);
    }
    return loops;
}

struct Reach {
    Vec2d low{1e30};
    Vec2d high{-1e30};

    explicit Reach(const Area& area) {
        for (const Loop& loop : area) {
            for (const Vec2d& point : loop) {
                low = glm::min(low, point);
                high = glm::max(high, point);
            }
        }
    }
};

}  // namespace

Area letters(const std::string& line, double size) {
    // Drawn once, on the first call. With an H 73 high and a size of 5, the scale is 5 / 73, about
    // 0.068, and the flatness of 0.6 shrinks to about 0.04.
    static const Reach capital(draw("H"));
    Area area = draw(line);
    const Reach whole(area);
    const Vec2d middle((whole.low.x + whole.high.x) / 2, (capital.low.y + capital.high.y) / 2);
    const double scale = size / (capital.high.y - capital.low.y);
    for (Loop& loop : area) {
        for (Vec2d& point : loop)
            point = (point - middle) * scale;
    }
    return enclosed(area);
}
