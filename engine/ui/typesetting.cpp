/*
 * Sets marked-up text into lines with Pango and draws the result as a stack of images. The
 * constructor picks the direction, then tries smaller and smaller sizes until the text fits; each
 * trial fully sets the one layout, so the last trial is what gets measured and drawn. From its
 * extents come the inked area and the number of pieces, whose images are made on first request.
 * Positions in marks and attributes are bytes in the text without its tags.
 */
#include "engine/ui/typesetting.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <cmath>

#include "engine/ui/markup.h"

#ifdef __SANITIZE_ADDRESS__
// The font library keeps its lists by distance instead of by pointer, so the leak checker takes them for
// lost.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\n";
}
#endif

namespace {

constexpr int kPieceHeight = 512;

// Names of files and folders may hold bytes that are no letter of any language: each becomes a "\uFFFD".
std::string toLetters(const std::string& text) {
    // The copy comes from GLib and has to go back through g_free, also if making the string
    // throws.
    const std::unique_ptr<char, void (*)(void*)> letters(
        g_utf8_make_valid(text.c_str(), static_cast<gssize>(text.size())), g_free);
    return letters.get();
}

// One Arabic or Hebrew letter anywhere decides for the whole text, so "AK: זהב" runs from the
// right too. The bytes are made valid first because GLib's stepping functions require it.
bool isWrittenFromRight(const std::string& text) {
    const std::string letters = toLetters(text);
    for (const char* at = letters.c_str(); *at; at = g_utf8_next_char(at)) {
        const GUnicodeScript script = g_unichar_get_script(g_utf8_get_char(at));
        if (script == G_UNICODE_SCRIPT_ARABIC || script == G_UNICODE_SCRIPT_HEBREW) return true;
    }
    return false;
}

PangoContext* context(PangoDirection direction) {
    const auto make = [](PangoDirection itsDirection) {
        PangoContext* made = pango_font_map_create_context(pango_cairo_font_map_get_default());
        // Letters keep their shape and distance at every size of the window.
        cairo_font_options_t* options = cairo_font_options_create();
        cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
        pango_cairo_context_set_font_options(made, options);
        cairo_font_options_destroy(options);
        pango_context_set_round_glyph_positions(made, FALSE);
        pango_context_set_base_dir(made, itsDirection);
        return made;
    };
    // Two contexts, made once and kept for good. A direction belongs to the context, which layouts
    // share, so switching a single one back and forth would affect texts already set.
    static PangoContext* const fromLeft = make(PANGO_DIRECTION_LTR);
    static PangoContext* const fromRight = make(PANGO_DIRECTION_RTL);
    return direction == PANGO_DIRECTION_RTL ? fromRight : fromLeft;
}

// Whatever is not b, i or size is taken for a colour, and its value is used unchecked: readMarkup
// has to leave tags with an unknown colour as plain text. The colour's alpha is not used.
PangoAttribute* attributeFor(const Marked& mark, double pixelsPerUnit) {
    if (mark.tag == "b") return pango_attr_weight_new(PANGO_WEIGHT_BOLD);
    if (mark.tag == "i") return pango_attr_style_new(PANGO_STYLE_ITALIC);
    if (mark.tag == "size") {
        // The scale already includes the shrinking, so marked sizes get smaller with the rest: 24
        // units at 1.5 pixels make 36 pixels, times PANGO_SCALE.
        return pango_attr_size_new_absolute(
            static_cast<int>(std::stod(mark.value) * pixelsPerUnit * PANGO_SCALE));
    }
    const Vec4 colour = *findColour(mark.value) * 65535.0f;
    return pango_attr_foreground_new(static_cast<guint16>(colour.r), static_cast<guint16>(colour.g),
                                     static_cast<guint16>(colour.b));
}

// No line ends between these bytes.
void keepTogether(size_t begin, size_t end, PangoAttrList* attributes) {
    PangoAttribute* whole = pango_attr_allow_breaks_new(FALSE);
    whole->start_index = static_cast<guint>(begin);
    whole->end_index = static_cast<guint>(end);
    pango_attr_list_insert(attributes, whole);
}

// A line may end after a point, but not within a number that begins with one: ".44".
void keepCalibresWhole(const std::string& text, PangoAttrList* attributes) {
    for (size_t point = text.find('.'); point != std::string::npos; point = text.find('.', point + 1)) {
        const bool begins = point == 0 || std::isspace(static_cast<unsigned char>(text[point - 1]));
        // At the end of the text, the character after the point is the string's closing zero,
        // which is no digit. Tying the point to the first digit is enough: in "also .44" that is
        // bytes 5 and 6.
        if (!begins || !std::isdigit(static_cast<unsigned char>(text[point + 1]))) continue;
        keepTogether(point, point + 2, attributes);
    }
}

// A mark that stands alone, such as a dash, begins no line.
void keepMarksWithWords(const std::string& text, PangoAttrList* attributes) {
    for (size_t space = text.find(' '); space != std::string::npos; space = text.find(' ', space + 1)) {
        const char* mark = text.c_str() + space + 1;
        const gunichar letter = g_utf8_get_char(mark);
        // Zero means the text ends with this space; a letter, digit or further space is no mark.
        if (letter == 0 || g_unichar_isalnum(letter) || g_unichar_isspace(letter)) continue;
        const char* next = g_utf8_next_char(mark);
        // Alone means followed by white space or the end, so an opening bracket before a word is
        // left as it is. In "Magnum – gold" the space and the dash are tied, and the line can
        // still end after the dash.
        if (*next == 0 || std::isspace(static_cast<unsigned char>(*next)))
            keepTogether(space, static_cast<size_t>(next - text.c_str()), attributes);
    }
}

}  // namespace

