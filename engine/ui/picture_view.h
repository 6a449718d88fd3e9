// Pictures on the screen.
#pragma once

#include "engine/ui/picture.h"
#include "engine/ui/rect.h"

// One of the program's pictures, as large as fits without changing its shape.
class PictureView : public Rect {
public:
    FIELD(const Picture*, picture, nullptr);
    FIELD(std::string, side, "center");  // where it lies when there is room left: words as for `anchor`
    FIELD(float, margin, 0, kFrom0);     // units kept free around it
    FIELD(bool, shadow, false);          // a dark edge, for what lies straight on the scene

    void check(const Complaint& report) override;

    void paint(Painter& painter) override;

protected:
    void paint(Painter& painter, const Picture& shown) const;
};

// A picture that came from elsewhere: it fills its place.
class RawPicture : public Rect {
public:
    SharedImage image;

    bool isSolid() const override { return image != nullptr; }
    void paint(Painter& painter) override;
};
