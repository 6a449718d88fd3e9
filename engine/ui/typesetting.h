// Texts set in lines: every language in its own letters and direction.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/ui/drawing.h"
#include "engine/ui/style.h"

typedef struct _PangoLayout PangoLayout;  // its header brings 250 others

// A text to be set, with markup; lengths in pixels.
struct TextOrder {
    std::string text;
    std::string language;  // as "ja" or "zh-cn": decides between the forms of letters that languages share
    Font font;
    float pixelsPerUnit = 1;
    Vec2 room{0};     // no limit in height when y is 0
    float align = 0;  // 0 left, 0.5 in the middle, 1 right
    Vec4 ink{1};
    bool hasShadow = false;

    bool operator==(const TextOrder&) const = default;
};

// A text too long for its room gets smaller, down to half its size. A text without limit in height
// keeps to the side where its language begins.
class TypesetText {
public:
    explicit TypesetText(const TextOrder& order);

    // The height of all lines.
    float height() const;
    const PangoLayout* layout() const { return lines.get(); }

    // A long text comes in several images below each other, so that only those in sight are drawn.
    int pieceCount() const { return static_cast<int>(pieces.size()); }
    // Where a piece lies: left, top, width and height from the room's top left, y downwards.
    Vec4 pieceArea(int index) const;
    const SharedImage& piece(int index);

private:
    struct Release {
        void operator()(PangoLayout* layout) const;
    };
    bool fits(const TextOrder& order, float scale);

    std::unique_ptr<PangoLayout, Release> lines;
    Vec4 ink;
    float shadow = 0;  // its breadth
    Vec4 inked{0};     // the area that letters and their shadow touch
    std::vector<SharedImage> pieces;
};
