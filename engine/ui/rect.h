// The place of a widget on the screen, and the box drawn there. All widgets that show something are Rects.
//
// The canvas is 720 units high and as wide as the window's shape makes it, but never narrower than 960 units:
// in an upright window it grows in height instead. Within that, a place is told by three things:
//
//   anchor: top right   this point of the widget lies on the same point of what it is in: left, right, top,
//                       bottom, two of them, or center
//   at: [-16, -16]      ... moved by so much; x to the right, y up
//   size: [240, 48]     its width and height. 0 takes the whole width or height of what it is in, and -32 the
//                       whole less 32.
//
// An object's local position, rotation about z and scale move a widget with all that is in it. Widgets
// further down in the file lie in front. Objects without a widget only group what is in them.
#pragma once

#include "engine/scene/component.h"
#include "engine/ui/style.h"

class Painter;

class Rect : public Component {
public:
    FIELD(std::string, anchor, "center");
    FIELD(Vec2, size, Vec2(0));
    // A box from data/ui/style.yaml. What has one is solid: a press there does not reach what lies behind.
    FIELD(std::string, box, "");
    FIELD(float, opacity, 1, kShare);

    // The width and height it has at the moment, in units.
    Vec2 extent() const;

    void check(const Complaint& report) override;

    // The rest is for the service that shows the widgets (widgets.h).

    // The same as extent(), inside something of that extent.
    virtual Vec2 extentIn(Vec2 around) const;
    virtual std::optional<Look> look(LookState state) const { return findLook(box, state); }
    virtual bool isSolid() const { return !box.empty(); }
    // Draw what it shows, by default the box.
    virtual void paint(Painter& painter);

    // What a press on it means: nothing to it, or a press that ends when the pointer is dragged away to
    // scroll, or one that lasts.
    enum class Press { none, light, firm };
    virtual Press press() const { return Press::none; }
    // The pointer holds it at that point: units from its centre.
    virtual void held(Vec2 /*point*/) {}
    virtual void letGo(bool /*isInside*/) {}
};

// The point that words such as "top left" name: -0.5 to 0.5 in both directions, y up. Nothing for other
// words.
std::optional<Vec2> anchorNamed(const std::string& name);

// The screen in units, and the pixels to a unit.
Vec2 canvasSize();
float pixelsPerUnit();
// Much higher than wide.
bool isWindowUpright();
// The units that every screen has room for; an upright one may have others.
constexpr Vec2 kLeastCanvas{960, 720};
void setLeastUprightCanvas(Vec2 least);
