// Words on the screen.
#pragma once

#include "engine/ui/rect.h"
#include "engine/ui/typesetting.h"

// The language that texts are written in: "en", "ja", and for Chinese "zh-cn". Letters that several languages
// share are drawn in its way.
void setTextLanguage(const std::string& code);

// The text breaks into lines, and gets smaller where it would not fit.
class Text : public Rect {
public:
    FIELD(std::string, text, "");       // may hold <b>, <i>, <color=..>, <size=..>
    FIELD(std::string, font, "body");   // from data/ui/style.yaml
    FIELD(std::string, colour, "");     // none: the ink of the box around it
    FIELD(std::string, align, "left");  // where in its place the lines lie: words as for `anchor`
    FIELD(bool, grows, false);          // its height follows the text
    FIELD(bool, shadow, false);         // for a text before the scene itself

    void check(const Complaint& report) override;

    // The least width in which it takes no more lines than in this one.
    float snugWidth(float widest) const;

    Vec2 extentIn(Vec2 around) const override;
    void paint(Painter& painter) override;

private:
    TextOrder orderFor(Vec2 room, Vec4 ink) const;
    // The text as it is now, set anew only after a change.
    TypesetText& typeset(Vec2 extent, Vec4 ink) const;

    mutable TextOrder order;
    mutable std::unique_ptr<TypesetText> done;
};