void TypesetText::Release::operator()(PangoLayout* layout) const {
    g_object_unref(layout);
}

TypesetText::TypesetText(const TextOrder& order)
    : lines(pango_layout_new(
          context(isWrittenFromRight(order.text) ? PANGO_DIRECTION_RTL : PANGO_DIRECTION_LTR))),
      ink(order.ink),
      shadow(order.hasShadow ? 1.5f * order.pixelsPerUnit : 0) {
    // All paragraphs run one way, also one that begins with a foreign name.
    pango_layout_set_auto_dir(lines.get(), FALSE);
    // Tries 1, 0.95, 0.9025 and so on. The last possible trial is about 0.49, the first at or
    // below a half, and its lines are kept even if they don't fit.
    for (float scale = 1; !fits(order, scale) && scale > 0.5f; scale *= 0.95f) {
    }
    PangoRectangle letters, whole;
    pango_layout_get_pixel_extents(lines.get(), &letters, &whole);
    // An empty text or one of spaces has nothing to draw and gets no pieces, though height still
    // counts its line.
    if (letters.width == 0 || letters.height == 0) return;
    // At 2 pixels a unit the shadow is 3 wide and the margin 4 on every side.
    const float margin = std::ceil(shadow) + 1;
    inked =
        Vec4(letters.x - margin, letters.y - margin, letters.width + 2 * margin, letters.height + 2 * margin);
    // Rounds up: an area 1100 high gets three pieces, of 512, 512 and 76.
    pieces.resize((static_cast<size_t>(inked.w) + kPieceHeight - 1) / kPieceHeight);
}

