/*
 * Checks how texts are set and how markup is taken apart. Most cases build an order with the
 * style's "body" font, let TypesetText set it, and then read either Pango's own layout (glyphs,
 * letter positions, line starts) or the pixel areas of the pieces. The last test calls readMarkup
 * alone.
 */
#include "engine/ui/typesetting.h"

#include <gtest/gtest.h>
#include <pango/pango.h>

#include "engine/ui/markup.h"

namespace {

// One unit is one pixel here, and the zero height means no limit, so the text counts as a
// paragraph unless a test sets room.y.
TextOrder order(const std::string& text, const std::string& language = "en") {
    TextOrder made;
    made.text = text;
    made.language = language;
    made.font = *findFont("body");
    made.room = Vec2(300, 0);
    return made;
}

// Where a letter stands, from the left.
int placeOf(const TypesetText& text, int byte) {
    PangoRectangle place;
    pango_layout_index_to_pos(const_cast<PangoLayout*>(text.layout()), byte, &place);
    // For a letter that runs from the right, Pango gives x at its right side and a negative width;
    // the smaller end is the left side in both cases. The result is in Pango's units, good for
    // comparing only.
    return std::min(place.x, place.x + place.width);
}

TEST(Typesetting, EveryLanguageHasItsLetters) {
    const std::pair<const char*, const char*> lines[] = {
        {"ru", "Съёмный магазин"},      {"es", "¿Montaje rápido? Año"},  {"pt", "Posição não válida"},
        {"pl", "Łódź, źdźbło, ćma"},    {"de", "Größe, Übung, Schloß"},  {"it", "Perché così è già"},
        {"fr", "Où êtes-vous, œuf"},    {"zh-cn", "拆卸弹匣，检查枪膛"}, {"ja", "弾倉を抜き、遊底を引く"},
        {"ko", "탄창을 빼고 당깁니다"}, {"tr", "Şarjör, ığdır, İğne"},   {"ar", "فك المخزن ثم اسحب"},
        {"he", "פירוק והרכבה של הנשק"}, {"cs", "Příliš žluťoučký kůň"},  {"hu", "Árvíztűrő tükörfúró"},
    };
    for (const auto& [language, line] : lines) {
        const TypesetText text(order(line, language));
        EXPECT_EQ(pango_layout_get_unknown_glyphs_count(const_cast<PangoLayout*>(text.layout())), 0) << line;
    }
}

TEST(Typesetting, ChineseAndJapaneseShapeSharedLettersTheirOwnWay) {
    // The same character twice, with only the language differing, so differing pixels come from
    // the choice of letter form.
    TypesetText chinese(order("骨", "zh-cn"));
    TypesetText japanese(order("骨", "ja"));
    EXPECT_NE(chinese.piece(0)->pixels, japanese.piece(0)->pixels);
}

TEST(Typesetting, ArabicAndHebrewRunFromRightToLeft) {
    for (const char* line : {"فك المخزن", "פירוק הנשק"}) {
        const TypesetText text(order(line));
        // Letters of both scripts take two bytes, so the length less 2 is where the last one
        // begins. The first has to stand further right.
        EXPECT_GT(placeOf(text, 0), placeOf(text, static_cast<int>(strlen(line)) - 2)) << line;
    }
}

TEST(Typesetting, LabelsKeepToTheirSideAndParagraphsToTheirLanguages) {
    TextOrder hebrew = order("נשק");
    // 150 is the middle of the 300 pixels of room. The same word moves to the left side once a
    // height makes it a label.
    EXPECT_GT(TypesetText(hebrew).pieceArea(0).x, 150);
    hebrew.room.y = 40;
    EXPECT_LT(TypesetText(hebrew).pieceArea(0).x, 10);
    EXPECT_GT(TypesetText(order("AK: זהב")).pieceArea(0).x, 150) << "also after a foreign name";
}

TEST(Typesetting, BytesThatAreNoLetterAreShownAsUnknown) {
    // A stray byte alone, one after good letters, and the first byte of a longer sequence that
    // breaks off.
    for (const char* name : {"\xE9", "Ren\xE9", "- \xF0"}) {
        const TypesetText text(order(name));
        const std::string shown = pango_layout_get_text(const_cast<PangoLayout*>(text.layout()));
        EXPECT_TRUE(shown.ends_with("\uFFFD")) << shown;
    }
}

TEST(Typesetting, ALongTextShrinksIntoItsPlace) {
    TextOrder caption = order("Zurücksetzen auf die Werkseinstellungen");
    const float oneLine = TypesetText(order("Z")).height();
    // Enough for one line at full size but not for two, so the caption has to get smaller.
    caption.room = Vec2(200, oneLine * 1.7f);
    const TypesetText text(caption);
    EXPECT_LE(text.height(), caption.room.y + 0.5f);
    // Without a shadow the area still reaches one pixel past the letters; the other pixel of the
    // 202 is for rounding.
    EXPECT_LE(text.pieceArea(0).x + text.pieceArea(0).z, 202);
}

TEST(Typesetting, ALineBeginsWithNeitherACutCalibreNorALoneMark) {
    const std::string line = "also .44 and .357 Magnum – gold ○";
    // Thirty widths, from 100 to 245, move the line ends across the points and marks.
    for (float width = 100; width < 250; width += 5) {
        TextOrder narrow = order(line);
        narrow.room.x = width;
        const TypesetText text(narrow);
        for (GSList* each = pango_layout_get_lines_readonly(const_cast<PangoLayout*>(text.layout())); each;
             each = each->next) {
            const int start = static_cast<const PangoLayoutLine*>(each->data)->start_index;
            const std::string begun = line.substr(static_cast<size_t>(start));
            // The line has no tags, so Pango's byte positions are valid in it as well. A start
            // inside ".44" would have the point before it instead of a space.
            EXPECT_TRUE(start == 0 || line[static_cast<size_t>(start) - 1] == ' ') << begun;
            EXPECT_FALSE(begun.starts_with("–") || begun.starts_with("○")) << width;
        }
    }
}

TEST(Markup, OnlyWholePairsOfTagsAreTaken) {
    // Tags that don't pair up, are crossed, unknown, or have a value that isn't accepted stay in
    // the text as written; spaces inside a pair stay too.
    const std::pair<const char*, const char*> cases[] = {
        {"<color=orange> <b>PM</b> </color>+50", " PM +50"},
        {"<size=24><color=#88aa00>a</color></size>", "a"},
        {"<b>never closed", "<b>never closed"},
        {"closed only</b>", "closed only</b>"},
        {"<b><i>crossed</b></i>", "<i>crossed</i>"},
        {"< 12.5 s <", "< 12.5 s <"},
        {"<color=nosuch>x</color>", "<color=nosuch>x</color>"},
        {"<size=1e9>x</size><u>y</u>", "<size=1e9>x</size><u>y</u>"},
    };
    for (const auto& [source, plain] : cases)
        EXPECT_EQ(readMarkup(source).plain, plain);
    // Positions count in the plain text "abcdef": the outer mark covers "cde", bytes 2 up to but
    // not including 5, and the inner one begins at "e".
    const auto marks = readMarkup("ab<i>cd<b>e</b></i>f").marks;
    ASSERT_EQ(marks.size(), 2u);
    EXPECT_EQ(marks[0].begin, 2u);
    EXPECT_EQ(marks[0].end, 5u);
    EXPECT_EQ(marks[1].tag, "b");
    EXPECT_EQ(marks[1].begin, 4u);
}

}  // namespace