// Sets the lines at that part of the full size.
bool TypesetText::fits(const TextOrder& order, float scale) {
    // Done again for each trial, since the sizes in the attributes depend on the scale.
    const MarkedText marked = readMarkup(toLetters(order.text));
    PangoLayout* layout = lines.get();
    pango_layout_set_text(layout, marked.plain.c_str(), static_cast<int>(marked.plain.size()));

    const double pixelsPerUnit = order.pixelsPerUnit * scale;
    PangoFontDescription* font = pango_font_description_new();
    pango_font_description_set_family(font, order.font.family.c_str());
    pango_font_description_set_weight(font, static_cast<PangoWeight>(order.font.weight));
    pango_font_description_set_absolute_size(font, order.font.size * pixelsPerUnit * PANGO_SCALE);
    pango_layout_set_font_description(layout, font);
    pango_font_description_free(font);

    PangoAttrList* attributes = pango_attr_list_new();
    // Digits of one width: a running number stands still.
    pango_attr_list_insert(attributes, pango_attr_font_features_new("tnum"));
    pango_attr_list_insert(attributes,
                           pango_attr_language_new(pango_language_from_string(order.language.c_str())));
    for (const Marked& mark : marked.marks) {
        PangoAttribute* attribute = attributeFor(mark, pixelsPerUnit);
        // Without a range an attribute covers the whole text, as the two above do; marks hold for
        // their own bytes only.
        attribute->start_index = static_cast<guint>(mark.begin);
        attribute->end_index = static_cast<guint>(mark.end);
        pango_attr_list_insert(attributes, attribute);
    }
    keepCalibresWhole(marked.plain, attributes);
    keepMarksWithWords(marked.plain, attributes);
    pango_layout_set_attributes(layout, attributes);
    // The layout has its own reference by now, and the list owns the attributes put into it, so
    // this is all there is to release.
    pango_attr_list_unref(attributes);

    pango_layout_set_width(layout, static_cast<int>(order.room.x * PANGO_SCALE));
    // Words stay whole as long as the text can get smaller instead.
    const bool canShrink = order.room.y > 0 && scale > 0.55f;
    // With whole words, one that is too long sticks out, fails the width test and so makes the
    // text shrink. Below 0.55 it may be broken instead; without a height limit it may from the
    // start, as there the text isn't meant to shrink.
    pango_layout_set_wrap(layout, canShrink ? PANGO_WRAP_WORD : PANGO_WRAP_WORD_CHAR);
    pango_layout_set_line_spacing(layout, 1.1f);
    // For paragraphs, left is where the language begins. A label stays beside what it belongs to.
    const bool isTurned = order.room.y <= 0 && isWrittenFromRight(order.text);
    const float align = isTurned ? 1 - order.align : order.align;
    pango_layout_set_alignment(layout, align < 0.25f   ? PANGO_ALIGN_LEFT
                                       : align > 0.75f ? PANGO_ALIGN_RIGHT
                                                       : PANGO_ALIGN_CENTER);

    PangoRectangle whole;
    pango_layout_get_extents(layout, nullptr, &whole);
    const Vec2 taken = Vec2(whole.width, whole.height) / static_cast<float>(PANGO_SCALE);
    // Half a pixel of grace keeps rounding from causing a needless smaller trial.
    return taken.x <= order.room.x + 0.5f && (order.room.y <= 0 || taken.y <= order.room.y + 0.5f);
}

float TypesetText::height() const {
    int height = 0;
    pango_layout_get_size(lines.get(), nullptr, &height);
    return static_cast<float>(height) / PANGO_SCALE;
}

Vec4 TypesetText::pieceArea(int index) const {
    // The last piece is only as high as what remains, so pieces don't reach past the inked area.
    const float top = static_cast<float>(index * kPieceHeight);
    return {inked.x, inked.y + top, inked.z, std::min(inked.w - top, static_cast<float>(kPieceHeight))};
}

const SharedImage& TypesetText::piece(int index) {
    SharedImage& image = pieces[static_cast<size_t>(index)];
    // The returned reference lasts as long as the object, because pieces keeps its size after the
    // constructor.
    if (image) return image;
    const Vec4 area = pieceArea(index);
    image = drawImage(static_cast<int>(area.z), static_cast<int>(area.w), [&](cairo_t* pen) {
        // Brings the piece's corner to the image's origin. The whole layout is drawn each time,
        // and what lies outside this image is lost.
        cairo_translate(pen, -area.x, -area.y);
        setColour(pen, ink);
        drawWithShadow(pen, shadow, [&] { pango_cairo_show_layout(pen, lines.get()); });
    });
    return image;
}
